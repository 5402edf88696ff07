#pragma once

#include "InputControls.h"
#include "ScrollBars.h"

#include <memory>

class QTextDocument;

namespace Htmlview {
Q_NAMESPACE

enum THTMLBorderStyle { htFocused, htNone, htSingle };
Q_ENUM_NS(THTMLBorderStyle)
} // namespace Htmlview
using namespace Htmlview;

using THotSpotClickEvent = TEvent<QObject*, const QString&, bool&>;

// Shows HTML text with links. Qt lays it out and draws it; nothing that it refers to is loaded.
class THTMLViewer : public TInputControl {
    Q_OBJECT
    Q_PROPERTY(Htmlview::THTMLBorderStyle BorderStyle READ BorderStyle WRITE SetBorderStyle)
    Q_PROPERTY(Colors::TColor DefBackground MEMBER DefBackground)
    Q_PROPERTY(QString DefFontName MEMBER DefFontName)
    Q_PROPERTY(int DefFontSize MEMBER DefFontSize)
    Q_PROPERTY(QString DefPreFontName MEMBER DefPreFontName)
    Q_PROPERTY(THotSpotClickEvent OnHotSpotClick MEMBER OnHotSpotClick)

public:
    Q_INVOKABLE THTMLViewer();
    ~THTMLViewer() override;
    void Create(TComponent* owner) override;

    void LoadFromLines(const QStringList& lines,
                       const QString& reference); // its anchor, "#name", is shown first
    bool ScrollToAnchor(const QString& name);
    int VerticalPosition() const { return VerticalBar_->Position(); }
    void ScrollTo(int y);

    THTMLBorderStyle BorderStyle() const { return BorderStyle_; }
    void SetBorderStyle(THTMLBorderStyle style);

    // These count from the next load.
    TColor DefBackground = clBtnFace;
    QString DefFontName = "Times New Roman";
    int DefFontSize = 12;
    QString DefPreFontName = "Courier New";

    THotSpotClickEvent OnHotSpotClick; // unless it is handled, a link to an anchor of the text is followed

protected:
    void Paint() override;
    void Resize() override;
    void MouseDown(TMouseButton button, TShiftState shift, int x, int y) override;
    void MouseMove(TShiftState shift, int x, int y) override;
    void MouseUp(TMouseButton button, TShiftState shift, int x, int y) override;
    bool DoMouseWheel(TShiftState shift, int delta, TPoint screenPoint) override;
    void KeyDown(int& key, TShiftState shift) override;
    void WMGetDlgCode(TMessage& message) override;
    void WMSetFocus(TMessage& message) override;
    void WMKillFocus(TMessage& message) override;

private:
    void LayoutDocument();
    TRect ViewRect() const; // where the text is seen
    QString LinkAt(int x, int y) const;
    void FollowLink(const QString& link);

    std::unique_ptr<QTextDocument> Document_;
    TScrollBar* VerticalBar_ = nullptr;
    TScrollBar* HorizontalBar_ = nullptr;
    THTMLBorderStyle BorderStyle_ = htFocused;
    QString PressedLink_;
};
