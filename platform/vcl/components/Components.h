#pragma once

#include "Events.h"
#include "Objects.h"

#include <functional>
#include <vector>

namespace Components {
Q_NAMESPACE

enum TComponentStateFlag {
    csLoading = 1,    // from the start of reading a form until Loaded
    csReading = 2,    // while its properties are being read
    csWriting = 4,    // while they are being written
    csDestroying = 8, // it and all it owns
    csDesigning = 16,
};
Q_DECLARE_FLAGS(TComponentState, TComponentStateFlag)
Q_FLAG_NS(TComponentState)
Q_DECLARE_OPERATORS_FOR_FLAGS(TComponentState)
} // namespace Components
using namespace Components;

class TCustomAction;

enum class TOperation { Insert, Remove };

// An object with a name that belongs to an owner, which frees it, and that a form's text can describe.
class TComponent : public TPersistent {
    Q_OBJECT
    Q_PROPERTY(int Tag READ Tag WRITE SetTag)

public:
    // The owner may be null. Only New calls this.
    virtual void Create(TComponent* owner);

    TComponent* Owner() const { return Owner_; }
    TPersistent* GetOwner() const override { return Owner_; }
    bool IsGoing() const override { return IsDestroying() || TPersistent::IsGoing(); }
    const std::vector<TComponent*>& Components() const { return Components_; }
    TComponent* FindComponent(const QString& name) const; // ignoring case
    void InsertComponent(TComponent* component);
    void RemoveComponent(TComponent* component);

    const QString& Name() const { return Name_; }
    virtual void SetName(const QString& name); // an identifier, unique in the owner, else EComponentError
    int Tag() const { return Tag_; }
    void SetTag(int tag) { Tag_ = tag; }

    TComponentState ComponentState() const { return State_; }
    bool IsLoading() const { return State_.testFlag(csLoading); }
    bool IsDesigning() const { return State_.testFlag(csDesigning); }
    bool IsDestroying() const { return State_.testFlag(csDestroying); }
    void SetDesigning(bool designing);

    // This object's Notification(component, Remove) runs when the component dies, and the other way round.
    void FreeNotification(TComponent* component);
    void RemoveFreeNotification(TComponent* component);

    // Standard actions ask the focused control and its parents, which may do what is wanted. False: not done.
    virtual bool ExecuteAction(TCustomAction& action);
    virtual bool UpdateAction(TCustomAction& action);

    // For reading and writing a form's text.
    virtual void Loaded(); // all of the form has been read
    virtual TComponent* GetParentComponent() const { return nullptr; }
    virtual void SetParentComponent(TComponent* parent) { Q_UNUSED(parent) }
    virtual void GetChildren(const std::function<void(TComponent*)>& visit, TComponent* root) const;
    virtual void SetChildOrder(TComponent* child, int order);

protected:
    void BeforeDestruction() override;
    void Destroy() override;

    // A component was added to this owner or removed from it, or died after a FreeNotification for it.
    virtual void Notification(TComponent* component, TOperation operation);

private:
    friend class TFormReader;
    friend class TFormWriter;

    void Forget(TComponent* component); // Notification(component, Remove); errors are shown, not raised

    QString Name_;
    int Tag_ = 0;
    TComponentState State_;
    TComponent* Owner_ = nullptr;
    std::vector<TComponent*> Components_;
    std::vector<TComponent*> Notified_; // those that exchange free notifications with this one
};
