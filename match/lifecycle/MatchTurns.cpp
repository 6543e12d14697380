#include "match/lifecycle/MatchTurns.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "levels/LetterBag.h"
#include "match/lifecycle/MatchProperties.h"
#include "match/lifecycle/MatchTimes.h"
#include "match/lifecycle/OpponentWords.h"
#include "match/records/MatchResult.h"
#include "platform/core/Log.h"
#include "services/social/SocialManager.h"
#include "state/LivePlayer.h"
#include "ui/Loc.h"

namespace client {

using namespace std::chrono_literals;
using game::QuibbletGameState;
using platform::Errand;
using platform::Task;

namespace {

const platform::Log turnsLog("client.GameMatchManager");

constexpr auto submissionTime = 15s;
constexpr int StateNotStored = 90001;

/// Whether the service's match contains the last turn of `sent`.
bool HasTurnOf(const Match& answer, const Match& sent) {
    const auto *there = answer.Board ? answer.Board->State() : nullptr,
               *here = sent.Board ? sent.Board->State() : nullptr;
    if (!there || !here || here->history().empty()) return true; // board stored elsewhere: trust the turn count
    if (there->history_size() < here->history_size()) return false;
    const auto& turn = here->history(here->history_size() - 1);
    const auto& kept = there->history(here->history_size() - 1);
    return kept.player_id() == turn.player_id() && kept.total_score() == turn.total_score() &&
           std::ranges::equal(kept.letters_placed(), turn.letters_placed(), [](const auto& a, const auto& b) {
               return a.tile_row() == b.tile_row() && a.tile_col() == b.tile_col();
           });
}

} // namespace

Task<std::optional<PassTurnResult>> MatchTurns::FindDeliveredTurn(Match match) {
    if (!unconfirmed.contains(match.UniqueId)) co_return std::nullopt;
    if (!co_await service->RefreshMatches(false)) co_return PassTurnResult{.DidTimeOut = true};
    const Match* now = service->Find(match.UniqueId);
    if (!now) co_return PassTurnResult{.IsOutdated = true};
    unconfirmed.erase(match.UniqueId);
    if (now->TurnCount > match.TurnCount) {
        const bool isNew = counted.emplace(match.UniqueId, match.TurnCount).second;
        co_return PassTurnResult{.WasSuccessful = isNew, .IsOutdated = !isNew, .HadArrived = true, .MatchState = *now};
    }
    if (now->IsComplete()) co_return PassTurnResult{.IsOutdated = true, .MatchState = *now};
    co_return std::nullopt;
}

Errand<PassTurnResult> MatchTurns::Send(Match match, Task<MatchResponse> sending) {
    if (!co_await EndsWithin(sending, submissionTime)) {
        turnsLog.Error("Pass turn timed out");
        unconfirmed.insert(match.UniqueId);
        WrapErrors(SignalLateResponse(match.UniqueId, std::move(sending)));
        co_return PassTurnResult{.DidTimeOut = true};
    }
    const MatchResponse& answer = sending.Result();
    PassTurnResult result{.ErrorCode = answer.Successful ? 0 : answer.ErrorCode, .MatchState = answer.NewMatch};
    if (!answer.NewMatch) {
        if (answer.ErrorCode == ServiceError::RequestTimedOutErrorCode) unconfirmed.insert(match.UniqueId);
        co_return result;
    }
    // The service ignores a turn that is out of order, or that was already played on another device, and returns the
    // current match.
    result.WasSuccessful = answer.NewMatch->TurnCount > match.TurnCount && HasTurnOf(*answer.NewMatch, match) &&
                           counted.emplace(match.UniqueId, match.TurnCount).second;
    result.IsOutdated = !result.WasSuccessful;
    result.HadArrived = answer.NewMatch->TurnCount > match.TurnCount + 1;
    service->OnMatchUpdated(match.UniqueId);
    co_return result;
}

Task<void> MatchTurns::SignalLateResponse(std::string matchId, Task<MatchResponse> answer) {
    if ((co_await answer).NewMatch) service->OnMatchUpdated(matchId);
}

MatchTurns::Result MatchTurns::PassTurn(Match match, QuibbletGameState state, TurnTexts texts, BotAnswer bot,
                                        bool isBotTurn) {
    if (auto arrived = co_await FindDeliveredTurn(match)) co_return std::move(*arrived);
    if (!co_await boards->StoreMatchData(match, state)) co_return PassTurnResult{.ErrorCode = StateNotStored};
    auto reminders = InOpponentsWords(match, [&] { return GenerateExpiryMessages(match); });
    co_return co_await Send(
        match, service->PassTurn(match, std::move(texts), std::move(bot), isBotTurn, std::move(reminders)));
}

MatchTurns::Result MatchTurns::CompleteMatch(Match match, QuibbletGameState state, std::int64_t winningPlayer,
                                             std::string completeDescription, TurnTexts texts, BotAnswer bot) {
    if (auto arrived = co_await FindDeliveredTurn(match)) co_return std::move(*arrived);
    if (!co_await boards->StoreMatchData(match, state)) co_return PassTurnResult{.ErrorCode = StateNotStored};
    co_return co_await Send(match, service->CompleteMatch(match, winningPlayer, std::move(completeDescription),
                                                          std::move(texts), std::move(bot)));
}

Errand<bool> MatchTurns::UpdateMatchState(Match match, QuibbletGameState state) {
    if (!co_await boards->StoreMatchData(match, state)) co_return false;
    const MatchResponse answer = co_await service->UpdateMatchState(match);
    service->OnMatchUpdated(match.UniqueId);
    co_return answer.Successful;
}

Errand<bool> MatchTurns::ConcedeMatch(Match match, GivenUpBy by) {
    const Match before = match;
    const std::int64_t opponent = match.OpponentId();
    match.Conceded = match.IsUnconfirmed = true;
    match.Status = MatchStatus_Complete;
    match.ConcededBy = by == GivenUpBy::Opponent ? opponent : match.MyPlayerId;
    match.WinningPlayers = {by == GivenUpBy::Opponent ? match.MyPlayerId : opponent};
    if (by == GivenUpBy::Nobody) match.WinningPlayers.clear();
    service->ShowMatch(match);

    const auto& social = ServiceLocator::Social;
    const std::string me = social ? social->Me().ScreenNameWithoutSuffix() : std::string();
    TurnTexts texts;
    if (by != GivenUpBy::Nobody) // a cancelled match has no winner to notify
        texts = InOpponentsWords(match, [&] {
            return TurnTexts{.TurnMeta = Loc::alize("concede_match_turn_description", {{"screenName", me}}),
                             .PushNotifText = Loc::alize("concede_match_turn_body"),
                             .PushNotifTitle = Loc::alize("concede_match_turn_pn", {{"screenName", me}})};
        });
    const MatchResponse answer =
        co_await service->ConcedeMatch(match.UniqueId, std::move(texts), by != GivenUpBy::Player);
    if (!answer.NewMatch || !answer.NewMatch->IsComplete()) { // unreachable, or rejected
        const Match* shown = service->Find(match.UniqueId);
        if (shown && shown->IsUnconfirmed) service->ShowMatch(answer.NewMatch.value_or(before));
        co_return false;
    }
    if (const auto state = co_await boards->FetchMatchState(*answer.NewMatch))
        LogMatchCompleteIfRequired(*answer.NewMatch, *state);
    co_return true;
}

/// Records the result of a match whose board is not open.
static platform::Errand<void> RecordEndedMatch(Match match, QuibbletGameState state) {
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
