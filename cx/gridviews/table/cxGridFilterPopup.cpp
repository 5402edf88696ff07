#include "cxGridFilterPopup.h"

#include "Guards.h"
#include "Metrics.h"
#include "Text.h"
#include "cxControlRoutines.h"
#include "cxFilterOperators.h"
#include "cxGridItemDataBinding.h"
#include "cxGridSite.h"
#include "cxGridTableView.h"

#include <set>

void TcxGridFilterPopup::Create(TcxGridTableView* view) {
    View_ = view;
    TcxCustomPopupWindow::Create(view->Site());
    OwnerParent = view->Site();
    Placement.HorzAlign = palEnd;
    SetFollowTopmost(true);
    List_ = New<TcxChoiceListBox>(this);
    List_->SetParent(this);
    List_->LookAndFeel()->AttachMaster(view->Site()->LookAndFeel());
    List_->ReleaseOutsideCancels = true;
    List_->OnChoose = [this](int index) {
        Chosen_ = index;
        ClosePopupWindow();
    };
}

bool TcxGridFilterPopup::IsOpenFor(const TcxGridHitTest& button) const {
    return IsPoppedUp() && Button_.IsSameAs(button);
}

bool TcxGridFilterPopup::WasClosedBy(const TcxGridHitTest& press) {
    return std::exchange(ClosedByClick, false) && Button_.IsSameAs(press);
}

// A press on another button opens the list again before the first call has ended; that one then finds no
// choice.
void TcxGridFilterPopup::DropDownFor(const TcxGridHitTest& button) {
    const auto layout = View_->Layout();
    const TcxGridHeaderPlace* header =
        layout ? layout->PlaceOfHeader(button.Item, button.Container) : nullptr;
    if (!header || IsPoppedUp())
        return;
    Button_ = button;
    OwnerBounds = header->Bounds;
    OwnerBounds.Top = header->FilterButton.Top;
    OwnerBounds.Bottom = header->FilterButton.Bottom;
    if (!FillList())
        return;
    FitList();
    WhileAlive(
        this, [&] { View_->PostRectInvalidation(header->Bounds); },
        [&] { View_->Site()->SetMouseCapture(false); }, // the press may end over the list
        [&] { ShowPopupWindow(List_); }, [&] { View_->PostViewRepaint(); }, [&] { List_->Clear(); },
        [&] {
            const int chosen = std::exchange(Chosen_, -1);
            const auto values = std::move(Values_);
            if (chosen >= 0 && Button_.Item)
                ApplyValue(values->ValueAt(chosen));
        });
}

// The list

bool TcxGridFilterPopup::FillList() {
    const TcxWaitCursor waiting;
    const DestroyGuard guard(this);
    const QPointer<TcxGridItemDataBinding> binding = Button_.Item->DataBinding();
    QStringList texts;
    auto values = View_->DataController()->Filter()->CreateValueList();
    binding->FillFilterValueStrings(texts, *values);
    if (guard.Fired() || !binding)
        return false;
    Values_ = std::move(values);
    List_->Clear();
    List_->Items()->AddStrings(texts);
    const int current = Values_->IndexOfCriterion(binding->ItemFilterCriterion());
    List_->SetItemIndex(current < 0 ? Values_->IndexOfKind(fviAll) : current);
    return true;
}

// At least as wide as the header. All of it has room on the screen, above the button or below.
void TcxGridFilterPopup::FitList() {
    constexpr int textMargin = 4;
    SetFont(&View_->Site()->CurrentFont());
    SetFrameStyle(View_->ViewLookAndFeelPainter()->PopupFrameStyle());
    const TcxCustomGridTableFiltering& filtering = *View_->Filtering();
    const TRect button = OwnerScreenBounds();
    const TRect screen = GetMonitorWorkArea(button.TopLeft());
    const int room = std::max(button.Top - screen.Top, screen.Bottom - button.Bottom) -
                     SideInset(TcxSide::Top) - SideInset(TcxSide::Bottom);
    const int rows = std::clamp(room / List_->ItemHeight(), 1, filtering.LimitDropDownRows(List_->Count()));
    int width = filtering.DropDownWidth() > 0 ? filtering.DropDownWidth() : List_->WidestItem() + textMargin;
    if (rows < List_->Count())
        width += Metrics().ScrollBarSize;
    width = std::max(width, OwnerBounds.Width() - HorzFrameSize());
    List_->SetBounds(0, 0, std::min(width, screen.Width() - HorzFrameSize()), rows * List_->ItemHeight());
}

// The choice

// Different values can look alike, as people of one name do: the user who chooses the text means all of them.
static std::vector<TVariant> ValuesShownAs(const TcxFilterValueItem& choice,
                                           const TcxCustomDataController& data, int itemIndex) {
    std::vector<TVariant> values{choice.Value};
    if (!data.ItemComparedAsText(itemIndex))
        return values;
    const TcxDataFilterCriteria& filter = *data.Filter();
    const TcxCustomDataField& field = *data.Fields().FieldAt(itemIndex);
    const auto looksSame = [&](const QString& text) {
        return filter.Options() & fcoCaseInsensitive ? SameText(text, choice.DisplayText)
                                                     : text == choice.DisplayText;
    };
    std::set<TVariant> found{filter.NormalizeValue(choice.Value)};
    for (int record = 0; record < data.StoredRecordCount(); ++record) {
        const TVariant value = data.FilterFieldValue(record, field);
        if (filter.ValueIsNull(value))
            continue;
        if (value.Kind() != choice.Value.Kind())
            return {choice.Value}; // a list compares only with its own kind
        if (looksSame(data.GroupDisplayText(record, itemIndex)) &&
            found.insert(filter.NormalizeValue(value)).second)
            values.push_back(value);
    }
    return values;
}

void TcxGridFilterPopup::ApplyValue(const TcxFilterValueItem& value) {
    if (value.Kind == fviCustom)
        return View_->Filtering()->CustomizeFilter(*Button_.Item);
    auto* column = static_cast<TcxGridColumn*>(Button_.Item.data());
    const QPointer<TcxDataFilterCriteria> filter = View_->DataController()->Filter();
    filter->BeginUpdate();
    InAnyCase(
        [&] {
            if (value.Kind != fviAll)
                filter->SetActive(true);
            switch (value.Kind) {
            case fviAll:
                return column->DataBinding()->ClearFilter();
            case fviBlanks:
                return AddCriterion(focEqual, value, GetFilterResourceString(FilterBlank));
            case fviNonBlanks:
                return AddCriterion(focNotEqual, value, GetFilterResourceString(FilterBlank));
            case fviUserFiltering:
                return column->OnUserFiltering(column, value.Value, value.DisplayText);
            case fviValue:
            case fviTopValue:
                return AddValue(value);
            case fviCustom:
            case fviTopDivider:
                return;
            }
        },
        [&] {
            if (filter)
                filter->EndUpdate();
        });
}

void TcxGridFilterPopup::AddValue(const TcxFilterValueItem& choice) {
    std::vector<TVariant> values = ValuesShownAs(choice, *View_->DataController(), Button_.Item->Index());
    if (values.size() == 1)
        return AddCriterion(focEqual, choice, choice.DisplayText);
    AddCriterion(focInList, {choice.Kind, TVariant::Array(std::move(values)), choice.DisplayText},
                 choice.DisplayText);
}

void TcxGridFilterPopup::AddCriterion(TcxFilterOperatorCode code, const TcxFilterValueItem& value,
                                      const QString& text) {
    View_->DataController()->Filter()->JoinRootByAnd();
    Button_.Item->DataBinding()->AddFilterCriterion(nullptr, code, value.Value, text,
                                                    /*replaceExisting*/ true);
}
