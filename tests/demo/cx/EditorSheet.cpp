#include "EditorSheet.h"

#include "cxComboBox.h"
#include "cxControlRoutines.h"
#include "cxListBox.h"
#include "cxPopupEdit.h"

namespace {

constexpr int LabelWidth = 150;
constexpr int ColumnWidth = 165;
constexpr int EditWidth = 150;
constexpr int RowHeight = 29;
constexpr int TallRow = 84;
constexpr int FirstRow = 28;

struct TLook {
    const char* Name;
    TcxLookAndFeelKind Kind;
    bool Native;
};
constexpr TLook Looks[] = {{"Ultra-flat", lfUltraFlat, false},
                           {"Flat", lfFlat, false},
                           {"Standard", lfStandard, false},
                           {"Native", lfUltraFlat, true}};

// What a kind has to show. Others show a number, which most can.
TVariant SampleOf(const QString& kind) {
    if (kind == "TcxCheckBoxProperties")
        return true;
    if (kind == "TcxRadioGroupProperties" || kind == "TcxImageComboBoxProperties")
        return "No Limit";
    if (kind == "TcxMemoProperties")
        return "A memo has many lines.\r\nThe second one is long enough to be wrapped.\r\nThird\r\nFourth";
    if (kind == "TcxDateEditProperties" || kind == "TcxTimeEditProperties")
        return TVariant::Date(EncodeDate(2024, 5, 17) + EncodeTime(14, 30, 0, 0));
    if (kind == "TcxImageProperties")
        return SamplePicture();
    if (kind == "TcxBlobEditProperties")
        return "A memo";
    if (kind == "TcxColorComboBoxProperties")
        return int(clLime);
    if (kind == "TcxHyperLinkEditProperties")
        return "https://www.example.com";
    return 42;
}

bool IsTall(const QString& kind) {
    return kind == "TcxImageProperties" || kind == "TcxMemoProperties" || kind == "TcxRadioGroupProperties";
}

// Settings that only some kinds have.
void Prepare(TcxCustomEditProperties& properties) {
    properties.setProperty("ScrollBars", int(ssVertical));
    properties.setProperty("Caption", "&Caption");
    if (properties.setProperty("PrepareInfo", ""))
        return;
    if (auto* items = qobject_cast<TCollection*>(properties.property("Items").value<QObject*>()))
        for (const char* caption : {"Limit", "No Limit"}) {
            TCollectionItem* item = items->Add();
            item->setProperty("Caption", caption);
            if (item->setProperty("Description", caption))
                item->setProperty("Value", QVariant::fromValue(TVariant(caption)));
        }
}

// Walks down the kinds, with a row for each.
void ForEachKind(const std::function<void(ClassOf<TcxCustomEditProperties>, int top, int height)>& visit) {
    int top = FirstRow;
    for (int i = 0; i < RegisteredEditProperties().Count(); ++i) {
        const auto kind = RegisteredEditProperties().ClassAt(i);
        const int height = IsTall(kind.Name()) ? TallRow : RowHeight;
        visit(kind, top, height);
        top += height;
    }
}

void PaintLabel(TcxCanvas& canvas, int left, int top, const QString& text) {
    const Owned<TFont> font = NewOwned<TFont>(); // a cell may have left its own
    canvas.ReplaceFont(*font);
    canvas.WrappedBrush().SetStyle(bsClear);
    canvas.PaintText(text, TRect::Bounds(left, top, ColumnWidth, 21), tfVCenter | tfSingleLine);
    canvas.WrappedBrush().SetStyle(bsSolid);
}

QString ShortName(const QString& kind) {
    return kind.mid(3).chopped(10);
}

// So that there is something to see.
void FillDropDown(TcxCustomEdit& edit) {
    if (auto* popup = qobject_cast<TcxPopupEdit*>(&edit)) {
        auto* list = New<TcxListBox>(&edit);
        list->Items()->AddStrings({"Any control", "of the form"});
        popup->Properties()->SetPopupControl(list);
    } else if (auto* combo = qobject_cast<TcxComboBox*>(&edit)) {
        combo->Properties()->SetPopupSizeable(true);
        for (int i = 1; i <= 42; ++i)
            combo->Properties()->Items()->Add(QString::number(i));
    }
}

} // namespace

QByteArray SamplePicture() {
    const Owned<TBitmap> bitmap = NewOwned<TBitmap>();
    bitmap->SetSize(120, 60);
    const TRect all{0, 0, 120, 60};
    TCanvas& canvas = bitmap->Canvas();
    canvas.Brush.SetColor(clSkyBlue);
    canvas.FillRect(all);
    canvas.Brush.SetColor(clYellow);
    canvas.Ellipse({84, 8, 108, 32});
    canvas.Brush.SetColor(clGreen);
    canvas.Ellipse({-30, 34, 100, 110});
    return bitmap->SaveToBytes();
}

void TEditorSheet::Create(TComponent* owner) {
    TCustomControl::Create(owner);
    SetColor(clBtnFace);
    int bottom = 0;
    for (int i = 0; i < int(std::size(Looks)); ++i) {
        const int left = LabelWidth + i * ColumnWidth;
        ForEachKind([&](ClassOf<TcxCustomEditProperties> kind, int top, int height) {
            const Owned<TcxCustomEditProperties> properties(kind.New(nullptr));
            TcxCustomEdit* edit = properties->EditControlClass().New(this);
            edit->Style()->LookAndFeel()->SetKind(Looks[i].Kind);
            edit->Style()->LookAndFeel()->SetNativeStyle(Looks[i].Native);
            edit->SetParent(this);
            edit->SetBounds(left, top, EditWidth, height - 6);
            Prepare(*edit->OwnProperties());
            FillDropDown(*edit);
            edit->SetEditValue(SampleOf(kind.Name()));
            bottom = top + height;
        });
        auto* list = New<TcxListBox>(this);
        list->Style()->LookAndFeel()->SetKind(Looks[i].Kind);
        list->Style()->LookAndFeel()->SetNativeStyle(Looks[i].Native);
        list->SetParent(this);
        list->SetIntegralHeight(true);
        list->SetBounds(left, bottom, EditWidth, 90);
        for (int item = 1; item <= 12; ++item)
            list->Items()->Add(QString("Item %1").arg(item));
        list->SelectIndex(1);
    }
    SetBounds(0, 0, LabelWidth + int(std::size(Looks)) * ColumnWidth, bottom + 100);
}

void TEditorSheet::Paint() {
    TcxCanvas canvas(Canvas());
    for (int i = 0; i < int(std::size(Looks)); ++i)
        PaintLabel(canvas, LabelWidth + i * ColumnWidth, 4, Looks[i].Name);
    ForEachKind([&](ClassOf<TcxCustomEditProperties> kind, int top, int) {
        PaintLabel(canvas, 10, top, ShortName(kind.Name()));
    });
}

void TEditorSheet::PaintStates(TcxCanvas& canvas, TcxLookAndFeelKind look, bool native) {
    struct TState {
        const char* Name;
        bool Enabled = true;
        bool Focused = false;
        bool Hot = false;
        bool IsInplace = false;
    };
    constexpr TState states[] = {{"Normal"},
                                 {"Hot", true, false, true},
                                 {"Focused", true, true},
                                 {"Disabled", false},
                                 {"In place", true, false, false, true}};
    canvas.FillColor(TRect::Bounds(0, 0, StatesSize.Width, StatesSize.Height), clBtnFace);
    const Owned<TcxEditStyle> style = NewOwned<TcxEditStyle>(nullptr);
    style->LookAndFeel()->SetKind(look);
    style->LookAndFeel()->SetNativeStyle(native);
    for (int column = 0; column < int(std::size(states)); ++column) {
        const TState& state = states[column];
        const int left = LabelWidth + column * ColumnWidth;
        PaintLabel(canvas, left, 4, state.Name);
        ForEachKind([&](ClassOf<TcxCustomEditProperties> kind, int top, int height) {
            if (column == 0)
                PaintLabel(canvas, 10, top, ShortName(kind.Name()));
            const Owned<TcxCustomEditProperties> properties(kind.New(nullptr));
            Prepare(*properties);
            const auto data = properties->NewViewData(*style, state.IsInplace);
            data->Enabled = state.Enabled;
            data->Focused = state.Focused;
            const auto info = properties->NewViewInfo();
            const TRect bounds = TRect::Bounds(left, top, EditWidth, height - 6);
            TcxEditMouse mouse;
            if (state.Hot)
                mouse.Point = {left + 9, top + 9};
            const TcxClipScope clip(canvas);
            data->ComputeDisplayContent(canvas, SampleOf(kind.Name()), *info);
            data->ComputeViewInfo(canvas, bounds, *info, mouse);
            data->ComputeDisplayContent(canvas, SampleOf(kind.Name()), *info);
            info->RenderTo(canvas);
        });
    }
}
