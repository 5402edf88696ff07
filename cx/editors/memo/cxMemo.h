#pragma once

#include "cxEditOf.h"
#include "cxMemoProperties.h"
#include "cxTextEdit.h"

// A text of many lines. Its scroll bars are drawn over those of the inner memo.
class TcxCustomMemo : public TcxCustomTextEdit {
    Q_OBJECT

public:
    void Create(TComponent* owner) override;
    using TcxCustomTextEdit::Create;

    TStrings* Lines() const; // the rows as shown, wrapped ones too
    void SetLines(const TStrings* lines) { Lines()->Assign(lines); }

    const TcxCustomMemoProperties& MemoProperties() const {
        return static_cast<const TcxCustomMemoProperties&>(*CurrentProperties());
    }

    void InsertTextAtSelection(const QString& text) override;
    void DeleteSelection() override;
    void PasteSelection() override;

    bool UsesOwnScrollBars() const override { return true; }
    void KeyDown(int& key, TShiftState shift) override;

    // What the inner memo tells and asks
    void LinesChangedByCode();
    bool DropsChar(QChar character) const override;
    bool LeavesKeyToHost(int key, TShiftState shift) const override;

protected:
    TWinControl* CreateInnerEdit() override;
    void HandlePropertiesChange() override;
    void HandleKeyDown(int& key, TShiftState shift) override;
    bool IsEditingKey(int key, TShiftState shift) const override;
    bool ResendsActivationChar(QChar character) const override { return character != '\r'; }
    bool InnerEditShown() const override { return InnerEdit() != nullptr; }
    void PrepareViewData(TcxCustomEditViewData& data) const override;
    void PlaceInnerControl() override;
    void ScrollContent(TScrollBarKind kind, TScrollCode code, int& position) override;

private:
    TMemo* InnerMemo() const { return static_cast<TMemo*>(InnerControl()); }
};

class TcxMemo : public TcxEditOf<TcxCustomMemo, TcxMemoProperties> {
    Q_OBJECT
    Q_PROPERTY(TcxMemoProperties* Properties READ PublishedProperties WRITE SetProperties)
    Q_PROPERTY(TStrings* Lines READ Lines WRITE SetLines)

public:
    Q_INVOKABLE TcxMemo() = default;
};
