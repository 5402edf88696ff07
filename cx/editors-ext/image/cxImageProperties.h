#pragma once

#include "cxEditProperties.h"
#include "cxPictureValues.h"

namespace cxImages {
Q_NAMESPACE

enum TcxPopupMenuItem {
    pmiCut = 1,
    pmiCopy = 2,
    pmiPaste = 4,
    pmiDelete = 8,
    pmiLoad = 16,
    pmiSave = 32,
    pmiCustom = 64,
};
Q_DECLARE_FLAGS(TcxPopupMenuItems, TcxPopupMenuItem)
Q_FLAG_NS(TcxPopupMenuItems)
Q_DECLARE_OPERATORS_FOR_FLAGS(TcxPopupMenuItems)
} // namespace cxImages
using namespace cxImages;

// What the context menu of an image editor offers.
class TcxPopupMenuLayout : public TPersistent {
    Q_OBJECT
    Q_PROPERTY(QString CustomMenuItemCaption MEMBER CustomMenuItemCaption)
    Q_PROPERTY(TBitmap* CustomMenuItemGlyph READ CustomMenuItemGlyph WRITE SetCustomMenuItemGlyph)
    Q_PROPERTY(cxImages::TcxPopupMenuItems MenuItems MEMBER MenuItems)

public:
    virtual void Create(TPersistent* owner) { Owner_ = owner; }
    void Assign(const TPersistent* source) override;
    TPersistent* GetOwner() const override { return Owner_; }

    TcxPopupMenuItems MenuItems = pmiCut | pmiCopy | pmiPaste | pmiDelete | pmiLoad | pmiSave;
    QString CustomMenuItemCaption;
    TBitmap* CustomMenuItemGlyph() const { return CustomMenuItemGlyph_.get(); }
    void SetCustomMenuItemGlyph(const TBitmap* glyph) { CustomMenuItemGlyph_->Assign(glyph); } // null: none

protected:
    void Destroy() override { CustomMenuItemGlyph_.reset(); }

private:
    TPersistent* Owner_ = nullptr;
    Owned<TBitmap> CustomMenuItemGlyph_ = NewOwned<TBitmap>();
};

// The user has changed the picture: the last chance to change it before it is the value.
using TcxImageAssignPictureEvent = TEvent<QObject*, TPicture*>;

class TcxCustomImageProperties : public TcxCustomEditProperties {
    Q_OBJECT
    Q_PROPERTY(QString Caption READ Caption WRITE SetCaption)
    Q_PROPERTY(bool Center READ Center WRITE SetCenter)
    Q_PROPERTY(QString CustomFilter MEMBER CustomFilter)
    Q_PROPERTY(QString GraphicClassName READ GraphicClassName WRITE SetGraphicClassName)
    Q_PROPERTY(cxPictureValues::TcxImageTransparency GraphicTransparency READ GraphicTransparency WRITE
                   SetGraphicTransparency)
    Q_PROPERTY(TcxPopupMenuLayout* PopupMenuLayout READ PopupMenuLayout WRITE SetPopupMenuLayout)
    Q_PROPERTY(bool ShowFocusRect READ ShowFocusRect WRITE SetShowFocusRect)
    Q_PROPERTY(bool Stretch READ Stretch WRITE SetStretch)
    Q_PROPERTY(TcxImageAssignPictureEvent OnAssignPicture MEMBER OnAssignPicture)
    Q_PROPERTY(TNotifyEvent OnCustomClick MEMBER OnCustomClick)

public:
    using TcxCustomEditProperties::Create;
    void Create(TPersistent* owner) override;
    bool StoresProperty(const QByteArray& name) const override;
    void DefineProperties(TFormFiler& filer) override;

    // Look
    const QString& Caption() const { return Caption_; } // in place of a picture
    void SetCaption(const QString& caption) { Store(Caption_, caption); }
    bool Center() const { return Center_; }
    void SetCenter(bool center) { Store(Center_, center); }
    TcxImageTransparency GraphicTransparency() const { return GraphicTransparency_; }
    void SetGraphicTransparency(TcxImageTransparency value) { Store(GraphicTransparency_, value); }
    bool ShowFocusRect() const { return ShowFocusRect_; }
    void SetShowFocusRect(bool show) { Store(ShowFocusRect_, show); }
    bool Stretch() const { return Stretch_; } // as far as the proportions allow
    void SetStretch(bool stretch) { Store(Stretch_, stretch); }

    // Pictures
    ClassOf<TGraphic> GraphicClass() const { return GraphicClass_.Class; } // empty: any
    void SetGraphicClass(ClassOf<TGraphic> graphicClass) { Store(GraphicClass_.Class, graphicClass); }
    ClassOf<TGraphic> StoredGraphicClass() const { return GraphicClass_.OrBitmap(); } // in values
    QString GraphicClassName() const { return GraphicClass_.Name(); }
    void SetGraphicClassName(const QString& name);
    std::shared_ptr<const TPicture> PictureOf(const TVariant& value) const; // for cells

    // Commands
    QString CustomFilter; // of the file dialogs; "": by the kind of pictures
    TcxPopupMenuLayout* PopupMenuLayout() const { return PopupMenuLayout_.get(); }
    void SetPopupMenuLayout(const TcxPopupMenuLayout* layout) { PopupMenuLayout_->Assign(layout); }

    TcxImageAssignPictureEvent OnAssignPicture;
    TNotifyEvent OnCustomClick; // the custom item of the menu

    bool CanValidate() const override { return true; }
    bool KeepsValueOnEnter() const override { return true; }
    TcxEditFeatures SupportedFeatures() const override;
    ClassOf<TcxCustomEdit> EditControlClass() const override;
    std::unique_ptr<TcxCustomEditViewInfo> NewViewInfo() const override;
    std::unique_ptr<TcxCustomEditViewData> NewViewData(const TcxCustomEditStyle& style,
                                                       bool isInplace) const override;
    QString DisplayTextOf(const TVariant& editValue, bool fullText = true) const override;
    void CheckDisplayValue(TVariant& displayValue, QString& errorText, bool& error,
                           TcxCustomEdit& edit) const override;

protected:
    void AssignSettings(const TcxCustomEditProperties& source) override;
    void Destroy() override;

private:
    QString Caption_;
    bool Center_ = true;
    TcxGraphicClassSetting GraphicClass_;
    TcxImageTransparency GraphicTransparency_ = gtDefault;
    Owned<TcxPopupMenuLayout> PopupMenuLayout_;
    bool ShowFocusRect_ = true;
    bool Stretch_ = false;
    mutable TcxDecodedPictures Decoded_;
};

class TcxImageProperties : public TcxCustomImageProperties {
    Q_OBJECT

public:
    Q_INVOKABLE TcxImageProperties() = default;
};
