#pragma once

#include "cxComboBox.h"
#include "cxFilterCriteria.h"
#include "cxFilterEditHelpers.h"
#include "cxFormOfText.h"
#include "cxRadioButton.h"

#include "Buttons.h"
#include "Labels.h"
#include "Published.h"

// A column, as the dialog for its filter needs to know it.
struct TcxFilteredColumn {
    TcxFilterItemLink Item;
    TcxCustomEditProperties* Properties;
    const TcxValueType* ValueType; // null: any values
    QString Caption;
};

// Lets the user filter by one column: with one condition, or with two that AND or OR joins.
class TcxFilterDialog : public TcxFormOfText {
    Q_OBJECT
    PUBLISHED(TLabel*, lblColumnCaption);
    PUBLISHED(TcxComboBox*, cbOperator1);
    PUBLISHED(TcxComboBox*, cbOperator2);
    PUBLISHED(TLabel*, lblEdit1PlaceHolder);
    PUBLISHED(TLabel*, lblEdit2PlaceHolder);
    PUBLISHED(TcxRadioButton*, rbAnd);
    PUBLISHED(TcxRadioButton*, rbOr);
    PUBLISHED(TLabel*, lblSingle);
    PUBLISHED(TLabel*, lblSeries);
    PUBLISHED(TButton*, btnOK);

public:
    using TcxFormOfText::Create;
    void Create(TcxFilterCriteria& criteria, const TcxFilteredColumn& column,
                const TcxCustomFilterEditHelper& helper, TcxLookAndFeel* lookAndFeel);

    bool WriteCriteria(); // false: the column has gone meanwhile

    Q_INVOKABLE void FormCloseQuery(QObject* sender, bool& canClose);

protected:
    void Destroy() override;

private:
    // A condition: its operator, and the editor for its value.
    struct TLine {
        TcxComboBox* Operators = nullptr;
        std::vector<TcxConditionOperator> Choices; // by item
        Owned<TcxCustomEdit> Edit;
        TcxFilterOldValue Found;  // in the criteria
        TcxFilterEditValue Value; // that was read from the editor
        bool IsPattern = false;
        QString Plain; // the text before it became a pattern

        TcxConditionOperator Operator() const;
        void Offer(TcxConditionOperator op);
        bool Choose(TcxConditionOperator op);
    };

    bool ColumnIsThere() const;
    void MakeLine(TLine& line, TcxComboBox* operators, const TLabel& place, bool canBeEmpty);
    void ShowCriteria();
    void ShowCriterion(TLine& line, const TcxCustomFilterCriteriaItem* item);
    void OperatorChanged(TLine& line);
    void ReadValue(TLine& line);
    void AddDialogCondition(TcxFilterCriteriaItemList& list, const TLine& line);

    QPointer<TcxFilterCriteria> Criteria_;
    TcxFilteredColumn Column_;
    QPointer<const QObject> Item_, Properties_; // while they live
    QPointer<TcxCustomEditDefaultValuesProvider> ColumnData_;
    const TcxCustomFilterEditHelper* Helper_ = nullptr;
    TLine Lines_[2];
};

// Whether the filter is more than such dialogs can show, column by column. That of `column` needn't show
// lists of values for others.
bool IsComplexFilter(const TcxFilterCriteria& criteria, const TcxFilterItemLink& column = {});

// Answers whether the user has changed the criteria. Columns whose editor has no filter helper have no
// dialog. The look may be null.
bool ShowCustomFilterDialog(TcxFilterCriteria& criteria, const TcxFilteredColumn& column,
                            TcxLookAndFeel* lookAndFeel);
