#pragma once

#include "Fonts.h"
#include "cxGraphics.h"
#include "cxLookAndFeels.h"

class TWinControl;
class TcxStyleController;

namespace cxContainerStyle {
Q_NAMESPACE

enum TcxContainerBorderStyle {
    cbsNone,
    cbsSingle,
    cbsThick,
    cbsFlat,
    cbs3D,
    cbsUltraFlat,
    ebsNone = cbsNone, // as editors call them
    ebsSingle,
    ebsThick,
    ebsFlat,
    ebs3D,
    ebsUltraFlat
};
Q_ENUM_NS(TcxContainerBorderStyle)

// The values of a style. Editors add their own after these.
enum TcxContainerStyleValue : quint32 {
    svBorderColor = 1 << 0,
    svBorderStyle = 1 << 1,
    svColor = 1 << 2,
    svEdges = 1 << 3,
    svFont = 1 << 4,
    svHotTrack = 1 << 5,
    svShadow = 1 << 6,
    svTransparentBorder = 1 << 7,
    svNext = 1 << 8,
};
} // namespace cxContainerStyle
using namespace cxContainerStyle;
using TcxContainerStyleValues = quint32; // a set of them

// What a style asks of the container that owns it.
class IcxStyleOwner {
public:
    virtual TcxContainerStyleValues UnstoredStyleValues() const = 0; // never in a form's text
    virtual TWinControl& StyledControl() = 0;

protected:
    ~IcxStyleOwner() = default;
};

// The frame, colours and font of a container. What is not assigned here is taken from the style controller,
// else it is the class's own. In direct mode it only holds what a cell gives it.
class TcxContainerStyle : public TPersistent {
    Q_OBJECT
    Q_PROPERTY(quint32 AssignedValues READ AssignedValues WRITE SetAssignedValues)
    Q_PROPERTY(Colors::TColor BorderColor READ BorderColor WRITE SetBorderColor)
    Q_PROPERTY(cxContainerStyle::TcxContainerBorderStyle BorderStyle READ BorderStyle WRITE SetBorderStyle)
    Q_PROPERTY(Colors::TColor Color READ Color WRITE SetColor)
    Q_PROPERTY(cxGraphics::TcxBorders Edges READ Edges WRITE SetEdges)
    Q_PROPERTY(TFont* Font READ Font WRITE SetFont)
    Q_PROPERTY(bool HotTrack READ HotTrack WRITE SetHotTrack)
    Q_PROPERTY(TcxLookAndFeel* LookAndFeel READ LookAndFeel WRITE SetLookAndFeel)
    Q_PROPERTY(bool Shadow READ Shadow WRITE SetShadow)
    Q_PROPERTY(TcxStyleController* StyleController READ StyleController WRITE SetStyleController)
    Q_PROPERTY(bool TransparentBorder READ TransparentBorder WRITE SetTransparentBorder)

public:
    virtual void Create(TPersistent* owner, bool directAccessMode = false);
    void Assign(const TPersistent* source) override;
    std::optional<bool> IsPropertySet(const QByteArray& name) const override;

    TColor BorderColor() const;
    void SetBorderColor(TColor color);
    TcxContainerBorderStyle BorderStyle() const;
    void SetBorderStyle(TcxContainerBorderStyle style);
    virtual TColor Color() const; // the parent's, when the container follows it
    void SetColor(TColor color);
    virtual TColor EffectiveColor() const; // what is assigned wins over the parent
    TcxBorders Edges() const;
    void SetEdges(TcxBorders edges);
    TFont* Font() const { return Font_; }
    void SetFont(const TFont* font);
    void FollowFont(TFont* font);          // takes the owner's font unless a controller sets one; no event
    TColor DirectTextColor = clWindowText; // for direct mode, where the font is borrowed
    bool HotTrack() const;
    void SetHotTrack(bool hotTrack);
    bool Shadow() const;
    void SetShadow(bool shadow);
    bool TransparentBorder() const;
    void SetTransparentBorder(bool transparentBorder);
    TcxLookAndFeel* LookAndFeel() const { return LookAndFeel_.get(); }
    void SetLookAndFeel(const TcxLookAndFeel* lookAndFeel) { LookAndFeel_->Assign(lookAndFeel); }

    TcxContainerStyleValues AssignedValues() const;
    void SetAssignedValues(TcxContainerStyleValues values);
    virtual bool HasExplicitValue(TcxContainerStyleValue value) const; // here or in the chain of controllers
    virtual void RevertToDefaults();

    TcxStyleController* StyleController() const;             // null while it is the fallback
    void SetStyleController(TcxStyleController* controller); // ignores one that follows this style

    void LockChanges() { ++ChangeLockCount_; }
    void UnlockChanges();

    TPersistent* Owner() const { return Owner_; }
    bool DirectAccessMode() const { return DirectAccessMode_; }

    TNotifyEvent OnChanged;

    // The values of a class of styles until others are assigned.
    virtual TColor StandardBorderColor() const { return clWindowFrame; }
    virtual TcxContainerBorderStyle StandardBorderStyle() const;
    virtual TColor StandardColor() const { return clWindow; }
    virtual TcxBorders StandardEdges() const { return AllBorders; }
    virtual bool StandardHotTrack() const { return true; }
    virtual bool StandardShadow() const { return false; }
    virtual bool StandardTransparentBorder() const { return true; }
    virtual TcxStyleController* FallbackController() const { return nullptr; }

    // The names of the values, by the position of their bits.
    virtual int StyleValueTotal() const { return 8; }
    virtual QString ValueNameAt(int index) const; // empty when there is none

protected:
    friend class TcxStyleController;

    void BeforeDestruction() override;
    void Destroy() override;

    virtual void SignalChange();
    virtual void FollowControllerChange();
    virtual void ControllerRemoved(TcxStyleController* controller);
    virtual void AfterControllerSwitch();
    virtual void HandleFontChange();

    IcxStyleOwner* OwnerContainer() const { return Container_; }
    virtual const TWinControl* ColoredParent() const; // whose colour the container has taken over

    // Stores a value as assigned, and signals the change.
    template <class T>
    void Store(TcxContainerStyleValue value, T& field, const T& newValue) {
        if ((AssignedValues_ & value) && field == newValue)
            return;
        field = newValue;
        AssignedValues_ |= value;
        SignalChange();
    }
    // The nearest style of the chain that has the value assigned; null when none has.
    const TcxContainerStyle* AssignedBy(TcxContainerStyleValue value) const;

private:
    void CopyFont(const TFont* font); // without an event
    void PullControllerFont();
    void PullFontAndSignal();

    TPersistent* Owner_ = nullptr;
    IcxStyleOwner* Container_ = nullptr; // the owner, when it is one
    bool DirectAccessMode_ = false;
    bool Destroying_ = false;
    TcxContainerStyleValues AssignedValues_ = 0;
    TColor BorderColor_ = clWindowFrame;
    TcxContainerBorderStyle BorderStyle_ = cbsNone;
    TColor Color_ = clWindow;
    TcxBorders Edges_ = AllBorders;
    bool HotTrack_ = true;
    bool Shadow_ = false;
    bool TransparentBorder_ = true;
    TFont* Font_ = nullptr; // OwnFont_, or in direct mode a borrowed one
    Owned<TFont> OwnFont_;
    Owned<TcxLookAndFeel> LookAndFeel_;
    TcxStyleController* Controller_ = nullptr;
    int ChangeLockCount_ = 0;
    bool ChangedWhileLocked_ = false;
};

// Holds one style that many containers of a form follow.
class TcxStyleController : public TComponent {
    Q_OBJECT

public:
    using TStyleChangedEvent = TEvent<TcxStyleController*, TcxContainerStyle*>;

    Q_INVOKABLE TcxStyleController() = default;
    void Create(TComponent* owner) override;
    void Loaded() override;

    TcxContainerStyle* Style() const { return Style_.get(); }
    void SetStyle(const TcxContainerStyle* style) { Style_->Assign(style); }

    TStyleChangedEvent OnStyleChanged;

protected:
    friend class TcxContainerStyle;

    void BeforeDestruction() override;
    void Destroy() override;

    virtual Owned<TcxContainerStyle> CreateStyle();
    virtual void AttachStyle(TcxContainerStyle* style);
    virtual void DetachStyle(TcxContainerStyle* style);
    virtual void NotifyAttachedStyle(TcxContainerStyle* style);
    void NotifyStyles();

private:
    bool Follows(const TcxContainerStyle* style) const; // directly or through other controllers

    Owned<TcxContainerStyle> Style_;
    TcxListenerList<TcxContainerStyle> AttachedStyles_;
    bool Destroying_ = false;
};
