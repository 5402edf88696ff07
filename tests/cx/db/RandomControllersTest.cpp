#include "BoundTable.h"

#include <gtest/gtest.h>

#include <random>

// Two controllers share a dataset, each in its own mode. Whatever is done through either of them or with the
// dataset itself, all show what a plain map says, and the same record as the current one.

namespace {

class TRandomControllers {
public:
    explicit TRandomControllers(int seed) : Random_(seed) {
        for (int i = 0; i < 6; ++i)
            Rows_[i + 1] = QChar('a' + i);
        const bool smart = seed & 1, keys = smart || seed & 2;
        for (TBoundTable* each : {A_.get(), B_.get()}) {
            each->AddColumns({"id", "name"});
            each->Selection().SetMultiSelect(true);
        }
        A_->SetKeyFieldNames(keys ? "id" : "");
        A_->DataModeController()->SetSmartRefresh(smart);
        A_->Editing().EnableNewRow(seed & 16);
        B_->DataModeController()->SetGridMode(seed & 4);
        B_->DataModeController()->SetGridModeBufferCount(1 + Any(4));
        B_->SetKeyFieldNames(seed & 32 ? "id" : "");
        for (TBoundTable* each : {A_.get(), B_.get()})
            each->SetDataSource(Tables_.Source.get());
        Tables_.Table->SetActive(true);
        if (seed & 8)
            A_->ChangeSortOrder(1, soDescending);
    }

    void Step() {
        TBoundTable& any = Any(2) ? *A_ : *B_;
        const int what = Any(19);
        Trace_ << QString("%1%2").arg(&any == A_.get() ? "A" : "B").arg(what);
        switch (what) {
        case 0:
            return Any(2) ? Set().First() : Set().Last();
        case 1:
            return void(Set().MoveBy(Any(7) - 3));
        case 2:
            return void(Set().Locate("id", Any(8)));
        case 3:
        case 4:
            return void(any.RowTotal() > 0 && any.MoveToRow(Any(any.RowTotal())));
        case 5:
        case 6:
            return EditIn(any);
        case 7:
        case 8:
            return AddIn(any);
        case 9:
            Set().CheckBrowseMode();
            return DeleteIn(any);
        case 10:
            return EditSet();
        case 11:
            return AddToSet();
        case 12:
            return DeleteFromSet();
        case 13:
            return Set().Refresh();
        case 14:
            return MoveUnseen();
        case 15:
            return any.ChangeSortOrder(1, Any(2) ? soAscending : soNone);
        case 16:
            return ChangeByOthers();
        case 17:
            return ChangeId();
        case 18:
            return B_->DataModeController()->SetGridModeBufferCount(1 + Any(4));
        }
    }

    // What is still being edited is compared later.
    void Check() {
        if (Set().State() != dsBrowse)
            return;
        const QString current = Set().IsEmpty() ? "" : VarToStr(Tables_.Field("id").Value());
        for (const TBoundTable* each : {A_.get(), B_.get()}) {
            const bool gridMode = each->InGridMode();
            SCOPED_TRACE((QString(each == A_.get() ? "A: " : "B: ") + each->Shown() +
                          (gridMode ? " grid" : "") + " after " + Trace_.join(" "))
                             .toStdString());
            const int focused = each->CurrentRecordIndex();
            ASSERT_EQ(focused < 0 ? "" : VarToStr(each->ValueAt(focused, 0)), current);
            const int first = gridMode ? Set().RecNo() - 1 - focused : 0;
            const int count = gridMode ? each->Provider().DataLink().RecordCount() : int(Rows_.size());
            ASSERT_EQ(each->RowTotal(), count);
            ASSERT_LE(std::max(first, 0) + count, int(Rows_.size()));
            std::map<int, QString> shown;
            for (int record = 0; record < count; ++record)
                shown[each->ValueAt(record, 0).ToInteger()] = VarToStr(each->ValueAt(record, 1));
            const auto expected = std::next(Rows_.begin(), std::max(first, 0));
            ASSERT_EQ(shown, (std::map<int, QString>(expected, std::next(expected, count))));
            for (int record = 0; record < count; ++record)
                if (!each->DataModeController()->SmartRefresh()) { // they lie as in the dataset
                    ASSERT_EQ(each->ValueAt(record, 0).ToInteger(), std::next(expected, record)->first);
                }
        }
    }

private:
    int Any(int count) { return int(Random_() % uint(count)); }
    QString AnyLetter() { return QChar('a' + Any(26)); }
    TDataSet& Set() { return *Tables_.Table; }
    int NewId() const { return Rows_.empty() ? 1 : Rows_.rbegin()->first + 1; }
    int CurrentId() { return Tables_.Field("id").Value().ToInteger(); }

    void MayPost(TBoundTable& table) {
        if (Any(3))
            table.Editing().PostEditing();
    }
    void EditIn(TBoundTable& table) {
        Set().CheckBrowseMode();
        if (table.CurrentRowIndex() < 0)
            return;
        const int id = table.ValueAt(table.CurrentRecordIndex(), 0).ToInteger();
        table.Editing().PutEditValue(1, Rows_[id] = AnyLetter(), TcxEditedForm::Value);
        MayPost(table);
    }
    void AddIn(TBoundTable& table) {
        if (Any(2))
            Set().CheckBrowseMode();
        Any(2) ? table.Editing().AppendNew() : table.Editing().InsertNew();
        const QString name = AnyLetter();
        table.Editing().PutEditValue(1, name, TcxEditedForm::Value);
        Rows_[NewId()] = name;
        MayPost(table);
    }
    void DeleteIn(TBoundTable& table) {
        if (table.CurrentRowIndex() < 0)
            return;
        std::vector<int> ids;
        if (Any(2)) {
            ids.push_back(table.ValueAt(table.CurrentRecordIndex(), 0).ToInteger());
            table.Editing().DeleteFocusedRow();
        } else {
            table.Selection().ClearSelection();
            for (int row = 0; row < table.RowTotal(); ++row)
                if (Any(3) == 0) {
                    table.Selection().ChangeRowSelection(row, true);
                    ids.push_back(table.ValueAt(table.FillRowInfo(row).RecordIndex, 0).ToInteger());
                }
            table.Editing().DeleteSelectedRows();
        }
        for (const int id : ids)
            Rows_.erase(id);
    }

    void EditSet() {
        Set().CheckBrowseMode();
        if (Set().IsEmpty())
            return;
        Set().Edit();
        const QString name = AnyLetter();
        if (Any(4) == 0)
            return Set().Cancel();
        Tables_.Field("name").SetValue(name);
        if (Any(4) == 0)
            return Set().Cancel();
        Rows_[CurrentId()] = name;
        if (Any(2))
            Set().Post();
    }
    void AddToSet() {
        const bool unseen = Any(4) == 0;
        Set().CheckBrowseMode();
        if (unseen)
            Set().DisableControls();
        Any(2) ? Set().Insert() : Set().Append();
        const QString name = AnyLetter();
        Tables_.Field("name").SetValue(name);
        if (unseen)
            Set().EnableControls();
        if (Any(4) == 0)
            return Set().Cancel();
        Rows_[NewId()] = name;
        if (Any(2))
            Set().Post();
    }
    void DeleteFromSet() {
        Set().CheckBrowseMode();
        if (Set().IsEmpty())
            return;
        Rows_.erase(CurrentId());
        Set().Delete();
    }
    void MoveUnseen() {
        Set().DisableControls();
        Set().MoveBy(Any(7) - 3);
        if (Any(3) == 0)
            Set().Last();
        Set().EnableControls();
    }
    void ChangeByOthers() {
        Set().CheckBrowseMode();
        const int id = Any(8);
        Rows_.erase(id);
        Rows_[NewId()] = "z";
        Tables_.Base->Execute(
            QString("DELETE FROM t WHERE id = %1; INSERT INTO t (name) VALUES ('z')").arg(id));
        Set().Refresh();
    }
    void ChangeId() {
        Set().CheckBrowseMode();
        const int id = Any(20);
        if (Set().IsEmpty() || Rows_.contains(id))
            return;
        const int old = CurrentId();
        Set().Edit();
        Tables_.Field("id").SetValue(id);
        Set().Post();
        auto row = Rows_.extract(old);
        row.key() = id;
        Rows_.insert(std::move(row));
    }

    std::mt19937 Random_;
    TBoundTables Tables_{"CREATE TABLE t (id INTEGER PRIMARY KEY, name TEXT);"
                         "INSERT INTO t (name) VALUES ('a'), ('b'), ('c'), ('d'), ('e'), ('f')"};
    Owned<TBoundTable> A_ = NewOwned<TBoundTable>(nullptr), B_ = NewOwned<TBoundTable>(nullptr);
    std::map<int, QString> Rows_;
    QStringList Trace_;
};

TEST(RandomControllers, ShowTheSame) {
    constexpr int runs = 640, steps = 40;
    for (int seed = 0; seed < runs; ++seed) {
        SCOPED_TRACE(seed);
        TRandomControllers controllers(seed);
        for (int step = 0; step < steps; ++step) {
            controllers.Step();
            controllers.Check();
            if (HasFatalFailure())
                return;
        }
    }
}

} // namespace
