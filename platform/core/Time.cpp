#include "platform/core/Time.h"

#include "platform/core/MainLoop.h"
#include "platform/core/TestDate.h"

#include <algorithm>
#include <charconv>

using namespace std::chrono;

namespace platform {

namespace {
std::optional<Time> mainLoopStart;

Time MachineTime() { return UnixEpoch + duration_cast<TimeSpan>(system_clock::now().time_since_epoch()); }
TimeSpan LoopTime() { return round<TimeSpan>(MainLoop::Get().RealTime()); }
} // namespace

Time UtcClock::now() noexcept { return mainLoopStart ? *mainLoopStart + LoopTime() : MachineTime(); }

void SetTestDate(std::optional<Time> now) {
    mainLoopStart = now;
    if (now) *mainLoopStart -= LoopTime();
}

std::string ToIsoText(Time time) {
    const year_month_day date(DayOf(time));
    const hh_mm_ss timeOfDay(time - StartOf(DayOf(time)));
    auto text = fmt::format("{:04}-{:02}-{:02}T{:02}:{:02}:{:02}", int(date.year()), unsigned(date.month()),
                            unsigned(date.day()), timeOfDay.hours().count(), timeOfDay.minutes().count(),
                            timeOfDay.seconds().count());
    if (const auto fraction = timeOfDay.subseconds().count()) {
        text += fmt::format(".{:07}", fraction);
        text.erase(text.find_last_not_of('0') + 1);
    }
    return text + 'Z';
}

namespace {

/// Parses fixed-width numbers and separators from the front of a text. After the first mismatch, HasFailed() stays
/// true.
class IsoReader {
public:
    explicit IsoReader(std::string_view text) : rest(text) {}

    int Number(size_t digits) {
        int value = 0;
        if (rest.size() < digits) return Fail();
        for (const char c : rest.substr(0, digits)) {
            if (c < '0' || c > '9') return Fail();
            value = value * 10 + (c - '0');
        }
        rest.remove_prefix(digits);
        return value;
    }
    bool Skip(std::string_view anyOf) {
        if (rest.empty() || !anyOf.contains(rest[0])) return false;
        rest.remove_prefix(1);
        return true;
    }
    void Expect(std::string_view anyOf) {
        if (!Skip(anyOf)) Fail();
    }
    /// Parses the digits after the decimal point. Ignores everything below 100 ns.
    TimeSpan Fraction() {
        TimeSpan value{}, step = 1s;
        if (AtEnd() || !IsDigit()) Fail();
        for (; !AtEnd() && IsDigit(); rest.remove_prefix(1)) value += (rest[0] - '0') * (step /= 10);
        return value;
    }
    bool AtEnd() const { return rest.empty(); }
    char Next() const { return rest.empty() ? '\0' : rest[0]; }
    bool HasFailed() const { return failed; }

private:
    bool IsDigit() const { return rest[0] >= '0' && rest[0] <= '9'; }
    int Fail() {
        failed = true;
        rest = {};
        return 0;
    }

    std::string_view rest;
    bool failed = false;
};

} // namespace

std::optional<Time> ParseIsoTime(std::string_view text) {
    IsoReader reader(text);
    const year years(reader.Number(4));
    reader.Expect("-");
    const month months(reader.Number(2));
    reader.Expect("-");
    const year_month_day date(years, months, day(reader.Number(2)));
    TimeSpan timeOfDay{};
    if (!reader.AtEnd()) {
        reader.Expect("Tt ");
        const int hour = reader.Number(2);
        reader.Expect(":");
        const int minute = reader.Number(2);
        const int second = reader.Skip(":") ? reader.Number(2) : 0;
        if (hour > 23 || minute > 59 || second > 59) return {};
        timeOfDay = hours(hour) + minutes(minute) + seconds(second);
        if (reader.Skip(".")) timeOfDay += reader.Fraction();
        if (const char sign = reader.Next(); sign == '+' || sign == '-') {
            reader.Skip("+-");
            const hours offsetHours(reader.Number(2));
            reader.Skip(":");
            const minutes offset = offsetHours + minutes(reader.AtEnd() ? 0 : reader.Number(2));
            timeOfDay -= sign == '+' ? offset : -offset;
        } else {
            reader.Skip("Zz");
        }
    }
    if (reader.HasFailed() || !reader.AtEnd() || !date.ok() || date.year() < year(1)) return {};
    return StartOf(date) + timeOfDay;
}

std::ostream& operator<<(std::ostream& stream, Time time) { return stream << ToIsoText(time); }

} // namespace platform

namespace game {

Time ToTime(const google::protobuf::Timestamp& stamp) {
    constexpr seconds epoch = duration_cast<seconds>(platform::UnixEpoch.time_since_epoch());
    constexpr seconds lastSecond = floor<seconds>(platform::LatestTime.time_since_epoch());
    if (stamp.seconds() < -epoch.count()) return EarliestTime;
    if (stamp.seconds() > (lastSecond - epoch).count()) return platform::LatestTime;
    return platform::UnixEpoch + seconds(stamp.seconds()) +
           duration_cast<TimeSpan>(nanoseconds(std::clamp(stamp.nanos(), 0, 999'999'999)));
}

google::protobuf::Timestamp ToTimestamp(Time time) {
    const auto sinceEpoch = time - platform::UnixEpoch;
    const auto wholeSeconds = floor<seconds>(sinceEpoch);
    google::protobuf::Timestamp stamp;
    stamp.set_seconds(wholeSeconds.count());
    stamp.set_nanos(int(nanoseconds(sinceEpoch - wholeSeconds).count()));
    return stamp;
}

} // namespace game
