#include "IDObjects.h"

#include "DocumentRoot.h"

TIDObject::~TIDObject() {
    if (Names_)
        Names_->Forget(*this);
}

int TChPosObj::TargetY() const {
    return Document_.CursorPoint(Document_.SourceToDocPos(SourceIndex_)).Y;
}

void TIDNameList::AddObject(const QString& name, TIDObject& target) {
    Entries_[name.toUpper()] = {&target, nullptr};
    target.Names_ = this;
}

void TIDNameList::AddChPos(const QString& name, int sourceIndex) {
    auto place = std::make_unique<TChPosObj>(Document_, sourceIndex);
    TIDObject* target = place.get();
    Entries_[name.toUpper()] = {target, std::move(place)};
}

TIDObject* TIDNameList::Find(const QString& name) const {
    const auto entry = Entries_.find(name.toUpper());
    return entry == Entries_.end() ? nullptr : entry->second.Target;
}

void TIDNameList::Forget(const TIDObject& target) {
    std::erase_if(Entries_, [&](const auto& entry) { return entry.second.Target == &target; });
}
