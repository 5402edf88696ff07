#include "CxDemoForm.h"

#include "Bitmap.h"
#include "LinesControl.h"
#include "PainterSheet.h"

namespace {

const struct {
    const char* Name;
    TcxPainter Painter;
} Looks[] = {
    {"Ultra-flat", &TcxUltraFlatLookAndFeelPainter::Instance()},
    {"Flat", &TcxFlatLookAndFeelPainter::Instance()},
    {"Standard", &TcxStandardLookAndFeelPainter::Instance()},
    {"Native", &TcxWinXPLookAndFeelPainter::Instance()},
};

} // namespace

void TCxDemoForm::Create(TComponent* owner) {
    CreateNew(owner);
    SetText("Custom-drawn controls");
    SetClientWidth(TPainterSheet::SheetSize.Width + 20);
    SetClientHeight(TPainterSheet::SheetSize.Height + 40);
    Pages_ = New<TPageControl>(this);
    Pages_->SetParent(this);
    Pages_->SetAlign(alClient);
    for (const auto& [name, painter] : Looks) {
        TPainterSheet* sheet = New<TPainterSheet>(this);
        sheet->Painter = painter;
        sheet->SetParent(AddPage(name));
    }
    TWinControl* scrolling = AddPage("Scrolling");
    int place = 0;
    for (const auto& [kind, native] :
         {std::pair(lfUltraFlat, false), {lfFlat, false}, {lfStandard, false}, {lfUltraFlat, true}}) {
        TLinesControl* lines = New<TLinesControl>(this);
        lines->SetBounds(12 + place % 2 * 320, 12 + place / 2 * 200, 300, 180);
        lines->LookAndFeel()->SetKind(kind);
        lines->LookAndFeel()->SetNativeStyle(native);
        lines->SetParent(scrolling);
        ++place;
    }
}

TWinControl* TCxDemoForm::AddPage(const QString& caption) {
    TTabSheet* page = New<TTabSheet>(this);
    page->SetPageControl(Pages_);
    page->SetText(caption);
    return page;
}

void TCxDemoForm::SaveLooks(const QString& folder) {
    for (const auto& [name, painter] : Looks) {
        const Owned<TPainterSheet> sheet = NewOwned<TPainterSheet>(nullptr);
        sheet->Painter = painter;
        const Owned<TBitmap> picture = NewOwned<TBitmap>();
        picture->SetSize(TPainterSheet::SheetSize.Width, TPainterSheet::SheetSize.Height);
        TcxCanvas canvas(picture->Canvas());
        sheet->PaintSheet(canvas);
        picture->Image().save(QString("%1/%2.png").arg(folder, name));
    }
}
