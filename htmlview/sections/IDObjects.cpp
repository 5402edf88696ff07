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
    Add(name, target, nullptr);
    target.Names_ = this;
}

void TIDNameList::AddChPos(const QString& name, int sourceIndex) {
    auto place = std::make_unique<TChPosObj>(Document_, sourceIndex);
    TIDObject& target = *place;
    Add(name, target, std::move(place));
}

void TIDNameList::Add(const QString& name, TIDObject& target, std::unique_ptr<TChPosObj> place) {
    std::vector<TEntry>& entries = Entries_[name.toUpper()];
    std::erase_if(entries, [&](const TEntry& entry) { return entry.Name == name; });
    entries.push_back({name, &target, std::move(place)});
}

TIDObject* TIDNameList::Find(const QString& name) const {
    const auto found = Entries_.find(name.toUpper());
    if (found == Entries_.end() || found->second.empty())
        return nullptr;
    const std::vector<TEntry>& entries = found->second;
    const auto same = std::ranges::find(entries, name, &TEntry::Name);
    return same == entries.end() ? entries.back().Target : same->Target;
}

void TIDNameList::Forget(const TIDObject& target) {
    for (auto& [name, entries] : Entries_)
        std::erase_if(entries, [&](const TEntry& entry) { return entry.Target == &target; });
}
