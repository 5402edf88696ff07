#include "FilterBuilderFixture.h"

#include "ControlDeaths.h"
#include "Edits.h"
#include "FormText.h"
#include "GridFixture.h"
#include "Handlers.h"
#include "cxGridViews.h"

TEST_F(FilterBuilderTest, MayBeFreedInEachEvent) {
    FreeInEachEvent<TcxFilterControl>([this](TcxFilterControl& builder) {
        builder.SetLinkComponent(Link);
        for (int i = 0; i < 4; ++i)
            builder.AddCondition(nullptr);
    });
}

TEST_F(FilterBuilderTest, LetsHandlersDoAnything) {
    auto* other = Add<TEdit>({0, 310, 100, 330});
    Form->SetHeight(400);
    Show();
    const std::vector<THandledEvent> events = {
        EventOf(Builder, "OnApplyFilter", &TcxFilterControl::OnApplyFilter),
        EventOf(Builder, "OnEnter", &TcxFilterControl::OnEnter),
        EventOf(Builder, "OnExit", &TcxFilterControl::OnExit),
        EventOf(Builder, "OnFocusSwitched", &TcxFilterControl::OnFocusSwitched),
        EventOf(Builder, "OnKeyDown", &TcxFilterControl::OnKeyDown),
        EventOf(Builder, "OnKeyPress", &TcxFilterControl::OnKeyPress),
        EventOf(Builder, "OnMouseDown", &TcxFilterControl::OnMouseDown),
        EventOf(Builder, "OnMouseMove", &TcxFilterControl::OnMouseMove),
        EventOf([this] { return Link->Filter.get(); }, "OnChanged", &TFilterLink::TCriteria::OnChanged),
    };
    const TDeeds more = {
        {"clears it", [&] { Builder->Clear(); }},
        {"adds a group", [&] { Builder->AddGroup(); }},
        {"removes the row", [&] { Builder->RemoveRow(); }},
        {"applies it", [&] { Builder->ApplyFilter(); }},
        {"frees the link", [&] { Free(Link); }},
        {"takes the items away", [&] { Link->Items.clear(); }},
        {"changes the look", [&] { Builder->LookAndFeel()->SetKind(lfFlat); }},
    };
    TryHandlers(events, DeedsTo(Builder, other, more), [&](TBadHandler& handler) {
        Free(Builder);
        Free(Link);
        Link = New<TFilterLink>(Form.get());
        Link->Add<TcxTextEditProperties>(7, "Name", ValueType<TcxStringValueType>());
        Link->Filter->Root().AddCriterion(TcxFilterItemLink::ByNumber(7), focInList,
                                          TVariant::Array({"a", "b"}), "a;b");
        Builder = Add<TcxFilterControl>({0, 0, 700, 300});
        Builder->SetLinkComponent(Link);
        desktop.Process();
        const TPoint value = Middle({fhpValue, Row(1), 1}), op = Middle({fhpOperator, Row(1)});
        handler.Bind();
        for (const TPoint& point : {value, op}) {
            desktop.Click(NoWindow, point + TPoint{100, 100});
            desktop.Type("x");
            desktop.Key(VK_DOWN);
            desktop.Key(VK_RETURN);
        }
        for (const int key : {VK_RETURN, VK_RETURN, VK_LEFT, VK_INSERT, VK_SPACE, VK_ESCAPE})
            desktop.Key(key);
        desktop.Key(VK_DELETE, ssCtrl);
        Attempt([&] { Builder ? Builder->ApplyFilter() : void(); });
        desktop.Process();
        Free(Builder);
        Free(Link);
        other->SetFocus();
        EXPECT_TRUE(other->Focused());
    });
}

TEST_F(GridTest, IsFilteredByABuilderOfItsForm) {
    InitGridViews();
    auto* builder = Add<TcxFilterControl>({0, 0, 100, 100});
    Table->SetName("Table");
    Name->SetName("NameColumn");
    Number->SetName("NumberColumn");
    builder->SetName("Builder");
    builder->SetLinkComponent(Table);
    builder->AddCondition(nullptr);
    builder->ApplyFilter();
    builder->Font()->SetHeight(-15);
    builder->FontItem()->SetColor(clBlack);
    const QString text = WriteFormText(Form.get());
    EXPECT_TRUE(text.contains("FontItem"));
    EXPECT_FALSE(text.contains("FontValue"));

    const auto copy = NewOwned<TForm>(nullptr);
    ReadFormText(text, copy.get());
    auto* read = qobject_cast<TcxFilterControl*>(copy->FindComponent("Builder"));
    ASSERT_TRUE(read);
    EXPECT_EQ(read->LinkComponent(), copy->FindComponent("Table"));
    EXPECT_EQ(read->Rows().size(), 2);
    EXPECT_EQ(read->FontValue()->Height(), -15);
    EXPECT_EQ(read->FontItem()->Color(), clBlack);
    EXPECT_EQ(WriteFormText(copy.get()), text);

    builder->SendToBack(); // now the text has it before its table
    const auto other = NewOwned<TForm>(nullptr);
    const QString turned = WriteFormText(Form.get());
    EXPECT_LT(turned.indexOf("Builder"), turned.indexOf("object Table"));
    ReadFormText(turned, other.get());
    read = qobject_cast<TcxFilterControl*>(other->FindComponent("Builder"));
    EXPECT_EQ(read->Rows().size(), 2);
    read->AddCondition(nullptr); // as the form's OnCreate may
    other->Show();
    EXPECT_EQ(read->Rows().size(), 3);
}
