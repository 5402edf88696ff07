#include "Edits.h"

#include "Desktop.h"
#include "Text.h"

void TCustomEdit::Create(TComponent* owner) {
    TBorderedControl::Create(owner);
    SetBounds(0, 0, 121, 21);
    SetCursor(crIBeam);
}

// Text and selection

void TCustomEdit::SetText(const QString& text) {
    const QString fitting = Fitting(text);
    if (fitting == Text())
        return;
    Content_.SetText(fitting);
    RowsOutdated_ = true;
    Modified = false;
    if (Focused())
        ScrollToCaret();
    else
        ScrollTo(0, 0);
    Change();
}

QString TCustomEdit::Fitting(const QString& text) const {
    switch (CharCase_) {
    case ecUpperCase:
        return UpperCase(text);
    case ecLowerCase:
        return LowerCase(text);
    default:
        return text;
    }
}

QString TCustomEdit::FittingPaste(const QString& text) const {
    return Fitting(SplitAtLineBreaks(text).first());
}

void TCustomEdit::ContentChanged(const QString& before) {
    const bool changed = Text() != before;
    RowsOutdated_ |= changed;
    ScrollToCaret();
    if (changed)
        Change();
}

void TCustomEdit::Change() {
    OnChange(this);
}

void TCustomEdit::Select(int anchor, int caret) {
    Content_.Select(anchor, caret);
    if (Focused())
        ScrollToCaret();
    else
        Invalidate();
}

void TCustomEdit::SetSelText(const QString& text) {
    const QString before = Text();
    Content_.Replace(Fitting(text), TEditText::TUndo::Forget);
    ContentChanged(before);
}

// What the user does

void TCustomEdit::Insert(const QString& text) {
    QString fitting = text;
    if (MaxLength > 0) {
        fitting.truncate(std::max(MaxLength - Content_.Length() + SelLength(), 0));
        if (fitting.endsWith('\r')) // half a line break
            fitting.chop(1);
    }
    if (ReadOnly || fitting.isEmpty())
        return;
    const QString before = Text();
    Content_.Replace(fitting, TEditText::TUndo::Keep);
    Modified = true;
    ContentChanged(before);
}

void TCustomEdit::Erase() {
    if (ReadOnly || SelLength() == 0)
        return;
    const QString before = Text();
    Content_.Replace({}, TEditText::TUndo::Keep);
    Modified = true;
    ContentChanged(before);
}

void TCustomEdit::EraseTo(int index) {
    if (ReadOnly)
        return;
    if (SelLength() == 0)
        Content_.Select(Caret(), index);
    Erase();
}

void TCustomEdit::ClearSelection() {
    Erase();
}

void TCustomEdit::CutToClipboard() {
    if (SelLength() == 0 || !PasswordChar_.isNull())
        return;
    CopyToClipboard();
    ClearSelection();
}

void TCustomEdit::CopyToClipboard() {
    if (SelLength() == 0 || !PasswordChar_.isNull())
        return;
    TClipboardContent content;
    content.Text = SelText();
    Desktop().SetClipboard(content);
}

void TCustomEdit::PasteFromClipboard() {
    Insert(FittingPaste(Desktop().Clipboard().Text));
}

void TCustomEdit::Undo() {
    if (ReadOnly || !CanUndo())
        return;
    const QString before = Text();
    Content_.Undo();
    Modified = true;
    ContentChanged(before);
}

// Looks

void TCustomEdit::SetAlignment(TAlignment alignment) {
    Alignment_ = alignment;
    ScrollTo(ScrollX_, TopRow_);
}

void TCustomEdit::SetCharCase(TEditCharCase charCase) {
    CharCase_ = charCase;
    SetText(Text());
}

void TCustomEdit::SetHideSelection(bool hide) {
    HideSelection_ = hide;
    Invalidate();
}

void TCustomEdit::SetPasswordChar(QChar character) {
    PasswordChar_ = character;
    RowsOutdated_ = true;
    ScrollTo(ScrollX_, TopRow_);
}

void TCustomEdit::SetMargins(int left, int right) {
    LeftMargin_ = left;
    RightMargin_ = right;
    ScrollTo(ScrollX_, TopRow_);
}
