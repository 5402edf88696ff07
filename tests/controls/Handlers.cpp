#include "Handlers.h"

#include "Guards.h"
#include "Input.h"
#include "ScriptDesktop.h"

#include <gtest/gtest.h>

void TBadHandler::Bind() {
    Armed_ = true;
    Event_.Bind([this] { Act(); });
}

void TBadHandler::Act() {
    Called_ = true;
    if (!std::exchange(Armed_, false))
        return;
    try {
        Deed_.Do();
    } catch (...) {
        ++Raised_;
        throw;
    }
}

void TryHandlers(const std::vector<THandledEvent>& events, const TDeeds& deeds,
                 const std::function<void(TBadHandler&)>& round) {
    const TSilentErrors silent;
    for (const THandledEvent& event : events)
        for (const TDeed& deed : deeds) {
            SCOPED_TRACE(deed.Name + " in " + event.Name);
            TBadHandler handler(event, deed);
            Application().OnException = [&](QObject*, const Exception&) { ++handler.ErrorsTold; };
            round(handler);
            EXPECT_TRUE(handler.Called() || handler.CanStaySilent()) << "The event never came.";
            EXPECT_EQ(GetCapture(), NoWindow);
        }
}

void Attempt(const TDo& act) {
    try {
        act();
    } catch (const Exception& error) {
        Application().HandleException(error);
    }
}

TDeeds CommonDeeds(const std::function<TControl*()>& control, const std::function<TWinControl*()>& other) {
    const auto to = [control](const char* name, void (*act)(TControl&)) {
        return TDeed{name, [control, act] {
                         if (TControl* target = control())
                             act(*target);
                     }};
    };
    return {
        to("frees it", [](TControl& target) { Free(&target); }),
        to("releases it", [](TControl& target) { ReleaseLater(&target); }),
        to("hides it", [](TControl& target) { target.Hide(); }),
        to("disables it", [](TControl& target) { target.SetEnabled(false); }),
        {"moves the focus", [other] { other()->SetFocus(); }},
        {"lets the program go on", [] { Application().ProcessMessages(); }},
        {"shows a dialog",
         [] {
             desktop.Answer(IDOK);
             Application().MessageBox("Well?", "");
         }},
        {"raises", [] { throw EInvalidOperation("No"); }},
    };
}
