#pragma once

#include "ClassOf.h"

#include <vector>

class TCollection;

// One object of a collection, which owns it.
class TCollectionItem : public TPersistent {
    Q_OBJECT

public:
    virtual void Create(TCollection* collection); // joins it at its end

    TCollection* Collection() const { return Collection_; }
    TPersistent* GetOwner() const override;
    int Index() const;
    virtual void SetIndex(int index);

protected:
    void Destroy() override;

    // To be called after each change of a property, with true when it concerns other items, too.
    void Changed(bool allItems = false);

private:
    TCollection* Collection_ = nullptr;
};

// A list of objects of one class, which forms describe between "<" and ">".
class TCollection : public TPersistent {
    Q_OBJECT

public:
    virtual void Create(ClassOf<TCollectionItem> itemClass);
    void Assign(const TPersistent* source) override;

    virtual TPersistent* Owner() const { return nullptr; }
    TPersistent* GetOwner() const override { return Owner(); }
    ClassOf<TCollectionItem> ItemClass() const { return ItemClass_; }

    int Count() const { return int(Items_.size()); }
    TCollectionItem* Items(int index) const; // EListError when there is none
    TCollectionItem* Add();
    TCollectionItem* Insert(int index);
    void Delete(int index);
    void Clear();

    // Changes between the two are told once, at the end.
    void BeginUpdate() { ++UpdateCount_; }
    void EndUpdate();

protected:
    void Destroy() override;

    virtual void Update(TCollectionItem* item) { Q_UNUSED(item) } // the changed item; null: more than one
    void Changed(TCollectionItem* item = nullptr);

private:
    friend class TCollectionItem;

    ClassOf<TCollectionItem> ItemClass_;
    std::vector<TCollectionItem*> Items_;
    int UpdateCount_ = 0;
};

class TOwnedCollection : public TCollection {
    Q_OBJECT

public:
    using TCollection::Create;
    virtual void Create(TPersistent* owner, ClassOf<TCollectionItem> itemClass);

    TPersistent* Owner() const override { return Owner_; }

private:
    TPersistent* Owner_ = nullptr;
};
