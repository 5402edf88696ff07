#include "DocumentForms.h"
#include "DocumentImages.h"
#include "Exceptions.h"
#include "Outline.h"
#include "Readhtml.h"
#include "Streams.h"

#include <gtest/gtest.h>

namespace {

struct TCase {
    const char* Html;
    const char* Outline;
};

void ExpectOutlines(std::initializer_list<TCase> cases) {
    for (const TCase& c : cases) {
        TTestDocument test(c.Html);
        EXPECT_EQ(c.Outline, Outline(test.Document)) << c.Html;
    }
}

// Answers what documents ask, and keeps what they tell.
class TTellingHost final : public IDocumentHost {
public:
    QStringList Told;
    std::function<QString(const QString& command, const QStringList& parameters)> OnInclude;
    TMemoryStream Styles;
    TColor Background = clNone;

    void BackgroundChanged(TColor color) override { Background = color; }
    bool HandlesIncludes() override { return bool(OnInclude); }
    QString Include(const QString& command, const QStringList& parameters) override {
        return OnInclude(command, parameters);
    }
    bool HandlesScripts() override { return true; }
    void Script(const QString& name, const QString& language, const QString& script) override {
        Told << name << language << script;
    }
    void Meta(const QString& httpEquiv, const QString& name, const QString& content) override {
        Told << httpEquiv << name << content;
    }
    void Link(const QString& rel, const QString& rev, const QString& href) override {
        Told << rel << rev << href;
    }
    void Sound(const QString& src, int loop) override { Told << src << QString::number(loop); }
    bool RequestStyleSheet(const QString&, TMemoryStream*& stream) override {
        stream = Styles.Size() > 0 ? &Styles : nullptr;
        return stream;
    }
};

class Hosted : public testing::Test {
protected:
    TTellingHost Host;
    TSectionList Document{Host};
    TDocumentInfo Info;

    std::string Read(const QByteArray& html, bool isUnicode = true) {
        Document.ClearDocument();
        Document.ApplyDefaults({.FontName = "Test", .PreFontName = "Test"});
        Info = ReadHtmlDocument({html, isUnicode}, Document);
        return Outline(Document);
    }
};

} // namespace

TEST(Reader, ParagraphsEndBySomethingElse) {
    ExpectOutlines({
        {"<p>a<p>b</p> c", "p(a) p(b) c"},
        {"<p><p></p><p align=right>a", "p(a)"},
        {"<p>a<h1>b</h1><p>c<ul><li>d</ul>", "p(a) h1(b) p(c) ul(li(d))"},
        {"<p>a<div>b</div>c<hr>d", "p(a) div(b) c hr(-) d"},
        {"<center><p>a</p></center>", "p(a)"},
        {"<h2>a<hr>b<div>c</h2>d", "h2(a hr(-) b div(c)) d"},
        {"<p>a</p> <p>b", "p(a) p(b)"},
        {"<style></style>a<b>b</b>", "ab"},
        {"a<br>b<br clear=all>c", "a b c"},
    });
}

TEST(Reader, ListsEndWhereTheyShould) {
    ExpectOutlines({
        {"<ul><li>a<li>b</ul>c", "ul(li(a) li(b)) c"},
        {"<ul><li>a<ul><li>b</ul>c<li>d</ul>e", "ul(li(a ul(li(b)) c) li(d)) e"},
        {"<ul></ul>a", "ul() a"},
        {"<ul></ol>a", "ul() a"}, // a wrong end tag ends an empty one
        {"<dl><dt>a<dd>b</dl>c", "dl(dt(a) dd(b)) c"},
        {"<li>a", "li(a)"},
        {"<table><tr><td><ul><li>a<ul><li>b<td>c</table>", "table(tr(td(ul(li(a ul(li(b))))) td(c)))"},
        {"<blockquote><div><ul><li>a<li>b</ul></div></blockquote>c", "blockquote(div(ul(li(a) li(b)))) c"},
        {"<ul><li><div>a</div><li>b</ul>", "ul(li(div(a)) li(b))"},
        {"<form><ul><li>a<form>b</form><li>c</ul>d", "form(ul(li(a form(b)) li(c)) d)"},
        {"<ul><li>a<style>li {color: red}</style></ul>", "ul(li(a))"},
        {"<address>a</address>b", "address(a) b"},
        {"<ul><div>a</blockquote>b</div></ul>", "ul(div(ab))"},
    });
}

TEST(Reader, TablesTakeWhatIsGiven) {
    ExpectOutlines({
        {"<table><td>a<td>b<tr><td>c</table>d", "table(tr(td(a) td(b)) tr(td(c))) d"},
        {"<table>x<tr><td>a</td>y<td>b</table>", "x y table(tr(td(a) td(b)))"},
        {"<a href=x>l<table><td>a</table>b", "l table(tr(td(a))) b"},
        {"<form><table><tr><td>a</form></table>b", "form(table(tr(td(a))) b)"},
    });
    TTestDocument test("<font color=red><b><table><tr><td align=right>a</font></b><td>b</table>c");
    EXPECT_EQ("table(tr(td(a) td(b))) c", Outline(test.Document));
    EXPECT_EQ(0, test.Text(1).Lines()[0].X) << "the first cell's alignment ended with it";
}

TEST(Reader, ColumnsSayHowCellsAre) {
    const struct {
        const char* Html;
        std::vector<int> Spans;
    } cases[] = {
        {"<table><td colspan=5>a<td>b", {5, 1}},
        {"<table><col><col><col><td colspan=5>a", {3}},
        {"<table><col span=3><td>a<td rowspan=2>b<td>c<tr><td colspan=3>d<td>e", {1, 1, 1, 1, 1}},
        {"<table><td>a<tr><col><td colspan=2>b", {1, 2}}, // too late
    };
    for (const auto& c : cases) {
        TTestDocument test(c.Html);
        std::vector<int> spans;
        for (const auto& row : test.Tables().front()->Rows())
            for (const auto& cell : row->Cells())
                if (!cell->Content().Empty())
                    spans.push_back(cell->ColSpan);
        EXPECT_EQ(c.Spans, spans) << c.Html;
    }
}

TEST(Reader, ElementsCloseEachForItself) {
    const struct {
        const char* Html;
        const char* Runs;
    } cases[] = {
        {"<b>1<i>2</b>3</i>4", "b:1 bi:2 i:3 :4"},
        {"<u>1</b>2</u>3", "u:1 u:2 :3"},
        {"<a href=x>1<b>2</a>3</b>4", "u@:1 bu@:2 b:3 :4"},
        {"<b><a href=x>1</b>2</a>3", "bu@:1 u@:2 :3"},
        {"<a href=x>1<a href=y>2</a>3", "u@:1 u@:2 :3"},
        {"<a href=''>1<a href=x>2</a>3", "u:1 u@:2 :3"},
        {"<a name=x>1</a>2", ":1 :2"},
        {"<a href=x>1<s>2</s></a>", "u@:1 us@:2"},
        {"<em>1</em><strong>2</strong><s>3</s><cite>4</cite>", "i:1 b:2 s:3 i:4"},
        {"<b><a href=x style=\"color:#00f\"><i style=\"font-style:normal\">t</b>u", "bu@:t u@:u"},
    };
    for (const auto& c : cases) {
        TTestDocument test(c.Html);
        EXPECT_EQ(c.Runs, Runs(test.Text(0))) << c.Html;
    }
}

TEST(Reader, FontsHaveSevenSizes) {
    const struct {
        const char* Html;
        int Pixels;
    } cases[] = {
        {"a", 16},
        {"<font size=1>a", 11},
        {"<font size=9>a", 48},
        {"<font size=-9>a", 11},
        {"<font size=+>a", 11},
        {"<font size=+1>a", 19},
        {"<basefont size=5><font size=+1>a", 32},
        {"<font size=5 style='font-size: 10px'>a", 11}, // 7.5 points
        {"<h2>a</h2>", 24},
        {"<h2><small>a", 18},
        {"<font size=5><font color=red>a", 24},
    };
    for (const auto& c : cases) {
        TTestDocument test(c.Html);
        EXPECT_NEAR(c.Pixels, -test.Text(0).Fonts().back()->RunFont().Height(), 1) << c.Html;
    }
}

TEST(Reader, PreformattedTextStaysAsItIs) {
    ExpectOutlines({
        {"<PRE>\r\n<A HREF=back>Back</A><BR>\r\nx  y<BR>\r\n</PRE>", "pre( Back x  y )"},
        {"<pre>a\tb &lt; c<p>\nd</p>e</pre>f", "pre(a b < c p(d) e) f"},
        {"<pre>a<p>b\n</pre>c", "pre(a p(b )) c"},
        {"<pre>a < b<style>x</style><script>y</script>c</pre>", "pre(a < bc)"},
        {"<font color=red><pre>a</font>b</pre>", "pre(ab)"},
        {"<table><td><pre>a</td><td>b</table>", "table(tr(td(pre(a)) td(b)))"},
    });
    TTestDocument links("<PRE>a <A HREF=x>b\nc</A> <B>d</B></PRE>");
    EXPECT_EQ(":a  u@:b", Runs(links.Text(0)));
    EXPECT_EQ("u@:c :  b:d", Runs(links.Text(1)));
}

TEST(Reader, NamesLeadToTheirPlace) {
    TTestDocument test("a<p id=\"A\"><img id=\"b\"><br><a name='#c'>x</a><br id=d>y");
    const std::pair<const char*, int> places[] = {{"a", 39}, {"B", 39}, {"c", 79}, {"d", 99}};
    for (const auto& [name, y] : places) {
        TIDObject* target = test.Document.IDNames.Find(name);
        ASSERT_TRUE(target) << name;
        EXPECT_GT(target->TargetY(), 20) << name;
    }
}

TEST(Reader, ReadsTheResultsOfAGame) {
    TTestDocument test(
        "Ring Game\r\n<BR>\r\n<A HREF=\"1\">1</A> - Bob wins 30\r\n<A NAME=\"end\"></A><BR>\r\n");
    ASSERT_EQ(2u, test.Texts().size());
    EXPECT_EQ(":Ring Game", Runs(test.Text(0)));
    EXPECT_EQ("u@:1 : - Bob wins 30", Runs(test.Text(1)));
    EXPECT_EQ(5, test.TextTop(0));
    EXPECT_EQ(25, test.TextTop(1));
    EXPECT_EQ(25, test.Document.IDNames.Find("END")->TargetY());
}

TEST(Reader, AnyNestingComesToAnEnd) {
    for (const char* tags :
         {"<ul><li>", "<blockquote>", "<center>", "<dl><dd>", "<h1><div>", "<form><div>", "<b><i>", "<b></i>",
          "<a href=x><font>", "<li>", "<table><td>", "<table><caption>", "<pre>", "<p>",
          "<pre><map><x><x><x>", "<pre><select><p>", "<select><td>", "<ol><table>"}) {
        TTestDocument test(QString(tags).repeated(3000) + "text");
        EXPECT_LT(test.Size.Height, 100'000'000) << tags;
    }
}

TEST(Reader, MostLinksHaveTabStops) {
    for (const int count : {400, 401}) {
        TTestDocument test(QStringLiteral("<a href=x>a</a> ").repeated(count));
        EXPECT_EQ(count > 400, test.Document.NoTabStops) << count;
    }
}

TEST_F(Hosted, OnlyTheFirstBodyCounts) {
    const struct {
        const char* Html;
        const char* Text;
        bool IsRed;
    } cases[] = {
        {" <BODY BGCOLOR=#ff0000>World", "World", true},
        {"<HEAD><TITLE>t</TITLE></HEAD>\n<BODY BGCOLOR=red>World", "World", true},
        {"Hello<BODY BGCOLOR=#ff0000>World", "HelloWorld", false},
        {"<BODY><BODY BGCOLOR=#ff0000>World", "World", false},
        {"<TABLE><TD><BODY BGCOLOR=#ff0000>World</TABLE>", "table(tr(td(World)))", false},
        {"<TABLE><BODY BGCOLOR=#ff0000><TD>World</TABLE>", "table(tr(td(World)))", false},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(c.Text, Read(c.Html)) << c.Html;
        EXPECT_EQ(c.IsRed, ToQColor(Host.Background) == QColor(Qt::red)) << c.Html;
    }
}

TEST_F(Hosted, TextAreasAndSelectsAreReadRaw) {
    Read("<textarea name=t>a<b>c &lt; &hellip; <?d?></textarea><select name=s><option value=1> x "
         "<option selected>y</select><select name=e></select>z");
    EXPECT_EQ(std::vector<QStringList>({{"t=a<b>c < \u2026 <?d?>", "s=y"}}),
              Document.Forms().CollectFormData());
    EXPECT_NE(std::string::npos, Read("<select><option>a<p>b").find("p(b)"));
    Read("<select name=s><option> &nbsp;a ");
    EXPECT_EQ(std::vector<QStringList>({{"s=\u00A0a"}}), Document.Forms().CollectFormData());
}

TEST_F(Hosted, ReadsTheHead) {
    Read("<TITLE>A &amp; B</TITLE><BASE HREF=h TARGET=t><BGSOUND SRC=s><LINK REL=next HREF=n>"
         "<META NAME=k CONTENT=v>");
    EXPECT_EQ("A & B", Info.Title);
    EXPECT_EQ("h", Info.Base);
    EXPECT_EQ("t", Info.BaseTarget);
    EXPECT_EQ(QStringList({"s", "1", "next", "", "n", "", "k", "v"}), Host.Told);
}

TEST_F(Hosted, ScriptsAreNoText) {
    EXPECT_EQ("ab", Read("a<SCRIPT LANGUAGE=l NAME=n>if (a <b) <!-- x\n</SCRIPT >b"));
    EXPECT_EQ(QStringList({"n", "l", "if (a <b) <!-- x\r\n"}), Host.Told);
}

TEST_F(Hosted, LinkedStyleSheetsCount) {
    const QByteArray sheet("/* <b> */ p {display: none} <b> i {display: none}");
    Host.Styles.Write(sheet.constData(), sheet.size());
    Read("<LINK REL=StyleSheet HREF=x><p>a");
    EXPECT_TRUE(Document.Styles.Find("p"));
    EXPECT_TRUE(Document.Styles.Find("i"));
}

TEST_F(Hosted, LinkedStyleSheetsAreInUtf8OrInTheCharacterSetOfThePage) {
    const struct {
        const char* Charset;
        const char* Letter;
        const char* Picture;
    } cases[] = {
        {"windows-1252", "\xE4", "\u00E4"},     // as the page
        {"windows-1252", "\xC3\xA4", "\u00E4"}, // UTF-8
        {"windows-1251", "\xE4", "\u0434"},     {"euc-jp", "\xA4\xA2", "\u3042"}, {"", "\xE4", "\u00E4"},
    };
    for (const auto& c : cases) {
        const QByteArray sheet = QByteArray("p {background: url(") + c.Letter + ")}";
        Host.Styles = TMemoryStream(sheet);
        Read(QByteArray("<META CHARSET='") + c.Charset + "'><LINK REL=stylesheet HREF=x>a", false);
        EXPECT_EQ(c.Picture, Document.Styles.Find("p")->GetBackgroundImage()) << c.Charset;
    }
}

TEST_F(Hosted, StyleSheetsForPaperDontCountOnTheScreen) {
    const std::pair<const char*, bool> cases[] = {
        {"", true},
        {"MEDIA=''", true},
        {"MEDIA=Screen", true},
        {"MEDIA='print, ALL'", true},
        {"MEDIA=print", false},
        {"MEDIA='tv, handheld'", false},
    };
    Host.Styles.Write("i {color: red}", 14);
    for (const auto& [media, counts] : cases) {
        Host.Told.clear();
        Read(QByteArray("<LINK REL=stylesheet HREF=x ") + media + "><STYLE " + media +
             ">b {color: red}</STYLE>a");
        EXPECT_EQ(counts, Document.Styles.Find("i")->IsSet(spColor)) << media;
        EXPECT_EQ(counts, Document.Styles.Find("b")->IsSet(spColor)) << media;
        EXPECT_EQ(QStringList({"stylesheet", "", "x"}), Host.Told) << media;
    }
}

TEST_F(Hosted, IncludesAreReadInTheirPlace) {
    QStringList asked;
    Host.OnInclude = [&](const QString& command, const QStringList& parameters) {
        asked << command << parameters;
        return command == "Inner" ? "i" : command == "Again" ? "x<!--#Again-->" : "<b>1<!--#Inner-->2</b>";
    };
    EXPECT_EQ("a1i2b", Read("a<!--#Outer File = \"a &amp;\nb\" n=?a&copy=1 x -->b<!--#Outer"));
    EXPECT_EQ(QStringList({"Outer", "File=a & b", "n=?a&copy=1", "x=", "Inner"}), asked);
    EXPECT_LT(Read("<!--#Again-->b").size(), 100u);
    Host.OnInclude = [](const QString&, const QStringList& parameters) { return parameters.value(0); };
    Read("<LINK REL=\"<!--#x a=\"1\"-->2\" REV='<!--3-->' HREF=4<!--#x b-->5>");
    EXPECT_EQ(QStringList({"a=12", "<!--3-->", "4b=5"}), Host.Told);

    Host.OnInclude = [](const QString&, const QStringList&) { return QStringLiteral("\u00E9 \u0414"); };
    const QByteArray western = "<META HTTP-EQUIV=Content-Type CONTENT='charset=windows-1252'>";
    for (const QByteArray& charset : {QByteArray(), western}) // also without one
        EXPECT_EQ("caf\u00E9 \u00E9 \u0414", Read(charset + "caf\xE9 <!--#x-->", false)) << charset.data();

    Host.OnInclude = [](const QString&, const QStringList&) { return "<SCRIPT>\u00E9</SCRIPT>"; };
    Read(western + "a<!--#x-->", false);
    EXPECT_EQ("\u00E9", Host.Told.last());
}

TEST_F(Hosted, ANameInAnIncludedTextLeadsToWhereThatBegins) {
    for (const char* text : {"<A NAME=x>b</A><BR>c<BR>d", "<P>b<P>c<A NAME=x>d</A>"}) {
        Host.OnInclude = [&](const QString&, const QStringList&) { return QString::fromLatin1(text); };
        Read("a<BR><!--#x--><P>e");
        Document.LayoutDocument(300, 100);
        const int begin = Document.SearchForward(0, "b", true);
        EXPECT_EQ(Document.CursorPoint(begin).Y, Document.IDNames.Find("x")->TargetY()) << text;
    }
}

TEST_F(Hosted, AnErrorOfAHandlerEndsTheDocumentOnly) {
    Host.OnInclude = [](const QString&, const QStringList&) -> QString { throw Exception("no"); };
    EXPECT_EQ("p(a) p(b)", Read("<p>a<p>b<table><td>c<!--#x-->d"));
}

TEST_F(Hosted, MapsTakeNoStrangers) {
    EXPECT_EQ("ab", Read("a<MAP NAME=m><AREA HREF=x COORDS='0,0,9,9'></MAP>b"));
    EXPECT_TRUE(Document.Images().FindMap("M"));
    Read("<MAP NAME=m><P><P><P></MAP>");
    EXPECT_FALSE(Document.Images().FindMap("M"));
}
