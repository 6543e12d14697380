#include "modes/wordly/WordlyLeaderboard.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "services/social/SocialManager.h"

namespace client {

const EventInstance* FindWordlyLeaderboard() {
    const auto& social = ServiceLocator::Social;
    if (!social || !social->Events) return nullptr;
    for (const EventInstance& event : social->Events->Catalog())
        if (event.Type == EventType::WordlyGlobalDaily && event.HasStarted() && !event.HasEnded() &&
            event.IsJoinedBy("WordlyPointsEarned"))
            return &event;
    return nullptr;
}

Run CurrentWordlyLeaderboard() {
    const EventInstance* event = FindWordlyLeaderboard();
    return {.id = event ? event->UniqueId : 0};
}

void SubmitLeaderboardScore(const WordlyActiveBoardWord& word) {
    const EventInstance* event = FindWordlyLeaderboard();
    const auto* state = WordlyManager::FindWordState(word);
    const int points = state ? game::WordlyPointsForWord(*GameState::Player, *state) : 0;
    if (event && points > 0)
        ServiceLocator::Social->Events->AddPoints(*event, points,
                                                  fmt::format("wordly {} {}", word.gameBoardEtid, word.dateOffset));
}

} // namespace client
