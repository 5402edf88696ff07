#include "Exceptions.h"
#include "PageControlFixture.h"

namespace {

QStringList ErrorsOf(const std::vector<std::function<void()>>& acts) {
    QStringList errors;
    for (const auto& act : acts) {
        try {
            act();
            errors << "none";
        } catch (const Exception& error) {
            errors << QString::fromUtf8(error.what());
        }
    }
    return errors;
}

// A control with tabs alone.
class TTabStrip : public TcxCustomTabControl {
public:
    int Layouts = 0;

protected:
    void RequestLayout() override {
        ++Layouts;
        TcxCustomTabControl::RequestLayout();
    }
};

class TabsTest : public PageControlTest {
protected:
    TTabStrip* Strip = Add<TTabStrip>({0, 0, 300, 100});
    TcxTabs* Tabs = Strip->Tabs();
};

TEST_F(TabsTest, ShowCaptionsWithoutTheirMarks) {
    const std::pair<const char*, const char*> cases[] = {
        {"Save &As", "Save As"}, {"A&&B", "A&B"}, {"Tail&", "Tail_"}, {"&", "_"}, {"&&&", "&_"}, {"", ""}};
    for (const auto& [caption, shown] : cases) {
        Tabs->Add(caption);
        EXPECT_EQ(Tabs->GetTab(Tabs->Count() - 1)->DisplayCaption(), shown);
    }
}

TEST_F(TabsTest, TheCurrentTabStaysCurrentWhenOthersComeAndGo) {
    int changes = 0;
    Strip->OnChange = [&](QObject*) { ++changes; };
    const auto current = [&] { return Strip->TabIndex() < 0 ? QString() : Tabs->Get(Strip->TabIndex()); };
    Tabs->Add("b");
    EXPECT_EQ(current(), "b");
    Tabs->Insert(0, "a");
    Tabs->Add("c");
    EXPECT_EQ(current(), "b");
    Tabs->Move(2, 0);
    EXPECT_EQ(current(), "b");
    Tabs->Delete(0);
    EXPECT_EQ(current(), "b");
    Tabs->Delete(1);
    EXPECT_EQ(current(), "a");
    Tabs->Clear();
    EXPECT_EQ(current(), "");
    EXPECT_EQ(changes, 0);
}

TEST_F(TabsTest, LayOutAnewOnlyWhenSizesChange) {
    Tabs->AddStrings(QStringList{"one", "three", "two"});
    const auto layoutsOf = [&](const std::function<void()>& act) {
        const int before = Strip->Layouts;
        act();
        return Strip->Layouts - before;
    };
    EXPECT_EQ(layoutsOf([&] { Tabs->Put(0, "two"); }), 0);
    EXPECT_EQ(layoutsOf([&] { Tabs->Put(0, "seven"); }), 1);
    EXPECT_EQ(layoutsOf([&] { Tabs->GetTab(0)->SetEnabled(false); }), 0);
    EXPECT_EQ(layoutsOf([&] { Tabs->AddStrings(QStringList{"4", "5", "6"}); }), 1);
    Strip->SetRotate(true); // all tabs are as long as the longest
    EXPECT_EQ(layoutsOf([&] { Tabs->Put(0, "one"); }), 0);
    EXPECT_EQ(layoutsOf([&] { Tabs->Put(1, "one"); }), 1);
}

TEST_F(TabsTest, RefuseIndexesThatDoNotExist) {
    TcxPCImageList images;
    const QStringList empty = ErrorsOf(
        {[&] { Tabs->VisibleTabs().GetTab(0); }, [&] { images.Draw(Strip->DrawingCanvas(), {}, 0, true); }});
    EXPECT_EQ(empty, (QStringList{"TcxVisibleTabList.GetTab: There are no visible tabs",
                                  "TcxPCImageList.Draw: BaseImages is not assigned"}));
    Tabs->AddStrings(QStringList{"a", "b", "c"});
    const QStringList errors =
        ErrorsOf({[&] { Tabs->Get(3); }, [&] { Tabs->GetTab(-1); }, [&] { Tabs->Insert(4, "d"); },
                  [&] { Tabs->Delete(3); }, [&] { Tabs->GetVisibleTab(3); }});
    EXPECT_EQ(errors, (QStringList{"TcxTabs.Get: Tab's index (3) out of bounds",
                                   "TcxTabs.GetTab: Tab's index (-1) out of bounds",
                                   "TcxTabs.Insert: Tab's index (4) out of bounds",
                                   "TcxTabs.Delete: Tab's index (3) out of bounds",
                                   "TcxTabs.GetVisibleTab: TabVisibleIndex (3) must be between 0 and 2"}));
    EXPECT_EQ(Tabs->Count(), 3);
}

TEST_F(TabsTest, OnlyTheCurrentTabIsSelectedUnlessThePainterShowsMore) {
    Tabs->AddStrings(QStringList{"a", "b", "c"});
    Strip->SetTabIndex(1);
    Tabs->GetTab(0)->SetSelected(true);
    EXPECT_FALSE(Tabs->GetTab(0)->Selected());
    Tabs->GetTab(1)->SetSelected(true);
    EXPECT_TRUE(Tabs->GetTab(1)->Selected());
    Strip->SetTabIndex(2);
    EXPECT_FALSE(Tabs->GetTab(1)->Selected());
}

TEST_F(TabsTest, PicturesTurn) {
    const auto bitmap = NewOwned<TBitmap>();
    const auto turned = [&](TcxPCRotation rotation) {
        QImage image(3, 2, QImage::Format_RGB32); // 1 2 3 / 4 5 6
        for (int i = 0; i < 6; ++i)
            image.setPixel(i % 3, i / 3, quint32(i + 1));
        bitmap->SetImage(image);
        RotateBitmap(*bitmap, rotation);
        QString pixels;
        for (int y = 0; y < bitmap->Height(); ++y, pixels += '/')
            for (int x = 0; x < bitmap->Width(); ++x)
                pixels += QString::number(bitmap->Image().pixel(x, y) & 0xFF);
        return pixels;
    };
    EXPECT_EQ(turned(TcxPCRotation::None), "123/456/");
    EXPECT_EQ(turned(TcxPCRotation::CounterClockwise), "36/25/14/");
    EXPECT_EQ(turned(TcxPCRotation::Clockwise), "41/52/63/");
    EXPECT_EQ(turned(TcxPCRotation::Half), "654/321/");
}

TEST_F(TabsTest, ImagesMayGoBeforeTheirTabs) {
    Tabs->Add("a");
    auto* images = New<TImageList>(Form.get());
    const auto image = NewOwned<TBitmap>();
    image->SetSize(16, 16);
    images->Add(*image);
    Strip->SetImages(images);
    EXPECT_EQ(Tabs->GetTab(0)->GetImageIndex(), 0);
    EXPECT_EQ(Strip->TabImages().ImageSize(), (TSize{16, 16}));
    Tabs->GetTab(0)->SetImageIndex(-5);
    EXPECT_EQ(Tabs->GetTab(0)->ImageIndex(), -1);
    Strip->OnGetImageIndex = [](QObject*, int, int& index) { index = 1; }; // there is none
    EXPECT_EQ(Tabs->GetTab(0)->GetImageIndex(), -1);
    const int layouts = Strip->Layouts;
    Free(images);
    EXPECT_EQ(Strip->Images(), nullptr);
    EXPECT_GT(Strip->Layouts, layouts);
}

TEST_F(TabsTest, StylesComeFromTheLookOrByNumber) {
    static const TcxPCPainterClass other{.StyleID = 7, .Create = MakePCPainter<TPlainPainter>};
    TcxPCPaintersFactory& factory = PaintersFactory();
    const int count = factory.Count();
    factory.RegisterPCPainterClass(other);
    factory.RegisterPCPainterClass(other);
    EXPECT_EQ(factory.Count(), count + 1);
    EXPECT_EQ(Strip->Style(), 0);
    Strip->SetStyle(4); // there is none
    EXPECT_EQ(Strip->Style(), 0);
    Strip->SetStyle(7);
    EXPECT_EQ(Strip->Style(), 7);
    EXPECT_EQ(&Strip->PainterDescription(), &other);
    Strip->SetStyle(0);
    EXPECT_EQ(Strip->Style(), 0);
    EXPECT_EQ(&Strip->PainterDescription(), &TPlainPainter::Kind);
    factory = {};
    EXPECT_EQ(ErrorsOf({[&] { factory.GetDefaultStyleID(*Strip->LookAndFeel()); }}),
              QStringList("TcxPCPaintersFactory.GetDefaultStyleID: There are no styles registered"));
}

} // namespace
