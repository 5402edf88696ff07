#pragma once

#include "cxLookAndFeels.h"

class TcxCustomTabControl;
class TcxPCCustomPainter;

// What is known of a kind of painter without making one.
struct TcxPCPainterClass {
    int StyleID = -1;
    QString StyleName{};
    bool AllowsRowReordering = true;
    bool AllowsMultiSelect = false;
    bool AllowsTabsHotTrack = false;
    bool PressesTabs = false; // a tab is chosen when the button is released on it
    bool (*SuitsLookAndFeel)(const TcxLookAndFeel&) = [](const TcxLookAndFeel&) { return false; };
    bool (*IsDefaultForLookAndFeel)(const TcxLookAndFeel&) = [](const TcxLookAndFeel&) { return false; };
    std::unique_ptr<TcxPCCustomPainter> (*Create)(TcxCustomTabControl&, const TcxPCPainterClass&) = nullptr;
};

// The painters that controls can choose from. Later ones are asked first whether they suit a look-and-feel.
class TcxPCPaintersFactory {
public:
    void RegisterPCPainterClass(const TcxPCPainterClass& type);
    void UnregisterPCPainterClass(const TcxPCPainterClass& type);

    int Count() const { return int(Classes_.size()); }
    const TcxPCPainterClass& PainterClass(int index) const { return *ListItem(Classes_, index); }
    const TcxPCPainterClass* GetPainterClass(int styleID) const; // null when there is none
    int GetStyleID(const TcxLookAndFeel& lookAndFeel) const;     // -1 when none suits
    int GetDefaultStyleID(const TcxLookAndFeel& lookAndFeel) const;

private:
    std::vector<const TcxPCPainterClass*> Classes_;
};

TcxPCPaintersFactory& PaintersFactory();
