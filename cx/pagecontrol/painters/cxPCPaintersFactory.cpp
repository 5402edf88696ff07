#include "cxPCPaintersFactory.h"

#include "Exceptions.h"
#include "cxPCPainters.h"
#include "cxPCTexts.h"

#include <ranges>

TcxPCPaintersFactory& PaintersFactory() {
    static TcxPCPaintersFactory factory;
    return factory;
}

void TcxPCPaintersFactory::RegisterPCPainterClass(const TcxPCPainterClass& type) {
    if (!std::ranges::count(Classes_, &type))
        Classes_.push_back(&type);
}

void TcxPCPaintersFactory::UnregisterPCPainterClass(const TcxPCPainterClass& type) {
    std::erase(Classes_, &type);
}

const TcxPCPainterClass* TcxPCPaintersFactory::GetPainterClass(int styleID) const {
    const auto found = std::ranges::find(Classes_, styleID, &TcxPCPainterClass::StyleID);
    return found == Classes_.end() ? nullptr : *found;
}

int TcxPCPaintersFactory::GetStyleID(const TcxLookAndFeel& lookAndFeel) const {
    for (const TcxPCPainterClass* type : std::views::reverse(Classes_))
        if (type->SuitsLookAndFeel(lookAndFeel))
            return type->StyleID;
    return -1;
}

int TcxPCPaintersFactory::GetDefaultStyleID(const TcxLookAndFeel& lookAndFeel) const {
    if (Classes_.empty())
        throw Exception(QStringLiteral("TcxPCPaintersFactory.GetDefaultStyleID: ") +
                        ResolveResourceString(NoStylesText));
    for (const TcxPCPainterClass* type : std::views::reverse(Classes_))
        if (type->IsDefaultForLookAndFeel(lookAndFeel))
            return type->StyleID;
    return Classes_.front()->StyleID;
}
