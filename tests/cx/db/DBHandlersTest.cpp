#include "Teams.h"

#include "Application.h"
#include "Guards.h"

#include <gtest/gtest.h>

// A handler may end whatever it runs in: the controllers, their datasets or the editing. Nothing is touched
// then that has gone.

namespace {

class TEndings {
public:
    TEndings(int event, int deed) : Deed_(deed), NoticesBefore_(event - FirstNotice) {
        Teams_->Master->Details().ExpandDetails(0, true);
        Teams_->Master->Details().ExpandDetails(1, true);
        TBoundTable& detail = *Teams_->Master->Detail(0);
        Other_->AddColumns({"name"});
        Other_->SetDataSource(Teams_->Source.get());
        for (TBoundTable* table : {Teams_->Master.get(), &detail, Other_.get()}) {
            const auto react = [this](QObject*) { React(); };
            if (event < 5)
                *std::array{&table->OnDataChanged, &table->OnBeforeInsert, &table->OnAfterInsert,
                            &table->OnSortingChanged, &table->OnGroupingChanged}[event] = react;
            else if (event == 5)
                table->OnNewRecord = [this](QObject*, int) { React(); };
            else if (event == 6)
                table->OnUpdateControl = [this](const TcxUpdateControlInfo&) { React(); };
        }
        for (TDataSet* dataSet :
             {static_cast<TDataSet*>(Teams_->Table.get()), static_cast<TDataSet*>(Teams_->Players.get())})
            for (TField* field : dataSet->Fields())
                if (event == 7)
                    field->OnGetText = [this](TField*, QString& text, bool) {
                        text = "x";
                        React();
                    };
        for (int i = 0; event >= FirstNotice && i < 2; ++i) {
            Ears_[i].Hear = [this] {
                if (Armed_ && NoticesBefore_-- == 0)
                    React();
            };
            Ears_[i].SetDataSource((i == 0 ? Teams_->Source : Teams_->PlayersSource).get());
        }
        Armed_ = true;
    }

    void Run(int step) {
        const auto master = [this] { return Teams_ ? Teams_->Master.get() : nullptr; };
        const auto detail = [&] {
            return master() && master()->StoredRecordCount() > 0 && master()->Details().IsDetailExpanded(0)
                       ? master()->Detail(0)
                       : nullptr;
        };
        const std::function<void()> steps[] = {
            [&] { Teams_->Table->Delete(); }, // which saves what the last step has typed below it
            [&] { Teams_->Table->SetActive(false); },
            [&] { Teams_->Table->SetActive(true); },
            [&] { master()->MoveToRow(2); },
            [&] { master()->Editing().AppendNew(); },
            [&] { master()->Editing().PutEditValue(1, "new", TcxEditedForm::Value); },
            [&] { master()->Editing().PostEditing(); },
            [&] { Teams_->Table->Refresh(); },
            [&] { master()->Editing().DeleteFocusedRow(); },
            [&] { master()->DataModeController()->SetGridMode(true); },
            [&] { Teams_->Table->Last(); },
            [&] { master()->Details().CollapseEveryDetail(); },
        };
        const std::function<void()> detailSteps[] = {
            [&] { detail()->MoveToRow(1); },
            [&] { detail()->Editing().InsertNew(); },
            [&] { detail()->Editing().PostEditing(); },
            [&] { Teams_->Players->Refresh(); },
            [&] { Teams_->Players->Last(); },
            [&] { detail()->Editing().PutEditValue(1, "new", TcxEditedForm::Value); },
        };
        const int count = int(std::size(steps));
        try {
            if (step < count ? master() && Teams_->Table : detail() && Teams_->Players)
                (step < count ? steps[step] : detailSteps[step - count])();
        } catch (const Exception&) { // the handler's own, or what a closed dataset says
        }
    }
    bool IsAnyHeld() const { // for good: nothing would show what happens from now on
        const auto isHeld = [](const TBoundTable* table) {
            return table && (table->Info().IsLocked() || table->Provider().IsLocating());
        };
        return (Teams_->Table && Teams_->Table->ControlsDisabled()) || Teams_->Players->ControlsDisabled() ||
               isHeld(Teams_->Master.get()) || isHeld(Other_.get());
    }
    static constexpr int StepCount = 18, EventCount = 18, DeedCount = 7, Raise = 6,
                         AskedForText = 7, // a getter, which may raise, but frees nobody who asks
        FirstNotice = 8;                   // of a dataset to others that show it

private:
    struct TEar : TDataLink {
        std::function<void()> Hear;
        void ActiveChanged() override { Hear(); }
        void DataSetChanged() override { Hear(); }
        void DataSetScrolled(int) override { Hear(); }
        void EditingChanged() override { Hear(); }
        void UpdateData() override { Hear(); }
    };

    void React() {
        if (!std::exchange(Armed_, false))
            return;
        switch (Deed_) {
        case 0:
            Teams_->Master.reset();
            return;
        case 1:
            Other_.reset();
            return;
        case 2:
            Teams_->Table.reset();
            return;
        case 3:
            Teams_->Players->SetActive(false);
            return;
        case 4:
            Teams_->Source.reset();
            return;
        case 5:
            Teams_->Table->Cancel();
            return;
        case 6:
            throw Exception("handled badly");
        }
    }

    const int Deed_;
    int NoticesBefore_;
    bool Armed_ = false;
    std::unique_ptr<TTeams> Teams_ = std::make_unique<TTeams>(false);
    Owned<TBoundTable> Other_ = NewOwned<TBoundTable>(nullptr);
    TEar Ears_[2];
};

TEST(DBHandlers, MayEndWhatTheyRunIn) {
    const TcxHeldValue<TExceptionEvent> told(&Application(), Application().OnException,
                                             [](QObject*, const Exception&) {});
    for (int event = 0; event < TEndings::EventCount; ++event)
        for (int deed = event == TEndings::AskedForText ? TEndings::Raise : 0; deed < TEndings::DeedCount;
             ++deed)
            for (int first = 0; first < TEndings::StepCount; ++first) {
                SCOPED_TRACE(
                    QString("event %1, deed %2, step %3").arg(event).arg(deed).arg(first).toStdString());
                TEndings endings(event, deed);
                for (int i = 0; i < TEndings::StepCount; ++i)
                    endings.Run((first + i) % TEndings::StepCount);
                EXPECT_FALSE(endings.IsAnyHeld());
            }
}

} // namespace
