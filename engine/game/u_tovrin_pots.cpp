#include "HtmlText.h"
#include "u_tovrin.h"

#include <algorithm>
#include <set>

// While the player's pot has no cap it just grows; else the chips may belong to several pots.
void TPoker::AddToPot(const TPlayer& player, int pot) {
    TableBet_ = std::max(TableBet_, player.RoundBet());
    if (player.AllIn() || CurrentHand_.Caps[pot] != 0)
        BuildPots();
    else
        CurrentHand_.Pots[pot] += player.LastAmount();
}

// Each all-in total caps a pot: a player takes part in the pots that his own total reaches.
void TPoker::BuildPots() {
    CurrentHand_.Pots.fill(0);
    CurrentHand_.Caps.fill(0);
    CurrentHand_.Eligible.fill({});

    std::set<int> allInTotals;
    for (const auto& player : Seats_)
        if (player->AllIn())
            allInTotals.insert(player->HandTotal());
    std::ranges::copy(allInTotals, CurrentHand_.Caps.begin());

    for (int seat = 1; seat <= SeatCount; ++seat) {
        TPlayer& player = Player(seat);
        player.SetCurrentPot(1);
        int below = 0;
        for (int pot = 1; pot <= PotCount && player.HandTotal() > below; ++pot) {
            const int cap = CurrentHand_.Caps[pot];
            const int reached = cap == 0 ? player.HandTotal() : std::min(player.HandTotal(), cap);
            CurrentHand_.Pots[pot] += reached - below;
            CurrentHand_.Eligible[pot][seat] = !player.Folded();
            player.SetCurrentPot(pot);
            below = reached;
        }
    }
}

// When all players who put chips into a pot have folded, it joins the nearest lower pot that somebody can
// win. If it is the main pot, all players still in the hand may win it.
void TPoker::JoinUnclaimedPots() {
    const auto claimed = [&](int pot) { return std::ranges::count(CurrentHand_.Eligible[pot], true) > 0; };
    if (!claimed(1) && CurrentHand_.Pots[1] > 0)
        for (int seat = 1; seat <= SeatCount; ++seat)
            CurrentHand_.Eligible[1][seat] = Player(seat).InGame() && !Player(seat).Folded();

    int lastClaimed = 1;
    for (int pot = 2; pot <= PotCount; ++pot) {
        if (claimed(pot)) {
            lastClaimed = pot;
        } else {
            CurrentHand_.Pots[lastClaimed] += CurrentHand_.Pots[pot];
            CurrentHand_.Pots[pot] = 0;
        }
    }
}

void TPoker::SettlePots(bool showCards) {
    StatusText_.clear();
    BuildPots();
    JoinUnclaimedPots();
    for (auto& player : Seats_)
        player->CountHandSeen();
    for (int pot = 1; pot <= PotCount; ++pot)
        AwardPot(pot, showCards);
    for (int seat = 1; seat <= SeatCount; ++seat)
        if (HasWonFromOthers(seat))
            Player(seat).CountWin();
}

void TPoker::AwardPot(int pot, bool showCards) {
    const TSeatArray<bool>& eligible = CurrentHand_.Eligible[pot];
    THandValue& best = CurrentHand_.BestValues[pot];
    int contenders = 0;
    int winners = 0;
    for (int seat : SeatsFrom(SmallBlindSeat_)) {
        TPlayer& player = Player(seat);
        if (!eligible[seat])
            continue;
        ++contenders;
        if (player.FinalValue() < best)
            continue; // beaten before his turn to show
        winners = player.FinalValue() == best ? winners + 1 : 1;
        best = player.FinalValue();
        player.SetShowsCards(showCards);
    }
    if (winners == 0)
        return;

    const int amount = CurrentHand_.Pots[pot];
    int oddChips = amount % winners;
    for (int seat : SeatsFrom(SmallBlindSeat_)) {
        TPlayer& player = Player(seat);
        if (!eligible[seat] || player.FinalValue() != best)
            continue;
        const int share = amount / winners + (oddChips-- > 0);
        player.AwardPot(share);
        CurrentHand_.Winnings[pot][seat] = share;

        if (!StatusText_.empty())
            StatusText_ += "<BR>";
        if (pot > 1)
            StatusText_ += "Side-pot ";
        StatusText_ += EscapeHtml(player.Name()) + " wins " + std::to_string(share);
        if (winners > 1)
            StatusText_ += " of " + std::to_string(amount);
        if (contenders > 1)
            StatusText_ += " with " + player.FinalDescription();
    }
}

// Chips that a player alone has put into a pot only come back to him.
bool TPoker::HasWonFromOthers(int seat) const {
    int below = 0;
    for (int pot = 1; pot <= PotCount; ++pot) {
        for (int other = 1; other <= SeatCount; ++other)
            if (other != seat && CurrentHand_.Winnings[pot][seat] > 0 && Player(other).HandTotal() > below)
                return true;
        below = CurrentHand_.Caps[pot];
    }
    return false;
}

// The next hand

int TPoker::NextSeatWithChips(int seat) const {
    do
        seat = NextSeat(seat);
    while (Player(seat).Chips() <= 0);
    return seat;
}

void TPoker::RotateButton() {
    if (CountSeatedPlayers() > 0)
        PlaceButton(NextSeatWithChips(DealerSeat_));
}

// Gives the dealer's button to the player at this seat, and the blinds to the next two. A new game may have
// no player there: then the last one before the seat gets the button, which leaves the blinds the same.
void TPoker::PlaceButton(int seat) {
    const int players = CountSeatedPlayers();
    if (players < 2)
        return;
    while (Player(seat).Chips() <= 0)
        seat = seat == 1 ? SeatCount : seat - 1;
    DealerSeat_ = seat;
    SmallBlindSeat_ = NextSeatWithChips(DealerSeat_);
    BigBlindSeat_ = NextSeatWithChips(SmallBlindSeat_);

    Player(DealerSeat_).SetPosition(TSeatPosition::Button);
    Player(SmallBlindSeat_).SetPosition(TSeatPosition::SmallBlind);
    Player(BigBlindSeat_).SetPosition(TSeatPosition::BigBlind);

    // How many seats after the big blind are early, middle and late, for 2 players and more. With 2 or 3
    // players, the ten late ones go round the table and make every position late.
    static constexpr int steps[][3] = {{0, 0, 10}, {0, 0, 10}, {0, 0, 1}, {0, 1, 1}, {1, 1, 1},
                                       {2, 1, 1},  {2, 2, 1},  {2, 2, 2}, {2, 2, 3}};
    const auto& [early, middle, late] = steps[players - 2];
    seat = BigBlindSeat_;
    const auto placeNext = [&](int count, TSeatPosition position) {
        for (int i = 0; i < count; ++i) {
            seat = NextSeatWithChips(seat);
            Player(seat).SetPosition(position);
        }
    };
    placeNext(early, TSeatPosition::Early);
    placeNext(middle, TSeatPosition::Middle);
    placeNext(late, TSeatPosition::Late);
}
