#pragma once

#include "cxComboBox.h"
#include "cxEditOf.h"

// The settings of texts whose list is what was entered last.
class TcxMRUEditProperties : public TcxCustomComboBoxProperties {
    Q_OBJECT
    Q_PROPERTY(int MaxItemCount READ MaxItemCount WRITE SetMaxItemCount)
    Q_PROPERTY(bool ShowEllipsis READ ShowEllipsis WRITE SetShowEllipsis)
    Q_PROPERTY(TNotifyEvent OnButtonClick MEMBER OnButtonClick)

public:
    Q_INVOKABLE TcxMRUEditProperties() = default;
    using TcxCustomComboBoxProperties::Create;
    void Create(TPersistent* owner) override;

    int MaxItemCount() const { return MaxItemCount_; } // 0: any
    void SetMaxItemCount(int count);
    bool ShowEllipsis() const { return ShowEllipsis_; } // the button "..."
    void SetShowEllipsis(bool show);

    TNotifyEvent OnButtonClick; // of the button "...", in place of the event for all buttons

    void PushText(const QString& text); // to the top
    void CopyListItemsTo(TcxCustomEditProperties& target) const override;
    ClassOf<TcxCustomEdit> EditControlClass() const override;

protected:
    void AssignSettings(const TcxCustomEditProperties& source) override;
    TcxEditButtonKind KindWithoutGlyph(int buttonIndex) const override;

private:
    void TrimItems();

    int MaxItemCount_ = 0;
    bool ShowEllipsis_ = true;
};

// A text that can be chosen again once it was entered.
class TcxCustomMRUEdit : public TcxEditOf<TcxCustomComboBox, TcxMRUEditProperties> {
    Q_OBJECT
    Q_PROPERTY(TcxMRUEditProperties* Properties READ PublishedProperties WRITE SetProperties)
    Q_PROPERTY(QString Text READ Text WRITE SetText)

public:
    Q_INVOKABLE TcxCustomMRUEdit() = default;

    void PostEditValue() override;
    bool DeactivateInplace() override;

protected:
    virtual void PushRecentText(const QString& text);

    void DoEnter() override;
    void FireButtonClick(int index) override;

private:
    QString EnterText_;
};
