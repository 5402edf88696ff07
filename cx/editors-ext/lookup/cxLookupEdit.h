#pragma once

#include "cxComboBox.h"
#include "cxLookupEditProperties.h"

class TcxCustomLookupEdit;

// The records that complete the text of a lookup edit, and the list that drops down from it.
class TcxCustomLookupEditLookupData : public IcxTextEditLookupData {
public:
    explicit TcxCustomLookupEditLookupData(TcxCustomLookupEdit& edit) : Edit_(edit) {}

    bool IsEmpty() const override;
    bool HasItemText(const QString& text) const override;
    QString ItemTextAtKey(const TVariant& key) const override;

    TVariant CurrentKey() const override { return CurrentKey_; }
    void SelectKey(const TVariant& key) override;
    void SelectItem(TcxLookupStep step, bool wrap) override;
    void SyncCurrentWithText() override;
    void FollowEditValue() override;
    std::optional<QString> Locate(const QString& text) override; // also filters an open list
    bool LocateExactText(const QString& text);                   // makes its record current
    void FollowChangedText();                                    // of the current record

    TWinControl* ListBox() const override;
    void OpenList(TWinControl* window) override;
    void CloseList() override;
    void DetachList(); // from the window, which doesn't own it
    void AcceptListSelection() override;
    void ListShown() override;
    TSize ListContentSize() override;
    TSize AdjustListSize(TSize size) override;

private:
    TcxCustomLookupEditProperties& Properties() const;
    TcxCustomDataController& Data() const { return Properties().ListDataController(); }
    bool IsListOpen() const { return Opened_ && Opened_ == &Properties(); }
    int RowsToShow() const;
    std::optional<TVariant> KeyCalled(const QString& text) const; // exact text; "" is no record
    void SetCurrentKey(const TVariant& key);
    void FocusCurrent();
    bool TakeKey(const std::optional<TVariant>& key); // false: there is none
    void MoveList(TcxLookupStep step, bool wrap);
    void FilterListByText(const QString& text);
    void FitPopupToRows();

    TcxCustomLookupEdit& Edit_;
    TVariant CurrentKey_ = TVariant::Null();
    QString CurrentText_;                            // that it had when it became current
    QPointer<TcxCustomLookupEditProperties> Opened_; // whose list this edit has opened
};

// Shows a record of a list by one of its columns. The value is the record's key.
class TcxCustomLookupEdit : public TcxCustomComboBox {
    Q_OBJECT

public:
    Q_INVOKABLE TcxCustomLookupEdit() = default;
    void Create(TComponent* owner) override;
    using TcxCustomComboBox::Create;
    void Loaded() override;

    ClassOf<TcxCustomEditProperties> EditPropertiesClass() const override;
    TcxCustomLookupEditProperties* CurrentLookupProperties() const {
        return static_cast<TcxCustomLookupEditProperties*>(CurrentProperties());
    }

    bool IsInEditingState() const override { return true; }
    void SyncDisplayWithEditValue() override;
    bool TakeDisplayValue() override;
    void PostEditValue() override;
    TVariant DisplayToEditValue(const TVariant& displayValue) const override;

protected:
    void BeforeDestruction() override;
    std::unique_ptr<IcxTextEditLookupData> CreateLookupData() override;
    TVariant LookupKeyToEditValue(const TVariant& key) const override { return key; }
    void TakeCheckedText(const TVariant& displayValue) override;
    void UpdateEditValueFromText() override;
    void FitDisplayToProperties() override;
    void BeforeRepositoryItemChange() override;
    void ReleasePopupContent() override;
    bool IsOverItems(TPoint place) const override; // a press on a header would sort

private:
    TcxCustomLookupEditLookupData& Records() const {
        return static_cast<TcxCustomLookupEditLookupData&>(LookupData());
    }

    bool IsNobodys_ = false; // no record has the text that was taken last
};
