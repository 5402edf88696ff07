#pragma once

#include "cxGridRecord.h"

#include "Input.h"

class TcxCustomGridTableController;

inline constexpr TShiftState SelectingModifiers = ssShift | ssCtrl | ssAlt;

// Selects records by keys and presses, in the focused view if it has MultiSelect: one alone, with Ctrl one
// more or less, with Shift all from the last one that was chosen without Shift.
class TcxGridRecordSelection {
public:
    explicit TcxGridRecordSelection(TcxCustomGridTableController& controller) : Controller_(controller) {}

    void BeforeMove();               // by a key or a press
    void RecordLeft(bool isInPlace); // false: saving has moved the record
    // After the focus has moved
    void ByKey(int key, TShiftState shift);
    void ByPress(TShiftState shift);
    void ByRelease(TShiftState shift); // on the record that was pressed

    void SelectFocusedOnly(); // deselects all others

private:
    bool IsActive() const;
    void EnsureAnchor();
    void SetAnchor();
    void ToggleFocused();
    void SelectFromAnchor(bool keepOthers);

    TcxCustomGridTableController& Controller_;
    bool AnchorMoved_ = false; // since the key or the press
    int PressedRecord_ = -1;   // already selected when pressed: the release decides about the others
};
