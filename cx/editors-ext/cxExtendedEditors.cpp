#include "cxExtendedEditors.h"

#include "cxEditKinds.h"
#include "cxLabel.h"
#include "cxTrackBar.h"

namespace {

constexpr TcxResourceString LabelText{u"Label|Represents a Label"};
constexpr TcxResourceString TrackBarText{u"TrackBar|Represents a TrackBar"};

} // namespace

void InitExtendedEditors() {
    AddKind<TcxLabel, TcxLabelProperties>(LabelText);
    AddKind<TcxTrackBar, TcxTrackBarProperties>(TrackBarText);
}

void DoneExtendedEditors() {
    DropKind<TcxTrackBarProperties>();
    DropKind<TcxLabelProperties>();
}
