#include "PaintPanel.h"

#include "FormControls.h"
#include "Input.h"
#include "MessageQueue.h"

void TPaintPanel::Create(TComponent* owner) {
    TCustomControl::Create(owner);
    Viewer_ = static_cast<THTMLViewer*>(owner);
    SetControlStyle(ControlStyle() | csOpaque | csAcceptsControls);
    SetParentFont(false);
    SetParentBiDiMode(false); // pages are read from the left
}

void TPaintPanel::GetTabOrderList(std::vector<TWinControl*>& list) const {
    Viewer_->Document().TabStops();
    TCustomControl::GetTabOrderList(list);
}

void TPaintPanel::Paint() {
    TDeviceContext& context = Canvas().Context();
    const QRect drawn = context.DrawingRegion().boundingRect().translated(-context.Translation());
    Viewer_->PaintDocument(Canvas(), TRect::From(drawn).Intersected(ClientRect()));
}

void TPaintPanel::MouseDown(TMouseButton button, TShiftState shift, int x, int y) {
    if (shift.testFlag(ssDouble) && button == mbLeft && !Viewer_->IsNextClick(x, y))
        Viewer_->PanelDoubleClick(shift, x, y);
    else
        Viewer_->PanelMouseDown(button, shift & ~TShiftState(ssDouble), x, y);
}

void TPaintPanel::MouseMove(TShiftState shift, int x, int y) {
    Viewer_->PanelMouseMove(shift, x, y);
}

void TPaintPanel::MouseUp(TMouseButton button, TShiftState shift, int x, int y) {
    Viewer_->PanelMouseUp(button, shift, x, y);
}

void TPaintPanel::DragDrop(QObject* source, int x, int y) {
    Viewer_->OnDragDrop(Viewer_, source, x, y);
}

void TPaintPanel::DragOver(QObject* source, int x, int y, TDragState state, bool& accept) {
    accept = Viewer_->OnDragOver.Assigned();
    Viewer_->OnDragOver(Viewer_, source, x, y, state, accept);
}

// The host

void TViewerHost::Attempt(const std::function<void()>& act) {
    try {
        act();
    } catch (const std::exception&) {
        if (!Error_)
            Error_ = std::current_exception();
    }
}

TWinControl* TViewerHost::PaintPanel() {
    return Viewer_ ? Viewer_->Panel_ : nullptr;
}

TPoint TViewerHost::Scroll() {
    return Viewer_ ? Viewer_->ScrollPosition() : TPoint();
}

void TViewerHost::InvalidateDocument() {
    if (Viewer_)
        Viewer_->Panel_->Invalidate();
}

void TViewerHost::InvalidateArea(const TRect& area) {
    if (!Viewer_ || !Viewer_->Panel_->HandleAllocated())
        return;
    const TPoint scroll = Viewer_->ScrollPosition();
    const TRect shown = area.Moved(-scroll.X, -scroll.Y);
    ::Invalidate(Viewer_->Panel_->Handle(), &shown);
}

void TViewerHost::BackgroundChanged(TColor color) {
    if (!Viewer_)
        return;
    Viewer_->Panel_->SetColor(color);
    Viewer_->Invalidate(); // its border has this colour while the focus is elsewhere
}

void TViewerHost::Progress(int percent) {
    if (Viewer_ && !Viewer_->IsSilent_)
        Fire(&THTMLViewer::OnProgress, psRunning, percent);
}

QString TViewerHost::ExpandLinkName(const QString& name) {
    return Viewer_ ? Viewer_->ExpandLinkName(name) : QString();
}

// Handlers of requests for pictures get the name as the page has it. When the document itself is a picture,
// its name is complete already.
QString TViewerHost::ExpandPictureName(const QString& name) {
    const bool isWhole = Viewer_ && (Viewer_->OnBitmapRequest || Viewer_->OnImageRequest ||
                                     Viewer_->FileType_ == TDocumentType::Image);
    return isWhole ? name : ExpandLinkName(name);
}

void TViewerHost::ControlEntered(TFormControlObj& control) {
    if (!Viewer_)
        return;
    const bool isClicked = GetKeyState(VK_LBUTTON) || Viewer_->ClickedControl_ == &control; // so it is seen
    if (!isClicked)
        Viewer_->ShowPlace(control.DocPos);
}

void TViewerHost::LinkReached(const TFontObj& run) {
    const int position = run.Section.FirstPos + run.StartPos;
    const int top = Viewer_->Document().ReachAt(position).Top;
    if (top < Viewer_->VerticalPosition())
        Viewer_->ScrollTo(top);
    else
        Viewer_->ShowPlace(position);
}

void TViewerHost::FollowLinkLater(const TUrlTarget& link) {
    Viewer_->LinkToFollow_ = link;
    PostMessage(Viewer_->Handle(), THTMLViewer::vmFollowLink);
}

void TViewerHost::DocumentKeyDown(int& key, TShiftState shift) {
    if (Viewer_)
        Viewer_->KeyDown(key, shift);
}

bool TViewerHost::RequestBitmap(const QString& src, TBitmap*& bitmap, TColor& transparent) {
    if (!Viewer_ || !Viewer_->OnBitmapRequest)
        return false;
    Fire(&THTMLViewer::OnBitmapRequest, src, bitmap, transparent);
    return true;
}

bool TViewerHost::RequestImage(const QString& src, TMemoryStream*& stream) {
    if (!Viewer_ || !Viewer_->OnImageRequest)
        return false;
    Fire(&THTMLViewer::OnImageRequest, src, stream);
    return true;
}

bool TViewerHost::HandlesIncludes() {
    return Viewer_ && Viewer_->OnInclude;
}

QString TViewerHost::Include(const QString& command, const QStringList& parameters) {
    QString text;
    Fire(&THTMLViewer::OnInclude, command, parameters, text);
    return text;
}

bool TViewerHost::HandlesScripts() {
    return Viewer_ && Viewer_->OnScript;
}

void TViewerHost::Script(const QString& name, const QString& language, const QString& script) {
    Fire(&THTMLViewer::OnScript, name, language, script);
}

void TViewerHost::Meta(const QString& httpEquiv, const QString& name, const QString& content) {
    Fire(&THTMLViewer::OnMeta, httpEquiv, name, content);
    if (Viewer_)
        Viewer_->NoteRefresh(httpEquiv, content);
}

void TViewerHost::Link(const QString& rel, const QString& rev, const QString& href) {
    Fire(&THTMLViewer::OnLink, rel, rev, href);
}

void TViewerHost::Sound(const QString& src, int loop) {
    Fire(&THTMLViewer::OnSoundRequest, src, loop, false);
}

bool TViewerHost::RequestStyleSheet(const QString& href, TMemoryStream*& stream) {
    if (!Viewer_ || !Viewer_->OnhtStreamRequest)
        return false;
    Viewer_->OnhtStreamRequest(Viewer_, href, stream);
    return true;
}

bool TViewerHost::TakesSubmissions() {
    return Viewer_ && Viewer_->OnFormSubmit;
}

// OnFormSubmit is called by a message, after the handler of the click or key has returned: it may load
// another document.
void TViewerHost::Submit(TSubmission submission) {
    Viewer_->Submissions_.push_back(std::move(submission));
    PostMessage(Viewer_->Handle(), THTMLViewer::vmSubmit);
}

void TViewerHost::ObjectClick(TFormControlObj& control, const QString& text) {
    if (Viewer_)
        Viewer_->OnObjectClick(Viewer_, &control, text);
}

void TViewerHost::ObjectFocus(TFormControlObj& control, const QString& text) {
    if (Viewer_)
        Viewer_->OnObjectFocus(Viewer_, &control, text);
}

void TViewerHost::ObjectBlur(TFormControlObj& control, const QString& text) {
    if (Viewer_)
        Viewer_->OnObjectBlur(Viewer_, &control, text);
}

void TViewerHost::ObjectChange(TFormControlObj& control, const QString& text) {
    if (Viewer_)
        Viewer_->OnObjectChange(Viewer_, &control, text);
}

void TViewerHost::FileBrowse(TFormControlObj& control, QString& fileName) {
    if (Viewer_)
        Viewer_->OnFileBrowse(Viewer_, &control, fileName);
}

void TViewerHost::PanelCreate(const QString& name, const QString& type, const QString& src, ThvPanel& panel) {
    Fire(&THTMLViewer::OnPanelCreate, name, type, src, &panel);
}

void TViewerHost::PanelDestroy(ThvPanel& panel) {
    Fire(&THTMLViewer::OnPanelDestroy, &panel);
}
