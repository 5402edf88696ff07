#include "HtmlText.h"
#include "u_tovrin.h"

#include <algorithm>

// The value of every pair of hole cards that the board leaves possible, in no order.
void TPoker::BuildPercentileTable() {
    PercentileTable_.clear();
    const int boardCards = KnownBoardCards();
    TCardSet board = 0;
    for (int i = 1; i <= boardCards; ++i)
        board |= CardSetOf(CurrentHand_.Board[i]);

    std::vector<TCardSet> unseen;
    for (const TCard& card : TableDeck_)
        if (!(CardSetOf(card) & board))
            unseen.push_back(CardSetOf(card));
    for (std::size_t i = 0; i < unseen.size(); ++i)
        for (std::size_t j = i + 1; j < unseen.size(); ++j)
            PercentileTable_.push_back(EvaluateCardSet(board | unseen[i] | unseen[j]));
}

int TPoker::PercentileOf(const TSevenCards& cards) const {
    if (BettingRound() < 2)
        return 0;
    const THandValue value = EvaluateHand(cards, 2 + KnownBoardCards());
    const auto notBetter =
        std::ranges::count_if(PercentileTable_, [&](THandValue other) { return other <= value; });
    return static_cast<int>(notBetter * 100 / std::ssize(PercentileTable_));
}

void TPoker::BuildDebugHtml() {
    const auto thresholds = [](const TStyle& style) {
        return "<TD>" + std::to_string(style.Call) + " " + std::to_string(style.Bet) + " " +
               std::to_string(style.Premium) + "</TD>";
    };
    const bool betting = Stage_ != hsSmallBlind && Stage_ != hsBigBlind && BettingRound() > 0;

    DebugLines_ = {"<HTML>", "<HEAD><TITLE>Debug Info</TITLE></HEAD>", "<BODY>", "<TABLE BORDER=1>"};
    for (const auto& player : Seats_) {
        const std::string name = EscapeHtml(player->Name());
        DebugLines_.push_back(player->Folded()
                                  ? "<TR><TD COLSPAN=\"4\">" + name + "</TD>"
                                  : "<TR><TD BGCOLOR=\"#AAAAAA\" COLSPAN=\"4\"><B>" + name + "</B></TD>");
        DebugLines_.push_back("</TR><TR>");
        DebugLines_.push_back(thresholds(player->PreFlopThresholds(SeatCount)));
        DebugLines_.push_back(thresholds(player->PostFlopThresholds()));
        if (betting) {
            DebugLines_.push_back("<TD>" + StartingHandName(player->Cards()) + "</TD>");
            DebugLines_.push_back("<TD>" + std::to_string(player->Rating()) + "</TD>");
            DebugLines_.push_back("</TR><TR>");
            DebugLines_.push_back("<TD COLSPAN=\"2\">" + OwnClassSetText(player->OwnClasses()) + "</TD>");
            DebugLines_.push_back("<TD COLSPAN=\"1\">" + ThreatSetText(player->Threats()) + "</TD>");
            DebugLines_.push_back("<TD>" + std::to_string(player->Percentile()) + "</TD>");
        }
        DebugLines_.push_back("</TR>");
    }
    DebugLines_.push_back("</TABLE>");
    DebugLines_.push_back("</BODY></HTML>");
}
