#include "StyleProperties.h"

#include "HtmlColors.h"
#include "StyleSheet.h"

#include <QHash>

namespace {

enum TPropertyReach {
    Inherited, // by the elements inside
    OfElement, // alone
    OfBox      // as OfElement, and NotSet stands for no value
};

// What a value can be besides the words of its property.
enum TValueKind { OfWords, OfLength, OfLengths, OfColors, OfUrls, OfFamilies, OfAnyText };

struct TPropertyRow {
    TStyleProperty Property;
    const char* Name;
    TPropertyReach Reach;
    TValueKind Kind;
    const char* Words = "";
};

constexpr char BorderStyles[] = "none hidden solid dashed dotted double groove ridge inset outset";
constexpr char BorderWidths[] = "thin medium thick";

constexpr TPropertyRow PropertyRows[] = {
    {spFontFamily, "font-family", Inherited, OfFamilies},
    {spFontSize, "font-size", Inherited, OfLength,
     "smaller larger xx-small x-small small medium large x-large xx-large"},
    {spFontStyle, "font-style", Inherited, OfWords, "none normal italic oblique"},
    {spFontWeight, "font-weight", Inherited, OfLength, "normal bold bolder lighter"},
    {spTextAlign, "text-align", Inherited, OfWords, "none left right center justify"},
    {spTextDecoration, "text-decoration", Inherited, OfWords, "none underline overline line-through blink"},
    {spLetterSpacing, "letter-spacing", Inherited, OfLength, "normal"},
    {spBorderStyle, "border-style", OfElement, OfWords, BorderStyles},
    {spColor, "color", Inherited, OfColors},
    {spBackgroundColor, "background-color", OfElement, OfColors},
    {spBorderColor, "border-color", OfElement, OfColors},
    {spMarginTop, "margin-top", OfBox, OfLength, "auto"},
    {spMarginRight, "margin-right", OfBox, OfLength, "auto"},
    {spMarginBottom, "margin-bottom", OfBox, OfLength, "auto"},
    {spMarginLeft, "margin-left", OfBox, OfLength, "auto"},
    {spPaddingTop, "padding-top", OfBox, OfLength},
    {spPaddingRight, "padding-right", OfBox, OfLength},
    {spPaddingBottom, "padding-bottom", OfBox, OfLength},
    {spPaddingLeft, "padding-left", OfBox, OfLength},
    {spBorderTopWidth, "border-top-width", OfBox, OfLength, BorderWidths},
    {spBorderRightWidth, "border-right-width", OfBox, OfLength, BorderWidths},
    {spBorderBottomWidth, "border-bottom-width", OfBox, OfLength, BorderWidths},
    {spBorderLeftWidth, "border-left-width", OfBox, OfLength, BorderWidths},
    {spBorderTopColor, "border-top-color", OfBox, OfColors},
    {spBorderRightColor, "border-right-color", OfBox, OfColors},
    {spBorderBottomColor, "border-bottom-color", OfBox, OfColors},
    {spBorderLeftColor, "border-left-color", OfBox, OfColors},
    {spBorderTopStyle, "border-top-style", OfBox, OfWords, BorderStyles},
    {spBorderRightStyle, "border-right-style", OfBox, OfWords, BorderStyles},
    {spBorderBottomStyle, "border-bottom-style", OfBox, OfWords, BorderStyles},
    {spBorderLeftStyle, "border-left-style", OfBox, OfWords, BorderStyles},
    {spWidth, "width", OfBox, OfLength, "auto"},
    {spHeight, "height", OfBox, OfLength, "auto"},
    {spTop, "top", OfBox, OfLength, "auto"},
    {spLeft, "left", OfBox, OfLength, "auto"},
    {spVisibility, "visibility", Inherited, OfWords, "visible hidden"},
    {spLineHeight, "line-height", Inherited, OfLength, "normal"},
    {spBackgroundImage, "background-image", OfElement, OfUrls, "none"},
    {spBackgroundPosition, "background-position", OfElement, OfLengths, "left right top bottom center"},
    {spBackgroundRepeat, "background-repeat", OfElement, OfWords, "repeat repeat-x repeat-y no-repeat"},
    {spBackgroundAttachment, "background-attachment", OfElement, OfWords, "scroll fixed local"},
    {spVerticalAlign, "vertical-align", Inherited, OfLength,
     "baseline sub super top text-top middle bottom text-bottom"},
    {spPosition, "position", OfElement, OfWords, "static relative absolute fixed sticky"},
    {spZIndex, "z-index", Inherited, OfLength, "auto"},
    {spListStyleType, "list-style-type", Inherited, OfWords,
     "none disc circle square decimal lower-alpha upper-alpha lower-roman upper-roman"},
    {spListStyleImage, "list-style-image", Inherited, OfUrls, "none"},
    {spFloat, "float", OfElement, OfWords, "none left right"},
    {spClear, "clear", OfElement, OfWords, "none left right both"},
    {spTextIndent, "text-indent", Inherited, OfLength},
    {spPageBreakBefore, "page-break-before", OfElement, OfAnyText},
    {spPageBreakAfter, "page-break-after", OfElement, OfAnyText},
    {spPageBreakInside, "page-break-inside", OfElement, OfAnyText},
    {spTextTransform, "text-transform", Inherited, OfWords, "none uppercase lowercase capitalize"},
    {spFontVariant, "font-variant", Inherited, OfWords, "normal small-caps"},
    {spDisplay, "display", OfElement, OfAnyText},
};
static_assert(std::size(PropertyRows) == StylePropertyCount &&
                  std::ranges::adjacent_find(PropertyRows, std::greater_equal{}, &TPropertyRow::Property) ==
                      std::end(PropertyRows),
              "each property has its row, at its place");
static_assert(std::ranges::all_of(PropertyRows,
                                  [](const TPropertyRow& row) {
                                      const bool isInBox =
                                          row.Property >= spMarginTop && row.Property <= spLeft;
                                      return isInBox == (row.Reach == OfBox);
                                  }),
              "what a box holds stands together among the properties");

QString TextOf(const TStyleValue& value) {
    const QString* text = std::get_if<QString>(&value);
    return text ? text->trimmed() : QString();
}

template <class T, size_t N>
T CodeOf(const QString& name, const std::pair<const char*, T> (&codes)[N], T otherwise) {
    for (const auto& [known, code] : codes)
        if (name == QLatin1String(known))
            return code;
    return otherwise;
}

TBorderLine BorderLineFrom(const TStyleValue& value) {
    static constexpr std::pair<const char*, TBorderLine> codes[] = {
        {"solid", blSolid}, {"inset", blInset},   {"outset", blOutset}, {"groove", blGroove},
        {"ridge", blRidge}, {"dashed", blDashed}, {"dotted", blDotted}, {"double", blDouble}};
    return CodeOf(TextOf(value), codes, blNone);
}

bool IsBold(const TStyleValue& weight) {
    const QString text = TextOf(weight);
    return text.contains(QLatin1String("bold")) || text.toInt() > 599;
}

void TakeStyles(TFontStyles& styles, const TProperties& from) {
    const QString slant = TextOf(from.Value(spFontStyle));
    const QString line = TextOf(from.Value(spTextDecoration));
    styles.setFlag(fsBold, IsBold(from.Value(spFontWeight)));
    styles.setFlag(fsItalic, slant == QLatin1String("italic") || slant == QLatin1String("oblique"));
    styles.setFlag(fsUnderline, line == QLatin1String("underline"));
    styles.setFlag(fsStrikeOut, line == QLatin1String("line-through"));
}

struct TCharset {
    int OfFonts; // of the fonts that have its letters
    int CodePage;
};

// The number is a charset of fonts or a code page, as FindCharset gives it.
TCharset CharsetOf(int number, int codePageOtherwise) {
    static const QHash<int, int> pages{{0, 1252},   {1, 0},      {2, 0},      {77, 2},     {128, 932},
                                       {129, 949},  {130, 1361}, {134, 936},  {136, 950},  {161, 1253},
                                       {162, 1254}, {163, 1258}, {177, 1255}, {178, 1256}, {186, 1257},
                                       {204, 1251}, {222, 874},  {238, 1250}, {255, 1}};
    static const QHash<int, int> fonts{{866, 204},   {20866, 204}, {21866, 204}, {28592, 238},
                                       {28593, 162}, {28594, 186}, {28595, 204}, {28596, 178},
                                       {28597, 161}, {28598, 177}, {28600, 186}, {28603, 186},
                                       {28604, 0},   {28605, 0},   {28606, 238}, {65001, 0}};
    if (fonts.contains(number))
        return {fonts[number], number};
    return {number, pages.value(number, codePageOtherwise)};
}

int NextSerial() {
    static int serial = 0;
    return ++serial;
}

} // namespace

std::optional<TStyleProperty> PropertyIndexOf(const QString& name) {
    static const QHash<QString, TStyleProperty> properties = [] {
        QHash<QString, TStyleProperty> result;
        for (const TPropertyRow& row : PropertyRows)
            result.insert(QString::fromLatin1(row.Name), row.Property);
        return result;
    }();
    const auto found = properties.find(name);
    return found == properties.end() ? std::nullopt : std::optional(*found);
}

bool IsKnownValue(TStyleProperty property, const QString& text) {
    const TPropertyRow& row = PropertyRows[property];
    const QStringList words = QString::fromLatin1(row.Words).split(QLatin1Char(' '), Qt::SkipEmptyParts);
    const QStringList parts = text.split(QLatin1Char(' '), Qt::SkipEmptyParts);
    const bool isKnown = !parts.isEmpty() && std::ranges::all_of(parts, [&](const QString& part) {
        return words.contains(part) || (row.Kind == OfLengths && IsLength(part));
    });
    switch (row.Kind) {
    case OfWords:
    case OfLengths:
        return isKnown;
    case OfLength: // also "12 pt"
        return words.contains(text.trimmed()) || IsLength(text);
    case OfColors:
        return ColorFromString(text, true).has_value();
    case OfUrls: // one picture, not several on each other
        return isKnown || (text.startsWith(QLatin1String("url(")) && !text.contains(QLatin1String("),")) &&
                           !UrlFromCss(text).isEmpty());
    case OfFamilies:
        return !text.isEmpty() && !text.contains(QLatin1Char('(')) && text != QLatin1String("inherit") &&
               text != QLatin1String("initial") && text != QLatin1String("unset");
    case OfAnyText:
        return true;
    }
    return false;
}

QString UrlFromCss(const QString& value) {
    const qsizetype open = value.indexOf(QLatin1String("url("));
    const qsizetype close = value.lastIndexOf(QLatin1Char(')')); // names can hold one, too
    if (open < 0 || close < open)
        return {};
    const QString url = value.mid(open + 4, close - open - 4).trimmed();
    const bool isQuoted = url.size() > 2 && (url[0] == '"' || url[0] == '\'');
    return isQuoted ? url.mid(1, url.size() - 2) : url;
}

TProperties::TProperties() : Serial_(NextSerial()) {
    std::fill(Values_.begin() + spMarginTop, Values_.begin() + spLeft + 1, NotSet);
}

TProperties::~TProperties() = default;

void TProperties::Reset() {
    Element_ = {};
    Serial_ = NextSerial();
    Set_.fill(false);
    TextBackground_ = TransparentColor;
    Charset_ = DefaultCharset;
    CodePage_ = 0;
    LinkFonts_.reset();
    Font_.reset();
}

TProperties::TProperties(const TProperties& other)
    : Element_(other.Element_), Serial_(NextSerial()), Values_(other.Values_), Set_(other.Set_),
      TextBackground_(other.TextBackground_), Charset_(other.Charset_), CodePage_(other.CodePage_) {}

// Values

void TProperties::SetPropertyByName(const QString& name, const QString& text) {
    if (const auto property = PropertyIndexOf(name))
        SetPropertyValue(*property, text);
}

void TProperties::SetPropertyValue(TStyleProperty property, const QString& text) {
    const auto color = ColorFromString(text, true);
    switch (property) {
    case spBorderStyle:
        for (const TStyleProperty side :
             {spBorderStyle, spBorderTopStyle, spBorderRightStyle, spBorderBottomStyle, spBorderLeftStyle})
            SetValue(side, text);
        break;
    case spBorderTopStyle:
    case spBorderRightStyle:
    case spBorderBottomStyle:
    case spBorderLeftStyle:
        SetValue(property, text);
        if (text != QLatin1String("none"))
            SetValue(spBorderStyle, text);
        break;
    case spBorderColor:
        if (color)
            for (const TStyleProperty side : {spBorderColor, spBorderTopColor, spBorderRightColor,
                                              spBorderBottomColor, spBorderLeftColor})
                SetValue(side, int(*color));
        break;
    case spColor:
    case spBackgroundColor:
    case spBorderTopColor:
    case spBorderRightColor:
    case spBorderBottomColor:
    case spBorderLeftColor:
        if (color)
            SetValue(property, int(*color));
        break;
    case spVisibility:
        SetValue(property, text == QLatin1String("hidden") ? int(tvHidden) : int(tvVisible));
        break;
    case spTextTransform:
        SetValue(property, int(text == QLatin1String("uppercase")   ? ttUpper
                               : text == QLatin1String("lowercase") ? ttLower
                                                                    : ttNone));
        break;
    case spZIndex:
        SetValue(property, text.toInt());
        break;
    default:
        SetValue(property, text);
    }
}

void TProperties::SetValue(TStyleProperty property, TStyleValue value) {
    Values_[property] = std::move(value);
    Set_[property] = true;
    Font_.reset();
}

void TProperties::AssignIfUnset(TStyleProperty property, TStyleValue value) {
    if (Set_[property])
        return;
    SetValue(property, std::move(value));
    UpdateLinkFonts();
}

void TProperties::InitFromDefault(const TProperties& defaultRule) {
    Values_ = defaultRule.Values_;
    AssignCharset(defaultRule.Charset_);
    Element_.Tag = QStringLiteral("default");
}

void TProperties::AssignCharset(int charset) {
    const TCharset found = CharsetOf(charset, CodePage_);
    Charset_ = found.OfFonts;
    CodePage_ = found.CodePage;
    Font_.reset();
    if (LinkFonts_)
        for (ThtFontInfo& font : *LinkFonts_)
            font.Charset = Charset_;
}

// Inheritance

void TProperties::Inherit(const TProperties& parent) {
    TakeValues(parent);
    TakeContext(parent);
}

// For all that the element doesn't say itself. What is in a SPAN takes nearly everything.
void TProperties::TakeValues(const TProperties& parent) {
    const bool takesAll = parent.Element_.Tag == QLatin1String("span");
    for (size_t i = 0; i < StylePropertyCount; ++i) {
        if (Set_[i])
            continue;
        const TPropertyReach reach = PropertyRows[i].Reach;
        if (takesAll ? i != spBorderStyle : reach == Inherited)
            Values_[i] = parent.Values_[i];
        else
            Values_[i] = reach == OfBox ? TStyleValue(NotSet) : TStyleValue();
    }
}

void TProperties::Reinherit(const TProperties& parent) {
    TakeValues(parent);
    TextBackground_ = parent.TextBackground_;
    TakeBackgroundForText();
    Font_.reset();
    LinkFonts_.reset();
    if (parent.LinkFonts_) {
        LinkFonts_ = std::make_unique<TFontInfoArray>(*parent.LinkFonts_);
        UpdateLinkFonts();
    }
}

void TProperties::TakeContext(const TProperties& parent) {
    TextBackground_ = parent.TextBackground_;
    Charset_ = parent.Charset_;
    CodePage_ = parent.CodePage_;
    Element_.Title = parent.Element_.Title;
    if (parent.LinkFonts_)
        LinkFonts_ = std::make_unique<TFontInfoArray>(*parent.LinkFonts_);
}

void TProperties::MergeRule(const TProperties& rule) {
    for (int i = 0; i < StylePropertyCount; ++i) {
        const TStyleValue& value = rule.Values_[size_t(i)];
        if (std::holds_alternative<std::monostate>(value) ||
            (PropertyRows[i].Reach == OfBox && value == TStyleValue(NotSet)))
            continue;
        Values_[size_t(i)] = value;
        Set_[size_t(i)] = true;
    }
}

// What an element within a link says about its text applies to each state of the link.
void TProperties::UpdateLinkFonts() {
    if (!LinkFonts_)
        return;
    const ThtFontInfo own = GetFontInfo();
    const TFontStyles lines = fsUnderline | fsStrikeOut;
    // Where no named font is installed, a style leaves that of the link, but FONT takes the default one.
    const bool changesName =
        Set_[spFontFamily] && (!own.Name.isEmpty() || TextOf(Values_[spFontFamily]).isEmpty());
    for (ThtFontInfo& font : *LinkFonts_) {
        if (changesName)
            font.Name = own.Name;
        if (Set_[spFontSize])
            font.Size = own.Size;
        if (Set_[spFontWeight])
            font.Style.setFlag(fsBold, own.Style.testFlag(fsBold));
        if (Set_[spFontStyle])
            font.Style.setFlag(fsItalic, own.Style.testFlag(fsItalic));
        if (Set_[spTextDecoration]) { // a line joins those of the link
            if (TextOf(Values_[spTextDecoration]) == QLatin1String("none"))
                font.Style &= ~lines;
            font.Style |= own.Style & lines;
        }
        if (Set_[spLetterSpacing])
            font.LetterSpacing = own.LetterSpacing;
        if (Set_[spColor])
            font.Color = own.Color;
        if (Set_[spBackgroundColor])
            font.BackgroundColor = GetBackgroundColor();
    }
}

// Fonts

ThtFontInfo TProperties::GetFontInfo() const {
    ThtFontInfo info;
    info.Name = FirstInstalledFont(TextOf(Values_[spFontFamily]));
    if (const double* points = std::get_if<double>(&Values_[spFontSize]))
        info.Size = *points;
    TakeStyles(info.Style, *this);
    const int* color = std::get_if<int>(&Values_[spColor]);
    info.Color = color ? TColor(*color) : clBlack;
    info.BackgroundColor = TextBackground_;
    info.Charset = Charset_;
    info.LetterSpacing = Values_[spLetterSpacing];
    return info;
}

const TFontRef& TProperties::GetFont() const {
    if (!Font_)
        Font_ = FontFor(GetFontInfo());
    return Font_;
}

TFontInfoArray TProperties::LinkFonts() const {
    if (LinkFonts_)
        return *LinkFonts_;
    TFontInfoArray fonts; // alike when no link is around
    fonts.fill(GetFontInfo());
    return fonts;
}

void TProperties::TakeBackgroundForText() {
    if (const TColor color = GetBackgroundColor(); Set_[spBackgroundColor]) {
        TextBackground_ = color;
        Font_.reset();
    }
}

// What single values mean

TBoxValues TProperties::GetBoxVariants() const {
    TBoxValues box;
    for (int i = spBackgroundColor; i <= spLeft; ++i)
        box[TStyleProperty(i)] = Values_[size_t(i)];
    for (const TSide side : {sdTop, sdRight, sdBottom, sdLeft})
        box.BorderStyle(side) = int(BorderLineFrom(box.BorderStyle(side)));
    return box;
}

bool TProperties::HasBorderStyle() const {
    return !TextOf(Values_[spBorderStyle]).isEmpty();
}

TBorderLine TProperties::BorderStyleCode() const {
    return BorderLineFrom(Values_[spBorderStyle]);
}

TColor TProperties::GetBackgroundColor() const {
    const int* color = std::get_if<int>(&Values_[spBackgroundColor]);
    return Set_[spBackgroundColor] && color ? TColor(*color) : TransparentColor;
}

TColor TProperties::GetAssignedColor() const {
    const int* color = std::get_if<int>(&Values_[spColor]);
    return Set_[spColor] && color ? TColor(*color) : TransparentColor;
}

QString TProperties::GetBackgroundImage() const {
    return UrlFromCss(TextOf(Values_[spBackgroundImage]));
}

bool TProperties::NamesBackgroundImage() const {
    return TextOf(Values_[spBackgroundImage]) == QLatin1String("none") || !GetBackgroundImage().isEmpty();
}

TBackgroundPosition TProperties::GetBackgroundPos() const {
    TBackgroundPosition position;
    if (const QString text = TextOf(Values_[spBackgroundPosition]); !text.isEmpty()) {
        const QStringList words = text.split(QLatin1Char(' '), Qt::SkipEmptyParts);
        TAxisPosition halves[2] = {{pkCenter, 0, true}, {pkCenter, 0, true}};
        int half = 0;
        for (int i = 0; i < std::min(2, int(words.size())); ++i) {
            const QString& word = words[i];
            if (word == QLatin1String("left") || word == QLatin1String("right")) {
                if (half == 1)
                    halves[1] = halves[0];
                halves[0] = {word == QLatin1String("left") ? pkLeft : pkRight, 0, true};
            } else if (word == QLatin1String("top") || word == QLatin1String("bottom")) {
                halves[1] = {word == QLatin1String("top") ? pkTop : pkBottom, 0, true};
                half = 0;
                continue;
            } else if (word == QLatin1String("center")) {
                halves[half] = {pkCenter, 0, true};
            } else {
                halves[half] = {word.contains(QLatin1Char('%')) ? pkPercent : pkPixels,
                                ConvertLength(word, false, 100, 0, Units()), true};
            }
            half = 1;
        }
        position.X = halves[0];
        position.Y = halves[1];
    }
    const QString repeat = TextOf(Values_[spBackgroundRepeat]);
    const bool never = repeat == QLatin1String("no-repeat");
    position.X.Repeat = !never && repeat != QLatin1String("repeat-y");
    position.Y.Repeat = !never && repeat != QLatin1String("repeat-x");
    position.Fixed = TextOf(Values_[spBackgroundAttachment]) == QLatin1String("fixed");
    return position;
}

TAlignCode TProperties::GetVertAlign() const {
    static constexpr std::pair<const char*, TAlignCode> codes[] = {
        {"top", acTop},       {"text-top", acTop}, {"middle", acMiddle}, {"baseline", acBaseline},
        {"bottom", acBottom}, {"sub", acSub},      {"super", acSuper}};
    return CodeOf(TextOf(Values_[spVerticalAlign]), codes, acNone);
}

TAlignCode TProperties::GetFloat() const {
    static constexpr std::pair<const char*, TAlignCode> codes[] = {{"left", acLeft}, {"right", acRight}};
    return CodeOf(TextOf(Values_[spFloat]), codes, acNone);
}

TClearSide TProperties::GetClear() const {
    static constexpr std::pair<const char*, TClearSide> codes[] = {
        {"left", csLeft}, {"right", csRight}, {"both", csBoth}};
    return CodeOf(TextOf(Values_[spClear]), codes, csNone);
}

TPositioning TProperties::GetPosition() const {
    static constexpr std::pair<const char*, TPositioning> codes[] = {{"absolute", poAbsolute},
                                                                     {"relative", poRelative}};
    return CodeOf(TextOf(Values_[spPosition]), codes, poStatic);
}

bool TProperties::IsVisible() const {
    return Values_[spVisibility] != TStyleValue(int(tvHidden));
}

bool TProperties::IsDisplayNone() const {
    return TextOf(Values_[spDisplay]) == QLatin1String("none");
}

int TProperties::GetZIndex() const {
    const int* index = std::get_if<int>(&Values_[spZIndex]);
    return index ? std::clamp(*index, -MaxLength, MaxLength) : 0;
}

QString TProperties::TextAlign() const {
    return TextOf(Values_[spTextAlign]);
}

int TProperties::GetLineHeight() const {
    const QString text = TextOf(Values_[spLineHeight]);
    if (text.isEmpty() || text == QLatin1String("normal"))
        return -1;
    const TFontUnits units = Units();
    return std::max(-1, ConvertLength(text, true, units.Em, -1, units));
}

int TProperties::GetTextIndent(bool& isPercent) const {
    const QString text = TextOf(Values_[spTextIndent]);
    isPercent = text.contains(QLatin1Char('%'));
    if (text.isEmpty())
        return 0;
    if (isPercent)
        return ConvertLength(text, true, 100, 0, {});
    const int em = Units().Em;
    return ConvertLength(text, false, 0, 0, {em, em});
}

TTextTransform TProperties::GetTextTransform() const {
    const int* code = std::get_if<int>(&Values_[spTextTransform]);
    return code ? TTextTransform(*code) : ttNone;
}

bool TProperties::IsSmallCaps() const {
    return TextOf(Values_[spFontVariant]) == QLatin1String("small-caps");
}

TListStyle TProperties::GetListStyleType() const {
    static constexpr std::pair<const char*, TListStyle> codes[] = {
        {"circle", lsCircle},          {"decimal", lsDecimal},        {"disc", lsDisc},
        {"lower-alpha", lsLowerAlpha}, {"lower-roman", lsLowerRoman}, {"none", lsNone},
        {"square", lsSquare},          {"upper-alpha", lsUpperAlpha}, {"upper-roman", lsUpperRoman}};
    return CodeOf(TextOf(Values_[spListStyleType]), codes, lsBlank);
}

QString TProperties::GetListStyleImage() const {
    return UrlFromCss(TextOf(Values_[spListStyleImage]));
}

// The open elements

TPropStack::TPropStack(TStyleList& sheet) : Sheet_(sheet) {
    Items_.push_back(std::make_unique<TProperties>());
    if (const TProperties* defaults = sheet.Find(QStringLiteral("default")))
        Top().InitFromDefault(*defaults);
}

TPropStack::~TPropStack() = default;

int TPropStack::Find(const QString& tag) const {
    for (int i = Last(); i > 0; --i)
        if ((*this)[i].Element().Tag == tag)
            return i;
    return -1;
}

std::unique_ptr<TProperties> TPropStack::New() {
    if (Spare_.empty())
        return std::make_unique<TProperties>();
    auto properties = std::move(Spare_.back());
    Spare_.pop_back();
    properties->Reset();
    return properties;
}

void TPropStack::DropLast() {
    Spare_.push_back(std::move(Items_.back()));
    Items_.pop_back();
}

TProperties& TPropStack::Open(const TElement& element) {
    auto properties = New();
    properties->Inherit(Top());
    constexpr int mostOpen = 500; // a further element replaces the last one
    if (Last() >= mostOpen)
        DropLast();
    Items_.push_back(std::move(properties));
    Sheet_.Cascade(element, *this, Last());
    return Top();
}

void TPropStack::Close(int index) {
    Spare_.push_back(std::move(Items_[size_t(index)]));
    Items_.erase(Items_.begin() + index);
    for (int i = index; i <= Last(); ++i) {
        TProperties& open = (*this)[i];
        open.Reinherit((*this)[i - 1]);
        if (!open.HasLinkFonts() && open.Element().PseudoClass == QLatin1String("link"))
            Sheet_.BuildLinkFonts(*this, i);
    }
}

void TPropStack::CloseSince(int mark) {
    while (Last() > 0 && Top().Serial() > mark)
        DropLast();
}
