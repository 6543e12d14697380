#include "modes/wordly/WordlyLeaderboard.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "platform/core/Log.h"
#include "services/social/SocialManager.h"

namespace client {

using platform::Task;

namespace {
const platform::Log logger("client.WordlyLeaderboard");
} // namespace

std::optional<EventInstance> FindWordlyLeaderboard() {
    const auto& social = ServiceLocator::Social;
    if (!social || !social->Events) return std::nullopt;
    for (const EventInstance& event : social->Events->GetCurrentActiveEvents())
        if (event.Scope == "WordlyGlobalDaily" && event.IsJoinedBy("WordlyPointsEarned")) return event;
    return std::nullopt;
}

Task<bool> SubmitLeaderboardScore(WordlyActiveBoardWord word) {
    const auto event = FindWordlyLeaderboard();
    const auto* state = WordlyManager::FindWordState(word);
    const int points = state ? game::WordlyPointsForWord(*GameState::Player, *state) : 0;
    if (!event || points < 1 || ServiceLocator::Social->IsOffline()) co_return false;
    const bool isCounted = co_await ServiceLocator::Social->Events->AddScore(
        *event, points, fmt::format("wordly {} {}", word.gameBoardEtid, word.dateOffset));
    if (!isCounted) logger.Error("failed to submit wordly leaderboard score");
    co_return isCounted;
}

Task<void> SubmitLeaderboardScores() {
    for (const auto& word : co_await ServiceLocator::WordlyManager->GetWordsOfTheDay())
        if (WordlyManager::IsFinished(word)) co_await SubmitLeaderboardScore(word);
}

} // namespace client
