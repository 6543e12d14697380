#include "services/notifications/LocalNotifManager.h"

#include "analytics/Stats.h"
#include "app/GameConstants.h"
#include "app/GameState.h"
#include "app/TimeManager.h"
#include "app/util/Json.h"
#include "platform/core/Dates.h"
#include "platform/core/Log.h"
#include "platform/devices/Devices.h"
#include "platform/devices/MessageHub.h"
#include "platform/scene/Engine.h"

namespace client {

using platform::Time;

namespace {

const platform::Log logger("client.LocalNotifManager");
constexpr std::chrono::seconds leastDelay(10);

struct Sources : platform::Object {
    explicit Sources(platform::Engine&) {}
    std::vector<LocalNotifManager::Source> all;
};

platform::MessageHub& Hub() { return platform::Devices::Get().messages; }

bool IsPlanned(const Reminder& reminder, Time now) {
    if (reminder.Time < now)
        logger.Error("Requested a local notification in the past {}", platform::ToIsoText(reminder.Time));
    else if (reminder.Time < now + leastDelay)
        logger.Warn("Not scheduling local notif {} - delay is less than min delay", reminder.Body);
    return reminder.Time >= now + leastDelay;
}

} // namespace

void LocalNotifManager::AddSource(Source source) {
    platform::Engine::Get().Part<Sources>().all.push_back(std::move(source));
}

Time LocalNotifManager::NextLocalHour(int hour, Time from) {
    const auto offset = platform::UtcOffset(from);
    Time wanted = platform::GetStartOfDay(from + offset) + std::chrono::hours(hour);
    if (wanted < from + offset) wanted += std::chrono::days(1);
    return wanted - platform::UtcOffset(wanted - offset); // the clocks may have been changed until then
}

void LocalNotifManager::Init() {
    Hub().MakeChannel("default", "Default", "All Notifications");
    NotificationClicked(Hub().LaunchData());
}

void LocalNotifManager::DoFullSchedule() {
    if (!GameState::Player || !GameState::LoadComplete) return;
    const Time now = GameTime::Now();
    std::vector<Reminder> reminders;
    for (const Source& source : platform::Engine::Get().Part<Sources>().all) {
        try {
            std::ranges::copy_if(source(), std::back_inserter(reminders),
                                 [&](const Reminder& reminder) { return IsPlanned(reminder, now); });
        } catch (const std::exception& error) { // the others still remind him
            logger.Error("Caught exception scheduling {}", error.what());
        }
    }
    std::ranges::stable_sort(reminders, {}, &Reminder::Time);
    Hub().CancelAll();
    for (Reminder& reminder : reminders) {
        const json::object data{
            {"statsId", reminder.StatsId}, {"statsAdditional", reminder.StatsAdditional}, {"link", reminder.Link}};
        Hub().Schedule({.title = reminder.Title.empty() ? std::string(GameConstants::AppDisplayName) : reminder.Title,
                        .text = std::move(reminder.Body),
                        .smallIcon = "android_pn_icon",
                        .largeIcon = std::move(reminder.LargeIcon),
                        .colour = platform::Colour::FromBytes(115, 132, 138, 255),
                        .fireTime = reminder.Time,
                        .data = json::serialize(data)});
    }
}

void LocalNotifManager::NotificationClicked(const std::string& rawData) {
    if (rawData.empty()) return;
    const auto data = ParseJsonObject(rawData);
    if (!data) return logger.Error("Exception when parsing local notificaion data");
    const std::string id = SafeGetString(*data, "statsId"), additional = SafeGetString(*data, "statsAdditional");
    logger.Info("Local Notification Opened | statsId:{}, statsAdditional:{}", id, additional);
    StatsProps properties{{StatsProp::type, "local"}, {StatsProp::opened, true}};
    if (!id.empty()) properties[StatsProp::id] = id;
    if (!additional.empty()) properties[StatsProp::additional_source] = additional;
    Stats::Count(StatsAction::notification, std::move(properties));
    link = SafeGetString(*data, "link");
}

void RegisterLocalNotifications(Features& features) { features.Manager(ServiceLocator::LocalNotifs); }

} // namespace client
