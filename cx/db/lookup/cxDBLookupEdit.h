#pragma once

#include "cxLookupDBGrid.h"
#include "cxLookupEdit.h"
#include "cxLookupList.h"

// The settings of editors that look their text up in a dataset. The values are those of its key fields. Where
// such an editor edits a lookup field, that field says what to look up and where.
class TcxCustomDBLookupEditProperties : public TcxCustomLookupEditProperties {
    Q_OBJECT
    Q_PROPERTY(QString KeyFieldNames READ KeyFieldNames WRITE SetKeyFieldNames)
    Q_PROPERTY(QString ListFieldNames READ ListFieldNames WRITE SetListFieldNames STORED false)

public:
    Q_INVOKABLE TcxCustomDBLookupEditProperties() = default;

    // Names of fields, as "a;b"
    QString KeyFieldNames() const { return ListGrid()->KeyFieldNames(); }
    void SetKeyFieldNames(const QString& names);
    QString ListFieldNames() const; // one for each column
    void SetListFieldNames(const QString& names);
    int ListFieldIndex() const override;
    void SetListFieldIndex(int index) override;

    TcxLookupDBGrid* ListGrid() const {
        return static_cast<TcxLookupDBGrid*>(TcxCustomLookupEditProperties::ListGrid());
    }
    TcxDBDataController& ListDataController() const { return *ListGrid()->DataController(); }
    TField* ListField() const; // that gives the text; null: none

    // For large datasets: only few records are loaded, and texts are read when they are shown.
    bool IsCachedLookup() const { return CachedLookup_; }
    void SetCachedLookup(bool cached);

    void NotifyChanged() override;
    TAlignment DefaultHorzAlignment() const override;
    int MaxLength() const override;
    ClassOf<TcxCustomEdit> EditControlClass() const override;
    bool UsesTextForState(bool focused) const override;
    TcxEditedForm EditedForm() const override;

    // The list
    bool IncrementalFiltering() const override;
    std::optional<TVariant> KeyOfText(const QString& text, bool partial) const override;
    TVariant KeyOfRecord(int record) const override;
    bool FocusListKey(const TVariant& key) override;
    QString KeyToDisplayText(const TVariant& key) const override;
    TVariant EmptyKey() const override;
    bool EditValueIsText() const override;
    bool IsBoundToLookupField() const override { return BoundLookupField() != nullptr; }
    void LockList() override;
    void UnlockList() override;

protected:
    void Destroy() override;
    void AssignSettings(const TcxCustomEditProperties& source) override;
    Owned<TcxCustomLookupGrid> CreateListGrid() override { return NewOwned<TcxLookupDBGrid>(nullptr); }
    void ListDataChanged() override;

    TField* BoundField() const; // whose value is edited; null: none is bound
    TField* BoundLookupField() const;
    void RefuseFieldDefined() const; // raises EDatabaseError when a lookup field decides
    static void CheckCircularLink(const TField* field, const TDataSource* source);
    void EnsureLookupResultColumn();

private:
    TDataSet* OpenList() const; // null: there is none
    void SyncWithLookupField();
    QString FindDisplayText(const TVariant& key) const;
    void ReadAllTexts() const;

    Owned<TDataSource> LookupSource_; // of the list of a lookup field
    QString ResultField_;             // that it shows
    bool CachedLookup_ = false;
    mutable TcxLookupList Texts_;                // that were shown, since many cells may show the same
    mutable const TField* TextsField_ = nullptr; // that gave them, only to compare
    bool FollowingField_ = false;
    int Locating_ = 0;
};

class TcxCustomDBLookupEdit : public TcxCustomLookupEdit {
    Q_OBJECT

public:
    Q_INVOKABLE TcxCustomDBLookupEdit() = default;

    ClassOf<TcxCustomEditProperties> EditPropertiesClass() const override;

protected:
    bool IsValidChar(QChar character) const override;
};
