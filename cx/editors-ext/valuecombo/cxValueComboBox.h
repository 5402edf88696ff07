#pragma once

#include "cxComboBox.h"

class TcxValueComboBox;

// Items that stand for values. Some may share a text, so the value tells which is current, except while the
// user looks for another.
class TcxValueLookupData : public TcxComboBoxLookupData {
public:
    explicit TcxValueLookupData(TcxValueComboBox& edit);

    void SyncCurrentWithText() override;
    void FindEditValue();            // its first item
    void FollowEditValue() override; // the current item stays when it has the value too
    bool FindCurrentAgain();         // after the items have changed; false: none has the value that it had

    std::optional<TVariant> CurrentValue; // that of the current item, or of one that is missing for a moment

protected:
    void SetCurrentIndex(int index) override;
    int Target(TcxLookupStep step, bool wrap) const override;

private:
    bool Follow(const TVariant& value);

    TcxValueComboBox& Edit_;
};

// The base of combo boxes whose items are more than texts.
class TcxValueComboBox : public TcxCustomComboBox {
    Q_OBJECT

public:
    virtual int ItemIndexOfValue(const TVariant& value) const = 0; // -1: none

    void SyncDisplayWithEditValue() override;
    void CutSelection() override;
    void ActivateInplace(std::shared_ptr<TcxCustomEditData>& editData) override;
    TVariant DisplayToEditValue(const TVariant& displayValue) const override; // that of the current item

protected:
    friend class TcxValueLookupData;
    TcxValueLookupData& ValueLookup() const { return static_cast<TcxValueLookupData&>(LookupData()); }
    void SetDisplayText(const TVariant& displayValue) override;
    void DoSetEditValue(const TVariant& value) override;
    void HandlePropertiesChange() override;
    void FitDisplayToProperties() override;
    void PreparePopup() override;
    bool IsValidChar(QChar character) const override { return character >= ' '; }
};
