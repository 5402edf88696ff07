#include "PageControlSheet.h"

#include "cxPCPaintersFactory.h"

namespace {

constexpr int SideCount = 4;

void DrawImages(TImageList& images) {
    const auto picture = NewOwned<TBitmap>();
    picture->SetSize(images.Width() * 3, images.Height());
    TCanvas& canvas = picture->Canvas();
    canvas.Brush.SetColor(clFuchsia);
    canvas.FillRect({0, 0, picture->Width(), picture->Height()});
    int x = 0;
    for (const TColor color : {clNavy, clGreen, clMaroon}) {
        canvas.Brush.SetColor(color);
        canvas.Polygon({{x + 2, 2}, {x + 13, 2}, {x + 2, 13}});
        x += images.Width();
    }
    images.AddMasked(*picture, clFuchsia);
}

} // namespace

void TPageControlSheet::Create(TComponent* owner) {
    TCustomControl::Create(owner);
    Images_ = New<TImageList>(this);
    DrawImages(*Images_);
    const TcxPCPaintersFactory& factory = PaintersFactory();
    for (int style = 0; style <= factory.Count(); ++style)
        for (int side = 0; side < SideCount; ++side) {
            const bool isNative = style == factory.Count();
            TcxPageControl* pages = New<TcxPageControl>(this);
            pages->SetParent(this);
            pages->LookAndFeel()->SetNativeStyle(isNative);
            pages->SetStyle(isNative ? 1 : factory.PainterClass(style).StyleID);
            pages->SetTabPosition(TcxTabPosition(side));
            PageControls_.push_back(pages);
        }
    SetBounds(0, 0, 900, 970);
    SetColor(clBtnFace);
}

void TPageControlSheet::Resize() {
    constexpr int space = 12;
    TCustomControl::Resize();
    const int rows = int(PageControls_.size()) / SideCount;
    for (int i = 0; i < rows * SideCount; ++i) {
        const int width = (Width() - space) / SideCount;
        const int height = (Height() - space) / rows;
        PageControls_[size_t(i)]->SetBounds(space + i % SideCount * width, space + i / SideCount * height,
                                            width - space, height - space);
    }
}

void TPageControlSheet::Arrange(TArrangement arrangement) {
    static const QStringList few{"&General", "Players", "Blinds"};
    static const QStringList many{"&General", "Players", "Blinds", "Sounds", "History", "&Log"};
    for (TcxPageControl* pages : PageControls_) {
        while (pages->PageCount() > 0)
            Free(pages->Pages(0));
        pages->SetImages(arrangement == OneLine ? nullptr : Images_);
        pages->SetOptions(arrangement == Scrolled ? TcxPCOptions(pcoGoDialog) : TcxPCOptions());
        pages->SetMultiLine(arrangement == Rows);
        pages->SetRotate(arrangement == Turned);
        for (const QString& caption : arrangement == OneLine || arrangement == Turned ? few : many) {
            TcxTabSheet* page = New<TcxTabSheet>(this);
            page->SetCaption(caption);
            page->SetImageIndex(pages->PageCount() % 4);
            page->SetPageControl(pages);
        }
        pages->Pages(2)->SetEnabled(false);
        pages->SetActivePage(pages->Pages(1));
    }
}
