#include "FilterBuilderFixture.h"

#include "Application.h"
#include "Edits.h"
#include "FileNames.h"
#include "Streams.h"
#include "cxComboBox.h"
#include "cxCurrencyEdit.h"
#include "cxLabelProperties.h"

#include <QTemporaryDir>

namespace {

TcxFilterItemLink Item(int id) {
    return TcxFilterItemLink::ByNumber(id);
}
constexpr int NameId = 7, ChipsId = 3, PlaysId = 5; // as the fixture has them

} // namespace

// Looks and places

TEST_F(FilterBuilderTest, PlacesRowsByTheirLevel) {
    Link->Filter->Root().AddSubList(fjkOr)->AddCriterion(Item(NameId), focEqual, "Al", "Al");
    Builder->SetLinkComponent(Link);
    Show();
    const struct {
        TcxLookAndFeelKind Kind;
        int Frame;
    } looks[] = {{lfUltraFlat, 1}, {lfStandard, 2}};
    for (const auto& [kind, frame] : looks) {
        Builder->LookAndFeel()->SetKind(kind);
        const TcxFilterControlViewInfo& info = Builder->ViewInfo();
        const int height = info.RowHeight();
        EXPECT_EQ(height, 33); // 1.5 times that of an editor
        for (int level = 0; level < 3; ++level) {
            const TRect button = info.PartRect({fhpRowButton, Row(level)});
            EXPECT_EQ(button.Left, frame + 4 + height * level);
            EXPECT_EQ(button.Top, frame + height * level + 2);
        }
        EXPECT_EQ(info.AddConditionRect().Left, frame + 4 + height * 2);
    }
}

TEST_F(FilterBuilderTest, IsDisabledWithoutAnythingToFilterBy) {
    Show();
    Free(Link);
    desktop.Process();
    EXPECT_EQ(Builder->LinkComponent(), nullptr);
    EXPECT_EQ(Builder->ViewInfo().AddButtonState(), cxbsDisabled);
    Builder->SetFocus();
    desktop.Key(VK_INSERT);
    desktop.Click(Window(), {20, 20});
    EXPECT_EQ(Builder->Rows().size(), 1);
    TMemoryStream stream;
    EXPECT_THROW(Builder->LoadFromStream(stream), EcxFilterControlError);
    Builder->SetLinkComponent(Form.get()); // offers nothing
    EXPECT_EQ(Builder->LinkComponent(), nullptr);
}

TEST_F(FilterBuilderTest, KnowsItemsByTheirNumberWhereverTheyStand) {
    Link->Filter->Root().AddCriterion(Item(ChipsId), focGreater, 5, "5");
    Builder->SetLinkComponent(Link);
    Show();
    std::swap(Link->Items[0], Link->Items[1]);
    Link->Items.erase(Link->Items.begin() + 1);
    EXPECT_EQ(Builder->GetFilterCaption(), "(Chips > 5)");
    EXPECT_EQ(Builder->GetFilterExpression(), "(CHIPS > 5)");
    Link->Items[0].Caption.clear(); // has no name, but is there
    Builder->ApplyFilter();
    EXPECT_EQ(Link->Filter->Root().ItemCount(), 1);
    Link->Items.erase(Link->Items.begin());
    EXPECT_THROW(Builder->ApplyFilter(), EcxFilterControlError);
    EXPECT_EQ(Builder->Rows().size(), 2);
}

// Keys

TEST_F(FilterBuilderTest, IsUsableByKeyboardAlone) {
    Show();
    Builder->SetFocus();
    desktop.Key(VK_INSERT);
    EXPECT_EQ(Condition(1)->Operator, copLike);
    desktop.Key(VK_RETURN); // the list of items
    desktop.Key(VK_DOWN);
    desktop.Key(VK_SPACE);
    EXPECT_EQ(Condition(1)->Item, Item(ChipsId));
    EXPECT_EQ(Condition(1)->Operator, copEqual);
    desktop.Key(VK_SPACE); // that of operators
    desktop.Key(VK_END);
    desktop.Key(VK_UP);
    desktop.Key(VK_UP);
    desktop.Key(VK_UP);
    desktop.Key(VK_RETURN);
    EXPECT_EQ(Condition(1)->Operator, copBetween);
    desktop.Type("20");
    desktop.Key(VK_RETURN);
    EXPECT_TRUE(Builder->Focused());
    desktop.Key(VK_RIGHT);
    desktop.Type("5");
    desktop.Key(VK_UP); // takes it and leads to the group
    EXPECT_EQ(Builder->FocusedPart(), (TcxFilterHitInfo{fhpBoolOperator, Row(0)}));
    Builder->ApplyFilter();
    const auto& criterion = static_cast<const TcxFilterCriteriaItem&>(*Link->Filter->Root().ItemAt(0));
    EXPECT_EQ(criterion.DisplayValue(), "5;20");
    EXPECT_EQ(criterion.Value()[0], TVariant(5));
    EXPECT_EQ(criterion.Value()[1], TVariant(20));
    EXPECT_EQ(Condition(1)->Values[0].DisplayText, "5");
}

TEST_F(FilterBuilderTest, LeadsTabThroughAllPartsOrOut) {
    auto* other = Add<TEdit>({0, 310, 100, 330});
    Form->SetHeight(400);
    auto* list = Link->Filter->Root().AddSubList(fjkOr);
    list->AddCriterion(Item(ChipsId), focInList, TVariant::Array({1, 2}), "1;2");
    list->AddCriterion(Item(NameId), focEqual, TVariant::Null(), "blank");
    list->AddCriterion(Item(NameId), focLike, "A%", "A%");
    Builder->SetLinkComponent(Link);
    Builder->SetWantTabs(true);
    Show();
    Builder->SetFocus();
    const std::vector<TcxFilterHitInfo> way = {
        {fhpBoolOperator, Row(0)}, {fhpRowButton, Row(1)}, {fhpBoolOperator, Row(1)}, {fhpRowButton, Row(2)},
        {fhpItem, Row(2)},         {fhpOperator, Row(2)},  {fhpValue, Row(2), 0},     {fhpValue, Row(2), 1},
        {fhpAddValue, Row(2)},     {fhpRowButton, Row(3)}, {fhpItem, Row(3)},         {fhpOperator, Row(3)},
        {fhpRowButton, Row(4)},    {fhpItem, Row(4)},      {fhpOperator, Row(4)},     {fhpValue, Row(4), 0},
        {fhpAddCondition, Row(4)}};
    for (size_t i = 1; i < way.size(); ++i) {
        desktop.Key(VK_TAB);
        EXPECT_EQ(Builder->FocusedPart(), way[i]) << i;
    }
    for (size_t i = way.size() - 1; i-- > 0;) {
        desktop.Key(VK_TAB, ssShift);
        EXPECT_EQ(Builder->FocusedPart(), way[i]) << i;
    }
    desktop.Key(VK_TAB, ssCtrl);
    EXPECT_TRUE(other->Focused());

    Builder->SetWantTabs(false);
    for (const bool fromEditor : {false, true})
        for (const TShiftState shift : {TShiftState(), TShiftState(ssShift)}) {
            Click({fhpValue, Row(4), 0});
            if (!fromEditor)
                desktop.Key(VK_ESCAPE);
            else
                desktop.Type("x");
            desktop.Key(VK_TAB, shift);
            EXPECT_TRUE(other->Focused());
        }
    EXPECT_EQ(VarToStr(Condition(4)->Values[0].Value).count('x'), 2);
}

TEST_F(FilterBuilderTest, AddsAndRemovesWhereTheFocusIs) {
    Link->Filter->Root().AddCriterion(Item(NameId), focEqual, "Al", "Al");
    auto* list = Link->Filter->Root().AddSubList(fjkOr)->AddSubList(fjkAnd);
    list->AddCriterion(Item(ChipsId), focInList, TVariant::Array({1, 2}), "1;2");
    Builder->SetLinkComponent(Link);
    Show();
    Click({fhpItem, Row(4)});
    desktop.Key(VK_ESCAPE);
    desktop.Key(VK_INSERT);
    EXPECT_EQ(Builder->Rows().size(), 6);
    EXPECT_EQ(Row(5)->Parent(), Row(3));
    desktop.Key(VK_DELETE, ssCtrl);
    EXPECT_EQ(Builder->FocusedPart(), (TcxFilterHitInfo{fhpItem, Row(4)}));

    Click({fhpValue, Row(4), 1});
    desktop.Key(VK_DELETE, ssCtrl); // also from its editor
    EXPECT_EQ(Condition(4)->Values.size(), 1);
    EXPECT_EQ(Builder->FocusedPart(), (TcxFilterHitInfo{fhpValue, Row(4), 0}));
    desktop.Key(VK_DELETE, ssCtrl); // the last value takes the row, and that both groups
    EXPECT_EQ(Builder->Rows().size(), 2);
    EXPECT_EQ(Builder->FocusedPart(), (TcxFilterHitInfo{fhpItem, Row(1)}));

    desktop.AnswerPopup({"Add Group"});
    Click({fhpRowButton, Row(1)});
    EXPECT_EQ(Builder->Rows().size(), 4);
    EXPECT_EQ(Row(3)->Parent(), Row(2));
    desktop.AnswerPopup({"Remove Row"});
    Click({fhpRowButton, Row(3)});
    desktop.AnswerPopup({"Clear All"});
    Click({fhpRowButton, Row(0)});
    EXPECT_EQ(Builder->Rows().size(), 1);
    EXPECT_EQ(Builder->GetFilterCaption(), "");
}

TEST_F(FilterBuilderTest, AddsAndRemovesValuesWhileOneIsEdited) {
    Link->Filter->Root().AddCriterion(Item(NameId), focInList, TVariant::Array({"a", "b"}), "a;b");
    Builder->SetLinkComponent(Link);
    Show();
    Click({fhpValue, Row(1), 1});
    desktop.Type("x");
    Builder->AddValue();
    desktop.Type("y");
    Builder->RemoveValueOrRow();
    EXPECT_EQ(Builder->FocusedPart(), (TcxFilterHitInfo{fhpValue, Row(1), 1}));
    EXPECT_EQ(Builder->GetFilterCaption(), "(Name in (a, bx))");
}

TEST_F(FilterBuilderTest, IsUsableWhileUpdatesAreHeldBack) {
    Builder->BeginUpdate();
    Show();
    Builder->AddCondition(nullptr);
    Builder->AddCondition(nullptr);
    const TPoint place = Middle({fhpItem, Row(2)});
    Builder->Clear();
    desktop.Click(Window(), place); // where the last row was
    EXPECT_EQ(Builder->FocusedPart(), (TcxFilterHitInfo{fhpBoolOperator, Row(0)}));
    Builder->EndUpdate();
}

// The next Esc is for the dialog around it.
TEST_F(FilterBuilderTest, KeepsTheKeysThatCloseWhatIsOpen) {
    Link->Filter->Root().AddCriterion(Item(NameId), focEqual, "Al", "Al");
    Builder->SetLinkComponent(Link);
    Show();
    QString keys;
    Builder->OnKeyPress = [&](QObject*, QChar& key) { keys += key; };
    for (const TcxFilterHitInfo& part : {TcxFilterHitInfo{fhpItem, Row(1)}, {fhpValue, Row(1), 0}})
        for (const int key : {VK_ESCAPE, VK_RETURN}) {
            Click(part);
            EXPECT_TRUE(Builder->IsAnythingOpen());
            desktop.Key(key);
            EXPECT_FALSE(Builder->IsAnythingOpen());
        }
    EXPECT_EQ(keys, "");
    desktop.Key(VK_ESCAPE);
    EXPECT_EQ(keys, QString(CharOf(VK_ESCAPE)));
}

// Choosing

TEST_F(FilterBuilderTest, KeepsTheValuesThatAnOperatorCanUse) {
    const TVariant five = TVariant::Array({1, 2, 3, 4, 5});
    const struct {
        TcxConditionOperator Operator;
        std::vector<int> Values; // 0: none
    } cases[] = {{copInList, {1, 2, 3, 4, 5}},
                 {copEqual, {1}},
                 {copBetween, {1, 2}},
                 {copBlank, {0}},
                 {copNotInList, {1, 2, 3, 4, 5}}};
    for (const auto& [op, expected] : cases) {
        TcxFilterCondition condition;
        condition.Values.clear();
        for (int i = 1; i <= 5; ++i)
            condition.Values.push_back({i, QString::number(i)});
        condition.ChangeOperator(op);
        ASSERT_EQ(condition.Values.size(), expected.size());
        for (size_t i = 0; i < expected.size(); ++i)
            EXPECT_EQ(condition.Values[i].Value, expected[i] ? TVariant(expected[i]) : TVariant::Null());
    }
    TcxFilterCondition condition;
    condition.ChangeOperator(copBetween);
    EXPECT_EQ(condition.Values.size(), 2);
}

TEST_F(FilterBuilderTest, ChangesNothingWhenAListIsLeft) {
    Link->Add<TcxTextEditProperties>(9, "Name", ValueType<TcxStringValueType>()); // has the same caption
    Link->Filter->Root().AddCriterion(Item(9), focEqual, "Al", "Al");
    Builder->SetLinkComponent(Link);
    Show();
    for (const TcxFilterHitPart part : {fhpItem, fhpOperator}) {
        for (const auto& [typed, key] : {std::pair("", VK_ESCAPE), {"", VK_RETURN}, {"n", VK_ESCAPE}}) {
            Click({part, Row(1)});
            desktop.Type(typed);
            desktop.Key(key);
            EXPECT_TRUE(Builder->Focused());
            EXPECT_FALSE(Builder->IsAnythingOpen());
        }
        Click({part, Row(1)});
        Click({fhpBoolOperator, Row(0)});
        desktop.Key(VK_ESCAPE);
    }
    EXPECT_EQ(Condition(1)->Item, Item(9));
    EXPECT_EQ(Condition(1)->Operator, copEqual);
    EXPECT_EQ(Condition(1)->Values[0].Value, TVariant("Al"));
}

TEST_F(FilterBuilderTest, ClosesWhatBelongsToARemovedRow) {
    Builder->AddCondition(nullptr);
    Show();
    for (const TcxFilterHitPart part : {fhpItem, fhpOperator, fhpValue}) {
        Builder->AddCondition(nullptr);
        Click({part, Row(2), 0});
        EXPECT_TRUE(Builder->IsAnythingOpen());
        Builder->RemoveRow();
        EXPECT_FALSE(Builder->IsAnythingOpen());
        desktop.Key(VK_RETURN);
        desktop.Key(VK_ESCAPE);
        EXPECT_EQ(Builder->Rows().size(), 2);
    }
}

// Values

TEST_F(FilterBuilderTest, RefusesValuesThatDontFit) {
    Link->Filter->Root().AddCriterion(Item(ChipsId), focEqual, 5, "5");
    Builder->SetLinkComponent(Link);
    Show();
    QStringList errors;
    Application().OnException = [&](QObject*, const Exception& error) { errors += error.Message(); };
    Click({fhpValue, Row(1), 0});
    desktop.Key(VK_END);
    desktop.Type("abc");
    desktop.Key(VK_RETURN);
    Click({fhpItem, Row(1)}); // nothing else opens
    EXPECT_EQ(errors, QStringList({"Invalid value", "Invalid value"}));
    EXPECT_THROW(Builder->ApplyFilter(), EcxFilterControlError);
    EXPECT_EQ(Condition(1)->Values[0].Value, TVariant(5));
    EXPECT_TRUE(Builder->HasKeys());
    EXPECT_FALSE(Builder->Focused()); // but its editor
    desktop.Key(VK_ESCAPE);
    EXPECT_TRUE(Builder->Focused());
    desktop.Type("abc");
    Form->Close();
    Free(Builder); // nobody can go on there
    desktop.Process();
    EXPECT_EQ(errors.size(), 2);
    Application().OnException = {};
}

TEST_F(FilterBuilderTest, TakesPatternsOnlyWhereTheyMatch) {
    Link->Filter->Root().AddCriterion(Item(NameId), focLike, "A%", "A%");
    Builder->SetLinkComponent(Link);
    Show();
    Click({fhpValue, Row(1), 0});
    desktop.Key(VK_RETURN);
    EXPECT_EQ(Condition(1)->Values[0].Value, TVariant("A%"));
    Click({fhpOperator, Row(1)});
    desktop.Type("equals");
    desktop.Key(VK_RETURN);
    EXPECT_EQ(Condition(1)->Values[0].Value, TVariant("A"));
    Condition(1)->Values[0].Value = "my_file"; // no pattern
    Click({fhpValue, Row(1), 0});
    desktop.Key(VK_RETURN);
    EXPECT_EQ(Condition(1)->Values[0].Value, TVariant("my_file"));
}

TEST_F(FilterBuilderTest, KeepsAmountsHoweverTheyAreLeft) {
    Link->Add<TcxCurrencyEditProperties>(9, "Money", ValueType<TcxCurrencyValueType>());
    Link->Filter->Root().AddCriterion(Item(9), focInList, TVariant::Array({1, 2, 3}), "1;2;3");
    Builder->SetLinkComponent(Link);
    Builder->SetWantTabs(true);
    Show();
    const std::function<void()> ways[] = {[] { desktop.Key(VK_TAB); }, [] { desktop.Key(VK_RETURN); },
                                          [&] {
                                              Click({fhpBoolOperator, Row(0)});
                                          }};
    const char* amounts[] = {"1.5", "25", "7"};
    for (int i = 0; i < 3; ++i) {
        Click({fhpValue, Row(1), i});
        desktop.Key('A', ssCtrl);
        desktop.Type(amounts[i]);
        ways[i]();
        EXPECT_EQ(VarToStr(Condition(1)->Values[size_t(i)].Value), amounts[i]);
    }
}

TEST_F(FilterBuilderTest, PastesIntoAValue) {
    Link->Filter->Root().AddCriterion(Item(NameId), focEqual, "Al", "Al");
    Builder->SetLinkComponent(Link);
    Show();
    Click({fhpValue, Row(1), 0});
    desktop.Key(VK_RETURN);
    desktop.ClipboardContent.Text = "Bea";
    desktop.Key('V', ssCtrl);
    desktop.Key(VK_RETURN);
    EXPECT_EQ(Condition(1)->Values[0].Value, TVariant("Bea"));
}

TEST_F(FilterBuilderTest, LeavesAnOpenEditorItsRoomWhileAnotherWindowIsActive) {
    Show();
    Builder->AddCondition(nullptr);
    Click({fhpValue, Row(1), 0});
    desktop.Type("Johnson");
    const TRect room = Builder->ViewInfo().PartRect({fhpValue, Row(1), 0});
    for (const bool hotTrack : {true, false}) {
        Builder->SetHotTrackOnUnfocused(hotTrack);
        const auto other = NewOwned<TForm>(nullptr);
        other->Show();
        desktop.Process();
        EXPECT_EQ(Builder->ViewInfo().PartRect({fhpValue, Row(1), 0}), room);
        desktop.Activate(Form->Handle());
    }
}

TEST_F(FilterBuilderTest, OffersAListForCheckBoxes) {
    Link->Filter->Root().AddCriterion(Item(PlaysId), focEqual, false, "False");
    Link->Filter->Root().AddCriterion(Item(PlaysId), focEqual, 7, "7"); // which isn't in the list
    Builder->SetLinkComponent(Link);
    Show();
    Click({fhpValue, Row(1), 0});
    desktop.Key(VK_DOWN, ssAlt);
    desktop.Key(VK_HOME);
    desktop.Key(VK_RETURN);
    desktop.Key(VK_RETURN);
    EXPECT_EQ(Condition(1)->Values[0].Value, TVariant(true));
    Click({fhpValue, Row(2), 0});
    desktop.Key(VK_RETURN);
    EXPECT_EQ(Condition(2)->Values[0].Value, TVariant(7));
}

// Columns of several kinds share an editor.
TEST_F(FilterBuilderTest, EditsAValueByTheSettingsOfItsColumnAlone) {
    auto* name = static_cast<TcxTextEditProperties*>(Link->Items[0].Properties.get());
    name->SetMaxLength(3);
    name->SetCharCase(ecUpperCase);
    Link->Add<TcxLabelProperties>(8, "Note", ValueType<TcxStringValueType>());
    Link->Add<TcxComboBoxProperties>(9, "City", ValueType<TcxStringValueType>())->SetLookupItemsSorted(true);
    for (const int id : {NameId, 8, 9, PlaysId})
        Link->Filter->Root().AddCriterion(Item(id), focEqual, TVariant::Null(), "");
    Builder->SetLinkComponent(Link);
    for (int row = 1; row <= 4; ++row)
        Condition(row)->ChangeOperator(copEqual);
    Show();
    const auto enter = [&](int row, const QString& text) {
        Click({fhpValue, Row(row), 0});
        desktop.Type(text);
        desktop.Key(VK_RETURN);
        return Condition(row)->Values[0].Value;
    };
    EXPECT_EQ(enter(1, "abcd"), TVariant("ABC"));
    EXPECT_EQ(enter(2, "abcd"), TVariant("abcd"));
    EXPECT_EQ(enter(3, "Oslo"), TVariant("Oslo"));
    EXPECT_EQ(enter(4, "True"), TVariant(true));
}

TEST_F(FilterBuilderTest, StandsColumnsThatChange) {
    Link->Filter->Root().AddCriterion(Item(PlaysId), focEqual, true, "True");
    Builder->SetLinkComponent(Link);
    Show();
    const TFilterLink::TItem plays = Link->Items[2];
    Link->Items.pop_back();
    Link->Add<TcxTextEditProperties>(PlaysId, "Plays", ValueType<TcxStringValueType>());
    Click({fhpValue, Row(1), 0});
    desktop.Type("x");
    desktop.Key(VK_RETURN);
    EXPECT_EQ(VarToStr(Condition(1)->Values[0].Value).count('x'), 1);
    Click({fhpValue, Row(1), 0});
    desktop.Type("y");
    Link->Items[2] = plays;
    desktop.Key(VK_RETURN); // what was typed is no value any more
    EXPECT_FALSE(Builder->IsAnythingOpen());
    EXPECT_EQ(VarToStr(Condition(1)->Values[0].Value).count('y'), 0);
    Link->Items[2].Type = ValueType<TcxStringValueType>(); // as when its dataset opens
    Click({fhpOperator, Row(1)});
    EXPECT_EQ(Condition(1)->Editing->ValueType, Link->Items[2].Type);
    desktop.Key(VK_ESCAPE);
    Link->Items.pop_back();
    EXPECT_THROW(Builder->GetFilterCaption(), EcxFilterControlError);
}

// Files

TEST_F(FilterBuilderTest, KeepsItsRowsWhenAFileIsBroken) {
    auto* list = Link->Filter->Root().AddSubList(fjkNotOr);
    list->AddCriterion(Item(NameId), focInList, TVariant::Array({"a;b", "c", TVariant::Null()}),
                       "a;b;c;blank");
    list->AddCriterion(Item(ChipsId), focBetween, TVariant::Array({1, 2}), "1;2");
    Builder->SetLinkComponent(Link);
    Show();
    EXPECT_EQ(Condition(2)->Values[0].DisplayText, "a;b");
    EXPECT_EQ(Condition(2)->Values[1].DisplayText, "c");

    const QTemporaryDir folder;
    const QString name = folder.filePath("a.flt");
    Builder->SaveToFile(name);
    Builder->Clear();
    Builder->LoadFromFile(name);
    EXPECT_EQ(Builder->Rows().size(), 4);
    const QString caption = Builder->GetFilterCaption();
    EXPECT_EQ(caption, "(not ((Name in (a, b, c, blank)) or (Chips between 1 and 2)))");

    const QByteArray whole = ReadWholeFile(name);
    for (qsizetype length = 0; length < whole.size(); ++length) {
        TMemoryStream stream(whole.left(length));
        EXPECT_ANY_THROW(Builder->LoadFromStream(stream)) << length;
    }
    const auto load = [&](const std::function<void(TcxFilterCriteriaItemList&)>& fill) {
        const auto criteria = NewOwned<TFilterLink::TCriteria>();
        fill(criteria->Root());
        TMemoryStream stream;
        criteria->WriteToStream(stream);
        stream.SetPosition(0);
        Builder->LoadFromStream(stream);
    };
    for (const TVariant& value : {TVariant(5), TVariant::Array({5}), TVariant::Array({1, 2, 3})})
        EXPECT_THROW(load([&](auto& root) { root.AddCriterion(Item(ChipsId), focNotBetween, value, "5"); }),
                     EcxFilterControlError);
    EXPECT_THROW(load([&](auto& root) { root.AddCriterion(Item(99), focEqual, 5, "5"); }),
                 EcxFilterControlError);
    const QString picture = folder.filePath("a.jpg");
    WriteWholeFile(picture, QByteArray::fromHex("FFD8FFE000104A464946"));
    EXPECT_THROW(Builder->LoadFromFile(picture), EcxFilterControlError);
    EXPECT_EQ(Builder->GetFilterCaption(), caption);

    // A value that can't be taken leaves the file as it is.
    Click({fhpValue, Row(3), 0});
    desktop.Type("x");
    EXPECT_THROW(Builder->SaveToFile(name), EcxFilterControlError);
    EXPECT_EQ(ReadWholeFile(name), whole);
}

TEST_F(FilterBuilderTest, ComesBackToTheValueThatWasEdited) {
    Show();
    for (int i = 0; i < 20; ++i)
        Builder->AddCondition(nullptr);
    const TcxFilterHitInfo value{fhpValue, Row(20), 0};
    for (const int key : {VK_RETURN, VK_ESCAPE}) {
        Click(value);
        for (int i = 0; i < 7; ++i)
            desktop.Wheel(Window(), {5, 5}, 120);
        EXPECT_EQ(Builder->TopRow(), 0);
        desktop.Key(key);
        EXPECT_TRUE(Builder->ClientRect().Contains(Middle(value)));
    }
}

TEST_F(FilterBuilderTest, ShowsWhatTheKeysOpen) {
    Show();
    for (int i = 0; i < 20; ++i)
        Builder->AddCondition(nullptr);
    for (const TcxFilterHitInfo& part :
         {TcxFilterHitInfo{fhpValue, Row(20), 0}, {fhpItem, Row(20)}, {fhpOperator, Row(20)}}) {
        Builder->FocusPart(part);
        for (int i = 0; i < 7; ++i)
            desktop.Wheel(Window(), {5, 5}, 120);
        EXPECT_EQ(Builder->TopRow(), 0);
        desktop.Type(" ");
        EXPECT_TRUE(Builder->ClientRect().Contains(Middle(part)));
        desktop.Key(VK_ESCAPE);
    }
}
