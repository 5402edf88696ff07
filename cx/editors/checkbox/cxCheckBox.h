#pragma once

#include "cxCheckBoxViews.h"
#include "cxEdit.h"
#include "cxEditOf.h"

// A check box that stands for a value. The user toggles it with the mouse, the Space bar or the accelerator
// of its caption. Without a caption of its own it shows its action's, else its name.
class TcxCustomCheckBox : public TcxCustomEdit {
    Q_OBJECT
    Q_PROPERTY(QString Caption READ Text WRITE SetText)
    Q_PROPERTY(bool Checked READ Checked WRITE SetChecked STORED false)
    Q_PROPERTY(cxCheckPainting::TcxCheckBoxState State READ State WRITE SetState STORED false)
    Q_PROPERTY(bool ParentBackground READ ParentBackground WRITE SetParentBackground)

public:
    void Create(TComponent* owner) override;
    using TcxCustomEdit::Create;
    void Loaded() override;
    void SetName(const QString& name) override;
    void DefineProperties(TFormFiler& filer) override;

    TcxCheckBoxState State() const;
    void SetState(TcxCheckBoxState state); // calls Click()
    bool Checked() const { return State() == cbsChecked; }
    void SetChecked(bool checked) { SetState(checked ? cbsChecked : cbsUnchecked); }
    void Toggle(); // as the user does it
    void ClearValue() override { SetChecked(false); }
    QString TextInsteadOfCaption() const; // the action's caption, or the name

    TcxContainerStyleValues UnstoredStyleValues() const override {
        return TcxCustomEdit::UnstoredStyleValues() | svEdges; // it has no frame
    }
    void SyncDisplayWithEditValue() override { ShowState(); }
    void KeyUp(int& key, TShiftState shift) override;
    void FocusSwitched() override;

protected:
    Owned<TcxContainerStyle> CreateStyle() override;
    std::unique_ptr<TActionLink> CreateActionLink() override;
    void ActionChange(TCustomAction& action, bool keepOwn) override;
    void HandlePropertiesChange() override;
    void HandleKeyDown(int& key, TShiftState shift) override;
    void HandleKeyPress(QChar& key) override;
    void PrepareViewData(TcxCustomEditViewData& data) const override;
    bool RecalcAndRepaint(TPoint mouse, TcxContainerButton button, TShiftState shift,
                          bool isMouseEvent) override;
    bool ErasesBackground() const override;
    void AfterStyleChange(TcxContainerStyle* style) override;
    void AfterTextChange() override;
    void Resize() override;
    void WMLButtonUp(TMessage& message) override;
    void CMDialogChar(TMessage& message) override;

private:
    class TcxCheckBoxActionLink;

    const TcxCustomCheckBoxProperties& CheckProperties() const {
        return static_cast<const TcxCustomCheckBoxProperties&>(*CurrentProperties());
    }
    TcxCustomCheckBoxViewInfo& CheckViewInfo() const {
        return static_cast<TcxCustomCheckBoxViewInfo&>(ViewInfo());
    }
    QString ShownCaption() const;
    bool IsStateStored() const;
    void ShowState();
    template <class F>
    void ClickIfChanged(F change);
    bool IsPressed() const { return CheckViewInfo().Image.ButtonState == cxbsPressed; } // by mouse or key
    void SetSpacePressed(bool pressed);

    bool SpacePressed_ = false;
    std::optional<TcxCheckBoxState> LoadedState_; // read from a form before ValueChecked and the others
};

class TcxCheckBox : public TcxEditOf<TcxCustomCheckBox, TcxCheckBoxProperties> {
    Q_OBJECT
    Q_PROPERTY(TcxCheckBoxProperties* Properties READ PublishedProperties WRITE SetProperties)

public:
    Q_INVOKABLE TcxCheckBox() = default;
};

// By default a check box has the colour of its form, not that of edits.
class TcxCheckBoxStyle : public TcxEditStyle {
    Q_OBJECT

public:
    TColor StandardColor() const override { return clBtnFace; }
};
