#include "ui/Reminders.h"

#include "analytics/Stats.h"
#include "app/GameConstants.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/Json.h"
#include "app/util/StringUtils.h"
#include "platform/core/Dates.h"
#include "platform/core/Log.h"
#include "platform/devices/Devices.h"
#include "platform/devices/MessageHub.h"
#include "ui/localization/ILocalizationManager.h"

namespace client {

using namespace std::chrono_literals;

namespace {

const platform::Log remindersLog("client.LocalNotifManager");
constexpr auto minDelay = 10s;
constexpr auto postponedInterval = 20min; // time between notifications that are moved from the night to the morning
/// Key in a notification's data; the value is its validity in seconds.
constexpr std::string_view validForKey = "holdsFor";
constexpr auto accent = platform::Colour::FromBytes(115, 132, 138);

struct PendingNotification {
    platform::Time at;
    std::string title, body;
    const ReminderSource* source;
};

} // namespace

platform::Time PostponeFromNight(platform::Time at, platform::Time now) {
    constexpr platform::TimeSpan morning = 8h, night = 22h;
    const platform::Time local = ToLocalTime(at);
    const platform::TimeSpan timeOfDay = local - platform::GetStartOfDay(local);
    if (at - now < 1h || (timeOfDay >= morning && timeOfDay < night)) return at;
    return at + (timeOfDay < morning ? morning - timeOfDay : morning + 24h - timeOfDay);
}

namespace {
/// Moves notifications from the night to the morning, 20 minutes apart.
void PostponeAllFromNight(std::vector<PendingNotification>& pending, platform::Time now) {
    std::ranges::stable_sort(pending, {}, &PendingNotification::at);
    platform::Time earliest{};
    for (PendingNotification& each : pending) {
        const platform::Time postponed = PostponeFromNight(each.at, now);
        if (postponed == each.at) continue;
        each.at = std::max(postponed, earliest);
        earliest = each.at + postponedInterval;
    }
    std::ranges::stable_sort(pending, {}, &PendingNotification::at);
}
} // namespace

void LocalNotifManager::DoFullSchedule() const {
    // The game has not finished loading: keep the notifications that are already scheduled.
    if (!GameState::Player || !ServiceLocator::LocalizationManager ||
        !ServiceLocator::LocalizationManager->IsFullyLoaded())
        return;
    const platform::Time now = GameTime::Now();
    std::vector<PendingNotification> pending;
    for (const ReminderSource& source : sources) try {
            source.Schedule([&](platform::Time at, std::string title, std::string body) {
                if (at - now >= minDelay) pending.push_back({at, std::move(title), std::move(body), &source});
            });
        } catch (const std::exception& error) {
            // An error in one feature must not prevent the notifications of the others.
            remindersLog.Error("Caught exception scheduling {}: {}", source.StatsId, error.what());
        }
    PostponeAllFromNight(pending, now);

    platform::MessageHub& device = platform::Devices::Get().messages;
    device.CancelAll();
    for (PendingNotification& notification : pending)
        device.Schedule(
            {.title = notification.title.empty() ? std::string(GameConstants::AppDisplayName)
                                                 : std::move(notification.title),
             .text = std::move(notification.body),
             .smallIcon = "android_pn_icon",
             .colour = accent,
             // The device uses its own clock, which may differ from the game's.
             .fireTime = platform::UtcClock::now() + (notification.at - now),
             .data = json::serialize(json::object{
                 {"statsId", notification.source->StatsId},
                 {"statsAdditional", notification.source->StatsAdditional},
                 {"link", notification.source->Feature ? std::to_string(notification.source->Feature) : ""},
                 {validForKey, std::chrono::floor<std::chrono::seconds>(notification.source->ValidFor).count()}})});
}

void LocalNotifManager::CancelPendingAndOutdated() const {
    platform::MessageHub& device = platform::Devices::Get().messages;
    const platform::Time now = platform::UtcClock::now();
    for (const auto& [id, notification] : std::map(device.Scheduled())) {
        const auto data = ParseJsonObject(notification.data);
        // 0 if the notification has no expiry time.
        const std::int64_t validFor = data ? SafeGetLong(*data, validForKey) : 0;
        const bool isOutdated = validFor > 0 && now - notification.fireTime > std::chrono::seconds(validFor);
        if (notification.fireTime > now || isOutdated) device.Cancel(id);
    }
}

void LocalNotifManager::NotificationClicked(const std::string& rawData) {
    if (rawData.empty()) return;
    const auto data = ParseJsonObject(rawData);
    if (!data) return remindersLog.Error("Exception when parsing local notificaion data");
    StatsProps properties{{StatsProp::type, "local"}, {StatsProp::opened, true}};
    const std::string id = SafeGetString(*data, "statsId"), additional = SafeGetString(*data, "statsAdditional");
    if (!id.empty()) properties[StatsProp::id] = id;
    if (!additional.empty()) properties[StatsProp::additional_source] = additional;
    Stats::Count(StatsAction::notification, std::move(properties));
    feature = ParseNumber<int>(SafeGetString(*data, "link")).value_or(0);
}

} // namespace client
