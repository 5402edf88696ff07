#pragma once

#include "Forms.h"

class TcxLookAndFeel;

// A dialog whose controls are made from a text, like the forms of the program. The text is part of this
// library.
class TcxFormOfText : public TForm {
    Q_OBJECT

protected:
    using TForm::Create;
    void Create(const QString& text);                    // whose captions and hints can be replaced
    void FollowLookAndFeel(TcxLookAndFeel* lookAndFeel); // with all controls; null: that of the program
};
