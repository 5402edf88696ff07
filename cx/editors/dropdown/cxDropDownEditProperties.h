#pragma once

#include "Forms.h"
#include "cxMaskEditProperties.h"

// The settings of editors that drop a window down. Each kind publishes those of its window under its own
// names.
class TcxCustomDropDownEditProperties : public TcxCustomMaskEditProperties {
    Q_OBJECT
    Q_PROPERTY(TBitmap* ButtonGlyph READ ButtonGlyph WRITE SetButtonGlyph STORED false)
    Q_PROPERTY(bool ImmediateDropDown MEMBER ImmediateDropDown)
    Q_PROPERTY(ControlTypes::TAlignment PopupAlignment READ PopupAlignment WRITE SetPopupAlignment)
    Q_PROPERTY(TNotifyEvent OnCloseUp MEMBER OnCloseUp)
    Q_PROPERTY(TNotifyEvent OnInitPopup MEMBER OnInitPopup)
    Q_PROPERTY(TNotifyEvent OnPopup MEMBER OnPopup)

public:
    using TcxCustomMaskEditProperties::Create;
    void Create(TPersistent* owner) override;

    // The picture on the button that drops the window down, in place of the arrow. It is kept with the
    // buttons.
    TBitmap* ButtonGlyph() const; // null without that button
    void SetButtonGlyph(const TBitmap* glyph);
    void MoveGlyphToButton(int index);

    bool ImmediateDropDown = true; // by typing
    bool ImmediatePopup = false;   // as soon as a cell is edited
    TAlignment PopupAlignment() const { return PopupAlignment_; }
    void SetPopupAlignment(TAlignment alignment) { Store(PopupAlignment_, alignment); }
    bool PopupAutoSize = true; // as large as what it holds
    bool PopupClientEdge() const { return PopupClientEdge_; }
    void SetPopupClientEdge(bool clientEdge) { Store(PopupClientEdge_, clientEdge); }
    bool PopupSizeable() const { return PopupSizeable_; } // by the user
    void SetPopupSizeable(bool sizeable) { Store(PopupSizeable_, sizeable); }
    bool PopupSysPanelStyle() const { return PopupSysPanelStyle_; }
    void SetPopupSysPanelStyle(bool sysPanel) { Store(PopupSysPanelStyle_, sysPanel); }

    // The getters raise sizes to the least ones, so that it doesn't matter which is set first.
    int PopupHeight() const { return std::max(PopupHeight_, PopupMinHeight_); } // 0: by what it holds
    void SetPopupHeight(int height) { PopupHeight_ = height; }
    int PopupWidth() const { return PopupWidth_ > 0 ? std::max(PopupWidth_, PopupMinWidth_) : 0; }
    void SetPopupWidth(int width) { PopupWidth_ = width; }
    int PopupMinHeight() const { return PopupMinHeight_; }
    void SetPopupMinHeight(int height) { PopupMinHeight_ = std::max(height, 0); }
    int PopupMinWidth() const { return PopupMinWidth_; }
    void SetPopupMinWidth(int width) { PopupMinWidth_ = std::max(width, 0); }

    TCloseQueryEvent OnCloseQuery;
    TNotifyEvent OnCloseUp;
    TNotifyEvent OnInitPopup; // the last chance to fill the list
    TNotifyEvent OnPopup;

    void NotifyChanged() override;

    // What a kind is like
    virtual int DropDownButtonIndex() const { return 0; }
    virtual bool DropsDownOnClick() const { return false; }   // on the text
    virtual bool EditsValueInPopup() const { return false; }  // a new one is posted when it closes
    virtual bool PopupCapturesFocus() const { return false; } // else the edit keeps it
    virtual bool HasDropDownList() const { return true; }

    std::unique_ptr<TcxCustomEditViewData> NewViewData(const TcxCustomEditStyle& style,
                                                       bool isInplace) const override;

protected:
    void AssignSettings(const TcxCustomEditProperties& source) override;
    virtual TcxEditButtonKind KindWithoutGlyph(int buttonIndex) const {
        Q_UNUSED(buttonIndex)
        return bkDown;
    }

private:
    TcxEditButton* GlyphButton() const;
    void ShowGlyph(TcxEditButton& button);

    int GlyphButtonIndex_ = 0;
    TAlignment PopupAlignment_ = taLeftJustify;
    bool PopupClientEdge_ = false;
    bool PopupSizeable_ = false;
    bool PopupSysPanelStyle_ = false;
    int PopupHeight_ = 0;
    int PopupWidth_ = 0;
    int PopupMinHeight_ = 0;
    int PopupMinWidth_ = 0;
};
