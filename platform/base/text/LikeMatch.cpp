#include "LikeMatch.h"

// Where the character behind this one begins: some take two units.
static qsizetype NextCharacter(QStringView text, qsizetype i) {
    const bool isPair = i + 1 < text.size() && text[i].isHighSurrogate() && text[i + 1].isLowSurrogate();
    return i + 1 + isPair;
}

// When a part of the pattern fails, only the last `manyWildcard` takes one character more. Giving more to an
// earlier one would change nothing.
bool LikeMatch(const QString& text, const QString& pattern, QChar manyWildcard, QChar oneWildcard) {
    const QStringView in = text, by = pattern;
    qsizetype i = 0, p = 0;
    qsizetype retryText = 0, retryPattern = -1;
    while (true) {
        if (p < by.size() && by[p] == manyWildcard) {
            const qsizetype first = p;
            while (p < by.size() && by[p] == manyWildcard)
                ++p;
            if (p == by.size())
                return p - first == 1 || i < in.size();
            retryText = i;
            retryPattern = p;
        } else if (i == in.size()) {
            return p == by.size();
        } else if (p < by.size() && by[p] == oneWildcard) {
            i = NextCharacter(in, i);
            ++p;
        } else if (p < by.size() && by[p] == in[i]) {
            ++i;
            ++p;
        } else if (retryPattern == -1) {
            return false;
        } else {
            i = retryText = NextCharacter(in, retryText);
            p = retryPattern;
        }
    }
}
