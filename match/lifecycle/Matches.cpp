#include "match/lifecycle/Matches.h"

#include "match/bots/BotCommands.h"
#include "match/lifecycle/GameMatchManager.h"
#include "match/stakes/GameStakesManager.h"
#include "match/streaks/StreakCommands.h"
#include "services/social/chat/GameChatManager.h"
#include "state/FeatureHooks.h"

namespace client {

void RegisterMatches(Features& features) {
    game::AddBotCommands(*features.commands);
    game::AddStakesCommands(*features.commands);
    game::AddStreakCommands(*features.commands);
    features.SocialManager(ServiceLocator::Chat);
    // The order matters: GameStakes is registered first, so that it receives updates of matches before Matches does.
    features.SocialManager(ServiceLocator::GameStakes);
    features.SocialManager(ServiceLocator::Matches);
    const auto addReminders = [](const char* name, const char* kind,
                                 void (BotMatches::*scheduleReminders)(const ScheduleReminder&) const) {
        LocalNotifManager::Get().Add({name, kind, [scheduleReminders](const ScheduleReminder& schedule) {
                                          if (OnlineMatches()) (OnlineMatches()->Bots().*scheduleReminders)(schedule);
                                      }});
    };
    addReminders("", "", &BotMatches::ScheduleTurnReminders);
    addReminders("bot", "chat", &BotMatches::ScheduleMessageReminders);
    addReminders("bot", "invite", &BotMatches::ScheduleInvitationReminders);
    game::FeatureHooks::CountMyTurns = [] { return OnlineMatches() ? OnlineMatches()->CountMyTurns() : 0; };
}

} // namespace client
