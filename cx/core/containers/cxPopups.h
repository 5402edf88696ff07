#pragma once

#include "Messages.h"

#include <QPointer>

#include <functional>
#include <vector>

class TcxCustomPopupWindow;

// The open drop-down windows, in the order in which they opened, and what closes them from outside. One
// object of the library, see cxCore.h.
class TcxPopups {
public:
    TcxPopups();
    ~TcxPopups();
    TcxPopups(const TcxPopups&) = delete;
    TcxPopups& operator=(const TcxPopups&) = delete;

    bool Contains(const TcxCustomPopupWindow* popup) const;
    void Add(TcxCustomPopupWindow* popup) { Shown_.push_back(popup); }
    void Remove(const TcxCustomPopupWindow* popup) { std::erase(Shown_, popup); }

    void CloseLeft(TcxCustomPopupWindow& popup); // it is no longer the active window

private:
    // Newest first. The visitor may close popups, or open them again.
    void ForEach(const std::function<void(TcxCustomPopupWindow&)>& visit);
    void CloseWhere(const std::function<bool(TcxCustomPopupWindow&)>& condition);
    void CloseFrom(size_t first); // and all that were shown later

    void SeeMessage(HWND window, const TMessage& message);
    void OwnerHidden(HWND window);
    void ProgramLeft();
    void ProgramEntered();
    void FormLeft(HWND window, HWND next);
    bool SeePress(HWND window, const TMessage& message); // true: the press is dropped
    bool CloseForPress(TcxCustomPopupWindow& popup, bool onOwner);
    bool SeeKey(const TMessage& message); // with Alt; true: the key is dropped

    std::vector<TcxCustomPopupWindow*> Shown_;
    std::vector<int> Hooks_;
    bool ClosingForPress_ = false;
    struct {
        QPointer<TcxCustomPopupWindow> Popup;
        qint64 Time = 0;
    } LeftForOwner_; // the last one that closed because its owner's form became active
};
