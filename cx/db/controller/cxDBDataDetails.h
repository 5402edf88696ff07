#pragma once

#include "cxDB.h"
#include "cxDataRelations.h"

class TcxDBDataController;
class TcxDBDataField;

// Brings a dataset to the details of one master record.
class TcxDBProviderDetailFilterAdapter : public TcxDBAdapterItem {
    Q_OBJECT

public:
    Q_INVOKABLE TcxDBProviderDetailFilterAdapter() = default;

    // Whether the query has been opened for these values.
    virtual bool IsCurrentQuery(TDataSet& dataSet, const QString& names, const TVariant& values);
    // Both answer whether the dataset was opened anew.
    virtual bool ReopenWithParams(TDataSet& dataSet, const QString& names, const TVariant& values);
    virtual bool DetailFirst(TDataSet& dataSet, const QString& names, const TVariant& values, bool sqlMode);
};

TcxDBAdapterList& DetailFilterAdapters();

// Details that belong to the master record whose key values they have.
class TcxDBDataRelation : public TcxCustomDataRelation {
public:
    using TcxCustomDataRelation::TcxCustomDataRelation;
    ~TcxDBDataRelation() override;

    TcxDBDataController* DetailLevel() const; // the pattern; null when it is bound to no dataset
    bool HasKeys() const;
    TVariant MasterKeyValues(int masterRecord) const; // Empty without keys
    void RebuildMasterKeyField();
    void KeyNamesChanged();

    void AssignRelation(const TcxCustomDataRelation& source) override;
    void FieldRemoved(const TcxCustomDataField* field) override;

private:
    TcxDBDataController& Master() const;

    TcxDBDataField* MasterKeyField_ = nullptr;
};

// While one exists, details don't move the cursor of this dataset to the master record that they belong to,
// as they do otherwise when they are saved or refreshed.
class TcxHeldCursor {
public:
    explicit TcxHeldCursor(const TDataSet* dataSet);
    ~TcxHeldCursor();
    TcxHeldCursor(const TcxHeldCursor&) = delete;
    TcxHeldCursor& operator=(const TcxHeldCursor&) = delete;

    static bool Holds(const TDataSet* dataSet);
};
