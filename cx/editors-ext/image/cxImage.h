#pragma once

#include "cxEdit.h"
#include "cxEditOf.h"
#include "cxImageProperties.h"

// Shows and edits a picture: the user loads, saves, copies and pastes it.
//
//   cxImage.cpp       picture and value, scrolling
//   cxImageMenu.cpp   commands, by menu and by keys
class TcxCustomImage : public TcxEditOf<TcxCustomEdit, TcxImageProperties> {
    Q_OBJECT

public:
    void Create(TComponent* owner) override;
    using TcxCustomEdit::Create;

    TVariant EditValue() const override; // with what was drawn on the picture, which fires no event
    TPicture* Picture() const { return Picture_.get(); }
    void SetPicture(const TPicture* picture) { Picture_->Assign(picture); }
    void ConfirmPicture(); // fires OnAssignPicture before the user's picture is the value

    void ClearValue() override;
    void CopySelection() override;
    void CutSelection() override;
    void PostEditValue() override;
    void PasteSelection() override;
    virtual bool CanPasteFromClipboard() const;

    bool UsesOwnScrollBars() const override { return true; }
    TRect GetInnerArea() const override;
    void RefreshScrollBars() override;

protected:
    void Destroy() override;

    virtual void FireCustomClick() { Properties()->OnCustomClick(this); }

    void DoSetEditValue(const TVariant& value) override;
    void KeepValueForEscape() override;
    void HandlePropertiesChange() override;
    void PrepareViewData(TcxCustomEditViewData& data) const override;
    bool CanAutoSize(int& width, int& height) override;

    void FillScrollBarData() override;
    void ScrollContent(TScrollBarKind kind, TScrollCode code, int& position) override;

    void HandleKeyDown(int& key, TShiftState shift) override;
    void HandleKeyPress(QChar& key) override;
    void DoContextPopup(TPoint point, bool& handled) override;

private:
    void KeepDrawingForEscape();
    void PictureChanged();
    void ShowPicture();
    void TellOfPicture();
    void TakeNewPicture(TPicture& picture);

    void FillMenu();
    bool IsCommandPossible(TcxPopupMenuItem command) const;
    void RunCommand(TcxPopupMenuItem command);
    void LoadWithDialog();
    void SaveWithDialog();

    Owned<TPicture> Picture_;
    Owned<TPopupMenu> Menu_; // that was opened last
    TPoint ScrollOffset_;
    bool LoadingValue_ = false; // the picture changes because the value has
    bool Confirming_ = false;
    ClassOf<TGraphic> EnterClass_; // of the picture that Esc gives back
};

class TcxImage : public TcxCustomImage {
    Q_OBJECT
    Q_PROPERTY(TcxImageProperties* Properties READ PublishedProperties WRITE SetProperties)
    Q_PROPERTY(TPicture* Picture READ Picture WRITE SetPicture)

public:
    Q_INVOKABLE TcxImage() = default;
};
