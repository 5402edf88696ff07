#pragma once

#include "ImageCache.h"
#include "Memos.h"
#include "Panels.h"
#include "ScrollBars.h"
#include "Timers.h"
#include "ViewerEvents.h"
#include "VisitedLinks.h"

#include <memory>

class TFontObj;
class TPaintPanel;
class TSectionList;
class TViewedDocument;
struct TDocumentSource;
struct TReference;
struct TSubmission;

namespace Htmlview {
Q_NAMESPACE

enum THTMLBorderStyle { htFocused, htNone, htSingle };
Q_ENUM_NS(THTMLBorderStyle)

enum htOptionEnum {
    htOverLinksActive = 1,
    htNoLinkUnderline = 2,
    htPrintTableBackground = 4,
    htPrintBackground = 8,
    htPrintMonochromeBlack = 16,
    htShowDummyCaret = 32,
    htShowVScroll = 64
};
Q_DECLARE_FLAGS(ThtmlViewerOptions, htOptionEnum)
Q_FLAG_NS(ThtmlViewerOptions)
Q_DECLARE_OPERATORS_FOR_FLAGS(ThtmlViewerOptions)
} // namespace Htmlview
using namespace Htmlview;

enum class TDocumentType { Html, Text, Image };

// Shows one document: HTML, plain text or a picture.
class THTMLViewer : public TCustomControl {
    Q_OBJECT
    Q_PROPERTY(bool ViewImages READ ViewImages WRITE SetViewImages)
    Q_PROPERTY(Colors::TColor DefBackground READ DefBackground WRITE SetDefBackground)
    Q_PROPERTY(Htmlview::THTMLBorderStyle BorderStyle READ BorderStyle WRITE SetBorderStyle)
    Q_PROPERTY(int HistoryMaxCount READ HistoryMaxCount WRITE SetHistoryMaxCount)
    Q_PROPERTY(QString DefFontName MEMBER DefFontName)
    Q_PROPERTY(QString DefPreFontName READ DefPreFontName WRITE SetDefPreFontName)
    Q_PROPERTY(int DefFontSize MEMBER DefFontSize)
    Q_PROPERTY(Colors::TColor DefFontColor MEMBER DefFontColor)
    Q_PROPERTY(Colors::TColor DefHotSpotColor READ DefHotSpotColor WRITE SetDefHotSpotColor)
    Q_PROPERTY(Colors::TColor DefVisitedLinkColor READ DefVisitedLinkColor WRITE SetDefVisitedLinkColor)
    Q_PROPERTY(Colors::TColor DefOverLinkColor READ DefOverLinkColor WRITE SetDefOverLinkColor)
    Q_PROPERTY(int VisitedMaxCount READ VisitedMaxCount WRITE SetVisitedMaxCount)
    Q_PROPERTY(int ImageCacheCount READ ImageCacheCount WRITE SetImageCacheCount)
    Q_PROPERTY(bool NoSelect READ NoSelect WRITE SetNoSelect)
    Q_PROPERTY(Memos::TScrollStyle ScrollBars READ ScrollBars WRITE SetScrollBars)
    Q_PROPERTY(int CharSet MEMBER CharSet)
    Q_PROPERTY(int MarginHeight MEMBER MarginHeight)
    Q_PROPERTY(int MarginWidth MEMBER MarginWidth)
    Q_PROPERTY(QString ServerRoot READ ServerRoot WRITE SetServerRoot)
    Q_PROPERTY(double PrintMarginLeft MEMBER PrintMarginLeft)
    Q_PROPERTY(double PrintMarginRight MEMBER PrintMarginRight)
    Q_PROPERTY(double PrintMarginTop MEMBER PrintMarginTop)
    Q_PROPERTY(double PrintMarginBottom MEMBER PrintMarginBottom)
    Q_PROPERTY(double PrintScale READ PrintScale WRITE SetPrintScale)
    Q_PROPERTY(Htmlview::ThtmlViewerOptions htOptions READ htOptions WRITE SethtOptions)
    Q_PROPERTY(THotSpotEvent OnHotSpotCovered MEMBER OnHotSpotCovered)
    Q_PROPERTY(THotSpotClickEvent OnHotSpotClick MEMBER OnHotSpotClick)
    Q_PROPERTY(TGetBitmapEvent OnBitmapRequest MEMBER OnBitmapRequest)
    Q_PROPERTY(TGetImageEvent OnImageRequest MEMBER OnImageRequest)
    Q_PROPERTY(TScriptEvent OnScript MEMBER OnScript)
    Q_PROPERTY(TFormSubmitEvent OnFormSubmit MEMBER OnFormSubmit)
    Q_PROPERTY(TNotifyEvent OnHistoryChange MEMBER OnHistoryChange)
    Q_PROPERTY(TProgressEvent OnProgress MEMBER OnProgress)
    Q_PROPERTY(TProcessingEvent OnProcessing MEMBER OnProcessing)
    Q_PROPERTY(TIncludeEvent OnInclude MEMBER OnInclude)
    Q_PROPERTY(TSoundEvent OnSoundRequest MEMBER OnSoundRequest)
    Q_PROPERTY(TMetaEvent OnMeta MEMBER OnMeta)
    Q_PROPERTY(TLinkEvent OnLink MEMBER OnLink)
    Q_PROPERTY(TMetaRefreshEvent OnMetaRefresh MEMBER OnMetaRefresh)
    Q_PROPERTY(TImageClickEvent OnImageClick MEMBER OnImageClick)
    Q_PROPERTY(TImageOverEvent OnImageOver MEMBER OnImageOver)
    Q_PROPERTY(TRightClickEvent OnRightClick MEMBER OnRightClick)
    Q_PROPERTY(TMouseEvent OnMouseDouble MEMBER OnMouseDouble)
    Q_PROPERTY(TFileBrowseEvent OnFileBrowse MEMBER OnFileBrowse)
    Q_PROPERTY(TObjectEvent OnObjectClick MEMBER OnObjectClick)
    Q_PROPERTY(TObjectEvent OnObjectFocus MEMBER OnObjectFocus)
    Q_PROPERTY(TObjectEvent OnObjectBlur MEMBER OnObjectBlur)
    Q_PROPERTY(TObjectEvent OnObjectChange MEMBER OnObjectChange)
    Q_PROPERTY(TPanelCreateEvent OnPanelCreate MEMBER OnPanelCreate)
    Q_PROPERTY(TPanelEvent OnPanelDestroy MEMBER OnPanelDestroy)
    Q_PROPERTY(TStreamRequestEvent OnhtStreamRequest MEMBER OnhtStreamRequest)
    Q_PROPERTY(TParseEvent OnParseBegin MEMBER OnParseBegin)
    Q_PROPERTY(TNotifyEvent OnParseEnd MEMBER OnParseEnd)
    Q_PROPERTY(TPagePrinted OnPrintHeader MEMBER OnPrintHeader)
    Q_PROPERTY(TPagePrinted OnPrintFooter MEMBER OnPrintFooter)

public:
    Q_INVOKABLE THTMLViewer();
    ~THTMLViewer() override;
    void Create(TComponent* owner) override;
    void DefineProperties(TFormFiler& filer) override;
    void SetAutoSize(bool) override {} // it scrolls its content

    // Loading. The part of a reference after "#" is the name of the place that is shown first. While a
    // document is being loaded nothing else is.
    void LoadFromLines(const QStringList& lines, const QString& reference);
    void LoadFromString(const QString& source, const QString& reference,
                        TDocumentType type = TDocumentType::Html);
    void LoadFromFile(const QString& fileName); // raises EInOutError and keeps the old document
    void LoadImageFile(const QString& fileName);
    virtual void Clear();
    bool Processing() const { return Processing_; }

    const QString& CurrentFile() const { return CurrentFile_; }
    const QString& DocumentTitle() const { return DocumentTitle_; }
    const QString& DocumentSource() const { return DocumentSource_; }

    // Places
    bool ScrollToAnchor(const QString& name);
    void ScrollTo(int y);
    int VerticalPosition() const;
    void SetVerticalPosition(int y);
    qint64 DocumentPosition() const; // survives a new layout
    void SetDocumentPosition(qint64 position);
    int MaxVertical() const { return DocumentSize_.Height; }

    virtual QString ExpandLinkName(const QString& name);

    // Properties
    bool ViewImages() const;
    void SetViewImages(bool viewImages);
    TColor DefBackground() const { return DefBackground_; }
    void SetDefBackground(TColor color);
    THTMLBorderStyle BorderStyle() const { return BorderStyle_; }
    void SetBorderStyle(THTMLBorderStyle style);
    int HistoryMaxCount() const;
    void SetHistoryMaxCount(int count);
    const QString& DefPreFontName() const { return DefPreFontName_; }
    void SetDefPreFontName(const QString& name);
    TColor DefHotSpotColor() const { return DefHotSpotColor_; }
    void SetDefHotSpotColor(TColor color);
    TColor DefVisitedLinkColor() const { return DefVisitedLinkColor_; }
    void SetDefVisitedLinkColor(TColor color);
    TColor DefOverLinkColor() const { return DefOverLinkColor_; }
    void SetDefOverLinkColor(TColor color);
    int VisitedMaxCount() const;
    void SetVisitedMaxCount(int count);
    int ImageCacheCount() const { return ImageCacheCount_; }
    void SetImageCacheCount(int count);
    bool NoSelect() const { return NoSelect_; }
    void SetNoSelect(bool noSelect);
    TScrollStyle ScrollBars() const { return ScrollBars_; }
    void SetScrollBars(TScrollStyle style);
    const QString& ServerRoot() const { return ServerRoot_; }
    void SetServerRoot(const QString& folder);
    double PrintScale() const { return PrintScale_; }
    void SetPrintScale(double scale);
    ThtmlViewerOptions htOptions() const { return Options_; }
    void SethtOptions(ThtmlViewerOptions options);

    // These count from the next load.
    QString DefFontName = "Times New Roman";
    int DefFontSize = 12;
    TColor DefFontColor = clBtnText;
    int CharSet = 1;
    int MarginHeight = 5;
    int MarginWidth = 10;

    double PrintMarginLeft = 2;
    double PrintMarginRight = 2;
    double PrintMarginTop = 2;
    double PrintMarginBottom = 2;

    THotSpotEvent OnHotSpotCovered;    // the link under the mouse; empty when it has left it
    THotSpotClickEvent OnHotSpotClick; // unless it is handled, the link is followed
    TGetBitmapEvent OnBitmapRequest;
    TGetImageEvent OnImageRequest;
    TScriptEvent OnScript;
    TFormSubmitEvent OnFormSubmit;
    TNotifyEvent OnHistoryChange;
    TProgressEvent OnProgress;
    TProcessingEvent OnProcessing;
    TIncludeEvent OnInclude;
    TSoundEvent OnSoundRequest;
    TMetaEvent OnMeta;
    TLinkEvent OnLink;
    TMetaRefreshEvent OnMetaRefresh;
    TImageClickEvent OnImageClick;
    TImageOverEvent OnImageOver;
    TRightClickEvent OnRightClick;
    TMouseEvent OnMouseDouble;
    TFileBrowseEvent OnFileBrowse;
    TObjectEvent OnObjectClick;
    TObjectEvent OnObjectFocus;
    TObjectEvent OnObjectBlur;
    TObjectEvent OnObjectChange;
    TPanelCreateEvent OnPanelCreate;
    TPanelEvent OnPanelDestroy;
    TStreamRequestEvent OnhtStreamRequest;
    TParseEvent OnParseBegin;
    TNotifyEvent OnParseEnd;
    TPagePrinted OnPrintHeader; // kept for printing, as the next
    TPagePrinted OnPrintFooter;

protected:
    // For the panel that shows the document. Points are in the panel.
    virtual void PaintDocument(TCanvas& canvas, const TRect& clip);
    virtual void PanelMouseDown(TMouseButton button, TShiftState shift, int x, int y);
    virtual void PanelMouseMove(TShiftState shift, int x, int y);
    virtual void PanelMouseUp(TMouseButton button, TShiftState shift, int x, int y);
    virtual void PanelDoubleClick(TShiftState shift, int x, int y);
    virtual void ExtendSelectionTo(int x, int y);
    virtual bool DoHotSpotClick(); // true: a handler has dealt with the click

    void Destroy() override;
    void Loaded() override;
    void Paint() override;
    void Resize() override;
    void KeyDown(int& key, TShiftState shift) override;
    void CMDialogKey(TMessage& message) override; // the Tab key
    bool DoMouseWheel(TShiftState shift, int delta, TPoint screenPoint) override;
    void DoEnter() override;
    void DoExit() override;
    void WMGetDlgCode(TMessage& message) override;
    void WndProc(TMessage& message) override;

private:
    friend class TPaintPanel;
    friend class TViewerHost;

    enum TOwnMessage { vmSubmit = WM_USER + 100, vmFollowLink = WM_USER + 103 };

    // Fires when the viewer goes, or when another page takes the place of this one.
    class TPageGuard {
    public:
        explicit TPageGuard(const THTMLViewer& viewer)
            : Guard_(&viewer), Viewer_(viewer), Page_(viewer.Page_) {}
        bool Fired() const { return Guard_.Fired() || Viewer_.Page_ != Page_; }

    private:
        DestroyGuard Guard_;
        const THTMLViewer& Viewer_;
        const int Page_;
    };

    // Loading
    void Process(int progressShare, const std::function<void()>& act);
    void LoadDocumentFile(const TReference& page, TDocumentType type);
    void LoadNamed(const TReference& page, TDocumentType type);
    void ShowSource(const QString& file, const QString& destination, TDocumentType type,
                    const QString& source, const std::optional<QByteArray>& bytes);
    void TakeFocusFromPage();
    void ResetDocument();
    void StopSound();
    void ReadDocument(const TDocumentSource& source);
    void ShowDestination(const QString& destination, const QString& oldFile);
    void TellOfRefresh();
    void NoteRefresh(const QString& httpEquiv, const QString& content);

    // Layout and scrolling
    void LayoutDocument();
    void FormatAt(int width);
    bool NeedsVerticalBar() const;
    void UpdateScrollBars();
    void Reformat();
    void LayOutAnew(); // and show the same place
    void LayOutForFinalRoom();
    void Scrolled();
    void PlaceControls();
    int BorderWidth() const { return BorderStyle_ == htNone ? 0 : 2; }
    bool IsInView(int position) const; // of a character
    void ShowPlace(int position);
    TWinControl* TabStopInView(bool forward) const;
    TPoint ScrollPosition() const;
    TPoint InDocument(int x, int y) const { return ScrollPosition() + TPoint{x, y}; }

    // What a layout depends on
    struct TRoom {
        int Width = 0;
        int Height = 0;
        TScrollStyle Bars = ssNone;
        bool KeepsVerticalBar = false;
        bool operator==(const TRoom&) const = default;
    };
    TRoom Room() const;

    // The mouse
    struct TPress;
    struct TWord {
        int Start = 0;
        QString Text;
    };
    TWord WordAtPoint(int x, int y);
    void Select(int from, int to);
    void Hover(const QString& url, const QString& target);
    void HoverTimerTick();
    void AutoScroll();
    void EndMiddleButtonMode();
    void NotePress(TMouseButton button, int x, int y);
    void NoteMove(int x, int y);
    bool MayBeClick() const; // on a link: the mouse has hardly moved since the press
    void ClickLink(const TPress& press);
    bool IsNextClick(int x, int y) const; // the second press of a double click

    // Links
    void FollowLink(const TUrlTarget& link);
    QString ExpandedFileName(const QString& name);
    QString ExpandedTarget(const TFontObj& run);
    void AddVisitedLink(const QString& target);
    void FlagVisitedLinks();
    void PushHistory(TDocumentHistory::PositionObj left);
    TDocumentHistory::PositionObj CurrentPosition();

    TSectionList& Document() const;

    std::shared_ptr<TViewedDocument> Viewed_;
    TStringBitmapList ImageCache_;
    TPaintPanel* Panel_ = nullptr;
    TScrollBar* VerticalBar_ = nullptr;
    TScrollBar* HorizontalBar_ = nullptr;
    TTimer* HoverTimer_ = nullptr;
    TTimer* ScrollTimer_ = nullptr; // while the mouse makes the text scroll

    bool Processing_ = false;
    bool Formatting_ = false; // the document is incomplete: it isn't painted and ignores the mouse
    bool IsSilent_ = false;   // OnProgress doesn't tell how far the work is
    QString CurrentFile_;
    TDocumentType FileType_ = TDocumentType::Html;
    QString DocumentTitle_;
    QString DocumentSource_;
    QString Base_;
    int RefreshDelay_ = 0; // seconds; 0: none
    QString RefreshURL_;
    TSize DocumentSize_;
    int FormattedWidth_ = 0;  // the width of the last layout
    TRoom FormattedFor_;      // the room of the last layout
    int ShownTop_ = 0;        // of the document, as the panel shows it
    qint64 ReadPosition_ = 0; // the place that the user has scrolled to
    int ReadTop_ = -1; // where the last layout scrolled to for it; the user has scrolled if that changed

    int Page_ = 0;        // counts the documents that were shown
    int PressedPage_ = 0; // in which a mouse button was pressed last
    QString LinkURL_;     // under the mouse, or being followed
    QString LinkTarget_;
    std::optional<TUrlTarget> LinkToFollow_;          // on vmFollowLink
    std::unique_ptr<TPress> Press_;                   // as long as its button is held and its page is shown
    const TFormControlObj* ClickedControl_ = nullptr; // it is seen already: don't scroll to it
    bool Selecting_ = false;
    std::optional<TUrlTarget> FollowedLink_; // by the last click: a double click does nothing more
    bool MiddleButtonMode_ = false;
    int MiddleButtonY_ = 0;
    int MouseDownPosition_ = -1; // of a character
    int CaretPosition_ = 0;
    std::vector<TSubmission> Submissions_; // for which OnFormSubmit is still to be called

    TVisitedLinks Visited_;
    TDocumentHistory History_;

    TColor DefBackground_ = clBtnFace;
    TColor DefHotSpotColor_ = clBlue;
    TColor DefVisitedLinkColor_ = clPurple;
    TColor DefOverLinkColor_ = clBlue;
    QString DefPreFontName_ = "Courier New";
    THTMLBorderStyle BorderStyle_ = htFocused;
    TScrollStyle ScrollBars_ = ssBoth;
    ThtmlViewerOptions Options_ = htPrintTableBackground | htPrintMonochromeBlack;
    QString ServerRoot_;
    double PrintScale_ = 1;
    int ImageCacheCount_ = 5;
    bool NoSelect_ = false;
};
