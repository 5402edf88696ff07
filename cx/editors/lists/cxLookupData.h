#pragma once

#include "Events.h"
#include "Variant.h"
#include "WinControls.h"

enum class TcxLookupStep { First, Last, Next, Previous, PageUp, PageDown };

// The items that complete the text of an edit, and the control that drops down to choose one. An item is
// known by its key: the index of a text, a value, or the values of a record's key fields.
// VariantsCompareEqual compares them.
class IcxTextEditLookupData {
public:
    IcxTextEditLookupData() = default;
    virtual ~IcxTextEditLookupData() = default;
    IcxTextEditLookupData(const IcxTextEditLookupData&) = delete;
    IcxTextEditLookupData& operator=(const IcxTextEditLookupData&) = delete;

    // The items
    virtual bool IsEmpty() const = 0;
    virtual bool HasItemText(const QString& text) const = 0;
    virtual QString ItemTextAtKey(const TVariant& key) const = 0; // "" when there is none
    virtual void ItemsChanged() {}

    // The current one
    virtual TVariant CurrentKey() const = 0;
    virtual void SelectKey(const TVariant& key) = 0; // fires OnSelectItem if the text has to follow
    virtual void SyncCurrentWithText() = 0;          // with what the edit shows
    virtual void FollowEditValue() { SyncCurrentWithText(); }

    // Steps by keys and wheel. Either each one chooses an item, and the edit asks first whether the user may,
    // or they only move the highlight in the open list, until AcceptListSelection chooses what it is at.
    virtual bool StepsChoose() const { return true; }
    virtual void SelectItem(TcxLookupStep step, bool wrap) = 0;

    // Makes the item with this text current, or else the first that begins with it, ignoring case. Where no
    // text can be typed, an empty one stands for no item. Answers the text to show.
    virtual std::optional<QString> Locate(const QString& text) = 0;

    // The control to choose from. It is put into the window each time that it drops down.
    virtual TWinControl* ListBox() const = 0; // null until then
    virtual void OpenList(TWinControl* window) = 0;
    virtual void ListShown() {} // once it has its size
    virtual void CloseList() = 0;
    virtual void AcceptListSelection() = 0;
    virtual TSize ListContentSize() { return {}; }
    virtual TSize AdjustListSize(TSize size) { return size; } // `size`: as the user drags it

    TEvent<> OnSelectItem;
};
