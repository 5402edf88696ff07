#include "DocumentForms.h"
#include "DocumentRoot.h"
#include "FormControlKinds.h"
#include "Metrics.h"

// SELECT

TListFormControlObj::TListFormControlObj(TBuildContext& context, const TAttributeList& attributes,
                                         int position, bool dropsDown)
    : TFormControlObj(context, attributes, position), DropsDown_(dropsDown) {
    if (const TAttribute* size = attributes.Find(SymSize))
        Rows_ = std::clamp(size->Number, 1, 100);
    if (dropsDown) {
        SetControl(NewOwned<TComboBox>(nullptr), {145, 21});
    } else {
        auto list = NewOwned<TListBox>(nullptr);
        list->SetMultiSelect(attributes.Find(SymMultiple) != nullptr);
        SetControl(std::move(list), {121, 97});
    }
    GetControl()->OnClick = [this](QObject*) { ControlClick(); };
}

void TListFormControlObj::SizeControl() {
    int longest = 3;
    for (const TOptionObj& option : Options_)
        longest = std::max(longest, TCharWidths(Font_->Face(), option.Text).Sum());
    TWinControl& control = *GetControl();
    control.SetWidth(WidthIsPercent    ? 10
                     : SpecWidth >= 10 ? SpecWidth
                                       : Metrics().ScrollBarSize + longest + 10);
    if (DropsDown_) {
        control.SetHeight(SpecHeight > 9 ? SpecHeight : HeightForLine());
        return;
    }
    const int rows = Rows_ > 0 ? Rows_ : std::clamp(int(Options_.size()), 1, 8);
    List()->SetItemHeight(Font_->TextHeight);
    control.SetClientHeight(SpecHeight >= 10 ? SpecHeight : Font_->TextHeight * rows);
}

void TListFormControlObj::ResetValue() {
    TStrings* items = DropsDown_ ? Combo()->Items() : List()->Items();
    items->Clear();
    int chosen = 0;
    for (size_t i = 0; i < Options_.size(); ++i) {
        items->Add(Options_[i].Text.isEmpty() ? QStringLiteral(" ") : Options_[i].Text);
        if (Options_[i].Selected)
            chosen = int(i);
    }
    if (Options_.empty())
        return;
    SetCurrent(chosen);
    if (IsMultiple())
        for (size_t i = 0; i < Options_.size(); ++i)
            List()->SetSelected(int(i), Options_[i].Selected);
}

// A list shows its first options, whichever is the current one.
void TListFormControlObj::SetCurrent(int index) {
    if (DropsDown_)
        return Combo()->SetItemIndex(index);
    List()->SetItemIndex(index);
    List()->SetTopIndex(0);
}

bool TListFormControlObj::IsSelected(int index) const {
    if (DropsDown_)
        return Combo()->ItemIndex() == index;
    return IsMultiple() ? List()->Selected(index) : List()->ItemIndex() == index;
}

std::vector<bool> TListFormControlObj::Selection() const {
    std::vector<bool> selection;
    for (size_t i = 0; i < Options_.size(); ++i)
        selection.push_back(IsSelected(int(i)));
    return selection;
}

static QString ValueOf(const TOptionObj& option) {
    return !option.Value.isEmpty() ? option.Value : option.Text.isEmpty() ? QStringLiteral(" ") : option.Text;
}

bool TListFormControlObj::GetSubmission(int index, QString& text) const {
    if (index >= int(Options_.size()))
        return false;
    text = IsSelected(index) ? NameAnd(ValueOf(Options_[size_t(index)])) : QString();
    return true;
}

void TListFormControlObj::SetStoredValue(int index, const QString& value) {
    for (int i = 0; i < int(Options_.size()); ++i) {
        const bool isChosen = ValueOf(Options_[size_t(i)]).compare(value, Qt::CaseInsensitive) == 0;
        if (isChosen || (index == 0 && i == 0))
            SetCurrent(i);
        if (IsMultiple() && (isChosen || index == 0))
            List()->SetSelected(i, isChosen);
    }
}

// TEXTAREA

TTextAreaFormControlObj::TTextAreaFormControlObj(TBuildContext& context, const TAttributeList& attributes,
                                                 int position)
    : TFormControlObj(context, attributes, position) {
    if (const TAttribute* rows = attributes.Find(SymRows))
        Rows_ = std::clamp(rows->Number, 1, 200);
    if (const TAttribute* columns = attributes.Find(SymCols))
        Columns_ = std::clamp(columns->Number, 1, 1000);
    const QString wrap = attributes.ValueOf(SymWrap).toLower();
    Wrap_ = wrap == QLatin1String("off")    ? TWrap::Off
            : wrap == QLatin1String("hard") ? TWrap::Hard
                                            : TWrap::Soft;

    auto memo = NewOwned<TMemo>(nullptr);
    memo->SetWordWrap(Wrap_ != TWrap::Off);
    memo->SetScrollBars(Wrap_ == TWrap::Off ? ssBoth : ssVertical);
    SetControl(std::move(memo), {185, 89});
    GetControl()->OnClick = [this](QObject*) { ControlClick(); };
}

void TTextAreaFormControlObj::SizeControl() {
    if (SpecHeight >= 10)
        Memo().SetHeight(SpecHeight);
    else
        Memo().SetClientHeight(Font_->TextHeight * Rows_ + 5);
    if (WidthIsPercent || SpecWidth >= 10)
        Memo().SetWidth(WidthIsPercent ? 50 : SpecWidth);
    else
        Memo().SetClientWidth(Font_->Face().CharWidth('s') * Columns_ + 5);
}

void TTextAreaFormControlObj::ResetValue() {
    Memo().SetText(InitialText_);
    Memo().Select(0, 0);
}

bool TTextAreaFormControlObj::GetSubmission(int index, QString& text) const {
    text = NameAnd(Wrap_ == TWrap::Hard ? TextAsShown() : Memo().Text());
    return index == 0;
}

QString TTextAreaFormControlObj::TextAsShown() const {
    const TStrings& rows = *Memo().Lines();
    QStringList lines;
    for (int i = 0; i < rows.Count(); ++i)
        lines << rows.Get(i);
    return lines.join(QLatin1String("\r\n"));
}

// What the reader finds between the tags

void AddOption(TFormControlObj& select, TOptionObj option) {
    static_cast<TListFormControlObj&>(select).AddOption(std::move(option));
}

void AddText(TFormControlObj& textArea, const QString& text) {
    static_cast<TTextAreaFormControlObj&>(textArea).AddText(text);
}

void FinishContent(TFormControlObj& control) {
    control.ResetValue();
}
