#include "GridDBFixture.h"

#include <random>

// A table in grid mode beside a plain list of the same people. Keys, mouse and wheel, other programs and
// other users of the dataset change both, or move through them.
class RandomTableViewTest : public GridDBTableTest {
protected:
    struct TPerson {
        QString Id, Name;
    };

    int Below(int end) { return int(Random_() % unsigned(end)); }
    int Last() const { return int(People.size()) - 1; }
    HWND Site() const { return View->Site()->Handle(); }
    QString Text(const TcxGridRowPlace& row, int column) const {
        const TcxCustomDataController& data = *View->DataController();
        return data.DisplayTextAt(data.FillRowInfo(row.Record.RowIndex()).RecordIndex, column);
    }
    int PlaceOf(const QString& id) const {
        return int(std::ranges::find(People, id, &TPerson::Id) - People.begin());
    }

    void ShowAnew(bool autoHeight) {
        Table->SetActive(false);
        AutoHeight = autoHeight;
        View->OptionsView()->SetCellAutoHeight(autoHeight);
        Table->SetActive(true);
        People.clear();
        for (; !Table->Eof(); Table->Next())
            People.push_back(
                {Table->FindField("id")->DisplayText(), Table->FindField("name")->DisplayText()});
        Table->First();
        Cursor = 0;
        desktop.Process();
    }

    void DoAnything() {
        switch (Below(17)) {
        case 0:
            return Go(VK_DOWN, {}, std::min(Cursor + 1, Last()));
        case 1:
            return Go(VK_UP, {}, std::max(Cursor - 1, 0));
        case 2:
            return Go(VK_HOME, ssCtrl, 0);
        case 3:
            return Go(VK_END, ssCtrl, Last());
        case 4:
        case 5:
            return TurnPage();
        case 6:
        case 7:
            desktop.Wheel(Site(), {100, 100}, Below(2) ? 120 : -120);
            return FollowScrolling();
        case 8:
            View->Controller().SetScrollPosition(Below(View->Controller().ScrollRange()));
            return FollowScrolling();
        case 9:
        case 10:
            return ClickRow();
        case 11:
            return Rename();
        case 12:
            return Insert();
        case 13:
            desktop.Answer(IDOK);
            desktop.Key(VK_DELETE);
            People.erase(People.begin() + Cursor);
            Cursor = std::min(Cursor, Last());
            return;
        case 14:
            return ChangeFile();
        case 15:
            Form->SetHeight(100 + Below(300));
            Grid->SetHeight(Form->Height());
            MayBeHidden = true;
            return;
        case 16:
            Cursor = Below(Last() + 1);
            return Table->SetRecNo(Cursor + 1);
        }
    }

    // The records that are seen stand together in the list, and fill the room.
    void CheckRows() {
        ASSERT_EQ(Table->RecNo(), Cursor + 1);
        const auto layout = View->Layout();
        ASSERT_FALSE(layout->Rows.empty());
        const int first = PlaceOf(Text(layout->Rows.front(), 0));
        int place = first;
        for (const TcxGridRowPlace& row : layout->Rows) {
            ASSERT_LE(place, Last());
            ASSERT_EQ(Text(row, 0), People[size_t(place)].Id);
            ASSERT_EQ(Text(row, 1), People[size_t(place)].Name);
            ASSERT_EQ(row.Record.RowIndex() == View->DataController()->CurrentRowIndex(), place == Cursor);
            ++place;
        }
        const TRect last = layout->Rows.back().Bounds;
        ASSERT_TRUE(place > Last() || AutoHeight || last.Bottom + last.Height() > layout->RowsArea.Bottom);
        const bool isSeen = first <= Cursor && Cursor < place;
        ASSERT_TRUE(isSeen || MayBeHidden || AutoHeight);
        MayBeHidden = !isSeen;

        const QImage before = desktop.Picture(Form->Handle());
        View->Site()->Invalidate();
        desktop.Process();
        ASSERT_EQ(before, desktop.Picture(Form->Handle()));
    }

    std::vector<TPerson> People;
    int Cursor = 0;
    bool AutoHeight = false;
    bool MayBeHidden = false; // the focused record

private:
    void Go(int key, TShiftState shift, int place) {
        desktop.Key(key, shift);
        MayBeHidden &= place == Cursor;
        Cursor = place;
    }
    void TurnPage() {
        const bool forward = Below(2);
        desktop.Key(forward ? VK_NEXT : VK_PRIOR);
        const int place = Table->RecNo() - 1;
        EXPECT_TRUE(forward ? place > Cursor || Cursor == Last() : place < Cursor || Cursor == 0);
        Cursor = place;
    }
    // Rows of different heights can be scrolled away from the focused one.
    void FollowScrolling() {
        Cursor = Table->RecNo() - 1;
        MayBeHidden |= AutoHeight;
    }
    void ClickRow() {
        const auto layout = View->Layout();
        const TcxGridRowPlace& row = layout->Rows[size_t(Below(int(layout->Rows.size())))];
        const TRect cell = layout->CellBounds(row, layout->Items[1]);
        if (cell.Top + 5 >= layout->RowsArea.Bottom)
            return;
        const int place = PlaceOf(Text(row, 0));
        desktop.Click(Site(), {cell.Left + 20, cell.Top + 5});
        if (View->Controller().Editing().Edit())
            desktop.Key(VK_ESCAPE);
        Cursor = place;
    }
    void Rename() {
        const QString name = QString("New %1").arg(Below(1000));
        desktop.Key(VK_F2);
        desktop.Key('A', ssCtrl);
        desktop.Type(name);
        if (Below(2)) {
            People[size_t(Cursor)].Name = name;
            desktop.Key(VK_RETURN);
            return Go(VK_UP, {}, std::max(Cursor - 1, 0));
        }
        desktop.Key(VK_ESCAPE);
        desktop.Key(VK_ESCAPE);
    }
    void Append(const QString& name) {
        People.push_back({QString::number(People.back().Id.toInt() + 1), name});
    }
    void Insert() {
        desktop.Key(VK_INSERT);
        desktop.Type("Ann");
        desktop.Key(VK_RETURN);
        Table->CheckBrowseMode();
        Append("Ann");
        Cursor = Last();
    }
    void ChangeFile() {
        const int gone = Below(Last() + 1);
        if (Below(2) || gone == Cursor) {
            Base->Execute("INSERT INTO people (name) VALUES ('Bob')");
            Append("Bob");
        } else {
            Base->Execute("DELETE FROM people WHERE id = " + People[size_t(gone)].Id);
            People.erase(People.begin() + gone);
            Cursor -= gone < Cursor;
        }
        Table->Refresh();
    }

    std::mt19937 Random_;
};

TEST_F(RandomTableViewTest, ShowsTheRecordsAroundTheCursor) {
    View->DataController()->DataModeController()->SetGridMode(true);
    Open();
    desktop.Click(Site(), Middle(0, 1));
    for (const bool autoHeight : {false, true}) {
        ShowAnew(autoHeight);
        for (int step = 0; step < 1500; ++step) {
            SCOPED_TRACE(QString("auto height %1, step %2").arg(autoHeight).arg(step).toStdString());
            DoAnything();
            for (int i = 0; i < 3; ++i) // what changed while a picture was made waits for the next
                desktop.Process();
            CheckRows();
            ASSERT_FALSE(HasFailure());
        }
    }
}
