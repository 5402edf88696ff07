#pragma once

#include "Memos.h"
#include "cxTextEditViews.h"

class TcxCustomMemoProperties : public TcxCustomTextEditProperties {
    Q_OBJECT
    Q_PROPERTY(ControlTypes::TAlignment Alignment READ HorzAlignment WRITE SetHorzAlignment)
    Q_PROPERTY(Memos::TScrollStyle ScrollBars READ ScrollBars WRITE SetScrollBars)
    Q_PROPERTY(bool WantReturns READ WantReturns WRITE SetWantReturns)
    Q_PROPERTY(bool WantTabs READ WantTabs WRITE SetWantTabs)
    Q_PROPERTY(bool WordWrap READ WordWrap WRITE SetWordWrap)

public:
    using TcxCustomTextEditProperties::Create;
    void Create(TPersistent* owner) override;

    TScrollStyle ScrollBars() const { return ScrollBars_; }
    void SetScrollBars(TScrollStyle scrollBars) { Store(ScrollBars_, scrollBars); }
    bool WantReturns() const { return WantReturns_; } // Enter breaks the line; else only Ctrl+Enter does
    void SetWantReturns(bool want) { Store(WantReturns_, want); }
    bool WantTabs() const { return WantTabs_; } // Tab is a character
    void SetWantTabs(bool want) { Store(WantTabs_, want); }
    bool WordWrap() const { return WordWrap_; }
    void SetWordWrap(bool wrap) { Store(WordWrap_, wrap); }
    bool WrapsRows() const { return WordWrap_ && (ScrollBars_ == ssNone || ScrollBars_ == ssVertical); }

    bool IsMultiLine() const override { return true; }
    bool WantsTabKey() const override { return WantTabs_; }
    bool UsesTextForState(bool focused) const override;
    bool DefaultUseLeftAlignmentOnEditing() const override { return false; } // the inner memo is always seen
    ClassOf<TcxCustomEdit> EditControlClass() const override;
    std::unique_ptr<TcxCustomEditViewData> NewViewData(const TcxCustomEditStyle& style,
                                                       bool isInplace) const override;
    // Without `fullText`: the start of the first line.
    QString DisplayTextOf(const TVariant& editValue, bool fullText = true) const override;

protected:
    void AssignSettings(const TcxCustomEditProperties& source) override;
    bool HasOnlyHorzAlignment() const override { return true; }

private:
    TScrollStyle ScrollBars_ = ssNone;
    bool WantReturns_ = true;
    bool WantTabs_ = false;
    bool WordWrap_ = true;
};

class TcxMemoProperties : public TcxCustomMemoProperties {
    Q_OBJECT

public:
    Q_INVOKABLE TcxMemoProperties() = default;
};

// For cells: a memo on a form shows its inner control.
class TcxCustomMemoViewData : public TcxCustomTextEditViewData {
public:
    TcxCustomMemoViewData(const TcxCustomMemoProperties& properties, const TcxCustomEditStyle& style,
                          bool isInplace)
        : TcxCustomTextEditViewData(properties, style, isInplace), MemoProperties_(properties) {}

protected:
    quint32 TextDrawFlags() const override;
    TInsets TextMargins() const override;

private:
    const TcxCustomMemoProperties& MemoProperties_;
};
