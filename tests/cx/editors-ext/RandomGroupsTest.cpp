#include "../core/ControlFixture.h"
#include "Buttons.h"
#include "Dice.h"
#include "Edits.h"
#include "WindowTree.h"
#include "cxRadioGroup.h"

namespace {

// A radio group that changes at random, by code and by its user, also while it tells of a change.
class TRandomGroup {
public:
    TRandomGroup(TForm& form, int seed) : Below(seed), Form_(form) {
        After_ = New<TEdit>(&Form_);
        After_->SetBounds(10, 250, 100, 20);
        After_->SetParent(&Form_);
        Group_ = New<TcxRadioGroup>(&Form_);
        Group_->SetBounds(10, 10, 300, 200);
        Group_->SetParent(&Form_);
        Properties().SetDefaultValue("b");
        const auto change = [this](QObject*) {
            if (ChangesLeft_ > 0 && Below(3) == 0) {
                --ChangesLeft_;
                Change();
            }
        };
        Group_->OnClick = Group_->OnEnter = Group_->OnExit = change;
        Properties().OnChange = Properties().OnEditValueChanged = change;
        Group_->OnEditing = [change](QObject* sender, bool&) { change(sender); };
        Group_->OnMouseDown = [change](QObject* sender, TMouseButton, TShiftState, int, int) {
            change(sender);
        };
    }
    ~TRandomGroup() {
        ChangesLeft_ = 0;
        Free(Group_);
        Free(After_);
    }

    void ChangeOne(int nested) {
        ChangesLeft_ = nested;
        Change();
        ChangesLeft_ = 0;
        desktop.Process();
    }

    // Everything follows from the items and the value. Only an item whose caption was the value stays chosen.
    void Check() const {
        const TcxRadioGroupItems& items = *Properties().Items();
        const int count = items.Count();
        int chosen = 0;
        while (chosen < count && items.ItemAt(chosen)->Caption() != VarToStr(Group_->EditValue()))
            ++chosen;
        if (chosen < count)
            ASSERT_EQ(Group_->ItemIndex(), chosen);
        else
            chosen = Group_->ItemIndex();
        ASSERT_EQ(Group_->ControlCount(), count);
        const int columns = std::min(Properties().Columns(), count);
        const int rows = count ? (count + columns - 1) / columns : 0;
        int stops = 0;
        bool canEnter = false;
        for (int i = 0; i < count; ++i) {
            const TRadioButton& button = Button(i);
            ASSERT_EQ(button.Caption(), items.ItemAt(i)->Caption());
            ASSERT_EQ(button.Enabled(), Group_->Enabled() && items.ItemAt(i)->Enabled());
            ASSERT_EQ(button.Checked(), i == chosen);
            stops += button.TabStop();
            canEnter |= button.Enabled();
            ASSERT_FALSE(button.Focused() && !button.CanFocus());
            ASSERT_EQ(button.Left(), Button(i % rows).Left() + i / rows * button.Width());
            ASSERT_EQ(button.Top(), Button(0).Top() + i % rows * button.Height());
        }
        ASSERT_EQ(stops, canEnter);
        ASSERT_EQ(GetCapture(), NoWindow);
    }

private:
    TcxRadioGroupProperties& Properties() const { return *Group_->Properties(); }
    const TRadioButton& Button(int index) const {
        return *qobject_cast<const TRadioButton*>(Group_->Controls(index));
    }
    QString AnyText() { return QStringLiteral("abcdefgh").mid(Below(8), 1); }

    void ChangeItems() {
        TcxRadioGroupItems& items = *Properties().Items();
        const int kind = items.Count() == 0 ? 0 : Below(7);
        if (kind < 2 && items.Count() < 9) {
            items.BeginUpdate();
            auto* item = static_cast<TcxRadioGroupItem*>(items.Add());
            item->SetCaption(AnyText());
            item->SetIndex(Below(items.Count()));
            items.EndUpdate();
            return;
        }
        const int index = Below(items.Count());
        switch (kind) {
        case 2:
        case 3:
            return items.Delete(index);
        case 4:
            return items.ItemAt(index)->SetCaption(AnyText());
        case 5:
            return items.ItemAt(index)->SetEnabled(Below(3) != 0);
        default:
            return items.ItemAt(index)->SetIndex(Below(items.Count()));
        }
    }

    void ChangeLook() {
        TcxEditStyle& style = *Group_->Style();
        switch (Below(10)) {
        case 0:
            return style.SetBorderStyle(TcxContainerBorderStyle(Below(6)));
        case 1:
            return style.LookAndFeel()->SetKind(TcxLookAndFeelKind(Below(3)));
        case 2:
            return style.SetShadow(Below(2));
        case 3:
            return style.SetEdges(TcxBorders(Below(16)));
        case 4:
            return style.SetColor(Below(2) ? clCream : clBtnFace);
        case 5:
            return Group_->SetAlignment(TcxCaptionAlignment(Below(13)));
        case 6:
            return Group_->SetText(Below(2) ? AnyText() : QString());
        case 7:
            return Group_->Font()->SetSize(8 + Below(3));
        case 8:
            return Group_->SetBounds(10 + Below(20), 10, 250 + Below(50), 150 + Below(50));
        default:
            return Properties().SetWordWrap(Below(2));
        }
    }

    void UseKeys() {
        static constexpr int keys[] = {VK_LEFT,  VK_RIGHT, VK_UP,     VK_DOWN,
                                       VK_SPACE, VK_TAB,   VK_ESCAPE, VK_RETURN};
        desktop.Key(keys[Below(int(std::size(keys)))]);
    }

    void Change() {
        switch (Below(14)) {
        case 0:
        case 1:
        case 2:
            return ChangeItems();
        case 3:
        case 4:
            return ChangeLook();
        case 5:
            return Properties().SetColumns(Below(6));
        case 6:
            return Group_->SetItemIndex(Below(12) - 2);
        case 7:
            return Group_->SetEditValue(AnyText());
        case 8:
            return Below(2) ? Group_->SetEnabled(Below(3) != 0) : Group_->SetVisible(Below(3) != 0);
        case 9:
        case 10:
            return UseKeys();
        case 11:
            if (After_->CanFocus())
                After_->SetFocus();
            return;
        default:
            return desktop.Click(Form_.Handle(), {10 + Below(300), 10 + Below(200)});
        }
    }

    TDice Below;
    TForm& Form_;
    TcxRadioGroup* Group_ = nullptr;
    TEdit* After_ = nullptr;
    int ChangesLeft_ = 0; // that handlers may make
};

void InvalidateWithChildren(HWND window) {
    Invalidate(window);
    for (const HWND child : ChildWindows(window))
        InvalidateWithChildren(child);
}

class RandomGroupsTest : public ControlTest {};

TEST_F(RandomGroupsTest, FollowTheirItemsAndValue) {
    Form->Show();
    for (int seed = 1; seed <= 30; ++seed) {
        TRandomGroup group(*Form, seed);
        for (int step = 0; step < 40; ++step) {
            SCOPED_TRACE(testing::Message() << "seed " << seed << ", step " << step);
            group.ChangeOne(seed % 2 ? 3 : 0);
            group.Check();
            if (HasFatalFailure())
                return;
            const QImage seen = desktop.Picture(Form->Handle());
            InvalidateWithChildren(Form->Handle());
            desktop.Process();
            ASSERT_EQ(seen, desktop.Picture(Form->Handle()));
        }
    }
}

} // namespace
