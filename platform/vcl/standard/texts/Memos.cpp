#include "Memos.h"

#include "Asking.h"
#include "Exceptions.h"
#include "Guards.h"
#include "Input.h"
#include "Metrics.h"
#include "Text.h"
#include "WindowScrollBars.h"

namespace {
constexpr QLatin1String LineBreak = TTextRows::LineBreak;
}

// The rows of a memo as a list. A last row without text is not counted: there a next line would begin.
//
// Lines that are added between BeginUpdate and EndUpdate reach the memo together, at the end or when
// something else is done with the list, so that all is laid out once.
class TMemoLines : public TStrings {
    Q_OBJECT

public:
    void Create(TMemo* memo) { Memo_ = memo; }

    void Assign(const TPersistent* source) override;
    int Count() const override { return CountOf(Memo_->OwnRows()) + AddedRows_; }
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
    void Clear() override {
        TakeAdded();
        Memo_->Clear();
    }

    QString Text() const override { return Memo().Text(); }
    void SetText(const QString& text) override {
        TakeAdded();
        Memo_->SetText(text);
    }
    QStringList ToStringList() const override;

protected:
    void SetUpdateState(bool updating) override {
        if (!updating)
            Memo();
    }

private:
    static int CountOf(const TTextRows& rows) {
        const TTextRow last = rows[rows.Count() - 1];
        return rows.Count() - (last.Start == last.End ? 1 : 0);
    }
    TTextRow Row(int index) const {
        const TTextRows& rows = Memo().OwnRows();
        if (index < 0 || index >= CountOf(rows))
            throw EListError(index);
        return rows[index];
    }
    void Replace(int start, int end, const QString& text) const {
        Memo_->Select(start, end);
        Memo_->SetSelText(text);
    }
    void Append(const QString& text);

    QString TakeAdded() const {
        AddedRows_ = 0;
        return std::exchange(Added_, {});
    }
    TMemo& Memo() const; // after adding the waiting lines to it

    TMemo* Memo_ = nullptr;
    mutable QString Added_;
    mutable int AddedRows_ = 0;
};

void TMemoLines::Assign(const TPersistent* source) {
    if (const auto* lines = qobject_cast<const TMemoLines*>(source); lines && lines != this)
        SetText(lines->Text()); // keeps a line break at the end
    else
        TStrings::Assign(source);
}

QStringList TMemoLines::ToStringList() const {
    QStringList lines = Text().split(LineBreak);
    if (lines.last().isEmpty())
        lines.removeLast();
    return lines;
}

TMemo& TMemoLines::Memo() const {
    if (!Added_.isEmpty()) {
        const int end = int(Memo_->Text().size());
        Replace(end, end, TakeAdded());
    }
    return *Memo_;
}

// Adds a new last line.
void TMemoLines::Append(const QString& text) {
    const QString line = text.isEmpty() ? QString(LineBreak) : Memo_->Fitting(text);
    const auto isOpen = [](const QString& before) { return !before.isEmpty() && !before.endsWith('\n'); };
    if (isOpen(Added_.isEmpty() ? Memo_->Text() : Added_))
        Added_ += LineBreak;
    Added_ += line;
    if (UpdateCount() == 0) {
        Memo();
        return;
    }
    TTextRows rows;
    rows.Lay(line, Memo_->RowFormat());
    AddedRows_ += CountOf(rows);
}

void TMemoLines::Insert(int index, const QString& text, QObject*) {
    const int count = Count();
    if (index < 0 || index > count)
        throw EListError(index);
    if (index == count) {
        Append(text);
        return;
    }
    const TTextRows& rows = Memo().OwnRows();
    const int start = rows[index].Start;
    const bool wrapped = index > 0 && rows.GoesOn(index - 1);
    Replace(start, start, (wrapped ? LineBreak : QLatin1String()) + text + LineBreak);
}

void TMemoLines::Delete(int index) {
    const TTextRow row = Row(index);
    const TTextRows& rows = Memo_->OwnRows();
    if (index + 1 < rows.Count())
        Replace(row.Start, rows[index + 1].Start, {});
    else // with the break before it
        Replace(index > 0 ? rows[index - 1].End : 0, row.End, {});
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
    else if (character != '\r' && character != CharOf(VK_ESCAPE))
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
    const TAsking asking(this); // a bar that comes or goes fires OnResize
    for (const TScrollBarKind kind : {sbHorizontal, sbVertical})
        if (HandleAllocated())
            ShowScrollBar(Handle(), kind, HasBar(kind));
    ScrollToCaret();
}

TInsets TMemo::InsetsWithoutWindow() const {
    TInsets insets = TCustomEdit::InsetsWithoutWindow();
    insets.Right += HasBar(sbVertical) ? Metrics().ScrollBarSize : 0;
    insets.Bottom += HasBar(sbHorizontal) ? Metrics().ScrollBarSize : 0;
    return insets;
}

void TMemo::CreateWnd() {
    WhileAlive(
        this, [this] { TCustomEdit::CreateWnd(); }, [this] { ViewChanged(); });
}

// The bars stay while there is nothing to scroll, so that the width for the text does not depend on the text.
void TMemo::ViewChanged() {
    const TAsking asking(this);
    if (HandleAllocated() && HasBar(sbHorizontal))
        SetScrollInfo(Handle(), sbHorizontal, {0, Rows().Width() - 1, TextRect().Width()},
                      BarPlace(ScrollX()), true);
    if (HandleAllocated() && HasBar(sbVertical))
        SetScrollInfo(Handle(), sbVertical, {0, Rows().Count() - 1, RowsSeen()}, TopRow(), true);
    TCustomEdit::ViewChanged();
}

int TMemo::BarPlace(int scrollX) const {
    return TextDirection().FromRight ? std::max(Rows().Width() - TextRect().Width(), 0) - scrollX : scrollX;
}

bool TMemo::ScrollRows(int rows) {
    if (Rows().Count() <= RowsSeen())
        return false;
    ScrollTo(ScrollX(), TopRow() + rows);
    return true;
}

void TMemo::WMHScroll(TMessage& message) {
    ScrollTo(BarPlace(ScrollTarget(sbHorizontal, message, Rows().RowHeight())), TopRow());
}

void TMemo::WMVScroll(TMessage& message) {
    ScrollTo(ScrollX(), ScrollTarget(sbVertical, message));
}

#include "Memos.moc"
