#include "Htmlview.h"

#include "DocumentForms.h"
#include "DocumentImages.h"
#include "FileNames.h"
#include "MessageQueue.h"
#include "PaintPanel.h"
#include "Readhtml.h"
#include "Screen.h"
#include "StyleProperties.h"
#include "URLSubs.h"
#include "ViewerLoading.h"

namespace {

constexpr qint64 LargestFile = 64'000'000;

// "name#place"
std::pair<QString, QString> SplitReference(const QString& reference) {
    const qsizetype at = reference.indexOf(QLatin1Char('#'));
    return at < 0 ? std::pair(reference, QString()) : std::pair(reference.left(at), reference.mid(at + 1));
}

// The pointer while something takes its time.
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

void THTMLViewer::Destroy() {
    Viewed_->Host.ViewerGoes();
    Document().DetachControls();
    if (!Processing_)
        Document().ClearDocument();
    Document().Images().Cache = nullptr; // whoever is still at work on the document does without
    TCustomControl::Destroy();
}

TSectionList& THTMLViewer::Document() const {
    return Viewed_->Document;
}

// Loading

void THTMLViewer::LoadFromLines(const QStringList& lines, const QString& reference) {
    QString source = lines.join(QLatin1String("\r\n"));
    if (!lines.isEmpty())
        source += QLatin1String("\r\n");
    const DestroyGuard guard(this);
    LoadFromString(source, reference);
    if (!guard.Fired())
        TellOfRefresh();
}

void THTMLViewer::LoadFromString(const QString& source, const QString& reference, TDocumentType type) {
    if (Processing_)
        return;
    const auto [name, destination] = SplitReference(reference);
    const TLoading loading(*this, 75);
    if (loading.Goes())
        ShowSource(loading, name.isEmpty() ? QString() : ExpandFileName(name), destination,
                   type == TDocumentType::Html ? type : TDocumentType::Text, source, std::nullopt);
}

void THTMLViewer::LoadFromFile(const QString& fileName) {
    LoadNamed(fileName, TDocumentType::Html);
}

void THTMLViewer::LoadImageFile(const QString& fileName) {
    LoadNamed(fileName, TDocumentType::Image);
}

void THTMLViewer::LoadNamed(const QString& name, TDocumentType type) {
    if (Processing_ || name.isEmpty())
        return;
    TDocumentHistory::PositionObj left = CurrentPosition();
    left.FormData = Document().Forms().CollectFormData();
    const DestroyGuard guard(this);
    LoadDocumentFile(name, type);
    if (!guard.Fired() && (left.FileName != CurrentFile_ || left.Type != int(FileType_)))
        PushHistory(std::move(left));
}

void THTMLViewer::LoadDocumentFile(const QString& reference, TDocumentType type) {
    const auto [name, destination] = SplitReference(reference);
    const DestroyGuard guard(this);
    {
        const TWaitCursor wait;
        const TLoading loading(*this, 75);
        if (!loading.Goes())
            return;
        if (!FileExists(name))
            throw EInOutError(QStringLiteral("Can't locate file: ") + name);
        QByteArray bytes;
        if (type != TDocumentType::Image) {
            TFileStream file(name, TFileMode::OpenRead);
            bytes = file.ReadBytes(std::min(file.Size(), LargestFile));
        }
        ShowSource(loading, ExpandFileName(name), destination, type, QString::fromUtf8(bytes), bytes);
    }
    if (!guard.Fired())
        TellOfRefresh();
}

// The bytes are those of a file, in whatever characters it has. They count unless a handler changes the text.
void THTMLViewer::ShowSource(const TLoading& loading, const QString& file, const QString& destination,
                             TDocumentType type, const QString& source,
                             const std::optional<QByteArray>& bytes) {
    const QString oldFile = std::exchange(CurrentFile_, file);
    FileType_ = type;
    if (!ResetForLoad())
        return;
    DocumentSource_ = source;
    QString text = source;
    OnParseBegin(this, text);
    if (!loading.Goes())
        return;
    const bool isText = !bytes || text != source;
    DocumentSource_ = text;

    const TDocumentSource read{isText ? text.toUtf8() : *bytes, isText};
    TDocumentInfo info;
    if (type == TDocumentType::Html)
        info = ReadHtmlDocument(read, Document());
    else if (type == TDocumentType::Text)
        ReadTextDocument(read, Document());
    else
        ReadImageDocument(file, Document());
    if (!loading.Goes())
        return;
    DocumentTitle_ = info.Title;
    Base_ = info.Base;
    FinishLoad();
    if (loading.Goes())
        ShowDestination(destination, oldFile);
}

// False: a handler has freed the viewer.
bool THTMLViewer::ResetForLoad() {
    const DestroyGuard guard(this);
    const std::shared_ptr<TViewedDocument> viewed = Viewed_;
    Formatting_ = true;
    RefreshDelay_ = 0;
    const bool focusIsInside = Panel_->ContainsControl(Screen().ActiveControl());
    viewed->Document.ClearDocument();
    if (!guard.Fired() && focusIsInside && CanFocus())
        SetFocus();
    if (guard.Fired())
        return false;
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
    OnSoundRequest(this, {}, 0, true);
    return !guard.Fired();
}

void THTMLViewer::FinishLoad() {
    const DestroyGuard guard(this);
    OnParseEnd(this);
    if (guard.Fired())
        return;
    Document().Images().LoadBackgroundImage();
    if (!guard.Fired())
        LayoutDocument();
    if (!guard.Fired())
        FlagVisitedLinks();
}

// The place that was asked for; else the top, unless the same document was loaded again.
void THTMLViewer::ShowDestination(const QString& destination, const QString& oldFile) {
    Formatting_ = false;
    if (!ScrollToAnchor(destination) && (CurrentFile_.isEmpty() || CurrentFile_ != oldFile)) {
        ScrollTo(0);
        HorizontalBar_->SetPosition(0);
    }
    PlaceControls();
    Panel_->Invalidate();
}

void THTMLViewer::TellOfRefresh() {
    if (RefreshDelay_ > 0)
        OnMetaRefresh(this, RefreshDelay_, RefreshURL_);
}

void THTMLViewer::HandleMeta(const QString& httpEquiv, const QString& name, const QString& content) {
    const DestroyGuard guard(this);
    OnMeta(this, httpEquiv, name, content);
    if (guard.Fired() || !OnMetaRefresh ||
        httpEquiv.compare(QLatin1String("refresh"), Qt::CaseInsensitive) != 0)
        return;
    bool isNumber = false;
    const int delay = content.section(QLatin1Char(';'), 0, 0).trimmed().toInt(&isNumber);
    if (!isNumber || delay < 0)
        return;
    RefreshDelay_ = std::max(1, delay);
    const qsizetype url = content.indexOf(QLatin1String("url="), 0, Qt::CaseInsensitive);
    RefreshURL_ = url < 0 ? QString() : content.mid(url + 4);
}

void THTMLViewer::Clear() {
    if (Processing_)
        return;
    HoverTimer_->SetEnabled(false);
    if (!ResetForLoad())
        return;
    Formatting_ = false;
    ImageCache_.Clear();
    Base_.clear();
    DocumentTitle_.clear();
    DocumentSize_ = {};
    UpdateScrollBars();
    Invalidate();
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
    if (std::exchange(BorderStyle_, style) == style)
        return;
    Reformat();
    Invalidate();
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
    if (std::exchange(ScrollBars_, style) != style && !IsLoading() && HandleAllocated())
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
    Document().SetLinksActive(options.testFlag(htOverLinksActive));
    Document().ShowDummyCaret = options.testFlag(htShowDummyCaret);
    if (!IsLoading() && HandleAllocated())
        Reformat();
}

// Messages to itself

void THTMLViewer::WndProc(TMessage& message) {
    if (message.Msg == vmFollowLink) {
        FollowLink();
    } else if (message.Msg == vmSubmit) {
        if (Submissions_.empty())
            return;
        const TSubmission submission = std::move(Submissions_.front());
        Submissions_.erase(Submissions_.begin());
        OnFormSubmit(this, submission.Action, submission.Target, submission.EncType, submission.Method,
                     submission.Results);
    } else {
        TCustomControl::WndProc(message);
    }
}
