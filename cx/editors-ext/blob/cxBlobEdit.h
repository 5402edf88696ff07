#pragma once

#include "cxBlobEditProperties.h"
#include "cxBlobEditWindow.h"
#include "cxEditOf.h"
#include "cxImage.h"
#include "cxMemo.h"

class TcxCustomBlobEdit;

// An editor in the window of a large value: some keys close it.
template <class TEditor>
class TcxBlobPopupEditor : public TEditor {
public:
    using TEditor::Create;
    virtual void Create(TcxCustomBlobEdit* blobEdit);
    void KeyDown(int& key, TShiftState shift) override;

private:
    TcxCustomBlobEdit* BlobEdit_ = nullptr;
};
using TcxPopupMemo = TcxBlobPopupEditor<TcxMemo>;
using TcxPopupImage = TcxBlobPopupEditor<TcxImage>;

// Shows a large value in one line, and edits texts and pictures in a window.
class TcxCustomBlobEdit : public TcxEditOf<TcxCustomPopupEdit, TcxBlobEditProperties> {
    Q_OBJECT
    Q_PROPERTY(TcxBlobEditProperties* Properties READ PublishedProperties WRITE SetProperties)
    Q_PROPERTY(TVariant EditValue READ EditValue WRITE SetEditValue)

public:
    Q_INVOKABLE TcxCustomBlobEdit() = default;
    void Create(TComponent* owner) override;
    using TcxCustomPopupEdit::Create;

    // The text of a memo, also while that is being edited. Other kinds have none.
    QString Text() const override;
    QString DisplayText() const override; // of the value
    void SetText(const QString& text) override;
    void ShowDisplayValue(const TVariant&) override {}
    void SyncDisplayWithEditValue() override { RefreshState(); }
    void PasteSelection() override {}
    bool DropsChar(QChar) const override { return true; }

    bool ClosePopupForKey(int key, TShiftState shift, bool enterCloses); // pressed in its window
    bool TakesTypedChar();                                               // that has opened the window
    void TakeTypedText();                                                // so far, while the window is open

protected:
    void Destroy() override;

    bool InnerEditShown() const override { return false; }
    void UpdateEditValueFromText() override {}
    void RepaintDisplayText() override { RefreshState(); }
    void PrepareViewData(TcxCustomEditViewData& data) const override;
    void HandlePropertiesChange() override;
    void AfterStyleChange(TcxContainerStyle* style) override;

    Owned<TcxCustomEditPopupWindow> CreatePopupWindow() override;
    TControl* PopupControl() override { return PopupEditor_; }
    void PreparePopup() override;
    void DisplayPopup() override;
    TSize PopupContentSize() override;
    void HandlePopupClosed() override;

private:
    bool EditsMemo() const { return Memo_ != nullptr; }
    bool EditsPicture() const { return Image_ != nullptr; }
    TcxBlobEditPopupWindow& Window() const { return static_cast<TcxBlobEditPopupWindow&>(*PopupWindow()); }
    void FillPopupEditor();
    void DressPopupEditor();
    void TakePopupContent();
    bool TakeContent();

    Owned<TcxPopupMemo> Memo_;
    Owned<TcxPopupImage> Image_;
    TcxCustomEdit* PopupEditor_ = nullptr; // one of them, or null for data of other programs
};
