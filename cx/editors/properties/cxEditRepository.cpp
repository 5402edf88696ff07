#include "cxEditRepository.h"

#include "MessageQueue.h"

void TcxEditRepositoryItem::Create(TComponent* owner) {
    TComponent::Create(owner);
    Properties_.reset(ItemPropertiesClass().New(this));
    Properties_->OnPropertiesChanged = [this](QObject*) {
        Listeners_.Tell(
            [this](IcxEditRepositoryItemListener& listener) { listener.PropertiesChanged(*this); });
    };
}

void TcxEditRepositoryItem::Destroy() {
    Listeners_.Tell([this](IcxEditRepositoryItemListener& listener) {
        DespiteErrors([&] { listener.ItemRemoved(*this); });
    });
    SetRepository(nullptr);
    Properties_.reset();
    TComponent::Destroy();
}

ClassOf<TcxCustomEditProperties> TcxEditRepositoryItem::ItemPropertiesClass() const {
    return ClassOf<TcxCustomEditProperties>::Of();
}

TcxEditRepository* TcxEditRepositoryItem::Repository() const {
    return Repository_;
}

void TcxEditRepositoryItem::SetRepository(TcxEditRepository* repository) {
    if (repository == Repository_)
        return;
    if (Repository_)
        std::erase(Repository_->Items_, this);
    Repository_ = repository;
    if (Repository_)
        Repository_->Items_.push_back(this);
}

TComponent* TcxEditRepositoryItem::GetParentComponent() const {
    return Repository_;
}

void TcxEditRepositoryItem::SetParentComponent(TComponent* parent) {
    SetRepository(qobject_cast<TcxEditRepository*>(parent));
}

TcxEditRepositoryItem* TcxEditRepository::CreateItemEx(ClassOf<TcxEditRepositoryItem> itemClass,
                                                       TComponent* owner) {
    TcxEditRepositoryItem* item = itemClass.New(owner);
    item->SetRepository(this);
    return item;
}

void TcxEditRepository::GetChildren(const std::function<void(TComponent*)>& visit, TComponent* root) const {
    for (TcxEditRepositoryItem* item : std::vector(Items_))
        if (item->Owner() == root)
            visit(item);
}

void TcxEditRepository::Destroy() {
    FreeAll(Items_);
    TComponent::Destroy();
}

// The program's own

TcxRegisteredClasses<TcxCustomEditProperties>& RegisteredEditProperties() {
    static TcxRegisteredClasses<TcxCustomEditProperties> classes;
    return classes;
}

static Owned<TcxEditRepository>& OwnRepository() {
    static Owned<TcxEditRepository> repository;
    return repository;
}

TcxEditRepository* EditRepositoryInstance() {
    if (!OwnRepository())
        OwnRepository() = NewOwned<TcxEditRepository>(nullptr);
    return OwnRepository().get();
}

void FreeEditRepositoryInstance() {
    OwnRepository().reset();
}
