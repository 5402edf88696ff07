#include "Fuzz.h"
#include "cxRegExpr.h"
#include "cxStandardMask.h"

// The mask stands in the first line, what is typed in the second.
std::vector<QByteArray> Seeds() {
    return {"(((0?[1-9]|1[012])|('Jan'|'it''s'))'/"
            "'\\d\\d\\d\\d)|(('today'|'now')((\\+|-)\\d(\\d(\\d?)?)?))\n12/2024",
            "((a?){1,}b{2,4}|[^x-z\\d]+?\\1)*\nabbbaa", "'+1-'\\d{3}'-'\\x41(\\w:/)?\n555A1:/",
            "!+1 (000) >L<lac<>C#9\\0:/;0;_\n5551234567"};
}

int TestOneInput(const uint8_t* data, size_t size) {
    const QString input = QString::fromLatin1(reinterpret_cast<const char*>(data), qsizetype(size));
    const QString source = input.section('\n', 0, 0);
    const QString text = input.section('\n', 1).left(200);

    TcxStandardMask mask;
    mask.SetMask(source);
    const QString masked = mask.SpreadText(text, true);
    Require(masked.size() == mask.Count(), "a masked text does not fill its mask");
    const QString value = mask.ValueText(masked);
    Require(mask.ValueText(mask.SpreadText(value, true)) == value, "a stored value is shown as another one");

    TcxRegExpr regExpr;
    try {
        regExpr.Compile(source);
    } catch (const EcxRegExprError& error) {
        Require(!error.Errors().empty() && !regExpr.IsCompiled(), "refused without a word");
        return 0;
    }
    const QString accepted = regExpr.FilterText(text);
    const bool isFinal = regExpr.AtFinal();
    regExpr.Restart();
    Require(regExpr.FilterText(accepted) == accepted && regExpr.AtFinal() == isFinal,
            "a text is taken once only");
    const QString forced = regExpr.ForcedText();
    Require(regExpr.FilterText(forced) == forced, "what must follow is refused");
    while (regExpr.StepBack()) {
    }
    Require(regExpr.AtStart(), "steps back end before the start");
    return 0;
}
