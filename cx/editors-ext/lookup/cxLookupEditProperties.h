#pragma once

#include "cxComboBoxProperties.h"
#include "cxLookupGrid.h"

// The settings of editors whose value is the key of a record, and whose text is one of its columns. They own
// the list of all records, which drops down from the edit that shows it.
class TcxCustomLookupEditProperties : public TcxCustomComboBoxProperties {
    Q_OBJECT
    Q_PROPERTY(bool DropDownAutoSize MEMBER PopupAutoSize)
    Q_PROPERTY(int DropDownHeight READ PopupHeight WRITE SetPopupHeight)
    Q_PROPERTY(bool IncrementalFiltering READ IncrementalFiltering WRITE SetIncrementalFiltering)
    Q_PROPERTY(int ListFieldIndex READ ListFieldIndex WRITE SetListFieldIndex)

public:
    Q_INVOKABLE TcxCustomLookupEditProperties() = default;
    using TcxCustomComboBoxProperties::Create;
    void Create(TPersistent* owner) override;
    bool StoresProperty(const QByteArray& name) const override;

    virtual bool IncrementalFiltering() const { return IncrementalFiltering_; }
    void SetIncrementalFiltering(bool filtering) { IncrementalFiltering_ = filtering; }
    virtual int ListFieldIndex() const { return ListFieldIndex_; } // the column that gives the text
    virtual void SetListFieldIndex(int index);                     // the nearest that there is
    int EffectiveListFieldIndex() const;                           // -1 without columns
    void ClampListFieldIndex(); // after the columns have changed, and when a form has been read

    // The list
    TcxCustomLookupGrid* ListGrid() const { return List_.get(); }
    TcxCustomDataController& ListDataController() const { return *List_->DataController(); }
    virtual std::optional<TVariant> KeyOfText(const QString& text, bool partial) const; // of the first record
    virtual TVariant KeyOfRecord(int record) const { return record < 0 ? EmptyKey() : record; }
    virtual bool FocusListKey(const TVariant& key); // false: there is no such record
    virtual QString KeyToDisplayText(const TVariant& key) const;
    virtual TVariant EmptyKey() const { return TVariant::Null(); }
    virtual bool EditValueIsText() const { return false; } // the key is the text itself
    virtual bool IsBoundToLookupField() const { return false; }
    bool IsDefinedByField() const { return IsBoundToLookupField(); }

    // While one exists, an edit works with the list, and nobody is told of changes there.
    class TListWork {
    public:
        explicit TListWork(TcxCustomLookupEditProperties& properties);
        ~TListWork();
        TListWork(const TListWork&) = delete;
        TListWork& operator=(const TListWork&) = delete;

    private:
        TcxCustomLookupEditProperties& Properties_;
        const DestroyGuard Gone_;
    };
    virtual void LockList();
    virtual void UnlockList();
    void TellMissedChanges(); // that came while the list was locked

    // What this kind of editors is like
    ClassOf<TcxCustomEdit> EditControlClass() const override;
    bool UsesTextForState(bool focused) const override {
        Q_UNUSED(focused)
        return EditValueIsText();
    }
    int FormatSupport() const override { return fsNone; }
    TcxEditFeatures SupportedFeatures() const override;
    bool IsSpecialLookupKey(int key, TShiftState shift) const override;
    bool IsEditValueValid(const TVariant&, bool) const override { return true; }
    TVariant MakeDisplayValue(const TVariant& editValue, bool isEditing) const override;
    bool IsLookupText(const QString& text) const override;

protected:
    void Destroy() override;
    void AssignSettings(const TcxCustomEditProperties& source) override;
    virtual Owned<TcxCustomLookupGrid> CreateListGrid();
    virtual void ListDataChanged();

private:
    Owned<TcxCustomLookupGrid> List_;
    TNotifyEvent ListListener_;
    bool IncrementalFiltering_ = true;
    int ListFieldIndex_ = 0;
    int ListWorks_ = 0;
    bool TellingOfList_ = false;
    bool MissedChanges_ = false;
};
