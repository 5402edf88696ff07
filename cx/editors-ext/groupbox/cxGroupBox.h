#pragma once

#include "cxEdit.h"
#include "cxGroupBoxViews.h"

class TcxCustomGroupBoxProperties : public TcxCustomEditProperties {
    Q_OBJECT

public:
    Q_INVOKABLE TcxCustomGroupBoxProperties() = default;

    ClassOf<TcxCustomEdit> EditControlClass() const override;
    std::unique_ptr<TcxCustomEditViewInfo> NewViewInfo() const override;
    std::unique_ptr<TcxCustomEditViewData> NewViewData(const TcxCustomEditStyle& style,
                                                       bool isInplace) const override;
};

// A frame with a caption around other controls. The accelerator of the caption leads to the first of them.
class TcxCustomGroupBox : public TcxCustomEdit {
    Q_OBJECT
    Q_PROPERTY(QString Caption READ Text WRITE SetText)
    Q_PROPERTY(cxGroupBox::TcxCaptionAlignment Alignment READ Alignment WRITE SetAlignment)
    Q_PROPERTY(bool ParentBackground READ ParentBackground WRITE SetParentBackground)

public:
    Q_INVOKABLE TcxCustomGroupBox() = default;
    using TcxCustomEdit::Create;
    void Create(TComponent* owner) override;

    TcxCaptionAlignment Alignment() const { return Alignment_; }
    void SetAlignment(TcxCaptionAlignment alignment);

    ClassOf<TcxCustomEditProperties> EditPropertiesClass() const override;

protected:
    Owned<TcxContainerStyle> CreateStyle() override;
    void PrepareViewData(TcxCustomEditViewData& data) const override;
    bool TakesFocusOnClick() const override { return false; }
    bool UsesDefaultTabOrder() const override { return true; }
    bool ErasesBackground() const override;
    void LookAndFeelUpdated(TcxLookAndFeel& sender, TcxLookAndFeelValues changed) override;
    void AfterTextChange() override;
    void AdjustClientRect(TRect& rect) override;
    void CMDialogChar(TMessage& message) override;

private:
    void CaptionChanged();

    TcxCaptionAlignment Alignment_ = alTopLeft;
};
