#include "Teams.h"

#include <gtest/gtest.h>

#include <random>

// Teams with their players open beneath them, who come from one dataset. Whatever happens to either, each
// team shows its own, and the focus stands on what the datasets have at their cursors.

namespace {

class TRandomTeams {
public:
    TRandomTeams(int seed, bool byQuery) : Random_(seed), ByQuery_(byQuery), Teams_(byQuery) {
        Teams_.Master->DataModeController()->SetSmartRefresh(seed & 1);
        Teams_.Pattern->DataModeController()->SetSmartRefresh(seed & 2);
    }

    void Step() {
        const int what = Any(ByQuery_ ? 6 : 13);
        Trace_ << QString::number(what);
        TBoundTable* detail = AnyDetail();
        switch (what) {
        case 0:
        case 1:
            return void(Master().Details().ExpandDetails(Any(Master().StoredRecordCount()), Any(4) > 0));
        case 2:
            return void(Master().MoveToRow(Any(Master().RowTotal())));
        case 3:
            return void(detail && detail->RowTotal() > 0 && detail->MoveToRow(Any(detail->RowTotal())));
        case 4:
            return Rename();
        case 5:
            Set().CheckBrowseMode();
            return Teams_.Table->Refresh();
        case 6:
        case 7:
            return EditIn(detail);
        case 8:
            return AddTo(detail);
        case 9:
            return DeleteFrom(detail);
        case 10:
            return void(Set().MoveBy(Any(5) - 2));
        case 11:
            return ChangeTeam();
        case 12:
            return Set().Refresh();
        }
    }

    void Check() {
        if (Set().State() != dsBrowse || Teams_.Table->State() != dsBrowse)
            return;
        QStringList details; // made before any of them is compared: reading one takes the focus from others
        for (int record = 0; record < Master().StoredRecordCount(); ++record)
            if (Master().Details().IsDetailExpanded(record))
                details += "[" + Master().Detail(record)->Shown() + "]";
        SCOPED_TRACE(
            (Master().Shown() + " " + details.join(' ') + " after " + Trace_.join(' ')).toStdString());
        ASSERT_EQ(Master().StoredRecordCount(), 3);
        int focused = 0;
        for (int record = 0; record < 3; ++record) {
            if (!Master().Details().IsDetailExpanded(record))
                continue;
            const TBoundTable& detail = *Master().Detail(record);
            const int team = Master().ValueAt(record, 0).ToInteger();
            std::map<int, QString> shown, expected;
            for (int i = 0; i < detail.StoredRecordCount(); ++i)
                shown[detail.ValueAt(i, 0).ToInteger()] = VarToStr(detail.ValueAt(i, 1));
            for (const auto& [id, player] : Players_)
                if (player.Team == team)
                    expected[id] = player.Name;
            ASSERT_EQ(shown, expected) << "team " << team;
            ASSERT_EQ(detail.StoredRecordCount(), int(expected.size()));
            if (detail.CurrentRecordIndex() == -1)
                continue;
            ++focused;
            ASSERT_EQ(detail.ValueAt(detail.CurrentRecordIndex(), 0), Set().FieldByName("id")->Value());
        }
        ASSERT_LE(focused, 1);
        const TVariant current = Teams_.Table->FieldByName("id")->Value();
        ASSERT_EQ(Master().ValueAt(Master().CurrentRecordIndex(), 0), current);
    }

private:
    struct TPlayer {
        int Team;
        QString Name;
    };

    int Any(int count) { return int(Random_() % uint(count)); }
    QString AnyName() { return QChar('A' + Any(26)); }
    TBoundTable& Master() { return *Teams_.Master; }
    TDataSet& Set() { return *Teams_.PlayersSource->DataSet(); }
    TBoundTable* AnyDetail() {
        const int record = Any(Master().StoredRecordCount());
        return Master().Details().IsDetailExpanded(record) ? Master().Detail(record) : nullptr;
    }

    void Rename() {
        Set().CheckBrowseMode();
        Teams_.Table->Edit();
        Teams_.Field("name").SetValue(AnyName());
        Teams_.Table->Post();
    }
    void EditIn(TBoundTable* detail) {
        Set().CheckBrowseMode();
        if (!detail || detail->CurrentRowIndex() < 0)
            return;
        const int id = detail->ValueAt(detail->CurrentRecordIndex(), 0).ToInteger();
        detail->Editing().PutEditValue(1, Players_[id].Name = AnyName(), TcxEditedForm::Value);
        if (Any(2))
            detail->Editing().PostEditing();
    }
    void AddTo(TBoundTable* detail) {
        if (!detail)
            return;
        Set().CheckBrowseMode();
        const QString name = AnyName();
        const int team = Master().ValueAt(detail->OwningMasterRecord(), 0).ToInteger();
        detail->Editing().AppendNew();
        detail->Editing().PutEditValue(1, name, TcxEditedForm::Value);
        detail->Editing().PostEditing();
        Players_[Players_.empty() ? 1 : Players_.rbegin()->first + 1] = {team, name};
    }
    void DeleteFrom(TBoundTable* detail) {
        Set().CheckBrowseMode();
        if (!detail || detail->CurrentRowIndex() < 0)
            return;
        detail->Selection().SetMultiSelect(Any(2));
        if (!detail->Selection().MultiSelect())
            detail->Selection().ChangeFocusedRowSelected(true);
        for (int row = 0; row < detail->RowTotal(); ++row) {
            detail->Selection().ChangeRowSelection(row, Any(2));
            if (detail->Selection().IsRowSelected(row))
                Players_.erase(detail->ValueAt(detail->FillRowInfo(row).RecordIndex, 0).ToInteger());
        }
        detail->Editing().DeleteSelectedRows();
    }
    void ChangeTeam() {
        Set().CheckBrowseMode();
        if (Set().IsEmpty())
            return;
        const int team = 7 + Any(3);
        Players_[Set().FieldByName("id")->Value().ToInteger()].Team = team;
        Set().Edit();
        Set().FieldByName("team")->SetValue(team);
        Set().Post();
    }

    std::mt19937 Random_;
    const bool ByQuery_;
    TTeams Teams_;
    std::map<int, TPlayer> Players_ = {{1, {7, "Ann"}}, {2, {8, "Bob"}}, {3, {7, "Cid"}}, {4, {8, "Dot"}}};
    QStringList Trace_;
};

TEST(RandomTeams, ShowTheirOwnPlayers) {
    constexpr int runs = 300, steps = 40;
    for (int seed = 0; seed < runs; ++seed)
        for (const bool byQuery : {false, true}) {
            SCOPED_TRACE(QString("%1 %2").arg(seed).arg(byQuery).toStdString());
            TRandomTeams teams(seed, byQuery);
            for (int step = 0; step < steps; ++step) {
                teams.Step();
                teams.Check();
                if (HasFatalFailure())
                    return;
            }
        }
}

} // namespace
