#pragma once

#include "cxComboBox.h"

#include <functional>

// Something that the user can choose, and the number by which the program knows it.
struct TcxFilterChoice {
    QString Text;
    int Number = 0;
};
using TcxFilterChoices = std::vector<TcxFilterChoice>;

// The list that drops down where a text of the filter builder stands, to put another in its place.
class TcxFilterChoiceList {
public:
    explicit TcxFilterChoiceList(TcxControl& host) : Host_(host) {}

    // The answer is called when the list has closed, also when nothing else was chosen.
    using TAnswer = std::function<void(int number)>;
    void Open(const TRect& bounds, TFont& font, const TcxFilterChoices& choices, int current, TAnswer answer);
    void Close() { Hide(); }
    bool IsOpen() const { return Box_ && Box_->Visible(); }
    bool Focused() const { return IsOpen() && Box_->Focused(); }

private:
    void MakeBox();
    void HandleClose();
    void Hide();

    TcxControl& Host_;
    Owned<TcxComboBox> Box_; // made when it is first needed
    TcxFilterChoices Choices_;
    TAnswer Answer_;
};
