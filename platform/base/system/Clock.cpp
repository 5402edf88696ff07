#include "Clock.h"

#include <QDateTime>

#include <algorithm>
#include <chrono>
#include <cmath>
#include <thread>

qint64 TClock::Milliseconds() const {
    using namespace std::chrono;
    return duration_cast<milliseconds>(steady_clock::now().time_since_epoch()).count();
}

TDateTime TClock::Now() const {
    const QDateTime now = QDateTime::currentDateTime();
    constexpr double millisecondsOfDay = 24 * 60 * 60 * 1000;
    return QDate(1899, 12, 30).daysTo(now.date()) + now.time().msecsSinceStartOfDay() / millisecondsOfDay;
}

void TClock::Sleep(int milliseconds) {
    std::this_thread::sleep_for(std::chrono::milliseconds(std::max(milliseconds, 0)));
}

namespace {

TClock* ClockInPlace = nullptr;

} // namespace

TClock& Clock() {
    static TClock realClock;
    return ClockInPlace ? *ClockInPlace : realClock;
}

void SetClock(TClock* clock) {
    ClockInPlace = clock;
}

TDateTime Date() {
    return std::floor(Now());
}

quint32 GetTickCount() {
    return quint32(Clock().Milliseconds());
}
