#include "Cities.h"

#include "Guards.h"

#include <gtest/gtest.h>

#include <numeric>
#include <random>

namespace {

// Whatever is done to a table, in brackets and from its own events too: afterwards its rows, groups and sums
// are those of plain vectors, and the focus is where it was unless something took it away.
class TRandomBrackets {
public:
    explicit TRandomBrackets(unsigned seed) : Random_(seed) {
        for (int i = 0; i < ColumnCount; ++i)
            Table_->AddColumn(ValueType<TcxIntegerValueType>());
        Table_->Selection().SetMultiSelect(true);
        Table_->Filter()->CreateItemIn(nullptr, Table_->ItemObject(Small), focNotEqual, 3, "3");
        Table_->Summary()->FooterSummaryItems()->AddItem(Table_->ItemObject(Money), skSum);
        Table_->Summary()->DefaultGroupSummaryItems()->AddItem(Table_->ItemObject(Money), skSum);
        const auto react = [this](QObject*) { React(); };
        for (TNotifyEvent* event :
             {&Table_->OnDataChanged, &Table_->OnSortingChanged, &Table_->OnBeforeInsert,
              &Table_->OnAfterInsert, &Table_->OnBeforePost, &Table_->OnAfterPost, &Table_->OnBeforeCancel,
              &Table_->OnAfterCancel, &Table_->OnAfterDelete})
            *event = react;
        Table_->OnBeforeDelete = Table_->OnNewRecord = [this](QObject*, int) { React(); };
        Table_->OnUpdateControl = [this](const TcxUpdateControlInfo&) { React(); };
    }

    void Run(int steps) {
        for (int i = 0; i < steps && !testing::Test::HasFailure(); ++i) {
            const int focused = FocusedId();
            FocusMayMove_ = false;
            Steps_.clear();
            try {
                Step();
            } catch (const EcxInvalidDataControllerOperation&) { // a handler took the record away
                FocusMayMove_ = true;
            }
            SCOPED_TRACE(QString("step %1: %2").arg(i).arg(Steps_.join(", ")).toStdString());
            if (!Table_->Provider().HasEditingRecord())
                Compare();
            ASSERT_TRUE(FocusMayMove_ || RowOfId(focused) == -1 || FocusedId() == focused);
            ASSERT_LT(Table_->CurrentRowIndex(), Table_->RowTotal());
        }
    }

private:
    enum { Id, Small, Other, Money, ColumnCount };

    int Any(int count) { return int(Random_() % unsigned(std::max(count, 1))); }
    int AnyRow() { return Any(Table_->RowTotal() + 1) - 1; }

    void React() {
        constexpr int DeepEnough = 3;
        if (Depth_ == 0 || Depth_ >= DeepEnough || Any(8) != 0)
            return;
        Steps_ << "(handler)";
        Step();
    }

    void Step() {
        ++Depth_;
        InAnyCase([this] { DoStep(); }, [this] { --Depth_; });
    }

    void DoStep() {
        TcxDataControllerEditing& editing = Table_->Editing();
        const int count = Table_->StoredRecordCount();
        const struct {
            const char* Name;
            bool MovesFocus;
            std::function<void()> Do;
        } steps[] = {
            {"insert", false, [&] { Write(Table_->InsertRecordAt(Any(count + 1))); }},
            {"append", false, [&] { Write(Table_->AddNewRecord()); }},
            {"write", false, [&] { Table_->ChangeValueAt(Any(count), 1 + Any(3), Any(4)); }},
            {"write on", false, [&] { Table_->ChangeValueAt(Any(count), 1 + Any(3), Any(4)); }},
            {"remove", false, [&] { Table_->RemoveRecord(Any(count)); }},
            {"sort", false, [&] { Table_->ChangeSortOrder(1 + Any(3), TcxDataSortOrder(Any(3))); }},
            {"select", false, [&] { SelectRow(AnyRow()); }},
            {"select all", false, [&] { Table_->Selection().SelectAllRows(); }},
            {"select none", false, [&] { Table_->Selection().ClearSelection(); }},
            {"cut", true, [&] { Table_->ChangeStoredRecordCount(count - Any(4)); }},
            {"group", true, [&] { Table_->Groups().MoveItemToLevel(1 + Any(2), Any(3) - 1); }},
            {"open", true, [&] { Table_->Groups().ExpandAll(Any(4) > 0); }},
            {"filter", true, [&] { Table_->Filter()->SetActive(Any(2)); }},
            {"focus a row", true, [&] { Table_->MoveToRow(AnyRow()); }},
            {"focus a record", true, [&] { Table_->MoveToRecord(Any(count)); }},
            {"edit", true, [&] { editing.PutEditValue(1 + Any(3), Any(4), TcxEditedForm::Value); }},
            {"new", true, [&] { Any(2) ? editing.AppendNew() : editing.InsertNew(); }},
            {"post", true, [&] { editing.PostEditing(); }},
            {"cancel", true, [&] { editing.CancelEditing(); }},
            {"delete", true, [&] { editing.DeleteFocusedRow(); }},
            {"delete selected", true,
             [&] { Any(4) ? Table_->Selection().ClearSelection() : editing.DeleteSelectedRows(); }},
            {"bracket", false, [&] { Bracket(); }},
            {"bracket again", false, [&] { Bracket(); }},
        };
        const auto& step = steps[count < 4 + Any(16) ? Any(2) : Any(int(std::size(steps)))];
        if (step.MovesFocus && Table_->CurrentRowIndex() == -1 && QLatin1String(step.Name) == "edit")
            return;
        Steps_ << step.Name;
        FocusMayMove_ |= step.MovesFocus;
        step.Do();
    }

    void Bracket() {
        TcxDataUpdate update(*Table_);
        Steps_ << "{";
        for (int i = 1 + Any(5); i > 0; --i)
            Step();
        Steps_ << "}";
        update.Close();
    }

    void Write(int record) {
        TcxDataUpdate update(*Table_);
        Table_->ChangeValueAt(record, Id, ++LastId_);
        for (int item = 1; item < ColumnCount; ++item)
            Table_->ChangeValueAt(record, item, Any(4));
        update.Close();
    }

    void SelectRow(int row) {
        if (row != -1)
            Table_->Selection().ChangeRowSelection(row, Any(3) > 0);
    }

    int Value(int record, int item) const {
        const TVariant value = Table_->ValueAt(record, item);
        return VarIsNull(value) ? -1 : value.ToInteger();
    }
    int FocusedId() const { // of a data row
        const int row = Table_->CurrentRowIndex();
        const bool isData =
            row != -1 && Table_->FillRowInfo(row).Level == Table_->Info().Groups().LevelCount();
        return isData ? Value(Table_->CurrentRecordIndex(), Id) : -1;
    }
    int RowOfId(int id) const {
        for (int record = 0; id != -1 && record < Table_->StoredRecordCount(); ++record)
            if (Value(record, Id) == id)
                return Table_->RowOfRecord(record, false);
        return -1;
    }

    // What must come out

    std::vector<int> SortedRecords() const {
        std::vector<std::pair<int, bool>> order; // by item, whether it descends
        for (const TcxSortingFieldList* fields :
             {static_cast<const TcxSortingFieldList*>(&Table_->Info().GroupingFields()),
              &Table_->Info().SortingFields()})
            for (const auto& [field, direction] : fields->Entries())
                order.emplace_back(field->FieldIndex(), direction == soDescending);
        std::vector<int> records(Table_->StoredRecordCount());
        std::iota(records.begin(), records.end(), 0);
        if (Table_->Filter()->Active())
            std::erase_if(records, [this](int record) { return Value(record, Small) == 3; });
        std::ranges::stable_sort(records, [&](int a, int b) {
            for (const auto& [item, descends] : order)
                if (Value(a, item) != Value(b, item))
                    return (Value(a, item) < Value(b, item)) != descends;
            return false;
        });
        return records;
    }

    int Sum(const std::vector<int>& records) const {
        int sum = 0;
        for (const int record : records)
            sum += std::max(Value(record, Money), 0);
        return sum;
    }

    void Compare() const {
        const TcxCustomDataControllerInfo& info = Table_->Info();
        const std::vector<int> records = SortedRecords();
        ASSERT_EQ(info.RecordListCount(), int(records.size()));
        for (size_t i = 0; i < records.size(); ++i)
            ASSERT_EQ(info.RecordListItem(int(i)), records[i]) << i;
        const auto number = [](const TVariant& value) { return VarIsNull(value) ? 0 : value.ToInteger(); };
        ASSERT_EQ(number(Table_->Summary()->FooterValue(0)), Sum(records));
        for (int group = 0; group < info.Groups().GroupCount(); ++group) {
            std::vector<int> members;
            Table_->Groups().CollectGroupRecords(members, group);
            for (const int record : members)
                for (int level = 0; level <= info.Groups().LevelOfGroup(group); ++level)
                    ASSERT_EQ(Value(record, Table_->Groups().ItemIndexOfLevel(level)),
                              Value(members.front(), Table_->Groups().ItemIndexOfLevel(level)));
            ASSERT_EQ(number(Table_->Summary()->GroupSummaryValues(group)[0]), Sum(members));
        }
        CompareSelection();
    }

    void CompareSelection() const {
        int last = -1;
        for (int i = 0; i < Table_->Selection().SelectedRowCount(); ++i) {
            const TcxDataSelection::TEntry& entry = Table_->Info().Selection().EntryAt(i);
            ASSERT_GT(entry.RowIndex, last);
            last = entry.RowIndex;
            ASSERT_TRUE(entry.Level == TcxDataSelection::GroupLevel ||
                        Table_->FillRowInfo(last).RecordIndex == entry.Index);
        }
    }

    std::mt19937 Random_;
    const Owned<TTableController> Table_ = NewOwned<TTableController>(nullptr);
    QStringList Steps_;
    bool FocusMayMove_ = false;
    int Depth_ = 0;
    int LastId_ = 0;
};

TEST(RandomBrackets, EndAsPlainVectors) {
    for (unsigned seed = 0; seed < 200 && !testing::Test::HasFailure(); ++seed) {
        SCOPED_TRACE(seed);
        TRandomBrackets(seed).Run(200);
    }
}

} // namespace
