#include "Cities.h"
#include "MessageQueue.h"

#include <gtest/gtest.h>

#include <functional>

namespace {

class EditingTest : public testing::Test {
protected:
    const Owned<TCities> Cities = NewOwned<TCities>(nullptr);
    QStringList Log;

    void LogEvents() {
        const auto log = [this](const char* name) { return [this, name](QObject*) { Log << name; }; };
        Cities->OnBeforeInsert = log("before insert");
        Cities->OnAfterInsert = log("after insert");
        Cities->OnBeforePost = log("before post");
        Cities->OnAfterPost = log("after post");
        Cities->OnBeforeCancel = log("before cancel");
        Cities->OnAfterCancel = log("after cancel");
        Cities->OnAfterDelete = log("after delete");
        Cities->OnBeforeDelete = [this](QObject*, int record) {
            Log << QString("before delete %1").arg(record);
        };
        Cities->OnNewRecord = [this](QObject*, int record) { Log << QString("new %1").arg(record); };
    }
    QString TakeLog() { return std::exchange(Log, {}).join(", "); }
};

TEST_F(EditingTest, KeepsTheRowOfTheEditedRecord) {
    Cities->ChangeSortOrder(TCities::Chips, soAscending);
    Cities->MoveToRecord(1);
    EXPECT_TRUE(Cities->Editing().PutEditValue(TCities::Chips, 99, TcxEditedForm::Value));
    EXPECT_EQ(Cities->RowRecords(), "3 1 2 4 0");
    EXPECT_EQ(Cities->Editing().EditStateFlags(), esEditing | esEditStarted | esModified);
    Cities->Editing().PostEditing();
    EXPECT_EQ(Cities->RowRecords(), "3 2 4 0 1");
    EXPECT_EQ(Cities->Editing().EditStateFlags(), TcxEditStateFlags());
    EXPECT_EQ(Cities->CurrentRecordIndex(), 1);
    // It is the last one now, and stays it.
    Cities->Editing().PutEditValue(TCities::Chips, 0, TcxEditedForm::Value);
    EXPECT_EQ(Cities->RowRecords(), "3 2 4 0 1");
    Cities->Editing().CancelEditing();
    EXPECT_EQ(Cities->Text(1, TCities::Chips), "99");
}

// Also at the edge of its group, whose name the first one gives.
TEST_F(EditingTest, KeepsTheGroupOfTheEditedRecord) {
    Cities->ChangeValueAt(2, TCities::City, "Oslo");
    Cities->Groups().MoveItemToLevel(TCities::City, 0);
    Cities->Groups().ExpandAll(true);
    for (const int record : {1, 2, 3}) {
        Cities->MoveToRecord(record);
        Cities->Editing().PutEditValue(TCities::City, "Lviv", TcxEditedForm::Value);
        Cities->ChangeValueAt(0, TCities::Chips, record);
        Cities->RequestFullUpdate();
        EXPECT_EQ(Cities->RowRecords(), "4 4 1 1 2 3 0 0");
        int item = TCities::City;
        EXPECT_EQ(Cities->RowDisplayText(Cities->FillRowInfo(2), item), "Oslo");
        Cities->Editing().CancelEditing();
    }
    Cities->MoveToRecord(2);
    Cities->Editing().InsertNew();
    Cities->Editing().PutEditValue(TCities::City, "Lviv", TcxEditedForm::Value);
    Cities->RequestFullUpdate();
    EXPECT_EQ(Cities->RowRecords(), "5 5 1 1 2 3 4 0 0");
    Cities->Editing().PostEditing();
    EXPECT_EQ(Cities->RowRecords(), "5 5 2 2 1 1 3 4 0 0");
}

// Whatever becomes of the others there, also when there is none.
TEST_F(EditingTest, KeepsTheGroupThoughOthersLeaveIt) {
    const std::pair<const char*, void (*)(TCities & cities, int record)> ways[] = {
        {"moved", [](TCities& cities, int record) { cities.ChangeValueAt(record, TCities::City, "Rome"); }},
        {"hidden", [](TCities& cities, int record) { cities.ChangeValueAt(record, TCities::Chips, 99); }},
        {"deleted", [](TCities& cities, int record) { cities.RemoveRecord(record); }}};
    for (const auto& [name, leave] : ways)
        for (const int edited : {1, 3}) {
            SCOPED_TRACE(testing::Message() << name << ' ' << edited);
            const Owned<TCities> cities = NewOwned<TCities>(nullptr);
            cities->Filter()->CreateItemIn(nullptr, cities->ItemObject(TCities::Chips), focNotEqual, 99,
                                           "99");
            cities->Filter()->SetActive(true);
            cities->Groups().MoveItemToLevel(TCities::City, 0);
            cities->Groups().ExpandAll(true);
            cities->MoveToRecord(edited);
            cities->Editing().PutEditValue(TCities::City, "Bern", TcxEditedForm::Value);
            leave(*cities, 4 - edited);
            QStringList names;
            for (int row = 0; row < cities->RowTotal(); ++row) {
                int item = TCities::City;
                names << cities->RowDisplayText(cities->FillRowInfo(row), item);
            }
            EXPECT_EQ(names.filter("Kyiv") + names.filter("Oslo") + names.filter("Bern"),
                      QStringList({"Kyiv", "Kyiv", "Oslo", "Bern"}));
            EXPECT_EQ(names.indexOf("Bern"), names.indexOf("Oslo") + 1);
        }
}

// The edited record stands before the one that followed it, also when a filter hides that one.
TEST_F(EditingTest, KeepsTheRowWhenTheNextOneIsHidden) {
    Cities->ChangeSortOrder(TCities::Chips, soAscending);
    Cities->Filter()->CreateItemIn(nullptr, Cities->ItemObject(TCities::City), focNotEqual, "Bern", "Bern");
    Cities->Filter()->SetActive(true);
    Cities->MoveToRecord(4);
    Cities->Editing().StartEditing();
    Cities->ChangeValueAt(0, TCities::City, "Bern");
    Cities->RequestFullUpdate();
    EXPECT_EQ(Cities->RowRecords(), "3 1 2 4");
}

// Else the filter would speak of other rows than those that are seen.
TEST_F(EditingTest, KeepsTheFilterWhileARecordCannotBeSaved) {
    TcxDataFilterCriteria& filter = *Cities->Filter();
    const auto add = [&](const char* city) {
        filter.CreateItemIn(nullptr, Cities->ItemObject(TCities::City), focNotEqual, city, city);
    };
    add("Oslo");
    filter.SetActive(true);
    const QString before = filter.BuildCaption();
    Cities->OnBeforePost = [](QObject*) { throw Exception("no"); };
    Cities->MoveToRow(0);
    Cities->Editing().PutEditValue(TCities::Chips, 99, TcxEditedForm::Value);
    const std::pair<const char*, std::function<void()>> changes[] = {
        {"one more", [&] { add("Rome"); }},
        {"none", [&] { filter.ClearItems(); }},
        {"another way", [&] { filter.SetOptions(fcoCaseInsensitive); }},
        {"off", [&] { filter.SetActive(false); }}};
    for (const auto& [name, change] : changes) {
        EXPECT_THROW(change(), Exception) << name;
        EXPECT_EQ(filter.BuildCaption(), before) << name;
        EXPECT_EQ(filter.Options(), TcxFilterCriteriaOptions()) << name;
        EXPECT_TRUE(filter.Active()) << name;
        EXPECT_EQ(Cities->RowRecords(), "0 2 4") << name;
    }
    Cities->OnBeforePost = {};
    add("Rome");
    EXPECT_EQ(Cities->RowRecords(), "4");
}

// With its column a condition goes in any case, and the column whatever handlers do.
TEST_F(EditingTest, EndsWithAColumnThatTheFilterNames) {
    int told = 0;
    SetExceptionHandler([&] { ++told; });
    for (const bool cancels : {true, false}) {
        const Owned<TCities> cities = NewOwned<TCities>(nullptr);
        QObject* column = cities->ItemObject(TCities::City);
        cities->Filter()->CreateItemIn(nullptr, column, focEqual, "Rome", "Rome");
        cities->Filter()->SetActive(true);
        cities->OnBeforePost = [](QObject*) { throw Exception("no"); };
        if (!cancels)
            cities->OnBeforeCancel = cities->OnBeforePost;
        cities->MoveToRow(0);
        cities->Editing().PutEditValue(TCities::Chips, 99, TcxEditedForm::Value);
        try {
            cities->DropItem(column);
            EXPECT_TRUE(cities->Filter()->HasNoItems());
            EXPECT_EQ(cities->RowTotal(), 5);
        } catch (const Exception&) {
            EXPECT_FALSE(cancels);
        }
        EXPECT_FALSE(cities->Fields().FieldByItem(column));
    }
    SetExceptionHandler({});
    EXPECT_EQ(told, 3);
}

TEST_F(EditingTest, TakesBackWhatWasTyped) {
    LogEvents();
    Cities->MoveToRow(0);
    Cities->Editing().PutEditValue(TCities::City, "Bern", TcxEditedForm::Value);
    Cities->Editing().PutEditValue(TCities::Chips, "", TcxEditedForm::Text);
    EXPECT_TRUE(VarIsNull(Cities->Editing().EditedValue(TCities::Chips, TcxEditedForm::Value)));
    Cities->Editing().CancelEditing();
    EXPECT_EQ(Cities->Text(0, TCities::City) + Cities->Text(0, TCities::Chips), "Rome30");
    EXPECT_EQ(TakeLog(), "before cancel, after cancel");
}

TEST_F(EditingTest, TakesAllBackThoughItWasBegunTwice) {
    Cities->MoveToRow(0);
    Cities->Editing().PutEditValue(TCities::City, "Bern", TcxEditedForm::Value);
    Cities->Editing().StartEditing();
    Cities->Editing().CancelEditing();
    EXPECT_EQ(Cities->Text(0, TCities::City), "Rome");
}

TEST_F(EditingTest, PostsWhenTheFocusLeaves) {
    LogEvents();
    Cities->MoveToRow(0);
    Cities->Editing().PutEditValue(TCities::City, "Bern", TcxEditedForm::Value);
    Cities->MoveToRow(1);
    EXPECT_EQ(TakeLog(), "before post, after post");
    EXPECT_FALSE(Cities->Editing().InEditState());
}

TEST_F(EditingTest, InsertsAndAppends) {
    LogEvents();
    Cities->MoveToRow(2);
    Cities->Editing().InsertNew();
    EXPECT_EQ(Cities->CurrentRecordIndex(), 2);
    EXPECT_EQ(TakeLog(), "before insert, new 2, after insert");
    Cities->Editing().PutEditValue(TCities::City, "Bern", TcxEditedForm::Value);
    Cities->Editing().PostEditing();
    EXPECT_EQ(Cities->RowTexts(), "Rome Oslo Bern Rome Oslo Kyiv");
    EXPECT_EQ(TakeLog(), "before post, after post");

    Cities->Editing().AppendNew();
    EXPECT_EQ(Cities->CurrentRowIndex(), 6);
    Cities->Editing().PostEditing(); // nothing was typed
    EXPECT_EQ(Cities->StoredRecordCount(), 6);
    EXPECT_EQ(Cities->CurrentRowIndex(), 5);
    EXPECT_EQ(TakeLog(), "before insert, new 6, after insert, before cancel, after cancel");
}

TEST_F(EditingTest, EntersRecordsInTheirOwnRow) {
    LogEvents();
    Cities->Editing().EnableNewRow(true);
    Cities->Editing().SetNewRowFocused(true);
    EXPECT_TRUE(Cities->Editing().NewRowIsFocused());
    Cities->Editing().PutEditValue(TCities::City, "Bern", TcxEditedForm::Value);
    EXPECT_EQ(Cities->StoredRecordCount(), 5);
    int changed = -1;
    Cities->OnRecordChanged = [&](TcxCustomDataController*, int record, int) { changed = record; };
    Cities->OnAfterPost = [this](QObject*) {
        Log << QString("after post of %1").arg(Cities->Provider().InsertedRecord());
    };
    Cities->Editing().PostEditing();
    EXPECT_EQ(Cities->RowTexts(), "Rome Oslo Rome Oslo Kyiv Bern");
    EXPECT_EQ(changed, 5);
    EXPECT_TRUE(TakeLog().endsWith("before post, after post of 5"));
    EXPECT_EQ(Cities->Provider().InsertedRecord(), -1);

    Cities->Editing().InsertNew();
    Cities->Editing().PostEditing();
    EXPECT_EQ(Cities->StoredRecordCount(), 6);
    EXPECT_TRUE(TakeLog().endsWith("before cancel, after cancel"));

    // What is typed now must not get mixed up with the copy that is kept of an edited record.
    Cities->MoveToRow(0);
    Cities->Editing().PutEditValue(TCities::City, "Bonn", TcxEditedForm::Value);
    Cities->Editing().SetNewRowFocused(true);
    EXPECT_EQ(Cities->Text(0, TCities::City), "Bonn");
    EXPECT_TRUE(VarIsNull(Cities->Editing().EditedValue(TCities::City, TcxEditedForm::Value)));
    Cities->Editing().PutEditValue(TCities::City, "Lodz", TcxEditedForm::Value);
    Cities->MoveToRow(1);
    EXPECT_EQ(Cities->RowTexts(), "Bonn Oslo Rome Oslo Kyiv Bern Lodz");
    EXPECT_EQ(Cities->CurrentRowIndex(), 1);
    EXPECT_FALSE(Cities->Editing().NewRowIsFocused());

    Cities->Editing().InsertNew();
    Cities->Editing().PutEditValue(TCities::City, "Riga", TcxEditedForm::Value);
    Cities->Editing().InsertNew(); // posts the other one
    EXPECT_EQ(Cities->StoredRecordCount(), 8);
    EXPECT_EQ(Cities->Provider().InsertedRecord(), -1);
}

TEST_F(EditingTest, SortsNothingWhileANewRecordIsTyped) {
    Cities->ChangeSortOrder(TCities::Chips, soAscending);
    Cities->Editing().EnableNewRow(true);
    Cities->Editing().SetNewRowFocused(true);
    int compared = 0;
    Cities->OnCompare = [&](TcxCustomDataController*, int, int, int, const TVariant&, const TVariant&, int&) {
        ++compared;
    };
    Cities->Editing().PutEditValue(TCities::Chips, 5, TcxEditedForm::Value);
    EXPECT_EQ(compared, 0);
}

// The next edit of another record must be able to take back what was typed there.
TEST_F(EditingTest, ForgetsAnInsertWhenItsRecordIsDeleted) {
    Cities->MoveToRow(2);
    Cities->Editing().InsertNew();
    Cities->RemoveRecord(2);
    EXPECT_FALSE(Cities->Editing().InEditState());
    Cities->Editing().PutEditValue(TCities::City, "Bern", TcxEditedForm::Value);
    Cities->Editing().CancelEditing();
    EXPECT_EQ(Cities->RowTexts(), "Rome Oslo Rome Oslo Kyiv");

    Cities->OnNewRecord = [this](QObject*, int) {
        Cities->Editing().CancelEditing();
    }; // the application wants none
    Cities->Editing().AppendNew();
    Cities->MoveToRow(1);
    Cities->Editing().PutEditValue(TCities::City, "Bern", TcxEditedForm::Value);
    Cities->Editing().CancelEditing();
    EXPECT_EQ(Cities->RowTexts(), "Rome Oslo Rome Oslo Kyiv");
}

TEST_F(EditingTest, FocusesTheRecordThatWasAimedAt) {
    Cities->ChangeSortOrder(TCities::Chips, soAscending);
    Cities->MoveToRow(0); // 3 1 2 4 0
    Cities->Editing().PutEditValue(TCities::Chips, 99, TcxEditedForm::Value);
    Cities->MoveToRow(3); // record 4, while record 3 goes to the end
    EXPECT_EQ(Cities->CurrentRecordIndex(), 4);
    Cities->ClearSortOrders(false);
    Cities->MoveToRow(1);
    Cities->Editing().InsertNew();
    Cities->MoveToRow(4); // what stands there moves up, for the new record has been left empty
    EXPECT_EQ(Cities->CurrentRecordIndex(), 3);
}

TEST_F(EditingTest, KeepsTheEditedRecordWhenOthersAreInserted) {
    Cities->MoveToRow(1);
    Cities->Editing().PutEditValue(TCities::City, "Bern", TcxEditedForm::Value);
    Cities->InsertRecordAt(0);
    Cities->Editing().PutEditValue(TCities::Chips, 7, TcxEditedForm::Value);
    EXPECT_EQ(Cities->RowTexts(), " Rome Bern Rome Oslo Kyiv");
    EXPECT_EQ(Cities->RowTexts(TCities::Chips), " 30 7 10  20");
    Cities->Editing().CancelEditing();
    EXPECT_EQ(Cities->RowTexts(TCities::Chips), " 30 10 10  20");
}

TEST_F(EditingTest, TellsOfEachRecordThatIsDeleted) {
    LogEvents();
    Cities->Selection().SetMultiSelect(true);
    for (int row : {0, 2, 4})
        Cities->Selection().ChangeRowSelection(row, true);
    Cities->Editing().DeleteSelectedRows();
    EXPECT_EQ(Cities->RowTexts(), "Oslo Oslo");
    EXPECT_EQ(TakeLog(),
              "before delete 4, after delete, before delete 2, after delete, before delete 0, after delete");
}

// As a handler may do that deletes what belongs to the deleted record.
TEST_F(EditingTest, DeletesAllThatWasSelectedThoughAHandlerDeletesMore) {
    Cities->Selection().SetMultiSelect(true);
    Cities->Selection().SelectRows(0, 2);
    Cities->MoveToRow(3);
    bool isFirst = true;
    Cities->OnAfterDelete = [&](QObject*) {
        if (std::exchange(isFirst, false))
            Cities->Editing().DeleteFocusedRow();
    };
    Cities->Editing().DeleteSelectedRows();
    EXPECT_EQ(Cities->RowTexts(), "Kyiv");
}

// Each event may take the controller away, or delete the record that it is about.
TEST(EditingEvents, MayChangeEverything) {
    using TAction = void (*)(TCities&);
    const TAction append = [](TCities& cities) { cities.Editing().AppendNew(); };
    const TAction insert = [](TCities& cities) { cities.Editing().InsertNew(); };
    const TAction put = [](TCities& cities) { cities.Editing().PutEditValue(0, "x", TcxEditedForm::Value); };
    const TAction post = [](TCities& cities) { cities.Editing().PostEditing(); };
    const TAction cancel = [](TCities& cities) { cities.Editing().CancelEditing(); };
    const TAction move = [](TCities& cities) { cities.MoveToRow(3); };
    const TAction enableNewRow = [](TCities& cities) { cities.Editing().EnableNewRow(true); };
    const std::vector<TAction> actions[] = {
        {[](TCities& cities) { cities.Editing().DeleteFocusedRow(); }},
        {[](TCities& cities) { cities.Editing().DeleteSelectedRows(); }},
        {append, put, post},
        {insert, cancel},
        {insert, move},
        {put, move},
        {enableNewRow, insert, put, move},
    };
    const TAction reactions[] = {
        [](TCities& cities) { cities.ChangeStoredRecordCount(0); },
        [](TCities& cities) { cities.RemoveRecord(std::max(cities.CurrentRecordIndex(), 0)); },
        [](TCities& cities) { cities.Editing().CancelEditing(); },
        [](TCities& cities) { cities.Editing().PostEditing(); },
        [](TCities& cities) { cities.FocusLastRow(); },
        [](TCities& cities) { cities.ChangeSortOrder(TCities::Chips, soDescending); },
        [](TCities& cities) { Free(&cities); },
    };
    using TReact = std::function<void()>;
    using TBind = std::function<void(TCities&, const TReact&)>;
    const auto notice = [](TNotifyEvent TCities::*event) -> TBind {
        return
            [event](TCities& cities, const TReact& react) { cities.*event = [react](QObject*) { react(); }; };
    };
    const auto noticeOfRecord = [](TCities::TcxRecordEvent TCities::*event) -> TBind {
        return [event](TCities& cities, const TReact& react) {
            cities.*event = [react](QObject*, int) { react(); };
        };
    };
    const TBind events[] = {
        notice(&TCities::OnBeforeInsert),
        notice(&TCities::OnAfterInsert),
        notice(&TCities::OnBeforePost),
        notice(&TCities::OnAfterPost),
        notice(&TCities::OnBeforeCancel),
        notice(&TCities::OnAfterCancel),
        noticeOfRecord(&TCities::OnBeforeDelete),
        notice(&TCities::OnAfterDelete),
        noticeOfRecord(&TCities::OnNewRecord),
        notice(&TCities::OnDataChanged),
        [](TCities& cities, const TReact& react) {
            cities.AddDataChangedListener([react](QObject*) { react(); });
        },
        [](TCities& cities, const TReact& react) {
            cities.OnRecordChanged = [react](TcxCustomDataController*, int, int) { react(); };
        },
        [](TCities& cities, const TReact& react) {
            cities.OnUpdateControl = [react](const TcxUpdateControlInfo&) { react(); };
        },
        [](TCities& cities, const TReact& react) { // whatever comes beside the data
            cities.OnUpdateControl = [react](const TcxUpdateControlInfo& info) {
                if (!dynamic_cast<const TcxDataChangedInfo*>(&info))
                    react();
            };
        },
    };
    for (const std::vector<TAction>& steps : actions)
        for (const TAction reaction : reactions)
            for (const TBind& bind : events) {
                TCities* cities = New<TCities>(nullptr);
                const DestroyGuard gone(cities);
                cities->Selection().SetMultiSelect(true);
                cities->MoveToRow(1);
                cities->Selection().SelectAllRows();
                bool reacted = false;
                bind(*cities, [&] {
                    if (!std::exchange(reacted, true))
                        reaction(*cities);
                });
                try {
                    for (const TAction step : steps)
                        if (!gone.Fired())
                            step(*cities);
                } catch (const EcxInvalidDataControllerOperation&) { // the record of the next step has gone
                }
                if (!gone.Fired()) {
                    EXPECT_EQ(cities->RowTotal(), cities->StoredRecordCount());
                    EXPECT_LT(cities->CurrentRowIndex(), cities->RowTotal());
                    Free(cities);
                }
            }
}

} // namespace
