#include "f_main.h"

#include "utils.h"

namespace {

QString Dollars(int amount) {
    return '$' + QString::number(amount);
}

// What the player did last, and in brackets all that he has put in during this round when that is more.
QString DescribeAction(const TPlayer& player) {
    const QString round = " (" + Dollars(player.RoundBet()) + ')';
    const bool same = player.LastAmount() == player.RoundBet();
    const QString amount = Dollars(player.LastAmount()) + (same ? QString() : round);
    switch (player.ActionCode()) {
    case TActionCode::SmallBlind:
    case TActionCode::BigBlind:
        return "Blind " + amount;
    case TActionCode::Fold:
        return same ? QString("Fold") : "Fold" + round;
    case TActionCode::Check:
        return same ? QString("Check") : "Check " + amount;
    case TActionCode::Call:
        return "Call " + amount;
    case TActionCode::Raise:
    case TActionCode::Reraise:
        return "Raise " + amount;
    case TActionCode::AllIn:
        return "AllIn" + round;
    default:
        return "*";
    }
}

// A name may be wider than its seat, but must leave room for its neighbour's and for the marker between them.
QString FittingName(TLabel& label, const QString& name, int room) {
    static const QString dots = "...";
    TCanvas& canvas = label.Canvas();
    if (canvas.TextWidth(name) <= room)
        return name;
    return name.left(canvas.FitText(name, room - canvas.TextWidth(dots))).trimmed() + dots;
}

void PlaceLabel(TLabel* label, int left, int top, int fontSize) {
    label->Font()->SetSize(fontSize);
    label->AdjustSize();
    label->SetBounds(left, top, label->Width(), label->Height());
}

} // namespace

// Making the controls, once

void TfrmMain::CreateTableControls() {
    for (int seat = 1; seat <= SeatCount; ++seat) {
        TSeatControls& controls = SeatControls_[seat];
        controls.Name = NewSeatLabel(seat);
        controls.Chips = NewSeatLabel(seat);
        controls.Card1 = NewCardImage();
        controls.Card2 = NewCardImage();
        controls.Action = NewSeatLabel(seat);
        controls.Action->SetTransparent(false);
        controls.Remark = NewSeatLabel(seat);
        controls.Remark->SetColor(clBlack);
        controls.Remark->SetTransparent(false);

        controls.Marker = NewTableLabel();
        controls.Marker->Font()->SetColor(clBlack);
        controls.Marker->Font()->SetStyle(fsBold);
        controls.Marker->SetColor(clWhite);
        controls.Marker->SetTransparent(false);
        controls.Marker->SetShowHint(true);
    }
    MainPot_ = NewTableLabel();
    MainPot_->Font()->SetStyle(fsBold);
    SidePots_ = NewTableLabel();
    for (TImage*& image : BoardImages_)
        image = NewCardImage();
    PlaceTableControls();
}

TLabel* TfrmMain::NewTableLabel() {
    auto* label = New<TLabel>(this);
    label->SetParent(pnlTable);
    label->SetTransparent(true);
    label->SetAlignment(taCenter);
    label->SetShowAccelChar(false); // players' names may contain "&"
    label->Font()->SetName(CardTable_.LabelFontName);
    label->Font()->SetColor(clWhite);
    return label;
}

TLabel* TfrmMain::NewSeatLabel(int seat) {
    TLabel* label = NewTableLabel();
    label->Font()->SetColor(CardTable_.SeatColor[seat]);
    return label;
}

TImage* TfrmMain::NewCardImage() {
    auto* image = New<TImage>(this);
    image->SetParent(pnlTable);
    return image;
}

// Placing them, for each size of the table

void TfrmMain::Resize() {
    TForm::Resize();
    if (!CardFaces_)
        return;
    const int cardWidth = CardTable_.CardWidth;
    InitCardTable(CardTable_, pnlTable->ClientRect().Size());
    if (CardTable_.CardWidth != cardWidth)
        ShowCardsAnew();
    PlaceTableControls();
}

void TfrmMain::PlaceTableControls() {
    const TCardTable& table = CardTable_;
    imgBackground->SetStretch(!table.Felt.Empty());
    imgBackground->SetAlign(table.Felt.Empty() ? alClient : alNone);
    if (!table.Felt.Empty())
        imgBackground->SetBoundsRect(table.Felt);
    const auto placeCard = [&](TImage* image, int left, int top) {
        image->SetBounds(left, top, table.CardWidth, table.CardHeight);
    };
    for (int seat = 1; seat <= SeatCount; ++seat) {
        placeCard(SeatControls_[seat].Card1, table.Card1X[seat], table.Card1Y[seat]);
        placeCard(SeatControls_[seat].Card2, table.Card2X[seat], table.Card2Y[seat]);
        PlaceSeat(seat);
    }
    for (int card = 1; card <= 5; ++card)
        placeCard(BoardImages_[card], table.BoardX[card], table.BoardY[card]);
    PlacePots();
}

// The labels are as wide as the seat's two cards, so that the text is centred over them, and wider when the
// text is.
void TfrmMain::PlaceSeat(int seat) {
    const TCardTable& table = CardTable_;
    const TSeatControls& controls = SeatControls_[seat];
    for (TLabel* label : {controls.Name, controls.Chips, controls.Action, controls.Remark})
        label->Constraints()->MinWidth = table.SeatWidth();
    const auto place = [&](TLabel* label, int top, int fontSize) {
        PlaceLabel(label, label->Left(), top, fontSize);
        CentreOverSeat(label, seat);
    };
    const QString name = QString::fromStdString(Poker_.Player(seat).Name());
    controls.Name->Font()->SetSize(table.LabelFontSize);
    controls.Name->SetCaption(FittingName(*controls.Name, name, table.NameWidth));
    place(controls.Name, table.NameY[seat], table.LabelFontSize);
    place(controls.Chips, table.ChipsY[seat], table.LabelFontSize);
    place(controls.Action, table.ActionY[seat], table.ActionFontSize);
    place(controls.Remark, table.RemarkY[seat], table.LabelFontSize);
    PlaceLabel(controls.Marker, MarkerLeft(seat), table.MarkerY[seat], table.MarkerFontSize);
}

// An empty text hides the label.
void TfrmMain::ShowText(TLabel* label, const QString& text) {
    label->SetCaption(text);
    label->SetVisible(!text.isEmpty());
}

// Cards

void TfrmMain::ShowCard(TImage* image, const TCard& card) {
    ShowCardImage(image, QString::fromStdString(CardToText(card)));
}

void TfrmMain::ShowCardImage(TImage* image, const QString& name) {
    ShownCards_[image] = name;
    if (const TBitmap* face = CardFaces_->Find(name))
        image->Picture()->SetGraphic(face);
    Update();
}

// The screen's resolution may have changed.
void TfrmMain::WMSettingChange(TMessage& message) {
    TForm::WMSettingChange(message);
    if (CardFaces_)
        ShowCardsAnew();
}

void TfrmMain::ShowCardsAnew() {
    CardFaces_ = std::make_unique<TCardFaces>(CardTable_);
    for (const auto& [image, name] : ShownCards_)
        image->Picture()->SetGraphic(CardFaces_->Find(name));
}

void TfrmMain::ShowHoleCards(int seat) {
    const TSevenCards& cards = Poker_.Player(seat).Cards();
    ShowCard(SeatControls_[seat].Card1, cards[1]);
    ShowCard(SeatControls_[seat].Card2, cards[2]);
}

// Seats

void TfrmMain::UpdatePlayer(int seat, bool highlight) {
    const TSeatControls& controls = SeatControls_[seat];
    const TPlayer& player = Poker_.Player(seat);
    for (TControl* control :
         std::initializer_list<TControl*>{controls.Name, controls.Chips, controls.Card1, controls.Card2})
        control->SetVisible(player.InGame());
    if (!player.InGame()) {
        for (TLabel* label : {controls.Action, controls.Remark, controls.Marker})
            label->SetVisible(false);
        Update();
        return;
    }

    if (player.ShowsCards()) {
        ShowHoleCards(seat);
    } else if (player.Folded()) {
        ShowCardImage(controls.Card1, "blank");
        ShowCardImage(controls.Card2, "blank");
    }

    const TFontStyles style = highlight ? TFontStyles(fsBold) : TFontStyles();
    for (TLabel* label : {controls.Name, controls.Chips, controls.Action, controls.Remark})
        label->Font()->SetStyle(style);
    controls.Name->SetColor(highlight ? clBlack : clGreen);
    controls.Name->SetTransparent(!highlight);
    controls.Chips->SetCaption(Dollars(player.Chips()));
    const QString remark = player.ActionText().empty() ? "?" : QString::fromStdString(player.ActionText());
    ShowText(controls.Remark, highlight ? remark : QString());
    ShowText(controls.Action, player.Folded() ? QString() : DescribeAction(player));
    ShowMarker(seat);
    PlaceSeat(seat);
    Update();

    if (highlight)
        Pause(PauseLength());
}

// Most texts fit into the width of the seat. A longer one grows to both sides, but not out of the table.
void TfrmMain::CentreOverSeat(TLabel* label, int seat) {
    const int left = CardTable_.NameX[seat] - (label->Width() - CardTable_.SeatWidth()) / 2;
    label->SetLeft(std::clamp(left, 0, std::max(pnlTable->ClientWidth() - label->Width(), 0)));
}

// In a game for two, the dealer also has the big blind and is marked as that.
void TfrmMain::ShowMarker(int seat) {
    TLabel* marker = SeatControls_[seat].Marker;
    const auto show = [marker](const char* text, const char* hint) {
        ShowText(marker, text);
        marker->Hint = hint;
    };
    if (seat == Poker_.BigBlindSeat())
        show("BB", "Big Blind");
    else if (seat == Poker_.SmallBlindSeat())
        show("SB", "Small Blind");
    else if (seat == Poker_.DealerSeat())
        show("D", "Dealer");
    else
        show("", "");
}

// At the name's right end in the top row and at its left end in the bottom row, where a long name pushes it
// aside.
int TfrmMain::MarkerLeft(int seat) const {
    constexpr int gap = 3;
    TLabel& name = *SeatControls_[seat].Name;
    const int margin = (name.Width() - name.Canvas().TextWidth(name.Caption())) / 2;
    const int left = CardTable_.MarkerX[seat];
    return seat <= 5 ? std::max(left, name.Left() + name.Width() - margin + gap)
                     : std::min(left, name.Left() + margin - gap - SeatControls_[seat].Marker->Width());
}

void TfrmMain::RedrawAllSeats() {
    for (int seat = 1; seat <= SeatCount; ++seat)
        UpdatePlayer(seat, false);
}

void TfrmMain::ClearActionTexts() {
    for (const TSeatControls& controls : SeatControls_)
        ShowText(controls.Action, {});
    Update();
}

void TfrmMain::ClearTable() {
    for (const TSeatControls& controls : SeatControls_)
        for (TImage* image : {controls.Card1, controls.Card2})
            ShowCardImage(image, "blank");
    for (TImage* image : BoardImages_)
        ShowCardImage(image, "blank");
    ShowText(MainPot_, {});
    ShowText(SidePots_, {});
    RedrawAllSeats();
}

void TfrmMain::ShowPots() {
    const auto& pots = Poker_.CurrentHand().Pots;
    ShowText(MainPot_, pots[1] > 0 ? Dollars(pots[1]) : QString());
    QStringList sidePots;
    for (int pot = 2; pot <= PotCount; ++pot)
        if (pots[pot] > 0)
            sidePots << QString::number(pots[pot]) + ' ';
    ShowText(SidePots_, sidePots.isEmpty() ? QString() : sidePots.join(", ") + " sidepots");
    PlacePots();
    Update();
}

// A large main pot grows to the left, away from the board. The text of the side pots must not reach the
// players beside and below it: a long one gets a smaller font, then a second line.
void TfrmMain::PlacePots() {
    const TCardTable& table = CardTable_;
    MainPot_->Font()->SetSize(table.LabelFontSize);
    const int room = table.BoardX[1] - table.CardGap;
    PlaceLabel(MainPot_, std::min(table.PotX[1], room - MainPot_->Width()), table.PotY[1],
               table.LabelFontSize);

    const auto fits = [&] { return SidePots_->Width() <= table.SidePotsWidth; };
    QString text = SidePots_->Caption().replace('\n', ' ');
    SidePots_->SetCaption(text);
    PlaceLabel(SidePots_, table.PotX[2], table.PotY[2], table.LabelFontSize);
    if (!fits())
        SidePots_->Font()->SetSize(table.SmallFontSize);
    if (!fits())
        SidePots_->SetCaption(text.replace(text.indexOf(", ", text.size() / 2) + 1, 1, '\n'));
}
