#pragma once

#include "Forms.h"

class TcxLookAndFeel;

// A dialog that is made of a text, like those of the program, but comes with the library.
class TcxFormOfText : public TForm {
    Q_OBJECT

protected:
    using TForm::Create;
    void Create(const QString& text);                    // whose captions and hints can be replaced
    void FollowLookAndFeel(TcxLookAndFeel* lookAndFeel); // with all controls; null: that of the program
};
