#include "GridDBFixture.h"
#include "RandomWalk.h"
#include "cxGridSite.h"

namespace {

// Somebody types in a table. What he does goes where he saw it go, and nothing else changes in the file.
class TTypistWalk : public TRandomWalk {
public:
    enum { Name, City, Id };

    // The file may refuse all for a while.
    TTypistWalk(int number, TcxGridDBTableView& view, TDbTable& table, bool mayRefuse)
        : TRandomWalk(number), View_(view), Table_(table) {
        Application().OnException = [this](QObject*, const Exception& error) {
            ++Errors_;
            if (!Refuses_)
                ADD_FAILURE() << qPrintable(error.Message());
        };
        if (mayRefuse)
            Deeds_.push_back(
                {"lets the file refuse all, or take it again", [this] { SetRefuses(!Refuses_); }});
        std::ranges::sort(Columns_, {}, &TcxCustomGridTableItem::ID); // an earlier user may have moved them
        Open();
        See();
    }
    ~TTypistWalk() override {
        SetRefuses(false);
        Table_.SetActive(false);
    }

protected:
    const TDeeds& Uses() const override { return Uses_; }
    const TDeeds& Deeds() const override { return Deeds_; }
    HWND OwnWindow() const override { return GetParentForm(View_.Site())->Handle(); }
    void Check(bool) override {
        const TSeen was = Seen_;
        See();
        if (Any_(4) == 0) // it takes its time
            CheckPicture();
        CheckGroups();
        if (Refuses_) {
            CheckRefused(was);
        } else {
            CheckFile(was);
            CheckFocus(was);
        }
        Cancels_ = Deletes_ = Types_ = false;
        Errors_ = 0;
        Goal_ = Anywhere;
    }

private:
    using TTexts = std::array<QString, 2>;
    using TFile = std::map<int, TTexts>;

    // Where the focus may be besides records, which have their ids.
    enum { Nowhere = 0, NewRecord = -1, Group = -2 };

    // What the user sees, and what the file holds.
    struct TSeen {
        std::vector<int> Rows;
        int Row = -1, Focus = Nowhere;
        bool IsEditing = false, IsModified = false;
        TTexts Texts; // of the focused record
        std::set<int> Selected;
        TFile File;
    };

    static constexpr int Anywhere = -3;

    TcxDBDataController& Data() const { return *View_.DataController(); }

    // Each walk has settings of its own.
    void Open() {
        Table_.SetActive(false);
        Data().ClearSortOrders(false);
        Data().Filter()->ClearItems();
        for (const int column : {Name, City})
            Columns_[column]->SetGroupIndex(-1);
        Table_.Database()->Execute("DELETE FROM t");
        for (int id = 1; id <= 8; ++id)
            Table_.Database()->Execute(QString("INSERT INTO t VALUES (%1, '%2', '%3')")
                                           .arg(id)
                                           .arg(QChar('A' + id * 7 % 23))
                                           .arg(QChar('p' + id % 3)));
        const int loading = Any_(4);
        const bool inGridMode = loading == 3;
        Table_.IndexFieldNames = Any_(2) ? "name" : "";
        Table_.SetFilter("name < 'P'");
        Table_.SetFiltered(Any_(3) == 0);
        Data().DataModeController()->SetGridMode(inGridMode);
        Data().DataModeController()->SetSmartRefresh(loading == 2);
        Data().SetKeyFieldNames(loading == 0 ? "" : Any_(3) ? "id" : "city");
        View_.OptionsView()->SetNewItemRow(Any_(3) == 0);
        View_.OptionsData()->Appending = Any_(2);
        View_.OptionsSelection()->SetMultiSelect(Any_(2));
        View_.OptionsView()->SetCellAutoHeight(Any_(2));
        View_.OptionsCustomize()->setProperty("ColumnHidingOnGrouping", false); // he goes on typing there
        ChooseBehavior(*View_.OptionsBehavior());
        Table_.SetActive(true);
        if (!inGridMode && Any_(2))
            Columns_[Name]->SetSortOrder(soAscending);
        if (!inGridMode && Any_(3) == 0) {
            Columns_[City]->SetGroupIndex(0);
            Data().Groups().ExpandAll(true);
        }
        desktop.Process();
        View_.Site()->SetFocus();
        View_.Controller().PutFocusedItem(Columns_[Name]);
        desktop.Key(VK_HOME, ssCtrl);
        desktop.Process();
    }

    void ChooseBehavior(TcxCustomGridTableOptionsBehavior& behavior) {
        behavior.AlwaysShowEditor = Any_(4) == 0;
        behavior.ImmediateEditor = Any_(4) > 0;
        behavior.GoToNextCellOnEnter = Any_(4) == 0;
        behavior.FocusCellOnTab = Any_(4) == 0;
        behavior.FocusCellOnCycle = Any_(4) == 0;
        behavior.FocusFirstCellOnNewRecord = Any_(4) == 0;
    }

    // Seeing

    int IdOf(int row) const {
        const TcxCustomGridRecord record(&View_, row);
        if (record.IsGroupingRow())
            return Group;
        const TVariant id =
            record.BelongsToNewItemRow() ? TVariant::Null() : record.ValueFor(Columns_[Id]->Index());
        return VarIsNull(id) ? NewRecord : id.ToInteger();
    }
    void See() {
        Seen_ = {};
        for (int row = 0; row < Data().RowTotal(); ++row) {
            Seen_.Rows.push_back(IdOf(row));
            if (Data().Selection().IsRowSelected(row))
                Seen_.Selected.insert(Seen_.Rows.back());
        }
        const auto query = NewOwned<TDbQuery>(nullptr);
        query->SetDatabase(Table_.Database());
        query->SQL = "SELECT * FROM t";
        for (query->SetActive(true); !query->Eof(); query->Next())
            Seen_.File[query->Fields()[0]->Value().ToInteger()] = {query->Fields()[1]->Text(),
                                                                   query->Fields()[2]->Text()};
        const TcxCustomGridRecord focused = View_.Controller().FocusedRecord();
        Seen_.IsEditing = Data().Editing().InEditState();
        Seen_.IsModified = Table_.Modified() || View_.Controller().Editing().HasNewValue();
        if (!focused)
            return;
        Seen_.Row = focused.RowIndex();
        Seen_.Focus = IdOf(Seen_.Row);
        for (int column = 0; column < Id && focused.HasDataCells(); ++column)
            Seen_.Texts[column] = VarToStr(focused.ValueFor(Columns_[column]->Index()));
        if (TcxCustomEdit* edit = View_.Controller().Editing().Edit())
            Seen_.Texts[View_.Controller().FocusedItem() == Columns_[City]] = edit->DisplayText();
    }

    // Doing. Each says where it leads and what it may change.

    void SetRefuses(bool refuses) {
        Refuses_ = refuses;
        Table_.Database()->Execute(QString("UPDATE mood SET refuses = %1").arg(refuses));
    }
    void Press(int key, TShiftState shift = {}) { desktop.Key(key, shift); }
    void Type() {
        Goal_ = std::exchange(HasEndedNew_, false) ? int(Anywhere) : Seen_.Focus; // he begins it again
        Types_ = true;
        desktop.Type(QString(QChar('A' + Any_(26))) +
                     QString(QChar('a' + Any_(26))).repeated(Any_(4) ? 1 : 12));
    }
    void Step(int distance) {
        const int row = Seen_.Row + distance;
        if (Seen_.Row >= 0 && row >= 0 && row < int(Seen_.Rows.size()))
            Goal_ = Seen_.Rows[row];
        Press(distance > 0 ? VK_DOWN : VK_UP, Any_(4) ? TShiftState() : TShiftState(ssShift));
    }
    void Click(TShiftState shift) {
        const auto layout = View_.Layout();
        const int first = View_.OptionsView()->NewItemRow() ? -1 : 0, row = first + Any_(7);
        const TcxGridRowPlace* place = layout ? layout->PlaceOfRow(row) : nullptr;
        if (!place || place->Bounds.Bottom > layout->RowsArea.Bottom)
            return;
        const TRect cell = layout->CellBounds(*place, layout->Items[Any_(2)]);
        const int point = (cell.Left + cell.Right) / 2;
        if (!layout->RowsArea.Contains({point, layout->RowsArea.Top})) // it has been scrolled away
            return;
        Goal_ = row < 0 ? NewRecord : Seen_.Rows[row];
        desktop.Click(View_.Site()->Handle(), {point, place->Bounds.Top + 5}, mbLeft, shift);
    }
    void Delete() {
        Deletes_ = true;
        Press(VK_DELETE, ssCtrl);
    }

    // Uses a part of a header, if that is seen.
    void UseHeader(TRect TcxGridHeaderPlace::*part, const std::function<void(HWND site, TPoint point)>& use) {
        const auto layout = View_.Layout();
        const TcxGridItemPlace* place = layout ? layout->PlaceOf(Columns_[Any_(2)]) : nullptr;
        const TPoint point = place ? (place->Header.*part).TopLeft() + TPoint{4, 4} : TPoint();
        if (place && layout->Header.Contains(point))
            use(View_.Site()->Handle(), point);
    }
    void ClickHeader(TRect TcxGridHeaderPlace::*part) {
        UseHeader(part, [](HWND site, TPoint point) { desktop.Click(site, point); });
    }
    void Ungroup() {
        const auto layout = View_.Layout();
        if (layout && !layout->GroupHeaders.empty())
            desktop.Drag(View_.Site()->Handle(), layout->GroupHeaders[0].Text.TopLeft() + TPoint{4, 4},
                         layout->Header.TopLeft() + TPoint{30, 8});
    }
    void Filter() {
        HasEndedNew_ |= Seen_.Focus == NewRecord && !Seen_.IsModified;
        TcxDBDataFilterCriteria& filter = *Data().Filter();
        if (filter.Active() && Any_(2))
            return filter.ClearItems();
        static constexpr TcxFilterOperatorCode codes[] = {focEqual, focNotEqual, focLess, focGreater};
        const int column = Any_(2);
        const QString text(column == City ? QChar('p' + Any_(3)) : QChar('A' + Any_(20)));
        filter.CreateItemIn(nullptr, Columns_[column], codes[Any_(4)], text, text);
        filter.SetActive(true);
    }

    // Judging

    // It is what would be painted anew.
    void CheckPicture() const {
        const QImage seen = desktop.Picture(OwnWindow());
        View_.Site()->Invalidate();
        desktop.Process();
        EXPECT_TRUE(seen == desktop.Picture(OwnWindow())) << "the picture is an old one";
    }
    void CheckGroups() const {
        std::set<QStringList> known;
        QStringList path;
        for (int row = 0; row < Data().RowTotal(); ++row)
            if (const TcxCustomGridRecord record(&View_, row); record.IsGroupingRow()) {
                path.resize(record.RowLevel());
                path += record.GroupText();
                EXPECT_TRUE(known.insert(path).second) << qPrintable(path.join(", ")) << " is there twice";
            }
    }

    // The records that a deletion takes; those of a group aren't told here.
    bool IsDoomed(const TSeen& was, int id) const {
        const bool several = View_.OptionsSelection()->MultiSelect() && !was.Selected.empty();
        return Deletes_ && (was.Focus == Group || was.Selected.contains(Group) ||
                            (several ? was.Selected.contains(id) : id == was.Focus));
    }
    void CheckFile(const TSeen& was) const {
        for (const auto& [id, texts] : was.File) {
            const auto now = Seen_.File.find(id);
            const bool isGone = now == Seen_.File.end();
            EXPECT_TRUE(!isGone || IsDoomed(was, id)) << id << " has gone";
            EXPECT_TRUE(isGone || now->second == texts ||
                        (id == was.Focus && !Cancels_ && now->second == was.Texts))
                << id << " has changed";
        }
        for (const auto& [id, texts] : Seen_.File)
            EXPECT_TRUE(was.File.contains(id) ||
                        (was.Focus == NewRecord && was.IsModified && texts == was.Texts))
                << id << " has come";
        const bool isLeft = was.IsEditing && !Cancels_ && !Deletes_ && Seen_.Focus != was.Focus;
        EXPECT_TRUE(!isLeft || was.Focus <= 0 || Seen_.File.at(was.Focus) == was.Texts)
            << was.Focus << " has lost its text";
        const bool isNew = was.Focus == NewRecord && was.IsModified;
        EXPECT_TRUE(!isLeft || !isNew || Seen_.File.size() > was.File.size()) << "the new one is lost";
    }
    void CheckFocus(const TSeen& was) const {
        const bool isThere = std::ranges::count(Seen_.Rows, Goal_) > 0;
        EXPECT_TRUE(Goal_ <= 0 || !isThere || Seen_.Focus == Goal_)
            << "from " << was.Focus << " to " << Goal_;
    }

    // He is told once, and all is as it was.
    void CheckRefused(const TSeen& was) const {
        EXPECT_TRUE(Seen_.File == was.File);
        if (was.IsModified && !Cancels_ && !Deletes_) {
            EXPECT_EQ(Seen_.Focus, was.Focus);
            EXPECT_TRUE(Types_ || Seen_.Texts == was.Texts) << "he has lost his text";
        }
        EXPECT_LE(Errors_, 1);
        if (Errors_ > 0) {
            EXPECT_EQ(Seen_.Rows, was.Rows);
            if (!Data().Filter()->Active()) { // else all are filtered again, which selects none
                EXPECT_EQ(Seen_.Selected, was.Selected);
            }
        }
    }

    TcxGridDBTableView& View_;
    TDbTable& Table_;
    std::vector<TcxCustomGridTableItem*> Columns_ = View_.Items();
    TSeen Seen_;
    int Goal_ = Anywhere;
    bool Cancels_ = false, Deletes_ = false, Types_ = false;
    bool HasEndedNew_ = false; // the program has, before anything was typed there
    bool Refuses_ = false;
    int Errors_ = 0;

    const TDeeds Uses_ = {
        {"types", [this] { Type(); }},
        {"goes down", [this] { Step(1); }},
        {"goes up", [this] { Step(-1); }},
        {"clicks", [this] { Click({}); }},
        {"clicks with Ctrl", [this] { Click(ssCtrl); }},
        {"clicks with Shift", [this] { Click(ssShift); }},
        {"presses Enter", [this] { Press(VK_RETURN); }},
        {"presses Tab", [this] { Press(VK_TAB); }},
        {"presses Insert", [this] { Press(VK_INSERT); }},
        {"presses Page Down", [this] { Press(VK_NEXT); }},
        {"goes to the end", [this] { Press(VK_END, ssCtrl); }},
        {"gives up",
         [this] {
             Cancels_ = true;
             Press(VK_ESCAPE);
         }},
        {"deletes", [this] { Delete(); }},
        {"opens a group", [this] { Press(VK_ADD); }},
        {"closes a group", [this] { Press(VK_SUBTRACT); }},
        {"turns the wheel",
         [this] {
             desktop.Wheel(View_.Site()->Handle(), {100, 150}, Any_(2) ? WheelNotch : -WheelNotch);
         }},
        {"sorts", [this] { ClickHeader(&TcxGridHeaderPlace::Text); }},
        {"groups",
         [this] {
             UseHeader(&TcxGridHeaderPlace::Text, [](HWND site, TPoint point) {
                 desktop.Drag(site, point, {60, 8});
             });
         }},
        {"ungroups", [this] { Ungroup(); }},
        {"fits a column",
         [this] {
             UseHeader(&TcxGridHeaderPlace::SizingEdge,
                       [](HWND site, TPoint point) { desktop.DoubleClick(site, point); });
         }},
        {"looks at a filter", [this] { ClickHeader(&TcxGridHeaderPlace::FilterButton); }},
        {"filters", [this] { Filter(); }},
    };
    TDeeds Deeds_ = {
        {"saves",
         [this] {
             HasEndedNew_ |= Seen_.Focus == NewRecord && !Seen_.IsModified;
             Data().Editing().PostEditing();
         }},
        {"types", [this] { Type(); }},
        {"goes down", [this] { Step(1); }},
    };
};

// FIRST, WALKS and STEPS work as for other random walks.
class RandomTypistTest : public GridDBTableTest {
protected:
    void Walk(bool mayRefuse, std::vector<int> known = {}) {
        while (!View->Items().empty())
            Free(View->Items().back());
        for (const char* field : {"name", "city", "id"})
            View->CreateColumn()->DataBinding()->SetFieldName(field);
        Column(TTypistWalk::Id)->SetVisible(false);
        Base->Execute("CREATE TABLE t (id INTEGER PRIMARY KEY, name TEXT, city TEXT);"
                      "CREATE TABLE mood (refuses BOOLEAN); INSERT INTO mood VALUES (0)");
        for (const char* deed : {"INSERT", "UPDATE", "DELETE"})
            if (mayRefuse)
                Base->Execute(QString("CREATE TRIGGER no_%1 BEFORE %1 ON t WHEN (SELECT refuses FROM mood)"
                                      " BEGIN SELECT RAISE(ABORT, 'Not now'); END")
                                  .arg(deed));
        Table->TableName = "t";
        Open();
        TRandomWalk::RunMany(150, std::move(known), [&](int number) {
            return std::make_unique<TTypistWalk>(number, *View, *Table, mayRefuse);
        });
    }
};

TEST_F(RandomTypistTest, WhatIsTypedGoesWhereItWasSeenToGo) {
    Walk(/*mayRefuse*/ false, {2120});
}

TEST_F(RandomTypistTest, WhatIsRefusedStaysWhereItWasTyped) {
    Walk(/*mayRefuse*/ true);
}

} // namespace
