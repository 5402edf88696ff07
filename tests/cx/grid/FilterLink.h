#pragma once

#include "Components.h"
#include "cxEditProperties.h"
#include "cxFilterControl.h"
#include "cxValueTypes.h"

// Something to filter by: a few items, which can come, go and move. Nothing has records.
class TFilterLink : public TComponent, public IcxFilterControl {
public:
    struct TItem {
        int Id;
        QString Caption;
        const TcxValueType* Type;
        std::shared_ptr<TcxCustomEditProperties> Properties; // may be null
    };
    std::vector<TItem> Items;

    // The filter in effect. It knows items as builders do.
    class TCriteria : public TcxFilterCriteria {
    public:
        int ItemToStreamID(const TcxFilterItemLink& item) const override { return item.Number(); }
        TcxFilterItemLink StreamIDToItem(int id) const override { return TcxFilterItemLink::ByNumber(id); }

    protected:
        std::unique_ptr<TcxFilterCriteriaItem> MakeItem() override {
            class TCriterion : public TcxFilterCriteriaItem {
                TVariant RecordValue(int) const override { return TVariant::Null(); }
                QString ItemCaption() const override { return ItemName(); }
                QString ItemName() const override { return QString::number(ItemLink().Number()); }
            };
            return std::make_unique<TCriterion>();
        }
    };
    Owned<TCriteria> Filter = NewOwned<TCriteria>();

    template <class TProperties>
    TProperties* Add(int id, const QString& caption, const TcxValueType* type) {
        std::shared_ptr<TProperties> properties(New<TProperties>(nullptr), TFreeObject());
        Items.push_back({id, caption, type, properties});
        return properties.get();
    }

    TcxFilterCriteria* GetCriteria() override { return Filter.get(); }
    int GetItemCount() const override { return int(Items.size()); }
    QString GetItemCaption(int index) const override { return Items.at(size_t(index)).Caption; }
    QString GetItemFieldName(int index) const override { return GetItemCaption(index).toUpper(); }
    TcxFilterItemLink GetItemLink(int index) const override {
        return TcxFilterItemLink::ByNumber(Items.at(size_t(index)).Id);
    }
    TcxCustomEditProperties* GetItemProperties(int index) const override {
        return Items.at(size_t(index)).Properties.get();
    }
    const TcxValueType* GetItemValueTypeClass(int index) const override {
        return Items.at(size_t(index)).Type;
    }
};
