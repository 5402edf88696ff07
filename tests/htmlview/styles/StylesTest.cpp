#include "HtmlColors.h"
#include "Lengths.h"
#include "StylePars.h"
#include "StyleSheet.h"
#include "TestDocument.h"

#include <gtest/gtest.h>

namespace {

QString ToText(const TStyleValue& value) {
    if (const QString* text = std::get_if<QString>(&value))
        return *text;
    if (const int* number = std::get_if<int>(&value))
        return *number == NotSet ? QString() : QString::number(*number);
    const double* points = std::get_if<double>(&value);
    return points ? QString::number(*points) : QString();
}

// The values that a STYLE attribute sets, as "name=value".
QStringList ValuesOf(const QString& style) {
    static const char* const names[] = {"font-family",
                                        "font-size",
                                        "font-style",
                                        "font-weight",
                                        "font-variant",
                                        "line-height",
                                        "color",
                                        "background-color",
                                        "background-image",
                                        "background-repeat",
                                        "background-attachment",
                                        "background-position",
                                        "margin-top",
                                        "margin-right",
                                        "margin-bottom",
                                        "margin-left",
                                        "border-top-width",
                                        "border-right-width",
                                        "border-bottom-width",
                                        "border-left-width",
                                        "border-style",
                                        "border-left-style",
                                        "border-color",
                                        "border-left-color",
                                        "list-style-image",
                                        "list-style-type",
                                        "width",
                                        "z-index"};
    TProperties properties;
    ReadStyleAttribute(style, properties);
    QStringList values;
    for (const char* name : names)
        if (const TStyleProperty property = *PropertyIndexOf(name); properties.IsSet(property))
            values << QLatin1String(name) + QLatin1Char('=') + ToText(properties.Value(property));
    return values;
}

// Of what the element's first character looks like
TColor ColorOf(const QString& html, TLinkState state = lkPlain) {
    TTestDocument test(html);
    TFontObj& run = *test.Texts().back()->Fonts().back();
    run.SetVisited(state & lkVisited);
    run.SetHover(state & lkHover);
    return TColor(run.RunFont().Color() & 0xFFFFFF);
}

} // namespace

TEST(Styles, ColoursHaveManyForms) {
    const struct {
        const char* Text;
        quint32 Color; // 0: none
        bool OnlyWithoutHash = false;
    } cases[] = {
        {"#FF0000", 0x020000FF},
        {"ff0000", 0x020000FF, true},
        {"#f00", 0x020000FF},
        {"rgb(255,0,0)", 0x020000FF},
        {"RGB( 100%, 0%, 0% )", 0x020000FF},
        {"rgb(300,-5,0)", 0x020000FF},
        {"red", 0x000000FF},
        {"Crimson", 0x003C14DC},
        {"#12", 0x02221100},
        {"transparent", 0x1FFFFFFF},
        {"ButtonFace", quint32(clBtnFace)},
        {"hightlighttext", quint32(clHighlightText)},
        {"banana", 0},
        {"", 0},
        {"#", 0},
        {"rgb(1", 0},
        {"rgba(255,0,0,0.1)", 0},
        {"rgb(255,0,0,0.1)", 0},
        {"hsl(0,100%,50%)", 0},
        {"1px", 0},
    };
    for (const auto& c : cases)
        for (const bool hashRequired : {false, true}) {
            const auto color = ColorFromString(c.Text, hashRequired);
            const bool isKnown = c.Color != 0 && !(hashRequired && c.OnlyWithoutHash);
            ASSERT_EQ(isKnown, color.has_value()) << c.Text;
            EXPECT_EQ(isKnown ? c.Color : 0, quint32(color.value_or(clBlack))) << c.Text;
        }
}

TEST(Styles, LengthsBecomePixels) {
    const struct {
        const char* Text;
        int Pixels;
    } cases[] = {{"1in", 96},   {"2.54cm", 96}, {"12pt", 16}, {"1pc", 16},  {"10", 10},
                 {"10px", 10},  {"1.5em", 24},  {"2ex", 16},  {"25%", 100}, {"auto", -7},
                 {" 3 PX ", 3}, {"-2em", -32},  {"2.5px", 2}, {"1e30", -7}, {"9999999999px", MaxLength}};
    for (const auto& c : cases)
        EXPECT_EQ(c.Pixels, ConvertLength(c.Text, false, 400, -7, {16, 8})) << c.Text;
    EXPECT_EQ(600, ConvertLength("1.5", true, 400, 0, {}));

    const std::pair<const char*, double> sizes[] = {{"12px", 9},  {"150%", 15},    {"larger", 12.5},
                                                    {"2em", 20},  {"x-large", 24}, {"bogus", 12},
                                                    {"14pt", 14}, {"xx-small", 8}};
    for (const auto& [text, points] : sizes)
        EXPECT_DOUBLE_EQ(points, ConvertFontSize(text, 10, 12)) << text;
}

TEST(Styles, BoxesTakeTheirValues) {
    TProperties properties;
    ReadStyleAttribute(
        "border: medium solid red; border-left-style: none; padding: 10px 10% 10px 0; height: 100 %;"
        "width: auto; margin: 0 auto 0 5px; border-top-width: 1px; border-bottom-width: 1px",
        properties);
    TBoxPixels box;
    EXPECT_EQ(2, ConvertBox(properties.GetBoxVariants(), 300, 200, {16, 8}, box));
    EXPECT_EQ(178, box[spHeight]);
    EXPECT_EQ(4, box.BorderWidth(sdRight));
    EXPECT_EQ(0, box.BorderWidth(sdLeft));
    EXPECT_EQ(30, box.Padding(sdRight));
    EXPECT_EQ(AutoLength, box.Margin(sdRight));
    EXPECT_EQ(5, box.Margin(sdLeft));
    ConvertPaddings(properties.GetBoxVariants(), {16, 8}, box);
    EXPECT_EQ(-10, box.Padding(sdRight));
}

TEST(Styles, ShorthandsAreTakenApart) {
    const struct {
        const char* Style;
        QStringList Values;
    } cases[] = {
        {"margin: 1px 2px", {"margin-top=1px", "margin-right=2px", "margin-bottom=1px", "margin-left=2px"}},
        {"MARGIN = 1px 2px 3px",
         {"margin-top=1px", "margin-right=2px", "margin-bottom=3px", "margin-left=2px"}},
        {"border: 1px solid red",
         {"border-top-width=1px", "border-right-width=1px", "border-bottom-width=1px",
          "border-left-width=1px", "border-style=solid", "border-left-style=solid", "border-color=255",
          "border-left-color=255"}},
        {"border-left: 2px dashed rgb(0, 0, 255)",
         {"border-left-width=2px", "border-style=dashed", "border-left-style=dashed",
          "border-left-color=50266112"}},
        {"font: italic bold 12px/14px Arial",
         {"font-family=arial", "font-size=12px", "font-style=italic", "font-weight=bold",
          "line-height=14px"}},
        {"line-height: 9px; font: 12px Arial", {"font-family=arial", "font-size=12px", "line-height=normal"}},
        {"font: 12px / 2 Foo, 'Courier New', serif",
         {"font-family=foo,'courier new',serif", "font-size=12px", "line-height=2"}},
        {"font: 700 12px Courier New",
         {"font-family=courier new", "font-size=12px", "font-weight=700", "line-height=normal"}},
        {"font: bold normal 12px Arial",
         {"font-family=arial", "font-size=12px", "font-style=normal", "font-weight=bold",
          "font-variant=normal", "line-height=normal"}},
        {"font: small-caps 100 oblique x-large/120% Franklin Gothic Medium, 'Courier New', serif",
         {"font-family=franklin gothic medium,'courier new',serif", "font-size=x-large", "font-style=oblique",
          "font-weight=100", "font-variant=small-caps", "line-height=120%"}},
        {"background: url(x.gif) no-repeat right top #fff",
         {"background-color=50331647", "background-image=url(x.gif)", "background-repeat=no-repeat",
          "background-position=right top"}},
        {"background: none fixed", {"background-image=none", "background-attachment=fixed"}},
        {"list-style: url(Img/Dot.gif) square",
         {"list-style-image=url(Img/Dot.gif)", "list-style-type=square"}},
        {"background: url(x.gif) center / 50% auto no-repeat",
         {"background-image=url(x.gif)", "background-repeat=no-repeat", "background-position=center"}},
        {"list-style: square inside", {"list-style-type=square"}},
        {"list-style: none", {"list-style-image=none", "list-style-type=none"}},
        {"list-style: none url(a.gif)", {"list-style-image=url(a.gif)", "list-style-type=none"}},
        {"content: '('; background: url(data:image/png;base64,a=) red; width: 1px",
         {"background-color=255", "background-image=url(data:image/png;base64,a=)", "width=1px"}},
        {"background: url(It's  A (1).GIF) red; width: 1px",
         {"background-color=255", "background-image=url(It's  A (1).GIF)", "width=1px"}},
        {"list-style: url('Go!).PNG') square",
         {"list-style-image=url('Go!).PNG')", "list-style-type=square"}},
        {"font-family: 'x; color: lime; content: 'y'", {"font-family='x", "color=65280"}},
        {"width: 5PX !important; z-index: auto", {"width=5px", "z-index=0"}},
        {"/* color: red; */ color /* x */ : lime;; ; width", {"color=65280"}},
        {"font-family: \"Courier New\"", {"font-family=courier new"}},
        {"nonsense: 1; : ; = } {", {}},
    };
    for (const auto& c : cases)
        EXPECT_EQ(c.Values, ValuesOf(c.Style)) << c.Style;
}

// A value that isn't known says nothing, not even in part: the one before it counts.
TEST(Styles, UnknownValuesAreDropped) {
    const struct {
        const char* Known;
        std::vector<const char*> Unknown;
    } cases[] = {
        {"color: red", {"color: banana", "color: rgba(1,2,3,.5)", "color: var(--x)", "color: inherit"}},
        {"background: lime",
         {"background: rgba(114,159,207,0.1)", "background: rgba(1, 2, 3, 0.1) url(x.gif)",
          "background: linear-gradient(rgb(1,2,3) 0%, red 100%)", "background: #0001",
          "background: #12345678", "background-color: hsl(1, 2%, 3%)", "background-color: currentcolor"}},
        {"background: url(a.gif)",
         {"background-image: linear-gradient(red, blue)",
          "background-image: url(data:image/png;base64,a=", "background: url(b.gif), url(c.gif)"}},
        {"width: 50px",
         {"width: calc(100% - 2em)", "width: 10vw", "width: max-content", "width:", "width: x5"}},
        {"margin: 1px", {"margin: 0 calc(1px + 2px)", "margin: 1rem", "margin: 1px solid"}},
        {"font-size: 14px", {"font-size: 1.4rem", "font: 1.4rem Arial", "font: inherit"}},
        {"font-family: arial", {"font-family: inherit", "font-family: var(--mono)"}},
        {"border: 1px solid red",
         {"border: 2px solid rgba(0,0,0,.1)", "border: 2px wavy blue", "border-left: 2px solid var(--x)",
          "border-color: blue rgba(0,0,0,.1)"}},
        {"list-style: square", {"list-style: georgian", "list-style-type: '-'"}},
    };
    for (const auto& c : cases)
        for (const char* unknown : c.Unknown)
            EXPECT_EQ(ValuesOf(c.Known),
                      ValuesOf(QLatin1String(c.Known) + QLatin1String("; ") + QLatin1String(unknown)))
                << unknown;
}

// In a page it begins the tag after the styles.
TEST(Styles, AFileMayHoldALessThanSign) {
    for (const char* before : {"@media (width < 9px) {p {color: red}}", "i {content: '< '}"}) {
        TStyleList sheet;
        ReadStyleSheet(sheet, QLatin1String(before) + QLatin1String("p {color: lime}"), {});
        ASSERT_TRUE(sheet.Find("p")) << before;
        EXPECT_EQ(sheet.Find("p")->GetAssignedColor(), clLime) << before;
    }
}

TEST(Styles, AddressesBecomeAbsolute) {
    const struct {
        const char* Base;
        const char* Url;
        const char* Result;
    } cases[] = {
        {"D:\\s\\", "images/a.gif", "D:\\s\\images\\a.gif"},
        {"D:\\s\\", "'Images/a b.gif'", "D:\\s\\Images\\a b.gif"},
        {"D:\\s\\", "c:\\a.gif", "c:\\a.gif"},
        {"D:\\s\\", "\\\\host\\a.gif", "\\\\host\\a.gif"},
        {"/s/", "images/a.gif", "file:///s/images\\a.gif"},
        {"/s/", "http://g/a.gif", "http://g/a.gif"},
        {"/s/", "file:///g/a.gif", "file:///g/a.gif"},
        {"http://h/s/", "../a.gif", "http://h/a.gif"},
        {"http://h/s/", "http://g/a.gif", "http://g/a.gif"},
        {"", "a.gif", "a.gif"},
    };
    for (const auto& c : cases)
        for (const char* name : {"background", "background-image"}) {
            TStyleList sheet;
            ReadStyleSheet(sheet, QStringLiteral("p {%1: url(%2)}").arg(name, c.Url), c.Base);
            EXPECT_EQ(c.Result, sheet.Find("p")->GetBackgroundImage()) << c.Url;
        }
}

TEST(Styles, BackgroundsHaveTheirPlace) {
    const struct {
        const char* Position;
        TPositionKind X, Y;
        int XValue = 0, YValue = 0;
    } cases[] = {
        {"right", pkRight, pkCenter},          {"top", pkCenter, pkTop},
        {"top left", pkLeft, pkTop},           {"left top", pkLeft, pkTop},
        {"center right", pkRight, pkCenter},   {"10% 20%", pkPercent, pkPercent, 10, 20},
        {"bottom 5px", pkPixels, pkBottom, 5},
    };
    for (const auto& c : cases) {
        TProperties properties;
        ReadStyleAttribute(QLatin1String("background-repeat: repeat-x; background-position: ") + c.Position,
                           properties);
        const TBackgroundPosition position = properties.GetBackgroundPos();
        EXPECT_EQ(c.X, position.X.Kind) << c.Position;
        EXPECT_EQ(c.Y, position.Y.Kind) << c.Position;
        EXPECT_EQ(c.XValue, position.X.Value) << c.Position;
        EXPECT_EQ(c.YValue, position.Y.Value) << c.Position;
        EXPECT_TRUE(position.X.Repeat && !position.Y.Repeat) << c.Position;
    }
}

// What the last text of the page looks like
TEST(Styles, TheRuleThatSaysMostWins) {
    QString many; // later rules win, however many there are
    for (int i = 1; i <= 100; ++i)
        many += QStringLiteral("div p {color:#0000%1}").arg(i, 2, 16, QLatin1Char('0'));
    const struct {
        QString Styles;
        const char* Html;
        quint32 Color;
    } cases[] = {
        {"<!-- p {color: red} -->", "<p>a", 0x0000FF},
        {"h1, p {color: red} p {background-color: lime}", "<p>a", 0x0000FF},
        {"@import url(x); @media print { p {color: red} } p {color: blue}", "<p>a", 0xFF0000},
        {".x {color: red} td.x {color: blue}", "<table><td class=X>a", 0xFF0000},
        {"#y {color: lime} .x {color: red} td.x {color: blue}", "<table><td class=x id=Y>a", 0x00FF00},
        {"div p {color: red}", "<div><b><p>a", 0x0000FF},
        {"div p {color: red}", "<p>a", 0x000000},
        {"div #x {color: red}", "<div><p id=x>a", 0x0000FF},
        {"ul li b {color: red}", "<ul><li><i><b>a", 0x0000FF},
        {"li ul b {color: red}", "<ul><li><b>a", 0x000000},
        {many, "<div><p>a", 0x640000},
        {"div p {color: red} b p {color: blue} div p {margin: 0}", "<div><b><p>a", 0xFF0000},
        {"div b p {color: red} div p {color: blue}", "<div><b><p>a", 0x0000FF},
        {"div p.x {color: red} div b p {color: blue}", "<div><b><p class=x>a", 0x0000FF},
        {"p {color: red}", "<p style='color: blue'>a", 0xFF0000},
        {"p {color: red}", "<p><font color=blue>a", 0xFF0000},
        {"font {color: red}", "<font color=blue>a", 0x0000FF},
        {"p {color: banana}", "<p>a", 0x000000},
        {"/* <b> */ p {color: red} * {color: blue} ul > li {color: blue}", "<p>a", 0x0000FF},
        {"p {color: red", "<p>a", 0x0000FF},
        {"#x>#bar, p[title='a, b'], p:not(.x) {color: red}", "<div id=x><p title=a>a", 0x000000},
        {"#x>#bar, p, b + i {color: red}", "<p>a", 0x0000FF}, // those that are understood count
    };
    for (const auto& c : cases)
        EXPECT_EQ(c.Color, quint32(ColorOf("<STYLE>" + c.Styles + "</STYLE><BODY TEXT=#000000>" + c.Html)))
            << c.Styles.left(60).toStdString() << c.Html;
}

TEST(Styles, LinksChangeWithTheirState) {
    const struct {
        const char* Styles;
        quint32 Colors[4]; // as it is, visited, under the mouse, both
    } cases[] = {
        {"", {0xFF0000, 0x800080, 0xFF0000, 0xFF0000}},
        {":link {color: red}", {0x0000FF, 0x0000FF, 0x0000FF, 0x0000FF}},
        {"a:hover {color: red}", {0xFF0000, 0x800080, 0x0000FF, 0x0000FF}},
        {"a:visited {color: red}", {0xFF0000, 0x0000FF, 0xFF0000, 0xFF0000}},
    };
    for (const auto& c : cases)
        for (const TLinkState state : {lkPlain, lkVisited, lkHover, lkVisitedHover})
            EXPECT_EQ(c.Colors[state],
                      quint32(ColorOf(QStringLiteral("<STYLE>%1</STYLE><A HREF=x>a").arg(c.Styles), state)))
                << c.Styles << state;

    // Sizes that are told in parts of another mean that of the text around, whatever the state.
    for (const char* html :
         {"<A HREF=x STYLE='font-size:200%'>a", "<STYLE>#i {font-size: 2em}</STYLE><A HREF=x ID=i>a",
          "<A HREF=x><FONT STYLE='font-size:200%'>a"}) {
        TTestDocument test(html);
        TFontObj& run = *test.Text(0).Fonts().back();
        for (const int state : {0, 1, 2, 3}) {
            run.SetVisited(state & 1);
            run.SetHover(state & 2);
            EXPECT_EQ(-32, run.RunFont().Height()) << html << state;
        }
    }

    const std::pair<const char*, const char*> missing[] = {
        {"<FONT FACE=nowhere>a", ""}, // the default font, as in other text
        {"<SPAN STYLE='font-family: nowhere'>a", "Arial"},
    };
    for (const auto& [html, font] : missing) {
        TTestDocument test(QLatin1String("<P STYLE='font-family: Arial'><A HREF=x>") + html);
        EXPECT_EQ(font, test.Text(0).Fonts().back()->RunFont().Name()) << html;
    }
}

TEST(Styles, AnElementsOwnFontMeasuresIt) {
    UseTestFont(false); // that one has one size only
    TStyleList sheet;
    sheet.SetDefaults({.FontName = "Arial", .PreFontName = "Courier New"});
    TPropStack stack(sheet);
    const int em = stack.Top().Units().Em;
    stack.Open({"h1", {}, {}, {}, {}, {}});
    EXPECT_NEAR(2 * em, stack.Top().Units().Em, 1);
    stack.Open({"small", {}, {}, {}, {}, {}});
    EXPECT_EQ("18", ToText(stack.Top().Value(spFontSize)));
    UseTestFont(true);
}
