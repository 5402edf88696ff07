#pragma once

#include "Buttons.h"
#include "SpeedButtons.h"
#include "cxButtonGlyph.h"
#include "cxDrawnButton.h"

namespace cxButtons {
Q_NAMESPACE

enum TcxButtonKind {
    cxbkStandard,
    cxbkDropDown,       // opens its menu
    cxbkDropDownButton, // its right part, with an arrow, does
};
Q_ENUM_NS(TcxButtonKind)
} // namespace cxButtons
using namespace cxButtons;

class TcxCustomButton;

// The colours of a button's face in its states. clDefault stands for the look's own colour; setting clNone
// gives clDefault.
class TcxButtonColors : public TPersistent {
    Q_OBJECT
    Q_PROPERTY(TcxButtonAssignedColors AssignedColors READ AssignedColors WRITE SetAssignedColors)
    Q_PROPERTY(Colors::TColor Default READ Default WRITE SetDefault)
    Q_PROPERTY(Colors::TColor Normal READ Normal WRITE SetNormal)
    Q_PROPERTY(Colors::TColor Hot READ Hot WRITE SetHot)
    Q_PROPERTY(Colors::TColor Pressed READ Pressed WRITE SetPressed)
    Q_PROPERTY(Colors::TColor Disabled READ Disabled WRITE SetDisabled)

public:
    enum class TAssigned { cxbsDefault = 1, cxbsNormal = 2, cxbsHot = 4, cxbsPressed = 8, cxbsDisabled = 16 };
    Q_DECLARE_FLAGS(TcxButtonAssignedColors, TAssigned)
    Q_FLAG(TcxButtonAssignedColors)

    virtual void Create(TcxCustomButton* button) { Button_ = button; }
    void Assign(const TPersistent* source) override;

    TColor Of(TcxButtonState state) const { return Colors_[state]; }
    void Set(TcxButtonState state, TColor color);
    TcxButtonAssignedColors AssignedColors() const;           // of the states that have one of their own
    void SetAssignedColors(TcxButtonAssignedColors assigned); // in the designer: clears all others

    TColor Default() const { return Of(cxbsDefault); }
    void SetDefault(TColor color) { Set(cxbsDefault, color); }
    TColor Normal() const { return Of(cxbsNormal); }
    void SetNormal(TColor color) { Set(cxbsNormal, color); }
    TColor Hot() const { return Of(cxbsHot); }
    void SetHot(TColor color) { Set(cxbsHot, color); }
    TColor Pressed() const { return Of(cxbsPressed); }
    void SetPressed(TColor color) { Set(cxbsPressed, color); }
    TColor Disabled() const { return Of(cxbsDisabled); }
    void SetDisabled(TColor color) { Set(cxbsDisabled, color); }

private:
    TcxCustomButton* Button_ = nullptr;
    std::array<TColor, 5> Colors_{clDefault, clDefault, clDefault, clDefault, clDefault}; // by state
};

// May change the colour of the face and the font.
using TcxButtonGetDrawParamsEvent =
    TEvent<QObject*, cxLookAndFeelPainters::TcxButtonState, Colors::TColor&, TFont*>;

// A push button with a picture, colours and a menu that drops down from it.
class TcxCustomButton : public TcxDrawnButton<TButton> {
    Q_OBJECT
    Q_PROPERTY(cxButtons::TcxButtonKind Kind READ Kind WRITE SetKind)
    Q_PROPERTY(TBitmap* Glyph READ Glyph WRITE SetGlyph)
    Q_PROPERTY(SpeedButtons::TButtonLayout Layout READ Layout WRITE SetLayout)
    Q_PROPERTY(int Margin READ Margin WRITE SetMargin)
    Q_PROPERTY(int NumGlyphs READ NumGlyphs WRITE SetNumGlyphs)
    Q_PROPERTY(int Spacing READ Spacing WRITE SetSpacing)
    Q_PROPERTY(bool UseSystemPaint READ UseSystemPaint WRITE SetUseSystemPaint)
    Q_PROPERTY(TcxButtonColors* Colors READ Colors WRITE SetColors)
    Q_PROPERTY(TPopupMenu* DropDownMenu READ DropDownMenu WRITE SetDropDownMenu)
    Q_PROPERTY(TcxLookAndFeel* LookAndFeel READ LookAndFeel WRITE SetLookAndFeel)
    Q_PROPERTY(TComponent* PopupMenu READ ContextMenu WRITE SetContextMenu)
    Q_PROPERTY(TcxButtonGetDrawParamsEvent OnGetDrawParams MEMBER OnGetDrawParams)

public:
    void Create(TComponent* owner) override;

    TcxButtonKind Kind() const { return Kind_; }
    void SetKind(TcxButtonKind kind) { Change(Kind_, kind); }
    TBitmap* Glyph() const { return Glyph_->Bitmap(); }
    void SetGlyph(const TBitmap* glyph); // the button then has the look of this library
    int NumGlyphs() const { return Glyph_->ImageCount(); }
    void SetNumGlyphs(int count) { Glyph_->SetImageCount(count); }
    TButtonLayout Layout() const { return Layout_; }
    void SetLayout(TButtonLayout layout) { Change(Layout_, layout); }
    int Margin() const { return Margin_; } // before the picture; -1: all is centred
    void SetMargin(int margin);
    int Spacing() const { return Spacing_; } // between picture and caption; -1: shares what is free
    void SetSpacing(int spacing) { Change(Spacing_, spacing); }
    bool UseSystemPaint() const { return UseSystemPaint_; } // in the standard look, the platform paints it
    void SetUseSystemPaint(bool use) { Change(UseSystemPaint_, use); }
    TcxButtonColors* Colors() const { return Colors_.get(); }
    void SetColors(const TcxButtonColors* colors) { Colors_->Assign(colors); }
    TPopupMenu* DropDownMenu() const { return DropDownMenu_; }
    void SetDropDownMenu(TPopupMenu* menu) { DropDownMenu_ = menu; }

    void Click() override;
    void WndProc(TMessage& message) override;

    TcxButtonGetDrawParamsEvent OnGetDrawParams;

protected:
    void Destroy() override;

    virtual bool NativeDrawn() const; // as the platform's push buttons

    void PaintItem(TCanvas& canvas, const TButtonState& state) override;
    void ActionChange(TCustomAction& action, bool keepOwn) override;
    void MouseDown(TMouseButton button, TShiftState shift, int x, int y) override;
    void KeyDown(int& key, TShiftState shift) override;
    void WMGetDlgCode(TMessage& message) override;

private:
    template <class T>
    void Change(T& field, T value) {
        if (std::exchange(field, value) != value)
            Invalidate();
    }
    TRect ArrowRect() const;
    TcxButtonState StateToPaint(const TButtonState& state) const;
    void PaintContent(TcxCanvas& canvas, const TRect& rect, TcxButtonState state);

    bool OpensMenu(int key, TShiftState shift) const;
    void RequestMenuDrop();
    void DropMenu();
    bool IsPressWaiting();
    void SetDropped(bool dropped) { Change(Dropped_, dropped); }

    std::unique_ptr<TcxButtonGlyph> Glyph_;
    Owned<TcxButtonColors> Colors_;
    QPointer<TPopupMenu> DropDownMenu_;
    TcxButtonKind Kind_ = cxbkStandard;
    TButtonLayout Layout_ = blGlyphLeft;
    int Margin_ = -1;
    int Spacing_ = 4;
    bool UseSystemPaint_ = true;
    bool Dropped_ = false;      // its menu is open
    bool ArrowPressed_ = false; // by the last press of the mouse
};

class TcxButton : public TcxCustomButton {
    Q_OBJECT

public:
    Q_INVOKABLE TcxButton() = default;
};
