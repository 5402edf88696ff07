#pragma once

#include "Handlers.h"
#include "Htmlview.h"

// All events of the viewer that the function answers, or that the variable points to.
template <class TPointer>
std::vector<THandledEvent> ViewerEvents(const TPointer& viewer) {
    using T = THTMLViewer;
    return {
        EventOf(viewer, "OnHotSpotCovered", &T::OnHotSpotCovered),
        EventOf(viewer, "OnHotSpotClick", &T::OnHotSpotClick),
        EventOf(viewer, "OnBitmapRequest", &T::OnBitmapRequest),
        EventOf(viewer, "OnImageRequest", &T::OnImageRequest),
        EventOf(viewer, "OnScript", &T::OnScript),
        EventOf(viewer, "OnFormSubmit", &T::OnFormSubmit),
        EventOf(viewer, "OnHistoryChange", &T::OnHistoryChange),
        EventOf(viewer, "OnProgress", &T::OnProgress),
        EventOf(viewer, "OnProcessing", &T::OnProcessing),
        EventOf(viewer, "OnInclude", &T::OnInclude),
        EventOf(viewer, "OnSoundRequest", &T::OnSoundRequest),
        EventOf(viewer, "OnMeta", &T::OnMeta),
        EventOf(viewer, "OnLink", &T::OnLink),
        EventOf(viewer, "OnMetaRefresh", &T::OnMetaRefresh),
        EventOf(viewer, "OnImageClick", &T::OnImageClick),
        EventOf(viewer, "OnImageOver", &T::OnImageOver),
        EventOf(viewer, "OnRightClick", &T::OnRightClick),
        EventOf(viewer, "OnMouseDouble", &T::OnMouseDouble),
        EventOf(viewer, "OnFileBrowse", &T::OnFileBrowse),
        EventOf(viewer, "OnObjectClick", &T::OnObjectClick),
        EventOf(viewer, "OnObjectFocus", &T::OnObjectFocus),
        EventOf(viewer, "OnObjectBlur", &T::OnObjectBlur),
        EventOf(viewer, "OnObjectChange", &T::OnObjectChange),
        EventOf(viewer, "OnPanelCreate", &T::OnPanelCreate),
        EventOf(viewer, "OnPanelDestroy", &T::OnPanelDestroy),
        EventOf(viewer, "OnhtStreamRequest", &T::OnhtStreamRequest),
        EventOf(viewer, "OnParseBegin", &T::OnParseBegin),
        EventOf(viewer, "OnParseEnd", &T::OnParseEnd),
        EventOf(viewer, "OnMouseDown", &T::OnMouseDown),
        EventOf(viewer, "OnMouseMove", &T::OnMouseMove),
        EventOf(viewer, "OnMouseUp", &T::OnMouseUp),
        EventOf(viewer, "OnMouseWheel", &T::OnMouseWheel),
        EventOf(viewer, "OnMouseWheelDown", &T::OnMouseWheelDown),
        EventOf(viewer, "OnKeyDown", &T::OnKeyDown),
        EventOf(viewer, "OnEnter", &T::OnEnter),
        EventOf(viewer, "OnExit", &T::OnExit),
        EventOf(viewer, "OnResize", &T::OnResize),
    };
}
