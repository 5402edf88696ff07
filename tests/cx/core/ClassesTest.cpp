#include "Controls.h"
#include "FormText.h"
#include "ScriptDesktop.h"
#include "WinControls.h"
#include "cxClasses.h"

#include <gtest/gtest.h>

TEST(ClassList, FindsWhatTheNearestAncestorHas) {
    const QMetaObject* component = &TComponent::staticMetaObject;
    const QMetaObject* control = &TControl::staticMetaObject;
    const QMetaObject* window = &TWinControl::staticMetaObject;
    const QMetaObject* font = &TFont::staticMetaObject;

    TcxRegisteredClassList<const QMetaObject> list;
    EXPECT_EQ(list.ClassFor(window), nullptr);
    list.AddMapping(control, control);
    list.AddMapping(component, component); // an ancestor that comes later does not hide it
    EXPECT_EQ(list.ClassFor(window), control);
    EXPECT_EQ(list.ClassFor(component), component);
    EXPECT_EQ(list.ClassFor(font), nullptr);
    list.AddMapping(control, font); // the latest for a class counts
    EXPECT_EQ(list.ClassFor(window), font);
    list.RemoveMapping(control, font);
    EXPECT_EQ(list.ClassFor(window), control);
}

TEST(RegisteredClasses, KeepTheFirstDescription) {
    TcxRegisteredClasses<TPersistent> classes;
    const auto font = ClassOf<TPersistent>::Of<TFont>();
    classes.AddClass(font, "Font");
    classes.AddClass(font, "Letters");
    ASSERT_EQ(classes.Count(), 1);
    EXPECT_EQ(classes.DescriptionAt(0), "Font");
    EXPECT_EQ(classes.ClassNamed("TFont"), font);
    EXPECT_FALSE(classes.ClassNamed("tfont"));
    classes.DropClass(font);
    EXPECT_EQ(classes.Count(), 0);
}

TEST(Components, AreReadFromFormsWithTheLinksOfDesigners) {
    const Owned<TcxComponent> component = NewOwned<TcxComponent>(nullptr);
    ReadFormText("object Item: TcxComponent\n  Tag = 7\n  FakeComponentLink1 = Other\nend\n",
                 component.get());
    EXPECT_EQ(component->Tag(), 7);
}

TEST(ResourceStrings, CanBeReplaced) {
    const TcxResourceString text{u"A text of this test"};
    const TcxResourceString same{u"A text of this test"};
    EXPECT_EQ(ResolveResourceString(text), "A text of this test");
    ReplaceResourceString("A text of this test", "Un texte");
    EXPECT_EQ(ResolveResourceString(text), "Un texte");
    EXPECT_EQ(ResolveResourceString(same), "Un texte");
}

// Listeners that leave, come, or end the list itself while they are told.
TEST(ListenerList, StandsChangesWhileTelling) {
    struct TListener {
        int Told = 0;
    };
    TListener a, b, c;
    auto list = std::make_unique<TcxListenerList<TListener>>();
    list->Add(&a);
    list->Add(&b);
    list->Add(&b);
    list->Tell([&](TListener& listener) {
        ++listener.Told;
        list->Remove(&b);
        list->Add(&c);
    });
    EXPECT_EQ(a.Told, 1);
    EXPECT_EQ(b.Told, 0);
    EXPECT_EQ(c.Told, 0);
    list->Tell([&](TListener& listener) {
        ++listener.Told;
        list.reset();
    });
    EXPECT_EQ(a.Told, 2);
    EXPECT_EQ(c.Told, 0);
}
