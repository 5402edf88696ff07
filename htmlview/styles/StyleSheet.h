#pragma once

#include "StyleProperties.h"

#include <map>

// What the viewer says about documents that say nothing themselves.
struct TDocumentDefaults {
    QString FontName;
    QString PreFontName;
    double FontSize = 12;
    int MarginWidth = 0;
    int MarginHeight = 0;
    int Charset = DefaultCharset;
    bool UnderlineLinks = true;
    bool LinksActive = false; // they change their colour under the mouse
    TColor TextColor = clBtnText;
    TColor LinkColor = clBlue;
    TColor VisitedColor = clPurple;
    TColor HoverColor = clBlue;
    TColor Background = clBtnFace;
};

// The rules that apply to a document: the viewer's own, then those of its style sheets.
//
// A key is made of tag, class, ID and pseudo-class, as "a.menu:visited". For what lies inside of other
// elements it goes on with them, from the innermost out: "a 210li ul " says "ul li a", with two elements
// around, and was the tenth such rule.
class TStyleList {
public:
    TStyleList();
    ~TStyleList();

    void Clear();
    void SetDefaults(const TDocumentDefaults& defaults); // instead of all rules
    double DefaultFontSize() const { return DefaultFontSize_; }

    void SetRuleProperty(const QString& key, const QString& name, const QString& text);
    QString DescendantKey(const QStringList& selectors);    // from the outermost in
    void SetPseudoColor(const QString& name, TColor color); // "link", "visited" or "hover"
    const TProperties* Find(const QString& key) const;

    // Whether a rule changes links under the mouse.
    bool HasHoverRules() const { return HasHoverRules_; }

private:
    friend class TPropStack;

    struct TRule;

    void Cascade(TProperties& element, const TElement& names, const TPropStack& stack, int index) const;

    std::multimap<QString, std::unique_ptr<TRule>> Rules_; // by key, in plain character order
    double DefaultFontSize_ = 12;
    int NextSequence_ = 10;
    bool HasHoverRules_ = false;
};
