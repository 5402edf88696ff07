#include "cxFilterChoiceList.h"

#include "cxInplaceEdits.h"

void TcxFilterChoiceList::MakeBox() {
    Box_ = NewOwned<TcxComboBox>(nullptr, /*isInplace*/ true);
    Box_->SetVisible(false);
    Box_->SetParent(&Host_);
    Box_->OnExit = [this](QObject*) { Hide(); };
    Box_->OnKeyDown = [](QObject*, int& key, TShiftState) {
        if (key == VK_SPACE)
            key = VK_RETURN;
    };
    Box_->OnKeyPress = [](QObject*, QChar& key) {
        if (key == ' ')
            key = QChar();
    };
    TcxComboBoxProperties& properties = *Box_->Properties();
    properties.SetDropDownListStyle(lsFixedList);
    properties.Buttons()->ButtonByIndex(0)->SetVisible(false);
    properties.OnPopup = [this](QObject*) { Box_->LookupDataOf().ListBox()->Font()->SetStyle({}); };
    properties.OnCloseUp = [this](QObject*) { HandleClose(); };
}

void TcxFilterChoiceList::Open(const TRect& bounds, TFont& font, const TcxFilterChoices& choices, int current,
                               TAnswer answer) {
    if (!Box_)
        MakeBox();
    Choices_ = choices;
    Answer_ = std::move(answer);
    TcxEditStyle& style = *Box_->Style();
    style.LookAndFeel()->AttachMaster(Host_.LookAndFeel());
    style.SetFont(&font);
    style.SetColor(Host_.Color());
    TcxComboBoxProperties& properties = *Box_->Properties();
    properties.Items()->Clear();
    for (const TcxFilterChoice& choice : choices)
        properties.Items()->Add(choice.Text);
    properties.SetDropDownRows(std::min(12, int(choices.size())));
    const auto shown = std::ranges::find(choices, current, &TcxFilterChoice::Number);
    Box_->SelectItemIndex(shown == choices.end() ? -1 : int(shown - choices.begin()));

    const DestroyGuard gone(&Host_);
    Box_->SetBoundsRect(bounds);
    Box_->SetVisible(true);
    Box_->SetFocus();
    if (!gone.Fired() && IsOpen())
        Box_->ShowPopup();
}

void TcxFilterChoiceList::HandleClose() {
    const int index = Box_->SelectedItemIndex();
    const TAnswer answer = std::exchange(Answer_, {});
    WhileAlive(
        &Host_, [&] { ReturnFocusToHost(*Box_, &Host_); }, [&] { Hide(); },
        [&] {
            if (answer && index >= 0 && index < int(Choices_.size()))
                answer(Choices_[size_t(index)].Number);
        });
}

void TcxFilterChoiceList::Hide() {
    Answer_ = {};
    if (Box_)
        Box_->SetVisible(false);
}
