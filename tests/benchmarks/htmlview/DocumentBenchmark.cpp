#include "Application.h"
#include "DocumentRoot.h"
#include "Forms.h"
#include "Htmlview.h"
#include "Readhtml.h"
#include "ScriptDesktop.h"

#include <QTextDocument>
#include <benchmark/benchmark.h>

namespace {

// From the new line to the painted picture, as after each hand of the game.
void AddAResult(benchmark::State& state) {
    InitVcl();
    Owned<TForm> form = NewOwned<TForm>(nullptr);
    form->SetClientWidth(385);
    form->SetClientHeight(95);
    auto* viewer = New<THTMLViewer>(form.get());
    viewer->SetAlign(alClient);
    viewer->SetParent(form.get());
    form->SetVisible(true);
    viewer->DefFontSize = 9;
    QStringList lines;
    const auto addLine = [&] {
        lines << QStringLiteral("<A HREF=\"%1\">%1</A> - Player wins %1 with Two Pair Kings and Tens")
                     .arg(lines.size())
              << "<BR>";
    };
    while (lines.size() < 2 * state.range(0))
        addLine();
    for (auto _ : state) {
        addLine();
        viewer->LoadFromLines(lines + QStringList{"<A NAME=\"end\"></A><BR>"}, {});
        viewer->ScrollToAnchor("end");
        desktop.Process();
    }
    form.reset();
    DoneVcl();
}
BENCHMARK(AddAResult)->Arg(100)->Arg(1000)->Arg(10000)->Unit(benchmark::kMillisecond);

// Paragraphs with styles, links, lists and nested tables
QString Page(int megabytes) {
    QString page = "<STYLE>.x {color: red} p b {color: blue}</STYLE>";
    for (int i = 0; page.size() < megabytes * 1'000'000; ++i)
        page +=
            QStringLiteral(
                "<P CLASS=x>Paragraph %1 has <B>bold</B> and <I>slanted</I> words, and a <A HREF=\"%1.htm\">"
                "link</A>; then it goes on for a while so that its lines have to be broken somewhere."
                "<UL><LI>one<LI>two</UL><TABLE BORDER=1><TR><TD>a<TD>some words<TD><TABLE><TR><TD>in"
                "ner<TD>cells</TABLE><TR><TD COLSPAN=2>wide<TD>last</TABLE>")
                .arg(i);
    return page;
}

void LoadAndLayOut(benchmark::State& state) {
    const QByteArray page = Page(int(state.range(0))).toUtf8();
    for (auto _ : state) {
        IDocumentHost host;
        TSectionList document(host);
        TDocumentDefaults defaults;
        defaults.FontName = defaults.PreFontName = "Arial";
        document.ApplyDefaults(defaults);
        ReadHtmlDocument({page, true}, document);
        benchmark::DoNotOptimize(document.LayoutDocument(600, 400));
    }
}
BENCHMARK(LoadAndLayOut)->Arg(1)->Arg(2)->Arg(4)->Unit(benchmark::kMillisecond);

void LoadAndLayOutWithQt(benchmark::State& state) {
    const QString page = Page(int(state.range(0)));
    for (auto _ : state) {
        QTextDocument document;
        document.setTextWidth(600);
        document.setHtml(page);
        benchmark::DoNotOptimize(document.size());
    }
}
BENCHMARK(LoadAndLayOutWithQt)->Arg(1)->Unit(benchmark::kMillisecond);

} // namespace
