#include "cxPCPaintersFactory.h"

#include "Exceptions.h"
#include "cxPCPainters.h"
#include "cxPCTexts.h"

#include <algorithm>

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

// The last one that was registered counts.
template <class F>
static int StyleThat(const std::vector<const TcxPCPainterClass*>& classes, F fits, int otherwise) {
    const auto found = std::find_if(classes.rbegin(), classes.rend(), fits);
    return found == classes.rend() ? otherwise : (*found)->StyleID;
}

int TcxPCPaintersFactory::GetStyleID(const TcxLookAndFeel& lookAndFeel) const {
    return StyleThat(
        Classes_, [&](const TcxPCPainterClass* type) { return type->SuitsLookAndFeel(lookAndFeel); },
        /*otherwise*/ -1);
}

int TcxPCPaintersFactory::GetDefaultStyleID(const TcxLookAndFeel& lookAndFeel) const {
    if (Classes_.empty())
        throw Exception(QStringLiteral("TcxPCPaintersFactory.GetDefaultStyleID: ") +
                        ResolveResourceString(NoStylesText));
    return StyleThat(
        Classes_, [&](const TcxPCPainterClass* type) { return type->IsDefaultForLookAndFeel(lookAndFeel); },
        Classes_.front()->StyleID);
}
