#pragma once

#include "cxColorComboBoxItems.h"
#include "cxColorTables.h"
#include "cxComboBoxProperties.h"

#include "UsableSize.h"

namespace cxColorComboBoxes {
Q_NAMESPACE

enum TcxColorBoxAlign { cbaLeft, cbaRight };
Q_ENUM_NS(TcxColorBoxAlign)

enum TcxColorComboStyle { cxccsComboList, cxccsComboEdit }; // only listed colours, or any
Q_ENUM_NS(TcxColorComboStyle)

enum TcxColorDialogType { cxcdtDefault, cxcdtCustom }; // the desktop's, or the handler's own
Q_ENUM_NS(TcxColorDialogType)

enum TcxDefaultColorStyle {
    cxdcClear,
    cxdcColor,
    cxdcHatched,
    cxdcText,
    cxdcCustom
}; // how a colour that isn't listed is shown
Q_ENUM_NS(TcxDefaultColorStyle)
} // namespace cxColorComboBoxes
using namespace cxColorComboBoxes;

// The first argument is the owner of the settings: an edit, or a column.
using TcxColorNameEvent = TEvent<QObject*, TColor, QString&>;
using TcxSelectColorEvent = TEvent<QObject*, TColor&, QString&, bool&>; // bool: add it to the list
using TcxGetColorEvent = TEvent<QObject*, TColor&>;

// The settings of a choice among colours. The ones chosen last stand at the top of the list, and again among
// the others.
class TcxCustomColorComboBoxProperties : public TcxCustomComboBoxProperties {
    Q_OBJECT
    Q_PROPERTY(bool AllowSelectColor READ AllowSelectColor WRITE SetAllowSelectColor)
    Q_PROPERTY(cxColorComboBoxes::TcxColorBoxAlign ColorBoxAlign READ ColorBoxAlign WRITE SetColorBoxAlign)
    Q_PROPERTY(Colors::TColor ColorBoxFrameColor READ ColorBoxFrameColor WRITE SetColorBoxFrameColor)
    Q_PROPERTY(int ColorBoxWidth READ ColorBoxWidth WRITE SetColorBoxWidth)
    Q_PROPERTY(
        cxColorComboBoxes::TcxColorComboStyle ColorComboStyle READ ColorComboStyle WRITE SetColorComboStyle)
    Q_PROPERTY(cxColorComboBoxes::TcxColorDialogType ColorDialogType MEMBER ColorDialogType)
    Q_PROPERTY(
        cxColorTables::TcxColorValueFormat ColorValueFormat READ ColorValueFormat WRITE SetColorValueFormat)
    Q_PROPERTY(Colors::TColor DefaultColor READ DefaultColor WRITE SetDefaultColor)
    Q_PROPERTY(cxColorComboBoxes::TcxDefaultColorStyle DefaultColorStyle READ DefaultColorStyle WRITE
                   SetDefaultColorStyle)
    Q_PROPERTY(QString DefaultDescription READ DefaultDescription WRITE SetDefaultDescription)
    Q_PROPERTY(bool ShowDescriptions READ ShowDescriptions WRITE SetShowDescriptions)
    Q_PROPERTY(int MaxMRUColors READ MaxMRUColors WRITE SetMaxMRUColors)
    Q_PROPERTY(cxColorTables::TcxColorNamingConvention NamingConvention READ NamingConvention WRITE
                   SetNamingConvention)
    Q_PROPERTY(cxColorTables::TcxColorPrepareList PrepareList MEMBER PrepareList)
    Q_PROPERTY(TcxColorComboBoxItems* Items READ Items WRITE SetItems)
    Q_PROPERTY(QString PrepareInfo READ PrepareInfo WRITE SetPrepareInfo)
    Q_PROPERTY(TNotifyEvent OnAddedMRUColor MEMBER OnAddedMRUColor)
    Q_PROPERTY(TNotifyEvent OnDeletedMRUColor MEMBER OnDeletedMRUColor)
    Q_PROPERTY(TcxGetColorEvent OnGetDefaultColor MEMBER OnGetDefaultColor)
    Q_PROPERTY(TcxColorNameEvent OnNamingConvention MEMBER OnNamingConvention)
    Q_PROPERTY(TcxSelectColorEvent OnSelectCustomColor MEMBER OnSelectCustomColor)

public:
    using TcxCustomComboBoxProperties::Create;
    void Create(TPersistent* owner) override;
    bool StoresProperty(const QByteArray& name) const override;
    std::optional<bool> IsPropertySet(const QByteArray& name) const override;
    void DefineProperties(TFormFiler& filer) override;

    // Look
    TcxColorBoxAlign ColorBoxAlign() const { return ColorBoxAlign_; }
    void SetColorBoxAlign(TcxColorBoxAlign align) { Store(ColorBoxAlign_, align); }
    TColor ColorBoxFrameColor() const { return ColorBoxFrameColor_; }
    void SetColorBoxFrameColor(TColor color) { Store(ColorBoxFrameColor_, color); }
    int ColorBoxWidth() const { return ColorBoxWidth_; }
    void SetColorBoxWidth(int width) { Store(ColorBoxWidth_, UsableSize(width)); }
    bool ShowDescriptions() const { return ShowDescriptions_; } // beside the boxes
    void SetShowDescriptions(bool show) { Store(ShowDescriptions_, show); }

    // What stands for no colour
    TColor DefaultColor() const { return DefaultColor_; }
    void SetDefaultColor(TColor color) { Store(DefaultColor_, color); }
    TcxDefaultColorStyle DefaultColorStyle() const { return DefaultColorStyle_; }
    void SetDefaultColorStyle(TcxDefaultColorStyle style) { Store(DefaultColorStyle_, style); }
    const QString& DefaultDescription() const { return DefaultDescription_; }
    void SetDefaultDescription(const QString& text) { Store(DefaultDescription_, text); }

    // Names
    TcxColorValueFormat ColorValueFormat() const { return ColorValueFormat_; } // of colours without a name
    void SetColorValueFormat(TcxColorValueFormat format) { Store(ColorValueFormat_, format); }
    TcxColorNamingConvention NamingConvention() const { return NamingConvention_; }
    void SetNamingConvention(TcxColorNamingConvention value) { Store(NamingConvention_, value); }

    // The list
    TcxColorComboBoxItems* Items() const { return Items_.get(); }
    void SetItems(const TcxColorComboBoxItems* items) { Items_->Assign(items); }
    TcxColorPrepareList PrepareList = cxplIdent; // the table to add
    const QString& PrepareInfo() const { return PrepareInfo_; }
    void SetPrepareInfo(const QString& info); // adds the table, whatever `info` is

    // Colours chosen last
    int MaxMRUColors() const { return MaxMRUColors_; }
    void SetMaxMRUColors(int count);
    TcxColorComboBoxItems* MRUColors() const { return MRUColors_.get(); }
    enum class TMRUChange { None, Moved, Added, Deleted };
    TMRUChange AddMRUColor(TColor color); // one of the items, to the top
    TMRUChange DeleteMRUColor(TColor color);
    void ClearMRUColors() { MRUColors_->Clear(); }

    // Choosing
    static constexpr int DialogButton = 1;
    TcxColorComboStyle ColorComboStyle() const { return ColorComboStyle_; }
    void SetColorComboStyle(TcxColorComboStyle style) { Store(ColorComboStyle_, style); }
    bool AllowSelectColor() const { return AllowSelectColor_; } // by a dialog
    void SetAllowSelectColor(bool allow);
    TcxColorDialogType ColorDialogType = cxcdtDefault;

    // The list as it is shown: the colours chosen last, then the items. -1: no colour.
    int ColorCount() const { return MRUColors_->Count() + Items_->Count(); }
    TColor ColorOf(int index) const;
    QString DescriptionOf(int index) const;
    int IndexOfColor(TColor color) const;
    int IndexOfValue(const TVariant& value) const;

    struct TShown {
        TColor Color;
        QString Text;
        bool IsListed;
    };
    TShown ShownValue(const TVariant& value) const { return ShownValue(value, IndexOfValue(value)); }
    TShown ShownValue(const TVariant& value, int index) const;

    TNotifyEvent OnAddedMRUColor;
    TNotifyEvent OnDeletedMRUColor;
    TcxGetColorEvent OnGetDefaultColor;      // for cxdcCustom
    TcxColorNameEvent OnNamingConvention;    // may change every name
    TcxSelectColorEvent OnSelectCustomColor; // after the dialog, or in its place

    int MaxLength() const override { return 0; } // the data holds the colour, not its name
    int FormatSupport() const override { return fsNone; }
    bool HasNumericValue() const override { return true; }
    bool UsesTextForState(bool) const override { return false; }
    bool IsEditValueValid(const TVariant&, bool) const override { return true; }
    bool IsLookupText(const QString& text) const override;
    TcxEditFeatures SupportedFeatures() const override;
    TVariant MakeDisplayValue(const TVariant& editValue, bool isEditing) const override;
    QString DisplayTextOf(const TVariant& editValue, bool fullText = true) const override;
    void CopyListItemsTo(TcxCustomEditProperties& target) const override;
    ClassOf<TcxCustomEdit> EditControlClass() const override;
    std::unique_ptr<TcxCustomEditViewInfo> NewViewInfo() const override;
    std::unique_ptr<TcxCustomEditViewData> NewViewData(const TcxCustomEditStyle& style,
                                                       bool isInplace) const override;

protected:
    void AssignSettings(const TcxCustomEditProperties& source) override;
    TcxEditButtonKind KindWithoutGlyph(int buttonIndex) const override;
    void Destroy() override;

private:
    QString NameOf(TColor color, const QString& description) const;
    void TrimMRUColors();

    Owned<TcxColorComboBoxItems> Items_;
    Owned<TcxColorComboBoxItems> MRUColors_;
    QString PrepareInfo_;
    int MaxMRUColors_ = 10;

    TcxColorBoxAlign ColorBoxAlign_ = cbaLeft;
    TColor ColorBoxFrameColor_ = clBtnShadow;
    int ColorBoxWidth_ = 30;
    bool ShowDescriptions_ = true;
    TColor DefaultColor_ = clWindow;
    TcxDefaultColorStyle DefaultColorStyle_ = cxdcColor;
    QString DefaultDescription_ = QStringLiteral("Color not selected");
    TcxColorValueFormat ColorValueFormat_ = cxcvRGB;
    TcxColorNamingConvention NamingConvention_ = cxncIdent;
    TcxColorComboStyle ColorComboStyle_ = cxccsComboEdit;
    bool AllowSelectColor_ = false;
};

class TcxColorComboBoxProperties : public TcxCustomColorComboBoxProperties {
    Q_OBJECT

public:
    Q_INVOKABLE TcxColorComboBoxProperties() = default;
};
