#include "match/lifecycle/MatchStarter.h"

#include "app/ExperimentNames.h"
#include "app/GameState.h"
#include "app/PlayerPreferencesManager.h"
#include "app/ServiceLocator.h"
#include "app/util/Guid.h"
#include "app/util/Lists.h"
#include "content/KnownETs.h"
#include "levels/LevelCreatorManager.h"
#include "match/lifecycle/BotAnswers.h"
#include "match/lifecycle/MatchTimes.h"
#include "match/lifecycle/MatchTurns.h"
#include "match/rules/WackyMode.h"
#include "match/stakes/GameStakesManager.h"
#include "platform/core/Log.h"
#include "services/social/SocialManager.h"
#include "state/experiments/ExperimentManager.h"
#include "state/experiments/FTUEExperiments.h"
#include "state/Feature.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/LivePlayer.h"
#include "state/PlayerStats.h"

namespace client {

using platform::Errand;

namespace {

const platform::Log startLog("client.GameMatchManager");

constexpr int QuickplayBotHours = 6;
/// After this time the player gets a bot: opponents may keep joining without ever beginning.
constexpr platform::Seconds longestSearch(45);
constexpr std::string_view MainMatchmakingQueue = "MainQueue";

/// Fills in defaults. Boards created on the device are always English.
MatchWish Complete(MatchWish wish) {
    if (wish.difficulty.empty()) wish.difficulty = GameState::CurrentGameDifficulty();
    if (wish.locale.empty()) wish.locale = ChosenLocale();
    if (!Feature::IsUnlocked(KnownETs::FeatureServiceLevelCreator)) wish.locale = "en-US";
    return wish;
}

WantedMatch Ask(const MatchWish& wish, const FormatConfiguration* format) {
    return {.Difficulty = wish.difficulty,
            .Format = wish.format,
            .Locale = wish.locale,
            .GameMeta = wish.gameMeta,
            .Stakes = wish.stakes,
            .ExpiryMessages = format ? GenerateExpiryMessages(*format, wish.stakes) : ExpiryNotifications()};
}

bool IsOn(ExperimentName experiment) { return game::GetExperimentVariant(experiment) > 0; }

/// Whether the match may exist although the request failed: the response, the board or the start was lost.
bool MayMatchExist(int error) {
    return error == 0 || error == ServiceError::RequestTimedOutErrorCode || error == ServiceError::ResponseParseError;
}

} // namespace

int CountMatchesToPlay(const MatchManager& service) {
    return int(std::ranges::count_if(service.AllMatches() | std::views::values, [](const Match& match) {
        return !match.IsComplete() &&
               (match.CreatedBy == match.MyPlayerId || match.TurnCount > 1 || match.IsActiveMatch);
    }));
}

bool MatchStarter::WantsBotMatch(const MatchWish& wish) const {
    if (wish.forceBotMatch) return true;
    const FormatConfiguration* format = service->FindFormat(wish.format);
    if (!format || !format->BotsEnabled) return false;
    if (format->BotsDefaulted) return true;
    if (wish.stakes > 0 || !GameState::Player) return false;
    if (IsOn(ExperimentNames::BotsForever)) return true;

    const game::LivePlayer& player = *GameState::Player;
    int myTurns = 0, bots = 0;
    for (const auto& [id, match] : service->AllMatches())
        if (match.IsInProgress()) {
            myTurns += match.IsMyTurn();
            bots += match.IsBotMatch;
        }
    const std::int64_t idle = UnixNow() - player.record.last_bot_match_time();
    bool wantsBot = bots == 0 && myTurns == 0 && idle > QuickplayBotHours * 3600;
    const auto toss = [] { return Random::Shared().Next(100) < 50; };
    if (IsOn(ExperimentNames::FtueEasyBots)) wantsBot = player.record.bot_match_count() <= 9 || toss();
    if (wish.difficulty == "Hard") {
        const int variant = game::GetExperimentVariant(ExperimentNames::HardMatchMaking01);
        if (variant >= 1 && variant <= 3) wantsBot = variant == 1 || (variant == 2 && toss());
    }
    return wantsBot || (FTUEExperiments::PrefillMoreBoards() && MatchesBegun(player) <= game::Newcomer::EasyBoards);
}

MatchStarter::Result MatchStarter::BeginMatch(MatchWish wish) {
    wish = Complete(std::move(wish));
    WantedMatch wanted = Ask(wish, service->FindFormat(wish.format));
    wanted.IsBotMatch = WantsBotMatch(wish);
    wanted.QueueName = MainMatchmakingQueue;
    if (wish.locale != "en-US") wanted.QueueName += "_" + wish.locale;
    return Begin(0, std::move(wanted), std::move(wish));
}

MatchStarter::Result MatchStarter::CreateCustomMatch(std::int64_t opponentId, std::string source, MatchWish wish,
                                                     std::string invitationId, std::string rematchId) {
    wish = Complete(std::move(wish));
    WantedMatch wanted = Ask(wish, service->FindFormat(wish.format));
    wanted.Source = std::move(source);
    wanted.InvitationId = std::move(invitationId);
    wanted.RematchId = std::move(rematchId);
    wanted.IsBotMatch = ServiceLocator::Social && Contains(ServiceLocator::Social->Bots(), opponentId);
    return Begin(opponentId, std::move(wanted), std::move(wish));
}

MatchStarter::Result MatchStarter::Begin(std::int64_t opponentId, WantedMatch wanted, MatchWish wish) {
    const std::string what = fmt::format("{} {} {} {} {} {} {}", opponentId, wanted.QueueName, wanted.Format,
                                         wanted.Difficulty, wanted.Stakes, wanted.InvitationId, wanted.RematchId);
    const platform::Seconds began = platform::MainLoop::Get().RealTime();
    while (true) {
        wanted.TryId = pendingRequestIds.try_emplace(what, NewGuid()).first->second;
        CreateMatchResult begun = co_await Try(opponentId, wanted, wish);
        if (begun || !MayMatchExist(begun.error())) pendingRequestIds.erase(what);
        if (begun || begun.error() != int(game::Refusal::MatchIsOver)) co_return begun;
        if (platform::MainLoop::Get().RealTime() - began < longestSearch) continue;
        if (opponentId || wanted.IsBotMatch) co_return begun;
        wanted.IsBotMatch = true;
    }
}

MatchStarter::Result MatchStarter::Try(std::int64_t opponentId, WantedMatch wanted, MatchWish wish) {
    const bool isRematch = !wanted.RematchId.empty();
    const MatchAnswer made = opponentId ? co_await service->CreateCustomMatch(opponentId, std::move(wanted))
                                        : co_await service->FindMatch(std::move(wanted));
    if (!made.NewMatch) {
        startLog.Error("Failed to create a new match");
        co_return std::unexpected(made.ErrorCode);
    }
    const bool isDuel = !opponentId && (wish.format == "Duel" || wish.format == "FastBots");
    const Match& found = *made.NewMatch;
    // If the response to an earlier try was lost, the player may have found the match in the list, and played or
    // conceded it.
    const bool isOpponentFirst = (isRematch || isDuel) && !found.IsMyTurn(); // the opponent begins
    const bool isPlayed = found.TurnCount > 1 || (!isDuel && !isOpponentFirst && !found.IsMyTurn());
    const bool isBeingDealt =
        isOpponentFirst && found.Status == MatchStatus_Init; // both players asked at the same time
    const bool isAlone = isDuel && found.Players.size() < 2; // the service searches for some seconds
    if (isBeingDealt || isAlone) co_await platform::Wait(std::chrono::milliseconds(500));
    if (found.IsComplete() || isPlayed || isBeingDealt || isAlone)
        co_return std::unexpected(int(game::Refusal::MatchIsOver));
    const auto paid = co_await BuyIn(*made.NewMatch);
    if (!paid) co_return std::unexpected(paid.error());
    if (isOpponentFirst || paid->TurnCount > 0) co_return co_await AddPlayerToMatch(*paid);
    co_return co_await StartMatch(*paid, made.Opponent, wish, isDuel && paid->IsBotMatch && IsNextDuelMatchBotFirst());
}

bool MatchStarter::IsNextDuelMatchBotFirst() {
    constexpr const char* flag = "duelBotRollFlag"; // positive: the bot's starts in a row; negative: the player's
    constexpr int mostInARow = 5;
    if (!GameState::Player) return false;
    const int run = game::GetFlag(*GameState::Player, flag, 0);
    const bool isBot = run >= mostInARow ? false : run <= -mostInARow ? true : Random::Shared().Next(2) == 0;
    const int next = isBot ? std::max(run, 0) + 1 : std::min(run, 0) - 1;
    WrapErrors(Enqueue(game::CreateSetFlagCommand(flag, next)));
    return isBot;
}

MatchStarter::Result MatchStarter::BeginRematch(Match match, std::string difficulty) {
    return CreateCustomMatch(
        match.OpponentId(), "rematch",
        {.difficulty = std::move(difficulty), .format = match.FormatName, .stakes = match.StakesAmount}, "",
        match.UniqueId);
}

Errand<int> MatchStarter::CancelUnstartedMatch(Match match, game::Refusal reason) {
    const bool isOver = co_await std::make_shared<MatchTurns>(service, boards)->ConcedeMatch(match, GivenUpBy::Nobody);
    co_return isOver ? int(reason) : ServiceError::RequestTimedOutErrorCode;
}

Errand<std::expected<Match, int>> MatchStarter::BuyIn(Match match) {
    if (!match.IsStakesMatch()) co_return match;
    const auto stakes = ServiceLocator::GameStakes;
    if (auto paid = stakes ? co_await stakes->DoBuyIn(match) : std::nullopt) co_return std::move(*paid);
    // The buy-in is refunded when the match is over. If the service cannot be reached the match goes on, and a retry
    // continues with it.
    co_return std::unexpected(co_await CancelUnstartedMatch(std::move(match), game::Refusal::BuyInFailed));
}

MatchStarter::Result MatchStarter::StartMatch(Match match, std::optional<MatchParticipant> opponent, MatchWish wish,
                                              bool takeFirstMove) {
    wish = Complete(std::move(wish));
    std::vector<std::string> recent; // the newest first
    for (const auto& player : {service->Me(), opponent})
        if (player) recent.insert(recent.end(), player->RecentLevels.rbegin(), player->RecentLevels.rend());
    const auto levels = ServiceLocator::LevelCreator;
    const game::BoardSetup setup{.player = match.MyPlayerId,
                                 .opponent = match.OpponentId(),
                                 .difficulty = wish.difficulty,
                                 .wackyMode = WackyMode::GetMatchConfig(match),
                                 .winningDevGame = wish.isAlmostWon == true,
                                 .losingDevGame = wish.isAlmostWon == false};
    auto state = levels ? co_await levels->CreateLevel(setup, std::move(recent), wish.locale, false) : std::nullopt;
    if (!state) {
        startLog.Error("Failed creating level");
        co_return std::unexpected(0);
    }
    match.Difficulty = wish.difficulty;
    match.StoreGameStateOnMatch = MatchBoards::ShouldStoreStateOnMatches();
    if (takeFirstMove) TakeInitialBotTurn(match, *state);
    if (!co_await boards->StoreMatchData(match, *state)) co_return std::unexpected(0);
    const MatchAnswer started =
        co_await service->StartMatch(match, state->level_id(), wish.difficulty, wish.locale, wish.gameMeta);
    if (!started.NewMatch || !started.NewMatch->IsInProgress()) {
        startLog.Error("StartMatch failed with error code {}", started.ErrorCode);
        co_return std::unexpected(started.ErrorCode);
    }
    service->RememberLevel(state->level_id());
    // An earlier try or the opponent may have started the match: then that board is used.
    if (started.NewMatch->Board) co_return co_await AddPlayerToMatch(*started.NewMatch);
    service->OnMatchUpdated(match.UniqueId);
    co_return StartedMatchResult{*started.NewMatch, std::move(*state)};
}

MatchStarter::Result MatchStarter::AddPlayerToMatch(Match match) {
    auto state = co_await boards->FetchMatchState(match, true); // also puts the player's id into the board
    // A match with an invalid board is cancelled, so that the player can find another opponent.
    if (!state && boards->IsUnusable(match))
        co_return std::unexpected(co_await CancelUnstartedMatch(std::move(match), game::Refusal::MatchIsOver));
    if (!state) co_return std::unexpected(0);
    service->OnMatchUpdated(match.UniqueId);
    co_return StartedMatchResult{std::move(match), std::move(*state)};
}

} // namespace client
