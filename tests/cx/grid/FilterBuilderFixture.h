#pragma once

#include "../core/ControlFixture.h"
#include "cxCheckBoxProperties.h"
#include "cxCustomFilterControl.h"
#include "cxEditors.h"
#include "cxExtendedEditors.h"
#include "cxGrids.h"
#include "cxValueTypes.h"

// Something to filter by: a few items, which can come, go and move. Nothing has records.
class TFilterLink : public TComponent, public IcxFilterControl {
    Q_OBJECT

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

// A form filled by a filter builder for names, chips and whether somebody plays.
class FilterBuilderTest : public ControlTest {
protected:
    FilterBuilderTest() {
        InitEditors();
        InitExtendedEditors();
        InitGrids();
        Link = New<TFilterLink>(Form.get());
        Link->Add<TcxTextEditProperties>(7, "Name", ValueType<TcxStringValueType>());
        Link->Add<TcxTextEditProperties>(3, "Chips", ValueType<TcxIntegerValueType>());
        Link->Add<TcxCheckBoxProperties>(5, "Plays", ValueType<TcxBooleanValueType>());
        Form->SetWidth(700);
        Builder = Add<TcxFilterControl>({0, 0, 700, 300});
        Builder->SetLinkComponent(Link);
    }
    ~FilterBuilderTest() override {
        Form.reset();
        DoneGrids();
        DoneExtendedEditors();
        DoneEditors();
    }

    void Show() {
        Form->Show();
        desktop.Process();
    }
    HWND Window() const { return Builder->Handle(); }
    TPoint Middle(const TcxFilterHitInfo& part) const {
        const TRect rect = Builder->ViewInfo().PartRect(part);
        return {(rect.Left + rect.Right) / 2, (rect.Top + rect.Bottom) / 2};
    }
    void Click(const TcxFilterHitInfo& part) { desktop.Click(Window(), Middle(part)); }
    TcxFilterRow* Row(int index) const { return Builder->Rows().at(size_t(index)); }
    TcxFilterCondition* Condition(int index) const { return Row(index)->AsCondition(); }

    QPointer<TFilterLink> Link;
    QPointer<TcxFilterControl> Builder;
};
