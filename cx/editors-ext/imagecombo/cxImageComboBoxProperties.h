#pragma once

#include "Collections.h"
#include "StandardImageLists.h"
#include "cxComboBoxProperties.h"

class TcxImageComboBoxItems;

namespace cxImageComboBoxes {
Q_NAMESPACE

enum TcxImageAlign { iaLeft, iaRight };
Q_ENUM_NS(TcxImageAlign)
} // namespace cxImageComboBoxes
using namespace cxImageComboBoxes;

// A value with the text and the image that stand for it.
class TcxImageComboBoxItem : public TCollectionItem {
    Q_OBJECT
    Q_PROPERTY(QString Description READ Description WRITE SetDescription)
    Q_PROPERTY(int ImageIndex READ ImageIndex WRITE SetImageIndex)
    Q_PROPERTY(int Tag MEMBER Tag)
    Q_PROPERTY(TVariant Value READ Value WRITE SetValue)

public:
    Q_INVOKABLE TcxImageComboBoxItem() = default;
    void Create(TCollection* collection) override; // with the next image, while there is one for each item
    void Assign(const TPersistent* source) override;

    const QString& Description() const { return Description_; }
    void SetDescription(const QString& description);
    int ImageIndex() const { return ImageIndex_; } // -1: none
    void SetImageIndex(int index);
    const TVariant& Value() const { return Value_; }
    void SetValue(const TVariant& value);
    int Tag = 0; // free for the program

private:
    QString Description_;
    int ImageIndex_ = -1;
    TVariant Value_ = TVariant::Null();
};

// The settings of a fixed list of values that are shown as images and texts.
class TcxImageComboBoxProperties : public TcxCustomComboBoxProperties {
    Q_OBJECT
    Q_PROPERTY(TCloseQueryEvent OnCloseQuery MEMBER OnCloseQuery)
    Q_PROPERTY(QString DefaultDescription READ DefaultDescription WRITE SetDefaultDescription)
    Q_PROPERTY(int DefaultImageIndex READ DefaultImageIndex WRITE SetDefaultImageIndex)
    Q_PROPERTY(cxImageComboBoxes::TcxImageAlign ImageAlign READ ImageAlign WRITE SetImageAlign)
    Q_PROPERTY(TImageList* Images READ Images WRITE SetImages)
    Q_PROPERTY(TcxImageComboBoxItems* Items READ Items WRITE SetItems)
    Q_PROPERTY(TImageList* LargeImages READ LargeImages WRITE SetLargeImages)
    Q_PROPERTY(bool MultiLineText READ MultiLineText WRITE SetMultiLineText)
    Q_PROPERTY(bool ShowDescriptions READ ShowDescriptions WRITE SetShowDescriptions)

public:
    Q_INVOKABLE TcxImageComboBoxProperties() = default;
    using TcxCustomComboBoxProperties::Create;
    void Create(TPersistent* owner) override;
    bool StoresProperty(const QByteArray& name) const override;

    // The items
    TcxImageComboBoxItems* Items() const { return Items_.get(); }
    void SetItems(const TcxImageComboBoxItems* items);
    int ItemIndexOfValue(const TVariant& value) const; // -1: none
    const TcxImageComboBoxItem* FindItemByValue(const TVariant& value) const;
    const TcxImageComboBoxItem* FindItemByDescription(const QString& text) const;

    // What stands for a value that no item has
    const QString& DefaultDescription() const { return DefaultDescription_; }
    void SetDefaultDescription(const QString& text) { Store(DefaultDescription_, text); }
    int DefaultImageIndex() const { return DefaultImageIndex_; }
    void SetDefaultImageIndex(int index) { Store(DefaultImageIndex_, index); }

    // Look
    TcxImageAlign ImageAlign() const { return ImageAlign_; }
    void SetImageAlign(TcxImageAlign align) { Store(ImageAlign_, align); }
    TImageList* Images() const { return static_cast<TImageList*>(Images_.List()); }
    void SetImages(TImageList* images) { SetList(Images_, images); }
    TImageList* LargeImages() const { return static_cast<TImageList*>(LargeImages_.List()); }
    void SetLargeImages(TImageList* images) { SetList(LargeImages_, images); }
    TImageList* ListImages() const { return LargeImages() ? LargeImages() : Images(); } // in the list
    bool MultiLineText() const { return MultiLineText_; }                               // in the list
    void SetMultiLineText(bool multiLine) { Store(MultiLineText_, multiLine); }
    bool ShowDescriptions() const { return ShowDescriptions_; } // beside the image
    void SetShowDescriptions(bool show) { Store(ShowDescriptions_, show); }

    int MaxLength() const override { return 0; } // the data holds the value, not its text
    int FormatSupport() const override { return fsNone; }
    TcxEditFeatures SupportedFeatures() const override;
    bool UsesTextForState(bool) const override { return false; }
    ClassOf<TcxCustomEdit> EditControlClass() const override;
    std::unique_ptr<TcxCustomEditViewInfo> NewViewInfo() const override;
    std::unique_ptr<TcxCustomEditViewData> NewViewData(const TcxCustomEditStyle& style,
                                                       bool isInplace) const override;
    TVariant MakeDisplayValue(const TVariant& editValue, bool isEditing) const override;
    QString DisplayTextOf(const TVariant& editValue, bool fullText = true) const override;
    bool IsEditValueValid(const TVariant&, bool) const override { return true; }
    bool IsLookupText(const QString& text) const override { return FindItemByDescription(text) != nullptr; }

protected:
    void AssignSettings(const TcxCustomEditProperties& source) override;
    void Destroy() override;

private:
    void SetList(TChangeLink& link, TImageList* images);

    Owned<TcxImageComboBoxItems> Items_;
    QString DefaultDescription_;
    int DefaultImageIndex_ = -1;
    TcxImageAlign ImageAlign_ = iaLeft;
    TChangeLink Images_;
    TChangeLink LargeImages_;
    bool MultiLineText_ = false;
    bool ShowDescriptions_ = true;
};

class TcxImageComboBoxItems : public TOwnedCollection {
    Q_OBJECT

public:
    TcxImageComboBoxItem* ItemAt(int index) const { return static_cast<TcxImageComboBoxItem*>(Items(index)); }
    TcxImageComboBoxProperties& Properties() const {
        return static_cast<TcxImageComboBoxProperties&>(*Owner());
    }

protected:
    void Update(TCollectionItem*) override { Properties().NotifyChanged(); }
};
