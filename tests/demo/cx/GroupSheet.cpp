#include "GroupSheet.h"

#include "cxButtons.h"
#include "cxRadioButton.h"
#include "cxRadioGroup.h"

namespace {

constexpr int ColumnWidth = 250;

const struct {
    TcxLookAndFeelKind Kind;
    bool Native;
} Looks[] = {{lfUltraFlat, false}, {lfFlat, false}, {lfStandard, false}, {lfUltraFlat, true}};

template <class T>
T* Add(TWinControl* parent, const TRect& bounds, const QString& caption) {
    T* control = New<T>(parent);
    control->SetParent(parent);
    control->SetBoundsRect(bounds);
    control->SetText(caption);
    return control;
}

void Dress(TcxLookAndFeel& lookAndFeel, int look) {
    lookAndFeel.SetKind(Looks[look].Kind);
    lookAndFeel.SetNativeStyle(Looks[look].Native);
}

Owned<TBitmap> Suit() {
    QImage image(16, 16, QImage::Format_RGB32);
    image.fill(Qt::magenta);
    for (int y = 1; y < 15; ++y)
        for (int x = 1; x < 15; ++x)
            if (std::abs(x - 7) + std::abs(y - 7) < 7)
                image.setPixel(x, y, qRgb(200, 0, 0));
    Owned<TBitmap> bitmap = NewOwned<TBitmap>();
    bitmap->SetImage(image);
    return bitmap;
}

} // namespace

void TGroupSheet::Create(TComponent* owner) {
    TCustomControl::Create(owner);
    SetColor(clBtnFace);
    SetBounds(0, 0, int(std::size(Looks)) * ColumnWidth + 10, 590);
    Menu_ = NewOwned<TPopupMenu>(nullptr);
    for (const char* caption : {"Ring Game", "Sit and Go"}) {
        auto* item = New<TMenuItem>(Menu_.get());
        item->SetCaption(caption);
        Menu_->Items()->Add(item);
    }
    for (int look = 0; look < int(std::size(Looks)); ++look) {
        const int left = 10 + look * ColumnWidth;
        AddButtons(look, left);
        AddRadioButtons(look, left);
        AddRadioGroups(look, left);
    }
    AddGroupBoxes();
}

void TGroupSheet::AddButtons(int look, int left) {
    const std::function<void(TcxButton&)> kinds[] = {
        [](TcxButton& button) { button.SetText("&Start"); },
        [](TcxButton& button) { button.SetDefault(true); },
        [](TcxButton& button) { button.SetEnabled(false); },
        [](TcxButton& button) { button.SetGlyph(Suit().get()); },
        [](TcxButton& button) {
            button.SetGlyph(Suit().get());
            button.SetLayout(blGlyphRight);
            button.SetEnabled(false);
        },
        [this](TcxButton& button) {
            button.SetKind(cxbkDropDownButton);
            button.SetDropDownMenu(Menu_.get());
        },
        [](TcxButton& button) { button.Colors()->SetNormal(clMoneyGreen); },
        [this](TcxButton& button) {
            button.SetKind(cxbkDropDown);
            button.SetDropDownMenu(Menu_.get());
            button.SetUseSystemPaint(false);
        },
        [](TcxButton& button) { button.SetUseSystemPaint(false); },
    };
    int place = 0;
    for (const auto& prepare : kinds) {
        auto* button =
            Add<TcxButton>(this, TRect::Bounds(left + place % 3 * 80, 10 + place / 3 * 31, 75, 25), "Button");
        Dress(*button->LookAndFeel(), look);
        prepare(*button);
        ++place;
    }
}

void TGroupSheet::AddRadioButtons(int look, int left) {
    for (int i = 0; i < 4; ++i) {
        const bool checked = i % 2;
        auto* holder =
            Add<TCustomControl>(this, TRect::Bounds(left + i % 2 * 120, 108 + i / 2 * 20, 110, 18), {});
        holder->SetParentColor(true);
        auto* radio = Add<TcxRadioButton>(holder, {0, 0, 110, 18}, checked ? "&Checked" : "&Free");
        Dress(*radio->LookAndFeel(), look);
        radio->SetChecked(checked);
        radio->SetEnabled(i < 2);
        radio->SetAlignment(i == 3 ? taLeftJustify : taRightJustify);
    }
}

void TGroupSheet::AddRadioGroups(int look, int left) {
    const auto add = [&](const TRect& bounds, const QString& caption, const QStringList& items, int columns) {
        auto* group = Add<TcxRadioGroup>(this, bounds.Moved(left, 0), caption);
        Dress(*group->Style()->LookAndFeel(), look);
        group->Properties()->SetColumns(columns);
        for (const QString& item : items)
            static_cast<TcxRadioGroupItem*>(group->Properties()->Items()->Add())->SetCaption(item);
        group->SetItemIndex(1);
        return group;
    };
    add({0, 155, 235, 200}, " Game Type ", {"Ring Game", "Sit and Go"}, 3);
    add({0, 205, 235, 270}, " Tourney Table &Size ", {"2", "3", "4", "5", "6", "7", "8", "9", "10"}, 5);
    add({0, 275, 115, 360}, "Disabled", {"Limit", "No Limit"}, 1)->SetEnabled(false);
    TcxRadioGroup* group =
        add({120, 275, 235, 360}, "Shadow", {"Limit", "No Limit", "A text of two rows"}, 1);
    group->Style()->SetShadow(true);
    group->Properties()->SetWordWrap(true);
    group->Properties()->Items()->ItemAt(0)->SetEnabled(false);
}

// Every place of the caption, with each kind of frame.
void TGroupSheet::AddGroupBoxes() {
    for (int i = alTopLeft; i <= alCenterCenter; ++i) {
        auto* box = Add<TcxCustomGroupBox>(this, TRect::Bounds(10 + i % 7 * 142, 375 + i / 7 * 105, 135, 98),
                                           "&Caption");
        box->SetAlignment(TcxCaptionAlignment(i));
        box->Style()->SetBorderStyle(TcxContainerBorderStyle(i % 6));
        box->Style()->SetShadow(i > 5);
        box->SetEnabled(i != alBottomRight);
        if (i == alCenterCenter)
            break;
        auto* inside = Add<TCustomControl>(box, {}, {});
        inside->SetColor(clCream);
        inside->SetAlign(alClient);
    }
}
