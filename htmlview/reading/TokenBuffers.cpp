#include "TokenBuffers.h"

#include "CodePages.h"

void TCharCollection::Add(char byte, int position) {
    Bytes_ += byte;
    Positions_.push_back(position);
}

void TCharCollection::Append(const TCharCollection& other) {
    Bytes_ += other.Bytes_;
    Positions_.insert(Positions_.end(), other.Positions_.begin(), other.Positions_.end());
}

void TCharCollection::Clear() {
    Bytes_.clear();
    Positions_.clear();
}

void TokenObj::AddUnicodeChar(char16_t character, int position) {
    Text_ += QChar(character);
    Positions_.push_back(position);
}

void TokenObj::AddString(const TCharCollection& bytes, int codePage) {
    const QString text = TextFromBytes(codePage, bytes.Bytes());
    Text_ += text;
    if (text.size() == bytes.Count()) {
        Positions_.insert(Positions_.end(), bytes.Positions().begin(), bytes.Positions().end());
        return;
    }
    // Each character has the position of its first byte, and so have both halves of a surrogate pair.
    qsizetype from = 0;
    for (const QChar c : text) {
        const qsizetype at = std::min<qsizetype>(from, bytes.Count() - 1);
        Positions_.push_back(bytes.Positions()[size_t(at)]);
        if (!c.isHighSurrogate() && from < bytes.Count())
            from += std::max(1, CharacterLength(codePage, bytes.Bytes(), from));
    }
}

void TokenObj::Clear() {
    Text_.clear();
    Positions_.clear();
}
