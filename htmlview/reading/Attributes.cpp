#include "Attributes.h"

#include "StylePars.h"
#include "StyleProperties.h"

#include <algorithm>

void TAttributeList::Add(TAttribute attribute) {
    Items_.push_back(std::move(attribute));
}

void TAttributeList::Clear() {
    Items_.clear();
}

const TAttribute* TAttributeList::Find(THtmlSymbol symbol) const {
    const auto found = std::find_if(Items_.begin(), Items_.end(),
                                    [&](const TAttribute& attribute) { return attribute.Symbol == symbol; });
    return found == Items_.end() ? nullptr : &*found;
}

QString TAttributeList::ValueOf(THtmlSymbol symbol) const {
    const TAttribute* attribute = Find(symbol);
    return attribute ? attribute->Value : QString();
}

QStringList TAttributeList::ToStringList() const {
    QStringList lines;
    for (const TAttribute& attribute : Items_)
        lines << attribute.Name + QLatin1Char('=') + attribute.Value;
    return lines;
}

QString TAttributeList::ClassValue() const {
    return ValueOf(SymClass).toLower();
}

QString TAttributeList::IdValue() const {
    return ValueOf(SymId).toLower();
}

QString TAttributeList::TitleValue() const {
    return ValueOf(SymTitle);
}

std::shared_ptr<const TProperties> TAttributeList::StyleValue() const {
    const TAttribute* attribute = Find(SymStyle);
    if (!attribute)
        return nullptr;
    auto properties = std::make_shared<TProperties>();
    ReadStyleAttribute(attribute->Value, *properties);
    return properties;
}

void TUrlTarget::SetLink(const QString& url, const QString& target) {
    static int nextNumber = 10;
    Url = url;
    Target = target;
    LinkNumber = nextNumber++;
}

void TUrlTarget::Reset() {
    *this = TUrlTarget();
}
