#include "Application.h"
#include "Fuzz.h"
#include "cxCalcEdit.h"
#include "cxColorComboBox.h"
#include "cxCore.h"
#include "cxCurrencyEdit.h"
#include "cxDateEdit.h"
#include "cxImage.h"
#include "cxTimeEdit.h"

// What stands in a database, or comes from the clipboard, in editors of other kinds of values: as text, and
// as the bytes of a picture.
std::vector<QByteArray> Seeds() {
    const auto bitmap = NewOwned<TBitmap>();
    bitmap->SetSize(5, 3);
    const QByteArray picture = bitmap->SaveToBytes();
    const QByteArray header("\1\0\0\1", 4);
    const quint32 length = quint32(picture.size());
    return {picture,     header + QByteArray(reinterpret_cast<const char*>(&length), 4) + picture,
            "5/17/2024", "5/17/2024 2:30:00 PM",
            "today+3",   "23:59:59",
            "1.5E3",     "-0.25",
            "clBtnFace", "$00FF8000",
            "-16777211", "9999999999"};
}

int TestOneInput(const uint8_t* data, size_t size) {
    struct TProgram {
        TProgram() { InitVcl(); }
        ~TProgram() { DoneVcl(); }
    };
    static const TProgram program;
    const TcxCore core;
    const QByteArray bytes(reinterpret_cast<const char*>(data), qsizetype(size));
    const TVariant text = QString::fromUtf8(bytes);
    const Owned<TcxCustomEditProperties> kinds[] = {
        NewOwned<TcxDateEditProperties>(nullptr), NewOwned<TcxTimeEditProperties>(nullptr),
        NewOwned<TcxCalcEditProperties>(nullptr), NewOwned<TcxCurrencyEditProperties>(nullptr),
        NewOwned<TcxColorComboBoxProperties>(nullptr)};
    for (const Owned<TcxCustomEditProperties>& kind : kinds)
        for (const bool isEditing : {false, true})
            if (kind->IsEditValueValid(text, isEditing))
                kind->MakeDisplayValue(text, isEditing);

    const auto picture = NewOwned<TPicture>();
    for (const char* name : {"", "TBitmap", "TIcon", "TJPEGImage", "TMetafile"}) {
        TcxGraphicClassSetting setting;
        setting.SetName(name);
        LoadPictureFromValue(*picture, setting.Class, bytes);
        const TVariant value = PictureToValue(*picture);
        LoadPictureFromValue(*picture, setting.Class, value);
        Require(VariantsIdentical(PictureToValue(*picture), value), "the picture doesn't come back");
    }
    return 0;
}
