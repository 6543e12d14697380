#include "match/lobby/MatchOpener.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "economy/offers/OutOfResources.h"
#include "match/lifecycle/GameMatchManager.h"
#include "match/lifecycle/MatchTimes.h"
#include "match/lifecycle/Rematches.h"
#include "match/lobby/MatchLimitW2EDialog.h"
#include "match/lobby/MatchList.h"
#include "match/lobby/StakesBuyinPrompt.h"
#include "match/practice/PracticeStarter.h"
#include "match/rules/Match.h"
#include "match/rules/WackyMode.h"
#include "match/stakes/GameStakesManager.h"
#include "services/reporting/AdjustManager.h"
#include "services/social/SocialManager.h"
#include "social/friends/PeopleList.h"
#include "state/FtueBoards.h"
#include "state/LivePlayer.h"
#include "state/Resources.h"
#include "ui/clues/HintIcons.h"
#include "ui/dialogs/AlertDialog.h"
#include "ui/dialogs/MatchStartFailure.h"
#include "ui/loading/LoadingCover.h"
#include "ui/Loc.h"

namespace client {

using platform::DetachedTask;

namespace {

DetachedTask<void> ShowBeginFailure(int error, bool requiresThisOpponent) {
    const bool isFull = error == int(game::Refusal::TooManyMatches);
    // If the opponent cannot be challenged, no retry is offered: it would fail again.
    const bool cannotBeChallenged = error == int(game::Refusal::CannotBeChallenged);
    Stats::Count(StatsAction::match_create_failure,
                 {{StatsProp::reason, std::string(isFull ? "limit-hit" : "unknown")}, {StatsProp::error, error}});
    if (isFull)
        co_await AlertDialog::Display(Loc::alize("create_match_error_max_matches_header"),
                                      Loc::alize("create_match_error_max_matches_body"));
    else if (requiresThisOpponent || cannotBeChallenged)
        co_await AlertDialog::DisplayFailure(Loc::alize(game::Embedded, "oops"),
                                             Loc::alize(game::Embedded, cannotBeChallenged
                                                                            ? "match_start_failed_blocked"
                                                                            : "match_start_failed_generic"));
    else
        co_await ShowMatchStartFailure();
}

DetachedTask<CreateMatchResult> CreateOnlineMatch(NewMatch newMatch) {
    std::optional<LoadingCover> cover;
    const bool isSearch = !newMatch.Opponent && newMatch.Options.format == "Duel";
    if (newMatch.ShowsLoadingScreen) cover.emplace(isSearch ? "waiting_for_finding" : "create_match_loading_screen");
    MatchStarter& starter = OnlineMatches()->Starter();
    if (!newMatch.Opponent) co_return co_await starter.BeginMatch(std::move(newMatch.Options));
    co_return co_await starter.CreateCustomMatch(newMatch.Opponent, newMatch.Source, std::move(newMatch.Options), "",
                                                 newMatch.RematchOf);
}

/// Offers to unblock an opponent whom the player has blocked. Returns whether a match is possible.
DetachedTask<bool> OfferToUnblock(std::int64_t opponent) {
    if (!OnlineMatches()->Service().IsBlocked(opponent)) co_return true;
    const auto profiles = co_await ServiceLocator::Social->LoadPlayerProfiles({opponent});
    co_return !profiles.empty() && co_await UnblockPlayer(profiles.begin()->second);
}

} // namespace

/// Returns the difficulty that the player has chosen last. For a new player who still gets hand-picked boards, first
/// changes it to "Hard".
static std::string ChooseDifficulty() {
    const game::LivePlayer& player = *GameState::Player;
    if (!player.record.ftue_levels().empty() || game::ShouldGetFtueBoard(player, "Hard"))
        GameState::SetCurrentGameDifficulty("Hard");
    return GameState::CurrentGameDifficulty();
}

DetachedTask<std::string> CheckAndBeginMatch(NewMatch newMatch) {
    if (!OnlineMatches()) co_return "";
    if (newMatch.Options.difficulty.empty()) newMatch.Options.difficulty = ChooseDifficulty();
    const bool requiresThisOpponent = newMatch.RequiresThisOpponent;
    if (!co_await OfferToUnblock(newMatch.Opponent)) co_return "";
    if (newMatch.Options.stakes > game::GetGems(*GameState::Player, GameTime::Now())) {
        co_await OutOfPremiumDialog::Display();
        co_return "";
    }
    if (IsMatchLimitW2EHit() && !co_await MatchLimitW2EDialog::Display()) co_return "";
    // Matches for gems use the format "Challenges" if the service has it.
    if (newMatch.Options.stakes > 0 && OnlineMatches()->Service().FindFormat("Challenges"))
        newMatch.Options.format = "Challenges";
    // Stores the event's id in the match, because the match list shows such a match only while its event runs.
    if (WackyMode::GetMatchConfigByFormat(newMatch.Options.format))
        if (const auto event = WackyMode::GetActiveEventInstance())
            newMatch.Options.gameMeta = fmt::format(R"({{"eventId":{}}})", event->UniqueId);
    const CreateMatchResult created = co_await CreateOnlineMatch(std::move(newMatch));
    if (created) LogMatchInitiated();
    if (created) co_return created->MatchState.UniqueId;
    co_await ShowBeginFailure(created.error(), requiresThisOpponent);
    co_return "";
}

DetachedTask<void> PlayNewMatch(std::string source) {
    std::string id;
    if (OnlineMatches()) {
        id = co_await BeginNewMatch({.Source = std::move(source), .Options = {}});
    } else if (const auto match =
                   co_await PracticeStarter::Begin(GameState::CurrentGameDifficulty(), std::move(source))) {
        id = match->UniqueId;
    }
    if (!id.empty()) ServiceLocator::Matches->OnOpenMatchRequested(id);
}

DetachedTask<void> PlayWaitingMatch(std::string source, std::function<bool(const Match&)> filter) {
    std::vector<Match> matches = PracticeStarter::FindAll();
    if (OnlineMatches()) std::ranges::move(OnlineMatches()->FindPlayable(), std::back_inserter(matches));
    for (const Match& match : ListMatches(std::move(matches), {}, 0, UnixNow()).myTurn)
        if (match.IsInProgress() && !match.IsUnpaid() && (!filter || filter(match)))
            co_return ServiceLocator::Matches->OnOpenMatchRequested(match.UniqueId);
    // Offline, only practice matches can begin. If `filter` rejects them, shows an error instead.
    const Match practice{.Difficulty = GameState::CurrentGameDifficulty(), .IsPractice = true};
    if (!OnlineMatches() && filter && !filter(practice)) co_return co_await ShowBeginFailure(0, false);
    co_await PlayNewMatch(std::move(source));
}

NewMatch RematchOf(const Match& match) {
    return {.Source = "rematch",
            .Options = {.difficulty = match.Difficulty,
                        .locale = match.GetMatchLocale(),
                        .format = match.FormatName,
                        .stakes = match.StakesAmount},
            .Opponent = std::max(std::int64_t(0), match.OpponentId()), // 0 stands for any opponent
            .RematchOf = match.UniqueId,
            .RequiresThisOpponent = true};
}

/// Loads the pictures of clues. Those that take too long appear later, on the board.
static platform::Task<void> LoadClueIcons(std::string locale, game::QuibbletGameState state) {
    if (const auto icons = HintIcons::Current.lock()) co_await icons->LoadHintIcons(state.hints(), locale);
}

/// Creates the board of a match that has no board yet. This happens if an earlier attempt to begin the match failed.
static DetachedTask<std::optional<StartedMatchResult>> DealBoard(Match match) {
    CreateMatchResult startResult = std::unexpected(0);
    {
        const LoadingCover cover("create_match_loading_screen");
        const MatchOptions options{.difficulty = match.Difficulty, .locale = match.Locale, .format = match.FormatName};
        startResult = co_await OnlineMatches()->Starter().StartMatch(match, std::nullopt, options, false);
    }
    if (startResult) co_return std::move(*startResult);
    co_await ShowBeginFailure(startResult.error(), false);
    co_return std::nullopt;
}

static platform::Task<bool> EnsureBuyInIsPaid(Match match) {
    if (!GameStakesManager::HasPaid(match)) co_return co_await StakesBuyinPrompt::Display(match);
    if (co_await ServiceLocator::GameStakes->DoBuyIn(match)) co_return true;
    co_await ShowMatchStartFailure();
    co_return false;
}

DetachedTask<std::optional<StartedMatchResult>> LoadMatch(std::string matchId) {
    const game::Player& player = GameState::Player->record;
    if (const auto practiceMatch = player.practice_matches().find(matchId);
        practiceMatch != player.practice_matches().end())
        co_return StartedMatchResult{ToMatch(practiceMatch->second, player.id()), practiceMatch->second.save_state()};
    const auto findOnlineMatch = [&] { return OnlineMatches() ? OnlineMatches()->Service().Find(matchId) : nullptr; };
    const Match* onlineMatch = findOnlineMatch();
    if (onlineMatch && onlineMatch->IsStakesMatch() && !onlineMatch->IsComplete() &&
        !onlineMatch->HasCurrentPlayerDepositedStakes()) {
        if (!co_await EnsureBuyInIsPaid(*onlineMatch)) co_return std::nullopt;
        onlineMatch = findOnlineMatch(); // the updated match contains the deposit
    }
    if (onlineMatch && IsOpponentWaitingInDuel(*onlineMatch)) // tells the opponent that the player is coming
        WrapErrors(OnlineMatches()->Service().ExtendMatch(matchId, 0, "Joined", {}));
    if (onlineMatch && onlineMatch->Status == MatchStatus_Init) co_return co_await DealBoard(*onlineMatch);
    if (onlineMatch) {
        Match match = *onlineMatch;
        std::optional<LoadingCover> cover;
        if (!OnlineMatches()->Boards().GetCachedGameState(match)) cover.emplace("loading_match_loading_screen");
        if (match.OpponentId() > 0 && match.TurnCount <= 1)
            co_await platform::EndsWithin(ServiceLocator::Social->RefreshPlayerProfiles({match.OpponentId()}),
                                          std::chrono::seconds(2));
        if (match.OpponentId() > 0) co_await ServiceLocator::Social->LoadPlayerProfiles({match.OpponentId()});
        auto state = co_await OnlineMatches()->Boards().FetchMatchState(match);
        if (state) co_await LoadClueIcons(match.GetMatchLocale(), *state);
        if (state) co_return StartedMatchResult{std::move(match), std::move(*state)};
    }
    co_await AlertDialog::DisplayFailure(Loc::alize("create_match_error_generic_header"),
                                         Loc::alize("loading_match_error_body"));
    co_return std::nullopt;
}

} // namespace client
