#include "cxLookupGrid.h"

#include "cxData.h"
#include "cxLookAndFeelPainters.h"

namespace {

class TcxLookupGridDataController : public TcxDataController {
public:
    QObject* ItemObject(int index) const override {
        return static_cast<const TcxCustomLookupGrid*>(Owner())->Columns()->Items(index);
    }
};

} // namespace

// Life

void TcxCustomLookupGrid::Create(TComponent* owner) {
    TcxControl::Create(owner);
    Columns_ = CreateColumns();
    Options_ = NewOwned<TcxLookupGridOptions>(this);
    DataController_ = CreateDataController();
    DataController_->OnUpdateControl = [this](const TcxUpdateControlInfo& info) { HandleDataNotice(info); };
    SetColor(clWindow);
    SetControlStyle(ControlStyle() & ~csClickEvents); // a row is chosen when the button is released
    SetWantedKeys(wkArrows | wkChars);
    SetBounds(Left(), Top(), 250, 200);
}

Owned<TcxLookupGridColumns> TcxCustomLookupGrid::CreateColumns() {
    return NewOwned<TcxLookupGridColumns>(this, ColumnClass());
}

ClassOf<TcxLookupGridColumn> TcxCustomLookupGrid::ColumnClass() const {
    return ClassOf<TcxLookupGridColumn>::Of<TcxLookupGridColumn>();
}

Owned<TcxCustomDataController> TcxCustomLookupGrid::CreateDataController() {
    return NewOwned<TcxLookupGridDataController>(this);
}

void TcxCustomLookupGrid::BeforeDestruction() {
    SetScrolling(TcxScrollDirection::None);
    DataController_->OnUpdateControl = nullptr;
    TcxControl::BeforeDestruction();
}

void TcxCustomLookupGrid::Destroy() {
    Columns_.reset();
    DataController_.reset();
    Options_.reset();
    TcxControl::Destroy();
}

void TcxCustomLookupGrid::Loaded() {
    WhileAlive(
        this, [this] { TcxControl::Loaded(); }, [this] { DataController_->OwnerLoaded(); },
        [this] { Changed(); });
}

// Columns

void TcxCustomLookupGrid::AddColumn(TcxLookupGridColumn* column) {
    DataController_->AddItem(column);
}

void TcxCustomLookupGrid::RemoveColumn(TcxLookupGridColumn* column) {
    DataController_->DropItem(column);
    if (FocusedColumn_ == column)
        FocusedColumn_ = nullptr;
}

void TcxCustomLookupGrid::SetFocusedColumn(TcxLookupGridColumn* column) {
    if (Options_->RowSelect())
        column = nullptr;
    if (std::exchange(FocusedColumn_, column) != column)
        Changed();
}

void TcxCustomLookupGrid::SetFocusedColumnIndex(int index) {
    if (Columns_->Count() > 0)
        SetFocusedColumn(Columns_->Items(std::clamp(index, 0, Columns_->Count() - 1)));
}

void TcxCustomLookupGrid::SetIsPopup(bool isPopup) {
    if (std::exchange(IsPopup_, isPopup) != isPopup)
        Changed();
}

// Changes

void TcxCustomLookupGrid::BeginUpdate() {
    ++UpdateCount_;
    DataController_->BeginUpdate();
}

void TcxCustomLookupGrid::EndUpdate() {
    const DestroyGuard guard(this);
    InAnyCase([this] { DataController_->EndUpdate(); },
              [&] {
                  if (!guard.Fired() && --UpdateCount_ == 0 && ChangePending_)
                      FullRefresh();
              });
}

void TcxCustomLookupGrid::Changed() {
    ChangePending_ = true;
    if (UpdateCount_ == 0)
        FullRefresh();
}

void TcxCustomLookupGrid::FullRefresh() {
    ChangePending_ = false;
    GeometryChanged();
}

void TcxCustomLookupGrid::GeometryChanged() {
    if (!DataController_ || IsDestroying()) // not yet, or not any more
        return;
    Layout_ = ComputeLayout(Layout_.TopRow());
    Invalidate();
    TcxControl::GeometryChanged();
}

int TcxCustomLookupGrid::FrameThickness() const {
    return IsPopup_ ? 0 : PainterClass()->FrameSize();
}

void TcxCustomLookupGrid::LookAndFeelUpdated(TcxLookAndFeel&, TcxLookAndFeelValues) {
    if (DataController_)
        Changed();
}

void TcxCustomLookupGrid::AfterFontChange() {
    WhileAlive(
        this, [this] { TcxControl::AfterFontChange(); }, [this] { GeometryChanged(); });
}

void TcxCustomLookupGrid::AfterColorChange() {
    WhileAlive(
        this, [this] { Invalidate(); }, [this] { TcxControl::AfterColorChange(); });
}

// What the data tell

void TcxCustomLookupGrid::HandleDataNotice(const TcxUpdateControlInfo& info) {
    if (const auto* focus = dynamic_cast<const TcxFocusedRowChangedInfo*>(&info))
        FocusedRowChanged(focus->PrevFocusedRowIndex, focus->FocusedRowIndex);
    else if (const auto* selection = dynamic_cast<const TcxSelectionChangedInfo*>(&info))
        SelectionChanged(*selection);
    else if (const auto* edited = dynamic_cast<const TcxUpdateRecordInfo*>(&info))
        InvalidateRow(DataController_->RowOfRecord(edited->RecordIndex, false));
    else if (dynamic_cast<const TcxDataChangedInfo*>(&info))
        DataChanged();
    else if (dynamic_cast<const TcxLayoutChangedInfo*>(&info))
        FullRefresh();
}

void TcxCustomLookupGrid::DataChanged() {
    WhileAlive(
        this, [this] { FullRefresh(); }, [this] { OnDataChanged(this); });
}

void TcxCustomLookupGrid::FocusedRowChanged(int oldRow, int row) {
    if (!KeepsView_ && !Layout_.IsWhollyVisible(row)) {
        FullRefresh();
        return MakeFocusedRowVisible();
    }
    InvalidateRow(oldRow);
    InvalidateRow(row);
}

void TcxCustomLookupGrid::SelectionChanged(const TcxSelectionChangedInfo& info) {
    if (info.RowIndexCount() == 0)
        return FullRefresh();
    for (int i = 0; i < info.RowIndexCount(); ++i)
        InvalidateRow(info.RowIndexAt(i));
}
