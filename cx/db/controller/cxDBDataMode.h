#pragma once

#include "Events.h"
#include "Objects.h"
#include "Variant.h"

class TDataSet;
class TcxDBDataController;

// How a controller takes the records of its dataset: all of them into its own storage or, in grid mode, only
// those around the cursor.
class TcxDBDataModeController : public TPersistent {
    Q_OBJECT
    Q_PROPERTY(bool DetailInSQLMode READ DetailInSQLMode WRITE SetDetailInSQLMode)
    Q_PROPERTY(bool GridMode READ GridMode WRITE SetGridMode)
    Q_PROPERTY(int GridModeBufferCount READ GridModeBufferCount WRITE SetGridModeBufferCount)
    Q_PROPERTY(bool SmartRefresh READ SmartRefresh WRITE SetSmartRefresh)
    Q_PROPERTY(bool SyncMode READ SyncMode WRITE SetSyncMode)
    Q_PROPERTY(TcxDBDataModeControllerDetailFirstEvent OnDetailFirst MEMBER OnDetailFirst)
    Q_PROPERTY(
        TcxDBDataModeControllerDetailIsCurrentQueryEvent OnDetailIsCurrentQuery MEMBER OnDetailIsCurrentQuery)

public:
    // Names and values of the keys that the details of one master have.
    using TcxDBDataModeControllerDetailFirstEvent =
        TEvent<TcxDBDataModeController*, TDataSet*, const QString&, const TVariant&, bool&>; // reopened
    using TcxDBDataModeControllerDetailIsCurrentQueryEvent =
        TEvent<TcxDBDataModeController*, TDataSet*, const QString&, const TVariant&, bool&>; // the answer

    virtual void Create(TcxDBDataController* controller);
    void Assign(const TPersistent* source) override;
    TPersistent* GetOwner() const override;

    bool SyncInsert = true;

    // A query is opened for each master, instead of looking into all details.
    bool DetailInSQLMode() const { return DetailInSQLMode_; }
    void SetDetailInSQLMode(bool value) { ChangeLoading(DetailInSQLMode_, value); }
    bool GridMode() const { return GridMode_; }
    void SetGridMode(bool value) { ChangeLoading(GridMode_, value); }
    int GridModeBufferCount() const { return GridModeBufferCount_; } // 0: the controller decides
    void SetGridModeBufferCount(int count);
    bool SmartRefresh() const { return SmartRefresh_; } // only the edited record is read again; needs keys
    void SetSmartRefresh(bool value);
    bool SyncMode() const { return SyncMode_; } // the dataset's cursor follows the focus
    void SetSyncMode(bool value);

    TcxDBDataModeControllerDetailFirstEvent OnDetailFirst;
    TcxDBDataModeControllerDetailIsCurrentQueryEvent OnDetailIsCurrentQuery;

    virtual bool DetailIsCurrentQuery(const QString& keyNames, const TVariant& keyValues);
    virtual bool DetailFirst(const QString& keyNames, const TVariant& keyValues); // whether it was reopened

private:
    void ChangeLoading(bool& mode, bool value); // either decides whether grid mode is active

    TcxDBDataController* Controller_ = nullptr;
    bool DetailInSQLMode_ = false;
    bool GridMode_ = false;
    int GridModeBufferCount_ = 0;
    bool SmartRefresh_ = false;
    bool SyncMode_ = true;
};
