#include "MomentForm.h"
#include "cxDateUtils.h"
#include "cxGridCustomTableView.h"
#include "cxGridTableItem.h"
#include "cxValueTypes.h"
#include "cxVariants.h"
#include "cxWrittenMoments.h"

// What the item's editor takes from the focused record, and puts into it.

TVariant TcxCustomGridTableItem::FocusedRecordValue() const {
    if (!View_->Controller().FocusedRecord())
        return TVariant::Null();
    const TcxCustomDataController* data = View_->DataController();
    return data->Editing().EditedValue(Index_, data->ItemEditedForm(Index_));
}

bool TcxCustomGridTableItem::PutEditedValue(const TVariant& value) {
    TcxCustomDataController* data = View_->DataController();
    return data->Editing().PutEditValue(Index_, value, data->ItemEditedForm(Index_));
}

// Memos end lines with CR LF. If `sample`, the text before, has only LF, `text` gets that, too.
static QString LinesLike(const QString& sample, QString text) {
    const bool isOfFiles = sample.contains('\n') && !sample.contains("\r\n");
    return isOfFiles ? text.replace("\r\n", "\n") : text;
}

// A text that shows how the column writes dates, or times: the one that is replaced, or that of another
// record. Empty if there is none.
static QString SampleOfMoment(const TcxCustomGridTableItem& item, bool isTime) {
    constexpr int mostRows = 100;
    const TcxCustomDataController& data = *item.GridView()->DataController();
    const auto isSample = [isTime](const QString& text) {
        return isTime ? ReadWrittenTime(text).has_value() : ReadWrittenDate(text).has_value();
    };
    QString sample = VarToStr(item.FocusedRecordValue());
    for (int row = 0; !isSample(sample) && row < std::min(data.RowTotal(), mostRows); ++row)
        sample = VarToStr(data.ValueAt(data.FillRowInfo(row).RecordIndex, item.Index()));
    return isSample(sample) ? sample : QString();
}

TVariant TcxCustomGridTableItem::InFormOfColumn(const TVariant& value, bool isTime) const {
    if (VarIsStr(value))
        return LinesLike(VarToStr(FocusedRecordValue()), value.ToText());
    const TcxValueType* type = DataBinding_->ValueTypeClass();
    if (VarIsNull(value) || !(isTime || IsDateVariant(value)) || !type || !type->IsText())
        return value;
    const TDateTime moment = value.ToDate();
    auto form = TMomentForm::Of(SampleOfMoment(*this, isTime));
    if (!form)
        return isTime ? TimeToStr(moment) : value;
    form->HasDay = false; // a mere time gets no day
    return form->Write(moment);
}
