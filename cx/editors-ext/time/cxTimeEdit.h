#pragma once

#include "cxEditOf.h"
#include "cxSpinEdit.h"

namespace cxTimeEdits {
Q_NAMESPACE

enum TcxTimeEditTimeFormat { tfHourMinSec, tfHourMin, tfHour };
Q_ENUM_NS(TcxTimeEditTimeFormat)
} // namespace cxTimeEdits
using namespace cxTimeEdits;

// The settings of editors for the time of day.
class TcxTimeEditProperties : public TcxCustomSpinEditProperties {
    Q_OBJECT
    Q_PROPERTY(bool ShowDate READ ShowDate WRITE SetShowDate)
    Q_PROPERTY(cxTimeEdits::TcxTimeEditTimeFormat TimeFormat READ TimeFormat WRITE SetTimeFormat)
    Q_PROPERTY(bool Use24HourFormat READ Use24HourFormat WRITE SetUse24HourFormat)

public:
    Q_INVOKABLE TcxTimeEditProperties() = default;
    using TcxCustomSpinEditProperties::Create;
    void Create(TPersistent* owner) override;
    bool StoresProperty(const QByteArray& name) const override;

    bool ShowDate() const { return ShowDate_; } // before the time, while it isn't edited
    void SetShowDate(bool show) { Store(ShowDate_, show); }
    TcxTimeEditTimeFormat TimeFormat() const { return TimeFormat_; }
    void SetTimeFormat(TcxTimeEditTimeFormat format);
    bool Use24HourFormat() const { return Use24HourFormat_; }
    void SetUse24HourFormat(bool use);

    QString TimeText(TDateTime time) const; // as it is edited: each place of the mask has its character
    int DigitCount() const;                 // the places before those for AM or PM
    bool ReadTime(const QString& text, TDateTime& time) const;
    TDateTime MomentOf(const TVariant& value) const; // 0 for what is none

    bool LimitsSpinToRange() const override { return false; }
    bool ChecksValueRange() const override { return false; }
    bool KeepsSelectionOnSpin() const override { return true; }
    bool HasNumericValue() const override { return false; }
    int FormatSupport() const override { return fsDisplay | fsEditing; }
    bool ReadsFreeText() const override { return true; }
    std::optional<TcxShownText> Write(const TcxWriting& writing) const override;
    bool UsesTextForState(bool focused) const override { return UsesDataDisplayFormat(focused); }
    TVariant BlankEditValue() const override { return TimeText(0); }
    void HandleFormatSettingsChange() override { UpdateEditMask(); }
    ClassOf<TcxCustomEdit> EditControlClass() const override;
    TVariant MakeDisplayValue(const TVariant& editValue, bool isEditing) const override;
    bool IsEditValueValid(const TVariant& editValue, bool isEditing) const override;
    bool NormalizeEditValue(TVariant& value, bool isEditing) const override;
    void CheckDisplayValue(TVariant& displayValue, QString& errorText, bool& error,
                           TcxCustomEdit& edit) const override;

protected:
    void AssignSettings(const TcxCustomEditProperties& source) override;
    bool IsWhole(const QString& text) const override;

private:
    void UpdateEditMask();
    QString EditPlaces() const;
    std::optional<TcxShownText> WriteParts(const TcxWriting& writing) const;
    bool ReadMoment(const QString& text, TDateTime& moment) const;
    QString DisplayTime(TDateTime moment, bool isEditing) const;

    bool ShowDate_ = false;
    TcxTimeEditTimeFormat TimeFormat_ = tfHourMinSec;
    bool Use24HourFormat_ = true;
};

// A time of day. Steps change the part at the caret, and the date of the value stays.
class TcxTimeEdit : public TcxEditOf<TcxCustomSpinEdit, TcxTimeEditProperties> {
    Q_OBJECT
    Q_PROPERTY(TcxTimeEditProperties* Properties READ PublishedProperties WRITE SetProperties)
    Q_PROPERTY(TVariant EditValue READ EditValue WRITE SetEditValue)
    Q_PROPERTY(double Time READ Time WRITE SetTime STORED false)

public:
    Q_INVOKABLE TcxTimeEdit() = default;

    QString Text() const override; // its zeros are no blanks
    TDateTime Time() const;
    void SetTime(TDateTime time);
    void ClearValue() override { SetTime(0); }

    TVariant Value() const override; // in seconds
    void SetValue(const TVariant& seconds) override;
    bool DoSpinStep(int direction) override;
    void DeleteSelection() override;
    TVariant DisplayToEditValue(const TVariant& displayValue) const override;

protected:
    TVariant StepFor(int direction) const override;
    QString ValueToText(const TVariant& seconds) const override;
    void EraseBack(QChar& backspace) override;

private:
    enum class TPart { Hour, Minute, Second, HalfOfDay };
    TPart CurrentPart() const;
    bool DeletesAll() const;
    bool MayBeNull() const;
    bool TakeFreeText();
    void SelectPart(TPart part);
    TDateTime OnItsDate(TDateTime time) const;
};
