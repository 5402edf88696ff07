#include "GridFixture.h"
#include "Handlers.h"
#include "Screen.h"
#include "cxCheckBox.h"
#include "cxDateEditProperties.h"
#include "cxFilterDialog.h"
#include "cxMemoProperties.h"
#include "cxTrackBarProperties.h"
#include "cxVariants.h"

namespace {

class FilterDialogTest : public GridTest {
protected:
    FilterDialogTest() {
        Data().ChangeStoredRecordCount(5);
        const std::vector<TVariant> chips{100, 500, 999, 1000, TVariant::Null()};
        for (int i = 0; i < 5; ++i) {
            Data().ChangeValueAt(i, Name->Index(), QStringLiteral("%1%").arg(i * 10));
            Data().ChangeValueAt(i, Number->Index(), chips[size_t(i)]);
        }
        Show();
    }

    static TcxFilterDialog* Dialog() { return qobject_cast<TcxFilterDialog*>(Screen().ActiveForm()); }
    // Each step is taken when the dialog waits for the next.
    void Customize(TcxGridColumn* column, std::vector<std::function<void()>> steps) {
        for (const auto& step : steps)
            desktop.Then(step);
        Table->Filtering()->CustomizeFilter(*column);
        EXPECT_FALSE(Dialog());
    }
    static TcxCustomEdit* EditBeside(const TControl* place) {
        for (int i = 0; i < Dialog()->ControlCount(); ++i)
            if (auto* edit = qobject_cast<TcxCustomEdit*>(Dialog()->Controls(i)))
                if (edit->Left() == place->Left() && edit->Top() == place->Top())
                    return edit;
        return nullptr;
    }
    static TcxCustomEdit* First() { return EditBeside(Dialog()->lblEdit1PlaceHolder); }
    static TcxCustomEdit* Second() { return EditBeside(Dialog()->lblEdit2PlaceHolder); }

    QString Numbers() const {
        QStringList texts;
        for (int i = 0; i < Data().RowTotal(); ++i)
            texts += VarToStr(Data().ValueAt(Data().FillRowInfo(i).RecordIndex, Number->Index()));
        return texts.join(' ');
    }
};

} // namespace

// By keyboard alone: in a fixed list, typing looks for the item.
TEST_F(FilterDialogTest, FiltersByTwoConditions) {
    Customize(Number, {[] {
                  EXPECT_EQ(Dialog()->cbOperator1->Text(), "equals");
                  EXPECT_FALSE(Dialog()->lblSingle->Visible());
                  desktop.Type("is greater than or");
                  desktop.Key(VK_TAB);
                  desktop.Type("500");
                  desktop.Key(VK_TAB);
                  desktop.Key(VK_TAB);
                  desktop.Type("is less than");
                  desktop.Key(VK_TAB);
                  desktop.Type("1000");
                  desktop.Key(VK_RETURN);
              }});
    EXPECT_EQ(Numbers(), "500 999");
    EXPECT_EQ(Data().Filter()->BuildCaption(), "((Number >= 500) and (Number < 1000))");
}

// A column of texts begins with a pattern, whose wildcards can be typed; other operators take them out.
TEST_F(FilterDialogTest, TellsOfWildcards) {
    Customize(Name, {[] {
                         EXPECT_EQ(Dialog()->cbOperator1->Text(), "like");
                         EXPECT_TRUE(Dialog()->lblSingle->Visible());
                         EXPECT_EQ(Dialog()->lblSingle->Text(), "Use _ to represent any single character");
                         EXPECT_EQ(Dialog()->lblSeries->Text(),
                                   "Use % to represent any series of characters");
                         desktop.Key(VK_TAB);
                         desktop.Type("1_%");
                     },
                     [] {
                         EXPECT_EQ(First()->DisplayText(), "1_%");
                         desktop.Key(VK_TAB, ssShift);
                         desktop.Type("equals");
                     },
                     [] {
                         EXPECT_EQ(First()->DisplayText(), "1");
                         EXPECT_FALSE(Dialog()->lblSingle->Visible());
                         EXPECT_FALSE(Dialog()->lblSeries->Visible());
                         desktop.Type("like");
                         desktop.Key(VK_TAB);
                         desktop.Type("1%");
                         desktop.Key(VK_RETURN);
                     }});
    EXPECT_EQ(Numbers(), "500");
}

// A wildcard is a letter to the other operators, unless a pattern was made of the text.
TEST_F(FilterDialogTest, LeavesTheFilterThatIsOnlyLookedAt) {
    Data().Filter()->CreateItemIn(nullptr, Name.data(), focEqual, "my_file", "my_file");
    const QString caption = Data().Filter()->BuildCaption();
    Customize(Name, {[] { desktop.Key(VK_RETURN); }});
    EXPECT_EQ(Data().Filter()->BuildCaption(), caption);
    Customize(Name, {[] {
                  desktop.Type("like");
                  desktop.Key(VK_RETURN);
                  desktop.Type("equals");
                  desktop.Key(VK_RETURN);
                  desktop.Key(VK_RETURN);
              }});
    EXPECT_EQ(Data().Filter()->BuildCaption(), caption);

    // Nor does it matter that some kinds of columns offer patterns only, or no such value
    for (const char* kind : {"TcxMemoProperties", "TcxCheckBoxProperties", "TcxRadioGroupProperties",
                             "TcxImageComboBoxProperties"}) {
        Name->SetPropertiesClassName(kind);
        Customize(Name, {[] { desktop.Key(VK_RETURN); }});
        EXPECT_EQ(Data().Filter()->BuildCaption(), caption) << kind;
    }
}

TEST_F(FilterDialogTest, EmptiesAValueFromAList) {
    Name->SetPropertiesClassName("TcxCheckBoxProperties");
    Data().Filter()->CreateItemIn(nullptr, Name.data(), focEqual, true, "True");
    const auto empty = [] {
        desktop.Key('A', ssCtrl);
        desktop.Key('X', ssCtrl);
        desktop.Key(VK_RETURN);
    };
    Customize(Name, {[] { desktop.Key(VK_TAB); }, empty});
    EXPECT_EQ(Data().Filter()->BuildCaption(), "(Name = blank)");

    Data().Filter()->ClearItems();
    Data().Filter()->CreateItemIn(nullptr, Name.data(), focEqual, 7, "7"); // which isn't in the list
    Customize(Name, {[] {
                         desktop.Key(VK_TAB);
                         desktop.Type("T");
                         desktop.Key(VK_RETURN);
                     },
                     empty});
    EXPECT_EQ(Data().Filter()->BuildCaption(), "(Name = blank)");
}

TEST_F(FilterDialogTest, StaysOpenWithAWrongValue) {
    desktop.Answer(1);
    Customize(Number, {[] {
                           desktop.Key(VK_TAB);
                           desktop.Type("abc");
                           desktop.Key(VK_RETURN);
                       },
                       [] {
                           ASSERT_TRUE(Dialog());
                           EXPECT_TRUE(First()->IsFocusedNow());
                           desktop.Key(VK_TAB, ssShift);
                           desktop.Type("is not blank"); // has no value that could be wrong
                           desktop.Key(VK_RETURN);       // closes the list
                           desktop.Key(VK_RETURN);
                       }});
    ASSERT_EQ(desktop.MessageBoxes.size(), 1u);
    EXPECT_EQ(desktop.MessageBoxes[0].Text, "Invalid value");
    EXPECT_EQ(Numbers(), "100 500 999 1000");
    EXPECT_EQ(Data().Filter()->BuildCaption(), "(Number <> blank)");
}

// Else it would find all records without a date.
TEST_F(FilterDialogTest, TakesNoWrongDateForNone) {
    desktop.Answer(1);
    Customize(AddColumn("Born", ValueType<TcxDateTimeValueType>()), {[] {
                                                                         desktop.Key(VK_TAB);
                                                                         desktop.Type("99/99");
                                                                         desktop.Key(VK_RETURN);
                                                                     },
                                                                     [] {
                                                                         ASSERT_TRUE(Dialog());
                                                                         desktop.Key(VK_ESCAPE);
                                                                     }});
    ASSERT_EQ(desktop.MessageBoxes.size(), 1u);
    EXPECT_EQ(desktop.MessageBoxes[0].Text, "Invalid Date");
    EXPECT_EQ(Data().Filter()->BuildCaption(), "");
}

TEST_F(FilterDialogTest, FindsDatesInTexts) {
    const char* texts[] = {"2024-04-30", "2024-05-01", "2024-05-01 12:30:00", "5/2/2024", ""};
    for (int i = 0; i < 5; ++i)
        Data().ChangeValueAt(i, Name->Index(), texts[i]);
    Name->SetPropertiesClass(ClassOf<TcxCustomEditProperties>::Of<TcxDateEditProperties>());
    for (const auto& [op, numbers] : {std::pair("equals", "500"), {"is greater than", "999 1000"}}) {
        Customize(Name, {[op] { desktop.Type(op); }, [] { desktop.Key(VK_TAB); },
                         [] {
                             desktop.Key('A', ssCtrl);
                             desktop.Type("5/1/2024");
                             desktop.Key(VK_RETURN);
                         }});
        EXPECT_EQ(Numbers(), numbers);
    }
    Data().Filter()->ClearItems();
    Data().Filter()->CreateItemIn(nullptr, Name.data(), focThisMonth, TVariant::Null(), {});
    EXPECT_EQ(Numbers(), "500 999 1000"); // it is May
}

TEST_F(FilterDialogTest, ShowsWhatTheColumnHas) {
    TcxDataFilterCriteria& filter = *Data().Filter();
    filter.CreateItemIn(nullptr, Name.data(), focNotEqual, "x", "x");
    auto* pair = filter.Root().AddSubList(fjkOr);
    pair->AddCriterion(Number.data(), focEqual, TVariant::Null(), {});
    pair->AddCriterion(Number.data(), focGreater, 500, "500");
    const QString caption = filter.BuildCaption();
    Customize(Number, {[] {
                  EXPECT_EQ(Dialog()->cbOperator1->Text(), "is blank");
                  EXPECT_TRUE(Dialog()->rbOr->Checked());
                  EXPECT_EQ(Dialog()->cbOperator2->Text(), "is greater than");
                  EXPECT_EQ(Second()->DisplayText(), "500");
                  desktop.Key(VK_ESCAPE);
              }});
    EXPECT_EQ(filter.BuildCaption(), caption);
    EXPECT_FALSE(filter.Active());
    Customize(Number, {[] { desktop.Key(VK_RETURN); }});
    EXPECT_EQ(filter.BuildCaption(), caption);
    EXPECT_TRUE(filter.Active());
    EXPECT_EQ(Numbers(), "999 1000 ");
    Customize(Number, {[] {
                  Dialog()->cbOperator2->SelectItemIndex(0);
                  desktop.Key(VK_RETURN);
              }});
    EXPECT_EQ(filter.BuildCaption(), "(Name <> x) and (Number = blank)");
}

TEST_F(FilterDialogTest, OffersBothStatesOfABox) {
    auto* box = AddColumn("Computer", ValueType<TcxStringValueType>());
    box->SetPropertiesClass(ClassOf<TcxCustomEditProperties>::Of<TcxCheckBoxProperties>());
    auto* properties = static_cast<TcxCheckBoxProperties*>(box->Properties());
    properties->DisplayChecked = "100%"; // which is no pattern
    properties->SetValueChecked("C");
    properties->SetValueUnchecked("H");
    Data().ChangeValueAt(1, box->Index(), "C");
    Data().ChangeValueAt(2, box->Index(), "H");
    Customize(box, {[] {
                        First()->SetFocus();
                        desktop.Key(VK_DOWN);
                    },
                    [] {
                        EXPECT_EQ(First()->DisplayText(), "100%");
                        desktop.Key(VK_RETURN);
                    }});
    Customize(box, {[] { desktop.Key(VK_RETURN); }});
    EXPECT_EQ(Numbers(), "500");
    EXPECT_EQ(Data().Filter()->BuildCaption(), "(Computer = 100%)");
}

TEST_F(FilterDialogTest, TellsOfThePositionOnATrackBar) {
    Number->SetPropertiesClassName("TcxTrackBarProperties");
    static_cast<TcxTrackBarProperties*>(Number->Properties())->SetMax(1000);
    Customize(Number, {[] {
                  desktop.Key(VK_TAB);
                  desktop.Type("500");
                  desktop.Key(VK_RETURN);
              }});
    EXPECT_EQ(Data().Filter()->BuildCaption(), "(Number = 500)");
    EXPECT_EQ(Numbers(), "500");
}

// The dialog is still open when its column, table or grid goes.
TEST_F(FilterDialogTest, OutlivesItsColumn) {
    const std::function<void()> deeds[] = {[this] { Free(Number.data()); }, [this] { Free(Table.data()); },
                                           [this] { Free(Grid.data()); }};
    for (const auto& deed : deeds) {
        Customize(Number, {[&] {
                      First()->SetFocus();
                      desktop.Type("5");
                      deed();
                      Dialog()->cbOperator2->SelectItemIndex(2);
                      desktop.Key(VK_RETURN);
                  }});
        MakeForm();
        MakeGrid();
        Show();
    }
}

// As the list of a header adds it for a text that stands for several values.
TEST_F(FilterDialogTest, LeavesTheListOfAnotherColumnAlone) {
    Data().Filter()->Root().AddCriterion(Name.data(), focInList, TVariant::Array({"10%", "20%"}), "tens");
    Customize(Number, {[] {
                  ASSERT_TRUE(Dialog());
                  desktop.Key(VK_TAB);
                  desktop.Type("500");
                  desktop.Key(VK_RETURN);
              }});
    EXPECT_EQ(Data().Filter()->BuildCaption(), "(Name in (tens)) and (Number = 500)");
}

// Both dialogs change the filter; its handler may do anything.
TEST_F(FilterDialogTest, HandlersMayDoAnything) {
    QPointer<TEdit> other;
    const auto filter = [this] { return Data().Filter(); };
    for (const bool forAll : {false, true})
        TryHandlers({EventOf(filter, "filter's OnChanged", &TcxFilterCriteria::OnChanged)},
                    DeedsTo(Grid, other,
                            {{"frees the table", [this] { Free(Table.data()); }},
                             {"frees the column", [this] { Free(Number.data()); }}}),
                    [&](TBadHandler& handler) {
                        MakeForm();
                        other = Add<TEdit>({0, 280, 50, 300});
                        MakeGrid();
                        Fill(3);
                        filter()->CreateItemIn(nullptr, Number.data(), focLess, 2, "2");
                        Show();
                        handler.Bind();
                        for (const auto& [one, all] : {std::pair("btnOK", "btOk"), {"btnCancel", "btCancel"}})
                            desktop.Then([=] { // what raises keeps the builder open
                                TForm* form = Screen().ActiveForm();
                                if (auto* button = form ? form->FindComponent(forAll ? all : one) : nullptr)
                                    desktop.Click(static_cast<TWinControl*>(button)->Handle(), {5, 5});
                            });
                        try {
                            forAll ? Table->Filtering()->CustomizeFilter()
                                   : Table->Filtering()->CustomizeFilter(*Number);
                        } catch (const Exception&) { // of the handler
                        }
                        desktop.Wait(1); // nothing may be left to cancel
                    });
}

TEST_F(FilterDialogTest, ServesFiltersThatCanBeToldByColumn) {
    TcxDataFilterCriteria& filter = *Data().Filter();
    using TMake = std::function<void(TcxFilterCriteriaItemList&)>;
    const auto pair = [&](TcxFilterJoinKind join, QObject* second) -> TMake {
        return [=, this](TcxFilterCriteriaItemList& root) {
            auto* list = root.AddSubList(join);
            list->AddCriterion(Number.data(), focEqual, 1, {});
            list->AddCriterion(second, focEqual, 2, {});
        };
    };
    const auto one = [](QObject* item, TcxFilterOperatorCode code, const TVariant& value) -> TMake {
        return [=](TcxFilterCriteriaItemList& root) { root.AddCriterion(item, code, value, {}); };
    };
    struct TCase {
        const char* Filter;
        std::vector<TMake> Parts;
        bool IsComplex;
    };
    const TCase cases[] = {
        {"empty", {}, false},
        {"A = 1 AND B > 2", {one(Number, focEqual, 1), one(Name, focGreater, 2)}, false},
        {"(A = 1 OR A = 2) AND B like x%", {pair(fjkOr, Number), one(Name, focLike, "x%")}, false},
        {"root OR", {[](auto& root) { root.ChangeBoolOperator(fjkOr); }, one(Number, focEqual, 1)}, true},
        {"A = 1 AND A = 2", {one(Number, focEqual, 1), one(Number, focEqual, 2)}, true},
        {"A between", {one(Number, focBetween, MakeVariantPair(1, 2))}, true},
        {"(A = 1 OR B = 2)", {pair(fjkOr, Name)}, true},
        {"NOT (A = 1 OR A = 2)", {pair(fjkNotOr, Number)}, true},
    };
    for (const TCase& each : cases) {
        filter.ClearItems();
        for (const TMake& make : each.Parts)
            make(filter.Root());
        EXPECT_EQ(IsComplexFilter(filter), each.IsComplex) << each.Filter;
    }
}
