#pragma once

#include "Records.h"

#include <QSortFilterProxyModel>

// The same records in a model of Qt, with its proxy for sorting and filtering.
class TModel : public QAbstractTableModel {
public:
    explicit TModel(int count) : Records_(MakeRecords(count)) {}

    int rowCount(const QModelIndex& parent) const override {
        return parent.isValid() ? 0 : int(Records_.size());
    }
    int columnCount(const QModelIndex& parent) const override { return parent.isValid() ? 0 : ColumnCount; }

    QVariant data(const QModelIndex& index, int role) const override {
        if (role != Qt::DisplayRole)
            return {};
        const TRecord& record = RecordAt(index.row());
        switch (index.column()) {
        case Number:
            return record.Number;
        case Text:
            return record.Text;
        case Money:
            return record.Money;
        case Day:
            return record.Day;
        default:
            return record.Flag;
        }
    }

    const TRecord& RecordAt(int row) const { return Records_[size_t(row)]; }

    void SetNumber(int row, int value) {
        Records_[size_t(row)].Number = value;
        emit dataChanged(index(row, Number), index(row, Number));
    }

    void SetText(int row, const QString& text) { Records_[size_t(row)].Text = text; }

    void Append(const TRecord& record) {
        const int row = int(Records_.size());
        beginInsertRows({}, row, row);
        Records_.push_back(record);
        endInsertRows();
    }

    void RemoveFirst() {
        beginRemoveRows({}, 0, 0);
        Records_.erase(Records_.begin());
        endRemoveRows();
    }

private:
    std::vector<TRecord> Records_;
};

class TProxy : public QSortFilterProxyModel {
public:
    explicit TProxy(int count) : Model_(count) { setSourceModel(&Model_); }

    TModel& Model() { return Model_; }

    void SetFiltered(bool value) {
        Filtered_ = value;
        invalidateFilter();
    }

protected:
    bool filterAcceptsRow(int row, const QModelIndex&) const override {
        const TRecord& record = Model_.RecordAt(row);
        return !Filtered_ || (record.Text.contains(u"ab") && record.Number > 500);
    }

private:
    TModel Model_;
    bool Filtered_ = false;
};

// By three columns. It looks at the records themselves, without a variant for each value.
class TThreeColumnsProxy : public TProxy {
public:
    using TProxy::TProxy;

protected:
    bool lessThan(const QModelIndex& left, const QModelIndex& right) const override {
        const auto& model = static_cast<const TModel&>(*sourceModel());
        const TRecord &a = model.RecordAt(left.row()), &b = model.RecordAt(right.row());
        return std::tie(a.Flag, a.Number, a.Text) < std::tie(b.Flag, b.Number, b.Text);
    }
};
