#pragma once

#include "cxImageProperties.h"
#include "cxMemo.h"
#include "cxPopupEditProperties.h"

namespace cxBlobEdits {
Q_NAMESPACE

enum TcxBlobEditKind { bekAuto, bekMemo, bekPict, bekOle, bekBlob };
Q_ENUM_NS(TcxBlobEditKind)

enum TcxBlobPaintStyle { bpsDefault, bpsIcon, bpsText }; // a word, an icon, or the text itself
Q_ENUM_NS(TcxBlobPaintStyle)
} // namespace cxBlobEdits
using namespace cxBlobEdits;

// The settings of an editor that shows a large value in one line: a text, a picture, or data of other
// programs. Texts and pictures are edited in a window that drops down, and which has settings of its own.
class TcxCustomBlobEditProperties : public TcxCustomPopupEditProperties {
    Q_OBJECT
    Q_PROPERTY(bool AlwaysSaveData MEMBER AlwaysSaveData)
    Q_PROPERTY(cxBlobEdits::TcxBlobEditKind BlobEditKind READ BlobEditKind WRITE SetBlobEditKind)
    Q_PROPERTY(cxBlobEdits::TcxBlobPaintStyle BlobPaintStyle READ BlobPaintStyle WRITE SetBlobPaintStyle)
    Q_PROPERTY(bool MemoAutoReplace MEMBER MemoAutoReplace)
    Q_PROPERTY(Edits::TEditCharCase MemoCharCase MEMBER MemoCharCase)
    Q_PROPERTY(int MemoMaxLength MEMBER MemoMaxLength)
    Q_PROPERTY(bool MemoOEMConvert MEMBER MemoOEMConvert)
    Q_PROPERTY(Memos::TScrollStyle MemoScrollBars MEMBER MemoScrollBars)
    Q_PROPERTY(bool MemoWantReturns MEMBER MemoWantReturns)
    Q_PROPERTY(bool MemoWantTabs MEMBER MemoWantTabs)
    Q_PROPERTY(bool MemoWordWrap MEMBER MemoWordWrap)
    Q_PROPERTY(bool PictureAutoSize MEMBER PictureAutoSize)
    Q_PROPERTY(QString PictureFilter MEMBER PictureFilter)
    Q_PROPERTY(QString PictureGraphicClassName READ PictureGraphicClassName WRITE SetPictureGraphicClassName)
    Q_PROPERTY(cxPictureValues::TcxImageTransparency PictureTransparency MEMBER PictureTransparency)
    Q_PROPERTY(bool ShowExPopupItems MEMBER ShowExPopupItems)
    Q_PROPERTY(bool ShowPicturePopup MEMBER ShowPicturePopup)
    Q_PROPERTY(TcxImageAssignPictureEvent OnAssignPicture MEMBER OnAssignPicture)

public:
    using TcxCustomPopupEditProperties::Create;
    void Create(TPersistent* owner) override;
    bool StoresProperty(const QByteArray& name) const override;
    std::optional<bool> IsPropertySet(const QByteArray& name) const override;
    void DefineProperties(TFormFiler& filer) override;

    // The value
    TcxBlobEditKind BlobEditKind() const; // while it is bekAuto: as the data says
    void SetBlobEditKind(TcxBlobEditKind kind);
    bool HasPopupEditor() const { return BlobEditKind() == bekMemo || BlobEditKind() == bekPict; }
    TcxBlobPaintStyle BlobPaintStyle() const { return BlobPaintStyle_; }
    void SetBlobPaintStyle(TcxBlobPaintStyle style) { Store(BlobPaintStyle_, style); }
    QString LineText(const TVariant& value) const; // that is painted; "" with an icon

    // The window
    bool AlwaysSaveData = true; // when it closes, unless cancelled; false: only by OK
    void ConfigureMemo(TcxMemoProperties& memo) const;
    bool MemoAutoReplace = false; // the character that opens the window replaces the text
    TEditCharCase MemoCharCase = ecNormal;
    int MemoMaxLength = 0;
    bool MemoOEMConvert = false;
    TScrollStyle MemoScrollBars = ssNone;
    bool MemoWantReturns = true;
    bool MemoWantTabs = true;
    bool MemoWordWrap = true;
    void ConfigureImage(TcxImageProperties& image) const;
    bool PictureAutoSize = true; // the window is as large as its picture
    QString PictureFilter;
    ClassOf<TGraphic> PictureGraphicClass() const { return PictureGraphicClass_.Class; }
    void SetPictureGraphicClass(ClassOf<TGraphic> value) { Store(PictureGraphicClass_.Class, value); }
    QString PictureGraphicClassName() const { return PictureGraphicClass_.Name(); }
    void SetPictureGraphicClassName(const QString& name);
    TcxImageTransparency PictureTransparency = gtDefault;
    bool ShowExPopupItems = true; // its menu loads and saves files
    bool ShowPicturePopup = true; // it has a menu

    TcxImageAssignPictureEvent OnAssignPicture; // the first argument is the edit

    bool DropsDownOnClick() const override { return true; }
    bool SignalsChangeItself() const override { return false; }
    int FormatSupport() const override { return fsNone; }
    TcxEditFeatures SupportedFeatures() const override {
        return TcxCustomEditProperties::SupportedFeatures();
    }
    bool UsesTextForState(bool focused) const override;
    bool IsEditValueValid(const TVariant&, bool) const override { return true; }
    TcxEditButtonKind ButtonKindToShow(const TcxEditButton& button) const override;
    ClassOf<TcxCustomEdit> EditControlClass() const override;
    std::unique_ptr<TcxCustomEditViewInfo> NewViewInfo() const override;
    std::unique_ptr<TcxCustomEditViewData> NewViewData(const TcxCustomEditStyle& style,
                                                       bool isInplace) const override;
    QString DisplayTextOf(const TVariant& editValue, bool fullText = true) const override;

protected:
    void AssignSettings(const TcxCustomEditProperties& source) override;

private:
    TcxBlobEditKind BlobEditKind_ = bekAuto;
    TcxBlobPaintStyle BlobPaintStyle_ = bpsIcon;
    TcxGraphicClassSetting PictureGraphicClass_;
};

class TcxBlobEditProperties : public TcxCustomBlobEditProperties {
    Q_OBJECT

public:
    Q_INVOKABLE TcxBlobEditProperties() = default;
};
