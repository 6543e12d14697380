#include "platform/core/Time.h"

#include <gtest/gtest.h>

using namespace std::chrono;
using game::ToTime;
using game::ToTimestamp;

namespace platform {

TEST(TimeTest, SurvivesConversionToTimestamps) {
    const Time moments[] = {EarliestTime, UnixEpoch - TimeSpan(1), UnixEpoch,
                            StartOf(2024y / 3 / 10) + 23h + TimeSpan(1'234'567), LatestTime};
    for (const Time moment : moments) EXPECT_EQ(ToTime(ToTimestamp(moment)), moment);
    EXPECT_EQ(ToTimestamp(EarliestTime).seconds(), -62'135'596'800);
}

TEST(TimeTest, ClampsTimestampsOutsideTheCalendar) {
    google::protobuf::Timestamp stamp;
    stamp.set_seconds(std::numeric_limits<std::int64_t>::min());
    EXPECT_EQ(ToTime(stamp), EarliestTime);
    stamp.set_seconds(std::numeric_limits<std::int64_t>::max());
    EXPECT_EQ(ToTime(stamp), LatestTime);
}

TEST(TimeTest, ParsesAndFormatsIsoTexts) {
    const Time noon = StartOf(2024y / 5 / 1) + 12h + 30min;
    const struct {
        const char* text;
        std::optional<Time> time;
    } cases[] = {
        {"2024-05-01", StartOf(2024y / 5 / 1)},
        {"2024-05-01T12:30:00Z", noon},
        {"2024-05-01 12:30", noon},
        {"2024-05-01T14:30:00+02:00", noon},
        {"2024-05-01T05:00:00.0-0730", noon},
        {"2024-05-01T12:30:00.123456789Z", noon + TimeSpan(1'234'567)},
        {"0001-01-01T00:00:00Z", EarliestTime},
        {"2024-02-30", {}},
        {"2024-05-01T24:00:00Z", {}},
        {"2024-05-01T12:30:00Zebra", {}},
        {"2024-05-01T12:30:00.Z", {}},
        {"2024-05", {}},
        {"soon", {}},
        {"", {}},
    };
    for (const auto& c : cases) EXPECT_EQ(ParseIsoTime(c.text), c.time) << c.text;
    EXPECT_EQ(ToIsoText(noon), "2024-05-01T12:30:00Z");
    EXPECT_EQ(ToIsoText(noon + 50ms), "2024-05-01T12:30:00.05Z");
    EXPECT_EQ(ToIsoText(UnixEpoch - TimeSpan(1)), "1969-12-31T23:59:59.9999999Z");
}

} // namespace platform
