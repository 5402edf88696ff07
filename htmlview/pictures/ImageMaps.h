#pragma once

#include "Attributes.h"
#include "Geometry.h"

#include <QRegion>

#include <vector>

// The links on the parts of a picture. The first area that holds a point counts.
class TMapItem {
public:
    explicit TMapItem(const QString& name) : Name_(name) {}

    const QString& Name() const { return Name_; }
    void AddArea(const TAttributeList& attributes); // too few coordinates make none

    struct TArea {
        QRegion Region;
        TUrlTarget Link; // none: it hides what lies below
        QString Title;
    };
    const TArea* LinkAt(TPoint point) const; // of the picture; null: there is none

private:
    QString Name_;
    std::vector<TArea> Areas_;
};
