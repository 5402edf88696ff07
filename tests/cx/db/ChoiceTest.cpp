#include "GridDBFixture.h"
#include "cxComboBox.h"
#include "cxDBLookupComboBox.h"
#include "cxGridLeaving.h"

// Who was seen chosen is whom the value names: in lookups and plain lists, in a control and in a cell.

namespace {

constexpr const char* OwnerNames[] = {"Smithson", "Smith",  "Jones", "Smithers",
                                      "",         "Carter", "CARTER"}; // by their ids

class ChoiceTest : public GridDBTableTest {
protected:
    ChoiceTest() {
        Base->Execute("CREATE TABLE owners (id INTEGER PRIMARY KEY, name VARCHAR(10));"
                      "CREATE TABLE dogs (id INTEGER PRIMARY KEY, owner INTEGER, name VARCHAR(10));"
                      "INSERT INTO dogs VALUES (1, 6, 'Carter')");
        Owners->SetDatabase(Base.get());
        Owners->TableName = "owners";
        OwnersSource->SetDataSet(Owners.get());
        Table->TableName = "dogs";
        while (!View->Items().empty())
            Free(View->Items().back());
        for (const char* field : {"owner", "name"}) {
            TcxGridDBColumn* column = View->CreateColumn();
            column->DataBinding()->SetFieldName(field);
            column->SetWidth(120);
        }
        Form->SetHeight(400);
        Lookup = Add<TcxLookupComboBox>({10, 310, 130, 335});
        Plain = Add<TcxComboBox>({150, 310, 270, 335});
        Column(0)->SetPropertiesClassName("TcxLookupComboBoxProperties");
        Column(1)->SetPropertiesClassName("TcxComboBoxProperties");
        Open();
    }

    void FillOwners() {
        Owners->SetActive(false);
        Base->Execute("DELETE FROM owners");
        for (const char* name : OwnerNames)
            Base->Execute(QString("INSERT INTO owners (name) VALUES (nullif('%1', ''))").arg(name));
        Owners->SetActive(true);
    }
    void SetUpList(TcxCustomComboBoxProperties& properties, TcxEditDropDownListStyle style, bool gridMode) {
        properties.SetDropDownListStyle(style);
        if (auto* lookup = qobject_cast<TcxLookupComboBoxProperties*>(&properties)) {
            lookup->SetListSource(OwnersSource.get());
            lookup->SetKeyFieldNames("id");
            lookup->SetListFieldNames("name");
            lookup->SetGridMode(gridMode);
        } else {
            properties.LookupItems()->Clear();
            for (const char* name : OwnerNames)
                properties.LookupItems()->Add(name);
        }
    }
    void AddOwner() { // before all others
        Owners->Append();
        Owners->FieldByName("id")->SetValue(0);
        Owners->FieldByName("name")->SetValue("Abel");
        Owners->Post();
    }

    // What is chosen when Carter was, and the focus has left. A cell is a column.
    template <class T>
    QString Choose(T* place, TcxEditDropDownListStyle style, bool gridMode,
                   const std::function<void()>& choose) {
        FillOwners();
        View->Site()->SetFocus();
        constexpr bool isCell = std::is_same_v<T, TcxGridDBColumn>;
        const bool isLookup = place == static_cast<void*>(Lookup) || place == static_cast<void*>(Column(0));
        TVariant value;
        if constexpr (isCell) {
            SetUpList(static_cast<TcxCustomComboBoxProperties&>(*place->Properties()), style, gridMode);
            Table->Edit();
            Table->FieldByName("owner")->SetValue(6);
            Table->FieldByName("name")->SetValue("Carter");
            Table->Post();
            View->Controller().PutFocusedItem(place);
            desktop.Key(VK_F2);
            Edit = qobject_cast<TcxCustomComboBox*>(View->Controller().Editing().Edit());
        } else {
            SetUpList(*place->Properties(), style, gridMode);
            place->SetEditValue(isLookup ? TVariant(6) : TVariant("Carter"));
            place->SetFocus();
            Edit = place;
        }
        EXPECT_EQ(Edit->Text(), "Carter");
        choose();
        desktop.Key(VK_TAB);
        if constexpr (isCell) {
            View->Controller().Leave(TcxGridLeave::Record);
            value = Table->FieldByName(isLookup ? "owner" : "name")->Value();
        } else {
            value = place->EditValue();
        }
        if (!isLookup)
            return VarToStr(value);
        if (VarIsNull(value))
            return "nobody";
        return value.ToInteger() == 5 ? "nameless" : VarToStr(Owners->Lookup("id", value, "name"));
    }

    Owned<TDbTable> Owners = NewOwned<TDbTable>(nullptr);
    Owned<TDataSource> OwnersSource = NewOwned<TDataSource>(nullptr);
    TcxLookupComboBox* Lookup;
    TcxComboBox* Plain;
    QPointer<TcxCustomComboBox> Edit;
};

TEST_F(ChoiceTest, TheOneThatWasSeenIsTaken) {
    const struct {
        const char* Way;
        TcxEditDropDownListStyle Style;
        std::function<void()> Choose;
        const char* Chosen;
        const char* PlainText = nullptr; // where a plain list differs
        bool InAllModes = true;          // else only where all records are loaded
    } ways[] = {
        {"typed in part", lsEditFixedList, [] { desktop.Type("jo"); }, "Jones"},
        {"typed whole", lsEditFixedList, [] { desktop.Type("smith"); }, "Smith"},
        {"typed on after a slip was taken back", lsEditFixedList,
         [] {
             desktop.Type("smithx");
             desktop.Key(VK_BACK);
             desktop.Type("e");
         },
         "Smithers"},
        {"typed whole, Enter", lsEditList,
         [] {
             desktop.Type("smith");
             desktop.Key(VK_RETURN);
         },
         "Smith"},
        {"the next one of those that are left", lsEditFixedList,
         [] {
             desktop.Type("smith");
             desktop.Key(VK_DOWN);
             desktop.Key(VK_RETURN);
         },
         "Smithers", "Jones", false},
        {"pasted in his own letters", lsEditList,
         [] {
             desktop.ClipboardContent.Text = "CARTER";
             desktop.Key('V', ssCtrl);
         },
         "CARTER"},
        {"typed into the text before", lsEditFixedList,
         [this] {
             desktop.Click(Edit->Handle(), {20, 10});
             desktop.Type("Jones");
         },
         "Jones"},
        {"nobody typed", lsEditList, [] { desktop.Type("Nobody"); }, "Carter", "Nobody"},
        {"emptied", lsEditFixedList,
         [] {
             desktop.Key('A', ssCtrl);
             desktop.Key(VK_BACK);
         },
         "nobody", ""},
        {"cut while the list is open", lsEditList,
         [] {
             desktop.Key(VK_F4);
             desktop.Key('A', ssCtrl);
             desktop.Key('X', ssCtrl);
         },
         "nobody", ""},
        {"nameless one", lsEditFixedList,
         [] {
             desktop.Key(VK_F4);
             desktop.Key(VK_UP);
             desktop.Key(VK_RETURN);
         },
         "nameless", ""},
        {"Esc after a step", lsEditFixedList,
         [] {
             desktop.Key(VK_F4);
             desktop.Key(VK_UP);
             desktop.Key(VK_UP);
             desktop.Key(VK_ESCAPE);
         },
         "Carter"},
        {"Esc after typing", lsEditList,
         [] {
             desktop.Type("jo");
             desktop.Key(VK_ESCAPE);
         },
         "Carter"},
        {"the list grows", lsEditFixedList,
         [this] {
             desktop.Key(VK_F4);
             desktop.Key(VK_HOME, ssCtrl);
             desktop.Key(VK_DOWN);
             AddOwner();
         },
         "Smith", "CARTER"},
    };
    for (const auto& way : ways) {
        SCOPED_TRACE(way.Way);
        const QString plain = way.PlainText ? way.PlainText : way.Chosen;
        for (const bool gridMode : {false, true}) {
            if (gridMode && !way.InAllModes)
                continue;
            SCOPED_TRACE(gridMode);
            EXPECT_EQ(Choose(Lookup, way.Style, gridMode, way.Choose), way.Chosen) << "in a control";
            EXPECT_EQ(Choose(Column(0), way.Style, gridMode, way.Choose), way.Chosen) << "in a cell";
        }
        EXPECT_EQ(Choose(Plain, way.Style, false, way.Choose), plain) << "in a plain control";
        EXPECT_EQ(Choose(Column(1), way.Style, false, way.Choose), plain) << "in a plain cell";
    }
}

// A timer changes the list while the user types, and he saves with a button of another window.
TEST_F(ChoiceTest, WhatIsTypedOutlivesChangesOfTheList) {
    const auto tools = NewOwned<TForm>(nullptr);
    const std::pair<const char*, std::function<void()>> changes[] = {
        {"refreshed", [this] { Owners->Refresh(); }},
        {"opened anew",
         [this] {
             Owners->SetActive(false);
             Owners->SetActive(true);
         }},
        {"the one who was found first has another name",
         [this] {
             Owners->First();
             Owners->Edit();
             Owners->FieldByName("name")->SetValue("Smithsen");
             Owners->Post();
         }},
    };
    for (const auto& [name, change] : changes)
        for (const bool dropsDown : {false, true}) {
            SCOPED_TRACE(testing::Message() << name << ' ' << dropsDown);
            const auto type = [&] {
                static_cast<TcxLookupComboBoxProperties*>(Edit->CurrentProperties())->ImmediateDropDown =
                    dropsDown;
                desktop.Type("smit");
                change();
                desktop.Process();
                desktop.Type("hers");
                tools->Show();
                desktop.Activate(tools->Handle());
                change();
                if (Edit->IsInplace()) {
                    Table->CheckBrowseMode();
                    EXPECT_EQ(VarToStr(Table->FieldByName("owner")->Value()), "4");
                }
                desktop.Activate(Form->Handle());
                tools->Hide();
            };
            for (const bool gridMode : {false, true}) {
                EXPECT_EQ(Choose(Lookup, lsEditFixedList, gridMode, type), "Smithers") << "in a control";
                EXPECT_EQ(Choose(Column(0), lsEditFixedList, gridMode, type), "Smithers") << "in a cell";
            }
        }
}

} // namespace
