#include "Edits.h"

#include "Desktop.h"
#include "Text.h"
#include "WholeCharacters.h"

QString InCase(const QString& text, TEditCharCase charCase) {
    return charCase == ecUpperCase   ? AnsiUpperCase(text)
           : charCase == ecLowerCase ? AnsiLowerCase(text)
                                     : text;
}

void TCustomEdit::Create(TComponent* owner) {
    TBorderedControl::Create(owner);
    SetBounds(0, 0, 121, 21);
    SetCursor(crIBeam);
}

// Text and selection

void TCustomEdit::SetText(const QString& text) {
    const QString fitting = Fitting(text);
    if (fitting == Text()) {
        if (!Focused()) // else a handler may have set it while the user types
            Content_.ForgetUndo();
        return;
    }
    Content_.SetText(fitting);
    OwnRowsOutdated_ = true;
    Modified = false;
    Focused() ? ScrollToCaret() : ScrollToStart();
    Change();
}

QString TCustomEdit::Fitting(const QString& text) const {
    return InCase(text, CharCase_);
}

QString TCustomEdit::FittingPaste(const QString& text) const {
    return Fitting(SplitAtLineBreaks(text).first());
}

void TCustomEdit::ChangeContent(bool byUser, const std::function<void()>& change) {
    const QString before = Text();
    change();
    const bool changed = Text() != before;
    Modified |= changed && byUser;
    OwnRowsOutdated_ |= changed;
    SeenRowsOutdated_ = true;
    WantedX_.reset();
    CaretIsBeforeNext_ = false;
    ScrollToCaret();
    if (changed)
        Change();
}

void TCustomEdit::Change() {
    OnChange(this);
}

void TCustomEdit::Select(int anchor, int caret, bool isBeforeNext) {
    Content_.Select(anchor, caret);
    SeenRowsOutdated_ = true;
    WantedX_.reset();
    CaretIsBeforeNext_ = isBeforeNext;
    if (Focused())
        ScrollToCaret();
    else
        Invalidate();
}

void TCustomEdit::SetSelText(const QString& text) {
    const QString fitting = Fitting(text);
    ChangeContent(/*byUser*/ false, [&] {
        Content_.Replace(SelStart(), Shown().SelEnd(), fitting);
        Content_.ForgetUndo();
    });
}

// What the user does

void TCustomEdit::ChangeByUser(const std::function<void()>& change) {
    if (!ReadOnly)
        ChangeContent(/*byUser*/ true, change);
}

void TCustomEdit::Insert(const QString& text) {
    const int kept = Content_.Length() - SelLength();
    const QString fitting = MaxLength > 0 ? CutText(text, std::max(MaxLength - kept, 0)) : text;
    if (fitting != text && !ReadOnly)
        Desktop().Beep();
    if (!fitting.isEmpty())
        ChangeByUser([&] { Content_.Replace(SelStart(), Shown().SelEnd(), fitting); });
}

void TCustomEdit::Type(const TShownText& typed) {
    ChangeByUser([&] { Content_.Type(typed); });
}

void TCustomEdit::ClearSelection() {
    EraseSelection();
}

void TCustomEdit::EraseSelection() {
    if (SelLength() == 0)
        return;
    ChangeByUser([this] { Content_.Replace(SelStart(), Shown().SelEnd(), {}); });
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
    BeginUndoStep();
    Insert(FittingPaste(Desktop().ClipboardText()));
}

void TCustomEdit::Undo() {
    if (CanUndo())
        ChangeByUser([this] { Content_.Undo(); });
}

// Looks

void TCustomEdit::SetAlignment(TAlignment alignment) {
    Alignment_ = alignment;
    KeepScrolled();
}

void TCustomEdit::SetCharCase(TEditCharCase charCase) {
    if (std::exchange(CharCase_, charCase) == charCase)
        return;
    Content_.ForgetUndo(); // the old text may have another case
    SetText(Text());
}

void TCustomEdit::SetHideSelection(bool hide) {
    HideSelection_ = hide;
    Invalidate();
}

void TCustomEdit::SetPasswordChar(QChar character) {
    PasswordChar_ = character;
    Content_.IsOneWord = !character.isNull();
    OwnRowsOutdated_ = true;
    KeepScrolled();
}

void TCustomEdit::SetMargins(int left, int right) {
    LeftMargin_ = left;
    RightMargin_ = right;
    KeepScrolled();
}
