#pragma once

#include <QString>

enum TcxCalcButton {
    cbBack,
    cbClearEntry,
    cbClear,
    cbMemoryClear,
    cbMemoryRecall,
    cbMemoryStore,
    cbMemoryAdd,
    cbDigits, // 0 to 9
    cbSign = cbDigits + 10,
    cbDecimal,
    cbDivide,
    cbMultiply,
    cbSubtract,
    cbAdd,
    cbSqrt,
    cbPercent,
    cbReciprocal,
    cbEqual,
    cbNone
};
constexpr TcxCalcButton CalcDigit(int digit) {
    return TcxCalcButton(cbDigits + digit);
}

// A pocket calculator at work, known by the text that it shows. One operator waits for its second number, so
// 2 + 3 * 4 = gives 20.
class TcxCalculation {
public:
    QString Display;
    int Precision = 15; // most characters of a number

    enum class TOutcome { Done, Refused, Failed }; // refused: there is no room for another digit
    TOutcome Press(TcxCalcButton button);
    void Enter(double value); // as if it had been typed
    void SeparateThousands(); // where a number allows it
    void Restart();           // clears the memory, too

    bool HasMemory() const { return Memory_ != 0; }
    bool IsUnfinished() const; // all but "=" has been entered

private:
    enum class TState { Result, Entering }; // after a result the next digit begins a number
    bool HasFailed() const;
    void BeginNumber();
    TOutcome AddDigit(int digit);
    void RemoveDigit();
    TOutcome Operate(TcxCalcButton button);
    TOutcome Transform(TcxCalcButton button);
    double Value() const;
    TOutcome Show(double value);
    TOutcome Remember(double value);
    TOutcome Fail();

    TState State_ = TState::Result;
    TcxCalcButton Pending_ = cbEqual;
    double Operand_ = 0; // of the pending operator
    double Memory_ = 0;
};

QString CalculatorErrorText();
