#pragma once

#include "cxEditOf.h"
#include "cxTextEdit.h"

// The settings of texts that are links.
class TcxHyperLinkEditProperties : public TcxCustomTextEditProperties {
    Q_OBJECT
    Q_PROPERTY(Colors::TColor LinkColor READ LinkColor WRITE SetLinkColor)
    Q_PROPERTY(bool SingleClick READ SingleClick WRITE SetSingleClick)
    Q_PROPERTY(TShortCut StartKey MEMBER StartKey)
    Q_PROPERTY(TNotifyEvent OnStartClick MEMBER OnStartClick)

public:
    Q_INVOKABLE TcxHyperLinkEditProperties() = default;
    using TcxCustomTextEditProperties::Create;
    void Create(TPersistent* owner) override;

    TColor LinkColor() const { return LinkColor_; }
    void SetLinkColor(TColor color) { Store(LinkColor_, color); }
    bool SingleClick() const { return SingleClick_; } // starts the link; else a double click does
    void SetSingleClick(bool singleClick) { Store(SingleClick_, singleClick); }
    TShortCut StartKey{VK_RETURN, ssCtrl};

    TNotifyEvent OnStartClick; // instead of opening what the text names

    TcxEditFeatures SupportedFeatures() const override;
    ClassOf<TcxCustomEdit> EditControlClass() const override;
    std::unique_ptr<TcxCustomEditViewInfo> NewViewInfo() const override;
    std::unique_ptr<TcxCustomEditViewData> NewViewData(const TcxCustomEditStyle& style,
                                                       bool isInplace) const override;

protected:
    void AssignSettings(const TcxCustomEditProperties& source) override;

private:
    TColor LinkColor_ = clBlue;
    bool SingleClick_ = false;
};

// A text that names a page, a file or a mail address, which it opens.
class TcxHyperLinkEdit : public TcxEditOf<TcxCustomTextEdit, TcxHyperLinkEditProperties> {
    Q_OBJECT
    Q_PROPERTY(TcxHyperLinkEditProperties* Properties READ PublishedProperties WRITE SetProperties)
    Q_PROPERTY(QString Text READ Text WRITE SetText)

public:
    Q_INVOKABLE TcxHyperLinkEdit() = default;

    void SelectAllText() override;
    void ActivateInplaceByMouse(TShiftState shift, TPoint point,
                                std::shared_ptr<TcxCustomEditData>& editData) override;
    void KeyDown(int& key, TShiftState shift) override;
    void MouseDown(TMouseButton button, TShiftState shift, int x, int y) override;
    void MouseUp(TMouseButton button, TShiftState shift, int x, int y) override;

protected:
    virtual void DoStartClick();

    void ApplyInnerControlLook() override;
    void PointerEntered(TControl* control) override;
    void PointerLeft(TControl* control) override;

private:
    bool StartsAt(TMouseButton button, int x, int y) const;
    void ShowHand();
    void ShowPointer(TCursor cursor);

    TCursor SavedCursor_ = crDefault; // from before the hand
};
