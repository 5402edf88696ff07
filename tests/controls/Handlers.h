#pragma once

#include "Application.h"
#include "WinControls.h"

#include <functional>
#include <string>

using TDo = std::function<void()>;

// Does one thing in an event, whatever its arguments are.
template <class TPlace>
void ActIn(TPlace& event, const TDo& act) {
    event = [act](auto&&...) { act(); };
}

// While it lives, nobody is told what handlers raise.
class TSilentErrors {
public:
    TSilentErrors() = default;
    ~TSilentErrors() { Application().OnException = Old_; }
    TSilentErrors(const TSilentErrors&) = delete;
    TSilentErrors& operator=(const TSilentErrors&) = delete;

private:
    decltype(TApplication::OnException) Old_ =
        std::exchange(Application().OnException, [](QObject*, const Exception&) {});
};

struct THandledEvent {
    std::string Name;
    std::function<void(const TDo& act)> Bind; // to what the round has just made
};

// An event of what a variable points to, or a function answers, when the handler is bound.
template <class TPointer, class TOwner, class TPlace>
THandledEvent EventOf(const TPointer& owner, std::string name, TPlace TOwner::*event) {
    if constexpr (std::is_invocable_v<const TPointer&>) // a function may be gone by then, a variable not
        return {std::move(name), [owner, event](const TDo& act) { ActIn((*owner()).*event, act); }};
    else
        return {std::move(name), [&owner, event](const TDo& act) { ActIn((*owner).*event, act); }};
}

struct TDeed {
    std::string Name;
    TDo Do;
};
using TDeeds = std::vector<TDeed>;

// The handler of one round: it does one deed in one event, once.
class TBadHandler {
public:
    TBadHandler(const THandledEvent& event, const TDeed& deed) : Event_(event), Deed_(deed) {}

    void Bind();                    // from now on; another call makes it ready once more
    void Rest() { Armed_ = false; } // the deed isn't done any more
    bool Called() const { return Called_; }
    void MayStaySilent() { MayStaySilent_ = true; } // else a round in which it isn't called fails
    bool CanStaySilent() const { return MayStaySilent_; }
    int Raised() const { return Raised_; }

    int ErrorsTold = 0; // to the user

private:
    void Act();

    const THandledEvent& Event_;
    const TDeed& Deed_;
    bool Armed_ = false;
    bool Called_ = false;
    bool MayStaySilent_ = false;
    int Raised_ = 0;
};

// Shows that handlers may do anything: there is a round for each deed in each event. A round makes what is
// tried, binds the handler, uses what it made, and checks that the user can go on:
//
//     TryHandlers({EventOf(lamp, "OnClick", &TLamp::OnClick)}, DeedsTo(lamp, other),
//                 [&](TBadHandler& handler) {
//                     lamp = Add<TLamp>({10, 10, 50, 50});
//                     handler.Bind();
//                     desktop.Click(NoWindow, {120, 120});
//                     ...
//                 });
void TryHandlers(const std::vector<THandledEvent>& events, const TDeeds& deeds,
                 const std::function<void(TBadHandler&)>& round);

// Runs what a program does of its own accord. What is raised is told, as when a message leads to it.
void Attempt(const TDo& act);

// What every control must stand, with the control beside it that can take the focus.
TDeeds CommonDeeds(const std::function<TControl*()>& control, const std::function<TWinControl*()>& other);

// These deeds, and more of the test's own. Both variables may change from round to round.
template <class TControlPointer, class TOtherPointer>
TDeeds DeedsTo(const TControlPointer& control, const TOtherPointer& other, const TDeeds& more = {}) {
    TDeeds deeds = CommonDeeds([&control]() -> TControl* { return control; },
                               [&other]() -> TWinControl* { return other; });
    deeds.insert(deeds.end(), more.begin(), more.end());
    return deeds;
}
