#include "RandomWalk.h"

#include "Input.h"
#include "ScriptDesktop.h"

#include <gtest/gtest.h>

#include <numeric>

int TRandomWalk::Outside(const char* name, int otherwise) {
    return qEnvironmentVariableIsSet(name) ? qEnvironmentVariableIntValue(name) : otherwise;
}

void TRandomWalk::Tell(const QString& text) {
    static const bool shown = qEnvironmentVariableIsSet("SHOW_WALKS");
    if (shown)
        fprintf(stderr, "%s\n", qPrintable(text));
}

TRandomWalk::TRandomWalk(int number)
    : Any_(number), Number_(number), Answers_(int(desktop.MessageBoxes.size())),
      Colors_(desktop.ColorDialogs) {}

void TRandomWalk::RunMany(int count, std::vector<int> known, const TMake& make) {
    const TSilentErrors silent;
    std::vector<int> numbers(size_t(Outside("WALKS", count)), 0);
    std::iota(numbers.begin(), numbers.end(), Outside("FIRST", 0));
    if (!qEnvironmentVariableIsSet("WALKS"))
        numbers.insert(numbers.end(), known.begin(), known.end());
    for (const int number : numbers) {
        SCOPED_TRACE(number);
        Tell(QString("Walk %1").arg(number));
        make(number)->Run();
    }
}

void TRandomWalk::Run() {
    const QStringList chosen = qEnvironmentVariable("STEPS").split(',', Qt::SkipEmptyParts);
    for (int step = 0; step < 20; ++step)
        if (chosen.isEmpty() || chosen.contains(QString::number(step)))
            Step(step);
    EXPECT_EQ(GetCapture(), NoWindow);
    UseUpAnswers();
}

// Chance begins anew with each step, so that a walk can do without some.
void TRandomWalk::Step(int step) {
    Any_ = TDice(Number_ * 1000 + step);
    KeepAnswersReady();
    const TDeeds& acts = Any_(3) ? Uses() : Deeds();
    const TDeed& act = acts[size_t(Any_(int(acts.size())))];
    Deed_ = &Deeds()[size_t(Any_(int(Deeds().size())))];
    EventsBefore_ = HandlersAct_ && Any_(3) ? Any_(Any_(4) ? 8 : 60) : -1;
    Tell(QString("  %1: %2").arg(step).arg(act.Name.c_str()));
    Attempt(act.Do);
    EventsBefore_ = -1;
    Attempt([] { desktop.Process(); });
    Check(std::exchange(HandlerActed_, false));
}

void TRandomWalk::React() {
    if (EventsBefore_ < 0 || EventsBefore_-- > 0)
        return;
    Tell(QString("    a handler %1").arg(Deed_->Name.c_str()));
    HandlerActed_ = true;
    Deed_->Do();
}

// Whatever opens meanwhile is closed some time, and all questions are answered.

void TRandomWalk::KeepAnswersReady() {
    while (ClosingSteps_ < 8) {
        ++ClosingSteps_;
        desktop.Then([this] {
            --ClosingSteps_;
            CloseNewest();
        });
    }
    for (; Answers_ < int(desktop.MessageBoxes.size()) + 30; ++Answers_)
        desktop.Answer(Answers_ % 4 ? IDOK : IDCANCEL);
    for (; Colors_ < desktop.ColorDialogs + 8; ++Colors_)
        desktop.AnswerColor(Colors_ % 2 ? std::optional(quint32(Colors_)) : std::nullopt);
}

void TRandomWalk::CloseNewest() {
    if (GetCapture() != NoWindow) // somebody waits for what the mouse does next
        return desktop.Release(NoWindow, desktop.PointerPlace());
    for (const HWND window : std::vector(desktop.Windows.rbegin(), desktop.Windows.rend()))
        if (WindowShown(window) && window != OwnWindow())
            return ClosingSteps_ % 2 ? desktop.Key(VK_ESCAPE) : desktop.CloseWindow(window);
}

void TRandomWalk::UseUpAnswers() {
    while (ClosingSteps_ > 0)
        desktop.Wait(1);
    while (int(desktop.MessageBoxes.size()) < Answers_)
        desktop.MessageBox("", "", 0);
    while (desktop.ColorDialogs < Colors_)
        desktop.ColorDialog(0);
}
