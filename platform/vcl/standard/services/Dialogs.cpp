#include "Dialogs.h"

bool TOpenDialog::Execute() {
    const TFileDialogRequest request{
        .Kind = Kind(),
        .Title = Title,
        .FileName = FileName,
        .InitialDir = InitialDir,
        .DefaultExt = DefaultExt,
        .Filter = Filter,
        .FilterIndex = FilterIndex,
        .OverwritePrompt = Options.testFlag(ofOverwritePrompt),
        .PathMustExist = Options.testFlag(ofPathMustExist),
        .FileMustExist = Options.testFlag(ofFileMustExist),
        .AllowMultiSelect = Options.testFlag(ofAllowMultiSelect),
    };
    const DestroyGuard guard(this);
    const TFileDialogAnswer answer = Desktop().FileDialog(request);
    if (guard.Fired() || answer.Files.isEmpty())
        return false;
    Files_ = answer.Files;
    FileName = Files_.first();
    FilterIndex = answer.FilterIndex;
    return true;
}

bool TColorDialog::Execute() {
    const DestroyGuard guard(this);
    const std::optional<quint32> color = Desktop().ColorDialog(ColorToRGB(Color));
    if (guard.Fired() || !color)
        return false;
    Color = TColor(*color);
    return true;
}
