#include "DropDownPictures.h"

#include "Database.h"
#include "DbTables.h"
#include "EditorSheet.h"
#include "MessageQueue.h"
#include "Metrics.h"
#include "Overlays.h"
#include "cxBlobEdit.h"
#include "cxBlobGlyphs.h"
#include "cxCalcEdit.h"
#include "cxColorComboBox.h"
#include "cxComboBox.h"
#include "cxDBLookupComboBox.h"
#include "cxDateEdit.h"
#include "cxImageComboBox.h"
#include "cxListBox.h"
#include "cxPopupEdit.h"

#include <QPainter>

namespace {

constexpr TSize CellSize{260, 260};

struct TLook {
    TcxLookAndFeelKind Kind;
    bool Native;
    TcxEditBorderStyle Border;
};
constexpr TLook Looks[] = {{lfUltraFlat, false, ebsUltraFlat},
                           {lfFlat, false, ebsFlat},
                           {lfStandard, false, ebs3D},
                           {lfUltraFlat, true, ebsSingle}};

// An edit and its open window, at a place of the screen.
QImage PaintOpen(TcxCustomDropDownEdit& edit, const TLook& look, bool above) {
    const Owned<TForm> form = NewOwned<TForm>(nullptr);
    form->SetPosition(poDesigned);
    form->SetBorderStyle(Forms::bsNone);
    const int bottom = Metrics().Monitors[0].WorkArea.Bottom;
    form->SetBounds(200, above ? bottom - 40 : 200, 200, 40);
    edit.Style()->LookAndFeel()->SetKind(look.Kind);
    edit.Style()->LookAndFeel()->SetNativeStyle(look.Native);
    edit.Style()->SetBorderStyle(look.Border);
    edit.SetParent(form.get());
    edit.SetBounds(10, 9, 180, edit.Height());
    form->Show();
    edit.SetFocus();
    TcxCustomEditPopupWindow& popup = *edit.PopupWindow();
    popup.RunsModalLoop = false;
    edit.ShowPopup();
    DispatchWaitingMessages();
    form->Update();
    popup.Update();
    const TRect around = form->BoundsRect().United(popup.BoundsRect());
    QImage picture(around.Width(), around.Height(), QImage::Format_ARGB32_Premultiplied);
    picture.fill(Qt::transparent);
    QPainter painter(&picture);
    for (TForm* window : {form.get(), static_cast<TForm*>(&popup)}) {
        const TPoint place = window->BoundsRect().TopLeft() - around.TopLeft();
        if (const auto region = WindowRegion(window->Handle()))
            painter.setClipRegion(region->translated(place));
        painter.drawImage(place, ComposedPicture(window->Handle()));
    }
    edit.ClosePopup(/*accept*/ false);
    edit.SetParent(nullptr);
    return picture;
}

QImage PaintCombo(const TLook& look, bool sizeable, bool shadow, bool above) {
    const Owned<TcxComboBox> edit = NewOwned<TcxComboBox>(nullptr);
    for (int i = 1; i <= 12; ++i)
        edit->Properties()->Items()->Add(QString("Player %1").arg(i));
    edit->SetText("Player 3");
    edit->Properties()->SetPopupSizeable(sizeable);
    edit->Style()->SetShadow(shadow);
    if (sizeable)
        edit->Properties()->SetDropDownListStyle(lsFixedList);
    return PaintOpen(*edit, look, above);
}

QImage PaintPopupEdit(const TLook& look) {
    const Owned<TcxListBox> list = NewOwned<TcxListBox>(nullptr);
    list->SetBounds(0, 0, 200, 120);
    list->Items()->AddStrings({"Any control", "of the form"});
    const Owned<TcxPopupEdit> edit = NewOwned<TcxPopupEdit>(nullptr);
    edit->Properties()->SetPopupControl(list.get());
    edit->Properties()->SetPopupSysPanelStyle(true);
    edit->Properties()->SetPopupClientEdge(true);
    edit->SetText("A panel");
    return PaintOpen(*edit, look, /*above*/ false);
}

QImage PaintLookup(const TLook& look) {
    const Owned<TDatabase> base = NewOwned<TDatabase>(nullptr);
    base->Open(":memory:");
    base->Execute(
        "CREATE TABLE towns (id INTEGER PRIMARY KEY, name VARCHAR(9), land VARCHAR(9), seats INTEGER);"
        "INSERT INTO towns (name, land, seats) VALUES ('Bergen', 'Norway', 6), ('Bremen', 'Germany', 9),"
        "('Brest', 'France', 5), ('Kiel', 'Germany', 8), ('Lodz', 'Poland', 9), ('Oslo', 'Norway', 10),"
        "('Porto', 'Portugal', 7), ('Riga', 'Latvia', 9), ('Rome', 'Italy', 10)");
    const Owned<TDbTable> towns = NewOwned<TDbTable>(nullptr);
    towns->SetDatabase(base.get());
    towns->TableName = "towns";
    towns->SetActive(true);
    const Owned<TDataSource> source = NewOwned<TDataSource>(nullptr);
    source->SetDataSet(towns.get());
    const Owned<TcxLookupComboBox> edit = NewOwned<TcxLookupComboBox>(nullptr);
    edit->Properties()->SetListSource(source.get());
    edit->Properties()->SetKeyFieldNames("id");
    edit->Properties()->SetListFieldNames("name;land;seats");
    edit->Properties()->SetPopupWidth(230);
    edit->SetEditValue(5);
    return PaintOpen(*edit, look, /*above*/ false);
}

template <class TEdit>
QImage PaintWithValue(const TLook& look, const TVariant& value) {
    const Owned<TEdit> edit = NewOwned<TEdit>(nullptr);
    edit->SetEditValue(value);
    return PaintOpen(*edit, look, /*above*/ false);
}

QImage PaintImageCombo(const TLook& look) {
    const Owned<TImageList> images = NewOwned<TImageList>(nullptr);
    images->SetSize(BlobGlyphs().Width(), BlobGlyphs().Height());
    const Owned<TcxImageComboBox> edit = NewOwned<TcxImageComboBox>(nullptr);
    edit->Properties()->SetImages(images.get());
    for (const char* name : {"Data", "Text", "Picture", "Object"}) {
        const Owned<TBitmap> bitmap = NewOwned<TBitmap>();
        bitmap->SetImage(BlobGlyphs().Image(2 * images->Count() + 1));
        images->Add(*bitmap);
        auto* item = static_cast<TcxImageComboBoxItem*>(edit->Properties()->Items()->Add());
        item->SetDescription(name);
        item->SetValue(name);
    }
    edit->SetEditValue("Picture");
    return PaintOpen(*edit, look, /*above*/ false);
}

QImage PaintBlob(const TLook& look, TcxBlobEditKind kind, const TVariant& value) {
    const Owned<TcxCustomBlobEdit> edit = NewOwned<TcxCustomBlobEdit>(nullptr);
    edit->Properties()->SetBlobEditKind(kind);
    edit->SetEditValue(value);
    return PaintOpen(*edit, look, /*above*/ kind == bekPict);
}

QImage PaintColorCombo(const TLook& look) {
    const Owned<TcxColorComboBox> edit = NewOwned<TcxColorComboBox>(nullptr);
    edit->Properties()->PrepareList = cxplX11;
    edit->Properties()->SetNamingConvention(cxncX11);
    edit->Properties()->SetPrepareInfo({});
    edit->Properties()->SetAllowSelectColor(true);
    edit->Properties()->AddMRUColor(clLime);
    edit->Properties()->AddMRUColor(clRed);
    edit->SetColorValue(clLime);
    return PaintOpen(*edit, look, /*above*/ false);
}

} // namespace

QImage PaintDropDowns() {
    QImage sheet(12 * CellSize.Width, int(std::size(Looks)) * CellSize.Height, QImage::Format_RGB32);
    sheet.fill(QColor(190, 205, 190));
    QPainter painter(&sheet);
    int top = 10;
    for (const TLook& look : Looks) {
        int left = 10;
        for (const QImage& picture :
             {PaintCombo(look, false, false, false), PaintCombo(look, true, false, false),
              PaintCombo(look, false, true, false), PaintCombo(look, true, true, true), PaintPopupEdit(look),
              PaintLookup(look), PaintWithValue<TcxCalcEdit>(look, 1234.5),
              PaintWithValue<TcxDateEdit>(look, TVariant::Date(EncodeDate(2024, 5, 17))),
              PaintImageCombo(look), PaintColorCombo(look),
              PaintBlob(look, bekMemo, "A text of\r\nseveral lines"),
              PaintBlob(look, bekPict, SamplePicture())}) {
            painter.drawImage(left, top, picture);
            left += CellSize.Width;
        }
        top += CellSize.Height;
    }
    return sheet;
}
