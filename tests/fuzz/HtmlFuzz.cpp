#include "Application.h"
#include "DocumentRoot.h"
#include "Fuzz.h"
#include "Pictures.h"
#include "Readhtml.h"

std::vector<QByteArray> Seeds() {
    return FilesLike("tests/htmlview/pages/*.html");
}

// Any bytes are a page. It can be laid out in all widths, painted, and asked what is where.
int TestOneInput(const uint8_t* data, size_t size) {
    static const bool isReady = (InitVcl(), true);
    Q_UNUSED(isReady)
    IDocumentHost host;
    TSectionList document(host);
    TDocumentDefaults defaults;
    defaults.FontName = QStringLiteral("Arial");
    defaults.PreFontName = QStringLiteral("Courier New");
    document.ApplyDefaults(defaults);
    ReadHtmlDocument({QByteArray(reinterpret_cast<const char*>(data), qsizetype(size))}, document);

    const auto sheet = NewOwned<TBitmap>();
    sheet->SetSize(300, 200);
    const TRect clip{0, 0, 300, 200};
    for (const int width : {600, 1, 150}) {
        const TExtent extent = document.LayoutDocument(width, 200);
        for (const int top : {0, extent.Height - 200}) {
            document.PaintDocument(sheet->Canvas(), clip, {0, top});
            Require(document.TopOf(document.PlaceAt(top)) == top, "what is read moves by itself");
            for (int x = -10; x < width; x += 50) {
                document.HitLink({x, top + 50});
                document.HitObject({x, top + 50});
                const TCaretHit caret = document.CaretAt({x, top + 50});
                Require(caret.Position <= document.CharacterCount(), "a caret stands outside of the text");
                if (caret)
                    document.CursorPoint(caret.Position);
            }
        }
    }
    document.SearchForward(0, QStringLiteral("e"), false);
    return 0;
}
