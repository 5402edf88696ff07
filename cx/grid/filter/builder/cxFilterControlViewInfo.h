#pragma once

#include "cxConditionEditing.h"
#include "cxFilterFocus.h"

class TcxCustomFilterControl;

// A row as it is shown.
struct TcxFilterRowViewInfo {
    TcxFilterRow* Row = nullptr;
    QString ButtonText;
    QString First; // these two as in TcxFilterRowSizes
    QString Second;
    std::vector<std::unique_ptr<TcxCustomEditViewInfo>> Values;
    TcxFilterRowPlaces Places;
    TcxButtonState ButtonState = cxbsNormal;
    TcxButtonState AddValueState = cxbsNormal;
};

// How all of a filter builder looks at the moment: what is painted, and what the mouse can hit.
class TcxFilterControlViewInfo {
public:
    explicit TcxFilterControlViewInfo(TcxCustomFilterControl& control);
    ~TcxFilterControlViewInfo();

    void Calculate();
    void UpdateRow(const TcxFilterRow* row); // after a change that concerns no other one; repaints it
    void UpdateAddButton();                  // that adds a condition

    bool Enabled() const { return Enabled_; } // there is something to filter by
    const std::vector<TcxFilterRowViewInfo>& Rows() const { return Rows_; }
    int RowHeight() const { return RowHeight_; }
    int MaxRowWidth() const { return MaxRowWidth_; }
    const TRect& AddConditionRect() const { return AddConditionRect_; }
    TcxButtonState AddButtonState() const { return AddButtonState_; }
    QString AddConditionCaption() const;

    TcxFilterHitInfo HitTest(TPoint point) const; // rows that are scrolled away can't be hit
    TRect PartRect(const TcxFilterHitInfo& part) const;
    TRect FocusRect() const; // empty while a button shows the focus

private:
    struct TShownValue { // with the editor that paints it
        TVariant Value;
        const TcxCustomEditProperties& Properties;
        bool Selected;
        std::unique_ptr<TcxCustomEditViewData> ViewData;
        TSize Size;
    };

    void MeasureRowHeight();
    TcxFilterRowViewInfo MakeRow(TcxFilterRow* row, const TRect& bounds);
    void AddValues(TcxFilterCondition& condition, TcxFilterRowViewInfo& info, TcxFilterRowSizes& sizes,
                   const TRect& bounds);
    std::vector<TShownValue> MeasureValues(TcxFilterCondition& condition);
    void PrepareStyle(bool selected);
    TcxButtonState ButtonState(const TcxFilterHitInfo& button) const;
    TSize TextSize(const TFont& font, const QString& text);
    int TextWidth(const TFont& font, const QString& text) { return TextSize(font, text).Width; }

    TcxCustomFilterControl& Control_;
    Owned<TcxEditStyle> Style_;
    std::vector<TcxFilterRowViewInfo> Rows_;
    TRect AddConditionRect_;
    TcxButtonState AddButtonState_ = cxbsNormal;
    bool Enabled_ = false;
    int RowHeight_ = 0;
    int MaxRowWidth_ = 0;
};

// What stands between the values of a condition: a word, a comma, or nothing.
QString ValueSeparator(const TcxFilterCondition& condition);
