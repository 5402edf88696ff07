#pragma once

#include "cxFilterCriteria.h"

// A filter over a table of values. Its items go by their column's number, which is also their ID.
class TTestFilter : public TcxFilterCriteria {
    Q_OBJECT

public:
    std::vector<QString> Names = {"Zero", "Id", "Name", "Price"};
    std::vector<std::vector<TVariant>> Records;

    TcxFilterCriteriaItem* Add(TcxFilterCriteriaItemList& list, int item, TcxFilterOperatorCode code,
                               const TVariant& value, const QString& text = {}) {
        return list.AddCriterion(TcxFilterItemLink::ByNumber(item), code, value,
                                 text.isEmpty() && !VarIsArray(value) ? VarToStr(value) : text);
    }
    TcxFilterCriteriaItem* Add(int item, TcxFilterOperatorCode code, const TVariant& value,
                               const QString& text = {}) {
        return Add(Root(), item, code, value, text);
    }

    // The single value under test: a record of its own.
    bool Passes(const TVariant& value) {
        Records = {{value}};
        return IsSatisfiedByRecord(0);
    }

    QByteArray Stored() const;
    void Load(const QByteArray& bytes);

    int ItemToStreamID(const TcxFilterItemLink& item) const override { return item.Number(); }
    TcxFilterItemLink StreamIDToItem(int id) const override { return TcxFilterItemLink::ByNumber(id); }

protected:
    class TItem;
    std::unique_ptr<TcxFilterCriteriaItem> MakeItem() override;
};
