#pragma once

#include "ui/Features.h"

namespace client {

/// Something that the device says at its time, while the game does not run.
struct Reminder {
    platform::Time Time;
    std::string Body;
    std::string Title, LargeIcon; // empty: the game's name, and none
    std::string StatsId, StatsAdditional;
    std::string Link; // what the game does when it is opened by it
};

/// Plans all reminders anew whenever the player leaves: whoever comes back is not reminded.
class LocalNotifManager : public platform::Object {
public:
    using Source = std::function<std::vector<Reminder>()>;
    /// Features say when they register what they would remind the player of.
    static void AddSource(Source source);
    /// The first moment from then on at which the device's clock shows that full hour.
    static platform::Time NextLocalHour(int hour, platform::Time from);

    void Init();
    void OnSuspend() { DoFullSchedule(); }
    void DoFullSchedule();
    /// The link of the reminder that opened the game; empty when none did.
    const std::string& Link() const { return link; }

private:
    void NotificationClicked(const std::string& rawData);
    std::string link;
};

void RegisterLocalNotifications(Features& features);

} // namespace client
