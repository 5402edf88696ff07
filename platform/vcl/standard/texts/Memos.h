#pragma once

#include "Edits.h"
#include "StringLists.h"

namespace Memos {
Q_NAMESPACE

enum TScrollStyle { ssNone, ssHorizontal, ssVertical, ssBoth };
Q_ENUM_NS(TScrollStyle)
} // namespace Memos
using namespace Memos;

// An edit with many rows. Its text has CR LF at each break that was typed, and none at the end.
class TMemo : public TCustomEdit {
    Q_OBJECT
    Q_PROPERTY(TStrings* Lines READ Lines WRITE SetLines)
    Q_PROPERTY(Memos::TScrollStyle ScrollBars READ ScrollBars WRITE SetScrollBars)
    Q_PROPERTY(bool WantReturns MEMBER WantReturns)
    Q_PROPERTY(bool WantTabs MEMBER WantTabs)
    Q_PROPERTY(bool WordWrap READ WordWrap WRITE SetWordWrap)

public:
    Q_INVOKABLE TMemo() = default;
    void Create(TComponent* owner) override;

    TStrings* Lines() const { return Lines_.get(); } // the rows as shown, wrapped ones too
    void SetLines(const TStrings* lines) { Lines_->Assign(lines); }
    TScrollStyle ScrollBars() const { return ScrollBars_; }
    void SetScrollBars(TScrollStyle scrollBars);
    bool WordWrap() const { return WordWrap_; } // while there is no horizontal scroll bar
    void SetWordWrap(bool wrap);

    bool WantReturns = true; // Enter breaks the line; else only Ctrl+Enter does
    bool WantTabs = false;   // Tab is a character; Shift+Tab still leaves

protected:
    QString Fitting(const QString& text) const override;
    QString FittingPaste(const QString& text) const override { return Fitting(text); }
    TRowFormat RowFormat() const override;
    void ViewChanged() override;
    void TypeControlCharacter(QChar character, TShiftState shift) override;

    TInsets InsetsWithoutWindow() const override;
    void CreateWnd() override;
    bool ScrollRows(int rows) override;
    void WMHScroll(TMessage& message) override;
    void WMVScroll(TMessage& message) override;
    void WMGetDlgCode(TMessage& message) override;

private:
    friend class TMemoLines;

    bool HasBar(TScrollBarKind kind) const;
    int BarPlace(int scrollX) const; // of the horizontal bar; and back

    Owned<TStrings> Lines_;
    TScrollStyle ScrollBars_ = ssNone;
    bool WordWrap_ = true;
};
