#include "cxCustomDataController.h"
#include "cxDataUtils.h"
#include "cxVariants.h"

#include "Numbers.h"

// An item

TcxCustomDataController& TcxCustomDataSummaryItem::OwnerController() const {
    return Summary().Controller();
}

QObject* TcxCustomDataSummaryItem::LinkedItem() const {
    return Field_ ? Field_->Item : nullptr;
}

void TcxCustomDataSummaryItem::AttachToItem(QObject* item) {
    AttachToField(OwnerController().Fields().FieldByItem(item));
}

void TcxCustomDataSummaryItem::AttachToField(TcxCustomDataField* field) {
    if (field == Field_)
        return;
    Collection()->BeginUpdate();
    BeforeFieldChange(field);
    Field_ = field;
    Collection()->EndUpdate();
}

// For an item of another controller, the column is found by its ID.
void TcxCustomDataSummaryItem::Assign(const TPersistent* source) {
    const auto* item = qobject_cast<const TcxCustomDataSummaryItem*>(source);
    if (!item) {
        TCollectionItem::Assign(source);
        return;
    }
    const TcxCustomDataController& other = item->OwnerController();
    AttachToItem(&other == &OwnerController()
                     ? item->LinkedItem()
                     : OwnerController().ItemWithID(other.ItemIDOf(item->LinkedItem())));
}

void TcxDataSummaryItem::Assign(const TPersistent* source) {
    Collection()->BeginUpdate();
    TcxCustomDataSummaryItem::Assign(source);
    if (const auto* item = qobject_cast<const TcxDataSummaryItem*>(source)) {
        Format_ = item->Format_;
        Kind_ = item->Kind_;
        Position_ = item->Position();
        OnGetText = item->OnGetText;
    }
    Collection()->EndUpdate();
}

TcxDataSummaryItems& TcxDataSummaryItem::Items() const {
    return static_cast<TcxDataSummaryItems&>(*Collection());
}

TcxDataSummary& TcxDataSummaryItem::Summary() const {
    return Items().Summary();
}

bool TcxDataSummaryItem::StoresProperty(const QByteArray& name) const {
    return name == "Position" ? Items().IsItemPositionStored(*this)
                              : TcxCustomDataSummaryItem::StoresProperty(name);
}

void TcxDataSummaryItem::SetFormat(const QString& format) {
    if (std::exchange(Format_, format) != format)
        Changed();
}

void TcxDataSummaryItem::SetKind(TcxSummaryKind kind) {
    if (std::exchange(Kind_, kind) != kind)
        Changed(true);
}

TcxSummaryPosition TcxDataSummaryItem::Position() const {
    return Items().ItemPosition(*this);
}

void TcxDataSummaryItem::SetPosition(TcxSummaryPosition position) {
    if (std::exchange(Position_, position) != position)
        Changed();
}

// For a date the format is only a prefix, such as "MIN=".
QString TcxDataSummaryItem::FormatSummaryValue(const TVariant& value, bool isFooter) {
    const QString format = Format_.isEmpty() ? Items().DefaultFormat(value.Kind(), Kind_, isFooter) : Format_;
    QString text;
    if (Kind_ == skNone || VarIsNull(value) || VarIsEmpty(value)) {
        text = VarToStr(value);
    } else if (IsDateVariant(value) && Kind_ != skCount) {
        const TDateTime date = value.ToDate();
        text = format + (TimeWithoutDate(date) == 0   ? DateToStr(date)
                         : DateWithoutTime(date) == 0 ? TimeToStr(date)
                                                      : DateTimeToStr(date));
    } else {
        const bool counts = IsNumericVariant(value) || value.Kind() == TVarKind::Boolean;
        text = counts ? FormatFloat(format, value) : VarToStr(value);
    }
    OnGetText(this, value, isFooter, text);
    return text;
}

// Their collections

void TcxDataSummaryItems::Create(TcxDataSummary* summary) {
    Summary_ = summary;
    TCollection::Create(summary->Controller().SummaryItemClass());
}

void TcxDataSummaryItems::Assign(const TPersistent* source) {
    TCollection::Assign(source);
    if (const auto* items = qobject_cast<const TcxDataSummaryItems*>(source))
        OnSummary = items->OnSummary;
}

TPersistent* TcxDataSummaryItems::Owner() const {
    return Summary_;
}

void TcxDataSummaryItems::Update(TCollectionItem* item) {
    Summary_->Changed(item != nullptr);
}

TcxDataSummaryItem* TcxDataSummaryItems::AddItem(QObject* item, TcxSummaryKind kind) {
    BeginUpdate();
    auto* result = static_cast<TcxDataSummaryItem*>(Add());
    result->AttachToItem(item);
    result->SetKind(kind);
    EndUpdate();
    return result;
}

int TcxDataSummaryItems::PositionOfItem(const QObject* item) const {
    for (int i = 0; i < Count(); ++i)
        if (ItemAt(i)->LinkedItem() == item)
            return i;
    return -1;
}

bool TcxDataSummaryItems::IsItemPositionStored(const TcxDataSummaryItem& item) const {
    return item.OwnPosition() != spGroup;
}

static QString SummaryName(TcxSummaryKind kind) {
    switch (kind) {
    case skNone:
        return {};
    case skSum:
        return QStringLiteral("SUM=");
    case skMin:
        return QStringLiteral("MIN=");
    case skMax:
        return QStringLiteral("MAX=");
    case skCount:
        return QStringLiteral("COUNT=");
    case skAverage:
        return QStringLiteral("AVG=");
    }
    return {};
}

QString TcxDataSummaryItems::DefaultFormat(TVarKind valueKind, TcxSummaryKind kind, bool isFooter) const {
    if (kind == skNone)
        return {};
    const QString name = isFooter && (kind == skSum || kind == skCount) ? QString() : SummaryName(kind);
    if (kind == skCount)
        return name + '0';
    if (IsDateVarType(valueKind))
        return name;
    constexpr int averageDecimals = 2;
    const QString number = valueKind == TVarKind::Currency
                               ? WithAmountDecimals(RegionalCurrencyFormat(),
                                                    kind == skAverage ? averageDecimals : MoneyDecimals)
                               : QStringLiteral("0.00");
    return name + number + ';' + name + '-' + number;
}

TcxSummaryPosition TcxDataFooterSummaryItems::ItemPosition(const TcxDataSummaryItem&) const {
    return spFooter;
}

bool TcxDataFooterSummaryItems::IsItemPositionStored(const TcxDataSummaryItem&) const {
    return false;
}

void TcxDataGroupSummaryItems::Assign(const TPersistent* source) {
    TcxDataSummaryItems::Assign(source);
    if (const auto* items = qobject_cast<const TcxDataGroupSummaryItems*>(source)) {
        SetBeginText(items->BeginText());
        SetEndText(items->EndText());
        SetSeparator(items->Separator());
    }
}

void TcxDataGroupSummaryItems::ChangeText(QString& text, const QString& newText) {
    if (std::exchange(text, newText) != newText && Count() > 0)
        Changed(Items(0));
}

QString TcxDataGroupSummaryItems::GroupValuesText(const TVariant& values) const {
    if (!VarIsArray(values))
        return {};
    QStringList texts;
    for (int i = 0; i < Count() && i <= values.HighBound(); ++i)
        if (ItemAt(i)->Position() == spGroup)
            texts << ItemAt(i)->FormatSummaryValue(values[i], false);
    texts.removeAll(QString()); // of a group without values
    const QString text = texts.join(Separator_ + ' ');
    return text.isEmpty() ? text : BeginText_ + text + EndText_;
}

// Groups of columns

TcxDataSummary& TcxDataSummaryGroupItemLink::Summary() const {
    return static_cast<TcxDataSummaryGroupItemLinks*>(Collection())->Summary();
}

void TcxDataSummaryGroupItemLink::BeforeFieldChange(TcxCustomDataField* field) {
    const TcxDataSummaryGroups& groups = *Summary().SummaryGroups();
    for (int i = 0; field && i < groups.Count(); ++i)
        for (int k = 0; k < groups.GroupAt(i)->Links()->Count(); ++k)
            if (TcxDataSummaryGroupItemLink* link = groups.GroupAt(i)->Links()->LinkAt(k);
                link->Field() == field)
                link->AttachToField(nullptr);
}

void TcxDataSummaryGroupItemLinks::Create(TcxDataSummary* summary) {
    Summary_ = summary;
    TCollection::Create(summary->Controller().SummaryGroupItemLinkClass());
}

void TcxDataSummaryGroupItemLinks::Update(TCollectionItem*) {
    Summary_->Changed(false);
}

TcxDataSummaryGroupItemLink* TcxDataSummaryGroupItemLinks::AddLink(QObject* item) {
    auto* link = static_cast<TcxDataSummaryGroupItemLink*>(Add());
    link->AttachToItem(item);
    return link;
}

int TcxDataSummaryGroupItemLinks::IndexOfItem(const QObject* item) const {
    for (int i = 0; i < Count(); ++i)
        if (LinkAt(i)->LinkedItem() == item)
            return i;
    return -1;
}

void TcxDataSummaryGroup::Create(TCollection* collection) {
    TcxDataSummary& summary = static_cast<TcxDataSummaryGroups*>(collection)->Summary();
    Links_ = NewOwned<TcxDataSummaryGroupItemLinks>(&summary);
    SummaryItems_ = NewOwned<TcxDataGroupSummaryItems>(&summary);
    TCollectionItem::Create(collection);
}

void TcxDataSummaryGroup::Destroy() {
    TCollectionItem::Destroy();
    Links_.reset();
    SummaryItems_.reset();
}

void TcxDataSummaryGroup::Assign(const TPersistent* source) {
    const auto* group = qobject_cast<const TcxDataSummaryGroup*>(source);
    if (!group) {
        TCollectionItem::Assign(source);
        return;
    }
    SetLinks(group->Links());
    SetSummaryItems(group->SummaryItems());
}

void TcxDataSummaryGroups::Create(TcxDataSummary* summary) {
    Summary_ = summary;
    TCollection::Create(ClassOf<TcxDataSummaryGroup>::Of());
}

void TcxDataSummaryGroups::Update(TCollectionItem*) {
    Summary_->Changed(false);
}

TcxDataSummaryGroup* TcxDataSummaryGroups::FindByItem(const QObject* item) const {
    for (int i = 0; i < Count(); ++i)
        if (GroupAt(i)->Links()->IndexOfItem(item) != -1)
            return GroupAt(i);
    return nullptr;
}
