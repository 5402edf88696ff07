#include "cxFilterControlCriteria.h"

#include "cxCustomFilterControl.h"

namespace {

class TcxFilterControlCriteriaItem : public TcxFilterCriteriaItem {
public:
    explicit TcxFilterControlCriteriaItem(const TcxCustomFilterControl& control) : Control_(control) {}

    TVariant RecordValue(int) const override { return TVariant::Null(); } // it has no records
    QString ItemCaption() const override { return Control_.ItemCaption(ItemLink()); }
    QString ItemName() const override {
        const int index = Control_.FindItemIndex(ItemLink());
        return index < 0 ? QString() : Control_.GetLinkInterface()->GetItemFieldName(index);
    }

private:
    const TcxCustomFilterControl& Control_;
};

} // namespace

void TcxFilterControlCriteria::Create(TcxCustomFilterControl* control) {
    Control_ = control;
    TcxFilterCriteria::Create();
}

std::unique_ptr<TcxFilterCriteriaItem> TcxFilterControlCriteria::MakeItem() {
    return std::make_unique<TcxFilterControlCriteriaItem>(*Control_);
}
