#pragma once

#include "cxCalendarLayout.h"
#include "cxPopupEditProperties.h"

namespace cxDateEdits {
Q_NAMESPACE

enum TDateOnError { deNoChange, deToday, deNull }; // what a text that is no date becomes
Q_ENUM_NS(TDateOnError)
enum TcxInputKind { ikStandard, ikMask, ikRegExpr }; // how the mask guides typing
Q_ENUM_NS(TcxInputKind)
} // namespace cxDateEdits
using namespace cxDateEdits;

// The settings of editors for dates.
class TcxDateEditProperties : public TcxCustomPopupEditProperties {
    Q_OBJECT
    Q_PROPERTY(cxDateButtons::TDateButtons DateButtons READ DateButtons WRITE SetDateButtons)
    Q_PROPERTY(cxDateEdits::TDateOnError DateOnError READ DateOnError WRITE SetDateOnError)
    Q_PROPERTY(cxDateEdits::TcxInputKind InputKind READ InputKind WRITE SetInputKind)
    Q_PROPERTY(double MaxDate READ MaxValue WRITE SetMaxValue)
    Q_PROPERTY(double MinDate READ MinValue WRITE SetMinValue)
    Q_PROPERTY(bool SaveTime READ SaveTime WRITE SetSaveTime)
    Q_PROPERTY(bool ShowTime READ ShowTime WRITE SetShowTime)

public:
    Q_INVOKABLE TcxDateEditProperties() = default;
    using TcxCustomPopupEditProperties::Create;
    void Create(TPersistent* owner) override;
    bool StoresProperty(const QByteArray& name) const override;
    std::optional<bool> IsPropertySet(const QByteArray& name) const override;

    TDateButtons DateButtons() const { return DateButtons_.value_or(btnClear | btnToday); } // of the calendar
    void SetDateButtons(TDateButtons buttons) { Store(DateButtons_, std::optional(buttons)); }
    TDateOnError DateOnError() const { return DateOnError_; }
    void SetDateOnError(TDateOnError onError) { Store(DateOnError_, onError); }
    TcxInputKind InputKind() const { return InputKind_; }
    void SetInputKind(TcxInputKind kind);
    bool SaveTime() const { return SaveTime_; } // of a value whose date is edited
    void SetSaveTime(bool save) { Store(SaveTime_, save); }
    bool ShowTime() const { return ShowTime_; } // while it isn't edited
    void SetShowTime(bool show) { Store(ShowTime_, show); }

    TVariant TextToEditValue(const QString& text) const; // Null for what is no date

    int FormatSupport() const override { return fsDisplay | fsEditing; }
    bool ReadsFreeText() const override { return true; }
    std::optional<TcxShownText> Write(const TcxWriting& writing) const override;
    bool UsesTextForState(bool focused) const override { return UsesDataDisplayFormat(focused); }
    bool HasNumericValue() const override { return true; }
    bool EditsValueInPopup() const override { return true; }
    void HandleFormatSettingsChange() override { UpdateEditMask(); }
    ClassOf<TcxCustomEdit> EditControlClass() const override;
    TVariant MakeDisplayValue(const TVariant& editValue, bool isEditing) const override;
    bool IsEditValueValid(const TVariant& editValue, bool isEditing) const override;
    bool NormalizeEditValue(TVariant& value, bool isEditing) const override;
    void CheckDisplayValue(TVariant& displayValue, QString& errorText, bool& error,
                           TcxCustomEdit& edit) const override;

protected:
    void AssignSettings(const TcxCustomEditProperties& source) override;
    void ResetSettings() override;
    bool IsWhole(const QString& text) const override;

private:
    void UpdateEditMask();
    QString EditedText(TDateTime moment) const;
    std::optional<TcxShownText> WriteTime(const TcxWriting& writing, bool hasPlaces) const;
    std::optional<TcxShownText> WriteDigits(const TcxWriting& writing) const;
    bool IsInRange(TDateTime date) const { return date >= MinValue() && date <= MaxValue(); }

    std::optional<TDateButtons> DateButtons_;
    TDateOnError DateOnError_ = deNoChange;
    TcxInputKind InputKind_ = ikRegExpr;
    bool SaveTime_ = true;
    bool ShowTime_ = true;
};
