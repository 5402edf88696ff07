#pragma once

#include "Attributes.h"
#include "Geometry.h"

#include <QRegion>

#include <optional>

// The links on the parts of a picture. The first area that holds a point counts.
class TMapItem {
public:
    explicit TMapItem(const QString& name) : Name_(name) {}

    const QString& Name() const { return Name_; }
    void AddArea(const TAttributeList& attributes); // too few coordinates make none

    struct TAreaLink {
        TUrlTarget Link;
        QString Title;
    };
    std::optional<TAreaLink> LinkAt(TPoint point) const; // of the picture

private:
    struct TArea {
        QRegion Region;
        QString Href; // empty: no link, though it hides what lies below
        QString Target;
        QString Title;
    };

    QString Name_;
    std::vector<TArea> Areas_;
};
