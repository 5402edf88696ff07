#include "HtmlText.h"
#include "u_tovrin.h"

void TPoker::BuildDebugHtml() {
    const auto thresholds = [](const TStyle& style) {
        return "<TD>" + std::to_string(style.Call) + " " + std::to_string(style.Bet) + " " +
               std::to_string(style.Premium) + "</TD>";
    };
    const bool betting = Stage_ > hsBigBlind && BettingRound() > 0;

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
