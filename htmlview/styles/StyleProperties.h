#pragma once

#include "ViewerFonts.h"

#include <memory>
#include <optional>
#include <vector>

class TProperties;
class TStyleList;

// What rules look at.
struct TElement {
    QString Tag; // as the next three: in lower case
    QString ClassName;
    QString Id;
    QString PseudoClass; // "link" for an A with HREF
    QString Title;
    std::shared_ptr<const TProperties> Style; // of its STYLE attribute
};

// The style of an open element, of a rule or of a STYLE attribute.
class TProperties {
public:
    TProperties();
    ~TProperties();
    TProperties(const TProperties& other);
    TProperties& operator=(const TProperties&) = delete;

    const TElement& Element() const { return Element_; }
    int Serial() const { return Serial_; } // no two sets have the same

    const TStyleValue& Value(TStyleProperty property) const { return Values_[property]; }
    bool IsSet(TStyleProperty property) const { return Set_[property]; } // for this element itself

    // The text as it stands in a STYLE attribute, when it is known. Names that are no properties are ignored.
    void SetPropertyByName(const QString& name, const QString& text);
    void SetPropertyValue(TStyleProperty property, const QString& text);
    void SetValue(TStyleProperty property, TStyleValue value); // as it is

    // What an HTML attribute asks for: it counts unless a rule or the STYLE attribute has said otherwise.
    void AssignIfUnset(TStyleProperty property, TStyleValue value);

    void InitFromDefault(const TProperties& defaultRule);
    void AssignCharset(int charset);
    int CodePage() const { return CodePage_; }

    // The font of the element, built when it is first asked for.
    const TFontRef& GetFont() const;
    ThtFontInfo GetFontInfo() const;
    TFontUnits Units() const { return GetFont()->Units; }
    bool HasLinkFonts() const { return LinkFonts_ != nullptr; }
    TFontInfoArray LinkFonts() const; // of a link or what is inside of one

    // Puts the element's background behind its text and that of the elements inside.
    void TakeBackgroundForText();

    TBoxValues GetBoxVariants() const;
    bool HasBorderStyle() const;
    TBorderLine BorderStyleCode() const;
    TColor GetBackgroundColor() const; // of the element itself, else transparent
    TColor GetAssignedColor() const;
    QString GetBackgroundImage() const; // its address, or empty
    bool NamesBackgroundImage() const;  // "none" counts too
    TBackgroundPosition GetBackgroundPos() const;

    TAlignCode GetVertAlign() const; // acNone when there is none; also acSub and acSuper
    TAlignCode GetFloat() const;     // acLeft, acRight or acNone
    TClearSide GetClear() const;
    TPositioning GetPosition() const;
    bool IsVisible() const;
    bool IsDisplayNone() const;
    int GetZIndex() const;

    QString TextAlign() const;
    int GetLineHeight() const; // -1: normal
    int GetTextIndent(bool& isPercent) const;
    TTextTransform GetTextTransform() const;
    bool IsSmallCaps() const;
    TListStyle GetListStyleType() const;
    QString GetListStyleImage() const;

private:
    friend class TPropStack;
    friend class TStyleList;

    void Reset();                              // for the next element, whose values Inherit gives
    void Inherit(const TProperties& parent);   // for a new element
    void Reinherit(const TProperties& parent); // after an element between the two was closed
    void TakeValues(const TProperties& parent);
    void TakeContext(const TProperties& parent);
    void MergeRule(const TProperties& rule);
    void UpdateLinkFonts();

    TElement Element_;
    int Serial_;
    std::array<TStyleValue, StylePropertyCount> Values_;
    std::array<bool, StylePropertyCount> Set_{};
    TColor TextBackground_ = TransparentColor;
    int Charset_ = DefaultCharset;
    int CodePage_ = 0;
    std::unique_ptr<TFontInfoArray> LinkFonts_;
    mutable TFontRef Font_;
};

std::optional<TStyleProperty> PropertyIndexOf(const QString& name);
bool IsKnownValue(TStyleProperty property, const QString& text); // in lower case
QString UrlFromCss(const QString& value);                        // of "url(...)", else empty

// The open elements, from the document's defaults to the innermost one.
class TPropStack {
public:
    explicit TPropStack(TStyleList& sheet); // holds the defaults
    ~TPropStack();

    int Last() const { return int(Items_.size()) - 1; }
    TProperties& Top() const { return *Items_.back(); }
    TProperties& operator[](int index) const { return *Items_[size_t(index)]; }
    int Find(const QString& tag) const; // the innermost one; -1 when none is open, the defaults never count

    // The new element inherits, and the rules that fit it are applied.
    TProperties& Open(const TElement& element);

    // Closes one element. Those opened after it stay open and inherit anew.
    void Close(int index);

    // CloseSince closes all elements opened after the mark, even if others have been closed meanwhile.
    int Mark() const { return Top().Serial(); }
    void CloseSince(int mark);

private:
    std::unique_ptr<TProperties> New();
    void DropLast();

    TStyleList& Sheet_;
    std::vector<std::unique_ptr<TProperties>> Items_;
    std::vector<std::unique_ptr<TProperties>> Spare_; // used again: a page has one for each of its tags
};
