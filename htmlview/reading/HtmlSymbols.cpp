#include "HtmlSymbols.h"

#include <QHash>

namespace {

struct TTag {
    const char* Name;
    THtmlSymbol Start;
    THtmlSymbol End;
};

constexpr TTag Tags[] = {
    {"HTML", SymHtml, SymEndHtml},
    {"TITLE", SymTitle, SymEndTitle},
    {"BODY", SymBody, SymEndBody},
    {"HEAD", SymHead, SymEndHead},
    {"B", SymB, SymEndB},
    {"I", SymI, SymEndI},
    {"H", SymH, SymEndH},
    {"EM", SymEm, SymEndEm},
    {"STRONG", SymStrong, SymEndStrong},
    {"U", SymU, SymEndU},
    {"CITE", SymCite, SymEndCite},
    {"VAR", SymVar, SymEndVar},
    {"TT", SymTt, SymEndTt},
    {"CODE", SymCode, SymEndCode},
    {"KBD", SymKbd, SymEndKbd},
    {"SAMP", SymSamp, SymEndSamp},
    {"OL", SymOl, SymEndOl},
    {"UL", SymUl, SymEndUl},
    {"DIR", SymDir, SymEndDir},
    {"MENU", SymMenu, SymEndMenu},
    {"DL", SymDl, SymEndDl},
    {"A", SymA, SymEndA},
    {"ADDRESS", SymAddress, SymEndAddress},
    {"BLOCKQUOTE", SymBlockQuote, SymEndBlockQuote},
    {"PRE", SymPre, SymEndPre},
    {"CENTER", SymCenter, SymEndCenter},
    {"TABLE", SymTable, SymEndTable},
    {"TD", SymTd, SymEndTd},
    {"TH", SymTh, SymEndTh},
    {"CAPTION", SymCaption, SymEndCaption},
    {"FORM", SymForm, SymEndForm},
    {"TEXTAREA", SymTextArea, SymEndTextArea},
    {"SELECT", SymSelect, SymEndSelect},
    {"OPTION", SymOption, SymEndOption},
    {"FONT", SymFont, SymEndFont},
    {"SUB", SymSub, SymEndSub},
    {"SUP", SymSup, SymEndSup},
    {"BIG", SymBig, SymEndBig},
    {"SMALL", SymSmall, SymEndSmall},
    {"P", SymP, SymEndP},
    {"MAP", SymMap, SymEndMap},
    {"FRAMESET", SymFrameSet, SymEndFrameSet},
    {"NOFRAMES", SymNoFrames, SymEndNoFrames},
    {"SCRIPT", SymScript, SymEndScript},
    {"DIV", SymDiv, SymEndDiv},
    {"S", SymS, SymEndS},
    {"STRIKE", SymStrike, SymEndStrike},
    {"TR", SymTr, SymEndTr},
    {"NOBR", SymNoBr, SymEndNoBr},
    {"STYLE", SymStyle, SymEndStyle},
    {"SPAN", SymSpan, SymEndSpan},
    {"COLGROUP", SymColGroup, SymEndColGroup},
    {"LABEL", SymLabel, SymEndLabel},
    {"LI", SymLi, SymOtherTag},
    {"BR", SymBr, SymOtherTag},
    {"HR", SymHr, SymOtherTag},
    {"DD", SymDd, SymOtherTag},
    {"DT", SymDt, SymOtherTag},
    {"IMG", SymImg, SymOtherTag},
    {"BASE", SymBase, SymOtherTag},
    {"BUTTON", SymButton, SymOtherTag},
    {"INPUT", SymInput, SymOtherTag},
    {"SELECTED", SymSelected, SymOtherTag},
    {"BASEFONT", SymBaseFont, SymOtherTag},
    {"AREA", SymArea, SymOtherTag},
    {"FRAME", SymFrame, SymOtherTag},
    {"PAGE", SymPage, SymOtherTag},
    {"BGSOUND", SymBgSound, SymOtherTag},
    {"WRAP", SymWrap, SymOtherTag},
    {"META", SymMeta, SymOtherTag},
    {"PANEL", SymPanel, SymOtherTag},
    {"WBR", SymWbr, SymOtherTag},
    {"LINK", SymLink, SymOtherTag},
    {"COL", SymCol, SymOtherTag},
};

struct TAttributeName {
    const char* Name;
    THtmlSymbol Symbol;
};

constexpr TAttributeName AttributeNames[] = {
    {"HREF", SymHref},
    {"NAME", SymName},
    {"SRC", SymSrc},
    {"ALT", SymAlt},
    {"ALIGN", SymAlign},
    {"TEXT", SymText},
    {"BGCOLOR", SymBgColor},
    {"LINK", SymLink},
    {"BACKGROUND", SymBackground},
    {"COLSPAN", SymColSpan},
    {"ROWSPAN", SymRowSpan},
    {"BORDER", SymBorder},
    {"CELLPADDING", SymCellPadding},
    {"CELLSPACING", SymCellSpacing},
    {"VALIGN", SymVAlign},
    {"WIDTH", SymWidth},
    {"START", SymStart},
    {"VALUE", SymValue},
    {"TYPE", SymType},
    {"CHECKBOX", SymCheckBox},
    {"RADIO", SymRadio},
    {"METHOD", SymMethod},
    {"ACTION", SymAction},
    {"CHECKED", SymChecked},
    {"SIZE", SymSize},
    {"MAXLENGTH", SymMaxLength},
    {"COLS", SymCols},
    {"ROWS", SymRows},
    {"MULTIPLE", SymMultiple},
    {"SELECTED", SymSelected},
    {"FACE", SymFace},
    {"COLOR", SymColor},
    {"TRANSP", SymTransp},
    {"CLEAR", SymClear},
    {"ISMAP", SymIsMap},
    {"BORDERCOLOR", SymBorderColor},
    {"USEMAP", SymUseMap},
    {"SHAPE", SymShape},
    {"COORDS", SymCoords},
    {"NOHREF", SymNoHref},
    {"HEIGHT", SymHeight},
    {"PLAIN", SymPlain},
    {"TARGET", SymTarget},
    {"NORESIZE", SymNoResize},
    {"SCROLLING", SymScrolling},
    {"HSPACE", SymHSpace},
    {"LANGUAGE", SymLanguage},
    {"FRAMEBORDER", SymFrameBorder},
    {"MARGINWIDTH", SymMarginWidth},
    {"MARGINHEIGHT", SymMarginHeight},
    {"LOOP", SymLoop},
    {"ONCLICK", SymOnClick},
    {"WRAP", SymWrap},
    {"NOSHADE", SymNoShade},
    {"HTTP-EQUIV", SymHttpEquiv},
    {"CONTENT", SymContent},
    {"ENCTYPE", SymEncType},
    {"VLINK", SymVLink},
    {"OLINK", SymOLink},
    {"ACTIVE", SymActive},
    {"VSPACE", SymVSpace},
    {"CLASS", SymClass},
    {"ID", SymId},
    {"STYLE", SymStyle},
    {"REL", SymRel},
    {"MEDIA", SymMedia},
    {"REV", SymRev},
    {"NOWRAP", SymNoWrap},
    {"BORDERCOLORLIGHT", SymBorderColorLight},
    {"BORDERCOLORDARK", SymBorderColorDark},
    {"CHARSET", SymCharset},
    {"RATIO", SymRatio},
    {"TITLE", SymTitle},
    {"ONFOCUS", SymOnFocus},
    {"ONBLUR", SymOnBlur},
    {"ONCHANGE", SymOnChange},
    {"SPAN", SymSpan},
    {"TABINDEX", SymTabIndex},
    {"BGPROPERTIES", SymBgProperties},
    {"DISABLED", SymDisabled},
    {"TOPMARGIN", SymTopMargin},
    {"LEFTMARGIN", SymLeftMargin},
    {"LABEL", SymLabel},
};

const TTag* FindTag(const QByteArray& name) {
    static const QHash<QByteArray, const TTag*> tags = [] {
        QHash<QByteArray, const TTag*> result;
        for (const TTag& tag : Tags)
            result.insert(tag.Name, &tag);
        return result;
    }();
    return tags.value(name);
}

// The tags by their symbols, to look up their names.
struct TTagOfSymbol {
    std::array<const TTag*, 256> Start{};
    std::array<const TTag*, 256> End{};

    TTagOfSymbol() {
        for (const TTag& tag : Tags) {
            Start[tag.Start] = &tag;
            if (tag.End != SymOtherTag)
                End[tag.End] = &tag;
        }
    }
};

const TTagOfSymbol& TagOfSymbol() {
    static const TTagOfSymbol tags;
    return tags;
}

QString NameOf(const TTag* tag) {
    return tag ? QString::fromLatin1(tag->Name).toLower() : QString();
}

} // namespace

THtmlSymbol FindStartTag(const QByteArray& name) {
    const TTag* tag = FindTag(name);
    return tag ? tag->Start : SymOtherTag;
}

THtmlSymbol FindEndTag(const QByteArray& name) {
    const TTag* tag = FindTag(name);
    return tag ? tag->End : SymOtherTag;
}

THtmlSymbol FindAttribute(const QByteArray& name) {
    static const QHash<QByteArray, THtmlSymbol> attributes = [] {
        QHash<QByteArray, THtmlSymbol> result;
        for (const TAttributeName& attribute : AttributeNames)
            result.insert(attribute.Name, attribute.Symbol);
        return result;
    }();
    return attributes.value(name, SymUnknownAttr);
}

QString StartSymbolToName(THtmlSymbol start) {
    return NameOf(TagOfSymbol().Start[start]);
}

QString EndSymbolToName(THtmlSymbol end) {
    return NameOf(TagOfSymbol().End[end]);
}

THtmlSymbol EndSymbolOf(THtmlSymbol start) {
    return TagOfSymbol().Start[start]->End;
}
