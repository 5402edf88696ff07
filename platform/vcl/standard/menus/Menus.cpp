#include "Menus.h"

#include "Bitmap.h"
#include "FormText.h"
#include "Forms.h"
#include "Input.h"
#include "MessageQueue.h"

#include <algorithm>

namespace {

int LastItemId = 0;

// The first item for which the test holds, at any depth.
template <class TPredicate>
TMenuItem* FindWithin(const TMenuItem* parent, TPredicate test) {
    for (TMenuItem* item : parent->Items()) {
        if (test(item))
            return item;
        if (TMenuItem* found = FindWithin(item, test))
            return found;
    }
    return nullptr;
}

// The window that a popup menu of the component belongs to.
HWND FormWindow(const TComponent* component) {
    for (; component; component = component->Owner())
        if (auto* control = qobject_cast<const TControl*>(component))
            if (TForm* form = GetParentForm(const_cast<TControl*>(control)))
                return form->Handle();
    return GetActiveWindow();
}

} // namespace

TMenuItem::TMenuItem() : Id_(++LastItemId) {}

TMenuItem::~TMenuItem() = default;

void TMenuItem::Destroy() {
    Clear();
    Leave();
    TComponent::Destroy();
}

void TMenuItem::Insert(int index, TMenuItem* item) {
    item->Leave(); // it may be in this menu already
    Items_.insert(Items_.begin() + std::min(index, int(Items_.size())), item);
    item->Parent_ = this;
    Changed();
}

void TMenuItem::Leave() {
    if (!Parent_)
        return;
    TMenuItem* parent = std::exchange(Parent_, nullptr);
    std::erase(parent->Items_, this);
    parent->Changed();
}

void TMenuItem::Clear() {
    while (!Items_.empty())
        Free(Items_.back());
}

TMenu* TMenuItem::Menu() const {
    return Parent_ ? Parent_->Menu() : Menu_;
}

void TMenuItem::Changed() {
    TMenu* menu = Menu();
    if (menu && !menu->IsLoading() && !menu->IsDestroying())
        menu->MenuChanged();
}

template <class T>
void TMenuItem::Change(T& field, const T& value) {
    if (field == value)
        return;
    field = value;
    Changed();
}

void TMenuItem::SetCaption(const QString& caption) {
    Change(Caption_, caption);
}

void TMenuItem::SetChecked(bool checked) {
    Change(Checked_, checked);
}

void TMenuItem::SetEnabled(bool enabled) {
    Change(Enabled_, enabled);
}

void TMenuItem::SetVisible(bool visible) {
    Change(Visible_, visible);
}

void TMenuItem::SetShortCut(TShortCut shortCut) {
    Change(ShortCut_, shortCut);
}

void TMenuItem::SetImageIndex(int index) {
    Change(ImageIndex_, index);
}

void TMenuItem::SetAction(TCustomAction* action) {
    ActionLink_.SetAction(action);
    if (action)
        ActionLink_.TakeValues(/*keepOwn*/ action->IsLoading());
}

void TMenuItem::SetBitmap(const TBitmap* bitmap) {
    Owned<TBitmap> copy;
    if (bitmap) {
        copy = NewOwned<TBitmap>();
        copy->Assign(bitmap);
    }
    Bitmap_ = std::move(copy);
    Changed();
}

bool TMenuItem::CanClick() const {
    return Enabled_ && (!Parent_ || Parent_->CanClick());
}

void TMenuItem::Click() {
    if (!CanClick())
        return;
    if (OnClick)
        OnClick(this);
    else if (Action())
        Action()->Execute();
}

QImage TMenuItem::Image() const {
    if (Bitmap_ && !Bitmap_->Empty())
        return WithTransparentColor(Bitmap_->Image(), clDefault);
    const TCustomImageList* images = Menu() ? Menu()->Images() : nullptr;
    if (!images && Action() && Action()->ActionList())
        images = Action()->ActionList()->Images();
    return images && ImageIndex_ >= 0 && ImageIndex_ < images->Count() ? images->Image(ImageIndex_)
                                                                       : QImage();
}

TMenuEntry TMenuItem::Entry() const {
    TMenuEntry entry;
    entry.Id = Id_;
    entry.Caption = Caption_;
    entry.Shortcut = ShortCutText();
    entry.Enabled = Enabled_;
    entry.Visible = Visible_;
    entry.Checked = Checked_;
    entry.Image = Image();
    for (const TMenuItem* item : Items_)
        entry.Items.push_back(item->Entry());
    return entry;
}

TComponent* TMenuItem::GetParentComponent() const {
    if (Parent_ && Parent_->Menu_)
        return Parent_->Menu_;
    return Parent_;
}

void TMenuItem::SetParentComponent(TComponent* parent) {
    if (auto* item = qobject_cast<TMenuItem*>(parent))
        item->Add(this);
    else if (auto* menu = qobject_cast<TMenu*>(parent))
        menu->Items()->Add(this);
}

void TMenuItem::GetChildren(const std::function<void(TComponent*)>& visit, TComponent*) const {
    for (TMenuItem* item : Items_)
        visit(item);
}

void TMenu::DefineProperties(TFormFiler& filer) {
    TComponent::DefineProperties(filer);
    filer.SkipProperties({"BiDiMode", "ParentBiDiMode"}); // the desktop's
}

void TMenu::Create(TComponent* owner) {
    TComponent::Create(owner);
    Items_ = NewOwned<TMenuItem>(nullptr);
    Items_->Menu_ = this;
}

void TMenu::Destroy() {
    Items_.reset();
    TComponent::Destroy();
}

void TMenu::GetChildren(const std::function<void(TComponent*)>& visit, TComponent* root) const {
    Items_->GetChildren(visit, root);
}

std::vector<TMenuEntry> TMenu::Entries() const {
    return Items_->Entry().Items;
}

TMenuItem* TMenu::FindItem(int id) const {
    return FindWithin(Items_.get(), [&](const TMenuItem* item) { return item->Id() == id; });
}

bool TMenu::IsShortCut(int key, TShiftState shift) {
    if (key == 0) // items without a shortcut have 0, too
        return false;
    const TShortCut pressed{key, shift & (ssShift | ssAlt | ssCtrl)};
    TMenuItem* item = FindWithin(Items_.get(), [&](const TMenuItem* candidate) {
        return candidate->ShortCut() == pressed && candidate->CanClick();
    });
    if (item)
        item->Click();
    return item != nullptr;
}

void TMainMenu::MenuChanged() {
    auto* form = qobject_cast<TForm*>(Owner());
    if (form && form->Menu() == this)
        form->UpdateMenuBar();
}

void TPopupMenu::Popup(int x, int y) {
    const DestroyGuard guard(this);
    OnPopup(this);
    if (guard.Fired())
        return;
    const HWND window = FormWindow(PopupComponent ? PopupComponent.data() : this);
    const int chosen = Desktop().PopupMenu(window, {x, y}, Entries());
    if (guard.Fired() || chosen == 0)
        return;
    PostMessage(window, WM_COMMAND, chosen, FindItem(chosen));
}
