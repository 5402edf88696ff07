#include "CxDemoForm.h"

#include "BandSheet.h"
#include "Bitmap.h"
#include "Buttons.h"
#include "CardSheet.h"
#include "ContainerSheet.h"
#include "DataSheet.h"
#include "DropDownPictures.h"
#include "EditorSheet.h"
#include "FilterSheet.h"
#include "GridSheet.h"
#include "GroupSheet.h"
#include "HandSheet.h"
#include "LabelSheet.h"
#include "LinesControl.h"
#include "ListContainer.h"
#include "MaskSheet.h"
#include "MessageQueue.h"
#include "Overlays.h"
#include "PageControlSheet.h"
#include "PainterSheet.h"
#include "SliderSheet.h"
#include "cxDropDownWindow.h"

namespace {

const struct {
    const char* Name;
    TcxPainter Painter;
} Looks[] = {
    {"Ultra-flat", &TcxUltraFlatLookAndFeelPainter::Instance()},
    {"Flat", &TcxFlatLookAndFeelPainter::Instance()},
    {"Standard", &TcxStandardLookAndFeelPainter::Instance()},
    {"Native", &TcxWinXPLookAndFeelPainter::Instance()},
};

// Drops a list down from a control.
Owned<TcxCustomPopupWindow> NewListPopup(TControl* owner) {
    auto popup = NewOwned<TcxCustomPopupWindow>(owner);
    popup->OwnerParent = owner;
    popup->OwnerBounds = owner->ClientRect();
    popup->SetFrameStyle(TcxPopupFrame::Line);
    popup->FrameColor = clBtnShadow;
    auto* container = New<TListContainer>(popup.get());
    container->SetBounds(0, 0, 180, 120);
    container->Style()->SetBorderStyle(cbsNone);
    container->Style()->SetHotTrack(false);
    container->Style()->SetTransparentBorder(false);
    for (int i = 1; i <= 20; ++i)
        container->List()->Items()->Add(QString("Table %1").arg(i));
    container->List()->SetItemIndex(1);
    container->SetParent(popup.get());
    return popup;
}

// As it comes to the screen.
void SaveWindow(TForm& form, const QString& fileName) {
    DispatchWaitingMessages();
    form.Update();
    ComposedPicture(form.Handle()).save(fileName);
}

// Saves a sheet of controls. The answer is the form that shows it.
template <class TSheet>
Owned<TForm> SaveSheet(const QString& fileName) {
    Owned<TForm> form = NewOwned<TForm>(nullptr);
    form->SetBorderStyle(Forms::bsNone);
    auto* sheet = New<TSheet>(form.get());
    sheet->SetParent(form.get());
    form->SetBounds(0, 0, sheet->Width(), sheet->Height());
    form->Show();
    SaveWindow(*form, fileName);
    return form;
}

// In each look.
template <class TSheet>
void SaveDressed(const QString& fileName) {
    const Owned<TForm> form = SaveSheet<TSheet>(fileName + " Ultra-flat.png");
    for (const auto& [name, kind, native] : {std::tuple("Flat", lfFlat, false),
                                             {"Standard", lfStandard, false},
                                             {"Native", lfUltraFlat, true}}) {
        static_cast<TSheet*>(form->Controls(0))->Dress(kind, native);
        SaveWindow(*form, QString("%1 %2.png").arg(fileName, name));
    }
}

} // namespace

void TCxDemoForm::Create(TComponent* owner) {
    CreateNew(owner);
    SetText("Custom-drawn controls");
    SetClientWidth(TPainterSheet::SheetSize.Width + 20);
    SetClientHeight(TPainterSheet::SheetSize.Height + 40);
    Pages_ = New<TPageControl>(this);
    Pages_->SetParent(this);
    Pages_->SetAlign(alClient);
    for (const auto& [name, painter] : Looks) {
        TPainterSheet* sheet = New<TPainterSheet>(this);
        sheet->Painter = painter;
        sheet->SetParent(AddPage(name));
    }
    TWinControl* containers = AddPage("Containers");
    New<TContainerSheet>(this)->SetParent(containers);
    auto* opener = New<TButton>(this);
    opener->SetText("Drop down");
    opener->SetBounds(10, 380, 64, 25);
    opener->SetParent(containers);
    ListPopup_ = NewListPopup(opener);
    opener->OnClick = [this](QObject*) { ListPopup_->ShowPopupWindow(); };

    New<TEditorSheet>(this)->SetParent(AddPage("Editors"));
    New<TMaskSheet>(this)->SetParent(AddPage("Masks"));
    New<TSliderSheet>(this)->SetParent(AddPage("Sliders"));
    New<TLabelSheet>(this)->SetParent(AddPage("Labels"));
    New<TGroupSheet>(this)->SetParent(AddPage("Groups"));
    New<TGridSheet>(this)->SetParent(AddPage("Grids"));
    New<TDataSheet>(this)->SetParent(AddPage("Data"));
    New<THandSheet>(this)->SetParent(AddPage("Records"));
    New<TBandSheet>(this)->SetParent(AddPage("Bands"));
    New<TCardSheet>(this)->SetParent(AddPage("Cards"));
    New<TFilterSheet>(this)->SetParent(AddPage("Filters"));

    auto* pages = New<TPageControlSheet>(this);
    pages->SetParent(AddPage("Pages"));
    pages->SetAlign(alClient);
    pages->Arrange(TPageControlSheet::Scrolled);

    TWinControl* scrolling = AddPage("Scrolling");
    int place = 0;
    for (const auto& [kind, native] :
         {std::pair(lfUltraFlat, false), {lfFlat, false}, {lfStandard, false}, {lfUltraFlat, true}}) {
        TLinesControl* lines = New<TLinesControl>(this);
        lines->SetBounds(12 + place % 2 * 320, 12 + place / 2 * 200, 300, 180);
        lines->LookAndFeel()->SetKind(kind);
        lines->LookAndFeel()->SetNativeStyle(native);
        lines->SetParent(scrolling);
        ++place;
    }
}

TWinControl* TCxDemoForm::AddPage(const QString& caption) {
    TTabSheet* page = New<TTabSheet>(this);
    page->SetPageControl(Pages_);
    page->SetText(caption);
    return page;
}

void TCxDemoForm::SaveLooks(const QString& folder) {
    for (const auto& [name, painter] : Looks) {
        const Owned<TPainterSheet> sheet = NewOwned<TPainterSheet>(nullptr);
        sheet->Painter = painter;
        const Owned<TBitmap> picture = NewOwned<TBitmap>();
        picture->SetSize(TPainterSheet::SheetSize.Width, TPainterSheet::SheetSize.Height);
        TcxCanvas canvas(picture->Canvas());
        sheet->PaintSheet(canvas);
        picture->Image().save(QString("%1/%2.png").arg(folder, name));
    }

    for (const auto& [name, kind, native] : {std::tuple("Ultra-flat", lfUltraFlat, false),
                                             {"Flat", lfFlat, false},
                                             {"Standard", lfStandard, false},
                                             {"Native", lfUltraFlat, true}}) {
        const Owned<TBitmap> picture = NewOwned<TBitmap>();
        picture->SetSize(TEditorSheet::StatesSize.Width, TEditorSheet::StatesSize.Height);
        TcxCanvas canvas(picture->Canvas());
        TEditorSheet::PaintStates(canvas, kind, native);
        picture->Image().save(QString("%1/Editors %2.png").arg(folder, name));
    }
    SaveSheet<TEditorSheet>(folder + "/Editors.png");
    PaintDropDowns().save(folder + "/DropDowns.png");
    SaveSheet<TSliderSheet>(folder + "/Sliders.png");
    SaveSheet<TLabelSheet>(folder + "/Labels.png");
    SaveSheet<TGroupSheet>(folder + "/Groups.png");
    SaveDressed<TGridSheet>(folder + "/Grids");
    SaveDressed<TDataSheet>(folder + "/Data");
    SaveDressed<THandSheet>(folder + "/Records");
    SaveDressed<TBandSheet>(folder + "/Bands");
    SaveDressed<TCardSheet>(folder + "/Cards");
    SaveDressed<TFilterSheet>(folder + "/Filters");
    const Owned<TForm> form = SaveSheet<TContainerSheet>(folder + "/Containers.png");
    TControl* sheet = form->Controls(0);
    const Owned<TcxCustomPopupWindow> popup = NewListPopup(static_cast<TWinControl*>(sheet)->Controls(0));
    popup->SetTakesFocus(false);
    popup->ShowPopupWindow();
    SaveWindow(*popup, folder + "/Popup.png");

    auto* pages = New<TPageControlSheet>(form.get());
    pages->SetParent(form.get());
    pages->BringToFront();
    form->SetBounds(0, 0, pages->Width(), pages->Height());
    for (const auto& [name, arrangement] : {std::pair("OneLine", TPageControlSheet::OneLine),
                                            {"Scrolled", TPageControlSheet::Scrolled},
                                            {"Rows", TPageControlSheet::Rows},
                                            {"Turned", TPageControlSheet::Turned}}) {
        pages->Arrange(arrangement);
        SaveWindow(*form, QString("%1/Pages%2.png").arg(folder, name));
    }
}
