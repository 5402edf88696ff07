#include "PageCheck.h"

#include "Bitmap.h"
#include "Fonts.h"
#include "LayoutFaults.h"
#include "Readhtml.h"

#include <QDir>
#include <QDirIterator>
#include <QElapsedTimer>
#include <QFile>
#include <QTextStream>
#include <QUrl>

namespace {

constexpr int Margin = 5; // above and below a page

// Finds pictures and style sheets beside the page.
class TPageHost : public IDocumentHost {
public:
    explicit TPageHost(const QString& fileName) : Folder_(QFileInfo(fileName).dir()) {}

    QString ExpandLinkName(const QString& name) override {
        const QString file = QString(name).remove(QLatin1String("file://"));
        return Folder_.filePath(QUrl::fromPercentEncoding(file.toUtf8()));
    }

private:
    QDir Folder_;
};

class TPage {
public:
    explicit TPage(const QString& fileName) : Host_(fileName), Document(Host_) {
        QFile file(fileName);
        if (!file.open(QFile::ReadOnly))
            return;
        TDocumentDefaults defaults;
        defaults.MarginWidth = 10;
        defaults.MarginHeight = Margin;
        defaults.Background = clWhite;
        defaults.FontName = QStringLiteral("Times New Roman"); // as the viewer has them
        defaults.PreFontName = QStringLiteral("Courier New");
        Document.ApplyDefaults(defaults);
        ReadHtmlDocument({file.readAll()}, Document);
    }

private:
    TPageHost Host_;

public:
    TSectionList Document;
};

} // namespace

int CheckPages(const QStringList& folders) {
    constexpr int widths[] = {250, 500, 900};
    constexpr int mostForEach = 4;
    UseTestFont(false);
    QTextStream out(stdout);
    int pages = 0;
    int faulty = 0;
    for (const QString& folder : folders) {
        QDirIterator files(folder, {QStringLiteral("*.htm"), QStringLiteral("*.html")}, QDir::Files,
                           QDirIterator::Subdirectories);
        while (files.hasNext()) {
            const QString fileName = files.next();
            QElapsedTimer timer;
            timer.start();
            TPage page(fileName);
            ++pages;
            page.Document.VisitTexts([&](const TSection& text) {
                if (text.Text().contains(QChar::ReplacementCharacter))
                    out << fileName << ": unreadable: " << text.Text().left(60) << '\n';
            });
            for (const int width : widths) {
                const TExtent size = page.Document.LayoutDocument(width, 600);
                QStringList faults = LayoutFaults(page.Document, size);
                if (size.Height <= 2 * Margin)
                    faults << QStringLiteral("empty");
                faulty += !faults.isEmpty();
                for (const QString& fault : faults.mid(0, mostForEach))
                    out << fileName << " at " << width << ": " << fault << '\n';
            }
            if (timer.elapsed() > 2000)
                out << fileName << ": slow, " << timer.elapsed() << " ms\n";
            out.flush();
        }
    }
    out << pages << " pages, " << faulty << " layouts with faults\n";
    return faulty > 0;
}

int SavePage(const QString& fileName, int width, const QString& picture) {
    constexpr int mostHeight = 3000;
    UseTestFont(false);
    TPage page(fileName);
    const TExtent size = page.Document.LayoutDocument(width, 600);
    const int height = std::min(size.Height, mostHeight);
    const auto bitmap = NewOwned<TBitmap>();
    bitmap->SetSize(size.Width, height);
    bitmap->Canvas().Brush.SetColor(page.Document.DocumentColor());
    bitmap->Canvas().FillRect({0, 0, size.Width, height});
    page.Document.PaintDocument(bitmap->Canvas(), {0, 0, size.Width, height}, {});
    return !bitmap->Image().save(picture);
}
