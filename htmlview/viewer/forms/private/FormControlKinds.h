#pragma once

#include "Buttons.h"
#include "ComboBoxes.h"
#include "DocumentForms.h"
#include "Edits.h"
#include "ListBoxes.h"
#include "Memos.h"

// Both classes receive the arrow keys, which would else move the focus. UncheckSiblings does nothing, as
// ThtmlForm knows which radio buttons belong together, not the panel.
class TFormCheckBox final : public TCheckBox {
    Q_OBJECT

protected:
    void WMGetDlgCode(TMessage& message) override { message.Result = DLGC_WANTARROWS; }
};

class TFormRadioButton final : public TRadioButton {
    Q_OBJECT

protected:
    void UncheckSiblings() override {}
    void WMGetDlgCode(TMessage& message) override { message.Result = DLGC_WANTARROWS; }
};

class THiddenFormControlObj final : public TFormControlObj {
public:
    using TFormControlObj::TFormControlObj;

    bool GetSubmission(int index, QString& text) const override;
    void SetStoredValue(int, const QString& value) override { Value_ = value; }
};

class TEditFormControlObj final : public TFormControlObj {
public:
    TEditFormControlObj(TBuildContext& context, const TAttributeList& attributes, int position,
                        bool isPassword);

    TEdit& Edit() const { return static_cast<TEdit&>(*GetControl()); }
    void SizeControl() override;
    void ResetValue() override { Edit().SetText(Value_); }
    bool GetSubmission(int index, QString& text) const override;
    void SetStoredValue(int, const QString& value) override { Edit().SetText(value); }

private:
    void SaveContents() override { Saved_ = Edit().Text(); }
    bool HasChanged() const override { return Saved_ != Edit().Text(); }

    int Characters_ = 15;
    QString Saved_;
};

class TButtonFormControlObj final : public TFormControlObj {
public:
    enum class TButtonKind { Submit, Reset, Button, Browse };
    TButtonFormControlObj(TBuildContext& context, const TAttributeList& attributes, int position,
                          TButtonKind kind, TFormControlObj* edit = nullptr);

    void SizeControl() override;

private:
    void ButtonClick();

    TButtonKind Kind_;
    TFormControlObj* Edit_; // whose file is browsed for
};

// A check box or a radio button
class TCheckFormControlObj : public TFormControlObj {
public:
    TCheckFormControlObj(TBuildContext& context, const TAttributeList& attributes, int position);

    virtual bool Checked() const = 0;
    virtual void SetChecked(bool checked) = 0;

    void SizeControl() override {}
    void ResetValue() override { SetChecked(InitiallyChecked_); }
    bool GetSubmission(int index, QString& text) const override;
    void ClearStoredValue() override { SetChecked(false); }
    void SetStoredValue(int, const QString& value) override {
        if (HasValue(value))
            SetChecked(true);
    }

protected:
    void Begin(Owned<TCheckControl> control, TSize size);
    void SaveContents() override { Saved_ = Checked(); }
    bool HasChanged() const override { return Saved_ != Checked(); }

    bool InitiallyChecked_;

private:
    bool Saved_ = false;
};

class TCheckBoxFormControlObj final : public TCheckFormControlObj {
public:
    TCheckBoxFormControlObj(TBuildContext& context, const TAttributeList& attributes, int position);

    bool Checked() const override;
    void SetChecked(bool checked) override;
    std::optional<TRect> FocusRect() const override;
};

class TRadioButtonFormControlObj final : public TCheckFormControlObj {
public:
    TRadioButtonFormControlObj(TBuildContext& context, const TAttributeList& attributes, int position);

    bool Checked() const override;
    void SetChecked(bool checked) override;
    std::optional<TRect> FocusRect() const override;

private:
    TRadioGroup& Group() const { return Form_.RadioGroup(Name_); }
    void PlaceTabStop();
    void ButtonClick();
    void ArrowKey(int& key, TShiftState shift);
};

class TImageFormControlObj final : public TFormControlObj {
public:
    TImageFormControlObj(TBuildContext& context, const TAttributeList& attributes, int position,
                         TImageObj& image);

    void ApplyStyle(const TProperties& style) override;
    bool GetSubmission(int index, QString& text) const override;
    void ClickAt(TPoint place);

private:
    TImageObj& Image_;
    std::optional<TPoint> Place_; // of the click that is being submitted
};

// SELECT: a list, or one that drops down
class TListFormControlObj final : public TFormControlObj {
public:
    TListFormControlObj(TBuildContext& context, const TAttributeList& attributes, int position,
                        bool dropsDown);

    void AddOption(TOptionObj option) { Options_.push_back(std::move(option)); }
    void SizeControl() override;
    void ResetValue() override;
    bool GetSubmission(int index, QString& text) const override;
    void SetStoredValue(int index, const QString& value) override;

private:
    TListBox* List() const { return static_cast<TListBox*>(GetControl()); }
    TComboBox* Combo() const { return static_cast<TComboBox*>(GetControl()); } // if it drops down
    bool IsMultiple() const { return !DropsDown_ && List()->MultiSelect(); }
    void SetCurrent(int index);
    bool IsSelected(int index) const;
    std::vector<bool> Selection() const;
    void SaveContents() override { Saved_ = Selection(); }
    bool HasChanged() const override { return Saved_ != Selection(); }

    bool DropsDown_;
    int Rows_ = -1; // -1: by the options
    std::vector<TOptionObj> Options_;
    std::vector<bool> Saved_;
};

class TTextAreaFormControlObj final : public TFormControlObj {
public:
    TTextAreaFormControlObj(TBuildContext& context, const TAttributeList& attributes, int position);

    void AddText(const QString& text) { InitialText_ += text; }
    void SizeControl() override;
    void ResetValue() override;
    bool GetSubmission(int index, QString& text) const override;
    void SetStoredValue(int, const QString& value) override { Memo().SetText(value); }

private:
    QString TextAsShown() const;
    TMemo& Memo() const { return static_cast<TMemo&>(*GetControl()); }
    void SaveContents() override { Saved_ = Memo().Text(); }
    bool HasChanged() const override { return Saved_ != Memo().Text(); }

    enum class TWrap { Off, Soft, Hard } Wrap_ = TWrap::Soft;
    int Rows_ = 5;
    int Columns_ = 30;
    QString InitialText_;
    QString Saved_;
};
