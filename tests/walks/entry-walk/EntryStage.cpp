#include "EntryStage.h"

#include "Dates.h"
#include "EditorKinds.h"
#include "Edits.h"
#include "cxDBLookupComboBox.h"
#include "cxGridSite.h"
#include "cxPopupEdit.h"

namespace {

constexpr int Records = 6;
const char* const FieldNames[TEntryStage::Columns] = {"a", "b", "c", "d"};

const char* Declaration(char type) {
    switch (type) {
    case 'i':
        return "INTEGER";
    case 'm':
        return "CURRENCY";
    case 'f':
        return "FLOAT";
    case 'd':
        return "DATE";
    case 'h':
        return "TIME";
    case 'b':
        return "BOOLEAN";
    case 'p':
        return "GRAPHIC";
    case 'n':
        return "MEMO";
    default:
        return "VARCHAR(30)";
    }
}

const TcxValueType* ValueTypeOf(char type) {
    switch (type) {
    case 'i':
        return ValueType<TcxIntegerValueType>();
    case 'm':
        return ValueType<TcxCurrencyValueType>();
    case 'f':
        return ValueType<TcxFloatValueType>();
    case 'd':
    case 'h':
        return ValueType<TcxDateTimeValueType>();
    case 'b':
        return ValueType<TcxBooleanValueType>();
    default:
        return ValueType<TcxStringValueType>();
    }
}

TVariant ValueOf(char type, const QString& stored) {
    if (stored.isEmpty())
        return TVariant::Null();
    switch (type) {
    case 'i':
        return stored.toInt();
    case 'm':
    case 'f':
        return stored.toDouble();
    case 'd':
        return TVariant::Date(EncodeDate(2024, stored.mid(5, 2).toInt(), stored.right(2).toInt()));
    case 'h':
        return TVariant::Date(stored.left(2).toInt() / 24.0);
    case 'b':
        return stored == "1";
    default:
        return stored;
    }
}

} // namespace

const std::vector<TEntryKind>& EntryKinds() {
    const QStringList words = {"ab", "cd", "", "ef gh"}, typed = {"x", "xy", "Abc", "0"},
                      choices = {"0", "1", "", "2"};
    const QStringList numbers = {"5", "12", "", "0"}, typedNumbers = {"7", "31", "0", "-4"};
    static const std::vector<TEntryKind> kinds = {
        {"text", "TcxTextEditProperties", 't', words, typed, {}},
        {"mask",
         "TcxMaskEditProperties",
         't',
         {"123", "456", "", "789"},
         {"321", "1", "987"},
         {{"EditMask", "000;1;_"}}},
        {"optional mask",
         "TcxMaskEditProperties",
         't',
         {"12-3", "4-", "-", "78-9"},
         {"321", "1", "98"},
         {{"EditMask", "!99-9;1;_"}}},
        {"expression",
         "TcxMaskEditProperties",
         't',
         {"12", "4", "", "789"},
         {"321", "1", "98"},
         {{"MaskKind", "emkRegExpr"}, {"EditMask", "\\d{1,3}"}}},
        {"button", "TcxButtonEditProperties", 't', words, typed, {}},
        {"combo",
         "TcxComboBoxProperties",
         't',
         {"0", "1", "", "other"},
         {"1", "x", "2"},
         {{"DropDownListStyle", "lsEditList"}}},
        {"fixed combo",
         "TcxComboBoxProperties",
         't',
         choices,
         {"1", "2", "x"},
         {{"DropDownListStyle", "lsFixedList"}}},
        {"edit-fixed combo",
         "TcxComboBoxProperties",
         't',
         choices,
         {"1", "2", "x"},
         {{"DropDownListStyle", "lsEditFixedList"}}},
        {"image combo", "TcxImageComboBoxProperties", 't', choices, {"1", "2"}, {}},
        {"colour combo", "TcxColorComboBoxProperties", 'i', choices, {"1", "2"}, {}},
        {"lookup", "TcxLookupComboBoxProperties", 'i', {"1", "2", "", "3"}, {"Bonn", "Oslo", "Ri", "x"}, {}},
        {"fixed lookup",
         "TcxLookupComboBoxProperties",
         'i',
         {"1", "2", "", "3"},
         {"Bonn", "Ri"},
         {{"DropDownListStyle", "lsFixedList"}}},
        {"spin", "TcxSpinEditProperties", 'i', numbers, typedNumbers, {}},
        {"time",
         "TcxTimeEditProperties",
         'h',
         {"08:00", "13:00", "", "00:00"},
         {"091500", "000000", "1"},
         {}},
        {"date",
         "TcxDateEditProperties",
         'd',
         {"2024-03-04", "2024-05-05", "", "2024-12-31"},
         {"3/4/2024", "12/24/2023", "7/8/2024"},
         {{"DateOnError", "deNull"}}},
        {"calculator", "TcxCalcEditProperties", 'f', numbers, typedNumbers, {}},
        {"currency", "TcxCurrencyEditProperties", 'm', numbers, typedNumbers, {}},
        {"memo", "TcxMemoProperties", 'n', words, typed, {}},
        {"blob", "TcxBlobEditProperties", 'n', words, typed, {{"BlobEditKind", "bekMemo"}}},
        {"picture blob", "TcxBlobEditProperties", 'p', {""}, {}, {{"BlobEditKind", "bekPict"}}},
        {"image", "TcxImageProperties", 'p', {""}, {}, {}},
        {"check box", "TcxCheckBoxProperties", 'b', {"1", "0", ""}, {" "}, {}},
        {"radio group", "TcxRadioGroupProperties", 't', choices, {" "}, {}},
        {"link", "TcxHyperLinkEditProperties", 't', words, typed, {}},
        {"popup", "TcxPopupEditProperties", 't', words, typed, {}},
        {"recent", "TcxMRUEditProperties", 't', words, typed, {}},
        {"track bar", "TcxTrackBarProperties", 'i', numbers, {}, {{"Max", 20}}},
    };
    return kinds;
}

const char* NameOf(TEntrySetting setting) {
    static constexpr const char* names[] = {"ReadOnly",         "NoEditing",     "Asks",
                                            "Corrects",         "Refuses",       "HideCursor",
                                            "ClearKey",         "ImmediatePost", "ImmediateUpdateText",
                                            "AlwaysShowEditor", "EnterGoesOn",   "TabGoesOn",
                                            "ValidateOnEnter",  "NoAutoSelect",  "LateEditor",
                                            "IncSearch",        "Sorted",        "Grouped",
                                            "GridMode",         "Limits"};
    static_assert(std::size(names) == esSettingCount);
    return names[setting];
}

TEntryStage::TEntryStage(TEntryPlace place, int kind, int otherKind, int settings)
    : Place(place), Kind_(kind), OtherKind_(otherKind), Settings_(settings) {
    FillBase();
    MakeForm();
}

TEntryStage::~TEntryStage() {
    Form.reset();
}

const TEntryKind& TEntryStage::KindOf(int column) const {
    return EntryKinds()[column < 2 ? Kind_ : column == 2 ? OtherKind_ : 0];
}

bool TEntryStage::IsFrozen(int column) const {
    return column == 0 && (Has(esReadOnly) || Has(esNoEditing));
}

void TEntryStage::FillBase() {
    Base_->Open(":memory:");
    QString sql = "CREATE TABLE towns (id INTEGER PRIMARY KEY, name VARCHAR(12));"
                  "INSERT INTO towns VALUES (1, 'Bonn'), (2, 'Brest'), (3, 'Oslo'), (4, 'Riga');"
                  "CREATE TABLE t (id INTEGER PRIMARY KEY";
    for (int column = 0; column < Columns; ++column)
        sql += QString(", %1 %2").arg(FieldNames[column], Declaration(KindOf(column).Type));
    sql += ");";
    for (int id = 1; id <= Records; ++id) {
        sql += QString("INSERT INTO t VALUES (%1").arg(id);
        for (int column = 0; column < Columns; ++column) {
            const QStringList& stored = KindOf(column).Stored;
            const QString& text = stored[(id + column) % stored.size()];
            sql += text.isEmpty() ? ", NULL" : QString(", '%1'").arg(text);
        }
        sql += ");";
    }
    Base_->Execute(sql);
    const auto open = [&](Owned<TDbTable>& table, Owned<TDataSource>& source, const char* name) {
        table = NewOwned<TDbTable>(nullptr);
        source = NewOwned<TDataSource>(nullptr);
        table->SetDatabase(Base_.get());
        table->TableName = name;
        source->SetDataSet(table.get());
        table->SetActive(true);
    };
    open(Towns_, TownSource_, "towns");
    open(Table_, Source_, "t");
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
    if (column > 0)
        return;
    if (Has(esReadOnly))
        properties.SetReadOnly(true);
    properties.setProperty("HideCursor", Has(esHideCursor));
    if (Has(esClearKey))
        properties.ClearKey = TShortCut{VK_DELETE, ssCtrl};
    properties.ImmediatePost = Has(esImmediatePost);
    properties.setProperty("ImmediateUpdateText", Has(esImmediateUpdateText));
    properties.ValidateOnEnter = Has(esValidateOnEnter);
    properties.SetAutoSelect(!Has(esNoAutoSelect));
    if (Has(esLimits)) {
        properties.setProperty("MaxLength", 2);
        properties.setProperty("MaxValue", 20);
    }
    if (Has(esAsks))
        properties.OnValidate = [](QObject*, TVariant&, QString&, bool&) {};
    if (Has(esCorrects))
        properties.OnValidate = [](QObject*, TVariant& value, QString&, bool&) {
            value = VarToStr(value).toLower();
        };
    if (Has(esRefuses))
        properties.OnValidate = [](QObject*, TVariant&, QString& text, bool& error) {
            error = true;
            text = "No";
        };
}

void TEntryStage::MakeForm() {
    Form = NewOwned<TForm>(nullptr);
    Form->SetPosition(poDesigned);
    Form->SetBorderStyle(bsNone);
    Form->SetBounds(100, 100, 600, 400);
    if (Place == TEntryPlace::Alone) {
        for (int column = 0; column < Columns; ++column) {
            const TEntryKind& kind = KindOf(column);
            for (int i = 0; i < RegisteredEditProperties().Count(); ++i)
                if (const auto known = RegisteredEditProperties().ClassAt(i);
                    QByteArray(known.MetaObject()->className()) == kind.Properties)
                    Edits[column] = Owned<TcxCustomEditProperties>(known.New(nullptr))
                                        ->EditControlClass()
                                        .New(Form.get());
            TcxCustomEdit& edit = *Edits[column];
            edit.SetBounds(10, 10 + 90 * column, 160, 80);
            edit.SetParent(Form.get());
            Prepare(*edit.OwnProperties(), column);
            if (column == 0 && Has(esNoEditing))
                edit.OnEditing = [](QObject*, bool& allow) { allow = false; };
            edit.SetEditValue(ValueOf(kind.Type, kind.Stored[column % kind.Stored.size()]));
        }
        Form->Show();
        Edits[3]->SetFocus();
        return desktop.Process();
    }
    auto* grid = New<TcxGrid>(Form.get());
    grid->SetBoundsRect({0, 0, 600, 400});
    grid->SetParent(Form.get());
    auto* level = New<TcxGridLevel>(Form.get());
    level->SetParentComponent(grid);
    const bool bound = Place == TEntryPlace::Dataset;
    View = bound ? New<TcxGridDBTableView>(Form.get()) : New<TcxGridTableView>(Form.get());
    View->SetParentComponent(grid);
    level->SetGridView(View);
    for (int i = 0; i <= Columns; ++i) { // the last one shows the number of the record
        auto* column = static_cast<TcxGridColumn*>(View->CreateItem());
        const char* name = i < Columns ? FieldNames[i] : "id";
        column->SetCaption(name);
        if (bound)
            static_cast<TcxGridDBColumn*>(column)->DataBinding()->SetFieldName(name);
        else
            View->DataController()->SetItemValueType(i, ValueTypeOf(i < Columns ? KindOf(i).Type : 'i'));
        if (i == Columns) {
            column->Options()->SetEditing(false);
            column->SetWidth(30);
            continue;
        }
        column->SetWidth(130);
        column->SetPropertiesClassName(KindOf(i).Properties);
        Prepare(*column->Properties(), i);
    }
    auto& behavior = *View->OptionsBehavior();
    behavior.AlwaysShowEditor = Has(esAlwaysShowEditor);
    behavior.GoToNextCellOnEnter = Has(esEnterGoesOn);
    behavior.FocusCellOnTab = Has(esTabGoesOn);
    behavior.ImmediateEditor = !Has(esLateEditor);
    behavior.SetIncSearch(Has(esIncSearch));
    View->OptionsView()->SetDataRowHeight(40);
    if (Has(esNoEditing))
        View->OnEditing = [this](TcxCustomGridTableView*, TcxCustomGridTableItem* item, bool& allow) {
            allow = item != View->Items()[0];
        };
    if (bound) {
        auto* data = static_cast<TcxGridDBTableView*>(View)->DataController();
        data->SetKeyFieldNames("id");
        data->DataModeController()->SetGridMode(Has(esGridMode));
        data->SetDataSource(Source_.get());
    } else {
        auto& data = *View->DataController();
        data.ChangeStoredRecordCount(Records);
        for (int id = 1; id <= Records; ++id) {
            for (int column = 0; column < Columns; ++column) {
                const TEntryKind& kind = KindOf(column);
                data.ChangeValueAt(id - 1, column,
                                   ValueOf(kind.Type, kind.Stored[(id + column) % kind.Stored.size()]));
            }
            data.ChangeValueAt(id - 1, Columns, id);
        }
    }
    if (Has(esSorted) && !Has(esGridMode))
        View->Items()[3]->SetSortOrder(soAscending);
    if (Has(esGrouped) && !Has(esGridMode)) {
        View->OptionsView()->SetGroupByBox(true);
        static_cast<TcxGridColumn*>(View->Items()[2])->SetGroupIndex(0);
        View->DataController()->Groups().ExpandAll(true);
    }
    Form->Show();
    desktop.Process();
    View->Site()->SetFocus();
    desktop.Key(VK_HOME, ssCtrl);
    desktop.Process();
}

void TEntryStage::Reopen() {
    Form.reset();
    Table_->SetActive(false);
    Table_->SetActive(true);
    MakeForm();
}

TcxCustomEdit* TEntryStage::Edit() const {
    if (View)
        return View->Controller().Editing().Edit();
    for (TcxCustomEdit* edit : Edits)
        if (edit->Focused())
            return edit;
    return nullptr;
}

TcxCustomDropDownEdit* TEntryStage::OpenWindow() const {
    auto* edit = qobject_cast<TcxCustomDropDownEdit*>(Edit());
    return edit && edit->PopupShown() ? edit : nullptr;
}

int TEntryStage::IdOf(int row) const {
    const TcxCustomGridRecord record(View, row);
    return record && record.HasDataCells() ? VarToStr(record.ValueFor(Columns)).toInt() : 0;
}

int TEntryStage::RowOf(int id) const {
    for (int row = 0; row < View->DataController()->RowTotal(); ++row)
        if (IdOf(row) == id)
            return row;
    return -1;
}

TEntryCell TEntryStage::Focus() const {
    if (!View) {
        const auto found = std::ranges::find(Edits, Edit());
        return found == std::end(Edits) ? TEntryCell() : TEntryCell{1, int(found - Edits)};
    }
    const TcxCustomGridRecord record = View->Controller().FocusedRecord();
    const auto* item = View->Controller().FocusedItem();
    if (!record || !record.HasDataCells() || !item || item->Index() == Columns)
        return {};
    return {IdOf(record.RowIndex()), item->Index()};
}

HWND TEntryStage::Window() const {
    return View ? View->Site()->Handle() : Form->Handle();
}

std::vector<TEntryCell> TEntryStage::Cells() const {
    std::vector<TEntryCell> cells;
    if (!View) {
        for (int column = 0; column < Columns; ++column)
            cells.push_back({1, column});
        return cells;
    }
    const auto layout = View->Layout();
    for (const TcxGridRowPlace& row : layout->Rows)
        if (row.Kind == TcxGridRowKind::Data && row.Bounds.Bottom <= layout->RowsArea.Bottom)
            for (const TcxGridItemPlace& item : layout->Items)
                if (item.Item->Index() < Columns)
                    cells.push_back({IdOf(row.Record.RowIndex()), item.Item->Index()});
    return cells;
}

TRect TEntryStage::Bounds(TEntryCell cell) const {
    if (!View)
        return Edits[cell.Column]->BoundsRect();
    const auto layout = View->Layout();
    const TcxGridItemPlace* item = layout->PlaceOf(View->Items()[cell.Column]);
    const TcxGridRowPlace* row = layout->PlaceOfRow(RowOf(cell.Id));
    return item && row ? layout->CellBounds(*row, *item) : TRect();
}

bool TEntryStage::IsSettled(TEntryCell cell) const {
    if (OpenWindow() && Focus() == cell)
        return false;
    return IsSettled() ||
           (View ? IdOf(View->Controller().FocusedRecord().RowIndex()) != cell.Id : Focus() != cell);
}

bool TEntryStage::IsSettled() const {
    if (!View)
        return !Edit() || !Edit()->Modified();
    return !View->DataController()->Editing().InEditState() && !View->Controller().Editing().HasNewValue();
}

std::map<TEntryCell, QString> TEntryStage::Stored() const {
    std::map<TEntryCell, QString> stored;
    if (!View) {
        for (int column = 0; column < Columns; ++column)
            stored[{1, column}] = VarToStr(Edits[column]->EditValue());
    } else if (Place == TEntryPlace::Dataset) {
        const auto query = NewOwned<TDbQuery>(nullptr);
        query->SetDatabase(Base_.get());
        query->SQL = "SELECT id, quote(a), quote(b), quote(c), quote(d) FROM t";
        for (query->SetActive(true); !query->Eof(); query->Next())
            for (int column = 0; column < Columns; ++column)
                stored[{query->Fields()[0]->Value().ToInteger(), column}] =
                    VarToStr(query->Fields()[column + 1]->Value());
    } else {
        auto& data = *View->DataController();
        for (int record = 0; record < data.StoredRecordCount(); ++record)
            for (int column = 0; column < Columns; ++column)
                stored[{data.ValueAt(record, Columns).ToInteger(), column}] =
                    VarToStr(data.ValueAt(record, column));
    }
    return stored;
}

QString TEntryStage::ShownAt(TEntryCell cell) const {
    const QByteArray kind = KindOf(cell.Column).Properties;
    const bool byValue = QString("bp").contains(KindOf(cell.Column).Type) ||
                         kind == "TcxRadioGroupProperties" || kind == "TcxTrackBarProperties" ||
                         kind == "TcxBlobEditProperties";
    TcxCustomEdit* edit = View ? Focus() == cell ? Edit() : nullptr : Edits[cell.Column];
    if (edit)
        return byValue ? VarToStr(edit->EditValue()) : edit->DisplayText();
    auto& data = *View->DataController();
    for (int record = 0; record < data.StoredRecordCount(); ++record) // its group may be closed
        if (VarToStr(data.ValueAt(record, Columns)).toInt() == cell.Id)
            return byValue ? VarToStr(data.ValueAt(record, cell.Column))
                           : data.DisplayTextAt(record, cell.Column);
    return "(not there)";
}

std::map<TEntryCell, QString> TEntryStage::Shown() const {
    std::map<TEntryCell, QString> shown;
    for (const auto& [cell, text] : Stored())
        shown[cell] = ShownAt(cell);
    return shown;
}
