#include "Application.h"
#include "Buttons.h"
#include "Dice.h"
#include "EditorKinds.h"
#include "Handlers.h"
#include "cxInplaceEdits.h"
#include "cxTextEdit.h"
#include "cxVariants.h"

// A small host with cells in columns, that edits them in place, and beside it what its cells should hold.

namespace {

class TCells : public TCustomControl {
public:
    static constexpr int Columns = 3;
    static constexpr int Rows = 4;

    void Create(TComponent* owner) override {
        TCustomControl::Create(owner);
        for (int column = 0; column < Columns; ++column)
            MakeColumn(column);
    }
    void Destroy() override {
        Edits.reset();
        TCustomControl::Destroy();
    }

    void MakeColumn(int column) {
        auto& properties = Properties[column];
        if (properties)
            Edits->DiscardEdit(properties.get());
        properties.reset(Kind().New(nullptr));
        if (auto* text = qobject_cast<TcxTextEditProperties*>(properties.get())) {
            text->SetCharCase(column == 1 ? ecUpperCase : ecNormal);
            text->SetMaxLength(column == 2 ? 4 : 0);
        }
        properties->Buttons()->Add();
        properties->OnChange = [this](QObject*) { Event(); };
        properties->OnEditValueChanged = [this](QObject*) { Event(); };
        properties->OnValidate = [this](QObject*, TVariant& value, QString&, bool& error) {
            error = VarToStr(value).contains('!');
            Event();
        };
    }

    bool Open(int column, int row, const std::function<void(TcxCustomEdit&)>& activate) {
        const DestroyGuard guard(this);
        if (!Close() || guard.Fired())
            return false;
        const QPointer<TcxCustomEdit> edit = Edits->EditForProperties(Properties[column].get());
        edit->SetParent(this);
        edit->SetBounds(column * 80, row * 20, 80, 20);
        edit->SetEditValue(Values[column][row]);
        if (guard.Fired() || !edit)
            return false;
        edit->OnPostEditValue = [this, column, row](QObject* sender) {
            Values[column][row] = static_cast<TcxCustomEdit*>(sender)->EditValue();
            Event();
        };
        edit->OnEditing = [this](QObject*, bool&) { Event(); };
        Column = column;
        Row = row;
        Editor = edit;
        activate(*edit);
        return !guard.Fired() && Editor == edit && edit;
    }

    // False when the text isn't valid, and then the editing goes on.
    bool Close() {
        if (!Editor)
            return true;
        const DestroyGuard guard(this);
        if (!Editor->DeactivateInplace() || guard.Fired())
            return false;
        if (Editor && Editor->Edited())
            Editor->PostEditValue();
        if (!guard.Fired() && Editor)
            std::exchange(Editor, nullptr)->SetVisible(false);
        return true;
    }

    void Event() {
        if (const std::function<void()> act = std::exchange(InEvent, nullptr))
            act();
    }

    std::unique_ptr<TcxInplaceEditList> Edits = std::make_unique<TcxInplaceEditList>();
    std::function<ClassOf<TcxCustomEditProperties>()> Kind = [] {
        return ClassOf<TcxCustomEditProperties>::Of<TcxTextEditProperties>();
    };
    Owned<TcxCustomEditProperties> Properties[Columns];
    TVariant Values[Columns][Rows] = {};
    QPointer<TcxCustomEdit> Editor;
    int Column = 0;
    int Row = 0;
    std::function<void()> InEvent; // once
};

// What a cell holds after typing, by the plainest of rules.
struct TPlainCell {
    QString Text;
    QString Typed;
    bool Selected = true;

    void Type(QChar character, int column) {
        if (std::exchange(Selected, false))
            Typed.clear();
        if (column != 2 || Typed.size() < 4)
            Typed += column == 1 ? character.toUpper() : character;
    }
    void Erase() {
        if (std::exchange(Selected, false))
            Typed.clear();
        else
            Typed.chop(1);
    }
};

class InplaceEditsTest : public EditorKindsTest {
protected:
    InplaceEditsTest() {
        Other = Add<TcxTextEdit>({250, 10, 371, 40});
        Form->Show();
    }
    TDice Any{7};
    QChar AnyCharacter() { return QChar("abcXY1! "[Any(8)]); }

    TcxTextEdit* Other = nullptr;
};

TEST_F(InplaceEditsTest, HoldWhatWasTypedInThem) {
    TCells& cells = *Add<TCells>({0, 0, 240, 80});
    TPlainCell model[TCells::Columns][TCells::Rows];
    TPlainCell* open = nullptr;
    int column = 0;
    const auto close = [&] { // as a host does
        bool closed = false;
        try {
            closed = cells.Close();
        } catch (const EcxEditError&) {
        }
        EXPECT_EQ(closed, !open || !open->Typed.contains('!'));
        if (closed && open)
            open->Text = open->Typed;
        if (closed)
            open = nullptr;
        else
            open->Selected = true; // what is refused
        return closed;
    };
    for (int step = 0; step < 4000 && !HasFailure(); ++step) {
        SCOPED_TRACE(step);
        switch (Any(8)) {
        case 0:
        case 1: {
            if (!close())
                break;
            column = Any(TCells::Columns);
            const int row = Any(TCells::Rows);
            open = &model[column][row];
            open->Typed = open->Text;
            open->Selected = true;
            std::shared_ptr<TcxCustomEditData> data;
            if (Any(2)) {
                cells.Open(column, row, [&](TcxCustomEdit& edit) { edit.ActivateInplace(data); });
                break;
            }
            const QChar key = AnyCharacter();
            cells.Open(column, row, [&](TcxCustomEdit& edit) { edit.ActivateInplaceByKey(key, data); });
            open->Type(key, column);
            break;
        }
        case 2:
            close();
            break;
        case 3:
            if (!open)
                break;
            desktop.Key(VK_BACK);
            open->Erase();
            break;
        case 4:
            if (!open || open->Typed == open->Text)
                break;
            desktop.Key(VK_ESCAPE);
            open->Typed = open->Text;
            open->Selected = true;
            break;
        default:
            if (!open)
                break;
            const QChar character = AnyCharacter();
            desktop.Type(character);
            open->Type(character, column);
        }
        if (open) {
            ASSERT_TRUE(cells.Editor);
            EXPECT_TRUE(cells.Editor->Focused());
            EXPECT_EQ(cells.Editor->DisplayText(), open->Typed);
        }
        for (int i = 0; i < TCells::Columns; ++i)
            for (int j = 0; j < TCells::Rows; ++j)
                EXPECT_EQ(VarToStr(cells.Values[i][j]), model[i][j].Text) << i << ' ' << j;
    }
}

// Handlers do anything; the host can always go on.
TEST_F(InplaceEditsTest, OutliveWhatHandlersDo) {
    const TSilentErrors silent;
    QPointer<TCells> cells;
    for (int step = 0; step < 6000; ++step) {
        SCOPED_TRACE(step);
        if (!cells) {
            cells = Add<TCells>({0, 0, 240, 80});
            cells->Kind = [this, kinds = Kinds()] { return kinds[Any(int(kinds.size()))]; };
            for (int i = 0; i < TCells::Columns; ++i)
                cells->MakeColumn(i);
        }
        const int column = Any(TCells::Columns);
        const int row = Any(TCells::Rows);
        const auto open = [&cells, column, row, way = Any(3)] {
            std::shared_ptr<TcxCustomEditData> data;
            cells->Open(column, row, [&](TcxCustomEdit& edit) {
                if (way == 0)
                    edit.ActivateInplace(data);
                else if (way == 1)
                    edit.ActivateInplaceByKey('k', data);
                else
                    edit.ActivateInplaceByMouse(ssLeft, {column * 80 + (row % 2 ? 70 : 10), row * 20 + 5},
                                                data);
            });
        };
        const std::function<void()> deeds[] = {
            [&] { Free(cells); },
            [&] { cells->SetVisible(false); },
            [&] { cells->SetEnabled(false); },
            [&] { Other->SetFocus(); },
            [&] { cells->Close(); },
            open,
            [&] { cells->MakeColumn(column); },
            [&] { cells->MakeColumn(cells->Column); },
            [&] { cells->Properties[column]->Buttons()->Clear(); },
            [] { throw EAbort(); },
            [] {
                desktop.Answer(IDOK);
                Application().MessageBox("", "");
            },
            [&] {
                if (cells->Editor)
                    cells->Editor->SetEditValue("set");
            },
        };
        if (Any(3) == 0)
            cells->InEvent = deeds[Any(std::size(deeds))];
        try {
            switch (Any(7)) {
            case 0:
                open();
                break;
            case 1:
                cells->Close();
                break;
            case 2:
                desktop.Click(Form->Handle(), {Any(240), Any(80)});
                break;
            case 3:
                desktop.Key(std::array{VK_BACK, VK_RETURN, VK_ESCAPE, VK_TAB, VK_DOWN}[Any(5)]);
                break;
            case 4:
                Other->SetFocus();
                break;
            default:
                desktop.Type(AnyCharacter());
            }
        } catch (const std::exception&) {
        }
        if (cells) {
            cells->InEvent = nullptr;
            cells->SetEnabled(true);
            cells->SetVisible(true);
        }
        desktop.MessageBoxes.clear();
    }
    Free(cells);
    Other->SetFocus();
    Other->SetEditValue("");
    desktop.Type("x");
    EXPECT_EQ(Other->Text(), "x");
}

// What is pressed stays under the mouse, though the editor has only just come.
TEST_F(InplaceEditsTest, TakeClicksWhereTheTextIsPainted) {
    TCells& cells = *Add<TCells>({0, 0, 240, 80});
    cells.Values[0][0] = "one two three four";
    cells.Values[0][1] = "";
    cells.OnMouseDown = [&](QObject*, TMouseButton, TShiftState shift, int x, int y) {
        std::shared_ptr<TcxCustomEditData> data;
        cells.Open(x / 80, y / 20, [&](TcxCustomEdit& edit) {
            edit.ActivateInplaceByMouse(shift | ssLeft, {x, y}, data);
        });
    };
    const auto edit = [&] { return static_cast<TcxTextEdit*>(cells.Editor.data()); };
    desktop.Click(cells.Handle(), {33, 10});
    EXPECT_EQ(edit()->SelStart(), 3);
    EXPECT_EQ(edit()->SelLength(), 0);
    desktop.Click(Form->Handle(), {53, 10}); // at once, but elsewhere
    EXPECT_EQ(edit()->SelStart(), 5);
    EXPECT_EQ(edit()->SelLength(), 0);
    cells.Close();
    desktop.Wait(1000);
    desktop.DoubleClick(Form->Handle(), {53, 10});
    EXPECT_EQ(edit()->SelText().trimmed(), "two");
    desktop.Type("X");

    // Nothing of it can be undone in another cell, and no cell is fitted to its editor.
    desktop.Wait(1000);
    desktop.Click(cells.Handle(), {33, 30});
    EXPECT_EQ(edit()->Text(), "");
    desktop.Key('Z', ssCtrl);
    EXPECT_EQ(edit()->Text(), "");
    desktop.Type("Y");
    desktop.Key(VK_BACK);
    desktop.Wait(1000);
    desktop.Click(cells.Handle(), {33, 50}); // empty as well
    desktop.Key('Z', ssCtrl);
    EXPECT_EQ(edit()->Text(), "");
    edit()->SetAutoSize(true);
    edit()->Style()->Font()->SetSize(5);
    EXPECT_EQ(edit()->Height(), 20);
}

// Also where the edit has no use for it.
TEST_F(InplaceEditsTest, KeepLettersFromTheButtonsOfTheForm) {
    auto* button = Add<TButton>({250, 50, 371, 80});
    button->SetCaption("&Delete");
    int deleted = 0;
    button->OnClick = [&](QObject*) { ++deleted; };
    for (const auto kind : Kinds()) {
        TCells* cells = Add<TCells>({0, 0, 240, 80});
        cells->Kind = [&] { return kind; };
        cells->MakeColumn(0);
        std::shared_ptr<TcxCustomEditData> data;
        cells->Open(0, 0, [&](TcxCustomEdit& edit) { edit.ActivateInplace(data); });
        desktop.Type("d");
        EXPECT_EQ(std::exchange(deleted, 0), 0) << kind.Name().toStdString();
        Free(cells);
    }
}

} // namespace
