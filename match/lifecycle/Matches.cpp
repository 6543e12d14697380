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
    features.SocialManager(ServiceLocator::GameStakes); // it hears first what a match has become
    features.SocialManager(ServiceLocator::Matches);
    LocalNotifManager::Get().Add({"bot", "", [](const ScheduleReminder& schedule) {
                                      if (OnlineMatches()) OnlineMatches()->Bots().ScheduleNotifications(schedule);
                                  }});
    game::FeatureHooks::CountRealMatches = [] { return OnlineMatches() ? OnlineMatches()->CountMyTurns() : 0; };
}

} // namespace client
