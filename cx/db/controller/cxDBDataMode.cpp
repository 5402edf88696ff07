#include "cxDBDataMode.h"

#include "Guards.h"
#include "cxDBData.h"
#include "cxSavingEdits.h"

void TcxDBDataModeController::Create(TcxDBDataController* controller) {
    TPersistent::Create();
    Controller_ = controller;
}

TPersistent* TcxDBDataModeController::GetOwner() const {
    return Controller_;
}

void TcxDBDataModeController::Assign(const TPersistent* source) {
    const auto* mode = qobject_cast<const TcxDBDataModeController*>(source);
    if (!mode) {
        TPersistent::Assign(source);
        return;
    }
    SyncInsert = mode->SyncInsert;
    OnDetailFirst = mode->OnDetailFirst;
    OnDetailIsCurrentQuery = mode->OnDetailIsCurrentQuery;
    WhileAlive( // each saves first what is edited
        this, [&] { SetDetailInSQLMode(mode->DetailInSQLMode_); }, [&] { SetGridMode(mode->GridMode_); },
        [&] { SetGridModeBufferCount(mode->GridModeBufferCount_); },
        [&] { SetSmartRefresh(mode->SmartRefresh_); }, [&] { SetSyncMode(mode->SyncMode_); });
}

void TcxDBDataModeController::ChangeLoading(bool& mode, bool value) {
    if (value == mode || !SaveEdited(*Controller_))
        return;
    const bool wasActive = Controller_->InGridMode();
    mode = value;
    if (Controller_->InGridMode() != wasActive)
        Controller_->RebuildStructure();
}

void TcxDBDataModeController::SetGridModeBufferCount(int count) {
    count = std::max(count, 0);
    if (std::exchange(GridModeBufferCount_, count) != count)
        Controller_->RefreshGridModeBuffer();
}

void TcxDBDataModeController::SetSmartRefresh(bool value) {
    if (value == SmartRefresh_ || !SaveEdited(*Controller_))
        return;
    SmartRefresh_ = value;
    if (!Controller_->InGridMode())
        WhileAlive(
            Controller_, [this] { Controller_->Provider().SourceScrolled(0); },
            [this] { Controller_->Filter()->DataModeChanged(); });
}

void TcxDBDataModeController::SetSyncMode(bool value) {
    if (value == SyncMode_ || !SaveEdited(*Controller_))
        return;
    SyncMode_ = value;
    if (Controller_->Provider().CanProvideData())
        Controller_->Provider().SourceScrolled(0);
}

bool TcxDBDataModeController::DetailIsCurrentQuery(const QString& keyNames, const TVariant& keyValues) {
    TDataSet* dataSet = Controller_->DataSet();
    if (!OnDetailIsCurrentQuery)
        return Controller_->DetailFilterAdapter().IsCurrentQuery(*dataSet, keyNames, keyValues);
    bool isCurrent = false;
    OnDetailIsCurrentQuery(this, dataSet, keyNames, keyValues, isCurrent);
    return isCurrent;
}

bool TcxDBDataModeController::DetailFirst(const QString& keyNames, const TVariant& keyValues) {
    TDataSet* dataSet = Controller_->DataSet();
    if (!OnDetailFirst)
        return Controller_->DetailFilterAdapter().DetailFirst(*dataSet, keyNames, keyValues,
                                                              DetailInSQLMode_);
    bool reopened = false;
    OnDetailFirst(this, dataSet, keyNames, keyValues, reopened);
    return reopened;
}
