#include "state/PlayerLifecycle.h"

#include "analytics/Stats.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "state/Flags.h"
#include "state/HighStakes.h"
#include "state/OldRecords.h"

namespace game {

using std::chrono::days;
using std::chrono::duration_cast;
using std::chrono::seconds;

namespace {
constexpr int FirstEntityId = 1000; // `last_entity_id` of a new save; its first entity gets the id 1001

bool IsServerTimeKnown() {
    const auto& time = client::ServiceLocator::Time;
    return time && time->HasBeenSynchronized();
}

/// Returns how long the player has been away. If the player has been online before, the result is limited by the
/// server's time, because the device's clock may be wrong. It is 0 while the server's time is unknown.
TimeSpan TimeAway(const Player& player, Time now) {
    if (player.login_count() == 0) return {};
    const TimeSpan away = now - ToTime(player.last_seen_date());
    if (!player.has_last_seen_by_service()) return away;
    return IsServerTimeKnown() ? std::min(away, now - ToTime(player.last_seen_by_service())) : TimeSpan();
}
} // namespace

Player CreatePlayer(Time now, std::int64_t userId) {
    Player player;
    player.set_id(userId);
    *player.mutable_install_date() = ToTimestamp(now);
    player.set_last_entity_id(FirstEntityId);
    player.mutable_player_history();
    std::random_device source;
    player.set_global_rng_seed(std::uniform_int_distribution(0, 0x7ffffffd)(source));
    return player;
}

void InitPlayer(LivePlayer& player) {
    if (!player.record.has_high_stakes()) AddAuditEntry(*player.record.mutable_high_stakes(), "Initialized State");
    TrimRecord(player.record);
}

void BeginSession(LivePlayer& player, Time now) {
    Player& record = player.record;
    if (record.login_count() > 0) TimeSinceLastSession = now - ToTime(record.last_seen_date());
    const int daysAway = int(duration_cast<days>(TimeSinceLastSession).count());
    if (const int absence = int(duration_cast<days>(TimeAway(record, now)).count()); absence >= 7)
        (*record.mutable_flags())[longAbsenceFlag] = std::max(absence, GetFlag(record, longAbsenceFlag, 0));
    if (IsServerTimeKnown()) *record.mutable_last_seen_by_service() = ToTimestamp(now);
    auto& history = *record.mutable_player_history();
    history.set_session_count(history.session_count() + 1);
    record.set_login_count(record.login_count() + 1);
    *record.mutable_last_seen_date() = ToTimestamp(now);
    client::Stats::Count(client::StatsAction::begin_session, {{client::StatsProp::days_of_inactivity, daysAway}});
}

int SecondsSinceInstall(const Player& player, Time now) {
    return int(duration_cast<seconds>(now - ToTime(player.install_date())).count());
}

int DaysSinceInstall(const Player& player) {
    const Time now = IsServerTimeKnown() ? client::ServiceLocator::Time->GameTime() : platform::UtcClock::now();
    return int(duration_cast<days>(now - ToTime(player.install_date())).count());
}

TimeSpan PlaytimeToday(const Player& player, Time deviceTime) {
    TimeSpan played = seconds(std::max<std::int64_t>(player.daily_session_seconds(), 0));
    if (player.has_session_time()) played += std::max(deviceTime - ToTime(player.session_time()), TimeSpan::zero());
    return played;
}

} // namespace game
