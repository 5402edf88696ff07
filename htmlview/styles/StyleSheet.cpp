#include "StyleSheet.h"

#include "HtmlColors.h"

TStyleList::TStyleList() = default;
TStyleList::~TStyleList() = default;

void TStyleList::Clear() {
    Rules_.clear();
    DescendantRules_.clear();
    HasHoverRules_ = false;
}

TProperties& TStyleList::Rule(const QString& key) {
    std::unique_ptr<TProperties>& rule = Rules_[key];
    if (!rule)
        rule = std::make_unique<TProperties>();
    return *rule;
}

const TProperties* TStyleList::Find(const QString& key) const {
    const auto rule = Rules_.find(key);
    return rule == Rules_.end() ? nullptr : rule->second.get();
}

// Rules for what lies inside of other elements

TStyleList::TSelector TStyleList::TSelector::From(const QString& text) {
    TSelector selector{text, {}, {}, {}};
    const auto split = [&](char mark, QString& part) {
        const qsizetype at = selector.Tag.indexOf(QLatin1Char(mark));
        if (at < 0)
            return;
        part = selector.Tag.mid(at + 1);
        selector.Tag.truncate(at);
    };
    split(':', selector.PseudoClass);
    split('#', selector.Id);
    split('.', selector.ClassName);
    return selector;
}

QString TStyleList::TSelector::Start() const {
    if (!Tag.isEmpty())
        return Tag;
    if (!ClassName.isEmpty())
        return QLatin1Char('.') + ClassName;
    return Id.isEmpty() ? QLatin1Char(':') + PseudoClass : QLatin1Char('#') + Id;
}

bool TStyleList::TSelector::Fits(const TElement& element) const {
    const auto fits = [](const QString& wanted, const QString& own) {
        return wanted.isEmpty() || wanted == own;
    };
    return fits(Tag, element.Tag) && fits(ClassName, element.ClassName) && fits(Id, element.Id) &&
           fits(PseudoClass, element.PseudoClass);
}

bool TStyleList::TDescendantRule::Applies(const TElement& element, const TPropStack& stack, int index) const {
    if (!Selectors.front().Fits(element))
        return false;
    size_t next = 1;
    for (int i = index - 1; i > 0 && next < Selectors.size(); --i)
        if (Selectors[next].Fits(stack[i].Element()))
            ++next;
    return next == Selectors.size();
}

QString TStyleList::AddDescendantRule(const QStringList& selectors) {
    const QString key = selectors.join(QLatin1Char(' ')) + QLatin1Char(' ') + QString::number(Rules_.size());
    TDescendantRule rule{{}, selectors.last(), &Rule(key)};
    for (auto selector = selectors.rbegin(); selector != selectors.rend(); ++selector)
        rule.Selectors.push_back(TSelector::From(*selector));

    std::vector<TDescendantRule>& rules = DescendantRules_[rule.Selectors.front().Start()];
    const auto order = [](const TDescendantRule& r) { return std::tuple(r.First, r.Selectors.size()); };
    rules.insert(std::ranges::upper_bound(rules, order(rule), {}, order), std::move(rule));
    return key;
}

void TStyleList::SetRuleProperty(const QString& key, const QString& name, const QString& text) {
    const auto property = PropertyIndexOf(name);
    if (!property)
        return;
    Rule(key).SetPropertyValue(*property, text);
    const auto color = ColorFromString(text, true);
    if (*property == spColor && color &&
        (key == QLatin1String(":link") || key == QLatin1String(":visited"))) {
        SetPseudoColor(QStringLiteral("hover"), *color);
        if (key == QLatin1String(":link"))
            SetPseudoColor(QStringLiteral("visited"), *color);
    }
    if (key.contains(QLatin1String(":hover")))
        HasHoverRules_ = true;
    if (key == QLatin1String("a"))
        SetRuleProperty(QStringLiteral("::link"), name, text);
}

void TStyleList::SetPseudoColor(const QString& name, TColor color) {
    if (const auto rule = Rules_.find(QLatin1String("::") + name); rule != Rules_.end())
        rule->second->SetValue(spColor, int(color));
}

// The viewer's own rules

void TStyleList::SetDefaults(const TDocumentDefaults& defaults) {
    Clear();
    const double size = DefaultFontSize_ = defaults.FontSize;
    const auto set = [&](const QStringList& keys,
                         std::initializer_list<std::pair<TStyleProperty, TStyleValue>> values) {
        for (const QString& key : keys)
            for (const auto& [property, value] : values)
                Rule(key).SetValue(property, value);
    };
    const auto text = [](const char* value) { return QString::fromLatin1(value); };
    const QString preFont = defaults.PreFontName;

    set({"default"}, {{spFontFamily, defaults.FontName},
                      {spFontSize, size},
                      {spFontStyle, text("none")},
                      {spFontWeight, text("normal")},
                      {spTextAlign, text("left")},
                      {spTextDecoration, text("none")},
                      {spTextTransform, int(ttNone)},
                      {spFontVariant, text("normal")},
                      {spColor, int(defaults.TextColor)},
                      {spMarginTop, defaults.MarginHeight},
                      {spMarginBottom, defaults.MarginHeight},
                      {spMarginLeft, defaults.MarginWidth},
                      {spMarginRight, defaults.MarginWidth},
                      {spVisibility, int(tvVisible)},
                      {spLetterSpacing, 0}});
    Rule("default").AssignCharset(defaults.Charset);

    set({"::link"}, {{spColor, int(WithPaletteFlag(defaults.LinkColor))},
                     {spTextDecoration, text(defaults.UnderlineLinks ? "underline" : "none")}});
    set({"::visited"}, {{spColor, int(WithPaletteFlag(defaults.VisitedColor))}});
    set({"::hover"}, {{spColor, int(WithPaletteFlag(defaults.HoverColor))}});

    set({"pre"}, {{spFontFamily, preFont},
                  {spFontSize, size * 10 / 12},
                  {spFontStyle, text("none")},
                  {spFontWeight, text("normal")},
                  {spTextDecoration, text("none")}});
    set({"p"}, {{spMarginTop, AutoSpacing}, {spMarginBottom, AutoSpacing}});
    set({AddDescendantRule({"pre", "p"})}, {{spMarginTop, 0}});
    set({"ul", "ol", "menu", "dir"}, {{spListStyleType, text("blank")},
                                      {spMarginTop, AutoSpacing},
                                      {spMarginBottom, AutoSpacing},
                                      {spMarginLeft, 35}});
    set({"dl"}, {{spListStyleType, text("none")}, {spMarginLeft, 0}, {spMarginTop, 0}, {spMarginBottom, 0}});
    set({"dd"}, {{spMarginLeft, 40}, {spMarginTop, 0}, {spMarginBottom, 0}});
    set({"blockquote"}, {{spMarginTop, AutoSpacing}, {spMarginBottom, 14}, {spMarginLeft, 35}});
    set({"code", "tt", "kbd", "samp"}, {{spFontFamily, preFont}, {spFontSize, text("0.833em")}});
    set({"b", "strong", "th"}, {{spFontWeight, text("bold")}});
    set({"sup"}, {{spFontSize, text("75%")}, {spVerticalAlign, text("super")}});
    set({"sub"}, {{spFontSize, text("75%")}, {spVerticalAlign, text("sub")}});
    set({"big"}, {{spFontSize, text("1.25em")}});
    set({"small"}, {{spFontSize, text("0.75em")}});
    set({"table"}, {{spTextAlign, text("none")}});
    set({"i", "em", "cite", "var", "address"}, {{spFontStyle, text("italic")}});
    set({"u"}, {{spTextDecoration, text("underline")}});
    set({"s", "strike"}, {{spTextDecoration, text("line-through")}});
    set({"center", "caption"}, {{spTextAlign, text("center")}});
    set({"input", "select", "textarea"}, {{spFontFamily, text("Arial Unicode MS, Arial")},
                                          {spFontSize, text("10pt")},
                                          {spFontStyle, text("none")},
                                          {spFontWeight, text("normal")},
                                          {spTextAlign, text("left")},
                                          {spTextDecoration, text("none")},
                                          {spColor, int(defaults.TextColor)}});
    set({"textarea"}, {{spFontFamily, preFont}});
    set({"hr"}, {{spMarginLeft, 0}, {spMarginRight, 0}, {spMarginTop, 10}, {spMarginBottom, 10}});
    constexpr int headingSizes[] = {24, 18, 14, 12, 10, 8};
    for (int level = 1; level <= 6; ++level)
        set({QStringLiteral("h%1").arg(level)}, {{spFontSize, size / 12 * headingSizes[level - 1]},
                                                 {spMarginTop, 19},
                                                 {spMarginBottom, 19},
                                                 {spFontWeight, text("bold")}});
}

// The cascade

void TStyleList::Cascade(const TElement& element, const TPropStack& stack, int index) const {
    TProperties& target = stack[index];
    MergeRules(target, element, stack, index);

    const QString title = element.Title.isEmpty() ? target.Element_.Title : element.Title;
    target.Element_ = element;
    target.Element_.Title = title;
    if (element.PseudoClass == QLatin1String("link"))
        BuildLinkFonts(stack, index);
    else
        target.UpdateLinkFonts();
}

// Applies the rules that fit the element, from the least to the most specific one.
void TStyleList::MergeRules(TProperties& target, const TElement& element, const TPropStack& stack,
                            int index) const {
    const QString& tag = element.Tag;
    const QString classPart = element.ClassName.isEmpty() ? QString() : QLatin1Char('.') + element.ClassName;
    const QString idPart = element.Id.isEmpty() ? QString() : QLatin1Char('#') + element.Id;
    const QString pseudoPart =
        element.PseudoClass.isEmpty() ? QString() : QLatin1Char(':') + element.PseudoClass;
    // Rules for these states are applied to a copy of the link's looks.
    const bool isState =
        element.PseudoClass == QLatin1String("hover") || element.PseudoClass == QLatin1String("visited");

    const auto merge = [&](const QString& key) {
        if (const TProperties* rule = Find(key))
            target.MergeRule(*rule);
    };
    const bool hasClass = !classPart.isEmpty();
    const bool hasPseudo = !pseudoPart.isEmpty();
    if (hasPseudo) // then it is an A
        merge(QLatin1Char(':') + pseudoPart);
    if (!isState)
        merge(tag);
    if (hasPseudo)
        merge(pseudoPart);
    if (hasClass && !isState) {
        merge(classPart);
        merge(tag + classPart);
    }
    if (hasPseudo) {
        merge(tag + pseudoPart);
        if (hasClass) {
            merge(classPart + pseudoPart);
            merge(tag + classPart + pseudoPart);
        }
    }
    if (!idPart.isEmpty()) {
        merge(idPart);
        merge(tag + idPart);
        if (hasClass)
            merge(classPart + idPart);
        if (hasPseudo) {
            merge(idPart + pseudoPart);
            merge(tag + idPart + pseudoPart);
        }
        if (hasClass)
            merge(tag + classPart + idPart);
        if (hasClass && hasPseudo) {
            merge(classPart + idPart + pseudoPart);
            merge(tag + classPart + idPart + pseudoPart);
        }
    }
    for (const QString& start : {tag, classPart, idPart, pseudoPart})
        if (const auto rules = DescendantRules_.find(start);
            !start.isEmpty() && rules != DescendantRules_.end())
            for (const TDescendantRule& rule : rules->second)
                if (rule.Applies(element, stack, index))
                    target.MergeRule(*rule.Properties);
    if (element.Style)
        target.MergeRule(*element.Style);

    if (const QString* size = std::get_if<QString>(&target.Values_[spFontSize])) {
        const double* around = std::get_if<double>(&stack[index - 1].Values_[spFontSize]);
        target.Values_[spFontSize] =
            ConvertFontSize(*size, around && *around > 0 ? *around : DefaultFontSize_, DefaultFontSize_);
    }
    target.Font_.reset();
}

// Each state begins with the link's own looks. Relative font sizes refer to the text around the link.
void TStyleList::BuildLinkFonts(const TPropStack& stack, int index) const {
    const auto looksOf = [&](const TProperties& base, const char* state) {
        auto properties = std::make_unique<TProperties>(base);
        TElement element = base.Element_;
        element.PseudoClass = QString::fromLatin1(state);
        MergeRules(*properties, element, stack, index);
        properties->TakeBackgroundForText();
        return properties;
    };
    TProperties& link = stack[index];
    link.TakeBackgroundForText();
    const auto visited = looksOf(link, "visited");
    link.LinkFonts_ = std::make_unique<TFontInfoArray>();
    (*link.LinkFonts_)[lkPlain] = link.GetFontInfo();
    (*link.LinkFonts_)[lkVisited] = visited->GetFontInfo();
    (*link.LinkFonts_)[lkHover] = looksOf(link, "hover")->GetFontInfo();
    (*link.LinkFonts_)[lkVisitedHover] = looksOf(*visited, "hover")->GetFontInfo();
}
