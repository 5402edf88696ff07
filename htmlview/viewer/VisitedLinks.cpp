#include "VisitedLinks.h"

bool TVisitedLinks::Add(const QString& target) {
    if (MaxCount_ == 0)
        return false;
    const bool isNew = !Contains(target);
    Targets_.removeIf([&](const QString& item) { return item.compare(target, Qt::CaseInsensitive) == 0; });
    Targets_.prepend(target);
    SetMaxCount(MaxCount_);
    return isNew;
}

bool TVisitedLinks::Contains(const QString& target) const {
    return Targets_.contains(target, Qt::CaseInsensitive);
}

void TVisitedLinks::SetMaxCount(int count) {
    MaxCount_ = std::max(0, count);
    Targets_ = Targets_.mid(0, MaxCount_);
}

bool TDocumentHistory::Push(PositionObj left, PositionObj shown) {
    const bool isSame =
        left.FileName == shown.FileName && left.Type == shown.Type && left.Position == shown.Position;
    if (MaxCount_ < 1 || shown.FileName.isEmpty() || isSame)
        return false;
    if (!Entries_.empty() && !left.FileName.isEmpty()) {
        if (left.FileName == shown.FileName)
            left.FormData = std::move(Entries_.front().FormData);
        Entries_.front() = std::move(left);
    }
    Entries_.insert(Entries_.begin(), std::move(shown));
    if (int(Entries_.size()) > MaxCount_)
        Entries_.resize(size_t(MaxCount_));
    return true;
}

bool TDocumentHistory::Clear() {
    return !std::exchange(Entries_, {}).empty();
}
