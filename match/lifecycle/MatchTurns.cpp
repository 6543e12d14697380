#include "match/lifecycle/MatchTurns.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "levels/LetterBag.h"
#include "match/lifecycle/MatchProperties.h"
#include "match/lifecycle/MatchTimes.h"
#include "match/lifecycle/OpponentLanguage.h"
#include "match/records/MatchResult.h"
#include "platform/core/Log.h"
#include "services/social/SocialManager.h"
#include "state/LivePlayer.h"
#include "ui/Loc.h"

namespace client {

using namespace std::chrono_literals;
using game::QuibbletGameState;
using platform::DetachedTask;
using platform::Task;

namespace {

const platform::Log turnsLog("client.GameMatchManager");

constexpr auto submissionTimeout = 15s;
constexpr int StateNotStored = 90001;

/// Whether the service's match contains the last turn of `sent`.
bool ContainsLastTurnOf(const Match& response, const Match& sent) {
    const auto *serviceState = response.Board ? response.Board->State() : nullptr,
               *sentState = sent.Board ? sent.Board->State() : nullptr;
    if (!serviceState || !sentState || sentState->history().empty())
        return true; // without boards to compare, the caller decides by the turn count alone
    if (serviceState->history_size() < sentState->history_size()) return false;
    const auto& turn = sentState->history(sentState->history_size() - 1);
    const auto& serviceTurn = serviceState->history(sentState->history_size() - 1);
    return serviceTurn.player_id() == turn.player_id() && serviceTurn.total_score() == turn.total_score() &&
           std::ranges::equal(serviceTurn.letters_placed(), turn.letters_placed(), [](const auto& a, const auto& b) {
               return a.tile_row() == b.tile_row() && a.tile_col() == b.tile_col();
           });
}

} // namespace

Task<std::optional<PassTurnResult>> MatchTurns::FindDeliveredTurn(Match match) {
    if (!unconfirmedMatches.contains(match.UniqueId)) co_return std::nullopt;
    if (!co_await service->RefreshMatches(false)) co_return PassTurnResult{.DidTimeOut = true};
    const Match* current = service->Find(match.UniqueId);
    if (!current) co_return PassTurnResult{.IsOutdated = true};
    unconfirmedMatches.erase(match.UniqueId);
    if (current->TurnCount > match.TurnCount) {
        const bool isNew = reportedTurns.emplace(match.UniqueId, match.TurnCount).second;
        co_return PassTurnResult{
            .WasSuccessful = isNew, .IsOutdated = !isNew, .MustReloadBoard = true, .MatchState = *current};
    }
    if (current->IsComplete()) co_return PassTurnResult{.IsOutdated = true, .MatchState = *current};
    co_return std::nullopt;
}

DetachedTask<PassTurnResult> MatchTurns::Send(Match match, Task<MatchResponse> sending) {
    if (!co_await EndsWithin(sending, submissionTimeout)) {
        turnsLog.Error("Pass turn timed out");
        unconfirmedMatches.insert(match.UniqueId);
        WrapErrors(SignalLateResponse(match.UniqueId, std::move(sending)));
        co_return PassTurnResult{.DidTimeOut = true};
    }
    const MatchResponse& response = sending.Result();
    PassTurnResult result{.ErrorCode = response.Successful ? 0 : response.ErrorCode, .MatchState = response.NewMatch};
    if (!response.NewMatch) {
        if (response.ErrorCode == ServiceError::RequestTimedOutErrorCode) unconfirmedMatches.insert(match.UniqueId);
        co_return result;
    }
    // The service returns the current match even if it has ignored the turn. The turn was accepted only if this match
    // contains it.
    result.WasSuccessful = response.NewMatch->TurnCount > match.TurnCount &&
                           ContainsLastTurnOf(*response.NewMatch, match) &&
                           reportedTurns.emplace(match.UniqueId, match.TurnCount).second;
    result.IsOutdated = !result.WasSuccessful;
    result.MustReloadBoard = response.NewMatch->TurnCount > match.TurnCount + 1;
    service->OnMatchUpdated(match.UniqueId);
    co_return result;
}

Task<void> MatchTurns::SignalLateResponse(std::string matchId, Task<MatchResponse> response) {
    if ((co_await response).NewMatch) service->OnMatchUpdated(matchId);
}

MatchTurns::Result MatchTurns::PassTurn(Match match, QuibbletGameState state, TurnTexts texts, BotAnswer bot,
                                        bool isBotTurn) {
    if (auto deliveredTurn = co_await FindDeliveredTurn(match)) co_return std::move(*deliveredTurn);
    if (!co_await boards->StoreMatchData(match, state)) co_return PassTurnResult{.ErrorCode = StateNotStored};
    auto reminders = InOpponentsLanguage(match, [&] { return GenerateExpiryMessages(match); });
    co_return co_await Send(
        match, service->PassTurn(match, std::move(texts), std::move(bot), isBotTurn, std::move(reminders)));
}

MatchTurns::Result MatchTurns::CompleteMatch(Match match, QuibbletGameState state, std::int64_t winningPlayer,
                                             std::string completeDescription, TurnTexts texts, BotAnswer bot) {
    if (auto deliveredTurn = co_await FindDeliveredTurn(match)) co_return std::move(*deliveredTurn);
    if (!co_await boards->StoreMatchData(match, state)) co_return PassTurnResult{.ErrorCode = StateNotStored};
    co_return co_await Send(match, service->CompleteMatch(match, winningPlayer, std::move(completeDescription),
                                                          std::move(texts), std::move(bot)));
}

DetachedTask<bool> MatchTurns::UpdateMatchState(Match match, QuibbletGameState state) {
    if (!co_await boards->StoreMatchData(match, state)) co_return false;
    const MatchResponse response = co_await service->UpdateMatchState(match);
    service->OnMatchUpdated(match.UniqueId);
    co_return response.Successful;
}

DetachedTask<bool> MatchTurns::ConcedeMatch(Match match, GivenUpBy givenUpBy) {
    const Match originalMatch = match;
    const std::int64_t opponent = match.OpponentId();
    match.Conceded = match.IsUnconfirmed = true;
    match.Status = MatchStatus_Complete;
    match.ConcededBy = givenUpBy == GivenUpBy::Opponent ? opponent : match.MyPlayerId;
    match.WinningPlayers = {givenUpBy == GivenUpBy::Opponent ? match.MyPlayerId : opponent};
    if (givenUpBy == GivenUpBy::Nobody) match.WinningPlayers.clear();
    service->ShowMatch(match);

    const auto& social = ServiceLocator::Social;
    const std::string myName = social ? social->Me().ScreenNameWithoutSuffix() : std::string();
    TurnTexts texts;
    if (givenUpBy == GivenUpBy::Player) // otherwise the opponent has not won
        texts = InOpponentsLanguage(match, [&] {
            return TurnTexts{.TurnMeta = Loc::alize("concede_match_turn_description", {{"screenName", myName}}),
                             .PushNotifText = Loc::alize("concede_match_turn_body"),
                             .PushNotifTitle = Loc::alize("concede_match_turn_pn", {{"screenName", myName}})};
        });
    const MatchResponse response =
        co_await service->ConcedeMatch(match.UniqueId, std::move(texts), givenUpBy != GivenUpBy::Player);
    // If the service was unreachable or rejected the request, the match goes on.
    if (!response.NewMatch || !response.NewMatch->IsComplete()) {
        const Match* shownMatch = service->Find(match.UniqueId);
        if (shownMatch && shownMatch->IsUnconfirmed) service->ShowMatch(response.NewMatch.value_or(originalMatch));
        co_return false;
    }
    if (const auto state = co_await boards->FetchMatchState(*response.NewMatch))
        LogMatchCompleteIfRequired(*response.NewMatch, *state);
    co_return true;
}

/// Records the result of an ended match, unless it is already recorded.
static platform::DetachedTask<void> RecordEndedMatch(Match match, QuibbletGameState state) {
    if (!GameState::Player || GameState::Player->record.id() != match.MyPlayerId) co_return;
    const auto result = ResultOf(match, state);
    if (!result || !result->IsFirstView) co_return;
    co_await RecordMatchComplete(*result);
    StatsProps properties = GetMatchProperties(match);
    AddScores(properties, match, game::FindPlayer(state, match.MyPlayerId)->score(),
              game::FindOpponent(state, match.MyPlayerId)->score());
    Stats::Count(StatsAction::game_finished, std::move(properties));
}

void LogMatchCompleteIfRequired(const Match& match, const QuibbletGameState& state) {
    WrapErrors(RecordEndedMatch(match, state));
}

Task<MatchResponse> MatchTurns::ExtendMatch(const Match& match, int extendBy, std::string extendReason) {
    return service->ExtendMatch(match.UniqueId, extendBy, std::move(extendReason), GenerateExpiryMessages(match));
}

} // namespace client
