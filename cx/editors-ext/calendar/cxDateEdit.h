#pragma once

#include "cxCalendar.h"
#include "cxDateEditProperties.h"
#include "cxEditOf.h"
#include "cxPopupEdit.h"
#include "cxWrittenMoments.h"

class TcxDateEdit;

// The calendar that drops down from an edit.
class TcxPopupCalendar : public TcxCustomCalendar {
    Q_OBJECT

public:
    using TcxCustomCalendar::Create;
    virtual void Create(TcxDateEdit* edit);
    void ShowFirst(TDateTime date); // when it opens
    void HidePopup() override;

    TNotifyEvent OnHidePopup;

protected:
    void KeyDown(int& key, TShiftState shift) override;
    void MouseMove(TShiftState shift, int x, int y) override;

private:
    TcxDateEdit* Edit_ = nullptr;
    TDateTime ShownFirst_ = NullDate; // selected without the user
};

// A date, typed or chosen in a calendar. Its time of day stays as it was.
class TcxDateEdit : public TcxEditOf<TcxCustomPopupEdit, TcxDateEditProperties> {
    Q_OBJECT
    Q_PROPERTY(TcxDateEditProperties* Properties READ PublishedProperties WRITE SetProperties)
    Q_PROPERTY(TVariant EditValue READ EditValue WRITE SetEditValue)
    Q_PROPERTY(double Date READ Date WRITE SetDate STORED false)

public:
    Q_INVOKABLE TcxDateEdit() = default;
    void Create(TComponent* owner) override;
    using TcxCustomPopupEdit::Create;

    QString Text() const override { return DisplayText(); }
    TDateTime Date() const; // or NullDate
    void SetDate(TDateTime date);
    TcxPopupCalendar* Calendar() const { return Calendar_.get(); }
    bool IsWrittenAnew() const { return IsWrittenAnew_; } // else parts of it stand in the order of the region

    TVariant DisplayToEditValue(const TVariant& displayValue) const override;
    void SyncDisplayWithEditValue() override;
    void KeepTimeOf(TDateTime moment); // for the dates that are entered from now on

protected:
    void Destroy() override;

    Owned<TcxCustomEditPopupWindow> CreatePopupWindow() override;
    TControl* PopupControl() override { return Calendar_.get(); }
    void DisplayPopup() override;
    void HandlePropertiesChange() override;
    void DoSetEditValue(const TVariant& value) override;
    bool IsValidChar(QChar character) const override; // the mask decides
    void HandleKeyPress(QChar& key) override;

private:
    std::optional<TcxWrittenDate> TypedDate() const;
    TDateTime SeenDate() const; // as soon as what is typed is one
    TDateTime WithKeptTime(TDateTime date) const;
    void ClampValueToRange();
    void AcceptCalendarDate();

    Owned<TcxPopupCalendar> Calendar_;
    TDateTime SavedTime_ = 0;
    bool IsWrittenAnew_ = false;
};
