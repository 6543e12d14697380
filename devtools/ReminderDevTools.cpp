// Developer tools for local notifications.
#include "devtools/ReminderDevTools.h"
#include "app/TimeManager.h"
#include "app/util/Json.h"
#include "app/util/TimeFormat.h"
#include "devtools/DeveloperDialog.h"
#include "platform/devices/Devices.h"
#include "platform/devices/MessageHub.h"
#include "platform/draw/Markup.h"
#include "ui/Reminders.h"

namespace client {
namespace {

constexpr auto testDelay = std::chrono::seconds(11); // notifications that are due in less than 10 seconds are dropped

/// The notifications that developers send for testing. They are stored here because each new schedule replaces all
/// notifications of the game.
struct TestNotifications : platform::Object {
    explicit TestNotifications(platform::Engine&) {}
    std::vector<platform::LocalNotification> notifications;
};
std::vector<platform::LocalNotification>& GetTestNotifications() {
    return platform::Engine::Get().Part<TestNotifications>().notifications;
}

std::string Describe(const platform::LocalNotification& notification) {
    const auto data = ParseJsonObject(notification.data).value_or(json::object());
    const std::string additional = SafeGetString(data, "statsAdditional");
    return platform::Markup::Escape(fmt::format(
        "{}\n{}\nIcons: [small:{}] [large:{}]\nFires At: {}\nFires In: {}\nStats: {}{}", notification.title,
        notification.text, notification.smallIcon, notification.largeIcon, platform::ToIsoText(notification.fireTime),
        FormatTime(notification.fireTime - platform::UtcClock::now(), 2), SafeGetString(data, "statsId"),
        additional.empty() ? "" : " - " + additional));
}

/// Returns the scheduled notifications, beginning with the next one.
std::vector<DeveloperRow> Reminders() {
    auto& device = platform::Devices::Get().messages;
    std::vector<platform::LocalNotification> planned;
    for (const auto& [id, notification] : device.Scheduled())
        if (notification.fireTime > platform::UtcClock::now()) planned.push_back(notification);
    if (planned.empty()) return {{"No notifications are scheduled.", {}}};
    std::ranges::stable_sort(planned, {}, &platform::LocalNotification::fireTime);
    std::vector<DeveloperRow> rows;
    for (auto& notification : planned) {
        std::string text = Describe(notification);
        rows.push_back({std::move(text), {{"Fire in 10 s", [copy = std::move(notification)] {
                                               GetTestNotifications().push_back(copy);
                                               LocalNotifManager::Get().DoFullSchedule();
                                           }}}});
    }
    return rows;
}

const DeveloperTools reminderTools([](DeveloperTools& tools) {
    tools.pages.emplace("Local Notif", &Reminders);
    tools.Button("Local Notif", [] {
        LocalNotifManager::Get().DoFullSchedule();
        DeveloperDialog::Display("Local Notif");
    });
});

} // namespace

void ScheduleTestNotifications(const ScheduleReminder& schedule) {
    for (const platform::LocalNotification& notification : GetTestNotifications())
        schedule(GameTime::Now() + testDelay, notification.title, notification.text);
}

} // namespace client
