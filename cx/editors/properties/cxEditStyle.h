#pragma once

#include "cxEditTypes.h"

// The values that editors add to those of a container's style.
enum TcxEditStyleValue {
    svButtonStyle = svNext,
    svButtonTransparency = svNext << 1,
    svPopupBorderStyle = svNext << 2,
};

// How an editor looks: beside frame, colours and font also its buttons and what it drops down.
class TcxCustomEditStyle : public TcxContainerStyle {
    Q_OBJECT
    Q_PROPERTY(cxEditTypes::TcxEditButtonStyle ButtonStyle READ ButtonStyle WRITE SetButtonStyle)
    Q_PROPERTY(cxEditTypes::TcxEditButtonTransparency ButtonTransparency READ ButtonTransparency WRITE
                   SetButtonTransparency)
    Q_PROPERTY(
        cxEditTypes::TcxEditPopupBorderStyle PopupBorderStyle READ PopupBorderStyle WRITE SetPopupBorderStyle)

public:
    void Assign(const TPersistent* source) override;

    TcxEditButtonStyle ButtonStyle() const;
    void SetButtonStyle(TcxEditButtonStyle style);
    TcxEditButtonTransparency ButtonTransparency() const;
    void SetButtonTransparency(TcxEditButtonTransparency transparency);
    TcxEditPopupBorderStyle PopupBorderStyle() const;
    void SetPopupBorderStyle(TcxEditPopupBorderStyle style);
    bool PopupCloseButton() const { return PopupCloseButton_; }
    void SetPopupCloseButton(bool show);

    virtual TcxEditButtonStyle DefaultButtonStyle() const { return btsDefault; }
    virtual TcxEditButtonTransparency DefaultButtonTransparency() const { return ebtNone; }
    virtual TcxEditPopupBorderStyle DefaultPopupBorderStyle() const { return epbsDefault; }

    bool HasExplicitValue(TcxContainerStyleValue value) const override;
    int StyleValueTotal() const override { return 11; }
    QString ValueNameAt(int index) const override;

protected:
    const TWinControl* ColoredParent() const override; // never that of a cell's edit

private:
    // The value of the nearest style that has it assigned, else the standard one.
    template <class T>
    T Effective(TcxEditStyleValue value, T TcxCustomEditStyle::*field, T standard) const;

    TcxEditButtonStyle ButtonStyle_ = btsDefault;
    TcxEditButtonTransparency ButtonTransparency_ = ebtNone;
    TcxEditPopupBorderStyle PopupBorderStyle_ = epbsDefault;
    bool PopupCloseButton_ = true;
};

class TcxEditStyle : public TcxCustomEditStyle {
    Q_OBJECT
};

// Gives many edits one look.
class TcxEditStyleController : public TcxStyleController {
    Q_OBJECT
    Q_PROPERTY(TcxEditStyle* Style READ Style WRITE SetStyle)
    Q_PROPERTY(TcxStyleController::TStyleChangedEvent OnStyleChanged MEMBER OnStyleChanged)

public:
    Q_INVOKABLE TcxEditStyleController() = default;

    TcxEditStyle* Style() const { return static_cast<TcxEditStyle*>(TcxStyleController::Style()); }

protected:
    Owned<TcxContainerStyle> CreateStyle() override { return NewOwned<TcxEditStyle>(this); }
};
