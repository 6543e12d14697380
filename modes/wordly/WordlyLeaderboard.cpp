#include "modes/wordly/WordlyLeaderboard.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "services/social/SocialManager.h"

namespace client {

std::optional<EventInstance> FindWordlyLeaderboard() {
    const auto& social = ServiceLocator::Social;
    if (!social || !social->Events) return std::nullopt;
    for (const EventInstance& event : social->Events->GetCurrentActiveEvents())
        if (event.Type == EventType::WordlyGlobalDaily && event.IsJoinedBy("WordlyPointsEarned")) return event;
    return std::nullopt;
}

void SubmitLeaderboardScore(const WordlyActiveBoardWord& word) {
    const auto event = FindWordlyLeaderboard();
    const auto* state = WordlyManager::FindWordState(word);
    const int points = state ? game::WordlyPointsForWord(*GameState::Player, *state) : 0;
    if (event && points > 0)
        ServiceLocator::Social->Events->Earn(*event, points,
                                             fmt::format("wordly {} {}", word.gameBoardEtid, word.dateOffset));
}

} // namespace client
