#include "MomentForm.h"

#include <gtest/gtest.h>

TEST(MomentForm, WritesMomentsAsTheirSample) {
    const struct {
        const char* Sample;
        TTimeStamp Moment;
        const char* Written;
    } cases[] = {
        {"2023-01-02T14:30Z", {.Year = 2024, .Month = 5, .Day = 8, .Hour = 9}, "2024-05-08T09:00Z"},
        {"2023/1/2", {.Year = 2024, .Month = 5, .Day = 8}, "2024/05/08"},
        {"2023.1.2", {.Year = 2024, .Month = 5, .Day = 8, .Hour = 9}, "2024.05.08 09:00:00"},
        {"14:30", {.Year = 2024, .Month = 5, .Day = 8, .Hour = 9}, "2024-05-08 09:00"},
        {"14:30", {.Year = 1899, .Month = 12, .Day = 30, .Hour = 9, .Second = 7}, "09:00:07"},
        {"14:30", {.Year = 1899, .Month = 12, .Day = 30, .Hour = 9, .Fractions = 7}, "09:00:00.007"},
        {"14:30:15.2+02:00", {.Year = 1899, .Month = 12, .Day = 30, .Hour = 9}, "09:00:00.000+02:00"},
        {"", {.Year = 2024, .Month = 5, .Day = 8}, "2024-05-08"},
        {"", {.Year = 1899, .Month = 12, .Day = 30}, "00:00:00"},
    };
    for (const auto& [sample, parts, written] : cases) {
        TDateTime moment = 0;
        parts.ToDateTime(moment);
        EXPECT_EQ(TMomentForm::Of(sample)->Write(moment), written) << sample;
    }
    EXPECT_FALSE(TMomentForm::Of("May 8, 2024"));
}
