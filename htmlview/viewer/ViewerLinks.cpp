#include "DocumentForms.h"
#include "FileNames.h"
#include "Guards.h"
#include "Htmlview.h"
#include "PaintPanel.h"
#include "URLSubs.h"

// Names

// A "%" may belong to the file's own name instead of beginning an escape.
QString THTMLViewer::ExpandLinkName(const QString& name) {
    const QString fileName = ExpandedFileName(name);
    if (!name.contains(QLatin1Char('%')) || FileExists(fileName))
        return fileName;
    const QString asWritten = ExpandedFileName(QString(name).replace(QLatin1Char('%'), QLatin1String("%25")));
    return FileExists(asWritten) ? asWritten : fileName;
}

QString THTMLViewer::ExpandedFileName(const QString& name) {
    const bool isAddress = name.indexOf(QLatin1String("://")) > 0 &&
                           !name.contains(QLatin1String("file://"), Qt::CaseInsensitive);
    if (isAddress)
        return name;
    const QString fileName = ServerFileName(name.trimmed(), ServerRoot_);
    if (fileName.startsWith(QLatin1Char('\\')) || fileName.startsWith(QLatin1Char('/')))
        return ExpandFileName(fileName);
    const bool isWhole = fileName.size() > 1 && fileName[1] == ':';
    if (isWhole || Base_.compare(QLatin1String("DosPath"), Qt::CaseInsensitive) == 0)
        return fileName;
    return ExpandFileName(ExtractFilePath(Base_.isEmpty() ? CurrentFile_ : UrlToFileName(Base_)) + fileName);
}

bool THTMLViewer::ScrollToAnchor(const QString& name) {
    const QString place = name.startsWith(QLatin1Char('#')) ? name.mid(1) : name;
    if (place.isEmpty())
        return false;
    const TIDObject* target = Document().IDNames.Find(place);
    if (!target)
        target = Document().IDNames.Find(WithoutEscapes(place));
    if (!target)
        return false;
    return WhileAlive(
        this, [&] { ScrollTo(target->TargetY()); }, [&] { HorizontalBar_->SetPosition(0); },
        [&] { AddVisitedLink(CurrentFile_ + QLatin1Char('#') + place); });
}

// Following

bool THTMLViewer::DoHotSpotClick() {
    bool handled = false;
    OnHotSpotClick(this, QString(LinkURL_), handled);
    return handled;
}

void THTMLViewer::FollowLink(const TUrlTarget& link) {
    LinkURL_ = link.Url;
    LinkTarget_ = link.Target;
    const TPageGuard page(*this);
    if (DoHotSpotClick() || page.Fired())
        return;
    TDocumentHistory::PositionObj left = CurrentPosition();
    const auto to = TReference::From(link.Url);
    if (to.Name.isEmpty()) {
        if (ScrollToAnchor(to.Place))
            PushHistory(std::move(left));
        return;
    }
    const QString fileName = ExpandLinkName(to.Name);
    const QString extension = ExtractFileExt(fileName).toUpper().left(5);
    if (extension == QLatin1String(".HTM") || extension == QLatin1String(".HTML")) {
        if (fileName == CurrentFile_) {
            if (ScrollToAnchor(to.Place))
                PushHistory(std::move(left));
            return;
        }
        // Before the new page is laid out, which may have the same link. A missing page isn't visited.
        if (FileExists(fileName))
            AddVisitedLink(TReference{fileName, to.Place}.ToText());
        LoadNamed({fileName, to.Place}, TDocumentType::Html);
    } else if (QStringList{".BMP", ".GIF", ".JPG", ".JPEG", ".PNG"}.contains(extension)) {
        LoadNamed({fileName, {}}, TDocumentType::Image);
    }
}

// What was visited

QString THTMLViewer::ExpandedTarget(const TFontObj& run) {
    const QString url = run.GetURL();
    if (url.startsWith(QLatin1Char('#'))) // "#" alone leads nowhere, not to the page itself
        return CurrentFile_ + url;
    auto target = TReference::From(url);
    target.Name = ExpandLinkName(target.Name);
    return target.ToText();
}

void THTMLViewer::AddVisitedLink(const QString& target) {
    if (!Visited_.Add(target))
        return;
    for (TFontObj* run : Document().Links.Runs())
        if (!run->Visited() && ExpandedTarget(*run).compare(target, Qt::CaseInsensitive) == 0)
            run->SetVisited(true);
    Panel_->Invalidate();
}

void THTMLViewer::FlagVisitedLinks() {
    if (Visited_.Targets().isEmpty())
        return;
    for (TFontObj* run : Document().Links.Runs())
        run->SetVisited(Visited_.Contains(ExpandedTarget(*run)));
}

// What was shown

TDocumentHistory::PositionObj THTMLViewer::CurrentPosition() {
    return {CurrentFile_, DocumentTitle_, int(FileType_), DocumentPosition(), {}};
}

void THTMLViewer::PushHistory(TDocumentHistory::PositionObj left) {
    if (History_.Push(std::move(left), CurrentPosition()))
        OnHistoryChange(this);
}
