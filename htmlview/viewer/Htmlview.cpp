#include "Htmlview.h"

#include "Charsets.h"
#include "DocumentForms.h"
#include "DocumentImages.h"
#include "FileNames.h"
#include "FormText.h"
#include "Guards.h"
#include "MessageQueue.h"
#include "PaintPanel.h"
#include "Readhtml.h"
#include "Screen.h"
#include "URLSubs.h"

namespace {

constexpr qint64 LargestFile = 64'000'000;

// The "#" may belong to the file's own name.
TReference ReferenceToFile(const QString& name) {
    return FileExists(name) ? TReference{name, {}} : TReference::From(name);
}

// Shows the hour-glass pointer while it lives.
class TWaitCursor {
public:
    TWaitCursor() : Before_(Screen().Cursor()) { Screen().SetCursor(crHourGlass); }
    ~TWaitCursor() { Screen().SetCursor(Before_); }
    TWaitCursor(const TWaitCursor&) = delete;
    TWaitCursor& operator=(const TWaitCursor&) = delete;

private:
    TCursor Before_;
};

} // namespace

THTMLViewer::THTMLViewer() : Viewed_(std::make_shared<TViewedDocument>(*this)) {}
THTMLViewer::~THTMLViewer() = default;

void THTMLViewer::Create(TComponent* owner) {
    TCustomControl::Create(owner);
    SetControlStyle(ControlStyle() | csAcceptsControls);
    Panel_ = New<TPaintPanel>(this);
    Panel_->SetColor(DefBackground_);
    Panel_->SetCursor(crArrow);
    Panel_->SetParent(this);
    const auto addBar = [this](TScrollBarKind kind, int smallChange) {
        auto* bar = New<TScrollBar>(this);
        bar->SetKind(kind);
        bar->SetVisible(false);
        bar->SetTabStop(false);
        bar->SmallChange = smallChange;
        bar->OnChange = [this](QObject*) { Scrolled(); };
        bar->SetParent(this);
        return bar;
    };
    VerticalBar_ = addBar(sbVertical, 16);
    HorizontalBar_ = addBar(sbHorizontal, 15);

    const auto addTimer = [this](int interval, void (THTMLViewer::*tick)()) {
        auto* timer = New<TTimer>(this);
        timer->SetEnabled(false);
        timer->SetInterval(interval);
        timer->OnTimer = [this, tick](QObject*) { (this->*tick)(); };
        return timer;
    };
    HoverTimer_ = addTimer(200, &THTMLViewer::HoverTimerTick);
    ScrollTimer_ = addTimer(100, &THTMLViewer::AutoScroll);
    ImageCache_.ResizeCache(ImageCacheCount_);
    Document().Images().Cache = &ImageCache_;
    SetBounds(0, 0, 150, 150);
}

void THTMLViewer::DefineProperties(TFormFiler& filer) {
    TCustomControl::DefineProperties(filer);
    filer.SkipProperties({"OnPrintHTMLHeader", "OnPrintHTMLFooter", "OnPanelPrint"}); // nothing is printed
}

void THTMLViewer::Destroy() {
    const std::shared_ptr<TViewedDocument> viewed = Viewed_;
    const bool isAtWork = std::exchange(Processing_, true);
    if (!isAtWork)
        viewed->Document.ClosePanels();
    viewed->Host.ViewerGoes();
    viewed->Document.DetachControls();
    if (!isAtWork)
        viewed->Document.ClearDocument();
    viewed->Document.Images().Cache = nullptr; // the cache goes before a document that is still in use
    TCustomControl::Destroy();
}

TSectionList& THTMLViewer::Document() const {
    return Viewed_->Document;
}

// Loading

// Calls `act`, which reads or lays out the document, between the events that tell of the work. No other load
// can begin meanwhile. Handlers may free the viewer; an exception of theirs is raised again at the end.
void THTMLViewer::Process(int progressShare, const std::function<void()>& act) {
    const std::shared_ptr<TViewedDocument> viewed = Viewed_;
    TViewerHost& host = viewed->Host;
    const DestroyGuard guard(this);
    const auto tell = [&](bool isOn) {
        Processing_ = isOn;
        if (!IsLoading())
            host.Fire(&THTMLViewer::OnProcessing, isOn);
    };
    viewed->Document.ProgressShare = progressShare;
    tell(true);
    host.Fire(&THTMLViewer::OnProgress, psStarting, 0);
    if (!guard.Fired() && !host.HasFailed())
        host.Attempt(act);
    if (!guard.Fired())
        Formatting_ = false;
    host.Fire(&THTMLViewer::OnProgress, psEnding, 100);

    const std::exception_ptr error = host.TakeError();
    if (!guard.Fired())
        tell(false);
    if (!guard.Fired())
        LayOutForFinalRoom();
    const std::exception_ptr lastError = host.TakeError();
    if (error || lastError)
        std::rethrow_exception(error ? error : lastError);
}

void THTMLViewer::LoadFromLines(const QStringList& lines, const QString& reference) {
    QString source = lines.join(QLatin1String("\r\n"));
    if (!lines.isEmpty())
        source += QLatin1String("\r\n");
    WhileAlive(
        this, [&] { LoadFromString(source, reference); }, [&] { TellOfRefresh(); });
}

void THTMLViewer::LoadFromString(const QString& source, const QString& reference, TDocumentType type) {
    if (Processing_)
        return;
    const auto page = TReference::From(reference);
    Process(75, [&] {
        ShowSource(page.Name.isEmpty() ? QString() : ExpandFileName(page.Name), page.Place,
                   type == TDocumentType::Html ? type : TDocumentType::Text, source, std::nullopt);
    });
}

void THTMLViewer::LoadFromFile(const QString& fileName) {
    LoadNamed(ReferenceToFile(fileName), TDocumentType::Html);
}

void THTMLViewer::LoadImageFile(const QString& fileName) {
    LoadNamed(ReferenceToFile(fileName), TDocumentType::Image);
}

void THTMLViewer::LoadNamed(const TReference& page, TDocumentType type) {
    if (Processing_ || (page.Name.isEmpty() && page.Place.isEmpty()))
        return;
    TDocumentHistory::PositionObj left = CurrentPosition();
    left.FormData = Document().Forms().CollectFormData();
    const DestroyGuard guard(this);
    LoadDocumentFile(page, type);
    if (!guard.Fired() && (left.FileName != CurrentFile_ || left.Type != int(FileType_)))
        PushHistory(std::move(left));
}

void THTMLViewer::LoadDocumentFile(const TReference& page, TDocumentType type) {
    const auto load = [&] {
        const TWaitCursor wait;
        Process(75, [&] {
            if (!FileExists(page.Name))
                throw EInOutError(QStringLiteral("Can't locate file: ") + page.Name);
            QByteArray bytes;
            if (type != TDocumentType::Image) {
                TFileStream file(page.Name, TFileMode::OpenRead);
                bytes = file.ReadBytes(std::min(file.Size(), LargestFile));
            }
            ShowSource(ExpandFileName(page.Name), page.Place, type, TextOfPage(bytes, CharSet), bytes);
        });
    };
    WhileAlive(this, load, [&] { TellOfRefresh(); });
}

// `bytes` are those of the file that `source` was decoded from. The document is read from them, unless a
// handler of OnParseBegin changes the text.
void THTMLViewer::ShowSource(const QString& file, const QString& destination, TDocumentType type,
                             const QString& source, const std::optional<QByteArray>& bytes) {
    TViewerHost& host = Viewed_->Host; // Process keeps it alive
    QString oldFile;
    QString text = source;
    WhileAlive(
        this, [&] { TakeFocusFromPage(); },
        [&] {
            oldFile = std::exchange(CurrentFile_, file);
            FileType_ = type;
            ResetDocument();
        },
        [&] {
            if (type != TDocumentType::Image)
                StopSound();
        },
        [&] {
            DocumentSource_ = source;
            host.Fire(&THTMLViewer::OnParseBegin, text);
        },
        [&] {
            DocumentSource_ = text;
            const bool isText = !bytes || text != source;
            ReadDocument({isText ? text.toUtf8() : *bytes, isText});
        },
        [&] { host.Fire(&THTMLViewer::OnParseEnd); }, [&] { Document().Images().LoadBackgroundImage(); },
        [&] {
            FlagVisitedLinks(); // their letters may need more room
            LayoutDocument();
        },
        [&] { ShowDestination(destination, oldFile); });
}

// If the focused control raises an exception on its exit, it keeps the focus, and the old page stays.
void THTMLViewer::TakeFocusFromPage() {
    TForm* form = GetParentForm(this);
    if (form && form->ActiveControl() && Panel_->ContainsControl(form->ActiveControl()) && CanFocus())
        form->SetActiveControl(this);
}

void THTMLViewer::ResetDocument() {
    const std::shared_ptr<TViewedDocument> viewed = Viewed_;
    const DestroyGuard guard(this);
    Formatting_ = true;
    RefreshDelay_ = 0;
    Base_.clear(); // the new page is read from where it stands
    ++Page_;
    Press_.reset(); // a press in the old page must not click a link in the new one
    LinkToFollow_.reset();
    Selecting_ = false;
    ReadTop_ = -1;
    viewed->Document.ClearDocument();
    if (guard.Fired())
        return;
    ImageCache_.AgeEntries();

    TDocumentDefaults defaults;
    defaults.FontName = DefFontName;
    defaults.PreFontName = DefPreFontName_;
    defaults.FontSize = DefFontSize;
    defaults.MarginWidth = MarginWidth;
    defaults.MarginHeight = MarginHeight;
    defaults.Charset = CharSet;
    defaults.UnderlineLinks = !Options_.testFlag(htNoLinkUnderline);
    defaults.LinksActive = Options_.testFlag(htOverLinksActive);
    defaults.TextColor = DefFontColor;
    defaults.LinkColor = DefHotSpotColor_;
    defaults.VisitedColor = DefVisitedLinkColor_;
    defaults.HoverColor = DefOverLinkColor_;
    defaults.Background = DefBackground_;
    Document().ApplyDefaults(defaults);
    Document().ShowDummyCaret = Options_.testFlag(htShowDummyCaret);
    CaretPosition_ = 0;
    MouseDownPosition_ = -1;
}

void THTMLViewer::ReadDocument(const TDocumentSource& source) {
    const DestroyGuard guard(this);
    TDocumentInfo info;
    if (FileType_ == TDocumentType::Html)
        info = ReadHtmlDocument(source, Document());
    else if (FileType_ == TDocumentType::Text)
        ReadTextDocument(source, Document());
    else
        ReadImageDocument(CurrentFile_, Document());
    if (guard.Fired())
        return;
    DocumentTitle_ = info.Title;
    Base_ = info.Base;
}

// Scrolls to the place that was asked for, else to the top. A document that is loaded again stays where it
// was.
void THTMLViewer::ShowDestination(const QString& destination, const QString& oldFile) {
    if (!ScrollToAnchor(destination) && (CurrentFile_.isEmpty() || CurrentFile_ != oldFile)) {
        ScrollTo(0);
        HorizontalBar_->SetPosition(0);
    }
    Formatting_ = false;
    Panel_->Invalidate();
    PlaceControls();
}

void THTMLViewer::TellOfRefresh() {
    if (RefreshDelay_ > 0)
        OnMetaRefresh(this, RefreshDelay_, RefreshURL_);
}

void THTMLViewer::NoteRefresh(const QString& httpEquiv, const QString& content) {
    if (!OnMetaRefresh || httpEquiv.compare(QLatin1String("refresh"), Qt::CaseInsensitive) != 0)
        return;
    bool isNumber = false;
    const int delay = content.section(QLatin1Char(';'), 0, 0).trimmed().toInt(&isNumber);
    if (!isNumber || delay < 0)
        return;
    RefreshDelay_ = std::max(1, delay);
    const qsizetype url = content.indexOf(QLatin1String("url="), 0, Qt::CaseInsensitive);
    RefreshURL_ = url < 0 ? QString() : content.mid(url + 4);
}

void THTMLViewer::StopSound() {
    Viewed_->Host.Fire(&THTMLViewer::OnSoundRequest, QString(), 0, true);
}

void THTMLViewer::Clear() {
    if (Processing_)
        return;
    const std::shared_ptr<TViewedDocument> viewed = Viewed_;
    const TcxHeldValue processing(this, Processing_, true);
    const auto showNothing = [&] {
        Formatting_ = false;
        ImageCache_.Clear();
        DocumentTitle_.clear();
        DocumentSize_ = {};
        UpdateScrollBars();
        Panel_->Invalidate();
    };
    viewed->Host.Attempt([&] {
        WhileAlive(
            this, [&] { TakeFocusFromPage(); }, [&] { ResetDocument(); }, [&] { StopSound(); }, showNothing);
    });
    if (const std::exception_ptr error = viewed->Host.TakeError())
        std::rethrow_exception(error);
}

// Properties

bool THTMLViewer::ViewImages() const {
    return Document().Images().ShowImages;
}

void THTMLViewer::SetViewImages(bool viewImages) {
    if (Processing_ || viewImages == ViewImages())
        return;
    Document().Images().ShowImages = viewImages;
    const TWaitCursor wait;
    Reformat();
}

void THTMLViewer::SetDefBackground(TColor color) {
    if (Processing_)
        return;
    DefBackground_ = color;
    Document().SetBackgroundColor(color);
}

void THTMLViewer::SetBorderStyle(THTMLBorderStyle style) {
    if (std::exchange(BorderStyle_, style) != style)
        WhileAlive(
            this, [&] { Reformat(); }, [&] { Invalidate(); });
}

int THTMLViewer::HistoryMaxCount() const {
    return History_.MaxCount();
}

void THTMLViewer::SetHistoryMaxCount(int count) {
    if (count < 0 || count == History_.MaxCount())
        return;
    const bool isCleared = count < History_.MaxCount() && History_.Clear();
    History_.SetMaxCount(count);
    if (isCleared)
        OnHistoryChange(this);
}

void THTMLViewer::SetDefPreFontName(const QString& name) {
    if (name.compare(DefPreFontName_, Qt::CaseInsensitive) != 0)
        DefPreFontName_ = name;
}

void THTMLViewer::SetDefHotSpotColor(TColor color) {
    DefHotSpotColor_ = color;
}

void THTMLViewer::SetDefVisitedLinkColor(TColor color) {
    DefVisitedLinkColor_ = color;
}

void THTMLViewer::SetDefOverLinkColor(TColor color) {
    DefOverLinkColor_ = color;
}

int THTMLViewer::VisitedMaxCount() const {
    return Visited_.MaxCount();
}

void THTMLViewer::SetVisitedMaxCount(int count) {
    Visited_.SetMaxCount(count);
    if (Visited_.MaxCount() > 0)
        return;
    for (TFontObj* run : Document().Links.Runs())
        run->SetVisited(false);
    Panel_->Invalidate();
}

void THTMLViewer::SetImageCacheCount(int count) {
    ImageCacheCount_ = std::clamp(count, 0, 20);
    ImageCache_.ResizeCache(ImageCacheCount_);
}

void THTMLViewer::SetNoSelect(bool noSelect) {
    NoSelect_ = noSelect;
    if (noSelect)
        Select(0, 0);
}

void THTMLViewer::SetScrollBars(TScrollStyle style) {
    if (std::exchange(ScrollBars_, style) != style && !IsLoading())
        Reformat();
}

void THTMLViewer::SetServerRoot(const QString& folder) {
    ServerRoot_ = folder.trimmed();
    if (ServerRoot_.endsWith(QLatin1Char('\\')))
        ServerRoot_.chop(1);
}

void THTMLViewer::SetPrintScale(double scale) {
    PrintScale_ = std::clamp(scale, 0.25, 4.0);
}

void THTMLViewer::SethtOptions(ThtmlViewerOptions options) {
    Options_ = options;
    Document().CancelHover(); // the link under the mouse would keep its colour
    Document().SetLinksActive(options.testFlag(htOverLinksActive));
    Document().ShowDummyCaret = options.testFlag(htShowDummyCaret);
    if (!IsLoading())
        Reformat();
}

// Messages to itself

void THTMLViewer::WndProc(TMessage& message) {
    if (message.Msg == vmFollowLink) {
        if (const auto link = std::exchange(LinkToFollow_, std::nullopt))
            FollowLink(*link);
    } else if (message.Msg == vmSubmit) {
        const TSubmission submission = std::move(Submissions_.front());
        Submissions_.erase(Submissions_.begin());
        OnFormSubmit(this, submission.Action, submission.Target, submission.EncType, submission.Method,
                     submission.Results);
    } else {
        TCustomControl::WndProc(message);
    }
}
