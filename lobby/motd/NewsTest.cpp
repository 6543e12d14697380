#include "app/util/Json.h"
#include "platform/core/Files.h"
#include "platform/core/TestFolders.h"
#include "platform/scene/Assets.h"

#include <gtest/gtest.h>

namespace client {

namespace {

using UnixTime = std::int64_t; // in seconds
constexpr UnixTime hour = 3600, day = 24 * hour, week = 7 * day;
/// The tested period: 33 weeks from a Friday in December. It includes the change to summer time.
constexpr UnixTime testStart = 1'798'156'800, testEnd = testStart + 33 * week;

struct EventRun {
    UnixTime begins, ends;
    std::size_t number = 0;
    bool Includes(UnixTime now) const { return begins <= now && now < ends; }
};

/// Something that the text of a message says about an event. The test checks whether it is true.
enum class ClaimKind {
    Runs,
    IsOver,      // the event has ended within the last three days
    EndsIn,      // the event is running and ends within `days`
    EndsInAbout, // the event is running and ends between `days` - 2 and `days` days from now
    ComesIn,     // the next run of the event begins within `days`
    ComesNextWeek,
    BeginsAboutNow, // the event has begun within the last two days, or begins within a day
    FillsWeekend,   // the event is running around midnight between Saturday and Sunday
    UntilDay        // here `days` is a weekday: the event ends on that day or on the next one
};
enum Weekday { Sunday, Monday, Tuesday, Wednesday, Thursday, Friday, Saturday };
struct Claim {
    std::string event;
    ClaimKind kind;
    int days = 0;
};

/// What each message says about events, by the header of the message. List all messages here, so that the test can
/// check them.
const std::map<std::string_view, std::vector<Claim>> claims{
    {"Wins count more now", {{"league_sunday", ClaimKind::Runs}, {"league", ClaimKind::EndsIn, 2}}},
    {"Last chance to move up", {{"league_sunday", ClaimKind::Runs}, {"league", ClaimKind::EndsIn, 2}}},
    {"Captain Owl reads at night", {{"duel_journey", ClaimKind::Runs}, {"long_words", ClaimKind::UntilDay, Wednesday}}},
    {"Madam Fox has hidden her words", {{"duel_journey", ClaimKind::Runs}}},
    {"Big Bear guards his honey",
     {{"duel_journey", ClaimKind::Runs}, {"big_turns", ClaimKind::IsOver}, {"long_words", ClaimKind::Runs}}},
    {"Robo 9 has worked it all out", {{"duel_journey", ClaimKind::Runs}}},
    {"Doctor Ink has eight arms", {{"duel_journey", ClaimKind::Runs}, {"long_words", ClaimKind::Runs}}},
    {"Lady Tiger smells wrong letters", {{"duel_journey", ClaimKind::Runs}}},
    {"Admiral Frost keeps cool",
     {{"duel_journey", ClaimKind::Runs},
      {"long_words", ClaimKind::UntilDay, Wednesday},
      {"big_turns", ClaimKind::ComesIn, 3}}},
    {"Commander Nova has landed", {{"duel_journey", ClaimKind::EndsInAbout, 7}, {"league", ClaimKind::BeginsAboutNow}}},
    {"Wacky days: bonus rain", {{"wacky_mode", ClaimKind::UntilDay, Thursday}}},
    {"Wacky days: only words", {{"wacky_mode", ClaimKind::UntilDay, Thursday}}},
    {"Wacky days: quick and rich", {{"wacky_mode", ClaimKind::UntilDay, Thursday}}},
    {"Last call for long words", {{"long_words", ClaimKind::EndsIn, 1}, {"big_turns", ClaimKind::ComesIn, 1}}},
    {"Five letters or more?", {{"long_words", ClaimKind::EndsIn, 1}, {"big_turns", ClaimKind::ComesIn, 1}}},
    {"Now big turns count", {{"long_words", ClaimKind::IsOver}, {"big_turns", ClaimKind::UntilDay, Sunday}}},
    {"20 points in one turn?", {{"long_words", ClaimKind::IsOver}, {"big_turns", ClaimKind::UntilDay, Sunday}}},
    {"Wacky days are over",
     {{"wacky_mode", ClaimKind::IsOver},
      {"wacky_mode", ClaimKind::ComesNextWeek},
      {"qb_wpt_pro", ClaimKind::FillsWeekend}}},
    {"Back to the usual rules",
     {{"wacky_mode", ClaimKind::IsOver},
      {"wacky_mode", ClaimKind::ComesNextWeek},
      {"qb_wpt_pro", ClaimKind::FillsWeekend}}},
    {"Time for the tourney",
     {{"qb_wpt_pro", ClaimKind::Runs}, {"qb_wpt_pro", ClaimKind::FillsWeekend}, {"race", ClaimKind::ComesNextWeek}}},
    {"Where do you stand?",
     {{"qb_wpt_pro", ClaimKind::Runs}, {"qb_wpt_pro", ClaimKind::FillsWeekend}, {"race", ClaimKind::ComesNextWeek}}},
    {"A new pass has begun", {{"reward_pass", ClaimKind::EndsInAbout, 28}}},
    {"The winter letters are over", {{"winter", ClaimKind::IsOver}}},
    {"The summer letters are over", {{"summer", ClaimKind::IsOver}}},
};

bool IsTrue(const Claim& claim, const std::vector<EventRun>& runs, UnixTime now, UnixTime offset) {
    const auto running = std::ranges::find_if(runs, [&](const EventRun& run) { return run.Includes(now); });
    const auto next = std::ranges::find_if(runs, [&](const EventRun& run) { return run.begins > now; });
    const bool isRunning = running != runs.end();
    const auto local = [&](UnixTime moment) { return moment + offset; };
    const auto weekdayOf = [&](UnixTime moment) { return (local(moment) / day + 4) % 7; };
    const auto startOfNext = [&](int weekday) { // returns the start of the next such weekday; today counts
        return now - local(now) % day + (weekday + 7 - weekdayOf(now)) % 7 * day;
    };
    switch (claim.kind) {
    case ClaimKind::Runs: return isRunning;
    case ClaimKind::IsOver:
        return !isRunning && std::ranges::any_of(runs, [&](const EventRun& run) {
            return run.ends <= now && now - run.ends <= 3 * day;
        });
    case ClaimKind::EndsIn: return isRunning && running->ends - now <= claim.days * day;
    case ClaimKind::EndsInAbout:
        return isRunning && running->ends - now <= claim.days * day && running->ends - now >= (claim.days - 2) * day;
    case ClaimKind::ComesIn: return next != runs.end() && next->begins - now <= claim.days * day;
    case ClaimKind::ComesNextWeek: {
        const UnixTime monday = startOfNext(Monday) + (weekdayOf(now) == Monday ? week : 0);
        return next != runs.end() && next->begins >= monday && next->begins < monday + week;
    }
    case ClaimKind::BeginsAboutNow:
        return (isRunning && now - running->begins <= 2 * day) || (next != runs.end() && next->begins - now <= day);
    case ClaimKind::FillsWeekend: {
        const UnixTime sunday = startOfNext(Sunday);
        return std::ranges::any_of(runs, [&](const EventRun& run) {
            return run.Includes(sunday - 12 * hour) && run.Includes(sunday + 12 * hour);
        });
    }
    case ClaimKind::UntilDay: {
        const UnixTime begins = std::max(now, startOfNext(claim.days));
        return isRunning && running->ends > begins && running->ends < begins + 2 * day;
    }
    }
    return false;
}

} // namespace

class NewsTest : public testing::Test {
protected:
    struct Campaign {
        std::string name;
        std::vector<EventRun> runs;
        json::array rotation;
    };

    NewsTest() {
        const auto data = platform::SourceFolder() / "data";
        const auto read = [&](const std::filesystem::path& file) {
            return ParseJsonObject(platform::ReadFile(data / file).value()).value();
        };
        for (const auto& file : std::filesystem::directory_iterator(data / "community/events"))
            events[file.path().stem()] = Repeat(read(file.path()), "FirstStart", "LengthSeconds", "RepeatSeconds");
        const json::object rules = read("community/rules.json");
        events["league"] = Repeat(rules.at("League").as_object(), "RecurBaseTime", "RecurSeconds", "RecurSeconds");
        const json::value race = read("templates/modes/e_feature_race_mode.json");
        events["race"] = Repeat(race.at_pointer("/components/raceMode/configs/0/schedule").as_object(), "startTime",
                                "duration", "recurDuration");
        for (const char* season : {"winter", "summer"}) {
            const json::value collection = read(fmt::format("templates/events/e_collection_{}.json", season));
            const auto number = [&](const char* at) { return collection.at_pointer(at).to_number<int>(); };
            for (int year = 2026; year < 2028; ++year) {
                const std::chrono::sys_days startDate{std::chrono::year(year) /
                                                      number("/components/collectionEvent/startDate/month") /
                                                      number("/components/collectionEvent/startDate/day")};
                const UnixTime begins = startDate.time_since_epoch().count() * day;
                events[season].push_back({begins, begins + number("/components/collectionEvent/durationSeconds")});
            }
        }
        for (const json::value& raw : rules.at("LiveOps").as_array()) {
            const json::object& campaign = raw.as_object();
            campaigns.push_back({SafeGetString(campaign, "TemplateName"),
                                 Repeat(campaign, "FirstStart", "LengthSeconds", "RepeatSeconds"),
                                 campaign.at("TakeTurns").as_array()});
            events[campaigns.back().name] = campaigns.back().runs;
        }
    }

    static std::vector<EventRun> Repeat(const json::object& rules, const char* startKey, const char* lengthKey,
                                        const char* repeatKey) {
        std::vector<EventRun> runs;
        UnixTime begins = SafeGetLong(rules, startKey);
        for (std::size_t number = 0; begins < testEnd + 2 * week; ++number, begins += SafeGetLong(rules, repeatKey))
            if (const UnixTime ends = begins + SafeGetLong(rules, lengthKey); ends > testStart - 2 * week)
                runs.push_back({begins, ends, number});
        return runs;
    }
    /// Returns the weekdays that occur in the text, in the order of the week.
    static std::vector<int> DaysNamedIn(const std::string& text) {
        constexpr std::array<std::array<const char*, 2>, 7> names{{{"Sunday", "воскресень"},
                                                                   {"Monday", "понедельник"},
                                                                   {"Tuesday", "вторник"},
                                                                   {"Wednesday", "сред"},
                                                                   {"Thursday", "четверг"},
                                                                   {"Friday", "пятниц"},
                                                                   {"Saturday", "суббот"}}};
        std::vector<int> named;
        for (int weekday = 0; weekday < 7; ++weekday)
            for (const char* name : names[std::size_t(weekday)])
                if (text.contains(name)) named.push_back(weekday);
        return named;
    }

    std::map<std::string, std::vector<EventRun>> events;
    std::vector<Campaign> campaigns;
};

TEST_F(NewsTest, StatementsAreTrueAtAllTimesInAllTimeZones) {
    for (const Campaign& campaign : campaigns)
        for (const auto& [begins, ends, number] : campaign.runs) {
            if (begins < testStart || begins > testEnd) continue;
            const json::value& rotationEntry = campaign.rotation[number % campaign.rotation.size()];
            std::string header;
            for (const json::value& effect : rotationEntry.at("Effects").as_array()) {
                if (effect.at("EffectType") != "MOTD") continue;
                const json::object& message = effect.at("MOTD").as_object();
                if (header.empty()) header = SafeGetString(message, "Header"); // the first message is in English
                ASSERT_TRUE(claims.contains(header))
                    << header << ": the statements of this message are missing in `claims`";
                std::vector<int> days;
                for (const Claim& claim : claims.at(header))
                    if (claim.kind == ClaimKind::UntilDay) days.push_back(claim.days);
                ASSERT_EQ(DaysNamedIn(SafeGetString(message, "Header") + SafeGetString(message, "Body")), days)
                    << header << ": the weekdays in the text differ from those in `claims`";
            }
            for (const Claim& claim : claims.at(header))
                for (UnixTime now = begins; now < ends; now += hour)
                    for (int zone = -12; zone <= 14; ++zone)
                        ASSERT_TRUE(IsTrue(claim, events.at(claim.event), now, zone * hour))
                            << header << " is wrong about " << claim.event << ": " << (now - begins) / hour
                            << " h after the start of run " << number << ", in UTC" << std::showpos << zone;
        }
}

/// Tests that a player who opens the game at the same hour each day always finds an unread message.
TEST_F(NewsTest, EachDayHasUnreadMessage) {
    for (UnixTime now = testStart; now < testStart + 8 * week; now += hour)
        EXPECT_TRUE(std::ranges::any_of(campaigns,
                                        [&](const Campaign& campaign) {
                                            return std::ranges::any_of(campaign.runs, [&](const EventRun& run) {
                                                return run.Includes(now) && !run.Includes(now - day);
                                            });
                                        }))
            << (now - testStart) / day << " days after the first day, at " << now % day / hour
            << ":00, there is no new message";
}

TEST_F(NewsTest, SundayBonusLastsUntilLeagueEnds) {
    for (const EventRun& bonus : events.at("league_sunday"))
        EXPECT_TRUE(
            std::ranges::any_of(events.at("league"), [&](const EventRun& week) { return week.ends == bonus.ends; }));
}

} // namespace client
