#include "cxNavigatorButtons.h"

#include "cxClasses.h"
#include "cxNavigatorGlyphs.h"

namespace {

constexpr std::array<TcxResourceString, NavigatorButtonCount> DefaultHints{{
    {u"First record"},
    {u"Prior page"},
    {u"Prior record"},
    {u"Next record"},
    {u"Next page"},
    {u"Last record"},
    {u"Insert record"},
    {u"Delete record"},
    {u"Edit record"},
    {u"Post edit"},
    {u"Cancel edit"},
    {u"Refresh data"},
    {u"Save Bookmark"},
    {u"Goto Bookmark"},
    {u"Filter data"},
}};

} // namespace

// One button

void TcxNavigatorButton::Create(TcxNavigatorControlButtons* buttons, TcxNavigatorButtonIndex index) {
    TPersistent::Create();
    Buttons_ = buttons;
    Index_ = index;
}

TPersistent* TcxNavigatorButton::GetOwner() const {
    return Buttons_;
}

void TcxNavigatorButton::Assign(const TPersistent* source) {
    const auto* button = qobject_cast<const TcxNavigatorButton*>(source);
    if (!button)
        return TPersistent::Assign(source);
    SetEnabled(button->Enabled());
    Hint = button->Hint;
    SetImageIndex(button->ImageIndex());
    SetVisible(button->Visible());
    OnClick = button->OnClick;
}

void TcxNavigatorButton::TellOfChange() const {
    Buttons_->OnChange();
}

void TcxNavigatorButton::SetVisible(bool visible) {
    if (std::exchange(Visible_, visible) != visible)
        TellOfChange();
}

bool TcxNavigatorButton::IsEnabledNow() const {
    return Enabled_ && Buttons_->HasWorkFor(Index_);
}

QString TcxNavigatorButton::GetHintText() const {
    return Hint.isEmpty() ? ResolveResourceString(DefaultHints[Index_]) : Hint;
}

TcxNavigatorButton::TImage TcxNavigatorButton::Image() const {
    if (Buttons_->Images() && ImageIndex_ >= 0)
        return {*Buttons_->Images(), ImageIndex_};
    return {NavigatorGlyphs(), Index_};
}

TSize TcxNavigatorButton::ImageSize() const {
    const TCustomImageList& images = Image().List;
    return {images.Width(), images.Height()};
}

void TcxNavigatorButton::DrawImage(TCanvas& canvas, TPoint point, bool enabled) const {
    const TImage image = Image();
    image.List.Draw(canvas, point.X, point.Y, image.Index, enabled);
}

void TcxNavigatorButton::Click() {
    if (OnClick)
        OnClick(this);
    else
        Buttons_->DoButtonClick(Index_);
}

// All of them

void TcxNavigatorControlButtons::Create(TPersistent* owner, IcxNavigator* navigator) {
    TPersistent::Create();
    Owner_ = owner;
    Navigator_ = navigator;
    for (int index = 0; index < NavigatorButtonCount; ++index)
        Buttons_[index] = NewOwned<TcxNavigatorButton>(this, TcxNavigatorButtonIndex(index));
    Images_.OnChange = [this] { OnChange(); };
}

void TcxNavigatorControlButtons::Assign(const TPersistent* source) {
    const auto* buttons = qobject_cast<const TcxNavigatorControlButtons*>(source);
    if (!buttons)
        return TPersistent::Assign(source);
    for (int index = 0; index < NavigatorButtonCount; ++index)
        ButtonAt(index)->Assign(buttons->ButtonAt(index));
    ConfirmDelete = buttons->ConfirmDelete;
    SetImages(buttons->Images());
}

void TcxNavigatorControlButtons::SetImages(TImageList* images) {
    if (images == Images())
        return;
    Images_.SetList(images);
    OnChange();
}

bool TcxNavigatorControlButtons::HasWorkFor(TcxNavigatorButtonIndex index) const {
    if (!Navigator_)
        return false;
    switch (index) {
    case nbFirst:
    case nbPriorPage:
    case nbPrior:
        return !Navigator_->IsBOF();
    case nbNext:
    case nbNextPage:
    case nbLast:
        return !Navigator_->IsEOF();
    case nbInsert:
        return Navigator_->CanInsert();
    case nbDelete:
        return Navigator_->CanDelete();
    case nbEdit:
        return Navigator_->CanEdit() && !Navigator_->IsEditing();
    case nbPost:
    case nbCancel:
        return Navigator_->CanEdit() && Navigator_->IsEditing();
    case nbGotoBookmark:
        return Navigator_->IsBookmarkAvailable();
    case nbFilter:
        return Navigator_->CanFilter();
    case nbRefresh:
    case nbSaveBookmark:
        return true;
    }
    return false;
}

void TcxNavigatorControlButtons::DoButtonClick(TcxNavigatorButtonIndex index) {
    const DestroyGuard guard(this);
    bool done = false;
    OnButtonClick(this, index, done);
    if (!done && !guard.Fired() && Navigator_)
        Navigator_->DoAction(index);
}
