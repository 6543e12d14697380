#include "match/lifecycle/MatchTimes.h"

#include "app/TimeManager.h"
#include "platform/core/Dates.h"
#include "ui/Loc.h"

namespace client {

namespace {

constexpr int botOnlineTime = 300, botArrivalLead = 35, botTurnTime = 30, maxBotDelay = 24 * 3600; // seconds

} // namespace

std::int64_t UnixNow() { return std::int64_t(platform::ToUnixTime(GameTime::Now())); }

bool IsBotActionDue(std::int64_t dueTime, std::int64_t now) { return dueTime <= now || dueTime - now > maxBotDelay; }

ExpiryNotifications GenerateExpiryMessages(const FormatConfiguration& format, int stakes) {
    ExpiryNotifications messages;
    if (!format.EnableExpiry) return messages;
    const bool isFast = format.FormatName == "Fast" || format.FormatName == "FastBots";
    const std::string kind = std::string(stakes > 0 ? "_stakes" : "") + (isFast ? "_fast" : "");
    for (int remindersLeft = int(format.ExpiryReminders.size()); const int delay : format.ExpiryReminders) {
        const std::string specificKey = fmt::format("expiry_{}{}", delay, kind);
        messages.push_back(
            {.Delay = delay,
             .Copy = Loc::alize(Loc::HasKey(game::General, specificKey) ? specificKey : "expiry_generic" + kind),
             .Title = Loc::alize(remindersLeft > 2 ? "expiry_title_match_reminder" : "expiry_title_match_expiry")});
        --remindersLeft;
    }
    messages.push_back({.Delay = format.ExpirySeconds,
                        .Copy = Loc::alize("expiry_over"),
                        .Title = Loc::alize("expiry_title_match_expired"),
                        .Final = true});
    return messages;
}

ExpiryNotifications GenerateExpiryMessages(const Match& match) {
    return GenerateExpiryMessages(match.FormatConfiguration, match.StakesAmount);
}

bool ExpiresSoon(const Match& match, const std::vector<int>& defaultReminders, std::int64_t now) {
    const FormatConfiguration& format = match.FormatConfiguration;
    if (!format.EnableExpiry || match.LastMoveOn < 1 || !match.CanBeExpired || match.IsPractice) return false;
    // The reminders are counted from the start of the turn. After an outage, the service gives players more time by
    // increasing ExpiresOn. So the start is calculated from ExpiresOn, if the service has sent it.
    const std::int64_t turnBegan = match.ExpiresOn > 0 ? match.ExpiresOn - format.ExpirySeconds : match.LastMoveOn;
    if (now > turnBegan + format.ExpirySeconds) return true;
    const auto& reminders = format.ExpiryReminders.size() == 1 ? defaultReminders : format.ExpiryReminders;
    if (reminders.empty()) return false;
    const size_t firstUrgent = format.ExpiryReminders.size() > 3 ? format.ExpiryReminders.size() - 3 : 0;
    return now > turnBegan + reminders[firstUrgent];
}

bool IsBotOnlineForMatch(const Match& match, std::int64_t now) {
    if (!match.IsBotMatch || match.IsStakesMatch()) return false;
    if (match.IsMyTurn()) return now - match.LastMoveOn < botOnlineTime && match.TurnCount != 1;
    const std::int64_t untilBotMove = match.BotActsOn - now;
    return now - match.LastBotMoveOn < botOnlineTime ||
           (untilBotMove > -botOnlineTime && untilBotMove < botArrivalLead);
}

bool IsBotTurnMatchActive(const Match& match, std::int64_t now) {
    return match.IsBotMatch && !match.IsMyTurn() && match.BotActsOn - now < botTurnTime;
}

} // namespace client
