// The startup step that updates the player's matches before the home screen opens.
#include "app/ExperimentNames.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "game/boot/StartupSteps.h"
#include "match/lifecycle/GameMatchManager.h"
#include "match/lifecycle/OldWackyMatches.h"
#include "platform/core/Dates.h"
#include "services/social/chat/ChatManager.h"
#include "services/social/SocialManager.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Feature.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/LivePlayer.h"
#include "state/PlayerNames.h"

namespace client {

using platform::DetachedTask;
using platform::Task;

namespace {

constexpr int instantBotCooldown = 36 * 60 * 60; // in seconds
// Minimum number of matches in which it is a returning player's turn. The game begins matches against bots to reach
// this number.
constexpr int minMatches = 4;
constexpr size_t MaxPrefetchAmount = 10;

DetachedTask<void> BeginBotMatches(GameMatchManager& matches, int count) {
    for (int i = 0; i < count; ++i)
        if (!co_await matches.Bots().CreateInstantBotMatch()) co_return;
}

/// Starts a match with a bot if there is no match in which it is the player's turn. Does so at most once per
/// `instantBotCooldown`.
DetachedTask<void> CreateInstantBotMatches(GameMatchManager& matches) {
    GameState::DidInstantBotCreate = false;
    const auto& player = *GameState::Player;
    if (!Feature::IsUnlocked(KnownETs::InstantBotMatch) || GameState::BotMatchesActivatedThisSession > 0 ||
        matches.CountMyTurns() > 0 ||
        game::GetTimeSinceTimer(player, "instant_bot_match", GameTime::Now()) <= instantBotCooldown)
        co_return;
    GameState::DidInstantBotCreate = true;
    WrapErrors(Enqueue(game::CreateSetTimerCommand("instant_bot_match", GameTime::Now())));
    co_await BeginBotMatches(matches, 1);
}

DetachedTask<void> SetupNewPlayerMatches(GameMatchManager& matches) {
    const auto isSet = [](const char* flag) { return game::GetFlag(*GameState::Player, flag, -1) != -1; };
    const int variant = game::GetExperimentVariant(ExperimentNames::NewPlayerMatches);
    if (variant <= 0 || isSet(game::Flag_FTUEComplete) || isSet("new_player_matches_set") ||
        !matches.AllMatches().empty())
        co_return;
    const int botMatches = variant == 1   ? 4
                           : variant == 2 ? 7
                                          : 0,
              humanMatches = variant == 1   ? 1
                             : variant == 2 ? 3
                                            : 0;
    co_await BeginBotMatches(matches, botMatches);
    for (int i = 0; i < humanMatches; ++i) co_await matches.Starter().BeginMatch({});
    co_await Enqueue(game::CreateSetFlagCommand("new_player_matches_set", 1));
}

DetachedTask<void> SetupReactivatedPlayerMatches(GameMatchManager& matches) {
    const int variant = game::GetExperimentVariant(ExperimentNames::ReactivatedPlayerMatches);
    if (variant <= 0 || (variant == 2 && matches.CountUnfinishedMatches() >= minMatches)) co_return;
    const int lastDay = GameState::Player->record.dau_date();
    if (variant == 1 && (lastDay < 1 || platform::DayIndex(GameTime::NowLocal()) - lastDay <= 6)) co_return;
    co_await BeginBotMatches(matches, minMatches - matches.CountMyTurns());
}

/// Returns all matches. Those in which it is the player's turn come first. Both groups are sorted by time, the latest
/// first.
std::vector<Match> SortForPrefetch(const GameMatchManager& matches) {
    std::vector<Match> sorted;
    for (const auto& [id, match] : matches.AllMatches()) sorted.push_back(match);
    std::ranges::sort(sorted, std::greater(),
                      [](const Match& match) { return std::pair(match.IsMyTurn(), match.LastMoveOn); });
    return sorted;
}

} // namespace

Task<void> MatchPrefetchInitDependencyAction::Execute() {
    GameState::BotMatchesActivatedThisSession = 0;
    if (GameMatchManager* matches = OnlineMatches()) {
        co_await matches->Invitations().ActivatePendingInvitations();
        co_await matches->Bots().AdvanceBotGames();
        co_await matches->TimeOutGames();
        co_await matches->Bots().ScheduleAndActivateBotGames();
        co_await CancelOldWackyModeMatches();
        co_await CreateInstantBotMatches(*matches);
        co_await SetupNewPlayerMatches(*matches);
        co_await SetupReactivatedPlayerMatches(*matches);

        std::vector<Match> sorted = SortForPrefetch(*matches);
        std::set<std::int64_t> opponents;
        for (const Match& match : sorted)
            if (match.OpponentId() > 0) opponents.insert(match.OpponentId());
        sorted.resize(std::min(sorted.size(), MaxPrefetchAmount));
        for (const Match& match : sorted)
            if (!match.Board) WrapErrors(matches->Boards().FetchMatchState(match));
        WrapErrors(ServiceLocator::Social->Chat->DoPresenceSubscribe({opponents.begin(), opponents.end()}));
    }
    OnComplete();
}

} // namespace client
