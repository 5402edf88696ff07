#include "EntryStage.h"
#include "cxDBData.h"
#include "cxGridSite.h"

// What somebody sees on the stage, and what is kept of it.

namespace {

// Pictures, boxes and the like show their values.
bool ShowsText(const TcxCustomEditProperties& properties) {
    return properties.inherits("TcxCustomTextEditProperties") &&
           !properties.inherits("TcxCustomBlobEditProperties");
}

QString TextOf(const TcxCustomEditProperties& properties, const TVariant& value) {
    if (ShowsText(properties))
        return properties.DisplayTextOf(value);
    return value.Kind() == TVarKind::Bytes ? value.ToBytes().toHex() : VarToStr(value);
}

QString TextOf(const TcxCustomEdit& edit) {
    const TcxCustomEditProperties& properties = *edit.OwnProperties();
    return ShowsText(properties) ? edit.DisplayText() : TextOf(properties, edit.EditValue());
}

} // namespace

QString TEntryCell::Name() const {
    if (!*this)
        return "nothing";
    return QChar('a' + Column) + (Id == NewRecord ? " of the new one" : QString::number(Id));
}

// Rules of kinds and settings

bool TEntryStage::IsFrozen(TEntryCell cell) const {
    return cell.Column == 0 && (Has(esReadOnly) || Has(esNoEditing));
}

bool TEntryStage::IsGroupedBy(TEntryCell cell) const {
    return std::ranges::any_of(OpenViews(), [&](const TcxCustomGridTableView* view) {
        return Item(*view, cell.Column)->GroupIndex() >= 0;
    });
}

QString TEntryStage::AcceptedAs(TEntryCell cell, const QString& typed) const {
    const QString accepted = KindOf(cell).AcceptedAs(typed);
    return cell.Column == 0 && Has(esCorrects) ? accepted.toLower() : accepted;
}

// What is seen

int TEntryStage::IdAt(const TcxCustomGridTableView& view, int record) {
    return VarToStr(view.DataController()->ValueAt(record, Item(view, Columns)->Index())).toInt();
}

int TEntryStage::IdOf(const TcxCustomGridRecord& record) {
    return record.HasDataCells()
               ? VarToStr(record.ValueFor(Item(*record.GridView(), Columns)->Index())).toInt()
               : -1;
}

std::optional<int> TEntryStage::RowOf(int id) const {
    for (int row = 0; row < View->DataController()->RowTotal(); ++row)
        if (IdOf({View, row}) == id)
            return row;
    return id == TEntryCell::NewRecord ? std::optional(TcxCustomGridRecord::NewItemRow) : std::nullopt;
}

std::set<int> TEntryStage::SelectedRecords() const {
    std::set<int> ids;
    for (int row = 0; row < View->DataController()->RowTotal(); ++row)
        if (View->DataController()->Selection().IsRowSelected(row))
            ids.insert(IdOf({View, row}));
    return ids;
}

TcxCustomEdit* TEntryStage::Edit() const {
    if (View)
        return View->Controller().Editing().Edit();
    const auto found = std::ranges::find_if(Edits_, &TcxCustomEdit::Focused);
    return found == Edits_.end() ? nullptr : *found;
}

bool TEntryStage::HasTyped() const {
    if (!Edit() || !Edit()->Modified() || !View)
        return Edit() && Edit()->Modified();
    const TcxCustomGridTableItem& item = *View->Controller().FocusedItem();
    return TextOf(*Edit()) !=
           TextOfValue(item.ID(), View->Controller().FocusedRecord().ValueFor(item.Index()));
}

TcxCustomDropDownEdit* TEntryStage::OpenWindow() const {
    auto* edit = qobject_cast<TcxCustomDropDownEdit*>(Edit());
    return edit && edit->PopupShown() ? edit : nullptr;
}

TEntryCell TEntryStage::Focus() const {
    if (!View) {
        const int column = int(std::ranges::find(Edits_, Edit()) - Edits_.begin());
        return column < Columns ? TEntryCell{column + 1, column} : TEntryCell();
    }
    const TcxCustomGridRecord record = View->Controller().FocusedRecord();
    const auto* item = View->Controller().FocusedItem();
    if (!record || !record.HasDataCells())
        return {};
    return {IdOf(record), item && item->ID() < Columns ? item->ID() : -1};
}

std::vector<TEntryCell> TEntryStage::CellsInSight() const {
    std::vector<TEntryCell> cells;
    for (const auto& [cell, text] : Seen())
        if (!Bounds(cell).Empty())
            cells.push_back(cell);
    const bool isNewSeen = !cells.empty() && cells.front().Id == TEntryCell::NewRecord;
    for (int column = 0; View && !isNewSeen && column < Columns; ++column)
        if (const TEntryCell cell{TEntryCell::NewRecord, column}; !Bounds(cell).Empty())
            cells.push_back(cell);
    return cells;
}

TRect TEntryStage::Bounds(TEntryCell cell) const {
    if (!View)
        return Edits_[size_t(cell.Column)]->BoundsRect();
    const auto layout = View->Layout();
    const auto row = RowOf(cell.Id);
    const TcxGridItemPlace* item = layout->PlaceOf(Item(*View, cell.Column));
    const TcxGridRowPlace* place = item && row ? layout->PlaceOfRow(*row) : nullptr;
    const TRect bounds = place ? layout->CellBounds(*place, *item) : TRect();
    return bounds.Bottom <= layout->RowsArea.Bottom && IsInSight(bounds) ? bounds : TRect();
}

// Details may be partly scrolled away.
bool TEntryStage::IsInSight(const TRect& bounds) const {
    const auto isHere = [site = View->Site()](TPoint point) {
        return site->ContainsControl(FindControl(WindowFromPoint(site->ClientToScreen(point))));
    };
    return !bounds.Empty() && isHere(bounds.TopLeft()) && isHere({bounds.Right - 1, bounds.Bottom - 1});
}

TEntrySheet TEntryStage::Seen() const {
    TEntrySheet seen;
    if (!View) {
        for (int column = 0; column < Columns; ++column)
            seen[{column + 1, column}] = TextOf(*Edits_[size_t(column)]);
        return seen;
    }
    if (Setup_.Place == epDetails) {
        for (const auto& [cell, stored] : Stored()) // he would see them if he opened their masters
            seen[cell] = stored.Text;
        for (const TcxCustomGridTableView* view : OpenViews())
            ReadView(*view, seen);
    }
    ReadView(*View, seen);
    if (const int edited = IdEditedIn(*Table_); edited >= 0 && edited != Focus().Id) // in the other view
        for (int column = 0; column < Columns; ++column)
            seen[{edited, column}] =
                TextOfValue(column, Table_->FieldByName(Item(*View, column)->Caption())->Value());
    if (const TcxCustomEdit* edit = Edit())
        seen[Focus()] = TextOf(*edit);
    return seen;
}

void TEntryStage::ReadView(const TcxCustomGridTableView& view, TEntrySheet& seen) const {
    const TcxCustomDataController& data = *view.DataController();
    const auto read = [&](int record) {
        for (int column = 0; column < Columns; ++column) {
            const TcxCustomGridTableItem& item = *Item(view, column);
            seen[{IdAt(view, record), column}] =
                ShowsText(*item.EffectiveProperties())
                    ? data.DisplayTextAt(record, item.Index())
                    : TextOfValue(column, data.ValueAt(record, item.Index()));
        }
    };
    for (int record = 0; record < data.StoredRecordCount(); ++record)
        read(record);
    if (const TcxCustomGridRecord focused = view.Controller().FocusedRecord(); focused.BelongsToNewItemRow())
        read(focused.DataRecordIndex());
}

QString TEntryStage::TextOfValue(int column, const TVariant& value) const {
    return TextOf(*Item(*View, column)->EffectiveProperties(), value);
}

int TEntryStage::IdEditedIn(const TDbTable& table) {
    return table.IsEditing() ? VarToStr(table.FieldByName("id")->Value()).toInt() : -1;
}

// What is kept

std::map<TEntryCell, TStoredEntry> TEntryStage::Stored() const {
    std::map<TEntryCell, TStoredEntry> stored;
    if (!View) {
        for (int column = 0; column < Columns; ++column) {
            const TcxCustomEdit& edit = *Edits_[size_t(column)];
            stored[{column + 1, column}] = {VarToStr(edit.EditValue()),
                                            TextOf(*edit.OwnProperties(), edit.EditValue())};
        }
        return stored;
    }
    if (IsInFile()) {
        ReadFile("t", stored);
        if (Setup_.Place == epDetails)
            ReadFile("u", stored);
        return stored;
    }
    const TcxCustomDataController& data = *View->DataController();
    for (int record = 0; record < data.StoredRecordCount(); ++record)
        for (int column = 0; column < Columns && IdAt(*View, record) != TEntryCell::NewRecord; ++column) {
            const TVariant value = data.ValueAt(record, Item(*View, column)->Index());
            stored[{IdAt(*View, record), column}] = {VarToStr(value), TextOfValue(column, value)};
        }
    return stored;
}

void TEntryStage::ReadFile(const char* table, std::map<TEntryCell, TStoredEntry>& stored) const {
    const auto query = NewOwned<TDbQuery>(nullptr);
    query->SetDatabase(Base_.get());
    query->SQL = QString("SELECT a, b, c, d, id, quote(a), quote(b), quote(c), quote(d) FROM %1").arg(table);
    for (query->SetActive(true); !query->Eof(); query->Next())
        for (int column = 0; column < Columns; ++column)
            stored[{query->Fields()[Columns]->Value().ToInteger(), column}] = {
                query->Fields()[size_t(Columns + 1 + column)]->Text(),
                TextOfValue(column, query->Fields()[size_t(column)]->Value())};
}

std::map<int, int> TEntryStage::Masters() const {
    std::map<int, int> masters;
    const auto query = NewOwned<TDbQuery>(nullptr);
    query->SetDatabase(Base_.get());
    query->SQL = "SELECT id, master FROM u";
    for (query->SetActive(true); !query->Eof(); query->Next())
        masters[query->Fields()[0]->Value().ToInteger()] = VarToStr(query->Fields()[1]->Value()).toInt();
    return masters;
}

int TEntryStage::Master() const {
    const int record = View ? View->MasterRecordIndex() : -1;
    return record < 0 ? 0 : IdAt(*Views_[0], record);
}

bool TEntryStage::IsSettled(TEntryCell cell) const {
    if (IdEditedIn(*Table_) == cell.Id || IdEditedIn(*Details_) == cell.Id)
        return false;
    if (Focus().Id != cell.Id)
        return true;
    if (OpenWindow() || (Edit() && Edit()->Modified()))
        return false;
    return !View || !View->DataController()->Editing().InEditState();
}
