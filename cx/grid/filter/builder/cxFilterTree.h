#pragma once

#include "cxFilterCriteria.h"
#include "cxFilterEditHelpers.h"

#include <functional>

class TcxFilterCondition;
class TcxFilterGroup;
struct TcxConditionEditing;

// A row of the tree that the user builds: a group of rows, or a condition.
class TcxFilterRow {
public:
    virtual ~TcxFilterRow() = default;

    TcxFilterGroup* Parent() const { return Parent_; } // null for the root
    int Level() const;                                 // how many groups it lies in
    bool IsLast() const;                               // in its group; so is the root
    virtual TcxFilterGroup* AsGroup() { return nullptr; }
    virtual TcxFilterCondition* AsCondition() { return nullptr; }

private:
    friend class TcxFilterGroup;

    TcxFilterGroup* Parent_ = nullptr;
};

class TcxFilterGroup : public TcxFilterRow {
public:
    explicit TcxFilterGroup(TcxFilterJoinKind joinKind = fjkAnd) : JoinKind(joinKind) {}

    TcxFilterJoinKind JoinKind;
    const std::vector<std::unique_ptr<TcxFilterRow>>& Rows() const { return Rows_; }
    template <class T>
    T* Add(std::unique_ptr<T> row) {
        T* added = row.get();
        row->Parent_ = this;
        Rows_.push_back(std::move(row));
        return added;
    }
    void Remove(const TcxFilterRow* row); // and frees it

    TcxFilterGroup* AsGroup() override { return this; }

private:
    std::vector<std::unique_ptr<TcxFilterRow>> Rows_;
};

class TcxFilterCondition : public TcxFilterRow {
public:
    TcxFilterItemLink Item;
    TcxConditionOperator Operator = copNone;
    std::vector<TcxFilterEditValue> Values{1}; // as many as the operator takes, and never none

    bool HasValues() const { return OperatorHasValue(Operator); }
    bool IsBetween() const { return OperatorOperand(Operator) == fodBounds; }
    bool IsList() const { return OperatorOperand(Operator) == fodList; }
    void ResetValues();                                    // to empty ones
    void ChangeOperator(TcxConditionOperator newOperator); // which keeps the values that it can use

    std::shared_ptr<TcxConditionEditing> Editing; // how its values are shown and entered, by the item

    TcxFilterCondition* AsCondition() override { return this; }

private:
    void FitValues();
};

QString BoolOperatorCaption(TcxFilterJoinKind joinKind);

using TcxFilterRows = std::vector<TcxFilterRow*>;
TcxFilterRows AllFilterRows(TcxFilterGroup& root); // each group before what it holds

TcxFilterRow* RowRemovedWith(TcxFilterRow* row); // the outermost group that it would leave empty, or itself

// Filters keep the texts of several values in one: "Rome; Oslo". If that can't be taken apart, this makes a
// text of each value.
using TcxFilterValueText = std::function<QString(const TcxFilterItemLink& item, const TVariant& value)>;

std::unique_ptr<TcxFilterGroup> ReadFilterTree(const TcxFilterCriteria& criteria,
                                               const TcxFilterValueText& textOf);
void WriteFilterTree(const TcxFilterGroup& root, TcxFilterCriteria& criteria);

[[noreturn]] void RaiseCannotBuildFilter(); // EcxFilterControlError
