#pragma once

#include "DocumentPanels.h"
#include "DocumentRoot.h"
#include "Htmlview.h"

// Shows the document and is the parent of the controls in it.
class TPaintPanel final : public TCustomControl {
    Q_OBJECT

public:
    void Create(TComponent* owner) override;

    void GetTabOrderList(std::vector<TWinControl*>& list) const override;

protected:
    void Paint() override;
    void MouseDown(TMouseButton button, TShiftState shift, int x, int y) override;
    void MouseMove(TShiftState shift, int x, int y) override;
    void MouseUp(TMouseButton button, TShiftState shift, int x, int y) override;
    void DragDrop(QObject* source, int x, int y) override;
    void DragOver(QObject* source, int x, int y, TDragState state, bool& accept) override;

private:
    THTMLViewer* Viewer_ = nullptr;
};

// What a mouse button was pressed on. The click belongs to it, even if the mouse has moved a little or
// something else lies there by then.
struct THTMLViewer::TPress {
    TMouseButton Button;
    TPoint Point; // of the panel
    TLinkHit Link;
    TObjectHit Object;
    QString Word;
    bool HasMoved = false; // by Metrics().DragThreshold or more
};

// The viewer as its document sees it, for as long as there is one: a handler may free the viewer while the
// document is being read.
class TViewerHost final : public IDocumentHost {
public:
    explicit TViewerHost(THTMLViewer& viewer) : Viewer_(&viewer) {}

    void ViewerGoes() { Viewer_ = nullptr; }

    // Calls an event. An exception of its handler must not leave the document incomplete: the first one is
    // kept until TakeError.
    template <class... TParameters, class... TArguments>
    void Fire(TEvent<TParameters...> THTMLViewer::*event, TArguments&&... arguments) {
        Attempt([&] {
            if (Viewer_)
                (Viewer_->*event)(Viewer_, std::forward<TArguments>(arguments)...);
        });
    }
    void Attempt(const std::function<void()>& act);
    std::exception_ptr TakeError() { return std::exchange(Error_, nullptr); }

    bool HasFailed() const override { return bool(Error_); }
    TWinControl* PaintPanel() override;
    TPoint Scroll() override;
    void InvalidateDocument() override;
    void InvalidateArea(const TRect& area) override;
    void BackgroundChanged(TColor color) override;
    void Progress(int percent) override;
    QString ExpandLinkName(const QString& name) override;
    QString ExpandPictureName(const QString& name) override;
    void ControlEntered(TFormControlObj& control) override;
    void LinkReached(const TFontObj& run) override;
    void FollowLinkLater(const TUrlTarget& link) override;
    void DocumentKeyDown(int& key, TShiftState shift) override;
    bool RequestBitmap(const QString& src, TBitmap*& bitmap, TColor& transparent) override;
    bool RequestImage(const QString& src, TMemoryStream*& stream) override;
    bool HandlesIncludes() override;
    QString Include(const QString& command, const QStringList& parameters) override;
    bool HandlesScripts() override;
    void Script(const QString& name, const QString& language, const QString& script) override;
    void Meta(const QString& httpEquiv, const QString& name, const QString& content) override;
    void Link(const QString& rel, const QString& rev, const QString& href) override;
    void Sound(const QString& src, int loop) override;
    bool RequestStyleSheet(const QString& href, TMemoryStream*& stream) override;
    bool TakesSubmissions() override;
    void Submit(TSubmission submission) override;
    void ObjectClick(TFormControlObj& control, const QString& text) override;
    void ObjectFocus(TFormControlObj& control, const QString& text) override;
    void ObjectBlur(TFormControlObj& control, const QString& text) override;
    void ObjectChange(TFormControlObj& control, const QString& text) override;
    void FileBrowse(TFormControlObj& control, QString& fileName) override;
    void PanelCreate(const QString& name, const QString& type, const QString& src, ThvPanel& panel) override;
    void PanelDestroy(ThvPanel& panel) override;

private:
    THTMLViewer* Viewer_;
    std::exception_ptr Error_;
};

// The document with its host. They live as long as any code works on them, even when the viewer has gone.
class TViewedDocument {
public:
    explicit TViewedDocument(THTMLViewer& viewer) : Host(viewer), Document(Host) {}

    TViewerHost Host;
    TSectionList Document;
};
