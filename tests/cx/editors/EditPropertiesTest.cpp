#include "../core/CoreFixture.h"
#include "cxEditRepository.h"
#include "cxEditStyle.h"

namespace {

class EditPropertiesTest : public CoreTest {
protected:
    EditPropertiesTest() {
        Properties->OnPropertiesChanged = [this](QObject*) { ++Changes; };
    }

    Owned<TcxCustomEditProperties> Properties = NewOwned<TcxCustomEditProperties>(nullptr);
    int Changes = 0;
};

class TNumbersFromData : public TcxCustomEditDefaultValuesProvider {
public:
    TAlignment DefaultAlignment() const override { return taRightJustify; }
    bool DataIsReadOnly() const override { return true; }
};

TEST_F(EditPropertiesTest, TellsOnceOfAnAssignment) {
    const auto source = NewOwned<TcxCustomEditProperties>(nullptr);
    source->SetReadOnly(true);
    source->Alignment()->SetHorz(taCenter);
    source->Alignment()->SetVert(taVCenter);
    auto* button = static_cast<TcxEditButton*>(source->Buttons()->Add());
    button->SetKind(bkGlyph);
    button->Glyph()->SetSize(5, 7);
    button->SetWidth(20);
    Properties->Assign(source.get());
    EXPECT_EQ(Changes, 1);
    EXPECT_TRUE(Properties->ReadOnly());
    EXPECT_EQ(Properties->Alignment()->Horz(), taCenter);
    EXPECT_EQ(Properties->Alignment()->Vert(), taVCenter);
    ASSERT_EQ(Properties->Buttons()->Count(), 1);
    EXPECT_EQ(Properties->Buttons()->ButtonByIndex(0)->Glyph()->Height(), 7);
    EXPECT_EQ(Properties->Buttons()->ButtonByIndex(0)->Width(), 20);
    EXPECT_EQ(Properties->SupportedFeatures(), efButtons);
    Properties->SetReadOnly(true);
    EXPECT_EQ(Changes, 1);
}

TEST_F(EditPropertiesTest, ItsOwnerMayRaiseWhenItIsAssigned) {
    Properties->OnPropertiesChanged = [](QObject*) { throw EAbort(); };
    const auto source = NewOwned<TcxCustomEditProperties>(nullptr);
    source->Buttons()->Add();
    EXPECT_THROW(Properties->Assign(source.get()), EAbort);
    EXPECT_THROW(Properties->Buttons()->Items(0)->Assign(NewOwned<TcxEditButtons>(nullptr)->Add()), EAbort);
}

TEST_F(EditPropertiesTest, AsksTheDataForWhatIsNotSet) {
    auto data = NewOwned<TNumbersFromData>(nullptr);
    Properties->AttachDefaultValuesProvider(data.get());
    EXPECT_TRUE(Properties->ReadOnly());
    EXPECT_EQ(Properties->Alignment()->Horz(), taRightJustify);
    Properties->SetReadOnly(false);
    Properties->Alignment()->SetHorz(taLeftJustify);
    EXPECT_TRUE(Properties->CanEditValue());
    EXPECT_EQ(Properties->Alignment()->Horz(), taLeftJustify);
    Properties->ResetToDefaults();
    EXPECT_FALSE(Properties->CanEditValue());
    data.reset();
    EXPECT_EQ(Properties->DefaultValuesProvider(), nullptr);
    EXPECT_TRUE(Properties->CanEditValue());
}

TEST_F(EditPropertiesTest, HaveOneDefaultButtonAtMost) {
    auto* first = static_cast<TcxEditButton*>(Properties->Buttons()->Add());
    auto* second = static_cast<TcxEditButton*>(Properties->Buttons()->Add());
    EXPECT_FALSE(first->Default());
    first->SetDefault(true);
    second->SetDefault(true);
    EXPECT_FALSE(first->Default());
    EXPECT_TRUE(second->Default());
    second->SetVisible(false);
    EXPECT_EQ(Properties->Buttons()->VisibleCount(), 1);
}

struct TFollower : IcxEditRepositoryItemListener {
    void ItemRemoved(TcxEditRepositoryItem&) override { Log += "removed "; }
    void PropertiesChanged(TcxEditRepositoryItem&) override { Log += "changed "; }
    QString Log;
};

TEST_F(EditPropertiesTest, RepositoryItemsTellTheirListeners) {
    auto repository = NewOwned<TcxEditRepository>(nullptr);
    TcxEditRepositoryItem* item = repository->CreateItem(ClassOf<TcxEditRepositoryItem>::Of());
    TFollower follower;
    item->AddListener(&follower);
    item->AddListener(&follower);
    item->Properties()->SetAutoSelect(false);
    EXPECT_EQ(follower.Log, "changed ");
    repository.reset();
    EXPECT_EQ(follower.Log, "changed removed ");
}

TEST_F(EditPropertiesTest, ARepositoryMayGoWhileAnItemDoes) {
    struct : TFollower {
        void ItemRemoved(TcxEditRepositoryItem& item) override { Free(item.Repository()); }
    } follower;
    auto* repository = New<TcxEditRepository>(nullptr);
    TcxEditRepositoryItem* item =
        repository->CreateItemEx(ClassOf<TcxEditRepositoryItem>::Of(), /*owner*/ nullptr);
    item->AddListener(&follower);
    Free(item);
}

TEST_F(EditPropertiesTest, StylesFollowTheirController) {
    const auto controller = NewOwned<TcxEditStyleController>(nullptr);
    const auto style = NewOwned<TcxEditStyle>(nullptr);
    int changes = 0;
    style->SetStyleController(controller.get());
    style->OnChanged = [&](QObject*) { ++changes; };
    controller->Style()->SetButtonStyle(btsFlat);
    EXPECT_EQ(style->ButtonStyle(), btsFlat);
    EXPECT_TRUE(style->HasExplicitValue(TcxContainerStyleValue(svButtonStyle)));
    controller->Style()->SetAssignedValues(0);
    EXPECT_EQ(style->ButtonStyle(), btsDefault);
    changes = 0;
    style->SetButtonTransparency(ebtAlways);
    style->SetButtonTransparency(ebtAlways);
    EXPECT_EQ(changes, 1);
    EXPECT_TRUE(style->StoresProperty("ButtonTransparency"));
    EXPECT_FALSE(style->StoresProperty("ButtonStyle"));
    EXPECT_EQ(style->ValueNameAt(10), "PopupBorderStyle");
    EXPECT_EQ(style->ValueNameAt(11), "");
}

} // namespace
