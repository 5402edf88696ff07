#include "../core/ControlFixture.h"
#include "Buttons.h"
#include "ControlDeaths.h"
#include "Dice.h"
#include "Regional.h"
#include "cxDateEdit.h"
#include "cxMonthList.h"
#include "cxWrittenMoments.h"

#include <QDateTime>

namespace {

TDateTime Day(int year, int month, int day) {
    return EncodeDate(year, month, day);
}

QString Text(TDateTime date) {
    return date == NullDate ? "none" : FormatDateTime("yyyy-MM-dd", date);
}

// Monday first, and April 2024, unless a test says otherwise.
TcxCalendarDates DatesOf(TDateTime selected = EncodeDate(2024, 4, 3)) {
    TcxCalendarDates dates;
    dates.FirstWeekDay = 1;
    dates.Show(Day(2024, 4, 1));
    dates.SelectInPlace(selected);
    return dates;
}

TEST(CalendarDatesTest, ShowTheMonthOfWhatIsSelected) {
    EXPECT_EQ(Text(DatesOf().FirstVisibleDate()), "2024-03-25");
    const struct {
        TDateTime Selected;
        const char* FirstDate;
        const char* LastVisible;
    } cases[] = {{Day(2024, 1, 15), "2024-01-01", "2024-02-04"},
                 {Day(2024, 1, 5), "2023-12-01", "2024-01-07"},
                 {Day(2024, 5, 3), "2024-04-01", "2024-05-05"},
                 {Day(2024, 6, 3), "2024-06-01", "2024-07-07"},
                 {Day(1, 1, 5), "0001-01-01", "0001-02-04"}};
    for (const auto& [selected, first, last] : cases) {
        TcxCalendarDates dates = DatesOf();
        dates.Select(selected);
        EXPECT_EQ(Text(dates.FirstDate()), first) << Text(selected).toStdString();
        EXPECT_EQ(Text(dates.LastVisibleDate()), last);
    }
}

// Beside a day, some languages have another form of the month's name: "7 мая".
TEST(CalendarDatesTest, NameTheMonthAsItStandsAlone) {
    for (const auto& [region, title] : {std::pair("ru_RU", "май 2024"),
                                        {"el_GR", "Μάιος 2024"},
                                        {"pl_PL", "maj 2024"},
                                        {"en_US", "May 2024"}}) {
        SetRegional(TRegionalSettings(QLocale(region)));
        EXPECT_EQ(MonthAndYear(Day(2024, 5, 7)), title);
    }
    SetRegional({});
}

TEST(CalendarDatesTest, FollowTheKeys) {
    const TDateTime today = Day(2024, 5, 5);
    const struct {
        TDateTime From;
        int Key;
        TShiftState Shift;
        const char* To;
    } cases[] = {
        {Day(2024, 4, 3), VK_LEFT, {}, "2024-04-02"},
        {Day(2024, 4, 3), VK_RIGHT, {}, "2024-04-04"},
        {Day(2024, 4, 3), VK_UP, {}, "2024-03-27"},
        {Day(2024, 4, 3), VK_DOWN, {}, "2024-04-10"},
        {Day(2024, 4, 3), VK_DOWN, ssAlt, "none"},
        {Day(2024, 3, 31), VK_PRIOR, {}, "2024-02-29"},
        {Day(2024, 1, 31), VK_NEXT, {}, "2024-02-29"},
        {Day(2024, 4, 3), VK_HOME, {}, "2024-04-01"},
        {Day(2024, 4, 7), VK_HOME, {}, "2024-04-01"},
        {Day(2024, 4, 3), VK_END, {}, "2024-04-07"},
        {Day(2024, 4, 3), VK_HOME, ssCtrl, "2024-04-01"},
        {Day(2024, 4, 3), VK_END, ssCtrl, "2024-04-30"},
        {Day(9999, 12, 31), VK_RIGHT, {}, "none"},
        {Day(9999, 12, 1), VK_NEXT, {}, "none"},
        {Day(1, 1, 1), VK_UP, {}, "none"},
        {Day(1, 1, 1), VK_PRIOR, {}, "none"},
        {NullDate, VK_LEFT, {}, "2024-05-04"},
        {Day(2024, 4, 3), 'A', {}, "none"},
    };
    for (const auto& [from, key, shift, to] : cases)
        EXPECT_EQ(Text(DatesOf(from).DateByKey(key, shift, today).value_or(NullDate)), to)
            << Text(from).toStdString() << ", key " << key;
}

TEST(CalendarDatesTest, EndWithTheCalendar) {
    TcxCalendarDates dates = DatesOf();
    for (const auto& [edge, step] : {std::pair{Day(9999, 12, 5), 1}, std::pair{Day(1, 1, 5), -1}}) {
        dates.Show(edge);
        const TDateTime first = dates.FirstDate();
        EXPECT_FALSE(dates.StepMonth(step));
        EXPECT_EQ(dates.FirstDate(), first);
        EXPECT_TRUE(dates.StepMonth(-step));
    }
}

// Wherever keys lead, the day can be seen.
TEST(CalendarDatesTest, ShowEachDayThatKeysLeadTo) {
    static constexpr int keys[] = {VK_LEFT, VK_RIGHT, VK_UP, VK_DOWN, VK_PRIOR, VK_NEXT, VK_HOME, VK_END};
    TDice any(5);
    for (const TDateTime start : {Day(1, 2, 1), Day(2024, 2, 29), Day(9999, 11, 30)}) {
        TcxCalendarDates dates = DatesOf(start);
        dates.FirstWeekDay = any(7);
        dates.Select(start);
        for (int step = 0; step < 1000; ++step) {
            const auto next = dates.DateByKey(keys[any(8)], any(3) ? TShiftState() : ssCtrl, start);
            if (!next)
                continue;
            dates.Select(*next);
            ASSERT_GE(*next, dates.FirstVisibleDate()) << Text(*next).toStdString();
            ASSERT_LE(*next, dates.LastVisibleDate()) << Text(*next).toStdString();
        }
    }
}

// Today is Sunday, 5 May 2024.
class DateEditTest : public ControlTest {
protected:
    DateEditTest() {
        Edit = Add<TcxDateEdit>({10, 10, 161, 31});
        Next = Add<TcxTextEdit>({10, 60, 131, 81});
        Form->Show();
        Edit->SetFocus();
    }
    void Open() {
        desktop.Key(VK_F4);
        ASSERT_TRUE(Edit->PopupShown());
    }
    TPoint PlaceOf(TDateTime date) const {
        const TcxCalendarLayout& layout = Edit->Calendar()->Layout();
        for (int row = 0; row < 6; ++row)
            for (int column = 0; column < 7; ++column) {
                const TPoint place = layout.DayRect(row, column).TopLeft() + TPoint{5, 5};
                if (Edit->Calendar()->DateAtPos(place) == date)
                    return place;
            }
        ADD_FAILURE() << Text(date).toStdString() << " isn't shown";
        return {};
    }
    HWND CalendarWindow() const { return Edit->Calendar()->Handle(); }
    static TPoint Middle(const TRect& rect) {
        return {(rect.Left + rect.Right) / 2, (rect.Top + rect.Bottom) / 2};
    }
    void Enter(const QString& text) {
        Edit->SetFocus();
        Edit->SelectAllText();
        desktop.Key(VK_DELETE);
        desktop.Type(text);
        desktop.Key(VK_TAB);
    }

    TcxDateEdit* Edit = nullptr;
    TcxTextEdit* Next = nullptr;
};

TEST_F(DateEditTest, TakesOnlyDatesFromTheClipboard) {
    const struct {
        const char* Pasted;
        const char* Date; // "none": it isn't taken
    } cases[] = {{"2024-05-08", "2024-05-08 00:00"},
                 {"5/8/2024", "2024-05-08 00:00"},
                 {"05/08/24", "2024-05-08 00:00"},
                 {"5-8-2024", "2024-05-08 00:00"},
                 {" 2024/5/8\t", "2024-05-08 00:00"},
                 {"5/8", "2024-05-08 00:00"},
                 {"May 8, 2024", "2024-05-08 00:00"},
                 {"8 May 2024", "2024-05-08 00:00"},
                 {"8-May-2024", "2024-05-08 00:00"},
                 {"Wednesday, May 8th, 2024", "2024-05-08 00:00"},
                 {"Wed, 8 May 2024 14:30:00", "2024-05-08 14:30"},
                 {"5/8/2024 2:30 PM", "2024-05-08 14:30"},
                 {"2024-05-08T14:30:00Z", "2024-05-08 14:30"},
                 {"2:30 PM May 8, 2024", "2024-05-08 14:30"},
                 {"today+3", "2024-05-08 00:00"},
                 {"hello", "none"},
                 {"nowhere", "none"},
                 {"2024-13-08", "none"},
                 {"2:30 PM", "none"},
                 {"20240508123", "none"},
                 {"5.8", "none"},
                 {"12", "none"}};
    for (const TcxInputKind kind : {ikRegExpr, ikMask, ikStandard})
        for (const auto& [pasted, date] : cases) {
            SCOPED_TRACE(pasted);
            Edit->Properties()->SetInputKind(kind);
            Edit->SetFocus();
            Edit->SetEditValue(TVariant::Date(Day(2023, 1, 2)));
            Edit->SelectAllText();
            desktop.Beeps = 0;
            desktop.ClipboardContent.Text = pasted;
            desktop.Key('V', ssCtrl);
            const bool taken = QString(date) != "none";
            EXPECT_EQ(Edit->Modified(), taken);
            EXPECT_EQ(desktop.Beeps, taken ? 0 : 1);
            desktop.Key(VK_TAB);
            EXPECT_EQ(FormatDateTime("yyyy-MM-dd hh:nn", Edit->Date()), taken ? date : "2023-01-02 00:00");
        }
}

// Typed key by key and pasted. What is none is refused, and the old date stands.
TEST_F(DateEditTest, TakesDatesAsTheyWereWritten) {
    const struct {
        const char *Region, *Text, *Date;
    } cases[] = {
        {"en_US", "2024-05-08", "2024-05-08 09:00"},
        {"en_US", "13/8/2024", "2024-08-13 09:00"},
        {"en_US", "8 May 2024", "2024-05-08 09:00"},
        {"en_US", "08-May-24", "2024-05-08 09:00"},
        {"en_US", "5/8/2024", "2024-05-08 09:00"},
        {"en_US", "05082024", "2024-05-08 09:00"},
        {"en_US", "05082024 2:30 PM", "2024-05-08 14:30"},
        {"en_US", "24 May 2024 14:30", "2024-05-24 14:30"},
        {"en_US", "5/8/24", "2024-05-08 09:00"},
        {"en_US", "5/8/202", "Invalid Date"},
        {"en_US", "1/2/2023 2:30 PM", "2023-01-02 14:30"},
        {"en_US", "20240508", "Invalid Date"},
        {"en_US", "Monday, May 13, 2024", "2024-05-13 09:00"},
        {"en_US", "today+3", "2024-05-08 09:00"},
        {"de_DE", "12.10.23", "2023-10-12 09:00"},
        {"de_DE", "8.5.2024", "2024-05-08 09:00"},
        {"de_DE", "8. Mai 2024", "2024-05-08 09:00"},
        {"de_DE", "2024-05-08", "2024-05-08 09:00"},
        {"de_DE", "8.5.2024 14:30", "2024-05-08 14:30"},
        {"de_DE", "8.5.2", "Invalid Date"},
        {"ja_JP", "2024/5/8", "2024-05-08 09:00"},
        {"ja_JP", "2024年5月8日", "2024-05-08 09:00"},
        {"ja_JP", "5/8/2024", "Invalid Date"}, // or 5 August?
    };
    for (const TcxInputKind kind : {ikRegExpr, ikMask, ikStandard})
        for (const auto& [region, text, expected] : cases)
            for (const bool isPasted : {false, true}) {
                SCOPED_TRACE(QString("%1: %2 %3 %4").arg(region, text).arg(kind).arg(isPasted).toStdString());
                if ((isPasted || kind == ikStandard) &&
                    QString(text).startsWith("05082024")) // no mask separates them
                    continue;
                SetRegional(TRegionalSettings(QLocale(region)));
                Edit->Properties()->SetInputKind(kind);
                Next->SetFocus();
                Edit->SetEditValue(TVariant::Date(Day(2023, 1, 2) + 9.0 / 24));
                Edit->SetFocus();
                Edit->SelectAllText();
                desktop.ClipboardContent.Text = text;
                desktop.MessageBoxes.clear();
                const bool isDate = QString(expected) != "Invalid Date";
                if (isPasted) {
                    desktop.Key('V', ssCtrl);
                } else {
                    desktop.Type(text);
                    if (!isDate)
                        desktop.Answer(IDOK);
                }
                desktop.Key(VK_TAB);
                EXPECT_EQ(desktop.MessageBoxes.size(), isDate || isPasted ? 0u : 1u);
                if (!isDate && !isPasted) {
                    EXPECT_EQ(Edit->SelText(), Edit->Text());
                    desktop.Key(VK_ESCAPE);
                }
                EXPECT_EQ(FormatDateTime("yyyy-MM-dd hh:nn", Edit->Date()),
                          isDate ? expected : "2023-01-02 09:00");
            }
}

// Typed into another one, a date is no third.
TEST_F(DateEditTest, TakesNothingElseThanWhatIsThere) {
    const struct {
        int Start, Length;
        const char *Typed, *Date; // null: none
    } cases[] = {
        {0, 0, "5/8/2023", "2023-05-08"},   {3, 2, "31", "2019-12-31"},         {6, 4, "2025", "2025-12-24"},
        {0, 0, "2023-05-08", "2023-05-08"}, {0, 0, "8 May 2023", "2023-05-08"}, {0, 0, "20230508", nullptr},
        {6, 4, "5/8/2023", "2023-05-08"},   {4, 0, "5", "2019-12-25"},          {0, 2, "5", "2019-05-24"},
        {0, 2, "1", "2019-01-24"},          {0, 2, "05", "2019-05-24"},         {0, 5, "5/6", "2019-05-06"},
        {1, 0, "5/8/2023", nullptr},
    };
    for (const auto& [start, length, typed, date] : cases) {
        SCOPED_TRACE(typed);
        Next->SetFocus();
        Edit->SetDate(Day(2019, 12, 24));
        Edit->SetFocus();
        Edit->SetSelStart(start);
        Edit->SetSelLength(length);
        desktop.Type(typed);
        if (!date)
            desktop.Answer(IDOK);
        desktop.Key(VK_TAB);
        if (!date)
            desktop.Key(VK_ESCAPE);
        EXPECT_EQ(Text(Edit->Date()), date ? date : "2019-12-24");
    }
}

TEST_F(DateEditTest, TakesDatesByTheRegionInWhichTheyWereTyped) {
    const struct {
        const char *Region, *Text, *Next;
    } cases[] = {
        {"en_US", "9/8/2024", "de_DE"}, {"de_DE", "8.9.2024", "en_US"}, {"ja_JP", "2024/9/8", "de_DE"}};
    for (const TcxInputKind kind : {ikRegExpr, ikMask, ikStandard})
        for (const auto& [region, text, next] : cases) {
            SCOPED_TRACE(testing::Message() << region << ' ' << kind);
            SetRegional(TRegionalSettings(QLocale(region)));
            Edit->Properties()->SetInputKind(kind);
            Edit->SetFocus();
            Edit->SelectAllText();
            desktop.Type(kind == ikMask ? QString(text).replace("9", "09").replace("8", "08") : text);
            SetRegional(TRegionalSettings(QLocale(next)));
            desktop.Key(VK_TAB);
            EXPECT_EQ(Text(Edit->Date()), "2024-09-08");
        }
}

// As any program writes them there.
TEST_F(DateEditTest, TakesShortDatesOfAllRegions) {
    int taken = 0, regions = 0;
    for (const QLocale& locale :
         QLocale::matchingLocales(QLocale::AnyLanguage, QLocale::AnyScript, QLocale::AnyTerritory)) {
        const QString text = locale.toString(QDate(2024, 5, 13), QLocale::ShortFormat);
        SCOPED_TRACE((locale.name() + ": " + text).toStdString());
        SetRegional(TRegionalSettings(locale));
        Next->SetFocus();
        Edit->SetDate(Day(2023, 1, 2));
        Edit->SetFocus();
        Edit->SelectAllText();
        desktop.Type(text);
        const bool isDate = ReadWrittenDate(text).has_value();
        if (!isDate)
            desktop.Answer(IDOK);
        desktop.Key(VK_TAB);
        if (!isDate)
            desktop.Key(VK_ESCAPE);
        EXPECT_EQ(Text(Edit->Date()), isDate ? "2024-05-13" : "2023-01-02");
        taken += isDate;
        ++regions;
    }
    EXPECT_GT(taken, regions * 9 / 10);
}

// In every region, what is copied from one edit can be pasted into another.
TEST_F(DateEditTest, TakesItsOwnTextInAllRegions) {
    const TRegionalSettings old = Regional();
    for (const QLocale& locale :
         QLocale::matchingLocales(QLocale::AnyLanguage, QLocale::AnyScript, QLocale::AnyTerritory))
        for (const TcxInputKind kind : {ikRegExpr, ikMask}) {
            SetRegional(TRegionalSettings(locale));
            Edit->Properties()->SetInputKind(kind);
            Edit->SetFocus();
            Edit->SetDate(Day(2024, 5, 8));
            Edit->SelectAllText();
            desktop.Key('C', ssCtrl);
            Edit->SetDate(Day(2023, 1, 2));
            Edit->SelectAllText();
            desktop.Key('V', ssCtrl);
            desktop.Key(VK_TAB);
            ASSERT_EQ(Text(Edit->Date()), "2024-05-08")
                << locale.name().toStdString() << ": " << desktop.ClipboardContent.Text.toStdString();
        }
    SetRegional(old);
}

TEST_F(DateEditTest, TakesTheDayThatIsClicked) {
    const TDateTime moment = Day(2024, 4, 3) + 0.75;
    Edit->SetEditValue(TVariant::Date(moment));
    Open();
    EXPECT_EQ(Text(Edit->Calendar()->SelectedDate()), "2024-04-03");
    desktop.Click(CalendarWindow(), PlaceOf(Day(2024, 4, 20)), mbRight);
    EXPECT_TRUE(Edit->PopupShown());
    desktop.Click(CalendarWindow(), PlaceOf(Day(2024, 4, 20)));
    EXPECT_FALSE(Edit->PopupShown());
    EXPECT_EQ(Edit->Date(), Day(2024, 4, 20) + 0.75);
    EXPECT_TRUE(Edit->Modified());
    EXPECT_TRUE(Edit->Focused());
    EXPECT_EQ(Edit->DisplayText(), "4/20/2024");
}

TEST_F(DateEditTest, DropsDownInItsOwnColors) {
    Edit->Style()->SetColor(clBlack);
    Edit->Style()->Font()->SetColor(clWhite);
    Edit->SetDate(Day(2024, 4, 3));
    Open();
    desktop.Process();
    const TcxCalendarLayout& layout = Edit->Calendar()->Layout();
    for (const TRect& rect : {layout.DayRect(2, 2), layout.DayNameRect(2)}) {
        int brightest = 0;
        for (int y = rect.Top; y < rect.Bottom; ++y)
            for (int x = rect.Left; x < rect.Right; ++x)
                brightest = std::max(brightest, qGray(desktop.Pixel(CalendarWindow(), {x, y}).rgb()));
        EXPECT_GT(brightest, 200) << rect.Top;
    }
}

TEST_F(DateEditTest, OpensWithoutALitMonth) {
    const auto open = [this] {
        Open();
        desktop.Process();
        return desktop.Picture(Edit->PopupWindow()->Handle());
    };
    const QImage untouched = open();
    desktop.MoveTo(CalendarWindow(), Middle(Edit->Calendar()->Layout().CaptionRect()));
    desktop.Process();
    EXPECT_NE(desktop.Picture(Edit->PopupWindow()->Handle()), untouched);
    desktop.Key(VK_ESCAPE);
    desktop.MoveTo(Form->Handle(), {390, 290});
    EXPECT_EQ(open(), untouched);
}

TEST_F(DateEditTest, TakesWhatWasPressedThoughTheMouseTrembles) {
    const auto press = [&](TPoint from, TPoint way) {
        desktop.Wait(1000);
        desktop.Press(CalendarWindow(), from);
        desktop.MoveTo(CalendarWindow(), from + way);
        desktop.Release(CalendarWindow(), from + way);
    };
    Edit->SetDate(Day(2024, 5, 3));
    Open();
    const TRect caption = Edit->Calendar()->Layout().CaptionRect();
    press({Middle(caption).X, caption.Bottom - 1}, {0, 3});
    EXPECT_EQ(Text(Edit->Calendar()->FirstDate()), "2024-05-01");
    const TPoint middle = PlaceOf(Day(2024, 5, 20));
    int y = middle.Y;
    while (Edit->Calendar()->DateAtPos({middle.X, y + 1}) == Day(2024, 5, 20))
        ++y;
    press({middle.X, y}, {1, 3});
    EXPECT_EQ(Text(Edit->Date()), "2024-05-20");
}

TEST_F(DateEditTest, ChoosesByKeys) {
    const struct {
        std::vector<int> Keys;
        const char* Chosen;
    } cases[] = {{{VK_RIGHT, VK_DOWN, VK_RETURN}, "2024-05-13"},
                 {{VK_NEXT, VK_ESCAPE}, "2024-05-05"},
                 {{VK_NEXT, VK_F4}, "2024-05-05"},
                 {{VK_RIGHT, VK_TAB}, "2024-05-06"}};
    for (const auto& [keys, chosen] : cases) {
        Edit->SetFocus();
        Edit->SetDate(Day(2024, 5, 5));
        Open();
        for (const int key : keys)
            desktop.Key(key);
        EXPECT_FALSE(Edit->PopupShown());
        EXPECT_EQ(Text(Edit->Date()), chosen);
        EXPECT_EQ(Next->Focused(), keys.back() == VK_TAB);
    }
}

TEST_F(DateEditTest, LettersWithAltPressButtonsOfTheForm) {
    auto* button = Add<TButton>({200, 10, 280, 40});
    button->SetText("&Go");
    int clicks = 0;
    button->OnClick = [&](QObject*) { ++clicks; };
    Open();
    desktop.Key('Q', ssAlt); // which none has
    EXPECT_TRUE(Edit->PopupShown());
    desktop.Key('G', ssAlt);
    EXPECT_FALSE(Edit->PopupShown());
    EXPECT_EQ(clicks, 1);
}

TEST_F(DateEditTest, TabTakesNoDateThatNobodyHasChosen) {
    for (const TVariant& old : {TVariant::Null(), TVariant::Date(Day(2024, 3, 4))}) {
        Edit->SetFocus();
        Edit->SetEditValue(old);
        Edit->SelectAllText();
        desktop.Key(VK_DELETE);
        Open();
        desktop.Key(VK_TAB);
        EXPECT_TRUE(Next->Focused());
        EXPECT_TRUE(VarIsNull(Edit->EditValue()));
    }
}

TEST_F(DateEditTest, KeepsHalfADateWhenNobodyHasChosenOne) {
    Edit->Properties()->ImmediatePost = true;
    Edit->Properties()->SetDateOnError(deNull);
    for (const int key : {VK_ESCAPE, VK_F4}) {
        Edit->SelectAllText();
        desktop.Type("12/");
        Open();
        desktop.Key(key);
        EXPECT_FALSE(Edit->PopupShown());
        EXPECT_EQ(Edit->DisplayText(), "12/") << key;
    }
    Edit->Properties()->SetDateOnError(deNoChange);
    Open();
    const TPoint day = PlaceOf(DayNumberOf(Date()));
    desktop.Press(CalendarWindow(), day);
    desktop.MoveTo(CalendarWindow(), {day.X, -50});
    desktop.Release(CalendarWindow(), {day.X, -50});
    desktop.Answer(IDOK);
    desktop.Key(VK_TAB);
    EXPECT_EQ(Edit->DisplayText(), "12/");
}

TEST_F(DateEditTest, OpensWithTheDateThatIsTyped) {
    const struct {
        const char* Typed;
        int Key; // in the calendar
        const char* Moment;
    } cases[] = {{"1/2/2024", 0, "2024-01-02 09:00"},
                 {"1/2/2024", VK_RIGHT, "2024-01-03 09:00"},
                 {"1/2/2024 3:00 PM", VK_RIGHT, "2024-01-03 15:00"},
                 {"1/", VK_RIGHT, "2024-05-06 09:00"}};
    for (const auto& [typed, key, moment] : cases) {
        Edit->SetEditValue(TVariant::Date(Day(2024, 5, 5) + 9.0 / 24));
        Edit->SelectAllText();
        desktop.Type(typed);
        Open();
        desktop.Key(key);
        desktop.Key(VK_RETURN);
        EXPECT_EQ(FormatDateTime("yyyy-mm-dd hh:nn", Edit->Date()), moment) << typed;
    }
}

// Undoing the rest doesn't make it the date that was there before.
TEST_F(DateEditTest, KeepsWhatWasChosenBeforeTyping) {
    Edit->SetEditValue(TVariant::Date(Day(2024, 5, 5)));
    Open();
    desktop.Key(VK_RIGHT);
    desktop.Key(VK_RETURN);
    desktop.Type("1");
    desktop.Key('Z', ssCtrl);
    EXPECT_EQ(Edit->Text(), "5/6/2024");
    EXPECT_TRUE(Edit->HasValueToPost());
    desktop.Key(VK_ESCAPE);
    EXPECT_EQ(Edit->Text(), "5/5/2024");
}

TEST_F(DateEditTest, HasButtonsForTodayAndNone) {
    Edit->Properties()->SetInputKind(ikMask);
    Open();
    desktop.Click(Edit->Calendar()->Button(btnClear)->Handle(), {5, 5});
    EXPECT_FALSE(Edit->Modified()); // there was none before
    Edit->SetDate(Day(2020, 1, 1));
    for (const auto& [button, chosen] : {std::pair{btnToday, "2024-05-05"}, std::pair{btnClear, "none"}}) {
        Open();
        desktop.Click(Edit->Calendar()->Button(button)->Handle(), {5, 5});
        EXPECT_FALSE(Edit->PopupShown());
        EXPECT_EQ(Text(Edit->Date()), chosen);
    }
    Edit->Properties()->SetDateButtons(btnToday);
    Open();
    const TRect today = Edit->Calendar()->Button(btnToday)->BoundsRect();
    EXPECT_FALSE(Edit->Calendar()->Button(btnClear)->Visible());
    EXPECT_NEAR(today.Left, Edit->Calendar()->Width() - today.Right, 1);
}

TEST_F(DateEditTest, ItsArrowsStepWhileTheyAreHeld) {
    Open();
    const TRect arrow = Edit->Calendar()->Layout().ArrowRect(/*right*/ true);
    desktop.Press(CalendarWindow(), Middle(arrow));
    EXPECT_EQ(Text(Edit->Calendar()->FirstDate()), "2024-06-01");
    desktop.Wait(450);
    desktop.Release(CalendarWindow(), Middle(arrow));
    EXPECT_EQ(Text(Edit->Calendar()->FirstDate()), "2024-08-01");
    desktop.Wait(1000);
    EXPECT_EQ(Text(Edit->Calendar()->FirstDate()), "2024-08-01");
    EXPECT_TRUE(Edit->PopupShown());
    desktop.Wheel(CalendarWindow(), Middle(Edit->Calendar()->Layout().CaptionRect()), 120);
    EXPECT_EQ(Text(Edit->Calendar()->FirstDate()), "2024-07-01");
}

TEST_F(DateEditTest, ListsMonthsWhileItsCaptionIsHeld) {
    Open();
    const TPoint caption = Middle(Edit->Calendar()->Layout().CaptionRect());
    const int itemHeight = Edit->Calendar()->Layout().HeaderRect().Height() - 2;
    const auto at = [&](int items) { return caption + TPoint{0, items * itemHeight}; };
    desktop.Press(CalendarWindow(), caption);
    desktop.MoveTo(CalendarWindow(), at(2));
    desktop.Release(CalendarWindow(), at(2));
    EXPECT_TRUE(Edit->PopupShown());
    EXPECT_EQ(Text(Edit->Calendar()->FirstDate()), "2024-07-01");
    EXPECT_EQ(Text(Edit->Calendar()->SelectedDate()), "2024-05-05");

    desktop.Press(CalendarWindow(), caption);
    desktop.MoveTo(CalendarWindow(), at(6)); // two rows below: ten months a second
    desktop.Wait(310);
    desktop.MoveTo(CalendarWindow(), at(3));
    desktop.Release(CalendarWindow(), at(3));
    EXPECT_EQ(Text(Edit->Calendar()->FirstDate()), "2025-01-01");

    desktop.Press(CalendarWindow(), caption);
    desktop.MoveTo(CalendarWindow(), at(10));
    desktop.Release(CalendarWindow(), at(10));
    EXPECT_EQ(Text(Edit->Calendar()->FirstDate()), "2025-01-01");
}

TEST_F(DateEditTest, KeepsTheTimeOfDay) {
    const TDateTime moment = Day(2024, 5, 5) + 14.5 / 24;
    for (const bool saves : {true, false}) {
        Edit->Properties()->SetSaveTime(saves);
        Edit->SetEditValue(TVariant::Date(moment));
        Enter("5/6/2024");
        EXPECT_EQ(Edit->EditValue(), TVariant::Date(saves ? moment + 1 : Day(2024, 5, 6)));
    }
    Next->SetFocus();
    Edit->SetText("5/6/2024 6:00 AM"); // by the program
    EXPECT_EQ(Edit->EditValue(), TVariant::Date(Day(2024, 5, 6) + 0.25));
    Edit->SetEditValue(TVariant::Date(NullDate));
    Edit->SetFocus();
    EXPECT_EQ(Edit->DisplayText(), "");
    Edit->Properties()->SetSaveTime(true);
    Edit->SetEditValue(TVariant::Date(moment));
    Edit->SetFocus();
    desktop.Type("5/45/2024"); // a slip
    desktop.Answer(IDOK);
    desktop.Key(VK_TAB);
    Enter("5/5/2024");
    EXPECT_EQ(Edit->EditValue(), TVariant::Date(moment));
    Edit->SetFocus();
    desktop.Key(VK_END);
    desktop.Type(" 9:00 AM"); // another one
    desktop.Key(VK_TAB);
    EXPECT_EQ(Edit->EditValue(), TVariant::Date(Day(2024, 5, 5) + 9.0 / 24));
    Enter("");
    EXPECT_EQ(Edit->EditValue().Kind(), TVarKind::Null);
    Enter("5/6/2024"); // which never had a time
    EXPECT_EQ(Edit->EditValue(), TVariant::Date(Day(2024, 5, 6)));
    Edit->ClearValue();
    EXPECT_EQ(Edit->EditValue().Kind(), TVarKind::Null);
    Edit->SetDate(Day(2024, 5, 7) + 0.25);
    EXPECT_EQ(Edit->Date(), Day(2024, 5, 7));
}

TEST_F(DateEditTest, ReadsDatesAndWords) {
    const struct {
        const char* Typed;
        const char* Date;
    } cases[] = {{"4/7/2023", "2023-04-07"}, {"today+3", "2024-05-08"}, {"tomorrow", "2024-05-06"}};
    for (const TcxInputKind kind : {ikRegExpr, ikStandard}) {
        Edit->Properties()->SetInputKind(kind);
        for (const auto& [typed, date] : cases) {
            Enter(typed);
            EXPECT_EQ(Text(Edit->Date()), date) << kind;
        }
    }
    Edit->Properties()->SetInputKind(ikMask);
    Enter("04072023");
    EXPECT_EQ(Text(Edit->Date()), "2023-04-07");
    for (const auto& [typed, date] : {std::pair("today", "2024-05-05"), {"yesterday", "2024-05-04"}}) {
        Enter(typed);
        EXPECT_EQ(Text(Edit->Date()), date);
    }
}

TEST_F(DateEditTest, MakesWhatItIsToldOfATextThatIsNoDate) {
    Edit->Properties()->SetInputKind(ikStandard);
    Edit->Properties()->SetDateOnError(deToday);
    Enter("rubbish");
    EXPECT_EQ(Text(Edit->Date()), "2024-05-05");
    Edit->Properties()->SetDateOnError(deNull);
    Enter("rubbish");
    EXPECT_EQ(Edit->EditValue().Kind(), TVarKind::Null);
    EXPECT_EQ(Edit->DisplayText(), "");

    Edit->Properties()->SetDateOnError(deNoChange);
    desktop.Answer(IDOK);
    Enter("rubbish");
    ASSERT_EQ(desktop.MessageBoxes.size(), 1u);
    EXPECT_EQ(desktop.MessageBoxes[0].Text, "Invalid Date");
    EXPECT_TRUE(Edit->Focused());
    EXPECT_EQ(Edit->DisplayText(), "rubbish");

    Edit->Properties()->OnValidate = [](QObject*, TVariant& value, QString&, bool& error) {
        EXPECT_EQ(value, TVariant("rubbish"));
        value = "1/2/2024";
        error = false;
    };
    desktop.Key(VK_TAB);
    EXPECT_EQ(Text(Edit->Date()), "2024-01-02");
}

TEST_F(DateEditTest, StaysInItsRange) {
    Edit->Properties()->SetMinValue(Day(2024, 1, 1));
    Edit->Properties()->SetMaxValue(Day(2024, 12, 31));
    desktop.Answer(IDOK);
    Enter("1/1/2025");
    ASSERT_EQ(desktop.MessageBoxes.size(), 1u);
    EXPECT_EQ(desktop.MessageBoxes[0].Text, "Value out of bounds");
    for (const TcxInputKind kind : {ikMask, ikRegExpr}) { // what was typed can be corrected
        Edit->Properties()->SetInputKind(kind);
        Edit->Properties()->OnValidate = [](QObject*, TVariant&, QString&, bool&) {};
        desktop.Answer(IDOK);
        Enter("01/01/2025 2:30 PM");
        EXPECT_EQ(Edit->DisplayText(), "01/01/2025 2:30 PM");
        Edit->Properties()->OnValidate = nullptr;
    }
    Enter("12/31/2024");
    EXPECT_EQ(Text(Edit->Date()), "2024-12-31");
    Edit->Properties()->SetSaveTime(false);
    Edit->ClearValue();
    Enter("12/31/2024 2:30 PM"); // the last day without its time
    EXPECT_EQ(Edit->Date(), Day(2024, 12, 31));
}

TEST_F(DateEditTest, LetsOnePartBeCorrected) {
    const struct {
        const char* Region;
        int Place, Key;
        const char *Typed, *Date;
    } cases[] = {
        {"en_US", 2, VK_BACK, "0", "2019-10-24"},    {"en_US", 1, VK_DELETE, "1", "2019-11-24"},
        {"en_US", 5, VK_BACK, "5", "2019-12-25"},    {"de_DE", 2, VK_BACK, "5", "2019-12-25"},
        {"de_DE", 4, VK_DELETE, "0", "2019-10-24"},  {"ja_JP", 7, VK_BACK, "0", "2019-10-24"},
        {"ja_JP", 5, VK_BACK, "8", "2018-12-24"},    {"ja_JP", 0, VK_DELETE, "1", "1019-12-24"},
        {"ja_JP", 0, VK_HOME, "2020", "2020-12-24"}, {"ja_JP", 5, VK_HOME, "２０２０", "2020-12-24"},
    };
    for (const auto& [region, place, key, typed, date] : cases) {
        SetRegional(TRegionalSettings(QLocale(region)));
        Next->SetFocus();
        Edit->SetDate(Day(2019, 12, 24));
        Edit->SetFocus();
        Edit->SetSelStart(place);
        desktop.Key(key);
        desktop.Type(typed);
        Next->SetFocus();
        EXPECT_EQ(Text(Edit->Date()), date) << region << ' ' << place;
    }
}

// Nor is the old day the month then.
TEST_F(DateEditTest, TakesNoDayForTheMonth) {
    for (const auto& [region, month, length] : {std::tuple("en_US", 0, 1), {"de_DE", 3, 2}}) {
        SetRegional(TRegionalSettings(QLocale(region)));
        Next->SetFocus();
        Edit->SetDate(Day(2021, 8, 6));
        Edit->SetFocus();
        Edit->SetSelStart(month);
        Edit->SetSelLength(length);
        desktop.Type("15");
        desktop.Answer(IDOK);
        desktop.Key(VK_TAB);
        desktop.Key(VK_ESCAPE);
        EXPECT_EQ(Text(Edit->Date()), "2021-08-06") << region;
    }
}

// What is left is read as it stands, or not at all: no digit moves to another part.
TEST_F(DateEditTest, DeletesNothingElseThanWhatIsSelected) {
    Edit->Properties()->SetDateOnError(deNull);
    for (const char* region : {"en_US", "de_DE", "ja_JP"}) {
        SetRegional(TRegionalSettings(QLocale(region)));
        const QString text = DateToStr(Day(2019, 12, 24));
        for (int start = 0; start < text.size(); ++start)
            for (int length = 1; start + length <= text.size(); ++length) {
                Next->SetFocus();
                Edit->SetDate(Day(2019, 12, 24));
                Edit->SetFocus();
                Edit->SetSelStart(start);
                Edit->SetSelLength(length);
                if (!Edit->SelText().back().isDigit()) // it stays
                    continue;
                const auto rest = ReadWrittenDate(QString(text).remove(Edit->SelStart(), Edit->SelLength()));
                desktop.Key(VK_DELETE);
                Next->SetFocus();
                EXPECT_TRUE(Edit->Date() == NullDate || (rest && Edit->Date() == rest->Date))
                    << region << ' ' << start << ' ' << length << ' ' << Text(Edit->Date()).toStdString();
            }
    }
}

TEST_F(DateEditTest, CutsWordsOutOfWhatWasWritten) {
    Edit->SelectAllText();
    desktop.Type("8 May 2024");
    Edit->SetSelStart(2);
    Edit->SetSelLength(3);
    desktop.Key('X', ssCtrl);
    EXPECT_EQ(Edit->Text(), "8  2024"); // not 20 August
}

TEST_F(DateEditTest, TakesOnePartAfterTheOtherAmongFixedPlaces) {
    Edit->Properties()->SetInputKind(ikMask);
    const struct {
        int Start;
        const char *Typed, *Date;
    } cases[] = {{0, "1/2/2020", "2020-01-02"}, {3, "1/20", "2020-12-01"}, {0, "010220", "2020-01-02"}};
    for (const auto& [start, typed, date] : cases) {
        Next->SetFocus();
        Edit->SetDate(Day(2019, 12, 24));
        Edit->SetFocus();
        Edit->SetSelStart(start);
        desktop.Type(typed);
        Next->SetFocus();
        EXPECT_EQ(Text(Edit->Date()), date) << typed;
    }
}

// Backspace takes back the last key, also one that didn't follow the mask.
TEST_F(DateEditTest, TakesCorrectionsWhileItIsTyped) {
    const struct {
        const char *Region, *Typed; // < is Backspace
        const char* Date;
    } cases[] = {
        {"en_US", "12/24/2023<4", "2024-12-24"},     {"en_US", "122420235", "2023-12-24"},
        {"en_US", "1/2/20235", "2023-01-02"},        {"en_US", "12242023 <", "2023-12-24"},
        {"en_US", "1224x<2023", "2023-12-24"},       {"en_US", "12x<x<242023", "2023-12-24"},
        {"ja_JP", "2023/12/245<", "2023-12-24"},     {"ja_JP", "12/24/2023<2", "2022-12-24"},
        {"de_DE", "24.12.2023 1<<<4", "2024-12-24"}, {"ja_JP", "20231224<5", "2023-12-25"},
        {"en_US", "11/<<1/5/2024", "2024-11-05"},    {"de_DE", "24.1<<.12.2023", "2023-12-24"},
        {"ja_JP", "241</11/25", "2024-11-25"},       {"en_US", "20245<-08-24", "2024-08-24"},
    };
    for (const TcxInputKind kind : {ikRegExpr, ikMask})
        for (const auto& [region, typed, date] : cases) {
            SetRegional(TRegionalSettings(QLocale(region)));
            Edit->Properties()->SetInputKind(kind);
            Edit->SetDate(Day(2019, 5, 6));
            Edit->SetFocus();
            Edit->SelectAllText();
            for (const QChar key : QString(typed))
                key == '<' ? desktop.Key(VK_BACK) : desktop.Type(key);
            Next->SetFocus();
            EXPECT_EQ(Text(Edit->Date()), date) << region << ' ' << typed << ' ' << kind;
        }
}

// Nobody sees from a date what else could be typed there.
TEST_F(DateEditTest, BeepsAtWhatItRefuses) {
    for (const auto& [typed, beeps] : {std::pair("5/8/2024", 0), {"5/8/20241", 1}, {"x", 1}}) {
        Edit->SelectAllText();
        desktop.Beeps = 0;
        desktop.Type(typed);
        EXPECT_EQ(desktop.Beeps, beeps) << typed;
    }

    // Nor goes on from a date that was typed before the focus left
    Edit->SelectAllText();
    desktop.Type("5/8/2024");
    Next->SetFocus();
    Edit->SetFocus();
    desktop.Key(VK_END);
    desktop.Type("x");
    EXPECT_EQ(Edit->Text(), "5/8/2024");
}

// Though the new text may begin as the old one.
TEST_F(DateEditTest, SelectsAgainWhatWasTypedOver) {
    Edit->SetDate(Day(2019, 12, 24));
    Edit->SelectAllText();
    desktop.Type("1");
    desktop.Key('Z', ssCtrl);
    EXPECT_EQ(Edit->SelText(), "12/24/2019");
}

// A file can hold any number where a date is expected.
TEST_F(DateEditTest, OpensWithTodayForWhatIsNoDate) {
    for (const double number : {1.9e303, -1.9e303, 3e6, -693595.0, std::nan("")}) {
        Edit->SetEditValue(TVariant::Date(number));
        Open();
        EXPECT_EQ(Text(Edit->Calendar()->SelectedDate()), "2024-05-05") << number;
        desktop.Key(VK_ESCAPE);
    }
}

TEST_F(DateEditTest, ShowsItsTimeWhileItIsNotEdited) {
    Next->SetFocus();
    Edit->SetEditValue(TVariant::Date(Day(2024, 5, 5) + 0.5));
    EXPECT_EQ(Edit->DisplayText(), "5/5/2024 12:00:00 PM");
    Edit->Properties()->SetShowTime(false);
    EXPECT_EQ(Edit->DisplayText(), "5/5/2024");
}

TEST_F(DateEditTest, MayDieInItsEvents) {
    FreeInEachEvent<TcxDateEdit>([](TcxDateEdit& edit) { edit.Properties()->SetDateOnError(deNull); });
}

} // namespace
