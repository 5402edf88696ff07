#pragma once

#include "StyleProperties.h"

#include <unordered_map>

// The viewer's settings for what a document doesn't say itself.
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
// A key is made of tag, class, ID and pseudo-class, as "a.menu:visited". That of a rule for elements within
// others ends with a number, as "ul li a 10": each of these rules keeps its own place in the cascade.
class TStyleList {
public:
    TStyleList();
    ~TStyleList();

    void Clear();
    void SetDefaults(const TDocumentDefaults& defaults); // instead of all rules

    QString AddDescendantRule(const QStringList& selectors); // from the outermost in; answers its key
    void SetRuleProperty(const QString& key, const QString& name, const QString& text);
    void SetPseudoColor(const QString& name, TColor color); // "link", "visited" or "hover"
    const TProperties* Find(const QString& key) const;

    // Whether a rule changes links under the mouse
    bool HasHoverRules() const { return HasHoverRules_; }

private:
    friend class TPropStack;

    struct TSelector {
        QString Tag;
        QString ClassName;
        QString Id;
        QString PseudoClass;

        static TSelector From(const QString& text);
        QString Start() const; // its key in DescendantRules_
        bool Fits(const TElement& element) const;
    };
    struct TDescendantRule {
        std::vector<TSelector> Selectors; // from the innermost out
        QString First;
        const TProperties* Properties;

        bool Applies(const TElement& element, const TPropStack& stack, int index) const;
    };

    TProperties& Rule(const QString& key);

    // For the element at an index of the stack
    void Cascade(const TElement& element, const TPropStack& stack, int index) const;
    void MergeRules(TProperties& target, const TElement& element, const TPropStack& stack, int index) const;
    void BuildLinkFonts(const TPropStack& stack, int index) const;

    std::unordered_map<QString, std::unique_ptr<TProperties>> Rules_;
    std::unordered_map<QString, std::vector<TDescendantRule>>
        DescendantRules_; // by the start of the innermost
    double DefaultFontSize_ = 12;
    bool HasHoverRules_ = false;
};
