#include "cxGridCustomizationForm.h"

#include "Application.h"
#include "Edges.h"
#include "Guards.h"
#include "WindowTree.h"
#include "cxContainer.h"
#include "cxControlRoutines.h"
#include "cxGrid.h"
#include "cxGridSite.h"
#include "cxGridTablePainting.h"
#include "cxGridTableView.h"
#include "cxGridTexts.h"

namespace {

constexpr int FollowInterval = 100;
constexpr int TextGap = 2; // between the frame of an item and its caption

} // namespace

// Items

void TcxCustomGridTableItemsListBox::Create(TWinControl* parent, TcxGridTableView* view) {
    View_ = view;
    TCustomListBox::Create(parent);
    SetParent(parent);
    SetCtl3D(view->ViewLookAndFeelPainter()->HeaderFrameWidth() > 1);
    SetColor(clBtnFace);
    SetSorted(true);
    SetStyle(lbOwnerDrawFixed);
    SetAlign(alClient);
    RefreshItems();
}

// In flat looks the edge is thin.
void TcxCustomGridTableItemsListBox::WMNCPaint(TMessage& message) {
    TCustomListBox::WMNCPaint(message);
    if (Ctl3D())
        return;
    TCanvas canvas(*message.Context);
    TRect edge = TRect::Bounds(0, 0, Width(), Height());
    DrawEdge(canvas, edge, BDR_SUNKENOUTER, BF_RECT);
}

void TcxCustomGridTableItemsListBox::RefreshItems() {
    SetItemHeight(SharedScreenCanvas().MeasureFontHeight(*Font()) +
                  2 * View_->ViewLookAndFeelPainter()->HeaderFrameWidth() + 4);
    Items()->BeginUpdate();
    InAnyCase(
        [&] {
            Items()->Clear();
            FillItems();
        },
        [&] { Items()->EndUpdate(); });
}

void TcxCustomGridTableItemsListBox::DrawItem(int index, const TRect& rect, TOwnerDrawState state) {
    const TcxPainter painter = View_->ViewLookAndFeelPainter();
    const int inset = painter->HeaderFrameWidth() + TextGap;
    TcxCanvas canvas(Canvas());
    TcxHeaderParams header;
    header.Bounds = rect;
    header.State = state.testFlag(odFocused) ? cxbsHot : cxbsNormal;
    header.Content.TextRect = rect.Inflated(-inset, -inset);
    header.Content.ShowEndEllipsis = View_->OptionsView()->ItemCaptionEndEllipsis();
    header.Content.Text = Items()->Get(index);
    header.Content.Font = Font();
    header.Content.OnDrawBackground =
        FilledWith(View_->BackgroundBitmaps()->EffectiveBitmap(TcxGridTableBackgroundBitmaps::HeaderIndex));
    painter->PaintHeader(canvas, header);
    if (state.testFlag(odFocused)) {
        painter->HighlightHeaderArea(canvas, rect);
        canvas.PaintFocusFrame(rect);
    }
}

// Dragging begins when the mouse leaves the item, or the place where it was pressed.

void TcxCustomGridTableItemsListBox::MouseDown(TMouseButton button, TShiftState shift, int x, int y) {
    const DestroyGuard gone(this);
    TCustomListBox::MouseDown(button, shift, x, y);
    if (gone.Fired() || button != mbLeft)
        return;
    Press_ = {x, y};
    PressedItem_ = ItemAtPos(Press_, /*existing*/ true);
}

void TcxCustomGridTableItemsListBox::MouseMove(TShiftState shift, int x, int y) {
    if (PressedItem_ < 0)
        return TCustomListBox::MouseMove(shift, x, y);
    if (ItemAtPos({x, y}, /*existing*/ true) != PressedItem_ || !IsWithinDragThreshold(Press_, x, y))
        StartDrag();
}

void TcxCustomGridTableItemsListBox::StartDrag() {
    const int item = std::exchange(PressedItem_, -1);
    TcxGridSite* site = View_->Site();
    if (item >= Items()->Count() || !site)
        return;
    const TRect rect = ItemRect(item);
    const TPoint corner = ClientToScreen(rect.TopLeft());
    PressedBounds_ = TRect::Bounds(corner.X, corner.Y, rect.Width(), rect.Height());
    TcxGridHitTest press = MakeHitTest(item);
    press.GridView = View_;
    press.Pos = site->ScreenToClient(ClientToScreen(Press_));
    SetMouseCapture(false);
    site->StartDrag(press);
}

void TcxCustomGridTableItemsListBox::MouseUp(TMouseButton button, TShiftState shift, int x, int y) {
    PressedItem_ = -1;
    TCustomListBox::MouseUp(button, shift, x, y);
}

void TcxCustomGridTableItemsListBox::WMCancelMode(TMessage& message) {
    PressedItem_ = -1;
    TCustomListBox::WMCancelMode(message);
}

void TcxCustomGridTableItemsListBox::KeyDown(int& key, TShiftState shift) {
    if (key == VK_ESCAPE && View_->Site())
        View_->Site()->CloseDragDrop(/*accepted*/ false);
    else
        TCustomListBox::KeyDown(key, shift);
}

void TcxGridTableColumnsListBox::FillItems() {
    for (TcxCustomGridTableItem* item : View().Items())
        if (auto* column = static_cast<TcxGridColumn*>(item);
            !column->Hidden() && !(column->Visible() && column->HasPlace()))
            Items()->Add(column->Caption(), column);
}

TcxGridHitTest TcxGridTableColumnsListBox::MakeHitTest(int item) const {
    TcxGridHitTest hit;
    hit.HitCode = ghtColumnHeader;
    hit.Item = qobject_cast<TcxCustomGridTableItem*>(Items()->GetObject(item));
    hit.Container = TcxGridContainer::CustomizationForm;
    return hit;
}

// The window

void TcxGridTableCustomizationForm::Create(TcxGridTableView* view) {
    View_ = view;
    CreateNew(nullptr);
    SetText(ResolveResourceString(cxGridTexts::CustomizationForm));
    SetBorderStyle(bsSizeToolWin);
    SetPosition(poDesigned);
    SetFont(view->Grid()->Font());
    SetBorderWidth(SharedScreenCanvas().MeasureFontHeight(*Font()) / 6);
    Pages_ = New<TPageControl>(this);
    Pages_->SetParent(this);
    Pages_->SetAlign(alClient);
    CreatePages();
    Timer_ = NewOwned<TTimer>(nullptr);
    Timer_->SetInterval(FollowInterval);
    Timer_->OnTimer = [this](QObject*) { FollowView(); };
}

void TcxGridTableCustomizationForm::Destroy() {
    Timer_.reset();
    TForm::Destroy();
}

// The view may be freed before the form.
void TcxGridTableCustomizationForm::Detach() {
    Timer_->SetEnabled(false);
    TForm::Detach();
}

void TcxGridTableCustomizationForm::CreatePages() {
    Columns_ = New<TcxGridTableColumnsListBox>(Pages_, View_);
    ColumnsPage_ =
        AddPage(ResolveResourceString(cxGridTexts::Columns), View_->OptionsCustomize()->ItemMoving, Columns_);
}

TTabSheet* TcxGridTableCustomizationForm::AddPage(const QString& caption, bool isVisible,
                                                  TcxCustomGridTableItemsListBox* list) {
    auto* page = New<TTabSheet>(this);
    page->SetPageControl(Pages_);
    page->SetText(caption);
    page->SetTabVisible(isVisible);
    list->SetParent(page);
    return page;
}

void TcxGridTableCustomizationForm::RefreshLists() {
    Columns_->RefreshItems();
}

void TcxGridTableCustomizationForm::ActivatePage(TTabSheet* page) {
    if (page->TabVisible())
        Pages_->SetActivePage(page);
}

void TcxGridTableCustomizationForm::ShowColumns() {
    ActivatePage(ColumnsPage_);
}

bool TcxGridTableCustomizationForm::Covers(TPoint screenPoint) {
    return HandleAllocated() && IsWindowVisible(Handle()) && GetWindowRect(Handle()).Contains(screenPoint);
}

TRect TcxGridTableCustomizationForm::PressedItemBounds(TcxGridHitCode) const {
    return Columns_->PressedItemBounds();
}

void TcxGridTableCustomizationForm::DoClose(TCloseAction& action) {
    const DestroyGuard gone(this);
    TForm::DoClose(action);
    action = caNone;
    if (!gone.Fired())
        View_->Controller().SetCustomization(false); // which releases it
}

// It hides with a minimized program, and goes when the view isn't seen any more.
void TcxGridTableCustomizationForm::FollowView() {
    TcxGridSite* site = View_->Site();
    TForm* form = site ? GetParentForm(site) : nullptr;
    const bool isMinimized =
        form && form->HandleAllocated() && ::WindowState(form->Handle()) == SIZE_MINIMIZED;
    if (isMinimized)
        ShowWindow(Handle(), TShowState::Hide);
    else if (!site || !site->HandleAllocated() || !IsWindowVisible(site->Handle()))
        View_->Controller().SetCustomization(false);
    else if (!WindowShown(Handle()))
        ShowWindow(Handle(), TShowState::ShowNoActivate);
}
