#include "DocumentForms.h"
#include "FileNames.h"
#include "Guards.h"
#include "Htmlview.h"
#include "PaintPanel.h"
#include "URLSubs.h"

// Names

QString THTMLViewer::ExpandLinkName(const QString& name) {
    const bool isAddress = name.indexOf(QLatin1String("://")) > 0 &&
                           !name.contains(QLatin1String("file://"), Qt::CaseInsensitive);
    if (isAddress)
        return name;
    const QString fileName = ServerFileName(name.trimmed(), ServerRoot_);
    if (fileName.startsWith(QLatin1Char('\\')))
        return ExpandFileName(fileName);
    const bool isWhole = fileName.size() > 1 && fileName[1] == ':';
    if (isWhole || Base_.compare(QLatin1String("DosPath"), Qt::CaseInsensitive) == 0)
        return fileName;
    return ExpandFileName(ExtractFilePath(Base_.isEmpty() ? CurrentFile_ : UrlToFileName(Base_)) + fileName);
}

bool THTMLViewer::ScrollToAnchor(const QString& name) {
    const QString place = name.startsWith(QLatin1Char('#')) ? name.mid(1) : name;
    const TIDObject* target = place.isEmpty() ? nullptr : Document().IDNames.Find(place);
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

void THTMLViewer::FollowLink() {
    const DestroyGuard guard(this);
    const QString link = LinkURL_;
    if (DoHotSpotClick() || guard.Fired())
        return;
    TDocumentHistory::PositionObj left = CurrentPosition();
    if (link.startsWith(QLatin1Char('#'))) {
        if (ScrollToAnchor(link))
            WhileAlive(
                this, [&] { PushHistory(std::move(left)); }, [&] { AddVisitedLink(CurrentFile_ + link); });
        return;
    }
    const qsizetype mark = link.indexOf(QLatin1Char('#'));
    const QString place = mark < 0 ? QString() : link.mid(mark);
    const QString fileName = ExpandLinkName(link.left(mark < 0 ? link.size() : mark));
    const QString extension = ExtractFileExt(fileName).toUpper().left(5);
    if (extension == QLatin1String(".HTM") || extension == QLatin1String(".HTML")) {
        if (fileName != CurrentFile_)
            LoadFromFile(fileName + place);
        else if (ScrollToAnchor(place))
            PushHistory(std::move(left));
        else
            return;
        if (!guard.Fired())
            AddVisitedLink(fileName + place);
    } else if (QStringList{".BMP", ".GIF", ".JPG", ".JPEG", ".PNG"}.contains(extension)) {
        LoadImageFile(fileName);
    }
}

// What was visited

QString THTMLViewer::ExpandedTarget(const TFontObj& run) {
    const QString url = run.GetURL();
    return url.startsWith(QLatin1Char('#')) ? CurrentFile_ + url : ExpandLinkName(url);
}

void THTMLViewer::AddVisitedLink(const QString& target) {
    if (!Visited_.Add(target))
        return;
    for (TFontObj* run : Document().Links.Runs())
        if (!run->Visited() && ExpandedTarget(*run).compare(target, Qt::CaseInsensitive) == 0)
            run->SetVisited(true);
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
