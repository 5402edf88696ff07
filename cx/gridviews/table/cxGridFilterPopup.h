#pragma once

#include "cxChoiceListBox.h"
#include "cxDataFilter.h"
#include "cxDropDownWindow.h"
#include "cxGridHitTest.h"

class TcxGridColumn;
class TcxGridTableView;

// Drops down from the filter button of a column's header. The user chooses there which values he wants to
// see.
class TcxGridFilterPopup : public TcxCustomPopupWindow {
    Q_OBJECT

public:
    using TcxCustomPopupWindow::Create;
    virtual void Create(TcxGridTableView* view); // which has a site

    // Returns when the user has chosen a value, and the filter is changed, or when he has closed the list.
    void DropDownFor(const TcxGridHitTest& button);
    bool IsOpenFor(const TcxGridHitTest& button) const;
    bool WasClosedBy(const TcxGridHitTest& press); // on its button: don't open it again. Ask at each press

    TcxChoiceListBox* List() const { return List_; }

private:
    bool FillList(); // false: a handler has removed the column
    void FitList();
    void ApplyValue(const TcxFilterValueItem& value);
    void AddValue(const TcxFilterValueItem& choice);
    void AddCriterion(TcxFilterOperatorCode code, const TcxFilterValueItem& value, const QString& text);

    TcxGridTableView* View_ = nullptr;
    TcxGridHitTest Button_;
    std::unique_ptr<TcxDataFilterValueList> Values_;
    TcxChoiceListBox* List_ = nullptr; // a child
    int Chosen_ = -1;
};
