#include "GridDBFixture.h"

#include <random>

namespace {

// Guests with what two of their fields look up: their towns in another dataset, their friends in their own.
// Two grids show them, each in its way.
class RandomLookupsTest : public GridDBTableTest {
protected:
    enum TLoading { ByPlaces, ByKeys, Smart, InGridMode, LoadingCount };

    RandomLookupsTest() {
        Form->SetBounds(0, 0, 400, 600);
        Base->Execute(
            "CREATE TABLE towns (id INTEGER PRIMARY KEY, name TEXT);"
            "CREATE TABLE guests (id INTEGER PRIMARY KEY, name TEXT, town INTEGER, friend INTEGER)");
        Towns->SetDatabase(Base.get());
        Towns->TableName = "towns";
        Table->TableName = "guests";
        for (const char* name : {"id", "name", "town", "friend", "townName", "friendName"})
            AddField<TField>(name);
        Table->FieldByName("townName")->SetLookup({"town", Towns.get(), "id", "name"});
        Table->FieldByName("friendName")->SetLookup({"friend", Table.get(), "id", "name"});
        auto* grid = Add<TcxGrid>({0, 300, 400, 300});
        auto* level = New<TcxGridLevel>(Form.get());
        level->SetParentComponent(grid);
        Two = New<TcxGridDBTableView>(Form.get());
        Two->SetParentComponent(grid);
        level->SetGridView(Two);
        Two->DataController()->SetDataSource(Source.get());
        for (int i = 0; const char* name : {"name", "townName", "friendName"}) {
            Column(i++)->DataBinding()->SetFieldName(name);
            Two->CreateColumn()->DataBinding()->SetFieldName(name);
        }
    }
    ~RandomLookupsTest() override { Form.reset(); }

    void Show(TcxGridDBTableView* view, int loading, bool newItemRow) {
        TcxDBDataController& data = *view->DataController();
        data.DataModeController()->SetGridMode(loading == InGridMode);
        data.DataModeController()->SetSmartRefresh(loading == Smart);
        data.SetKeyFieldNames(loading == ByKeys || loading == Smart ? "id" : "");
        view->OptionsView()->SetNewItemRow(newItemRow);
    }
    static QString Sorted(QStringList rows) {
        rows.sort();
        return rows.join(' ');
    }
    static QString Shown(const TcxGridDBTableView* view) {
        const TcxGridDBDataController& data = *view->DataController();
        QStringList rows;
        for (int record = 0; record < data.StoredRecordCount(); ++record)
            rows << data.DisplayTextAt(record, 0) + ':' + data.DisplayTextAt(record, 1) + ':' +
                        data.DisplayTextAt(record, 2);
        return Sorted(rows);
    }
    QString Stored() {
        const auto query = NewOwned<TDbQuery>(nullptr);
        query->SetDatabase(Base.get());
        query->SQL =
            "SELECT ifnull(g.name, '') || ':' || ifnull(t.name, '') || ':' || ifnull(f.name, '') AS x"
            " FROM guests g LEFT JOIN towns t ON t.id = g.town LEFT JOIN guests f ON f.id = g.friend";
        query->SetActive(true);
        QStringList rows;
        for (; !query->Eof(); query->Next())
            rows << query->Fields()[0]->DisplayText();
        return Sorted(rows);
    }

    Owned<TDbTable> Towns = NewOwned<TDbTable>(nullptr);
    TcxGridDBTableView* Two;
};

TEST_F(RandomLookupsTest, BothGridsShowWhatIsStored) {
    std::mt19937 random(1);
    const auto below = [&](int limit) { return int(random() % unsigned(limit)); };
    const auto anyId = [&] { return 1 + below(6); };
    const auto anyName = [&] { return QString(QChar('A' + below(26))) + QString::number(below(10)); };
    const auto write = [&](TDataSet& dataSet) {
        const char* field = &dataSet == Towns.get() ? "name" : std::array{"name", "town", "friend"}[below(3)];
        dataSet.FieldByName(field)->SetValue(field[0] == 'n' ? TVariant(anyName()) : TVariant(anyId()));
    };
    const auto edit = [&](TDataSet& dataSet) {
        if (!dataSet.Locate("id", anyId()))
            return;
        dataSet.Edit();
        if (below(3))
            write(dataSet);
    };
    const auto change = [&](TDataSet& dataSet) {
        edit(dataSet);
        if (!below(4) && dataSet.IsEditing())
            dataSet.FieldByName("id")->SetValue(anyId());
        dataSet.CheckBrowseMode();
    };
    const auto insert = [&](TDataSet& dataSet) {
        below(2) ? dataSet.Insert() : dataSet.Append();
        if (below(3))
            write(dataSet);
    };
    const auto silently = [&](TDataSet& dataSet, const std::function<void()>& act) {
        dataSet.DisableControls();
        InAnyCase(act, [&] { dataSet.EnableControls(); });
    };
    const std::function<void(TDataSet&)> acts[] = {
        edit,
        change,
        change,
        insert,
        [&](TDataSet& dataSet) { dataSet.Cancel(); },
        [&](TDataSet& dataSet) { dataSet.Refresh(); },
        [&](TDataSet& dataSet) {
            if (dataSet.RecordCount() > 2 && dataSet.Locate("id", anyId()))
                dataSet.Delete();
        },
        [&](TDataSet& dataSet) { silently(dataSet, [&] { edit(dataSet); }); },
        [&](TDataSet& dataSet) { silently(dataSet, [&] { dataSet.Cancel(), insert(dataSet); }); },
        [&](TDataSet&) { silently(*Table, [&] { change(*Towns), change(*Table); }); },
        [&](TDataSet&) { Table->FieldByName("name")->DisplayWidth = below(20); },
        [&](TDataSet&) { Table->FieldByName("town")->EditMask = below(2) ? "" : "9"; },
        [&](TDataSet&) { Towns->SetActive(false), Towns->SetActive(true); },
        [&](TDataSet&) {
            for (TDbTable* table : {Table.get(), Towns.get()})
                table->CheckBrowseMode();
            Base->Execute("BEGIN");
            InAnyCase([&] { change(*Towns), change(*Table); },
                      [&] {
                          Base->Execute("ROLLBACK");
                          for (TDbTable* table : {Table.get(), Towns.get()})
                              table->Cancel(), table->Insert(), table->Cancel();
                      });
        },
    };
    for (int one = 0; one < LoadingCount; ++one)
        for (int two = 0; two < LoadingCount; ++two) {
            Table->SetActive(false);
            Towns->SetActive(false);
            Base->Execute("DELETE FROM towns; DELETE FROM guests;"
                          "INSERT INTO towns VALUES (1, 'Oslo'), (2, 'Bonn'), (3, 'Riga');"
                          "INSERT INTO guests VALUES (1, 'Ann', 1, 1), (2, 'Bob', 2, 3), (3, 'Cid', 3, 2)");
            Show(View, one, below(2));
            Show(Two, two, below(2));
            Towns->SetActive(true);
            Open();
            for (int step = 0; step < 100; ++step) {
                const int act = below(std::size(acts));
                SCOPED_TRACE(testing::Message() << one << two << " step " << step << " act " << act);
                TDbTable& table = below(2) ? *Table : *Towns;
                try {
                    acts[act](table);
                } catch (const EDatabaseError&) { // another record has that number
                    Table->Cancel();
                    Towns->Cancel();
                }
                desktop.Process();
                if (Table->IsEditing() || Towns->IsEditing())
                    continue;
                const QString stored = Stored();
                ASSERT_EQ(Shown(View), stored);
                ASSERT_EQ(Shown(Two), stored);
            }
        }
}

} // namespace
