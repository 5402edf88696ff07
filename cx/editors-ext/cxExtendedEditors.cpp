#include "cxExtendedEditors.h"

#include "cxBlobEdit.h"
#include "cxButtonEdit.h"
#include "cxButtons.h"
#include "cxCalcEdit.h"
#include "cxColorComboBox.h"
#include "cxCurrencyEdit.h"
#include "cxDateEdit.h"
#include "cxEditKinds.h"
#include "cxEditRegisteredRepositoryItems.h"
#include "cxEditRepositoryItems.h"
#include "cxHyperLinkEdit.h"
#include "cxImage.h"
#include "cxImageComboBox.h"
#include "cxLabel.h"
#include "cxMRUEdit.h"
#include "cxProgressBar.h"
#include "cxRadioButton.h"
#include "cxRadioGroup.h"
#include "cxTimeEdit.h"
#include "cxTrackBar.h"

namespace {

constexpr TcxResourceString LabelText{u"Label|Represents a Label"};
constexpr TcxResourceString RadioGroupText{u"RadioGroup|Represents a group of radio buttons"};
constexpr TcxResourceString TrackBarText{u"TrackBar|Represents a TrackBar"};
constexpr TcxResourceString ProgressBarText{u"ProgressBar|Represents a ProgressBar"};
constexpr TcxResourceString ImageComboBoxText{
    u"ImageComboBox|Represents an editor displaying the list of images and text strings within the dropdown "
    u"window"};
constexpr TcxResourceString ImageText{u"Image|Represents an image editor"};
constexpr TcxResourceString BlobEditText{u"BlobEdit|Represents the BLOB editor"};
constexpr TcxResourceString ColorComboBoxText{u"ColorComboBox |Represents a editor with color functionality"};
constexpr TcxResourceString ButtonEditText{u"ButtonEdit|Represents an edit control with embedded buttons"};
constexpr TcxResourceString CalcEditText{
    u"CalcEdit|Represents an edit control with a dropdown calculator window"};
constexpr TcxResourceString DateEditText{u"DateEdit|Represents an edit control with a dropdown calendar"};
constexpr TcxResourceString TimeEditText{u"TimeEdit|Represents an editor displaying time values"};
constexpr TcxResourceString CurrencyEditText{
    u"CurrencyEdit|Represents an editor enabling editing currency data"};
constexpr TcxResourceString HyperLinkText{u"HyperLink|Represents a text editor with hyperlink functionality"};
constexpr TcxResourceString MRUEditText{
    u"MRUEdit|Represents a text editor displaying the list of most recently used items (MRU) within a "
    u"dropdown window"};

void RegisterRepositoryItems() {
    RegisterClasses<TcxEditRepositoryItem, TcxEditRepositoryTextItem, TcxEditRepositoryButtonItem,
                    TcxEditRepositoryComboBoxItem, TcxEditRepositoryMaskItem, TcxEditRepositoryPopupItem,
                    TcxEditRepositoryCalcItem, TcxEditRepositoryDateItem, TcxEditRepositoryCurrencyItem,
                    TcxEditRepositorySpinItem, TcxEditRepositoryMemoItem, TcxEditRepositoryImageComboBoxItem,
                    TcxEditRepositoryCheckBoxItem, TcxEditRepositoryTimeItem, TcxEditRepositoryMRUItem,
                    TcxEditRepositoryHyperLinkItem, TcxEditRepositoryRadioGroupItem,
                    TcxEditRepositoryImageItem, TcxEditRepositoryBlobItem>();
}

} // namespace

void InitExtendedEditors() {
    AddKind<TcxLabel, TcxLabelProperties>(LabelText);
    AddKind<TcxRadioGroup, TcxRadioGroupProperties>(RadioGroupText);
    AddKind<TcxTrackBar, TcxTrackBarProperties>(TrackBarText);
    AddKind<TcxProgressBar, TcxProgressBarProperties>(ProgressBarText);
    AddKind<TcxImageComboBox, TcxImageComboBoxProperties>(ImageComboBoxText);
    AddKind<TcxImage, TcxImageProperties>(ImageText);
    AddKind<TcxCustomBlobEdit, TcxBlobEditProperties>(BlobEditText);
    AddKind<TcxColorComboBox, TcxColorComboBoxProperties>(ColorComboBoxText);
    AddKind<TcxButtonEdit, TcxButtonEditProperties>(ButtonEditText);
    AddKind<TcxCalcEdit, TcxCalcEditProperties>(CalcEditText);
    AddKind<TcxDateEdit, TcxDateEditProperties>(DateEditText);
    AddKind<TcxTimeEdit, TcxTimeEditProperties>(TimeEditText);
    AddKind<TcxCurrencyEdit, TcxCurrencyEditProperties>(CurrencyEditText);
    AddKind<TcxHyperLinkEdit, TcxHyperLinkEditProperties>(HyperLinkText);
    AddKind<TcxCustomMRUEdit, TcxMRUEditProperties>(MRUEditText);
    RegisterClasses<TcxButton, TcxRadioButton>();
    RegisterRepositoryItems();
    RegisterValueTypeDefaults();
}

void DoneExtendedEditors() {
    UnregisterValueTypeDefaults();
}
