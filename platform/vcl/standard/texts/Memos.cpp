#include "Memos.h"

#include "Exceptions.h"
#include "Input.h"
#include "Text.h"
#include "WindowScrollBars.h"

namespace {
const QLatin1String LineBreak("\r\n");
}

// The rows of a memo as a list. A last row without text is not counted: there a next line would begin.
class TMemoLines : public TStrings {
    Q_OBJECT

public:
    void Create(TMemo* memo) { Memo_ = memo; }

    int Count() const override {
        const TTextRow last = Rows()[Rows().Count() - 1];
        return Rows().Count() - (last.Start == last.End ? 1 : 0);
    }
    QString Get(int index) const override {
        const TTextRow row = Row(index);
        return Memo_->Text().mid(row.Start, row.End - row.Start);
    }
    void Put(int index, const QString& text) override {
        const TTextRow row = Row(index);
        Replace(row.Start, row.End, text);
    }
    void Insert(int index, const QString& text, QObject*) override;
    void Delete(int index) override;
    void Clear() override { Memo_->Clear(); }

    QString Text() const override { return Memo_->Text(); }
    void SetText(const QString& text) override { Memo_->SetText(text); }

private:
    const TTextRows& Rows() const { return Memo_->Rows(); }
    TTextRow Row(int index) const {
        if (index < 0 || index >= Count())
            throw EListError(index);
        return Rows()[index];
    }
    void Replace(int start, int end, const QString& text) {
        Memo_->Select(start, end);
        Memo_->SetSelText(text);
    }

    TMemo* Memo_ = nullptr;
};

void TMemoLines::Insert(int index, const QString& text, QObject*) {
    const int count = Count();
    if (index < 0 || index > count)
        throw EListError(index);
    if (index < count) {
        const int start = Rows()[index].Start;
        const bool wrapped = index > 0 && Rows().GoesOn(index - 1);
        Replace(start, start, (wrapped ? LineBreak : QLatin1String()) + text + LineBreak);
        return;
    }
    const int end = int(Memo_->Text().size());
    const bool follows = count == Rows().Count(); // the last row has text
    Replace(end, end,
            (follows ? LineBreak : QLatin1String()) + text + (text.isEmpty() ? LineBreak : QLatin1String()));
}

void TMemoLines::Delete(int index) {
    const TTextRow row = Row(index);
    if (index + 1 < Rows().Count())
        Replace(row.Start, Rows()[index + 1].Start, {});
    else // with the break before it
        Replace(index > 0 ? Rows()[index - 1].End : 0, row.End, {});
}

void TMemo::Create(TComponent* owner) {
    Lines_ = NewOwned<TMemoLines>(this);
    TCustomEdit::Create(owner);
    SetBounds(0, 0, 185, 89);
    AutoSelect = false;
}

QString TMemo::Fitting(const QString& text) const {
    return TCustomEdit::Fitting(SplitAtLineBreaks(text).join(LineBreak));
}

TRowFormat TMemo::RowFormat() const {
    TRowFormat format = TCustomEdit::RowFormat();
    format.Lines = true;
    if (WordWrap_ && !HasBar(sbHorizontal))
        format.WrapWidth = std::max(TextRect().Width(), 1);
    return format;
}

void TMemo::SetWordWrap(bool wrap) {
    WordWrap_ = wrap;
    ScrollToCaret();
}

// Keys

void TMemo::WMGetDlgCode(TMessage& message) {
    TCustomEdit::WMGetDlgCode(message);
    const bool plain = !(message.Shift & (ssShift | ssCtrl));
    if (message.Key == VK_TAB && WantTabs && plain)
        message.Result |= DLGC_WANTTAB;
    if (message.Key == VK_RETURN && (WantReturns || message.Shift.testFlag(ssCtrl)))
        message.Result |= DLGC_WANTALLKEYS;
}

void TMemo::TypeControlCharacter(QChar character, TShiftState shift) {
    if (character == '\t' && WantTabs)
        Insert(character);
    else if (character == '\r' && (WantReturns || shift.testFlag(ssCtrl)))
        Insert(LineBreak);
    else if (character != '\r' && character != QChar(VK_ESCAPE))
        TCustomEdit::TypeControlCharacter(character, shift);
}

// Scrolling

bool TMemo::HasBar(TScrollBarKind kind) const {
    return ScrollBars_ == ssBoth || ScrollBars_ == (kind == sbVertical ? ssVertical : ssHorizontal);
}

void TMemo::SetScrollBars(TScrollStyle scrollBars) {
    if (scrollBars == ScrollBars_)
        return;
    ScrollBars_ = scrollBars;
    for (const TScrollBarKind kind : {sbHorizontal, sbVertical})
        if (HandleAllocated())
            ShowScrollBar(Handle(), kind, HasBar(kind));
    ScrollToCaret();
}

void TMemo::CreateWnd() {
    TCustomEdit::CreateWnd();
    ViewChanged();
}

// The bars stay while there is nothing to scroll, so that the width for the text does not depend on the text.
void TMemo::ViewChanged() {
    if (HandleAllocated() && HasBar(sbHorizontal))
        SetScrollInfo(Handle(), sbHorizontal, {0, Rows().Width() - 1, TextRect().Width()}, ScrollX(), true);
    if (HandleAllocated() && HasBar(sbVertical))
        SetScrollInfo(Handle(), sbVertical, {0, Rows().Count() - 1, RowsSeen()}, TopRow(), true);
    TCustomEdit::ViewChanged();
}

bool TMemo::ScrollRows(int rows) {
    if (Rows().Count() <= RowsSeen())
        return false;
    ScrollTo(ScrollX(), TopRow() + rows);
    return true;
}

void TMemo::WMHScroll(TMessage& message) {
    ScrollTo(ScrollTarget(sbHorizontal, message, Rows().RowHeight()), TopRow());
}

void TMemo::WMVScroll(TMessage& message) {
    ScrollTo(ScrollX(), ScrollTarget(sbVertical, message));
}

#include "Memos.moc"
