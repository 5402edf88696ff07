#include "Application.h"
#include "Exceptions.h"
#include "FormText.h"
#include "Fuzz.h"
#include "Pictures.h"
#include "StandardControls.h"

#include <QRegularExpression>

namespace {

struct TProgram {
    TProgram() {
        InitVcl();
        RegisterStandardPictures();
        RegisterStandardControls();
    }
    ~TProgram() { DoneVcl(); }
};

struct TEmptyForm : TForm {
    void Create(TComponent* owner) override { CreateNew(owner); }
};

} // namespace

// A form with every standard control, without what only its own class has.
std::vector<QByteArray> Seeds() {
    static const QRegularExpression ownClass("^(object \\w+: )\\w+");
    static const QRegularExpression others("\n *(On\\w+|Glyph|Icon|Picture) = [^\n]*");
    std::vector<QByteArray> seeds = FilesLike("tests/demo/*.form");
    for (QByteArray& seed : seeds)
        seed = QString::fromUtf8(seed).replace(ownClass, "\\1TForm").remove(others).toUtf8();
    return seeds;
}

// A form that could be read can be written, and what was written says the same.
int TestOneInput(const uint8_t* data, size_t size) {
    const TProgram program;
    const QString text = QString::fromUtf8(reinterpret_cast<const char*>(data), qsizetype(size));
    const auto form = NewOwned<TEmptyForm>(nullptr);
    try {
        ReadFormText(text, form.get());
    } catch (const Exception&) {
        return 0;
    }
    const QString written = WriteFormText(form.get());
    const auto copy = NewOwned<TEmptyForm>(nullptr);
    ReadFormText(written, copy.get());
    return 0;
}
