#include "LabelSheet.h"

#include "Bitmap.h"
#include "Buttons.h"
#include "cxLabel.h"

static constexpr int ColumnWidth = 120;
static constexpr int RowHeight = 42;

void TLabelSheet::Create(TComponent* owner) {
    TCustomControl::Create(owner);
    SetColor(clBtnFace);
    SetBounds(0, 0, 8 * ColumnWidth + 10, 560);

    // A row for each effect, a column for each direction.
    for (const TcxLabelEffect effect : {cxleFun, cxleExtrude, cxleCool})
        for (int orientation = cxoLeft; orientation <= cxoRightBottom; ++orientation) {
            TcxLabel* label = Add(orientation, effect - cxleFun, "Full house");
            label->Properties()->SetLabelEffect(effect);
            label->Properties()->SetOrientation(TcxLabelOrientation(orientation));
            label->Properties()->SetDepth(5);
        }

    for (int column = 0; column < 8; ++column) {
        TcxLabel* label = Add(column, 3, "&Raise", column < 4 ? 8 : 18);
        label->Properties()->SetLabelStyle(TcxLabelStyle(column % 4));
        if (column == 7)
            label->Style()->Font()->SetColor(clMaroon);
    }

    Texture_ = NewOwned<TBitmap>();
    QImage stripes(8, 8, QImage::Format_RGB32);
    for (int y = 0; y < 8; ++y)
        for (int x = 0; x < 8; ++x)
            stripes.setPixel(x, y, (x + y) % 8 < 4 ? qRgb(200, 0, 0) : qRgb(0, 0, 160));
    Texture_->SetImage(stripes);
    for (int column = 0; column < 2; ++column) {
        TcxLabel* label = Add(column * 2, 4, "Texture", 24);
        label->Properties()->SetGlyph(Texture_.get());
        label->Properties()->SetLabelStyle(column == 0 ? cxlsNormal : cxlsOutLine);
    }
    Add(4, 4, "Disabled")->SetEnabled(false);
    auto* button = New<TButton>(this);
    button->SetBounds(5 * ColumnWidth + 40, 4 * RowHeight + 20, 90, 25);
    button->SetText("Behind");
    button->SetParent(this);
    Add(5, 4, "Transparent", 16)->Properties()->SetTransparent(true);

    int column = 0;
    for (const int angle : {30, 45, 90, 135, 180, 270, -30, 10}) {
        TcxLabel* label = Add(column++, 5, "Showdown", 12);
        label->Properties()->SetAngle(angle);
        if (angle == 10) {
            label->Properties()->SetLabelEffect(cxleExtrude);
            label->Properties()->SetDepth(4);
        }
    }

    // All nine places in a fixed size, the last with two lines.
    for (int i = 0; i < 9; ++i) {
        TcxLabel* label = Add(i % 3 * 2, 0, i == 8 ? "Two pairs and a rather long text" : "Flush", 10);
        label->SetAutoSize(false);
        label->SetBounds(10 + i % 3 * 160, 370 + i / 3 * 60, 150, 50);
        label->SetColor(clCream);
        label->Properties()->Alignment()->SetHorz(TAlignment(i % 3));
        label->Properties()->Alignment()->SetVert(TcxEditVertAlignment(i / 3));
        label->Properties()->SetWordWrap(i == 8);
        label->Properties()->SetLabelStyle(i % 2 ? cxlsRaised : cxlsNormal);
    }
}

TcxLabel* TLabelSheet::Add(int column, int row, const QString& caption, int fontSize) {
    auto* label = New<TcxLabel>(this);
    label->SetBounds(10 + column * ColumnWidth, 10 + row * RowHeight, 100, 30);
    label->SetParent(this);
    label->Style()->Font()->SetSize(fontSize);
    label->SetText(caption);
    return label;
}

void TLabelSheet::Paint() {
    Canvas().Pen.Color = clSkyBlue;
    for (int y = 4 * RowHeight; y < 5 * RowHeight; y += 6) {
        Canvas().MoveTo(5 * ColumnWidth, y);
        Canvas().LineTo(Width(), y);
    }
}
