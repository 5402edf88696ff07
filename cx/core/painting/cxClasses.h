#pragma once

#include "ClassOf.h"
#include "Components.h"
#include "Geometry.h"

#include <memory>
#include <vector>

// A settings object that belongs to another.
class TcxInterfacedPersistent : public TPersistent {
    Q_OBJECT

public:
    using TPersistent::Create;
    virtual void Create(TPersistent* owner) { Owner_ = owner; }

    TPersistent* Owner() const { return Owner_; }

private:
    TPersistent* Owner_ = nullptr;
};

// A component without a window that other components may be linked to.
class TcxComponent : public TComponent {
    Q_OBJECT

protected:
    // Those that a form's text must hold too.
    virtual void CollectLinkedComponents(std::vector<TComponent*>& list) const { Q_UNUSED(list) }
};

// Classes with descriptions for the user, in the order in which they came.
template <class T>
class TcxRegisteredClasses {
public:
    void AddClass(ClassOf<T> type, const QString& description) {
        if (IndexOfClass(type) < 0)
            Items_.push_back({type, description});
    }
    void DropClass(ClassOf<T> type) {
        std::erase_if(Items_, [&](const TItem& item) { return item.Class == type; });
    }
    ClassOf<T> ClassNamed(const QString& name) const { // empty when there is none; case counts
        for (const TItem& item : Items_)
            if (item.Class.Name() == name)
                return item.Class;
        return {};
    }
    int Count() const { return int(Items_.size()); }
    ClassOf<T> ClassAt(int index) const { return Items_.at(index).Class; }
    const QString& DescriptionAt(int index) const { return Items_.at(index).Description; }
    int IndexOfClass(ClassOf<T> type) const {
        for (int i = 0; i < Count(); ++i)
            if (Items_[i].Class == type)
                return i;
        return -1;
    }

private:
    struct TItem {
        ClassOf<T> Class;
        QString Description;
    };
    std::vector<TItem> Items_;
};

// Finds for a class what was registered for it or for its nearest registered ancestor, the latest one first.
class TcxRegisteredClassList {
public:
    void AddMapping(const QMetaObject* key, const QMetaObject* registered);
    void RemoveMapping(const QMetaObject* key, const QMetaObject* registered);
    const QMetaObject* ClassFor(const QMetaObject* key) const; // null when there is none

private:
    struct TPair {
        const QMetaObject* Key;
        const QMetaObject* Registered;
    };
    std::vector<TPair> Items_; // an ancestor stands before its descendants
};

struct TcxAutoWidthItem {
    int MinimumWidth = 0;
    int PreferredWidth = 0;
    bool IsFixed = false;
    int FittedWidth = -1; // until it is decided
};

// Fits columns into a width: fixed ones keep theirs, the others share the rest in proportion.
class TcxAutoWidthObject {
public:
    int TargetWidth = 0;

    TcxAutoWidthItem& NewItem(int minimumWidth, int preferredWidth, bool isFixed);
    const TcxAutoWidthItem& ItemAt(int index) const { return Items_.at(index); }
    int Count() const { return int(Items_.size()); }
    int TotalWidth() const;
    void DistributeWidths();

private:
    std::vector<TcxAutoWidthItem> Items_;
};

// A text that the user reads. Each is one object, so that a table of replacements knows it by its address.
struct TcxResourceString {
    const char16_t* Text;
};
QString ResolveResourceString(const TcxResourceString& text);
void ReplaceResourceString(const TcxResourceString& text, const QString& replacement);

int CeilDiv(int a, int b);
