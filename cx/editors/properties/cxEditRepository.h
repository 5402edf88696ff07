#pragma once

#include "cxEditProperties.h"

class TcxEditRepository;
class TcxEditRepositoryItem;

// Follows an item of a repository. It leaves when the item goes.
class IcxEditRepositoryItemListener {
public:
    virtual void ItemRemoved(TcxEditRepositoryItem& item) = 0;
    virtual void PropertiesChanged(TcxEditRepositoryItem& item) = 0;

protected:
    ~IcxEditRepositoryItemListener() = default;
};

// One set of properties for many edits and columns. Each kind of editors has its own class of items.
class TcxEditRepositoryItem : public TComponent {
    Q_OBJECT
    Q_PROPERTY(TcxCustomEditProperties* Properties READ Properties WRITE SetProperties)
    Q_PROPERTY(TNotifyEvent PropertiesEvents MEMBER PropertiesEvents)

public:
    Q_INVOKABLE TcxEditRepositoryItem() = default;
    void Create(TComponent* owner) override;

    TcxCustomEditProperties* Properties() const { return Properties_.get(); }
    void SetProperties(const TcxCustomEditProperties* properties) { Properties_->Assign(properties); }
    virtual ClassOf<TcxCustomEditProperties> ItemPropertiesClass() const;

    TcxEditRepository* Repository() const;
    void SetRepository(TcxEditRepository* repository);
    TComponent* GetParentComponent() const override;
    void SetParentComponent(TComponent* parent) override;

    void AddListener(IcxEditRepositoryItemListener* listener) { Listeners_.Add(listener); }
    void RemoveListener(IcxEditRepositoryItemListener* listener) { Listeners_.Remove(listener); }

    TNotifyEvent PropertiesEvents; // only a place where forms keep the events of the properties

protected:
    void Destroy() override;

private:
    TcxListenerList<IcxEditRepositoryItemListener> Listeners_;
    Owned<TcxCustomEditProperties> Properties_;
    QPointer<TcxEditRepository> Repository_; // may go while the item does
};

// Its items go with it.
class TcxEditRepository : public TComponent {
    Q_OBJECT

public:
    Q_INVOKABLE TcxEditRepository() = default;

    const std::vector<TcxEditRepositoryItem*>& Items() const { return Items_; }
    TcxEditRepositoryItem* CreateItem(ClassOf<TcxEditRepositoryItem> itemClass) {
        return CreateItemEx(itemClass, this);
    }
    TcxEditRepositoryItem* CreateItemEx(ClassOf<TcxEditRepositoryItem> itemClass, TComponent* owner);
    void GetChildren(const std::function<void(TComponent*)>& visit, TComponent* root) const override;

protected:
    void Destroy() override;

private:
    friend class TcxEditRepositoryItem;

    std::vector<TcxEditRepositoryItem*> Items_;
};

// All kinds of editors, each with a text of the form "name|description".
TcxRegisteredClasses<TcxCustomEditProperties>& RegisteredEditProperties();

TcxEditRepository* EditRepositoryInstance(); // the program's own, made when it is asked for first
void FreeEditRepositoryInstance();
