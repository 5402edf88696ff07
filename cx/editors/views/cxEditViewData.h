#pragma once

#include "cxEditProperties.h"
#include "cxEditStyle.h"
#include "cxEditViewInfo.h"

// Where the mouse is, and what it has just done.
struct TcxEditMouse {
    TPoint Point{-1, -1};
    TcxContainerButton Button = ccmbNone;
    TShiftState Shift;
    bool IsMouseEvent = false;
    bool IsCaptured = false;
    int PressedButton = -1; // the button of the editor on which the press began
};

// The room for an editor. Negative widths and no rows: no limit.
struct TcxEditLimits {
    int LineCount = 0;
    int Width = -1;
    bool EmptyNeedsLine = true; // false: a text that isn't there needs no height
};

int EditButtonWidth(TcxCanvas& canvas, const TcxEditButtonViewInfo& button);

// Works out for one editor, or for all cells of a column, how they look and how much room they need. It knows
// no windows: the code that makes it fills in the current state.
class TcxCustomEditViewData {
public:
    TcxCustomEditViewData(const TcxCustomEditProperties& properties, const TcxCustomEditStyle& style,
                          bool isInplace)
        : Properties_(properties), Style_(style), IsInplace_(isInplace) {}
    virtual ~TcxCustomEditViewData() = default;
    TcxCustomEditViewData(const TcxCustomEditViewData&) = delete;
    TcxCustomEditViewData& operator=(const TcxCustomEditViewData&) = delete;

    bool Enabled = true;
    bool Focused = false;
    bool InDesignMode = false;
    bool Selected = false;
    bool IsEditing = false;
    bool AutoSize = false;
    std::optional<QString> ReadyText; // shown in place of the one that the editor makes of the value
    TTextDirection Direction;         // cells are read from the left
    TInsets ContentMargins;           // of a cell
    int HScrollBarHeight = 0;
    int VScrollBarWidth = 0;

    virtual void ComputeViewInfo(TcxCanvas& canvas, const TRect& bounds, TcxCustomEditViewInfo& info,
                                 const TcxEditMouse& mouse = {}) const;
    virtual void ComputeDisplayContent(TcxCanvas& canvas, const TVariant& editValue,
                                       TcxCustomEditViewInfo& info) const {
        Q_UNUSED(canvas)
        Q_UNUSED(editValue)
        Q_UNUSED(info)
    }
    TSize MeasureEdit(TcxCanvas& canvas, const TVariant& editValue, TcxEditLimits limits = {}) const;

    virtual TInsets BorderExtents() const; // room for the widest frame that it may get, and its shadow
    virtual TInsets EditExtents(const TcxCustomEditViewInfo& info) const; // all that surrounds the content

protected:
    const TcxCustomEditProperties& Properties() const { return Properties_; }
    const TcxCustomEditStyle& Style() const { return Style_; }
    bool IsInplace() const { return IsInplace_; }
    bool IsThemed() const { return ThemeObjectUsable(Style_.LookAndFeel()->NativeStyle(), totEdit); }

    // What a kind of editors decides
    virtual TSize MeasureContent(TcxCanvas& canvas, const TVariant& editValue, TcxEditLimits limits) const;
    virtual bool ButtonAcceptsHotTrack(int index) const { // whether the mouse can press it
        Q_UNUSED(index)
        return true;
    }
    virtual bool IsButtonPressed(int index) const { // whatever the mouse does
        Q_UNUSED(index)
        return false;
    }
    virtual void PlaceButtons(TcxCanvas& canvas, TcxCustomEditViewInfo& info, TRect room) const;
    virtual bool HasShadow() const { return Style_.Shadow() && !IsInplace_ && !IsThemed(); }
    virtual TcxContainerBorderStyle BorderToPaint(TcxHotLevel level) const {
        return IsInplace_ ? cbsNone : PaintedBorder(level, Style_.BorderStyle());
    }
    virtual void ComputeButtons(TcxCanvas& canvas, TcxCustomEditViewInfo& info,
                                const TcxEditMouse& mouse) const;
    void ChooseButtonStates(TcxCustomEditViewInfo& info, const TcxEditMouse& mouse,
                            const std::vector<TcxEditButtonViewInfo>& oldButtons) const;

    TInsets ButtonAreaExtents(TcxCanvas& canvas) const;
    TSize TextSurround() const; // what a content needs around its text

private:
    int ThemeState(const TcxCustomEditViewInfo& info) const;
    TcxContainerStateFlags StateFlags(const TcxCustomEditViewInfo& info, const TcxEditMouse& mouse) const;
    void ChooseColors(TcxCustomEditViewInfo& info) const;
    TcxEditPopupBorderStyle PopupBorderStyle(TcxContainerBorderStyle painted) const;

    bool ShowsButtons(const TcxCustomEditViewInfo& info) const;
    TcxEditButtonStyle ButtonStyle(TcxContainerBorderStyle painted) const;
    void MarkGroupEnds(TcxCustomEditViewInfo& info, bool hasRoom) const;
    int ExtraHeight(TcxCanvas& canvas, const TcxCustomEditViewInfo& info, int frameHeight) const;

    const TcxCustomEditProperties& Properties_;
    const TcxCustomEditStyle& Style_;
    const bool IsInplace_;
};
