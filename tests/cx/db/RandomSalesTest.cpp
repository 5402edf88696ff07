#include "GridDBFixture.h"
#include "RandomWalk.h"
#include "cxGridSite.h"

namespace {

// Two grids show people, and below each of them what she bought. Somebody types in either, while the program
// works with the same tables. Each word goes into the record where it was seen, and nothing else changes.
class TSalesWalk : public TRandomWalk {
public:
    enum { People, Sales, KindCount };
    enum { Text, Id }; // columns

    using TGrids = std::array<TcxGridDBTableView*, 2>;
    using TTables = std::array<TDbTable*, KindCount>;

    TSalesWalk(int number, const TGrids& grids, const TTables& tables)
        : TRandomWalk(number), Grids_(grids), Tables_(tables) {
        Application().OnException = [](QObject*, const Exception& error) {
            ADD_FAILURE() << qPrintable(error.Message());
        };
        Open();
        See();
    }
    ~TSalesWalk() override {
        for (TDbTable* table : Tables_)
            table->SetActive(false);
    }

protected:
    const TDeeds& Uses() const override { return Uses_; }
    const TDeeds& Deeds() const override { return Deeds_; }
    HWND OwnWindow() const override { return GetParentForm(Grids_[0]->Site())->Handle(); }
    void Check(bool) override {
        const TSeen was = Seen_;
        See();
        for (const int kind : {People, Sales})
            CheckFile(was, kind);
        const bool isThere = Goal_ && Seen_.Files[Goal_->Kind].contains(Goal_->Id);
        EXPECT_TRUE(!isThere || Seen_.Focus == Goal_) << "he isn't led to " << Goal_->Id;
        GivesUp_ = Deletes_ = false;
        Goal_.reset();
    }

private:
    struct TPlace {
        int Kind, Id;
        bool operator==(const TPlace&) const = default;
    };
    static constexpr int NewRecord = -1;

    struct TRow {
        int Buyer = 0; // of a sale
        QString Text;
        bool operator==(const TRow&) const = default;
    };
    struct TTyped { // and not saved yet
        int Id = 0;
        TRow Row;
    };
    struct TSeen {
        std::optional<TPlace> Focus;
        TRow Row; // there
        bool IsModified = false;
        std::map<int, TRow> Files[KindCount];
    };

    // Each walk has settings of its own.
    void Open() {
        for (TDbTable* table : Tables_)
            table->SetActive(false);
        TDatabase& base = *Tables_[People]->Database();
        base.Execute("DELETE FROM people; DELETE FROM sales;"
                     "INSERT INTO people (id, name) VALUES (1, 'H'), (2, 'O'), (3, 'V'), (4, 'F');"
                     "INSERT INTO sales VALUES (1, 2, 'f'), (2, 3, 'k'), (3, 1, 'p'), (4, 2, 'u'),"
                     " (5, 3, 'c'), (6, 1, 'h')");
        Tables_[People]->IndexFieldNames = Any_(2) ? "name" : "";
        for (TcxGridDBTableView* view : Grids_) {
            const int loading = Any_(4);
            TcxDBDataController& data = *view->DataController();
            data.ClearSortOrders(false);
            data.DataModeController()->SetGridMode(loading == 3);
            data.DataModeController()->SetSmartRefresh(loading == 2);
            data.SetKeyFieldNames(loading == 0 ? "" : "id");
            view->OptionsView()->SetNewItemRow(Any_(3) == 0);
            if (loading != 3 && Any_(2))
                view->Items()[Text]->SetSortOrder(soAscending);
            auto* detail = static_cast<TcxGridDBTableView*>(view->Level()->Children()[0]->GridView());
            detail->OptionsView()->SetNewItemRow(Any_(3) == 0);
            detail->DataController()->DataModeController()->SetSmartRefresh(Any_(2));
        }
        for (TDbTable* table : Tables_)
            table->SetActive(true);
        desktop.Process();
        for (int i = 0; i < 5; ++i)
            FoldAny();
        Grids_[0]->Site()->SetFocus();
        desktop.Key(VK_HOME, ssCtrl);
        desktop.Process();
    }

    // Seeing

    TPlace PlaceOf(TcxGridDBTableView* view, int row) const {
        const TcxCustomGridRecord record(view, row);
        const TVariant id = record.BelongsToNewItemRow() ? TVariant::Null() : record.ValueFor(Id);
        return {view->OwningMasterView() ? Sales : People, VarIsNull(id) ? NewRecord : id.ToInteger()};
    }
    TcxGridDBTableView* FocusedView() const {
        for (const TcxGridDBTableView* each : Grids_)
            if (auto* view = static_cast<TcxGridDBTableView*>(each->Grid()->FocusedView());
                view && view->Site() && view->Site()->IsFocusedNow())
                return view;
        return nullptr;
    }
    void See() {
        Seen_ = {};
        for (const int kind : {People, Sales}) {
            const auto query = NewOwned<TDbQuery>(nullptr);
            query->SetDatabase(Tables_[People]->Database());
            query->SQL =
                kind == People ? "SELECT id, 0, name FROM people" : "SELECT id, who, what FROM sales";
            for (query->SetActive(true); !query->Eof(); query->Next())
                Seen_.Files[kind][query->Fields()[0]->Value().ToInteger()] = {
                    query->Fields()[1]->Value().ToInteger(), query->Fields()[2]->Text()};
        }
        TcxGridDBTableView* view = FocusedView();
        const TcxCustomGridRecord focused = view ? view->Controller().FocusedRecord() : TcxCustomGridRecord();
        if (!focused)
            return;
        Seen_.Focus = PlaceOf(view, focused.RowIndex());
        const TcxCustomEdit* edit = view->Controller().Editing().Edit();
        Seen_.Row.Text = edit ? edit->DisplayText() : VarToStr(focused.ValueFor(Text));
        Seen_.IsModified =
            Tables_[Seen_.Focus->Kind]->Modified() || view->Controller().Editing().HasNewValue();
        if (auto* master = static_cast<TcxGridDBTableView*>(view->OwningMasterView()))
            Seen_.Row.Buyer = PlaceOf(master, view->MasterRowIndex()).Id;
    }

    // Doing

    void Type() {
        if (!std::exchange(HasEndedNew_, false))
            Goal_ = Seen_.Focus;
        desktop.Type(QString(QChar('A' + Any_(26))) + QChar('a' + Any_(26)));
    }
    void Click() {
        const TcxGridDBTableView& people = *Grids_[size_t(Any_(2))];
        std::vector<TcxGridSite*> sites{people.Site()};
        for (int i = 0; i < people.Site()->ControlCount(); ++i)
            if (auto* site = qobject_cast<TcxGridSite*>(people.Site()->Controls(i));
                site && site->Visible() && !site->IsParked())
                sites.push_back(site);
        TcxGridSite* site = sites[size_t(Any_(int(sites.size())))];
        auto* view = static_cast<TcxGridDBTableView*>(site->GridView());
        const auto layout = view->Layout();
        if (!layout || layout->Rows.empty())
            return;
        const TcxGridRowPlace& row = layout->Rows[size_t(Any_(int(layout->Rows.size())))];
        Goal_ = PlaceOf(view, row.Record.RowIndex());
        desktop.Click(site->Handle(), layout->CellBounds(row, layout->Items[Text]).TopLeft() + TPoint{8, 5});
    }
    void FoldAny() {
        TcxDBDataController& data = *Grids_[size_t(Any_(2))]->DataController();
        const int count = data.StoredRecordCount(), record = count > 0 ? Any_(count) : 0;
        if (count > 0)
            data.Details().ExpandDetails(record, !data.Details().IsDetailExpanded(record));
    }
    void LookElsewhere() {
        Goal_ = Seen_.Focus;
        desktop.Activate(NoWindow);
        desktop.Activate(OwnWindow());
    }

    // By whatever the program does. He begins it again when he types.
    void EndEmptyNew() { HasEndedNew_ |= Seen_.Focus && Seen_.Focus->Id == NewRecord && !Seen_.IsModified; }
    // The program does this to one of the tables.
    std::function<void()> ToTable(const std::function<void(TDbTable&)>& act, bool silently = false) {
        return [=, this] {
            EndEmptyNew();
            TDbTable& table = *Tables_[size_t(Any_(KindCount))];
            if (silently)
                WithControlsDisabled(table, [&] { act(table); });
            else
                act(table);
        };
    }
    static void ComeBack(TDbTable& table, const std::function<void()>& act) {
        const QString place = table.Bookmark();
        act();
        if (table.BookmarkValid(place))
            table.SetBookmark(place);
    }
    static void VisitAll(TDbTable& table) {
        ComeBack(table, [&] {
            for (table.First(); !table.Eof(); table.Next()) {
            }
        });
    }
    void Add(TDbTable& table) {
        ComeBack(table, [&] {
            const bool isSale = &table == Tables_[Sales];
            table.Append();
            table.FieldByName(isSale ? "what" : "name")->SetValue(OfProgram);
            if (isSale)
                table.FieldByName("who")->SetValue(1 + Any_(4));
            table.Post();
        });
    }

    // Judging

    void CheckFile(const TSeen& was, int kind) {
        const bool isFocused = was.Focus && was.Focus->Kind == kind;
        const int focused = isFocused ? was.Focus->Id : 0;
        if (isFocused && was.IsModified)
            Typed_[kind] = {focused, was.Row};
        if (isFocused && (GivesUp_ || Deletes_))
            Typed_[kind] = {};
        auto& [typedId, typed] = Typed_[kind];
        const auto& file = Seen_.Files[kind];
        for (const auto& [id, row] : was.Files[kind]) {
            const auto now = file.find(id);
            const bool isGone = now == file.end();
            EXPECT_TRUE(!isGone || (Deletes_ && id == focused)) << id << " has gone";
            EXPECT_TRUE(isGone || now->second == row || (id == typedId && now->second == typed))
                << id << " has changed";
        }
        for (const auto& [id, row] : file)
            if (!was.Files[kind].contains(id) && row.Text != OfProgram) {
                EXPECT_TRUE(typedId == NewRecord && row == typed) << id << " has come";
                typedId = id;
            }
        if (typedId == 0 || Tables_[kind]->IsEditing())
            return;
        EXPECT_TRUE(file.contains(typedId) && file.at(typedId) == typed) << typedId << " has lost its text";
        typedId = 0;
    }

    static constexpr const char* OfProgram = "New";

    const TGrids Grids_;
    const TTables Tables_;
    TSeen Seen_;
    std::optional<TPlace> Goal_; // where he must be after this step
    TTyped Typed_[KindCount];
    bool GivesUp_ = false, Deletes_ = false;
    bool HasEndedNew_ = false;

    const TDeeds Uses_ = {
        {"types", [this] { Type(); }},
        {"types on", [this] { Type(); }},
        {"clicks", [this] { Click(); }},
        {"clicks elsewhere", [this] { Click(); }},
        {"clicks somewhere", [this] { Click(); }},
        {"goes down", [] { desktop.Key(VK_DOWN); }},
        {"goes up", [] { desktop.Key(VK_UP); }},
        {"presses Enter", [] { desktop.Key(VK_RETURN); }},
        {"presses Insert", [] { desktop.Key(VK_INSERT); }},
        {"gives up",
         [this] {
             GivesUp_ = true;
             desktop.Key(VK_ESCAPE);
         }},
        {"deletes",
         [this] {
             Deletes_ = true;
             desktop.Key(VK_DELETE, ssCtrl);
         }},
        {"looks into another program", [this] { LookElsewhere(); }},
    };
    const TDeeds Deeds_ = {
        {"saves", ToTable([](TDbTable& table) { table.CheckBrowseMode(); })},
        {"refreshes", ToTable([](TDbTable& table) { table.Refresh(); })},
        {"visits all", ToTable(VisitAll)},
        {"visits all silently", ToTable(VisitAll, true)},
        {"adds one", ToTable([this](TDbTable& table) { Add(table); })},
        {"adds one silently", ToTable([this](TDbTable& table) { Add(table); }, true)},
        {"opens or closes details",
         [this] {
             EndEmptyNew();
             FoldAny();
         }},
        {"types", [this] { Type(); }},
    };
};

// FIRST, WALKS and STEPS work as for other random walks.
class RandomSalesTest : public GridDBTableTest {
protected:
    ~RandomSalesTest() override { Form.reset(); }

    // The second column tells who it is, and can't be seen.
    TcxGridDBTableView* AddView(TcxGrid* grid, TComponent* parent, const char* text, TDataSource* source) {
        auto* level = New<TcxGridLevel>(Form.get());
        level->SetParentComponent(parent);
        auto* view = New<TcxGridDBTableView>(Form.get());
        view->SetParentComponent(grid);
        level->SetGridView(view);
        for (const char* field : {text, "id"})
            view->CreateColumn()->DataBinding()->SetFieldName(field);
        static_cast<TcxGridColumn*>(view->Items()[TSalesWalk::Id])->SetVisible(false);
        view->DataController()->SetKeyFieldNames("id");
        view->DataController()->SetDataSource(source);
        return view;
    }
    TcxGridDBTableView* AddPeople(int left) {
        auto* grid = Add<TcxGrid>({left, 0, left + 500, 900});
        TcxGridDBTableView* people = AddView(grid, grid, "name", Source.get());
        TcxGridDBTableView* sales = AddView(grid, people->Level(), "what", SalesSource.get());
        sales->DataController()->SetMasterKeyFieldNames("id");
        sales->DataController()->SetDetailKeyFieldNames("who");
        return people;
    }

    Owned<TDbTable> Sales = NewOwned<TDbTable>(nullptr);
    Owned<TDataSource> SalesSource = NewOwned<TDataSource>(nullptr);
};

TEST_F(RandomSalesTest, WhatIsTypedBelongsToWhomItIsTypedBelow) {
    Base->Execute("CREATE TABLE sales (id INTEGER PRIMARY KEY, who INTEGER, what TEXT)");
    Sales->SetDatabase(Base.get());
    Sales->TableName = "sales";
    Sales->IndexFieldNames = "who";
    SalesSource->SetDataSet(Sales.get());
    Free(Grid);
    Form->SetBounds(0, 0, 1000, 900);
    const TSalesWalk::TGrids grids = {AddPeople(0), AddPeople(500)};
    Form->Show();
    TRandomWalk::RunMany(100, {188, 229, 263}, [&](int number) {
        return std::make_unique<TSalesWalk>(number, grids, TSalesWalk::TTables{Table.get(), Sales.get()});
    });
}

} // namespace
