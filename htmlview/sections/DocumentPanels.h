#pragma once

#include "FloatingObjects.h"
#include "Panels.h"

class TAttributeList;

// A window in a document, for the application to fill.
class ThvPanel final : public TPanel {
    Q_OBJECT

public:
    bool ShowPanel = true;
};

class TPanelObj final : public TFloatingObj {
public:
    TPanelObj(TSectionList& document, int position, const TAttributeList& attributes);
    ~TPanelObj() override;

    ThvPanel* Panel() const { return Panel_; } // null without a viewer, and when it has gone
    void Close();                              // the application hears of it
    bool Shown = false;                        // in the last paint
    int DocPos = 0;                            // of its character; known after layout

    void NotePlace(int docPos) override { DocPos = docPos; }
    void SizeObject(const TFontObj& run, int availWidth, int availHeight) override;
    void Draw(const TPaintSpace& space, const TFontObj& run) override;

private:
    TSectionList& Document_;
    QPointer<ThvPanel> Panel_; // handlers of its controls may free it
    int NaturalWidth_ = 0;
    int NaturalHeight_ = 0;
};
