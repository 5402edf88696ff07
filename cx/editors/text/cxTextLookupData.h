#pragma once

#include "cxEditListBox.h"
#include "cxLookupData.h"

class TcxCustomTextEdit;

// Items that are texts, those of the edit's properties unless a kind has its own. The key is the index, -1
// for none.
class TcxCustomTextEditLookupData : public IcxTextEditLookupData {
public:
    explicit TcxCustomTextEditLookupData(TcxCustomTextEdit& edit) : Edit_(edit) {}
    ~TcxCustomTextEditLookupData() override;

    virtual int ItemCount() const;
    virtual QString ItemText(int index) const;
    bool IsEmpty() const override { return ItemCount() == 0; }
    bool HasItemText(const QString& text) const override;
    QString ItemTextAtKey(const TVariant& key) const override;
    void ItemsChanged() override;

    int CurrentIndex() const { return CurrentIndex_; }
    TVariant CurrentKey() const override { return CurrentIndex_; }
    void SelectKey(const TVariant& key) override;
    void SyncCurrentWithText() override;
    bool StepsChoose() const override;
    void SelectItem(TcxLookupStep step, bool wrap) override;
    std::optional<QString> Locate(const QString& text) override;

    TcxCustomEditListBox* ListBox() const override { return ListBox_; } // made when it is first shown
    void OpenList(TWinControl* window) override;
    void CloseList() override { SetListItemIndex(CurrentIndex_); }
    void AcceptListSelection() override;
    int ListItemIndex() const { return ListItemIndex_; } // highlighted in the list, while there is one

protected:
    virtual TcxCustomEditListBox* CreateListBox(TComponent* owner) const;
    virtual void SetCurrentIndex(int index);
    bool IsListVisible() const { return ListBox_ && ListBox_->Showing(); }
    virtual int Target(TcxLookupStep step, bool wrap) const; // the item to which a step leads

private:
    int IndexOfText(const QString& text) const; // both ignoring case
    int IndexOfBeginning(const QString& text) const;
    void SetListItemIndex(int index);
    bool IsSpelledAnew(int index, const QString& text) const;

    TcxCustomTextEdit& Edit_;
    int CurrentIndex_ = -1;
    int ListItemIndex_ = -1;
    QPointer<TcxCustomEditListBox> ListBox_; // owned by its parent
};
