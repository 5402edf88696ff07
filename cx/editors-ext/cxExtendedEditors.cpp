#include "cxExtendedEditors.h"

#include "cxButtons.h"
#include "cxEditKinds.h"
#include "cxLabel.h"
#include "cxRadioButton.h"
#include "cxRadioGroup.h"
#include "cxTrackBar.h"

namespace {

constexpr TcxResourceString LabelText{u"Label|Represents a Label"};
constexpr TcxResourceString RadioGroupText{u"RadioGroup|Represents a group of radio buttons"};
constexpr TcxResourceString TrackBarText{u"TrackBar|Represents a TrackBar"};

} // namespace

void InitExtendedEditors() {
    AddKind<TcxLabel, TcxLabelProperties>(LabelText);
    AddKind<TcxRadioGroup, TcxRadioGroupProperties>(RadioGroupText);
    AddKind<TcxTrackBar, TcxTrackBarProperties>(TrackBarText);
    RegisterClasses<TcxButton, TcxRadioButton>();
}

void DoneExtendedEditors() {
    DropKind<TcxTrackBarProperties>();
    DropKind<TcxRadioGroupProperties>();
    DropKind<TcxLabelProperties>();
}
