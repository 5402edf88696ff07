#pragma once

#include "Dice.h"
#include "Forms.h"
#include "Handlers.h"

// A user and a program do anything with a form, and in one of its events a handler does something unkind.
// What is touched after its death is seen by the sanitizers. To see more, from the environment:
//
//     FIRST=500 WALKS=1000           a thousand walks from number 500
//     KIND=2                         all with the same kind of stage, by its number
//     HANDLERS=0                     the program does unkind things only of its own accord
//     SHOW_WALKS=1                   tells each step before it is made
//     FIRST=512 WALKS=1 STEPS=3,9    one walk with these steps alone
class TRandomWalk {
public:
    explicit TRandomWalk(int number);
    virtual ~TRandomWalk() = default;
    TRandomWalk(const TRandomWalk&) = delete;
    TRandomWalk& operator=(const TRandomWalk&) = delete;

    // So many, and those that once hung or crashed.
    using TMake = std::function<std::unique_ptr<TRandomWalk>(int number)>;
    static void RunMany(int count, std::vector<int> known, const TMake& make);

protected:
    int KindOf(int count) { return Outside("KIND", Any_(count)); }
    void React();            // in each event of the stage
    void KeepAnswersReady(); // for what may open

    virtual const TDeeds& Uses() const = 0;  // what the user does
    virtual const TDeeds& Deeds() const = 0; // what the program does, of its own accord or in an event
    virtual HWND OwnWindow() const = 0;      // that stays open
    // After each step. A handler has done something: it may have left a picture half painted.
    virtual void Check(bool handlerActed) { Q_UNUSED(handlerActed) }

    // What every user does

    TPoint AnyPoint() { return {100 + Any_(400), 100 + Any_(300)}; } // on the screen
    TShiftState AnyShift() { return Any_(5) ? TShiftState() : TShiftState(ssCtrl); }

    TDice Any_;

private:
    static int Outside(const char* name, int otherwise);
    static void Tell(const QString& text);

    void Run();
    void Step(int step);
    void CloseNewest();
    void UseUpAnswers();

    const bool HandlersAct_ = Outside("HANDLERS", 1);
    const int Number_;
    const TDeed* Deed_ = nullptr;
    int EventsBefore_ = -1; // the handler acts; below 0: it never does
    bool HandlerActed_ = false;
    int ClosingSteps_ = 0;
    int Answers_; // given so far, and those before the walk
    int Colors_;  // the same
};
