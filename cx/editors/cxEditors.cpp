#include "cxEditors.h"

#include "cxCheckBox.h"
#include "cxComboBox.h"
#include "cxEditKinds.h"
#include "cxListBox.h"
#include "cxMaskEdit.h"
#include "cxMemo.h"
#include "cxPopupEdit.h"
#include "cxSpinEdit.h"
#include "cxTextEdit.h"

namespace {

constexpr TcxResourceString TextEditText{u"TextEdit|Represents a single line text editor"};
constexpr TcxResourceString MaskEditText{u"MaskEdit|Represents a generic masked edit control."};
constexpr TcxResourceString CheckBoxText{
    u"CheckBox|Represents a check box control that allows selecting an option"};
constexpr TcxResourceString MemoText{u"Memo|Represents an edit control that allows editing memo data"};
constexpr TcxResourceString ComboBoxText{u"ComboBox|Represents the combo box editor"};
constexpr TcxResourceString PopupEditText{u"PopupEdit|Represents an edit control with a dropdown list"};
constexpr TcxResourceString SpinEditText{u"SpinEdit|Represents a spin editor"};

} // namespace

void InitEditors() {
    RegisterClasses<TcxEditRepository, TcxEditStyleController, TcxListBox>();
    AddKind<TcxTextEdit, TcxTextEditProperties>(TextEditText);
    AddKind<TcxMaskEdit, TcxMaskEditProperties>(MaskEditText);
    AddKind<TcxCheckBox, TcxCheckBoxProperties>(CheckBoxText);
    AddKind<TcxMemo, TcxMemoProperties>(MemoText);
    AddKind<TcxComboBox, TcxComboBoxProperties>(ComboBoxText);
    AddKind<TcxPopupEdit, TcxPopupEditProperties>(PopupEditText);
    AddKind<TcxSpinEdit, TcxSpinEditProperties>(SpinEditText);
}

void DoneEditors() {
    RegisteredEditProperties() = {};
    FreeEditRepositoryInstance();
}
