#include "Components.h"
#include "Exceptions.h"

#include <QStringList>
#include <gtest/gtest.h>

namespace {

QStringList Log;

class TPiece : public TComponent {
    Q_OBJECT

protected:
    void Destroy() override {
        Log << Name() + " goes";
        TComponent::Destroy();
    }
    void Notification(TComponent* component, TOperation operation) override {
        if (operation == TOperation::Remove && Name() == "W")
            Log << Name() + " told of " + component->Name();
        TComponent::Notification(component, operation);
    }
};

TPiece* NewPiece(TComponent* owner, const QString& name) {
    auto* piece = New<TPiece>(owner);
    piece->SetName(name);
    return piece;
}

} // namespace

TEST(Components, DieInOrderAndTellWhoAsked) {
    auto* owner = NewPiece(nullptr, "O");
    NewPiece(owner, "C1");
    NewPiece(owner, "C2");
    const Owned<TPiece> witness(NewPiece(nullptr, "W"));
    witness->FreeNotification(owner);

    Log.clear();
    Free(owner);
    EXPECT_EQ(Log, QStringList({"O goes", "W told of O", "C2 goes", "C1 goes"}));
}

TEST(Components, NamesAreIdentifiersAndUniqueInTheOwner) {
    const Owned<TPiece> owner(NewPiece(nullptr, "Form1"));
    auto* first = NewPiece(owner.get(), "edit");
    auto* second = NewPiece(owner.get(), "list");
    EXPECT_THROW(second->SetName("EDIT"), EComponentError);
    EXPECT_THROW(first->SetName("2nd"), EComponentError);
    EXPECT_EQ(owner->FindComponent("Edit"), first);
}

#include "ComponentsTest.moc"
