#include "Cities.h"

#include <gtest/gtest.h>

#include <optional>
#include <random>

namespace {

// The same records in a plain list, sorted and filtered anew after each step. Every record has a number of
// its own in the first column, by which focus, selection and rows are compared.
class TRandomRows {
public:
    explicit TRandomRows(unsigned seed) : Random_(seed) {
        for (int i = 0; i < 3; ++i)
            Table_->AddColumn(ValueType<TcxIntegerValueType>());
        Table_->Selection().SetMultiSelect(true);
        Table_->Filter()->CreateItemIn(nullptr, Table_->ItemObject(1), focLess, 3, "3");
    }

    void Run(int steps) {
        for (int i = 0; i < steps && !testing::Test::HasFailure(); ++i) {
            const std::vector<int> rows = Rows();
            const int focused = Focused_;
            const QString name = Step();
            if (Focused_ == focused)
                FollowFocus(rows);
            SCOPED_TRACE(QString("step %1: %2").arg(i).arg(name).toStdString());
            Compare();
        }
    }

private:
    enum { Id, Small, Other, ColumnCount };
    using TRecord = std::array<int, ColumnCount>;

    int Any(int count) { return int(Random_() % unsigned(count)); }
    int AnyRecord() { return Any(int(Records_.size())); }

    int IndexOf(int id) const {
        for (size_t i = 0; i < Records_.size(); ++i)
            if (Records_[i][Id] == id)
                return int(i);
        return -1;
    }

    // What the steps do to both

    QString Step() {
        if (Records_.empty() || Any(12) == 0) {
            Insert(Any(int(Records_.size()) + 1));
            return "insert";
        }
        switch (Any(14)) {
        case 0:
        case 1: {
            Write(AnyRecord());
            return "write";
        }
        case 2: {
            TcxDataUpdate update(*Table_);
            for (int i = Any(20); i >= 0; --i)
                switch (Any(4)) {
                case 0:
                    Insert(Any(int(Records_.size()) + 1));
                    break;
                case 1:
                    if (!Records_.empty())
                        Remove(AnyRecord());
                    break;
                default:
                    if (!Records_.empty())
                        Write(AnyRecord());
                }
            update.Close();
            return "bracket";
        }
        case 3: {
            Remove(AnyRecord());
            return "remove";
        }
        case 4: {
            const int count = Any(int(Records_.size()) + 1);
            if (Editing_ && IndexOf(Editing_->Id) >= count)
                Editing_.reset();
            Records_.resize(count);
            Table_->ChangeStoredRecordCount(count);
            return "cut";
        }
        case 5: {
            const int item = Any(ColumnCount - 1) + 1;
            const auto order = TcxDataSortOrder(Any(3));
            std::erase_if(Sorting_, [item, order](const auto& entry) {
                return entry.first == item && order == soNone;
            });
            const auto entry = std::find_if(Sorting_.begin(), Sorting_.end(),
                                            [item](const auto& entry) { return entry.first == item; });
            if (entry != Sorting_.end())
                entry->second = order;
            else if (order != soNone)
                Sorting_.emplace_back(item, order);
            Table_->ChangeSortOrder(item, order);
            return "sort";
        }
        case 6: {
            Post();
            Filtered_ = !Filtered_;
            Table_->Filter()->SetActive(Filtered_);
            return "filter";
        }
        case 7:
        case 8: {
            const std::vector<int> rows = Rows();
            const int row = Any(int(rows.size()) + 1) - 1;
            const int target = row == -1 ? -1 : rows[row];
            if (target != Focused_) {
                Post();
                Focused_ = target;
            }
            Table_->MoveToRow(row);
            return "focus";
        }
        case 9: {
            if (IndexOf(Focused_) == -1)
                return "nothing";
            Edit();
            const int item = Any(2) + 1, value = Any(5);
            Records_[IndexOf(Focused_)][item] = value;
            Editing_->Modified = true;
            EXPECT_TRUE(Table_->Editing().PutEditValue(item, value, TcxEditedForm::Value));
            return "edit";
        }
        case 10: {
            Post();
            Table_->Editing().PostEditing();
            return "post";
        }
        case 11: {
            Cancel();
            Table_->Editing().CancelEditing();
            return "cancel";
        }
        case 12: {
            const int count = Table_->RowTotal();
            if (count > 0)
                Table_->Selection().ChangeRowSelection(Any(count), Any(3) > 0);
            return "select";
        }
        default: {
            if (Table_->CurrentRowIndex() == -1)
                return "nothing";
            const std::vector<int> rows = Rows();
            const size_t row = std::find(rows.begin(), rows.end(), Focused_) - rows.begin();
            const int next = row + 1 < rows.size() ? rows[row + 1] : row > 0 ? rows[row - 1] : -1;
            RemoveFromList(IndexOf(Focused_));
            Focused_ = next;
            Table_->Editing().DeleteFocusedRow();
            return "delete";
        }
        }
    }

    void Insert(int place) {
        const TRecord record = {++LastId_, Any(5), Any(4)};
        Records_.insert(Records_.begin() + place, record);
        TcxDataUpdate update(*Table_);
        Table_->InsertRecordAt(place);
        for (int item = 0; item < ColumnCount; ++item)
            Table_->ChangeValueAt(place, item, record[item]);
        update.Close();
    }

    void Write(int record) {
        const int item = Any(2) + 1, value = Any(5);
        Records_[record][item] = value;
        Table_->ChangeValueAt(record, item, value);
    }

    void Remove(int record) {
        RemoveFromList(record);
        Table_->RemoveRecord(record);
    }

    void RemoveFromList(int record) {
        if (Editing_ && IndexOf(Editing_->Id) == record)
            Editing_.reset();
        Records_.erase(Records_.begin() + record);
    }

    void Edit() {
        if (!Editing_)
            Editing_ = {Focused_, false, Records_[IndexOf(Focused_)]};
    }

    void Post() { Editing_.reset(); }

    void Cancel() {
        if (Editing_)
            Records_[IndexOf(Editing_->Id)] = Editing_->Before;
        Editing_.reset();
    }

    // What must come out

    bool Passes(const TRecord& record) const {
        return !Filtered_ || record[Small] < 3 || (Editing_ && record[Id] == Editing_->Id);
    }

    bool IsBefore(const TRecord& a, const TRecord& b) const {
        for (const auto& [item, order] : Sorting_)
            if (a[item] != b[item])
                return (a[item] < b[item]) == (order == soAscending);
        return IndexOf(a[Id]) < IndexOf(b[Id]);
    }

    // The edited record stands before the one that followed it when editing began, or behind all others.
    std::vector<int> Rows() const {
        std::vector<TRecord> rows;
        for (const TRecord& record : Records_)
            if (Passes(record) && !(Editing_ && record[Id] == Editing_->Id))
                rows.push_back(record);
        const auto isBefore = [this](const TRecord& a, const TRecord& b) { return IsBefore(a, b); };
        std::sort(rows.begin(), rows.end(), isBefore);
        if (Editing_) {
            const int next = Table_->Provider().NextNeighbour();
            const TRecord& record = Records_[IndexOf(Editing_->Id)];
            auto place = rows.end();
            if (next >= 0)
                place = std::lower_bound(rows.begin(), rows.end(), Records_[next], isBefore);
            else if (Table_->Provider().PreviousNeighbour() == cxNoEditingRecord)
                place = std::lower_bound(rows.begin(), rows.end(), record, isBefore);
            rows.insert(place, record);
        }
        std::vector<int> ids;
        for (const TRecord& record : rows)
            ids.push_back(record[Id]);
        return ids;
    }

    // A focused record that has gone leaves the focus to the one that stood behind it.
    void FollowFocus(const std::vector<int>& rowsBefore) {
        const std::vector<int> rows = Rows();
        const auto isShown = [&rows](int id) {
            return std::find(rows.begin(), rows.end(), id) != rows.end();
        };
        if (IndexOf(Focused_) == -1) {
            auto heir = std::find(rowsBefore.begin(), rowsBefore.end(), Focused_);
            while (heir != rowsBefore.end() && IndexOf(*heir) == -1)
                ++heir;
            Focused_ = heir == rowsBefore.end() ? -1 : *heir;
        }
        if (!isShown(Focused_))
            Focused_ = -1;
    }

    void Compare() {
        std::vector<int> ids;
        for (int row = 0; row < Table_->RowTotal(); ++row)
            ids.push_back(Table_->ValueAt(Table_->FillRowInfo(row).RecordIndex, Id).ToInteger());
        ASSERT_EQ(ids, Rows());
        const int focused = Table_->CurrentRecordIndex();
        ASSERT_EQ(focused == -1 ? -1 : Table_->ValueAt(focused, Id).ToInteger(), Focused_);
        ASSERT_EQ(Table_->Provider().HasEditingRecord(), Editing_.has_value());
        int last = -1;
        for (int i = 0; i < Table_->Selection().SelectedRowCount(); ++i) {
            const TcxDataSelection::TEntry& entry = Table_->Info().Selection().EntryAt(i);
            ASSERT_GT(entry.RowIndex, last);
            ASSERT_EQ(Table_->FillRowInfo(entry.RowIndex).RecordIndex, entry.Index);
            last = entry.RowIndex;
        }
    }

    struct TEditing {
        int Id;
        bool Modified;
        TRecord Before;
    };

    std::mt19937 Random_;
    const Owned<TTableController> Table_ = NewOwned<TTableController>(nullptr);
    std::vector<TRecord> Records_;
    std::vector<std::pair<int, TcxDataSortOrder>> Sorting_;
    std::optional<TEditing> Editing_;
    bool Filtered_ = false;
    int Focused_ = -1;
    int LastId_ = 0;
};

TEST(RandomRows, AreThoseOfAPlainList) {
    for (unsigned seed = 0; seed < 300 && !testing::Test::HasFailure(); ++seed) {
        SCOPED_TRACE(seed);
        TRandomRows(seed).Run(300);
    }
}

} // namespace
