#include "cxMRUEdit.h"

static constexpr int EllipsisButton = 1; // behind the one that drops the list down

// Settings

void TcxMRUEditProperties::Create(TPersistent* owner) {
    TcxCustomComboBoxProperties::Create(owner);
    auto* ellipsis = static_cast<TcxEditButton*>(Buttons()->Add());
    ellipsis->SetKind(bkEllipsis);
    ellipsis->SetDefault(true);
    MoveGlyphToButton(EllipsisButton);
}

void TcxMRUEditProperties::AssignSettings(const TcxCustomEditProperties& source) {
    TcxCustomComboBoxProperties::AssignSettings(source);
    const auto* other = qobject_cast<const TcxMRUEditProperties*>(&source);
    if (!other)
        return;
    SetMaxItemCount(other->MaxItemCount_);
    ShowEllipsis_ = other->ShowEllipsis_; // the buttons are assigned above
    OnButtonClick = other->OnButtonClick;
}

ClassOf<TcxCustomEdit> TcxMRUEditProperties::EditControlClass() const {
    return ClassOf<TcxCustomEdit>::Of<TcxCustomMRUEdit>();
}

void TcxMRUEditProperties::SetShowEllipsis(bool show) {
    if (show == ShowEllipsis_)
        return;
    BeginChangeBatch();
    ShowEllipsis_ = show;
    if (EllipsisButton < Buttons()->Count())
        Buttons()->ButtonByIndex(EllipsisButton)->SetVisible(show);
    MoveGlyphToButton(show ? EllipsisButton : DropDownButtonIndex());
    EndChangeBatch();
}

TcxEditButtonKind TcxMRUEditProperties::KindWithoutGlyph(int buttonIndex) const {
    return buttonIndex == EllipsisButton ? bkEllipsis
                                         : TcxCustomComboBoxProperties::KindWithoutGlyph(buttonIndex);
}

// The list

void TcxMRUEditProperties::SetMaxItemCount(int count) {
    count = std::max(count, 0);
    if (std::exchange(MaxItemCount_, count) == count)
        return;
    TrimItems();
    NotifyChanged();
}

void TcxMRUEditProperties::TrimItems() {
    TStrings& items = *LookupItems();
    items.BeginUpdate();
    while (MaxItemCount_ > 0 && items.Count() > MaxItemCount_)
        items.Delete(items.Count() - 1);
    items.EndUpdate();
}

// A text that is in the list already keeps its case and its object.
void TcxMRUEditProperties::PushText(const QString& text) {
    TStrings& items = *LookupItems();
    const int index = items.IndexOf(text);
    if (text.isEmpty() || index == 0)
        return;
    const QString stored = index < 0 ? text : items[index];
    QObject* object = index < 0 ? nullptr : items.GetObject(index);
    BeginChangeBatch();
    if (index > 0)
        items.Delete(index);
    items.Insert(0, stored, object);
    TrimItems();
    EndChangeBatch();
}

void TcxMRUEditProperties::CopyListItemsTo(TcxCustomEditProperties& target) const {
    auto* other = qobject_cast<TcxMRUEditProperties*>(&target);
    if (other && other->LookupItems()->ToStringList() != LookupItems()->ToStringList())
        other->SetLookupItems(LookupItems());
}

// The edit

// Sends no change notice, after which the shown text would have to be validated again.
void TcxCustomMRUEdit::PushRecentText(const QString& text) {
    auto& properties = *static_cast<TcxMRUEditProperties*>(OwnProperties());
    {
        const TcxHeldValue<bool> locked(&properties, properties.ChangesLocked, true);
        properties.PushText(text);
    }
    LookupData().ItemsChanged();
    LookupData().SyncCurrentWithText();
}

void TcxCustomMRUEdit::DoEnter() {
    if (WhileAlive(this, [this] { TcxCustomComboBox::DoEnter(); }))
        EnterText_ = DisplayText();
}

void TcxCustomMRUEdit::PostEditValue() {
    const auto keepText = [this] {
        if (!PostingFromLookup() && EditingAllowed()) // stepping through the list doesn't change it
            PushRecentText(DisplayText());
    };
    WhileAlive(this, keepText, [this] { TcxCustomComboBox::PostEditValue(); });
}

bool TcxCustomMRUEdit::DeactivateInplace() {
    if (!TcxCustomComboBox::DeactivateInplace())
        return false;
    const DestroyGuard guard(this);
    if (DisplayText() != EnterText_ && EditingAllowed())
        PushRecentText(DisplayText());
    return !guard.Fired();
}

void TcxCustomMRUEdit::FireButtonClick(int index) {
    if (index == EllipsisButton)
        Properties()->OnButtonClick(this);
}
