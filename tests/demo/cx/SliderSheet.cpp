#include "SliderSheet.h"

#include "cxTrackBar.h"

namespace {

constexpr int Margin = 8;
constexpr int Length = 150;
constexpr int Thickness = 52;

const struct {
    TcxLookAndFeelKind Kind;
    bool Native;
} Looks[] = {{lfUltraFlat, false}, {lfFlat, false}, {lfStandard, false}, {lfUltraFlat, true}};

// One row of lying bars, one column of standing ones.
const std::function<void(TcxTrackBar&)> Kinds[] = {
    [](TcxTrackBar& bar) { bar.Properties()->SetTickMarks(cxtmBottomRight); },
    [](TcxTrackBar& bar) { bar.Properties()->SetTickMarks(cxtmTopLeft); },
    [](TcxTrackBar& bar) { bar.Properties()->SetTickMarks(cxtmBoth); },
    [](TcxTrackBar& bar) {
        bar.Properties()->SetTickType(tbttNumbers);
        bar.Properties()->SetFrequency(2);
    },
    [](TcxTrackBar& bar) {
        bar.Properties()->SetTickType(tbttValueNumber);
        bar.Properties()->SetTextOrientation(tbtoVertical);
        bar.Properties()->SetSelectionStart(2);
        bar.Properties()->SetSelectionEnd(7);
    },
    [](TcxTrackBar& bar) { bar.SetEnabled(false); },
};

} // namespace

void TSliderSheet::Create(TComponent* owner) {
    TCustomControl::Create(owner);
    SetColor(clBtnFace);
    const int lying = int(std::size(Looks)) * (Length + Margin) + Margin;
    const int standing = int(std::size(Kinds)) * (Thickness + Margin);
    SetBounds(0, 0, lying + 2 * standing, standing + Margin);
    for (int look = 0; look < int(std::size(Looks)); ++look)
        for (int kind = 0; kind < int(std::size(Kinds)); ++kind)
            for (const bool vertical : {false, true}) {
                auto* bar = New<TcxTrackBar>(this);
                bar->Style()->LookAndFeel()->SetKind(Looks[look].Kind);
                bar->Style()->LookAndFeel()->SetNativeStyle(Looks[look].Native);
                const int across = Margin + kind * (Thickness + Margin);
                if (vertical) {
                    bar->Properties()->SetOrientation(tboVertical);
                    bar->SetBounds(lying + across + look % 2 * standing,
                                   Margin + look / 2 * (Length + 2 * Margin), Thickness, Length);
                } else {
                    bar->SetBounds(Margin + look * (Length + Margin), across, Length, Thickness);
                }
                Kinds[kind](*bar);
                bar->SetParent(this);
                bar->SetPosition(4);
            }
}
