#pragma once

#include "Attributes.h"
#include "BuildContext.h"
#include "IDObjects.h"
#include "StyleProperties.h"
#include "WinControls.h"

class TImageObj;
class TSectionList;

// A control of a form: an INPUT, a SELECT or a TEXTAREA, with its window in the viewer.
class TFormControlObj : public TIDObject {
public:
    TFormControlObj(TBuildContext& context, const TAttributeList& attributes, int position);

    int Pos;        // of its character in the section's text
    int DocPos = 0; // of that in the document; known after layout, as the next
    int DocY = 0;   // of its line
    TAlignCode VAlign = acBottom;
    int HSpaceLeft = 0;
    int HSpaceRight = 0;
    int SpecWidth = 0; // as the style has it
    int SpecHeight = 0;
    bool WidthIsPercent = false;
    bool LaidOut = false; // else something around it isn't displayed
    bool Shown = false;   // in the last painting

    int TargetY() const override { return DocY; }

    TWinControl* GetControl() const { return Control_.get(); } // null for hidden ones
    ThtmlForm& Form() const { return Form_; }
    const QString& Name() const { return Name_; }
    const QString& Value() const { return Value_; }
    bool Disabled() const { return Disabled_; }
    const TAttributeList& Attributes() const { return Attributes_; }

    // For those that are seen
    bool HasFocus() const; // also while another program has the keys
    int Width() const { return Control_->Width(); }
    int Height() const { return Control_->Height(); }
    void SetWidth(int width);
    void NotePlace(int docPos, int docY); // that layout has found
    void Place(TPoint point);             // where painting finds it, on the panel
    void Hide();                          // out of the panel, so that it stays in the tab order
    virtual std::optional<TRect> FocusRect() const { return {}; } // from its corner, when it has the focus

    virtual void ApplyStyle(const TProperties& style);
    virtual void SizeControl() {}
    virtual void ResetValue() {}
    // Gives the texts to submit by their index: "name=value", or empty. False when there are no more.
    virtual bool GetSubmission(int index, QString& text) const;

    // Bring back what was submitted: first clear, then set one value after the other.
    virtual void ClearStoredValue() {}
    virtual void SetStoredValue(int, const QString&) {}

protected:
    // Takes over the window, gives it the element's font and events, and puts it outside of the panel.
    void SetControl(Owned<TWinControl> control, TSize size);
    void ControlClick();
    int HeightForLine() const { return Font_->TextHeight + 8; } // Arabic letters reach below the font's line
    QString NameAnd(const QString& value) const { return Name_ + QLatin1Char('=') + value; }
    bool HasValue(const QString& value) const { return Value_.compare(value, Qt::CaseInsensitive) == 0; }

    // For ONCHANGE: the contents when the control gets the focus are compared with those when it loses it.
    virtual void SaveContents() {}
    virtual bool HasChanged() const { return false; }
    void TellChange();

    TSectionList& Document_;
    ThtmlForm& Form_;
    TAttributeList Attributes_;
    QString Name_;
    QString Value_;
    bool Disabled_;
    TFontRef Font_;

private:
    void FocusEnter();
    void FocusExit();

    Owned<TWinControl> Control_;
};

// The form owns the control; `position` is that of its character. The style is that of the innermost open
// element.
enum class TFormControlKind {
    Edit,
    Password,
    Submit,
    Reset,
    Button,
    CheckBox,
    Radio,
    Hidden,
    ListBox,
    ComboBox,
    TextArea
};
TFormControlObj& NewFormControl(TBuildContext& context, TFormControlKind kind,
                                const TAttributeList& attributes, int position);
TFormControlObj& NewBrowseButton(TBuildContext& context, const TAttributeList& attributes, int position,
                                 TFormControlObj& edit);
TFormControlObj& NewImageControl(TBuildContext& context, const TAttributeList& attributes, int position,
                                 TImageObj& image);

// A click on the picture of an INPUT that is one.
void ClickImageControl(TFormControlObj& control, TPoint place);

// For the reader: the content of a SELECT or TEXTAREA.
struct TOptionObj {
    QString Text;
    QString Value;
    bool Selected = false;
};
void AddOption(TFormControlObj& select, TOptionObj option);
void AddText(TFormControlObj& textArea, const QString& text);
void FinishContent(TFormControlObj& control); // shows what was given
