#pragma once

#include "IDObjects.h"
#include "Sections.h"

class TFontObj;
class TMapItem;

// Something that stands in a text as one character, in the line or at a margin: a picture or a panel.
class TFloatingObj : public TIDObject {
public:
    explicit TFloatingObj(int position) : Pos(position) {}

    int Pos; // of its character in the section's text

    int ObjWidth = 0;
    int ObjHeight = 0;
    TAlignCode ObjAlign = acBottom;
    int HSpaceLeft = 0;
    int HSpaceRight = 0;
    int VSpaceTop = 0;
    int VSpaceBottom = 0;
    int SpecWidth = 0; // what was asked for; 0: nothing
    int SpecHeight = 0;
    bool WidthIsPercent = false;
    bool HeightIsPercent = false;
    QString ObjTitle;
    QString AltText;

    // Where layout has put its top left corner in the cell, without the spaces around it.
    int DrawnX = 0;
    int DrawnY = 0;

    void TakeAlign(const QString& name); // as ALIGN has it; what it doesn't know changes nothing
    bool Floats() const { return ObjAlign == acLeft || ObjAlign == acRight; }
    virtual int BorderWidth() const { return 0; } // on each side, within the size
    int FullWidth() const { return ObjWidth + HSpaceLeft + HSpaceRight; }
    int FullHeight() const { return ObjHeight + VSpaceTop + VSpaceBottom; }

    int TargetY() const override { return DrawnY; }
    virtual void NotePlace(int docPos) { Q_UNUSED(docPos) } // called after layout

    // Finds out ObjWidth and ObjHeight. The run is that of its character: a link's picture has a border.
    virtual void SizeObject(const TFontObj& run, int availWidth, int availHeight) = 0;

    virtual void Draw(const TPaintSpace& space, const TFontObj& run) = 0;
};
