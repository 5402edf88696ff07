#include "cxCalculation.h"

#include "Numbers.h"
#include "Regional.h"
#include "cxClasses.h"
#include "cxWrittenNumbers.h"

#include <cmath>

QString CalculatorErrorText() {
    static constexpr TcxResourceString text{u"Error"};
    return ResolveResourceString(text);
}

static bool IsOperator(TcxCalcButton button) {
    return button >= cbDivide && button <= cbAdd;
}

// Not finite when it can't be done.
static double Calculate(double left, TcxCalcButton operation, double right) {
    return operation == cbAdd        ? left + right
           : operation == cbSubtract ? left - right
           : operation == cbMultiply ? left * right
           : right != 0              ? left / right
                                     : INFINITY;
}

bool TcxCalculation::HasFailed() const {
    return Display == CalculatorErrorText();
}

TcxCalculation::TOutcome TcxCalculation::Press(TcxCalcButton button) {
    if (HasFailed() && button != cbClear && button != cbClearEntry)
        return Fail();
    if (button >= cbDigits && button < cbSign)
        return AddDigit(button - cbDigits);
    switch (button) {
    case cbBack:
        RemoveDigit();
        return TOutcome::Done;
    case cbClear:
    case cbClearEntry:
        State_ = TState::Result;
        Pending_ = cbEqual;
        return Show(0);
    case cbMemoryClear:
        Memory_ = 0;
        return TOutcome::Done;
    case cbMemoryRecall:
        State_ = TState::Entering;
        return Show(Memory_);
    case cbMemoryStore:
        return Remember(Value());
    case cbMemoryAdd:
        return Remember(Memory_ + Value());
    case cbSign:
        return Show(Value() == 0 ? 0 : -Value());
    case cbDecimal:
        BeginNumber();
        if (!Display.contains(Regional().DecimalSeparator))
            Display += Regional().DecimalSeparator;
        return TOutcome::Done;
    case cbSqrt:
    case cbReciprocal:
        return Transform(button);
    case cbDivide:
    case cbMultiply:
    case cbSubtract:
    case cbAdd:
    case cbPercent:
    case cbEqual:
        return Operate(button);
    case cbDigits:
    case cbNone:
        break;
    }
    return TOutcome::Done;
}

// Typing

void TcxCalculation::BeginNumber() {
    if (State_ == TState::Result)
        Display = "0";
    State_ = TState::Entering;
}

TcxCalculation::TOutcome TcxCalculation::AddDigit(int digit) {
    BeginNumber();
    if (Display == "0")
        Display.clear();
    if (Display.size() >= std::max(Precision, 2) + Display.contains('-'))
        return TOutcome::Refused;
    Display += QString::number(digit);
    return TOutcome::Done;
}

void TcxCalculation::SeparateThousands() {
    if (HasFailed())
        return;
    BeginNumber();
    if (const QString separated = Display + Regional().ThousandSeparator; DecimalsOfBegunNumber(separated))
        Display = separated;
}

void TcxCalculation::RemoveDigit() {
    BeginNumber();
    Display.chop(1);
    if (Display.isEmpty() || Display == "-")
        Display = "0";
}

void TcxCalculation::Enter(double value) {
    State_ = TState::Entering;
    Show(value);
}

void TcxCalculation::Restart() {
    if (HasFailed())
        Display = "0";
    State_ = TState::Result;
    Pending_ = cbEqual;
    Memory_ = 0;
}

// Calculating

bool TcxCalculation::IsUnfinished() const {
    return State_ == TState::Entering && IsOperator(Pending_);
}

double TcxCalculation::Value() const {
    const auto number = ReadWrittenNumber(Display);
    return number ? number->Value.ToDouble() : 0;
}

TcxCalculation::TOutcome TcxCalculation::Show(double value) {
    if (!std::isfinite(value))
        return Fail();
    Display = FloatToStrF(value, TFloatFormat::General, std::max(Precision, 2), 0);
    return TOutcome::Done;
}

TcxCalculation::TOutcome TcxCalculation::Fail() {
    State_ = TState::Result;
    Display = CalculatorErrorText();
    return TOutcome::Failed;
}

TcxCalculation::TOutcome TcxCalculation::Remember(double value) {
    if (!std::isfinite(value))
        return Fail();
    State_ = TState::Result;
    Memory_ = value;
    return TOutcome::Done;
}

// The result serves as the second number of an operator that waits.
TcxCalculation::TOutcome TcxCalculation::Transform(TcxCalcButton button) {
    State_ = IsOperator(Pending_) ? TState::Entering : TState::Result;
    return Show(button == cbSqrt ? std::sqrt(Value()) : Calculate(1, cbDivide, Value()));
}

TcxCalculation::TOutcome TcxCalculation::Operate(TcxCalcButton button) {
    if (IsUnfinished()) {
        double number = Value();
        if (button == cbPercent) // added and subtracted as a part of the first number
            number *= (Pending_ == cbAdd || Pending_ == cbSubtract ? Operand_ : 1) / 100;
        if (Show(Calculate(Operand_, Pending_, number)) == TOutcome::Failed)
            return TOutcome::Failed;
    }
    State_ = TState::Result;
    Pending_ = button;
    Operand_ = Value();
    return TOutcome::Done;
}
