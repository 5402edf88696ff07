#include "cxGridOptions.h"

#include "cxGridCustomView.h"
#include "cxGridSite.h"

void TcxCustomGridOptions::Create(TcxCustomGridView* view) {
    View_ = view;
    TPersistent::Create();
    View_->OptionsList_.push_back(this);
}

void TcxCustomGridOptions::Destroy() {
    std::erase(View_->OptionsList_, this);
    TPersistent::Destroy();
}

TPersistent* TcxCustomGridOptions::GetOwner() const {
    return View_;
}

void TcxCustomGridOptions::Assign(const TPersistent* source) {
    if (!qobject_cast<const TcxCustomGridOptions*>(source))
        TPersistent::Assign(source);
}

void TcxCustomGridOptions::NoteChange(TcxGridChanges changes) {
    View_->NoteChange(changes);
}

// Scroll bars

void TcxCustomGridOptionsView::Assign(const TPersistent* source) {
    if (const auto* view = qobject_cast<const TcxCustomGridOptionsView*>(source))
        SetScrollBars(view->ScrollBars());
    TcxCustomGridOptions::Assign(source);
}

void TcxCustomGridOptionsView::SetScrollBars(TScrollStyle scrollBars) {
    if (Change(ScrollBars_, scrollBars, gcSize) && GridView()->Site())
        GridView()->Site()->SetScrollBarMode(scrollBars);
}

// Pictures

// The first numbers, up to here, mean the same pictures to both: each class publishes its own in their order.
static int SharedBitmapCount(const TcxCustomGridBackgroundBitmaps& a,
                             const TcxCustomGridBackgroundBitmaps& b) {
    const QMetaObject* shared = a.metaObject();
    while (!b.metaObject()->inherits(shared))
        shared = shared->superClass();
    return shared->propertyCount() - TcxCustomGridBackgroundBitmaps::staticMetaObject.propertyOffset();
}

void TcxCustomGridBackgroundBitmaps::Assign(const TPersistent* source) {
    if (const auto* other = qobject_cast<const TcxCustomGridBackgroundBitmaps*>(source))
        for (int i = 0; i < SharedBitmapCount(*this, *other); ++i)
            if (other->OwnBitmap(i) || OwnBitmap(i))
                SetBitmapAtIndex(i, other->OwnBitmap(i));
    TcxCustomGridOptions::Assign(source);
}

const TBitmap* TcxCustomGridBackgroundBitmaps::OwnBitmap(int index) const {
    return index < int(Bitmaps_.size()) ? Bitmaps_[index].get() : nullptr;
}

TBitmap* TcxCustomGridBackgroundBitmaps::BitmapAtIndex(int index) {
    if (index >= int(Bitmaps_.size()))
        Bitmaps_.resize(index + 1);
    Owned<TBitmap>& bitmap = Bitmaps_[index];
    if (!bitmap) {
        bitmap = NewOwned<TBitmap>();
        bitmap->OnChange = [this](QObject*) { NoteChange(gcLayout); };
    }
    return bitmap.get();
}

const TBitmap* TcxCustomGridBackgroundBitmaps::EffectiveBitmap(int index) const {
    const TBitmap* own = OwnBitmap(index);
    if (own && !own->Empty())
        return own;
    const int style = StyleIndexForBitmap(index);
    return style < 0 ? nullptr : GridView()->Styles()->GetStyleBitmap(style);
}
