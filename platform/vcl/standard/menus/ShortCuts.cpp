#include "Exceptions.h"
#include "Input.h"
#include "Menus.h"

#include <algorithm>

namespace {

struct TKeyName {
    int Key;
    const char* Name;
};

// Letters and digits are their own names.
constexpr TKeyName KeyNames[] = {
    {VK_BACK, "BkSp"},   {VK_TAB, "Tab"},     {VK_RETURN, "Enter"}, {VK_ESCAPE, "Esc"}, {VK_SPACE, "Space"},
    {VK_PRIOR, "PgUp"},  {VK_NEXT, "PgDn"},   {VK_END, "End"},      {VK_HOME, "Home"},  {VK_LEFT, "Left"},
    {VK_UP, "Up"},       {VK_RIGHT, "Right"}, {VK_DOWN, "Down"},    {VK_INSERT, "Ins"}, {VK_DELETE, "Del"},
    {VK_F1, "F1"},       {VK_F1 + 1, "F2"},   {VK_F1 + 2, "F3"},    {VK_F1 + 3, "F4"},  {VK_F1 + 4, "F5"},
    {VK_F1 + 5, "F6"},   {VK_F1 + 6, "F7"},   {VK_F1 + 7, "F8"},    {VK_F1 + 8, "F9"},  {VK_F1 + 9, "F10"},
    {VK_F1 + 10, "F11"}, {VK_F1 + 11, "F12"},
};

constexpr std::pair<TShiftFlag, const char*> ModifierNames[] = {
    {ssShift, "Shift+"}, {ssCtrl, "Ctrl+"}, {ssAlt, "Alt+"}};

bool IsLetterOrDigit(int key) {
    return (key >= 'A' && key <= 'Z') || (key >= '0' && key <= '9');
}

} // namespace

QString ShortCutToText(TShortCut shortCut) {
    if (shortCut.Key == 0)
        return {};
    QString text;
    for (const auto& [modifier, name] : ModifierNames)
        if (shortCut.Shift.testFlag(modifier))
            text += name;
    const auto named = std::ranges::find(KeyNames, shortCut.Key, &TKeyName::Key);
    return text + (named == std::end(KeyNames) ? QString(QChar(shortCut.Key)) : QString(named->Name));
}

TShortCut TextToShortCut(const QString& text) {
    TShortCut shortCut;
    QString rest = text;
    for (bool found = true; found;) {
        found = false;
        for (const auto& [modifier, name] : ModifierNames)
            if (rest.startsWith(QLatin1String(name), Qt::CaseInsensitive)) {
                shortCut.Shift |= modifier;
                rest.remove(0, qstrlen(name));
                found = true;
            }
    }
    if (text.isEmpty())
        return shortCut;
    if (rest.size() == 1 && IsLetterOrDigit(rest[0].toUpper().unicode())) {
        shortCut.Key = rest[0].toUpper().unicode();
        return shortCut;
    }
    const auto named = std::ranges::find_if(KeyNames, [&](const TKeyName& key) {
        return rest.compare(QLatin1String(key.Name), Qt::CaseInsensitive) == 0;
    });
    if (named == std::end(KeyNames))
        throw EConvertError(QStringLiteral("'%1' is no shortcut").arg(text));
    shortCut.Key = named->Key;
    return shortCut;
}
