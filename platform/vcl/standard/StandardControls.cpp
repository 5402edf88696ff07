#include "StandardControls.h"

#include "Actions.h"
#include "Buttons.h"
#include "ClassOf.h"
#include "ComboBoxes.h"
#include "Dialogs.h"
#include "Edits.h"
#include "Images.h"
#include "Labels.h"
#include "ListBoxes.h"
#include "Memos.h"
#include "Menus.h"
#include "PageControls.h"
#include "Panels.h"
#include "ScrollBars.h"
#include "SpeedButtons.h"
#include "StandardImageLists.h"
#include "Timers.h"
#include "TrackBars.h"

void RegisterStandardControls() {
    RegisterClasses<TEdit, TMemo, TListBox, TComboBox, TImageList>();
    RegisterClasses<TLabel, TImage, TBevel, TPanel, TSpeedButton>();
    RegisterClasses<TButton, TCheckBox, TRadioButton, TTrackBar, TScrollBar, TPageControl, TTabSheet>();
    RegisterClasses<TAction, TActionList, TMainMenu, TPopupMenu, TMenuItem, TTimer>();
    RegisterClasses<TOpenDialog, TSaveDialog, TOpenPictureDialog, TSavePictureDialog, TColorDialog>();
}
