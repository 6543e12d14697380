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

using platform::DetachedTask;

namespace {

const platform::Log startLog("client.GameMatchManager");

constexpr int QuickplayBotHours = 6;
/// If the search finds no person within this time, the player gets a bot as the opponent.
constexpr platform::Seconds maxSearchTime(45);
constexpr std::string_view MainMatchmakingQueue = "MainQueue";

/// Fills in the default difficulty and language. The language is always English if the board is created on the device
/// and not by the service.
MatchOptions FillInDefaults(MatchOptions options) {
    if (options.difficulty.empty()) options.difficulty = GameState::CurrentGameDifficulty();
    if (options.locale.empty()) options.locale = ChosenLocale();
    if (!Feature::IsUnlocked(KnownETs::FeatureServiceLevelCreator)) options.locale = "en-US";
    return options;
}

MatchRequest CreateRequest(const MatchOptions& options, const FormatConfiguration* format) {
    return {.Difficulty = options.difficulty,
            .Format = options.format,
            .Locale = options.locale,
            .GameMeta = options.gameMeta,
            .Stakes = options.stakes,
            .ExpiryMessages = format ? GenerateExpiryMessages(*format, options.stakes) : ExpiryNotifications()};
}

bool IsExperimentOn(ExperimentName experiment) { return game::GetExperimentVariant(experiment) > 0; }

/// Whether the match may exist although the request failed, e.g. because only the response was lost.
bool MayMatchExist(int error) {
    return error == 0 || error == ServiceError::RequestTimedOutErrorCode || error == ServiceError::ResponseParseError;
}

} // namespace

int CountUnfinishedMatches(const MatchManager& service) {
    return int(std::ranges::count_if(service.AllMatches() | std::views::values, [](const Match& match) {
        return !match.IsComplete() &&
               (match.CreatedBy == match.MyPlayerId || match.TurnCount > 1 || match.IsActiveMatch);
    }));
}

bool MatchStarter::ShouldRequestBot(const MatchOptions& options) const {
    if (options.forceBotMatch) return true;
    const FormatConfiguration* format = service->FindFormat(options.format);
    if (!format || !format->BotsEnabled) return false;
    if (format->BotsDefaulted) return true;
    if (options.stakes > 0 || !GameState::Player) return false;
    if (IsExperimentOn(ExperimentNames::BotsForever)) return true;

    const game::LivePlayer& player = *GameState::Player;
    int myTurns = 0, botMatches = 0;
    for (const auto& [id, match] : service->AllMatches())
        if (match.IsInProgress()) {
            myTurns += match.IsMyTurn();
            botMatches += match.IsBotMatch;
        }
    const std::int64_t secondsSinceBotMatch = UnixNow() - player.record.last_bot_match_time();
    bool wantsBot = botMatches == 0 && myTurns == 0 && secondsSinceBotMatch > QuickplayBotHours * 3600;
    const auto flipCoin = [] { return Random::Shared().Next(100) < 50; };
    if (IsExperimentOn(ExperimentNames::FtueEasyBots)) wantsBot = player.record.bot_match_count() <= 9 || flipCoin();
    if (options.difficulty == "Hard") {
        const int variant = game::GetExperimentVariant(ExperimentNames::HardMatchMaking01);
        if (variant >= 1 && variant <= 3) wantsBot = variant == 1 || (variant == 2 && flipCoin());
    }
    return wantsBot || (FTUEExperiments::PrefillMoreBoards() &&
                        CountStartedMatches(player) <= game::Newcomer::MatchesOnPrefilledBoards);
}

MatchStarter::Result MatchStarter::BeginMatch(MatchOptions options) {
    options = FillInDefaults(std::move(options));
    MatchRequest request = CreateRequest(options, service->FindFormat(options.format));
    request.IsBotMatch = ShouldRequestBot(options);
    request.QueueName = MainMatchmakingQueue;
    if (options.locale != "en-US") request.QueueName += "_" + options.locale;
    return Begin(0, std::move(request), std::move(options));
}

MatchStarter::Result MatchStarter::CreateCustomMatch(std::int64_t opponentId, std::string source, MatchOptions options,
                                                     std::string invitationId, std::string rematchId) {
    options = FillInDefaults(std::move(options));
    MatchRequest request = CreateRequest(options, service->FindFormat(options.format));
    request.Source = std::move(source);
    request.InvitationId = std::move(invitationId);
    request.RematchId = std::move(rematchId);
    request.IsBotMatch = ServiceLocator::Social && Contains(ServiceLocator::Social->Bots(), opponentId);
    return Begin(opponentId, std::move(request), std::move(options));
}

MatchStarter::Result MatchStarter::Begin(std::int64_t opponentId, MatchRequest request, MatchOptions options) {
    const std::string requestKey =
        fmt::format("{} {} {} {} {} {} {}", opponentId, request.QueueName, request.Format, request.Difficulty,
                    request.Stakes, request.InvitationId, request.RematchId);
    const platform::Seconds startTime = platform::MainLoop::Get().RealTime();
    while (true) {
        request.TryId = pendingRequestIds.try_emplace(requestKey, NewGuid()).first->second;
        CreateMatchResult result = co_await TryToBegin(opponentId, request, options);
        if (result || !MayMatchExist(result.error())) pendingRequestIds.erase(requestKey);
        if (result || result.error() != int(game::Refusal::MatchIsOver)) co_return result;
        if (platform::MainLoop::Get().RealTime() - startTime < maxSearchTime) continue;
        if (opponentId || request.IsBotMatch) co_return result;
        request.IsBotMatch = true;
    }
}

MatchStarter::Result MatchStarter::TryToBegin(std::int64_t opponentId, MatchRequest request, MatchOptions options) {
    const bool isRematch = !request.RematchId.empty();
    const MatchResponse response = opponentId ? co_await service->CreateCustomMatch(opponentId, std::move(request))
                                              : co_await service->FindMatch(std::move(request));
    if (!response.NewMatch) {
        startLog.Error("Failed to create a new match");
        co_return std::unexpected(response.ErrorCode);
    }
    const bool isDuel = !opponentId && (options.format == "Duel" || options.format == "FastBots");
    const Match& found = *response.NewMatch;
    // `isPlayed` is true if the player has already opened this match from the list and taken a turn.
    const bool isOpponentFirst = (isRematch || isDuel) && !found.IsMyTurn();
    const bool isPlayed = found.TurnCount > 1 || (!isDuel && !isOpponentFirst && !found.IsMyTurn());
    // True if both players asked for the match at the same time, and the opponent's device is still creating the board.
    const bool isBeingDealt = isOpponentFirst && found.Status == MatchStatus_Init;
    const bool isAlone = isDuel && found.Players.size() < 2; // the service is still searching for an opponent
    if (isBeingDealt || isAlone) co_await platform::Wait(std::chrono::milliseconds(500));
    if (found.IsComplete() || isPlayed || isBeingDealt || isAlone)
        co_return std::unexpected(int(game::Refusal::MatchIsOver));
    const auto paidMatch = co_await BuyIn(*response.NewMatch);
    if (!paidMatch) co_return std::unexpected(paidMatch.error());
    if (isOpponentFirst || paidMatch->TurnCount > 0) co_return co_await AddPlayerToMatch(*paidMatch);
    co_return co_await StartMatch(*paidMatch, response.Opponent, options,
                                  isDuel && paidMatch->IsBotMatch && IsNextDuelMatchBotFirst());
}

bool MatchStarter::IsNextDuelMatchBotFirst() {
    // Name of the flag that counts how often in a row the same side has begun a duel against a bot. The number is
    // positive if this was the bot, and negative if it was the player.
    constexpr const char* flag = "duelBotRollFlag";
    constexpr int maxInARow = 5;
    if (!GameState::Player) return false;
    const int startsInARow = game::GetFlag(*GameState::Player, flag, 0);
    const bool botBegins = startsInARow >= maxInARow    ? false
                           : startsInARow <= -maxInARow ? true
                                                        : Random::Shared().Next(2) == 0;
    const int newStartsInARow = botBegins ? std::max(startsInARow, 0) + 1 : std::min(startsInARow, 0) - 1;
    WrapErrors(Enqueue(game::CreateSetFlagCommand(flag, newStartsInARow)));
    return botBegins;
}

MatchStarter::Result MatchStarter::BeginRematch(Match match, std::string difficulty) {
    return CreateCustomMatch(
        match.OpponentId(), "rematch",
        {.difficulty = std::move(difficulty), .format = match.FormatName, .stakes = match.StakesAmount}, "",
        match.UniqueId);
}

DetachedTask<int> MatchStarter::CancelUnstartedMatch(Match match, game::Refusal reason) {
    const bool isOver = co_await std::make_shared<MatchTurns>(service, boards)->ConcedeMatch(match, GivenUpBy::Nobody);
    co_return isOver ? int(reason) : ServiceError::RequestTimedOutErrorCode;
}

DetachedTask<std::expected<Match, int>> MatchStarter::BuyIn(Match match) {
    if (!match.IsStakesMatch()) co_return match;
    const auto stakes = ServiceLocator::GameStakes;
    if (auto paid = stakes ? co_await stakes->DoBuyIn(match) : std::nullopt) co_return std::move(*paid);
    // If the player has already paid the buy-in, cancelling the match refunds it.
    co_return std::unexpected(co_await CancelUnstartedMatch(std::move(match), game::Refusal::BuyInFailed));
}

MatchStarter::Result MatchStarter::StartMatch(Match match, std::optional<MatchParticipant> opponent,
                                              MatchOptions options, bool takeFirstMove) {
    options = FillInDefaults(std::move(options));
    // Boards that one of the two players has played recently. The new match uses another board if possible. The
    // player's boards come first, then the opponent's, each beginning with the latest.
    std::vector<std::string> recentLevels;
    for (const auto& player : {service->Me(), opponent})
        if (player) recentLevels.insert(recentLevels.end(), player->RecentLevels.rbegin(), player->RecentLevels.rend());
    const auto levels = ServiceLocator::LevelCreator;
    const game::BoardSetup setup{.player = match.MyPlayerId,
                                 .opponent = match.OpponentId(),
                                 .difficulty = options.difficulty,
                                 .wackyMode = WackyMode::GetMatchConfig(match),
                                 .winningDevGame = options.isAlmostWon == true,
                                 .losingDevGame = options.isAlmostWon == false};
    auto state =
        levels ? co_await levels->CreateLevel(setup, std::move(recentLevels), options.locale, false) : std::nullopt;
    if (!state) {
        startLog.Error("Failed creating level");
        co_return std::unexpected(0);
    }
    match.Difficulty = options.difficulty;
    match.StoreGameStateOnMatch = MatchBoards::ShouldStoreStateOnMatches();
    if (takeFirstMove) TakeInitialBotTurn(match, *state);
    if (!co_await boards->StoreMatchData(match, *state)) co_return std::unexpected(0);
    const MatchResponse started =
        co_await service->StartMatch(match, state->level_id(), options.difficulty, options.locale, options.gameMeta);
    if (!started.NewMatch || !started.NewMatch->IsInProgress()) {
        startLog.Error("StartMatch failed with error code {}", started.ErrorCode);
        co_return std::unexpected(started.ErrorCode);
    }
    service->AddRecentLevel(state->level_id());
    // If an earlier attempt or the opponent has already started the match, continues with its existing board.
    if (started.NewMatch->Board) co_return co_await AddPlayerToMatch(*started.NewMatch);
    service->OnMatchUpdated(match.UniqueId);
    co_return StartedMatchResult{*started.NewMatch, std::move(*state)};
}

MatchStarter::Result MatchStarter::AddPlayerToMatch(Match match) {
    auto state = co_await boards->FetchMatchState(match, true); // also updates the player ids on the board
    // A match with an invalid board is cancelled, so that the player can find another opponent.
    if (!state && boards->IsBoardUnusable(match))
        co_return std::unexpected(co_await CancelUnstartedMatch(std::move(match), game::Refusal::MatchIsOver));
    if (!state) co_return std::unexpected(0);
    service->OnMatchUpdated(match.UniqueId);
    co_return StartedMatchResult{std::move(match), std::move(*state)};
}

} // namespace client
