#include "cxMemoProperties.h"

#include "Text.h"
#include "WholeCharacters.h"
#include "cxMemo.h"

void TcxCustomMemoProperties::Create(TPersistent* owner) {
    TcxCustomTextEditProperties::Create(owner);
    SetAutoSelect(false);
}

void TcxCustomMemoProperties::AssignSettings(const TcxCustomEditProperties& source) {
    TcxCustomTextEditProperties::AssignSettings(source);
    const auto* other = qobject_cast<const TcxCustomMemoProperties*>(&source);
    if (!other)
        return;
    ScrollBars_ = other->ScrollBars_;
    WantReturns_ = other->WantReturns_;
    WantTabs_ = other->WantTabs_;
    WordWrap_ = other->WordWrap_;
}

bool TcxCustomMemoProperties::UsesTextForState(bool) const {
    return !DefaultValuesProvider() || !DefaultValuesProvider()->DataIsBlob();
}

QString TcxCustomMemoProperties::DisplayTextOf(const TVariant& editValue, bool fullText) const {
    constexpr int mostShown = 250;
    const QString text = TcxCustomTextEditProperties::DisplayTextOf(editValue);
    return fullText ? text : SplitAtLineBreaks(CutText(text, mostShown)).first();
}

ClassOf<TcxCustomEdit> TcxCustomMemoProperties::EditControlClass() const {
    return ClassOf<TcxCustomEdit>::Of<TcxMemo>();
}

std::unique_ptr<TcxCustomEditViewData> TcxCustomMemoProperties::NewViewData(const TcxCustomEditStyle& style,
                                                                            bool isInplace) const {
    return std::make_unique<TcxCustomMemoViewData>(*this, style, isInplace);
}

quint32 TcxCustomMemoViewData::TextDrawFlags() const {
    return TextRowAlignment(MemoProperties_.HorzAlignment(), taTopJustify, Direction) | etfEditControl |
           etfNoLeftExceed | (MemoProperties_.WrapsRows() ? etfWordBreak | etfCharBreak : 0u);
}

TInsets TcxCustomMemoViewData::TextMargins() const {
    const bool atRight = MemoProperties_.HorzAlignment() == taRightJustify;
    return {atRight ? 0 : 1, 1, atRight ? 2 : 1, 1};
}
