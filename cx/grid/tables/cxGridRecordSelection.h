#pragma once

#include "cxGridRecord.h"

#include "Input.h"

class TcxCustomGridTableController;

inline constexpr TShiftState SelectingModifiers = ssShift | ssCtrl | ssAlt;

// Selecting several records, where the view does and the user is in it, as keys and presses do it: one alone,
// with Ctrl one more or less, with Shift all from the last one that was chosen without it.
class TcxGridRecordSelection {
public:
    explicit TcxGridRecordSelection(TcxCustomGridTableController& controller) : Controller_(controller) {}

    void BeforeMove();               // by a key or a press
    void RecordLeft(bool isInPlace); // by whoever edited it; else it has been saved elsewhere
    // After the focus has moved
    void ByKey(int key, TShiftState shift);
    void ByPress(TShiftState shift);
    void ByRelease(TShiftState shift); // on the record that was pressed

    void SelectFocusedOnly(); // the others aren't any more

private:
    bool IsActive() const;
    void EnsureAnchor();
    void SetAnchor();
    void ToggleFocused();
    void SelectFromAnchor(bool keepOthers);

    TcxCustomGridTableController& Controller_;
    bool AnchorMoved_ = false; // since the key or the press
    int PressedRecord_ = -1;   // it was selected: what becomes of the others is seen at the release
};
