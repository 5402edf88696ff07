#include "cxLikePattern.h"

void CollapseDoubledWildcards(QString& text, QChar wildcard) {
    const auto end = std::unique(text.begin(), text.end(),
                                 [wildcard](QChar a, QChar b) { return a == wildcard && b == wildcard; });
    text.truncate(end - text.begin());
}

TcxLikeShape LikePatternShape(QString& text, QChar wildcard) {
    CollapseDoubledWildcards(text, wildcard);
    if (text.size() < 2)
        return TcxLikeShape::Plain;
    const bool leading = text.startsWith(wildcard), trailing = text.endsWith(wildcard);
    text = text.sliced(leading, text.size() - leading - trailing);
    return leading && trailing ? TcxLikeShape::Contains
           : leading           ? TcxLikeShape::EndsWith
           : trailing          ? TcxLikeShape::BeginsWith
                               : TcxLikeShape::Plain;
}
