#include "Charsets.h"
#include "DocumentImages.h"
#include "Exceptions.h"
#include "FileNames.h"
#include "HtmlReader.h"
#include "Streams.h"
#include "StylePars.h"

#include <QRegularExpression>

// Whether a style sheet counts on the screen: one for "screen, tv" does, one for "print" doesn't.
bool THtmlReader::IsForScreen(const TAttributeList& attributes) {
    static const QRegularExpression screen(QStringLiteral("\\b(screen|all)\\b"),
                                           QRegularExpression::CaseInsensitiveOption);
    const QString media = attributes.ValueOf(SymMedia);
    return media.trimmed().isEmpty() || media.contains(screen);
}

void THtmlReader::ReadTitle() {
    Info_.Title.clear();
    for (Next(); Symbol() == SymText; Next())
        Info_.Title += Scan_.Text().Text();
}

void THtmlReader::ReadBase() {
    const TAttributeList& attributes = Scan_.Attributes();
    if (attributes.Find(SymHref))
        Info_.Base = attributes.ValueOf(SymHref);
    if (attributes.Find(SymTarget))
        Info_.BaseTarget = attributes.ValueOf(SymTarget);
    Next();
}

void THtmlReader::ReadMeta() {
    const QString httpEquiv = Scan_.Attributes().ValueOf(SymHttpEquiv);
    const QString name = Scan_.Attributes().ValueOf(SymName);
    const QString content = Scan_.Attributes().ValueOf(SymContent);
    const bool isContentType = httpEquiv.compare(QLatin1String("content-type"), Qt::CaseInsensitive) == 0;
    const QString charsetName = isContentType ? content : Scan_.Attributes().ValueOf(SymCharset);
    if (const auto charset = ReadCharset(charsetName); charset && !Scan_.IsUnicode())
        Styles_.Top().AssignCharset(*charset);
    Host_.Meta(httpEquiv, name, content);
    Next();
}

// A source in EUC-JP is converted to Shift-JIS, once, as fonts have no charset for EUC-JP.
std::optional<int> THtmlReader::ReadCharset(const QString& text) {
    const auto charset = FindCharset(text);
    if (!charset)
        return std::nullopt;
    if (charset->IsEucJp && !Scan_.IsUnicode() && !std::exchange(IsShiftJis_, true))
        Scan_.ReplaceRest(ShiftJisFromEucJp);
    return charset->Number;
}

// The text of a file beside the page: UTF-8, or else the character set of the page.
QString THtmlReader::DecodeFile(const QByteArray& bytes) const {
    if (bytes.isValidUtf8())
        return QString::fromUtf8(bytes);
    return Scan_.Decode(IsShiftJis_ ? ShiftJisFromEucJp(bytes) : bytes);
}

void THtmlReader::ReadLink() {
    constexpr qint64 mostBytes = 4'000'000; // of a style sheet
    const QString rel = Scan_.Attributes().ValueOf(SymRel);
    const QString rev = Scan_.Attributes().ValueOf(SymRev);
    const QString href = Scan_.Attributes().ValueOf(SymHref);
    if (rel.compare(QLatin1String("stylesheet"), Qt::CaseInsensitive) == 0 && !href.isEmpty() &&
        IsForScreen(Scan_.Attributes())) {
        QByteArray styles;
        QString base;
        try {
            TMemoryStream* stream = nullptr;
            Host_.RequestStyleSheet(href, stream);
            if (stream) {
                styles = stream->Content();
            } else if (const QString fileName = Host_.ExpandLinkName(href); FileExists(fileName)) {
                base = ExtractFilePath(fileName);
                TFileStream file(fileName, TFileMode::OpenRead);
                styles = file.ReadBytes(std::min(file.Size(), mostBytes));
            }
        } catch (const std::exception&) { // the page is shown without this style sheet
        }
        ReadStyleSheet(Document_.Styles, DecodeFile(styles), base);
    }
    Host_.Link(rel, rev, href);
    Next();
}

void THtmlReader::ReadSound() {
    const TAttributeList& attributes = Scan_.Attributes();
    if (const TAttribute* src = attributes.Find(SymSrc)) {
        const TAttribute* loop = attributes.Find(SymLoop);
        Host_.Sound(src->Value, loop ? loop->Number : 1);
    }
    Next();
}

// A map with three tags that don't belong in it is ignored.
void THtmlReader::ReadMap() {
    TMapItem map(Scan_.Attributes().ValueOf(SymName));
    int strangers = 0;
    for (Next(); Symbol() != SymEndMap && Symbol() != SymEof && strangers < 3; Next()) {
        if (Symbol() == SymArea)
            map.AddArea(Scan_.Attributes());
        else if (Symbol() != SymText)
            ++strangers;
    }
    if (Symbol() == SymEndMap && strangers < 3)
        Document_.Images().AddMap(std::move(map));
}
