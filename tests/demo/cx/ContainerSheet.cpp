#include "ContainerSheet.h"

#include "ListContainer.h"

namespace {

constexpr int LabelWidth = 80;
constexpr int ColumnWidth = 145;
constexpr int RowHeight = 34;
constexpr int FirstRow = 34;
constexpr int ListTop = 255;

constexpr const char* BorderNames[] = {"None", "Single", "Thick", "Flat", "3D", "Ultra-flat"};
constexpr const char* StateNames[] = {"Normal", "Hot", "Focused", "Disabled", "Shadow", "Native"};

// Looks as if the mouse were over it, or the focus in it.
class TPosedContainer : public TcxContainer {
public:
    bool Hot = false;
    bool HasFocus = false;

    bool Focused() const override { return HasFocus || TcxContainer::Focused(); }

protected:
    void ComputeViewInfo(TPoint mouse, bool hotTracking) override {
        if (Hot)
            TcxContainer::ComputeViewInfo({Width() / 2, Height() / 2}, /*hotTracking*/ true);
        else
            TcxContainer::ComputeViewInfo(mouse, hotTracking);
    }
};

} // namespace

void TContainerSheet::Create(TComponent* owner) {
    TCustomControl::Create(owner);
    SetColor(clBtnFace);
    SetBounds(0, 0, 980, 420);
    AddBorders();
    AddLists();
}

void TContainerSheet::AddBorders() {
    for (int row = 0; row < int(std::size(StateNames)); ++row)
        for (int column = 0; column < int(std::size(BorderNames)); ++column) {
            auto* container = New<TPosedContainer>(this);
            container->SetBounds(LabelWidth + column * ColumnWidth, FirstRow + row * RowHeight, 120, 25);
            container->Style()->SetBorderStyle(TcxContainerBorderStyle(column));
            container->SetTabStop(false);
            container->Hot = row == 1;
            container->HasFocus = row == 2;
            container->SetEnabled(row != 3);
            container->Style()->SetShadow(row == 4);
            container->Style()->LookAndFeel()->SetNativeStyle(row == 5);
            container->SetParent(this);
        }
}

void TContainerSheet::AddLists() {
    int place = 0;
    for (const auto& [kind, native] :
         {std::pair(lfUltraFlat, false), {lfFlat, false}, {lfStandard, false}, {lfUltraFlat, true}}) {
        auto* container = New<TListContainer>(this);
        container->SetBounds(LabelWidth + place++ * 220, ListTop, 200, 150);
        container->Style()->LookAndFeel()->SetKind(kind);
        container->Style()->LookAndFeel()->SetNativeStyle(native);
        for (int i = 1; i <= 30; ++i)
            container->List()->Items()->Add(QString("Player %1, who has a rather long name").arg(i));
        container->List()->SetScrollWidth(260);
        container->List()->SetItemIndex(2);
        container->SetParent(this);
    }
}

void TContainerSheet::Paint() {
    TcxCanvas canvas(Canvas());
    canvas.WrappedBrush().SetStyle(bsClear);
    const auto label = [&](int x, int y, const char* text) {
        canvas.PaintText(text, TRect::Bounds(x, y, ColumnWidth, 25), tfVCenter | tfSingleLine);
    };
    for (int column = 0; column < int(std::size(BorderNames)); ++column)
        label(LabelWidth + column * ColumnWidth, 6, BorderNames[column]);
    for (int row = 0; row < int(std::size(StateNames)); ++row)
        label(12, FirstRow + row * RowHeight, StateNames[row]);
    label(12, ListTop, "Lists");
}
