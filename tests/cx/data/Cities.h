#pragma once

#include "cxData.h"

// A data controller with items of its own, as a grid view gives it.
class TTableController : public TcxDataController {
    Q_OBJECT

public:
    QObject* AddColumn(const TcxValueType* type) {
        Columns_.push_back(std::make_unique<QObject>());
        AddItem(Columns_.back().get());
        SetItemValueType(CountItems() - 1, type);
        return Columns_.back().get();
    }

    QObject* ItemObject(int index) const override { return Columns_[index].get(); }
    int ItemIDOf(const QObject* item) const override { // from 1
        for (size_t i = 0; i < Columns_.size(); ++i)
            if (Columns_[i].get() == item)
                return int(i) + 1;
        return -1;
    }

    // The text of a record in a column, and of all rows in their order, blanks between them.
    QString Text(int record, int item) const { return VarToStr(ValueAt(record, item)); }
    QString RowTexts(int item = 0) const {
        QStringList texts;
        for (int row = 0; row < RowTotal(); ++row)
            texts << Text(FillRowInfo(row).RecordIndex, item);
        return texts.join(' ');
    }
    // The records in the order of their rows: "3 1 2".
    QString RowRecords() const {
        QStringList records;
        for (int row = 0; row < RowTotal(); ++row)
            records << QString::number(FillRowInfo(row).RecordIndex);
        return records.join(' ');
    }

private:
    std::vector<std::unique_ptr<QObject>> Columns_;
};

// City and chips: Rome 30, Oslo 10, Rome 10, Oslo without any, Kyiv 20.
class TCities : public TTableController {
    Q_OBJECT

public:
    enum { City, Chips };

    void Create(TComponent* owner) override {
        TTableController::Create(owner);
        AddColumn(ValueType<TcxStringValueType>());
        AddColumn(ValueType<TcxIntegerValueType>());
        const std::pair<const char*, TVariant> records[] = {
            {"Rome", 30}, {"Oslo", 10}, {"Rome", 10}, {"Oslo", TVariant::Null()}, {"Kyiv", 20}};
        TcxDataUpdate update(*this);
        ChangeStoredRecordCount(int(std::size(records)));
        for (int i = 0; i < StoredRecordCount(); ++i) {
            ChangeValueAt(i, City, records[i].first);
            ChangeValueAt(i, Chips, records[i].second);
        }
        update.Close();
    }
    using TTableController::Create;
};

// Something with a form's text that owns the controller, as a grid does.
class TCitiesOwner : public TComponent {
    Q_OBJECT
    Q_PROPERTY(TCities* Cities READ Cities)
    Q_PROPERTY(int Chips WRITE SetChips READ Chips)
    Q_PROPERTY(int Bets WRITE SetBets READ Bets)

public:
    void Create(TComponent* owner) override {
        TComponent::Create(owner);
        Cities_ = NewOwned<TCities>(this);
    }
    using TComponent::Create;

    TCities* Cities() const { return Cities_.get(); }
    int Chips() const { return 0; }
    void SetChips(int chips) { Cities_->ChangeValueAt(0, TCities::Chips, chips); }

    int Bets() const { return 0; }
    void SetBets(int bets) { // in a column that comes with them
        Cities_->AddColumn(ValueType<TcxIntegerValueType>());
        Cities_->ChangeValueAt(0, Cities_->CountItems() - 1, bets);
    }

    void Loaded() override {
        TComponent::Loaded();
        Cities_->OwnerLoaded();
    }

protected:
    void Destroy() override {
        Cities_.reset();
        TComponent::Destroy();
    }

private:
    Owned<TCities> Cities_;
};
