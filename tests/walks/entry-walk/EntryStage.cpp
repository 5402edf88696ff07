#include "EntryStage.h"

#include "EditorKinds.h"
#include "Edits.h"
#include "cxDB.h"
#include "cxDBLookupComboBox.h"
#include "cxGridBandedTableView.h"
#include "cxGridCardView.h"
#include "cxGridDBTableView.h"
#include "cxGridRecordDetails.h"
#include "cxGridSite.h"
#include "cxPopupEdit.h"

namespace {

constexpr int Records = 6;
const QStringList FieldNames = {"a", "b", "c", "d", "id"};

struct TSetting {
    const char* Name;
    void (*SetEditor)(TcxCustomEditProperties&) = nullptr; // of the first column
    void (*SetView)(TcxCustomGridTableView&) = nullptr;
};

const TSetting Settings[] = {
    {"ReadOnly", [](auto& editor) { editor.SetReadOnly(true); }},
    {"NoEditing", nullptr,
     [](auto& view) {
         view.OnEditing = [](TcxCustomGridTableView*, TcxCustomGridTableItem* item, bool& allow) {
             allow = item->ID() > 0;
         };
     }},
    {"Asks", [](auto& editor) { editor.OnValidate = [](QObject*, TVariant&, QString&, bool&) {}; }},
    {"Corrects",
     [](auto& editor) {
         editor.OnValidate = [](QObject*, TVariant& value, QString&, bool&) {
             value = VarToStr(value).toLower();
         };
     }},
    {"Refuses",
     [](auto& editor) {
         if (editor.KeepsValueOnEnter()) // else nobody would get away from there
             editor.OnValidate = [](QObject*, TVariant&, QString& text, bool& error) {
                 error = true;
                 text = "No";
             };
     }},
    {"Limits",
     [](auto& editor) {
         editor.setProperty("MaxLength", 2);
         editor.setProperty("MaxValue", 20);
     }},
    {"HideCursor", [](auto& editor) { editor.setProperty("HideCursor", true); }},
    {"ClearKey",
     [](auto& editor) {
         editor.ClearKey = TShortCut{VK_DELETE, ssCtrl};
     }},
    {"ImmediatePost", [](auto& editor) { editor.ImmediatePost = true; }},
    {"ImmediateUpdateText", [](auto& editor) { editor.setProperty("ImmediateUpdateText", true); }},
    {"ValidateOnEnter",
     [](auto& editor) { editor.ValidateOnEnter = !editor.inherits("TcxCustomMemoProperties"); }},
    {"NoAutoSelect", [](auto& editor) { editor.SetAutoSelect(false); }},
    {"GridMode", nullptr,
     [](auto& view) {
         if (auto* data = qobject_cast<TcxDBDataController*>(view.DataController()))
             data->DataModeController()->SetGridMode(true);
     }},
    {"AlwaysShowEditor", nullptr, [](auto& view) { view.OptionsBehavior()->AlwaysShowEditor = true; }},
    {"EnterGoesOn", nullptr, [](auto& view) { view.OptionsBehavior()->GoToNextCellOnEnter = true; }},
    {"TabGoesOn", nullptr, [](auto& view) { view.OptionsBehavior()->FocusCellOnTab = true; }},
    {"LateEditor", nullptr, [](auto& view) { view.OptionsBehavior()->ImmediateEditor = false; }},
    {"IncSearch", nullptr, [](auto& view) { view.OptionsBehavior()->SetIncSearch(true); }},
    {"Sorted", nullptr,
     [](auto& view) {
         if (!view.DataController()->InGridMode())
             view.Items()[3]->SetSortOrder(soAscending);
     }},
    {"Grouped", nullptr,
     [](auto& view) {
         if (view.DataController()->InGridMode() || !view.Items()[2]->GroupingAllowed())
             return;
         view.Items()[2]->SetGroupIndex(0);
         view.DataController()->Groups().ExpandAll(true);
     }},
    {"NewItemRow", nullptr, [](auto& view) { view.OptionsView()->setProperty("NewItemRow", true); }},
    {"Appending", nullptr, [](auto& view) { view.OptionsData()->Appending = true; }},
    {"MultiSelect", nullptr, [](auto& view) { view.OptionsSelection()->SetMultiSelect(true); }},
    {"NoQuestion", nullptr, [](auto& view) { view.OptionsData()->DeletingConfirmation = false; }},
    {"Navigator", nullptr, [](auto& view) { view.OptionsView()->SetNavigator(true); }},
};
static_assert(std::size(Settings) == esCount);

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

const char* NameOf(TEntryPlace place) {
    static constexpr const char* names[] = {"alone",   "table",     "bands",  "cards",
                                            "dataset", "two views", "details"};
    static_assert(std::size(names) == epCount);
    return names[place];
}

const char* NameOf(TEntrySettings setting) {
    return Settings[setting].Name;
}

QString TEntryCell::Name() const {
    if (!*this)
        return "nothing";
    return QChar('a' + Column) + (Id == NewRecord ? " of the new one" : QString::number(Id));
}

QString TEntrySetup::Told() const {
    QStringList words = {EntryKinds()[Kind].Name, "beside", EntryKinds()[OtherKind].Name, "in",
                         NameOf(TEntryPlace(Place))};
    for (int setting = 0; setting < esCount; ++setting)
        if (Settings >> setting & 1)
            words << NameOf(TEntrySettings(setting));
    return words.join(' ');
}

// Making it

TEntryStage::TEntryStage(const TEntrySetup& setup) : Setup_(setup) {
    FillBase();
    Form = NewOwned<TForm>(nullptr);
    Form->SetPosition(poDesigned);
    Form->SetBorderStyle(bsNone);
    Form->SetBounds(100, 100, 700, 800);
    if (setup.Place == epAlone) {
        AddEdits();
        return;
    }
    TcxGrid* grid = AddGrid(0);
    AddView(grid, nullptr, Source_.get());
    if (setup.Place == epTwoViews)
        AddView(AddGrid(400), nullptr, Source_.get());
    if (setup.Place == epDetails)
        AddView(grid, View->Level(), DetailSource_.get());
    ShowView();
}

const TEntryKind& TEntryStage::KindOf(int column) const {
    return EntryKinds()[column < 2 ? Setup_.Kind : column == 2 ? Setup_.OtherKind : 0];
}

void TEntryStage::FillBase() {
    Base_->Open(":memory:");
    QString sql = "CREATE TABLE towns (id INTEGER PRIMARY KEY, name VARCHAR(12));"
                  "INSERT INTO towns VALUES (1, 'Bonn'), (2, 'Brest'), (3, 'Oslo'), (4, 'Riga');";
    for (const char* table : {"t", "u"}) { // the records of the second are details of the first's
        sql += QString("CREATE TABLE %1 (id INTEGER PRIMARY KEY, master INTEGER").arg(table);
        for (int column = 0; column < Columns; ++column)
            sql += QString(", %1 %2").arg(FieldNames[column], KindOf(column).Field);
        sql += ");";
        for (int id = 1; id <= Records; ++id) {
            const bool isDetail = *table == 'u';
            sql += QString("INSERT INTO %1 VALUES (%2, %3")
                       .arg(table)
                       .arg(id + 100 * isDetail)
                       .arg((id + 1) / 2);
            for (int column = 0; column < Columns; ++column) {
                const QStringList& stored = KindOf(column).Stored;
                const QString& text = stored[(id + column) % stored.size()];
                sql += text.isEmpty() ? ", NULL" : QString(", '%1'").arg(text);
            }
            sql += ");";
        }
    }
    Base_->Execute(sql);
    const auto open = [&](Owned<TDbTable>& table, Owned<TDataSource>& source, const char* name) {
        table = NewOwned<TDbTable>(nullptr);
        source = NewOwned<TDataSource>(nullptr);
        table->SetDatabase(Base_.get());
        table->TableName = name;
        table->IndexFieldNames = *name == 'u' ? "master" : "";
        source->SetDataSet(table.get());
        table->SetActive(true);
    };
    open(Towns_, TownSource_, "towns");
    open(Table_, Source_, "t");
    open(Details_, DetailSource_, "u");
}

void TEntryStage::Prepare(TcxCustomEditProperties& properties, int column) {
    AddChoices(properties);
    if (auto* items = qobject_cast<TStrings*>(properties.property("Items").value<QObject*>()))
        for (const char* item : {"0", "1", "2"})
            items->Add(item);
    if (auto* lookup = qobject_cast<TcxLookupComboBoxProperties*>(&properties)) {
        lookup->SetKeyFieldNames("id");
        lookup->SetListFieldNames("name");
        lookup->SetListSource(TownSource_.get());
    }
    if (auto* popup = qobject_cast<TcxPopupEditProperties*>(&properties)) {
        auto* content = New<TEdit>(Form.get());
        content->SetVisible(false);
        content->SetParent(Form.get());
        popup->SetPopupControl(content);
    }
    for (const auto& [name, value] : KindOf(column).Settings)
        properties.setProperty(name, value);
    for (int setting = 0; column == 0 && setting < esCount; ++setting)
        if (Has(TEntrySettings(setting)) && Settings[setting].SetEditor)
            Settings[setting].SetEditor(properties);
}

void TEntryStage::AddEdits() {
    for (int column = 0; column < Columns; ++column) {
        const Owned<TcxCustomEditProperties> kind(
            RegisteredEditProperties().ClassNamed(KindOf(column).Properties).New(nullptr));
        TcxCustomEdit* edit = kind->EditControlClass().New(Form.get());
        edit->SetBounds(10, 10 + 90 * column, 160, 80);
        edit->SetParent(Form.get());
        Prepare(*edit->OwnProperties(), column);
        if (column == 0 && Has(esNoEditing))
            edit->OnEditing = [](QObject*, bool& allow) { allow = false; };
        edit->SetEditValue(Table_->FieldByName(FieldNames[column])->Value());
        Edits_.push_back(edit);
    }
    Form->Show();
    Edits_.back()->SetFocus();
    desktop.Process();
}

TcxCustomGridTableView* TEntryStage::MakeView() {
    switch (Setup_.Place) {
    case epBands: {
        auto* view = New<TcxGridBandedTableView>(Form.get());
        view->Bands()->Add();
        view->Bands()->Add();
        return view;
    }
    case epCards:
        return New<TcxGridCardView>(Form.get());
    case epDataset:
    case epTwoViews:
    case epDetails:
        return New<TcxGridDBTableView>(Form.get());
    default:
        return New<TcxGridTableView>(Form.get());
    }
}

TcxGrid* TEntryStage::AddGrid(int top) {
    auto* grid = New<TcxGrid>(Form.get());
    grid->SetBounds(0, top, 700, 400);
    grid->SetParent(Form.get());
    return grid;
}

// Without a parent it stands by itself, else it shows details.
void TEntryStage::AddView(TcxGrid* grid, TcxGridLevel* parent, TDataSource* source) {
    auto* level = New<TcxGridLevel>(Form.get());
    level->SetParentComponent(parent ? static_cast<TComponent*>(parent) : grid);
    View = MakeView();
    View->SetParentComponent(grid);
    level->SetGridView(View);
    if (!parent)
        Views_.push_back(View);
    for (int i = 0; i <= Columns; ++i) {
        TcxCustomGridTableItem& item = *View->CreateItem();
        item.SetCaption(FieldNames[i]);
        item.SetWidth(i < Columns ? 130 : 30);
        BindItem(item, FieldNames[i]);
        if (i == Columns) {
            item.Options()->SetEditing(false);
            item.Options()->setProperty("Grouping", false); // else new ones would get the number of another
            continue;
        }
        item.SetPropertiesClassName(KindOf(i).Properties);
        Prepare(*item.Properties(), i);
        if (Setup_.Place == epBands) // two lines in the second band
            static_cast<TcxGridBandedColumn&>(item).Position()->SetBandIndex(i > 0);
        if (Setup_.Place == epBands && i == 3)
            static_cast<TcxGridBandedColumn&>(item).Position()->SetRowIndex(1);
    }
    View->OptionsView()->setProperty("DataRowHeight", 40);
    View->OptionsView()->setProperty("GroupByBox", true);
    if (auto* data = qobject_cast<TcxDBDataController*>(View->DataController())) {
        data->SetKeyFieldNames("id");
        data->SetMasterKeyFieldNames(parent ? "id" : "");
        data->SetDetailKeyFieldNames(parent ? "master" : "");
        data->SetDataSource(source);
    } else {
        CopyRecords();
    }
    for (int setting = 0; setting < esCount; ++setting)
        if (Has(TEntrySettings(setting)) && Settings[setting].SetView)
            Settings[setting].SetView(*View);
}

void TEntryStage::ShowView() {
    View = Views_.front();
    for (int i = 0; i < 3; ++i) // closes windows that open by themselves
        desktop.Then([this] {
            FollowFocus();
            if (OpenWindow())
                desktop.Key(VK_ESCAPE);
        });
    Form->Show();
    desktop.Process();

    View->Site()->SetFocus();
    View->Controller().MoveFocusToRow(0);
    desktop.Wait(1);
}

// Those of opened records, too.
std::vector<TcxCustomGridTableView*> TEntryStage::OpenViews() const {
    std::vector<TcxCustomGridTableView*> views = Views_;
    for (int row = 0; Setup_.Place == epDetails && row < Views_[0]->DataController()->RowTotal(); ++row) {
        const TcxCustomGridRecord record(Views_[0], row);
        if (record.HasDataCells() && record.IsUnfolded())
            if (auto* view = qobject_cast<TcxCustomGridTableView*>(record.Details().ActiveView()))
                views.push_back(view);
    }
    return views;
}

bool TEntryStage::TurnToOtherView() {
    const auto views = View ? OpenViews() : Views_;
    const auto here = std::ranges::find(views, View.data());
    if (views.size() < 2)
        return false;
    View = here == views.end() || here + 1 == views.end() ? views[0] : *(here + 1);
    return View->Site() != nullptr;
}

void TEntryStage::FollowFocus() {
    if (Views_.empty())
        return;
    for (TcxCustomGridTableView* view : OpenViews())
        if (view->Site() && view->Site()->IsFocusedNow())
            View = view;
    if (!View || !View->Site()) // it has been closed
        View = Views_[0];
}

TcxCustomGridTableItem* TEntryStage::Item(const TcxCustomGridTableView& view, int column) {
    return *std::ranges::find(view.Items(), column, &TcxCustomGridTableItem::ID);
}

void TEntryStage::BindItem(TcxCustomGridTableItem& item, const QString& field) {
    if (auto* binding = qobject_cast<TcxGridItemDBDataBinding*>(item.DataBinding()))
        binding->SetFieldName(field);
    else
        View->DataController()->SetItemValueType(item.Index(),
                                                 ValueTypeClassOfField(Table_->FieldByName(field)));
}

void TEntryStage::CopyRecords() {
    TcxCustomDataController& data = *View->DataController();
    data.ChangeStoredRecordCount(Records);
    for (Table_->First(); !Table_->Eof(); Table_->Next())
        for (int i = 0; i <= Columns; ++i)
            data.ChangeValueAt(Table_->RecNo() - 1, i, Table_->FieldByName(FieldNames[i])->Value());
    LastId_ = Records;
    data.OnAfterPost = [this, &data](QObject*) {
        for (int record = 0; record < data.StoredRecordCount(); ++record)
            if (IdAt(*View, record) == TEntryCell::NewRecord)
                data.ChangeValueAt(record, Item(*View, Columns)->Index(), ++LastId_);
    };
}

// Rules of kinds and settings

bool TEntryStage::IsFrozen(TEntryCell cell) const {
    return cell.Column == 0 && (Has(esReadOnly) || Has(esNoEditing));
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
    return bounds.Bottom <= layout->RowsArea.Bottom ? bounds : TRect();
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
    if (const int edited = IdEditedInFile(); edited >= 0 && edited != Focus().Id) // in the other view
        for (int column = 0; column < Columns; ++column)
            seen[{edited, column}] = TextOfValue(column, Table_->FieldByName(FieldNames[column])->Value());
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

int TEntryStage::IdEditedInFile() const {
    return IsInFile() && Table_->IsEditing() ? VarToStr(Table_->FieldByName("id")->Value()).toInt() : -1;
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

bool TEntryStage::IsSettled(TEntryCell cell) const {
    if (IdEditedInFile() == cell.Id ||
        (Details_->IsEditing() && VarToStr(Details_->FieldByName("id")->Value()).toInt() == cell.Id))
        return false;
    if (Focus().Id != cell.Id)
        return true;
    if (OpenWindow() || (Edit() && Edit()->Modified()))
        return false;
    return !View || !View->DataController()->Editing().InEditState();
}

void TEntryStage::WriteElsewhere(TEntryCell cell, const QString& text) {
    Base_->Execute(QString("UPDATE %4 SET %1 = '%2' WHERE id = %3")
                       .arg(FieldNames[cell.Column], text)
                       .arg(cell.Id)
                       .arg(cell.Id > 100 ? "u" : "t"));
}

void TEntryStage::ReadAnew() {
    Table_->Refresh();
    Details_->Refresh();
}
