#include "cxLookupDBGrid.h"

#include "Asking.h"
#include "cxDB.h"
#include "cxDBEdit.h"
#include "cxEditDBRegisteredRepositoryItems.h"
#include "cxLookAndFeelPainters.h"

namespace {

class TcxLookupDBGridDefaultValuesProvider : public TcxCustomDBEditDefaultValuesProvider {
public:
    bool DataHasDisplayFormat(bool) const override {
        const auto& column = static_cast<const TcxLookupDBGridColumn&>(*Owner());
        return column.Grid() && column.Grid()->DataController()->ItemTextStored(column.Index());
    }
};

class TcxLookupGridDBDataController : public TcxDBDataController {
public:
    void Create(TComponent* owner) override {
        TcxDBDataController::Create(owner);
        DataModeController()->SetSyncMode(false);
        DataModeController()->SyncInsert = false;
    }
    using TcxDBDataController::Create;

    QObject* ItemObject(int index) const override { return Grid().Columns()->Items(index); }
    bool OnlyReads() const override { return !DataModeController()->SyncMode(); }
    void GridModeScrolled() override { Grid().RefreshScrollBars(); }
    // Finds the focused record again by its key: the cursor may be elsewhere, and record numbers may change.
    void ReloadRecords() override {
        const TAsking asking(&Grid()); // the fields' handlers make texts
        const int focused = HasRecordKeys() ? CurrentRecordIndex() : -1;
        const TVariant key = focused < 0 ? TVariant::Null() : RecordKeyValues(focused);
        WhileAlive(
            this, [&] { TcxDBDataController::ReloadRecords(); },
            [&] {
                const int record = focused >= 0 ? FindRecordByKeys(key) : -1;
                if (record >= 0 || (focused >= 0 && Grid().IsPopup())) // else the next record gets the focus
                    Info().FocusRecordLater(record);
            });
    }

private:
    TcxCustomLookupDBGrid& Grid() const { return static_cast<TcxCustomLookupDBGrid&>(*Owner()); }
};

} // namespace

// The column

Owned<TcxCustomEditDefaultValuesProvider> TcxLookupDBGridColumn::CreateDefaultValuesProvider() {
    return NewOwned<TcxLookupDBGridDefaultValuesProvider>(this);
}

void TcxLookupDBGridColumn::Assign(const TPersistent* source) {
    if (const auto* other = qobject_cast<const TcxLookupDBGridColumn*>(source))
        SetFieldName(other->FieldName());
    TcxLookupGridColumn::Assign(source);
}

TcxDBDataController* TcxLookupDBGridColumn::DataController() const {
    return Grid() ? static_cast<TcxDBDataController*>(Grid()->DataController()) : nullptr;
}

QString TcxLookupDBGridColumn::FieldName() const {
    return DataController() ? DataController()->FieldNameOfItem(Index()) : QString();
}

void TcxLookupDBGridColumn::SetFieldName(const QString& name) {
    if (!DataController() || name == FieldName())
        return;
    WhileAlive(
        this, [&] { DataController()->ChangeItemFieldName(Index(), name); }, [this] { BindFieldDefaults(); },
        [this] { Changed(); });
}

TField* TcxLookupDBGridColumn::Field() const {
    return DataController() ? DataController()->FieldOfItem(Index()) : nullptr;
}

void TcxLookupDBGridColumn::BindFieldDefaults() {
    static_cast<TcxCustomDBEditDefaultValuesProvider*>(DefaultValuesProvider())->BindField(Field());
}

QString TcxLookupDBGridColumn::DefaultCaption() const {
    const TField* field = Field();
    return field ? field->DisplayName() : FieldName();
}

int TcxLookupDBGridColumn::DefaultWidth() const {
    const TField* field = Field();
    if (!field)
        return TcxLookupGridColumn::DefaultWidth();
    TcxCanvas& canvas = Grid()->DrawingCanvas();
    const TFont& font = Grid()->CurrentFont();
    canvas.ReplaceFont(font);
    const int width = canvas.MeasureTextWidth("0") * field->DisplayWidth + 4;
    return Grid()->Options()->ShowHeader()
               ? std::max(width, Grid()->PainterClass()->HeaderWidthFor(canvas, AllBorders, Caption(), font))
               : width;
}

TcxEditRepositoryItem* TcxLookupDBGridColumn::DefaultRepositoryItem() const {
    return DBRepositoryItemsInstance().ItemForField(Field());
}

TcxLookupDBGridColumn* TcxLookupDBGridColumns::ColumnByFieldName(const QString& name) const {
    for (int i = 0; i < Count(); ++i)
        if (SameFieldName(Items(i)->FieldName(), name))
            return Items(i);
    return nullptr;
}

// The grid

ClassOf<TcxLookupGridColumn> TcxCustomLookupDBGrid::ColumnClass() const {
    return ClassOf<TcxLookupGridColumn>::Of<TcxLookupDBGridColumn>();
}

Owned<TcxLookupGridColumns> TcxCustomLookupDBGrid::CreateColumns() {
    return NewOwned<TcxLookupDBGridColumns>(this, ColumnClass());
}

Owned<TcxCustomDataController> TcxCustomLookupDBGrid::CreateDataController() {
    return NewOwned<TcxLookupGridDBDataController>(this);
}

void TcxCustomLookupDBGrid::SetColumnFieldNames(const QString& names) {
    ChangeAtOnce([&] {
        Columns()->Clear();
        for (const QString& name : SplitFieldNames(names))
            Columns()->Add()->SetFieldName(name);
    });
}

void TcxCustomLookupDBGrid::DataChanged() {
    for (int i = 0; i < Columns()->Count(); ++i)
        Columns()->Items(i)->BindFieldDefaults();
    TcxCustomLookupGrid::DataChanged();
}

// The scroll bar counts all records, not only those that are loaded.

bool TcxCustomLookupDBGrid::ScrollsThroughDataSet() const {
    return DataController()->InGridMode() && DataController()->DataSetSequenced();
}

void TcxCustomLookupDBGrid::FillScrollBarData() {
    if (!ScrollsThroughDataSet())
        return TcxCustomLookupGrid::FillScrollBarData();
    const int page = Layout().VisibleRowCount();
    LoadScrollBarRange(sbVertical, {.Max = DataController()->DataSetRecordCount() + page - 2,
                                    .Page = page,
                                    .Position = std::max(DataController()->DataSetRecNo() - 1, 0)});
}

void TcxCustomLookupDBGrid::ScrollContent(TScrollBarKind kind, TScrollCode code, int& position) {
    if (kind != sbVertical || !ScrollsThroughDataSet())
        return TcxCustomLookupGrid::ScrollContent(kind, code, position);
    const DestroyGuard guard(this);
    switch (code) {
    case scLineUp:
    case scLineDown:
        FocusNextRow(code == scLineDown);
        break;
    case scPageUp:
        PageUp();
        break;
    case scPageDown:
        PageDown();
        break;
    case scPosition:
    case scTop:
    case scBottom:
        DataController()->MoveDataSetRecNo(position + 1);
        break;
    case scTrack: // follows when the thumb is let go
        return;
    case scEndScroll:
        break;
    }
    if (guard.Fired())
        return;
    position = DataController()->DataSetRecNo() - 1;
    ChooseFocusedRow(RowCount() > 0);
}
