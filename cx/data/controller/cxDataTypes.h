#pragma once

#include "Exceptions.h"

#include <QObject>

namespace DataTypes {
Q_NAMESPACE

enum TcxDataSortOrder { soNone, soAscending, soDescending };
Q_ENUM_NS(TcxDataSortOrder)

enum TcxDataControllerOption {
    dcoAnsiSort = 1,
    dcoCaseInsensitive = 2,
    dcoAssignGroupingValues = 4, // a new record gets the values of the group it is made in
    dcoAssignMasterDetailKeys = 8,
    dcoSaveExpanding = 16, // groups stay expanded and selected when they are built anew
    dcoSortByDisplayText = 32,
    dcoFocusTopRowAfterSorting = 64,
    dcoGroupsAlwaysExpanded = 128,
};
Q_DECLARE_FLAGS(TcxDataControllerOptions, TcxDataControllerOption)
Q_FLAG_NS(TcxDataControllerOptions)
Q_DECLARE_OPERATORS_FOR_FLAGS(TcxDataControllerOptions)

// What the views and the application are to be told.
enum TcxViewChange {
    vcLayout = 1,
    vcData = 2,
    vcFocus = 4,
    vcSelection = 8,
    vcDetails = 16,
    vcSummary = 32,
    vcSearch = 64,
    vcSorting = 128,
    vcGrouping = 256,
    vcCloneReloaded = 512,
    vcSavedRecord = 1024,
    vcEditing = 2048,
};
Q_DECLARE_FLAGS(TcxViewChanges, TcxViewChange)
Q_DECLARE_OPERATORS_FOR_FLAGS(TcxViewChanges)

enum TcxEditCapability { ecAppend = 1, ecDelete = 2, ecEdit = 4, ecInsert = 8, ecNavigate = 16 };
Q_DECLARE_FLAGS(TcxEditCapabilities, TcxEditCapability)
Q_DECLARE_OPERATORS_FOR_FLAGS(TcxEditCapabilities)

enum TcxEditStateFlag { esInserting = 1, esEditing = 2, esEditStarted = 4, esModified = 8 };
Q_DECLARE_FLAGS(TcxEditStateFlags, TcxEditStateFlag)
Q_DECLARE_OPERATORS_FOR_FLAGS(TcxEditStateFlags)
} // namespace DataTypes
using namespace DataTypes;

// In which form an item edits its values: as they are, as texts, or as the keys by which a list knows them.
enum class TcxEditedForm { Value, Text, Key };

// Which part of the records changed.
enum TcxDataChangeKind { dcValue, dcRecord, dcAppended, dcDeleted, dcFull };

// The record being edited when none is. All other negative numbers name scratch records.
constexpr int cxNoEditingRecord = -0x7FFFFFFF;
constexpr qint64 cxNewRowId = std::numeric_limits<qint64>::min(); // the record in the row for new records

// One row as the views see it: a data row, or the row of a group when its level is below the number of
// groups.
struct TcxRowInfo {
    bool Expanded = false;
    int Level = 0;
    int RecordIndex = -1; // of a group its first record
};

class EcxInvalidDataControllerOperation : public Exception {
public:
    using Exception::Exception;
};

[[noreturn]] void RaiseDataControllerError(const char* message);
