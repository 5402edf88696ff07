#include "cxEditButtons.h"

#include "Guards.h"
#include "cxFormReading.h"

void TcxEditButton::Create(TCollection* collection) {
    Glyph_ = NewOwned<TBitmap>();
    Glyph_->OnChange = [this](QObject*) { Changed(); };
    const TComponent* owner = NearestComponent(collection);
    Default_ = collection->Count() == 0 && owner && owner->IsDesigning() && !owner->IsLoading();
    TCollectionItem::Create(collection);
}

void TcxEditButton::Destroy() {
    TCollectionItem::Destroy();
    Glyph_.reset();
}

void TcxEditButton::Assign(const TPersistent* source) {
    const auto* other = qobject_cast<const TcxEditButton*>(source);
    if (!other)
        return TCollectionItem::Assign(source);
    TCollection* collection = Collection();
    const auto take = [&] {
        SetDefault(other->Default_);
        SetGlyph(other->Glyph());
        SetKind(other->Kind_);
        SetLeftAlignment(other->LeftAlignment_);
        SetVisible(other->Visible_);
        SetWidth(other->Width_);
    };
    collection->BeginUpdate();
    InAnyCase(take, [&] { collection->EndUpdate(); });
}

void TcxEditButton::SetDefault(bool isDefault) {
    if (Default_ == isDefault)
        return;
    for (int i = 0; isDefault && i < Collection()->Count(); ++i)
        static_cast<TcxEditButton*>(Collection()->Items(i))->Default_ = false;
    Default_ = isDefault;
    Changed(true);
}

void TcxEditButton::SetGlyph(const TBitmap* glyph) {
    Glyph_->Assign(glyph);
}

void TcxEditButtons::Create(TPersistent* owner) {
    Create(owner, ClassOf<TCollectionItem>::Of<TcxEditButton>());
}

int TcxEditButtons::VisibleCount() const {
    int count = 0;
    for (int i = 0; i < Count(); ++i)
        count += ButtonByIndex(i)->Visible();
    return count;
}
