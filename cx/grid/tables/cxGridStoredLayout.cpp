#include "Guards.h"
#include "Streams.h"
#include "cxGridCustomTableView.h"
#include "cxStoredTexts.h"

#include <QMetaEnum>

// The settings of a view, its filter and its sums by the names that a stored layout has for them.

namespace {

template <class TFlag>
QStringList FlagNames() {
    const QMetaEnum flags = QMetaEnum::fromType<QFlags<TFlag>>();
    QStringList names;
    for (int i = 0; i < flags.keyCount(); ++i)
        names.push_back(QString::fromLatin1(flags.key(i)));
    return names;
}

template <class TFlag>
QString FlagsToText(QFlags<TFlag> flags) {
    return SetToStoredText(quint32(flags.toInt()), FlagNames<TFlag>());
}

template <class TFlag>
QFlags<TFlag> FlagsFromText(const TVariant& text) {
    return QFlags<TFlag>::fromInt(int(SetFromStoredText(VarToStr(text), FlagNames<TFlag>())));
}

const QString HexPrefix = QStringLiteral("Hex:");

// Each setting of a filter, in the order in which layouts hold them.
struct TFilterProperty {
    const char* Name;
    TVariant (*Read)(const TcxDataFilterCriteria& filter);
    void (*Write)(TcxDataFilterCriteria& filter, const TVariant& value);
};

QChar FirstCharacter(const TVariant& text) {
    return VarToStr(text).isEmpty() ? QChar() : VarToStr(text).front();
}

const TFilterProperty FilterProperties[] = {
    {"FilterActive",
     [](const TcxDataFilterCriteria& f) -> TVariant { return BooleanToStoredText(f.Active()); },
     [](TcxDataFilterCriteria& f, const TVariant& v) { f.SetActive(BooleanFromStoredText(VarToStr(v))); }},
    {"FilterAutoDataSetFilter", nullptr, nullptr}, // the data's own
    {"FilterDateTimeFormat", [](const TcxDataFilterCriteria& f) -> TVariant { return f.DateTimeFormat(); },
     [](TcxDataFilterCriteria& f, const TVariant& v) { f.SetDateTimeFormat(VarToStr(v)); }},
    {"FilterMaxValueListCount",
     [](const TcxDataFilterCriteria& f) -> TVariant { return f.MaxValueListCount; },
     [](TcxDataFilterCriteria& f, const TVariant& v) { f.MaxValueListCount = v.ToInteger(); }},
    {"FilterOptions", [](const TcxDataFilterCriteria& f) -> TVariant { return FlagsToText(f.Options()); },
     [](TcxDataFilterCriteria& f, const TVariant& v) {
         f.SetOptions(FlagsFromText<TcxFilterCriteriaOption>(v));
     }},
    {"FilterPercentWildcard",
     [](const TcxDataFilterCriteria& f) -> TVariant { return QString(f.PercentWildcard()); },
     [](TcxDataFilterCriteria& f, const TVariant& v) { f.SetPercentWildcard(FirstCharacter(v)); }},
    {"FilterUnderscoreWildcard",
     [](const TcxDataFilterCriteria& f) -> TVariant { return QString(f.UnderscoreWildcard()); },
     [](TcxDataFilterCriteria& f, const TVariant& v) { f.SetUnderscoreWildcard(FirstCharacter(v)); }},
    {"Filter", nullptr, nullptr}, // with the view's columns
};

const TFilterProperty* FindFilterProperty(const QString& name) {
    const auto* found = std::ranges::find_if(
        FilterProperties, [&](const TFilterProperty& property) { return name == property.Name; });
    return found != std::end(FilterProperties) && found->Read ? found : nullptr;
}

} // namespace

// The criteria know columns by numbers, which change with the columns that a program has. So the names
// follow: "Hex:...;Town=3".
QString TcxCustomGridTableView::StoredCriteria() const {
    const TcxDataFilterCriteria& filter = *DataController_->Filter();
    TMemoryStream stream;
    filter.WriteToStream(stream);
    QString text = HexPrefix + BytesToHexText(stream.Content());
    for (TcxCustomGridTableItem* item : Items_)
        if (filter.FindCriterionFor(item) && !item->StoredObjectName().isEmpty())
            text += QStringLiteral(";%1=%2").arg(item->StoredObjectName()).arg(item->ID());
    return text;
}

// Conditions for columns that the view no longer has would hide all records.
void TcxCustomGridTableView::RestoreCriteria(const QString& text) {
    const QStringList parts = text.mid(HexPrefix.size()).split(';');
    TMemoryStream stream(HexTextToBytes(parts.front()));
    TcxDataFilterCriteria& filter = *DataController_->Filter();
    std::vector<int> ids;
    std::ranges::transform(Items_, std::back_inserter(ids), &TcxCustomGridTableItem::ID);
    filter.BeginUpdate();
    InAnyCase(
        [&] {
            for (const QString& part : parts.mid(1)) {
                TcxCustomGridTableItem* named = ItemByStoredName(part.section('=', 0, -2));
                const int id = part.section('=', -1).toInt();
                for (TcxCustomGridTableItem* item : Items_)
                    if (item->ID_ == id)
                        item->ID_ = -1;
                if (named)
                    named->ID_ = id;
            }
            filter.ReadFromStream(stream);
            filter.RemoveCriteriaFor({});
        },
        [&] {
            for (size_t i = 0; i < ids.size(); ++i)
                Items_[i]->ID_ = ids[i];
            filter.EndUpdate();
        });
}

QStringList TcxCustomGridTableView::ListStoredProperties() const {
    QStringList names;
    if (StoresFilter)
        for (const TFilterProperty& property : FilterProperties)
            names.push_back(property.Name);
    if (StoresSummary)
        names.push_back("SummaryOptions");
    return names;
}

TVariant TcxCustomGridTableView::ReadStoredProperty(const QString& name) const {
    if (StoresFilter) {
        if (name == "Filter")
            return StoredCriteria();
        if (const TFilterProperty* property = FindFilterProperty(name))
            return property->Read(*DataController_->Filter());
        if (const auto value = DataHooks_->ReadFilterProperty(name))
            return *value;
    }
    if (StoresSummary && name == "SummaryOptions")
        return FlagsToText(DataController_->Summary()->Options());
    return TVariant::Null();
}

void TcxCustomGridTableView::WriteStoredProperty(const QString& name, const TVariant& value) {
    if (StoresFilter) {
        if (name == "Filter")
            return RestoreCriteria(VarToStr(value));
        if (const TFilterProperty* property = FindFilterProperty(name))
            return property->Write(*DataController_->Filter(), value);
        if (DataHooks_->WriteFilterProperty(name, value))
            return;
    }
    if (StoresSummary && name == "SummaryOptions")
        DataController_->Summary()->SetOptions(FlagsFromText<TcxSummaryOption>(value));
}

// What it holds: its items and sums

std::vector<TcxGridStoredChild> TcxCustomGridTableView::ListStoredChildren() const {
    std::vector<TcxGridStoredChild> children;
    for (TcxCustomGridTableItem* item : Items_)
        children.push_back({item->StoredObjectName(), item});
    if (!StoresSummary)
        return children;
    const auto add = [&](const QString& name, const TCollection& items) {
        for (int i = 0; i < items.Count(); ++i)
            children.push_back({name + QString::number(i), items.Items(i)});
    };
    const TcxDataSummary& summary = *DataController_->Summary();
    add("FooterSummaryItem", *summary.FooterSummaryItems());
    add("DefaultGroupSummaryItem", *summary.DefaultGroupSummaryItems());
    for (int i = 0; i < summary.SummaryGroups()->Count(); ++i) {
        TcxDataSummaryGroup* group = summary.SummaryGroups()->GroupAt(i);
        const QString name = QStringLiteral("SummaryGroup%1").arg(i);
        children.push_back({name, group});
        add(name + "_Item", *group->SummaryItems());
        add(name + "_Link", *group->Links());
    }
    return children;
}

TPersistent* TcxCustomGridTableView::CreateStoredChild(const QString& name, const QString& className) {
    if (className == ItemClass().Name()) {
        TcxCustomGridTableItem* item = CreateItem();
        if (StorageName.isEmpty())
            item->SetName(name);
        return item;
    }
    if (!StoresSummary)
        return nullptr;
    TcxDataSummary& summary = *DataController_->Summary();
    if (name.startsWith("FooterSummaryItem"))
        return summary.FooterSummaryItems()->AddItem();
    if (name.startsWith("DefaultGroupSummaryItem"))
        return summary.DefaultGroupSummaryItems()->AddItem();
    const QString groupPrefix = QStringLiteral("SummaryGroup");
    if (!name.startsWith(groupPrefix))
        return nullptr;
    bool isNumber = false;
    const int number = name.mid(groupPrefix.size()).section('_', 0, 0).toInt(&isNumber);
    if (!isNumber || number < 0)
        return nullptr;
    const bool isItem = name.contains("Item"), isLink = name.contains("Link");
    if (!isItem && !isLink)
        return summary.SummaryGroups()->AddGroup();
    if (number >= summary.SummaryGroups()->Count())
        return nullptr;
    TcxDataSummaryGroup* group = summary.SummaryGroups()->GroupAt(number);
    if (isItem)
        return group->SummaryItems()->AddItem();
    return group->Links()->AddLink();
}
