// A tree of conditions in words: for the user, or as an expression for a dataset.

#include "cxFilterCriteria.h"

namespace {

QString CriterionText(const TcxFilterCriteriaItem& item, bool readable) {
    const TcxFilterOperator& op = item.Operator();
    if (!readable && op.ValueIsArray())
        return op.ArrayFilterText(item.Value());

    const bool byName = op.ShowsDescription() || item.OwnerCriteria().Options() & fcoShowOperatorDescription;
    const QString text = readable
                             ? item.ItemCaption() + " " + (byName ? op.DisplayName() : op.OperatorSymbol())
                             : item.ItemName() + " " + op.OperatorSymbol();
    QString value = item.DisplayValue();
    if (readable)
        op.AdjustDisplayText(value);
    else
        value = op.ValueFilterText(item.Value()); // a handler may remove the item
    return value.isEmpty() ? text : text + " " + value;
}

QString Word(const TcxResourceString& text, bool readable) {
    return readable ? GetFilterResourceString(text) : QString::fromUtf16(text.Text).toUpper();
}

QString ListText(const TcxFilterCriteriaItemList& list, bool readable) {
    QStringList texts;
    for (int i = 0; i < list.ItemCount(); ++i) {
        const TcxCustomFilterCriteriaItem* item = list.ItemAt(i);
        texts +=
            "(" +
            (item->IsList() ? ListText(static_cast<const TcxFilterCriteriaItemList&>(*item), readable)
                            : CriterionText(static_cast<const TcxFilterCriteriaItem&>(*item), readable)) +
            ")";
    }
    const TcxFilterJoinKind joinKind = list.JoinKind();
    const bool isAnd = joinKind == fjkAnd || joinKind == fjkNotAnd;
    const QString text = texts.join(" " + Word(isAnd ? FilterAnd : FilterOr, readable) + " ");
    return joinKind == fjkNotAnd || joinKind == fjkNotOr ? Word(FilterNot, readable) + " (" + text + ")"
                                                         : text;
}

} // namespace

QString TcxFilterCriteria::BuildCaption() const {
    return ListText(*Root_, true);
}

QString TcxFilterCriteria::BuildFilterExpression() const {
    return ListText(*Root_, false);
}

QString ExtractSemicolonItem(const QString& text, int& position) {
    qsizetype end = text.indexOf(';', position);
    if (end == -1)
        end = text.size();
    const QString item = text.mid(position, end - position).trimmed();
    position = int(std::min(end + 1, text.size()));
    return item;
}
