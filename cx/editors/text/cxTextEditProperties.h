#pragma once

#include "Decimal.h"
#include "Edits.h"
#include "StringLists.h"
#include "cxEditProperties.h"
#include "cxFormatController.h"

namespace cxTextEdits {
Q_NAMESPACE

enum TcxEditEchoMode { eemNormal, eemPassword };
Q_ENUM_NS(TcxEditEchoMode)
} // namespace cxTextEdits
using namespace cxTextEdits;

// What the user may type.
enum TcxTextEditingMode {
    temFree,     // anything
    temItemText, // only texts of the list, which typing completes
    temItem,     // no text: typing looks for an item
    temNoCursor, // nothing
};
constexpr bool TakesOnlyItems(TcxTextEditingMode mode) {
    return mode == temItemText || mode == temItem;
}
constexpr bool TakesNoText(TcxTextEditingMode mode) {
    return mode == temItem || mode == temNoCursor;
}

using TcxNewLookupDisplayTextEvent = TEvent<QObject*, QString>;

// The settings of all editors that show text, and how they turn values into it.
class TcxCustomTextEditProperties : public TcxCustomEditProperties, public IcxFormatControllerListener {
    Q_OBJECT
    Q_PROPERTY(Edits::TEditCharCase CharCase READ CharCase WRITE SetCharCase)
    Q_PROPERTY(QString DisplayFormat READ DisplayFormat WRITE SetDisplayFormat)
    Q_PROPERTY(cxTextEdits::TcxEditEchoMode EchoMode READ EchoMode WRITE SetEchoMode)
    Q_PROPERTY(bool HideCursor READ HideCursor WRITE SetHideCursor)
    Q_PROPERTY(bool HideSelection READ HideSelection WRITE SetHideSelection)
    Q_PROPERTY(bool IncrementalSearch READ IncrementalSearch WRITE SetIncrementalSearch)
    Q_PROPERTY(bool ImmediateUpdateText MEMBER ImmediateUpdateText)
    Q_PROPERTY(TStrings* LookupItems READ LookupItems WRITE SetLookupItems)
    Q_PROPERTY(bool LookupItemsSorted READ LookupItemsSorted WRITE SetLookupItemsSorted)
    Q_PROPERTY(int MaxLength READ MaxLength WRITE SetMaxLength)
    Q_PROPERTY(double MaxValue READ MaxValue WRITE SetMaxValue)
    Q_PROPERTY(double MinValue READ MinValue WRITE SetMinValue)
    Q_PROPERTY(bool OEMConvert MEMBER OEMConvert)
    Q_PROPERTY(TcxNewLookupDisplayTextEvent OnNewLookupDisplayText MEMBER OnNewLookupDisplayText)

public:
    using TcxCustomEditProperties::Create;
    void Create(TPersistent* owner) override;
    std::optional<bool> IsPropertySet(const QByteArray& name) const override;
    void DefineProperties(TFormFiler& filer) override;

    // Settings
    TEditCharCase CharCase() const { return CharCase_; }
    void SetCharCase(TEditCharCase charCase) { Store(CharCase_, charCase); }
    QString DisplayFormat() const; // for numbers: the own one, else the data's, else the kind's
    void SetDisplayFormat(const QString& format) { Store(DisplayFormat_, std::optional(format)); }
    TcxEditEchoMode EchoMode() const { return EchoMode_; }
    void SetEchoMode(TcxEditEchoMode mode) { Store(EchoMode_, mode); }
    bool HideCursor() const { return HideCursor_; }
    void SetHideCursor(bool hide) { Store(HideCursor_, hide); }
    bool HideSelection() const { return HideSelection_; }
    void SetHideSelection(bool hide) { Store(HideSelection_, hide); }
    bool IncrementalSearch() const { return IncrementalSearch_; }
    void SetIncrementalSearch(bool search); // shows in fixed lists only
    bool ImmediateUpdateText = false;
    TStrings* LookupItems() const { return LookupItems_.get(); } // that complete what is typed
    void SetLookupItems(const TStrings* items) { LookupItems_->Assign(items); }
    bool LookupItemsSorted() const { return LookupItems_->Sorted(); }
    void SetLookupItemsSorted(bool sorted) { LookupItems_->SetSorted(sorted); }
    virtual int MaxLength() const; // the data's, until it is set
    void SetMaxLength(int length) { Store(MaxLength_, std::optional(std::max(length, 0))); }
    double MaxValue() const; // a range counts when its maximum is above its minimum
    void SetMaxValue(double value);
    double MinValue() const;
    void SetMinValue(double value);
    bool HasRange() const { return MaxValue() > MinValue(); }
    bool OEMConvert = false; // kept for forms
    QString ValidChars;      // accepted beside the usual ones

    TcxNewLookupDisplayTextEvent OnNewLookupDisplayText; // a text that is no item was entered

    void FormatChanged() override;
    virtual void HandleFormatSettingsChange() { NotifyChanged(); }

    // What a kind of text editors is like
    virtual TcxTextEditingMode TextEditingMode() const { return HideCursor_ ? temNoCursor : temFree; }
    virtual QString DefaultDisplayFormat() const { return {}; }
    virtual bool HasNumericValue() const { return false; }
    virtual std::optional<int> NumberDecimals() const; // that can be typed at most; none: not only numbers
    virtual bool IsMultiLine() const { return false; }
    virtual int DropDownRowCount() const { return 8; }
    virtual bool IsSpecialLookupKey(int key, TShiftState shift) const; // steps through the items, if any
    virtual TVariant BlankEditValue() const { return QString(); }

    bool CanValidate() const override { return true; }
    bool DetectsValueChange() const override { return true; }
    bool SignalsChangeItself() const override { return true; }
    bool KeepsValueOnEnter() const override { return TextEditingMode() != temNoCursor; }
    bool UsesTextForState(bool) const override { return true; }
    int FormatSupport() const override { return fsDisplay; }
    TcxEditFeatures SupportedFeatures() const override;
    QString ValidationErrorText(TValidationError error) const override;
    void CheckDisplayValue(TVariant& displayValue, QString& errorText, bool& error,
                           TcxCustomEdit& edit) const override;
    ClassOf<TcxCustomEdit> EditControlClass() const override;

    // From values to what is shown
    std::unique_ptr<TcxCustomEditViewInfo> NewViewInfo() const override;
    std::unique_ptr<TcxCustomEditViewData> NewViewData(const TcxCustomEditStyle& style,
                                                       bool isInplace) const override;
    QString DisplayTextOf(const TVariant& editValue, bool fullText = true) const override;
    TVariant MakeDisplayValue(const TVariant& editValue, bool isEditing) const override;
    bool IsEditValueValid(const TVariant& editValue, bool isEditing) const override;
    bool DisplayTextsEqual(const TVariant& value, const TcxCustomEditProperties& otherProperties,
                           const TVariant& otherValue) const override;
    QString DisplayValueOf(const TVariant& editValue, bool isEditing) const; // also of what isn't valid
    QString ApplyEchoAndCase(const QString& text) const;
    virtual QString ApplyCase(const QString& text) const;
    virtual bool NormalizeEditValue(TVariant& value, bool isEditing) const; // false: it can't be taken
    virtual bool IsLookupText(const QString& text) const;
    // Numbers are in every language: "-12" isn't "12-".
    virtual bool IsReadFromLeft(const QString&) const { return NumberDecimals().has_value(); }
    bool ReadNumber(const QString& typed, int mostDecimals, TDecimal& number, QString& errorText) const;
    TVariant ClampToRange(const TVariant& value) const;

protected:
    bool HasOwnDisplayFormat() const { return DisplayFormat_.has_value(); }
    void ResetSettings() override;
    void AssignSettings(const TcxCustomEditProperties& source) override;
    void Destroy() override;

private:
    QString NumberText(const TVariant& value, bool isEditing) const;

    TEditCharCase CharCase_ = ecNormal;
    std::optional<QString> DisplayFormat_;
    TcxEditEchoMode EchoMode_ = eemNormal;
    bool HideCursor_ = false;
    bool HideSelection_ = true;
    bool IncrementalSearch_ = true;
    Owned<TStringList> LookupItems_;
    std::optional<int> MaxLength_;
    std::optional<double> MaxValue_;
    std::optional<double> MinValue_;
};

class TcxTextEditProperties : public TcxCustomTextEditProperties {
    Q_OBJECT

public:
    Q_INVOKABLE TcxTextEditProperties() = default;
};
