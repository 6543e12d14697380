#include "match/lifecycle/OldWackyMatches.h"

#include "app/ServiceLocator.h"
#include "match/lifecycle/GameMatchManager.h"
#include "match/rules/WackyMode.h"
#include "services/social/SocialManager.h"

namespace client {

platform::DetachedTask<void> CancelOldWackyModeMatches() {
    const GameMatchManager* matches = OnlineMatches();
    // Without the list of events, all matches would seem to belong to past events. So does nothing until the list is
    // loaded.
    if (!matches || !ServiceLocator::Social->Events || ServiceLocator::Social->Events->Catalog().empty()) co_return;
    const auto event = WackyMode::GetActiveEventInstance();
    std::vector<Match> old;
    for (const auto& [id, match] : matches->AllMatches())
        if (match.IsWackyMode() && !match.IsComplete() && (!event || match.EventId() != event->UniqueId))
            old.push_back(match);
    for (const Match& match : old) {
        if (!OnlineMatches()) co_return; // the game has restarted meanwhile
        co_await OnlineMatches()->Turns().ConcedeMatch(match, GivenUpBy::Nobody);
    }
}

} // namespace client
