#pragma once

#include "PaintPanel.h"

// The time in which a document is loaded or laid out anew. The viewer may be gone at the end.
class THTMLViewer::TLoading {
public:
    TLoading(THTMLViewer& viewer, int progressShare)
        : Viewer_(viewer), Guard_(&viewer), Document_(viewer.Viewed_) {
        viewer.Document().ProgressShare = progressShare;
        Viewer_.Processing_ = true;
        Tell(true);
        if (Goes())
            Viewer_.OnProgress(&viewer, psStarting, 0);
    }
    ~TLoading() {
        if (Goes())
            Viewer_.Formatting_ = false;
        if (Goes())
            Viewer_.OnProgress(&Viewer_, psEnding, 100);
        if (Goes()) {
            Viewer_.Processing_ = false;
            Tell(false);
        }
    }
    TLoading(const TLoading&) = delete;
    TLoading& operator=(const TLoading&) = delete;

    bool Goes() const { return !Guard_.Fired(); }

private:
    void Tell(bool isOn) {
        if (!Viewer_.IsLoading())
            Viewer_.OnProcessing(&Viewer_, isOn);
    }

    THTMLViewer& Viewer_;
    DestroyGuard Guard_;
    std::shared_ptr<TViewedDocument> Document_;
};
