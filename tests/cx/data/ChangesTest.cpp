#include "Cities.h"

#include "FormText.h"

#include <gtest/gtest.h>

namespace {

// What the view and the application are told, one word for each notice.
class ChangesTest : public testing::Test {
protected:
    const Owned<TCities> Cities = NewOwned<TCities>(nullptr);
    QStringList Log;

    void SetUp() override {
        Cities->OnUpdateControl = [this](const TcxUpdateControlInfo& info) { Log << Describe(info); };
        Cities->OnDataChanged = [this](QObject*) { Log << "changed"; };
        Cities->OnRecordChanged = [this](TcxCustomDataController*, int record, int item) {
            Log << QString("record(%1,%2)").arg(record).arg(item);
        };
        Cities->OnSortingChanged = [this](QObject*) { Log << "sorting"; };
        Cities->OnGroupingChanged = [this](QObject*) { Log << "grouping"; };
    }

    static QString Describe(const TcxUpdateControlInfo& info) {
        if (const auto* data = dynamic_cast<const TcxDataChangedInfo*>(&info))
            return QString("data(%1,%2,%3)").arg(data->Kind).arg(data->ItemIndex).arg(data->RecordIndex);
        if (const auto* row = dynamic_cast<const TcxFocusedRowChangedInfo*>(&info))
            return QString("row(%1,%2)").arg(row->PrevFocusedRowIndex).arg(row->FocusedRowIndex);
        if (const auto* record = dynamic_cast<const TcxFocusedRecordChangedInfo*>(&info))
            return QString("focus(%1,%2)")
                .arg(record->PrevFocusedRecordIndex)
                .arg(record->FocusedRecordIndex);
        if (const auto* selection = dynamic_cast<const TcxSelectionChangedInfo*>(&info)) {
            QString text = "selection(";
            for (int i = 0; i < selection->RowIndexCount(); ++i)
                text += QString::number(selection->RowIndexAt(i));
            return text + ')';
        }
        if (const auto* record = dynamic_cast<const TcxUpdateRecordInfo*>(&info))
            return QString("edit(%1)").arg(record->RecordIndex);
        return dynamic_cast<const TcxLayoutChangedInfo*>(&info)     ? "layout"
               : dynamic_cast<const TcxBookmarkChangedInfo*>(&info) ? "bookmark"
                                                                    : "search";
    }
    QString TakeLog() { return std::exchange(Log, {}).join(' '); }

    template <class F>
    QString LogOf(F&& action) {
        Log.clear();
        TcxDataUpdate update(*Cities);
        action();
        update.Close();
        return TakeLog();
    }
};

TEST_F(ChangesTest, AreToldOnceForEachBracket) {
    const auto change = [this](int record, int item) { Cities->ChangeValueAt(record, item, 1); };
    EXPECT_EQ(LogOf([&] { change(3, 1); }), "data(0,1,3) record(3,1) changed");
    EXPECT_EQ(LogOf([&] { change(3, 1), change(3, 1); }), "data(0,1,3) record(3,1) changed");
    EXPECT_EQ(LogOf([&] { change(3, 0), change(3, 1), change(3, 0); }), "data(1,-1,3) record(3,-1) changed");
    EXPECT_EQ(LogOf([&] { change(3, 0), change(2, 0), change(2, 0); }), "data(4,-1,-1) changed");
    EXPECT_EQ(LogOf([&] { Cities->AddNewRecord(), Cities->AddNewRecord(); }), "data(2,-1,-1) changed");
    EXPECT_EQ(LogOf([&] { change(Cities->AddNewRecord(), 0); }), "data(4,-1,-1) changed");
    EXPECT_EQ(LogOf([&] { Cities->ChangeStoredRecordCount(3); }), "data(3,-1,-1) changed");
    EXPECT_EQ(LogOf([&] { Cities->ChangeStoredRecordCount(3); }), "");
}

TEST_F(ChangesTest, NameTheRowsThatThereAreNow) {
    Cities->Selection().SetMultiSelect(true);
    Cities->Selection().ChangeRowSelection(3, true);
    Cities->RemoveRecord(0);
    EXPECT_EQ(LogOf([&] { Cities->Selection().ClearSelection(); }), "selection(2)");
}

TEST_F(ChangesTest, TellWhenTheLastSelectedRecordGoes) {
    Cities->Selection().SetMultiSelect(true);
    const std::function<void()> ways[] = {[&] { Cities->RemoveRecord(3); },
                                          [&] { Cities->ChangeStoredRecordCount(0); }};
    for (const auto& removeRecords : ways) {
        Cities->Selection().ChangeRowSelection(3, true);
        EXPECT_EQ(LogOf(removeRecords), "data(3,-1,-1) changed selection()");
    }
}

TEST_F(ChangesTest, TellOfOneMoveWhenANewRecordIsTakenBack) {
    Cities->Editing().AppendNew();
    Log.clear();
    Cities->Editing().CancelEditing();
    EXPECT_EQ(TakeLog(), "data(3,-1,-1) changed row(5,4) focus(-1,4)");
}

// As a dialog fills its table.
TEST_F(ChangesTest, OfAWholeTableAreToldOnce) {
    const auto fill = [this] {
        Cities->ChangeStoredRecordCount(10);
        for (int i = 0; i < 10; ++i) {
            Cities->ChangeValueAt(i, TCities::City, QString("c%1").arg(i));
            Cities->ChangeValueAt(i, TCities::Chips, "1000");
        }
    };
    EXPECT_EQ(LogOf(fill), "data(4,-1,-1) changed");
    EXPECT_EQ(Cities->RowTexts(), "c0 c1 c2 c3 c4 c5 c6 c7 c8 c9");
    EXPECT_EQ(Cities->ValueAt(9, TCities::Chips), TVariant(1000));
}

TEST_F(ChangesTest, NameWhatHappened) {
    EXPECT_EQ(LogOf([&] { Cities->MoveToRow(3), Cities->MoveToRow(1); }), "row(-1,1) focus(-1,1)");
    EXPECT_EQ(LogOf([&] { Cities->Editing().StartEditing(); }), "edit(1)");
    Cities->Editing().CancelEditing();
    EXPECT_EQ(LogOf([&] { Cities->ChangeSortOrder(TCities::Chips, soAscending); }), "layout sorting");
    EXPECT_EQ(LogOf([&] { Cities->ChangeSortOrder(TCities::Chips, soDescending); }),
              "layout row(1,2) focus(1,1) sorting");
    EXPECT_EQ(LogOf([&] { Cities->Selection().ChangeFocusedRowSelected(false); }), "selection(2)");
    EXPECT_EQ(LogOf([&] { Cities->SaveFocusedRecordAndNotify(); }), "bookmark");
    EXPECT_EQ(LogOf([&] { Cities->ReorderFields(); }), "layout");
    Cities->Selection().SetMultiSelect(true);
    EXPECT_EQ(LogOf([&] { Cities->Selection().ChangeRowSelection(3, true); }), "selection(3)");
    EXPECT_EQ(LogOf([&] { Cities->Selection().SelectAllRows(); }), "selection()");
}

// Nor does a later change name what a request has left as it was.
TEST_F(ChangesTest, AreNotToldWhereARequestChangesNothing) {
    Cities->Groups().MoveItemToLevel(TCities::City, 0);
    Log.clear();
    Cities->ChangeSortOrder(TCities::City, soNone); // a group always has one
    Cities->Groups().MoveItemToLevel(TCities::City, 5);
    Cities->Groups().MoveItemToLevel(TCities::Chips, -2);
    EXPECT_EQ(TakeLog(), "");
    EXPECT_EQ(LogOf([&] { Cities->ReorderFields(); }), "layout");
}

// Also an active filter that comes with the form: chips are 7.
TEST(ChangesWhileLoading, AreToldAtTheEnd) {
    const auto owner = NewOwned<TCitiesOwner>(nullptr);
    TCities& cities = *owner->Cities();
    int changes = 0;
    bool loading = false;
    cities.OnDataChanged = [&](QObject*) {
        ++changes;
        loading |= owner->IsLoading();
    };
    ReadFormText(R"(object owner: TCitiesOwner
        Cities.Filter.Criteria = {FFFFFFFF 00 01000000 00 00 01000000 37 02000000 0207}
        Cities.Filter.Active = True
        Chips = 8
        Chips = 7
        end)",
                 owner.get());
    EXPECT_FALSE(loading);
    EXPECT_GT(changes, 0);
    EXPECT_EQ(cities.RowRecords(), "0");
}

// A form has its columns behind the filter that names them: here bets of 7.
TEST(ChangesWhileLoading, BringTheColumnsOfTheFilter) {
    const auto owner = NewOwned<TCitiesOwner>(nullptr);
    int told = 0;
    owner->Cities()->Filter()->OnChanged = [&](QObject*) { ++told; };
    ReadFormText(R"(object owner: TCitiesOwner
        Cities.Filter.Criteria = {FFFFFFFF 00 01000000 00 00 01000000 37 03000000 0207}
        Cities.Filter.Active = True
        Bets = 7
        end)",
                 owner.get());
    EXPECT_EQ(owner->Cities()->RowRecords(), "0");
    EXPECT_EQ(told, 0);
}

TEST_F(ChangesTest, ReachListenersInTheirOrder) {
    TNotifyEvent first, second, third;
    first = [&](QObject*) {
        Log << "first";
        Cities->RemoveDataChangedListener(first);
        Cities->RemoveDataChangedListener(second);
    };
    second = [&](QObject*) { Log << "second"; };
    third = [&](QObject*) { Log << "third"; };
    for (const TNotifyEvent& listener : {first, second, third})
        Cities->AddDataChangedListener(listener);
    EXPECT_EQ(LogOf([&] { Cities->ChangeValueAt(0, 1, 1); }), "data(0,1,0) record(0,1) changed first third");
    EXPECT_EQ(LogOf([&] { Cities->ChangeValueAt(0, 1, 2); }), "data(0,1,0) record(0,1) changed third");
}

// A view that raises must not keep the next changes from being told.
TEST_F(ChangesTest, GoOnAfterAnError) {
    Cities->OnDataChanged = [](QObject*) { throw Exception("no"); };
    EXPECT_THROW(Cities->ChangeValueAt(0, 1, 1), Exception);
    Cities->OnDataChanged = nullptr;
    EXPECT_EQ(LogOf([&] { Cities->ChangeValueAt(1, 1, 1); }), "data(0,1,1) record(1,1)");
}

} // namespace
