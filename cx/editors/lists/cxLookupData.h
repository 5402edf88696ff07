#pragma once

#include "cxEditListBox.h"
#include "cxTextEditProperties.h"

class TcxCustomTextEdit;

enum class TcxLookupStep { First, Last, Next, Previous, PageUp, PageDown };

// The items that complete the text of an edit: which one is current, the search for what is typed, and steps
// from one to the next. Kinds with items of their own answer for them.
class TcxCustomTextEditLookupData {
public:
    explicit TcxCustomTextEditLookupData(TcxCustomTextEdit& edit) : Edit_(edit) {}
    virtual ~TcxCustomTextEditLookupData();
    TcxCustomTextEditLookupData(const TcxCustomTextEditLookupData&) = delete;
    TcxCustomTextEditLookupData& operator=(const TcxCustomTextEditLookupData&) = delete;

    virtual int ItemCount() const;
    virtual QString ItemText(int index) const;
    bool IsEmpty() const { return ItemCount() == 0; }
    bool HasItemText(const QString& text) const; // ignoring case

    int CurrentKey() const { return CurrentKey_; }       // -1: none
    int ListItemIndex() const { return ListItemIndex_; } // highlighted in the list, while there is one
    void SetListItemIndex(int index);
    void SelectKey(int key); // and tells when the text has to follow
    void AcceptListSelection();

    // An item that begins with a text, ignoring case.
    struct TMatch {
        QString Typed; // in the item's letters
        QString Tail;
    };
    std::optional<TMatch> Locate(const QString& text, bool fromCurrent = false, bool resetOnFail = false);
    void SyncCurrentWithText();

    void SelectItem(TcxLookupStep step, bool wrap);

    // The list to choose from, for the kinds that drop one down. Made when it is first shown.
    void PrepareListBox(TWinControl* parent);
    TcxCustomEditListBox* ListBox() const { return ListBox_; }
    void ItemsChanged();

    TEvent<> OnSelectItem;

protected:
    virtual TcxCustomEditListBox* CreateListBox(TComponent* owner) const;

private:
    bool IsListVisible() const { return ListBox_ && ListBox_->Showing(); }
    int Target(TcxLookupStep step, bool wrap) const;
    void SetCurrentKey(int key);

    TcxCustomTextEdit& Edit_;
    int CurrentKey_ = -1;
    int ListItemIndex_ = -1;
    QPointer<TcxCustomEditListBox> ListBox_; // its parent's
};
