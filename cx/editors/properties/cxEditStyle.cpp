#include "cxEditStyle.h"

#include "cxEdit.h"

template <class T>
T TcxCustomEditStyle::Effective(TcxEditStyleValue value, T TcxCustomEditStyle::*field, T standard) const {
    const auto* by = qobject_cast<const TcxCustomEditStyle*>(AssignedBy(TcxContainerStyleValue(value)));
    return by ? by->*field : standard;
}

TcxEditButtonStyle TcxCustomEditStyle::ButtonStyle() const {
    return Effective(svButtonStyle, &TcxCustomEditStyle::ButtonStyle_, DefaultButtonStyle());
}

TcxEditButtonTransparency TcxCustomEditStyle::ButtonTransparency() const {
    return Effective(svButtonTransparency, &TcxCustomEditStyle::ButtonTransparency_,
                     DefaultButtonTransparency());
}

TcxEditPopupBorderStyle TcxCustomEditStyle::PopupBorderStyle() const {
    return Effective(svPopupBorderStyle, &TcxCustomEditStyle::PopupBorderStyle_, DefaultPopupBorderStyle());
}

void TcxCustomEditStyle::SetButtonStyle(TcxEditButtonStyle style) {
    Store(TcxContainerStyleValue(svButtonStyle), ButtonStyle_, style);
}

void TcxCustomEditStyle::SetButtonTransparency(TcxEditButtonTransparency transparency) {
    Store(TcxContainerStyleValue(svButtonTransparency), ButtonTransparency_, transparency);
}

void TcxCustomEditStyle::SetPopupBorderStyle(TcxEditPopupBorderStyle style) {
    Store(TcxContainerStyleValue(svPopupBorderStyle), PopupBorderStyle_, style);
}

void TcxCustomEditStyle::SetPopupCloseButton(bool show) {
    if (std::exchange(PopupCloseButton_, show) != show)
        SignalChange();
}

void TcxCustomEditStyle::Assign(const TPersistent* source) {
    if (const auto* style = qobject_cast<const TcxCustomEditStyle*>(source)) {
        ButtonStyle_ = style->ButtonStyle_;
        ButtonTransparency_ = style->ButtonTransparency_;
        PopupBorderStyle_ = style->PopupBorderStyle_;
        PopupCloseButton_ = style->PopupCloseButton_;
    }
    TcxContainerStyle::Assign(source); // tells of all at once
}

const TWinControl* TcxCustomEditStyle::ColoredParent() const {
    const auto* edit = qobject_cast<const TcxCustomEdit*>(Owner());
    return edit && edit->IsInplace() ? nullptr : TcxContainerStyle::ColoredParent();
}

bool TcxCustomEditStyle::HasExplicitValue(TcxContainerStyleValue value) const {
    return value < svNext ? TcxContainerStyle::HasExplicitValue(value) : AssignedBy(value) != nullptr;
}

QString TcxCustomEditStyle::ValueNameAt(int index) const {
    static constexpr const char* names[] = {"ButtonStyle", "ButtonTransparency", "PopupBorderStyle"};
    const int own = index - TcxContainerStyle::StyleValueTotal();
    return own >= 0 && own < int(std::size(names)) ? names[own] : TcxContainerStyle::ValueNameAt(index);
}
