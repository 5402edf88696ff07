#include "cxExtendedEditors.h"

#include "cxEditKinds.h"
#include "cxTrackBar.h"

namespace {

constexpr TcxResourceString TrackBarText{u"TrackBar|Represents a TrackBar"};

} // namespace

void InitExtendedEditors() {
    AddKind<TcxTrackBar, TcxTrackBarProperties>(TrackBarText);
}

void DoneExtendedEditors() {
    DropKind<TcxTrackBarProperties>();
}
