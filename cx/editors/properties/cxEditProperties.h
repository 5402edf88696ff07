#pragma once

#include "Input.h"
#include "Menus.h"
#include "cxDataTypes.h"
#include "cxEditButtons.h"
#include "cxEditDefaults.h"

class TcxCustomEdit;
class TcxCustomEditProperties;
class TcxCustomEditStyle;
class TcxCustomEditViewData;
class TcxCustomEditViewInfo;

// Where a value stands in its editor.
class TcxEditAlignment : public TPersistent {
    Q_OBJECT
    Q_PROPERTY(ControlTypes::TAlignment Horz READ Horz WRITE SetHorz)
    Q_PROPERTY(cxEditTypes::TcxEditVertAlignment Vert READ Vert WRITE SetVert)

public:
    virtual void Create(TcxCustomEditProperties* properties) { Properties_ = properties; }
    void Assign(const TPersistent* source) override;
    std::optional<bool> IsPropertySet(const QByteArray& name) const override;
    TPersistent* GetOwner() const override;

    TAlignment Horz() const; // the data's, until it is set
    void SetHorz(TAlignment horz);
    TcxEditVertAlignment Vert() const { return Vert_; }
    void SetVert(TcxEditVertAlignment vert);
    void Reset(); // to the data's

private:
    TcxCustomEditProperties* Properties_ = nullptr;
    std::optional<TAlignment> Horz_;
    TcxEditVertAlignment Vert_ = taTopJustify;
};

// What hosts may do with a kind of editors.
enum TcxEditFeature : quint16 {
    efMouseActivation = 1,
    efWordWrap = 2, // its height follows its text
    efFiltering = 4,
    efSelectable = 8,
    efButtons = 16,
    efIncrementalSearch = 32,
    efSorting = 128,
    efSortsByDisplayText = 256,
};
using TcxEditFeatures = quint16; // a set of them

using TcxEditButtonClickEvent = TEvent<QObject*, int>;
using TcxEditValidateEvent = TEvent<QObject*, TVariant&, QString&, bool&>; // value, error text, error

// All settings and events of an editor, without a control. One object can serve an edit on a form, all cells
// of a grid's column or, in a repository, many of both. The owner hears of each change.
class TcxCustomEditProperties : public TcxInterfacedPersistent {
    Q_OBJECT
    Q_PROPERTY(TcxEditAlignment* Alignment READ Alignment WRITE SetAlignment)
    Q_PROPERTY(bool AutoSelect READ AutoSelect WRITE SetAutoSelect)
    Q_PROPERTY(bool BeepOnError MEMBER BeepOnError)
    Q_PROPERTY(TcxEditButtons* Buttons READ Buttons WRITE SetButtons)
    Q_PROPERTY(TShortCut ClearKey MEMBER ClearKey)
    Q_PROPERTY(TShortCut ClickKey MEMBER ClickKey)
    Q_PROPERTY(bool ImmediatePost MEMBER ImmediatePost)
    Q_PROPERTY(bool ReadOnly READ ReadOnly WRITE SetReadOnly)
    Q_PROPERTY(
        bool UseLeftAlignmentOnEditing READ UseLeftAlignmentOnEditing WRITE SetUseLeftAlignmentOnEditing)
    Q_PROPERTY(bool ValidateOnEnter MEMBER ValidateOnEnter)
    Q_PROPERTY(TcxEditButtonClickEvent OnButtonClick MEMBER OnButtonClick)
    Q_PROPERTY(TNotifyEvent OnChange MEMBER OnChange)
    Q_PROPERTY(TNotifyEvent OnEditValueChanged MEMBER OnEditValueChanged)
    Q_PROPERTY(TcxEditValidateEvent OnValidate MEMBER OnValidate)

public:
    Q_INVOKABLE TcxCustomEditProperties() = default;
    using TcxInterfacedPersistent::Create;
    void Create(TPersistent* owner) override;
    void Assign(const TPersistent* source) override; // notifies once
    std::optional<bool> IsPropertySet(const QByteArray& name) const override;
    TPersistent* GetOwner() const override { return Owner(); }

    // Settings
    TcxEditAlignment* Alignment() const { return Alignment_.get(); }
    void SetAlignment(const TcxEditAlignment* alignment) { Alignment_->Assign(alignment); }
    TAlignment HorzAlignment() const { return Alignment_->Horz(); } // forms keep only this of some kinds
    void SetHorzAlignment(TAlignment horz) { Alignment_->SetHorz(horz); }
    bool AutoSelect() const { return AutoSelect_; } // all, when editing begins in a cell
    void SetAutoSelect(bool autoSelect) { Store(AutoSelect_, autoSelect); }
    bool BeepOnError = false;
    TcxEditButtons* Buttons() const { return Buttons_.get(); }
    void SetButtons(const TcxEditButtons* buttons) { Buttons_->Assign(buttons); }
    TShortCut ClearKey; // sets the value to Null
    TShortCut ClickKey{VK_RETURN, ssCtrl};
    bool ImmediatePost = false;
    bool ReadOnly() const; // the data's, until it is set
    void SetReadOnly(bool readOnly) { Store(ReadOnly_, std::optional(readOnly)); }
    bool UseLeftAlignmentOnEditing() const;
    void SetUseLeftAlignmentOnEditing(bool useLeft) {
        Store(UseLeftAlignmentOnEditing_, std::optional(useLeft));
    }
    bool UseMouseWheel = true;
    bool ValidateOnEnter = false;

    TcxEditButtonClickEvent OnButtonClick;
    TNotifyEvent OnChange;
    TNotifyEvent OnEditValueChanged;
    TcxEditValidateEvent OnValidate;

    void ResetToDefaults();                                               // what the data may decide
    virtual void CopyListItemsTo(TcxCustomEditProperties& target) const { // that an edit in place has added
        Q_UNUSED(target)
    }

    // Changes
    TNotifyEvent OnPropertiesChanged; // for the owner
    virtual void NotifyChanged();
    void BeginChangeBatch() { ++ChangeBatches_; }
    void EndChangeBatch(bool notify = true);
    bool InChangeBatch() const { return ChangeBatches_ > 0; }
    bool ChangesLocked = false;
    bool FormatChanging = false; // while the owner hears of new regional settings

    // The data
    TcxCustomEditDefaultValuesProvider* DefaultValuesProvider() const { return Provider_; }
    void AttachDefaultValuesProvider(TcxCustomEditDefaultValuesProvider* provider); // or null
    void AnswerFor(TcxCustomEditDefaultValuesProvider* data); // before each use of settings that others share
    virtual TAlignment DefaultHorzAlignment() const;
    bool CanEditValue() const;
    bool UsesDataDisplayFormat(bool focused) const;
    bool ShowsDataDisplayFormat() const;

    // What a kind of editors is like
    enum TFormatSupport { fsNone, fsDisplay = 1, fsEditing = 2 }; // which formats the data may give
    virtual int FormatSupport() const { return fsNone; }
    virtual TcxEditFeatures SupportedFeatures() const;
    virtual bool CanValidate() const { return false; }
    virtual bool DetectsValueChange() const { return false; }  // events come only for another value
    virtual bool SignalsChangeItself() const { return false; } // OnChange comes from the control
    virtual bool WantsTabKey() const { return false; }
    virtual bool KeepsValueOnEnter() const { return false; } // for Esc
    virtual bool UsesTextForState(bool focused) const {
        Q_UNUSED(focused)
        return false;
    }
    virtual TcxEditedForm EditedForm() const { // in which a host gives and gets the value
        return UsesTextForState(/*focused*/ true) ? TcxEditedForm::Text : TcxEditedForm::Value;
    }
    virtual bool DefaultUseLeftAlignmentOnEditing() const { return true; }
    virtual TcxEditButtonKind ButtonKindToShow(const TcxEditButton& button) const { return button.Kind(); }

    enum TValidationError { veInvalid, veOutOfBounds };
    virtual QString ValidationErrorText(TValidationError error) const;
    // Changes the value and sets error and text when it can't be taken.
    virtual void CheckDisplayValue(TVariant& displayValue, QString& errorText, bool& error,
                                   TcxCustomEdit& edit) const;
    virtual ClassOf<TcxCustomEdit> EditControlClass() const;

    // From values to what is shown
    virtual std::unique_ptr<TcxCustomEditViewInfo> NewViewInfo() const;
    virtual std::unique_ptr<TcxCustomEditViewData> NewViewData(const TcxCustomEditStyle& style,
                                                               bool isInplace) const;
    virtual QString DisplayTextOf(const TVariant& editValue, bool fullText = true) const;
    virtual TVariant MakeDisplayValue(const TVariant& editValue, bool isEditing) const;
    virtual bool IsEditValueValid(const TVariant& editValue, bool isEditing) const;
    virtual bool DisplayTextsEqual(const TVariant& value, const TcxCustomEditProperties& otherProperties,
                                   const TVariant& otherValue) const;

protected:
    // Answers whether the handler has refused the value and put another in its place.
    bool FireOnValidate(TVariant& displayValue, QString& errorText, bool& error, TcxCustomEdit& edit) const;

    // What each kind adds to Assign and ResetToDefaults, of which the owner hears once. `other` may be of
    // another kind: then only the settings that both have are taken.
    virtual void AssignSettings(const TcxCustomEditProperties& other);
    virtual void ResetSettings();

    void BeforeDestruction() override;
    void Destroy() override;
    virtual bool HasOnlyHorzAlignment() const { return false; } // for a form

    template <class T, class V>
    void Store(T& field, const V& value) {
        if (field == value)
            return;
        field = value;
        NotifyChanged();
    }

private:
    friend class TcxCustomEditDefaultValuesProvider;

    bool DataGivesFormat() const;
    template <class F>
    void ChangeAtOnce(F change);

    Owned<TcxEditAlignment> Alignment_;
    Owned<TcxEditButtons> Buttons_;
    TcxCustomEditDefaultValuesProvider* Provider_ = nullptr;
    std::optional<bool> ReadOnly_;
    std::optional<bool> UseLeftAlignmentOnEditing_;
    bool AutoSelect_ = true;
    int ChangeBatches_ = 0;
};

// Both the same kind of value and equal.
bool VariantsIdentical(const TVariant& a, const TVariant& b);
