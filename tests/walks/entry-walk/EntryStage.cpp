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

static constexpr int Records = 6;
static const QStringList FieldNames = {"a", "b", "c", "d", "id"};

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
    if (column == 0)
        Setup_.ApplyTo(properties);
}

void TEntryStage::AddEdits() {
    for (int column = 0; column < Columns; ++column) {
        const Owned<TcxCustomEditProperties> kind(
            RegisteredEditProperties().ClassNamed(KindOf(column).PropertiesClass()).New(nullptr));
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
        item.SetPropertiesClassName(KindOf(i).PropertiesClass());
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
    Setup_.ApplyTo(*View);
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
    return View->Site() && IsWindowVisible(View->Site()->Handle()); // else it is scrolled away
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

// Another program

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
