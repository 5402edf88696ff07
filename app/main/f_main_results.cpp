#include "Clock.h"
#include "Dates.h"
#include "EngineText.h"
#include "HtmlText.h"
#include "Numbers.h"
#include "StringLists.h"
#include "WebPage.h"
#include "f_main.h"

// Empty for a hand that is not over.
static std::vector<std::string> HandHistory(const TPoker& poker, int number) {
    THand hand;
    poker.CopyLoggedHand(number - 1, hand);
    std::vector<std::string> lines;
    if (hand.HandNumber != 0)
        FormatHandHistory(hand, lines, true);
    return lines;
}

// The results pane: one line for each game and hand, with breaks between them and an anchor at the end.

void TfrmMain::AddResultLine(const QString& line) {
    if (!ResultLines_.isEmpty())
        ResultLines_.last() = "<BR>";
    ResultLines_ << line << "<A NAME=\"end\"></A><BR>";
    ShowResults();
}

void TfrmMain::AddHandResultLine(const QString& text) {
    const int number = Poker_.CurrentHand().HandNumber;
    AddResultLine(QString("<A HREF=\"%1\">%1</A> - ").arg(number) + text);
}

void TfrmMain::ShowResults() {
    htmlResults->LoadFromLines(ResultLines_, {});
    htmlResults->ScrollToAnchor("end");
}

void TfrmMain::htmlResultsHotSpotClick(QObject*, const QString& source, bool& handled) {
    handled = true;
    if (source == "back")
        return ShowResults();
    const int number = StrToIntDef(source, 1);
    if (number >= 1 && number <= Poker_.HandsPlayed())
        ShowHand(number);
}

void TfrmMain::ShowHand(int number) {
    const QString back = "<A HREF=\"back\">Back</A>";
    HandViewLines_ = {"<PRE>", back + "<BR>"};
    for (const std::string& line : HandHistory(Poker_, number))
        HandViewLines_ << QString::fromStdString(EscapeHtml(line)) + "<BR>";
    HandViewLines_ << "</PRE>" << back;
    htmlResults->LoadFromLines(HandViewLines_, {});
}

// The log of all hands since the program started

QStringList TfrmMain::LogLines() const {
    QStringList lines = {
        "Vantrel Vadov Iver'id - " + WebPage(),
        "Version: " + verInfo->GetFileVersionText(),
        "Log File Generated: " + DateTimeToStr(Now()),
        {},
    };
    for (int number = 1; number <= Poker_.HandsPlayed(); ++number)
        lines << ToStringList(HandHistory(Poker_, number));
    lines << "End of the hand log.";
    return lines;
}

void TfrmMain::menuSaveLogFileClick(QObject*) {
    if (!dlgSaveLog->Execute())
        return;
    BeginBusy("Saving Log File...");
    try {
        const auto file = NewOwned<TStringList>();
        file->AddStrings(LogLines());
        file->SaveToFile(dlgSaveLog->FileName);
    } catch (...) {
        EndBusy({});
        throw;
    }
    EndBusy("Log file saved.");
}
