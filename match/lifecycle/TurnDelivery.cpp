#include "match/lifecycle/TurnDelivery.h"

#include "app/ServiceLocator.h"
#include "match/lifecycle/BotAnswers.h"
#include "match/lifecycle/GameMatchManager.h"
#include "match/lifecycle/OpponentLanguage.h"
#include "match/lifecycle/OpponentName.h"
#include "match/rules/MatchEnd.h"
#include "match/rules/TurnTexts.h"
#include "platform/core/Log.h"
#include "services/social/SocialManager.h"

namespace client {

using platform::DetachedTask;

namespace {

constexpr int NotSent = 90002; // error code if the turn could not be sent

std::string MyScreenName() { return ServiceLocator::Social->Me().ScreenNameWithoutSuffix(); }

TurnTexts DescribeTurn(const Match& match, const game::QuibbletGameState& state, bool endsMatch) {
    const game::QuibbletTurn& turn = *state.history().rbegin();
    const int turnCount = state.history_size();
    std::string description = game::GenerateMoveDescription(turn, match.MyPlayerId);
    const OpponentLanguage opponentLanguage(match);
    return {.TurnDescription = std::move(description),
            .PushNotifText = game::GeneratePushNotifText(turn, MyScreenName(), turnCount, endsMatch),
            .PushNotifTitle = game::GeneratePushNotifTitle(MyScreenName(), turnCount, match.IsStakesMatch())};
}

/// A turn to send to the service. Its texts and the bot's reply are computed only once, even if the turn is sent
/// several times.
struct Submission {
    client::Match Match;
    game::QuibbletGameState State;
    bool EndsMatch = false, IsPrepared = false;
    TurnTexts Texts;
    BotAnswer BotReply;
    std::int64_t Winner = 0;
    std::string EndDescription;

    void Prepare() {
        if (IsPrepared) return;
        Texts = DescribeTurn(Match, State, EndsMatch);
        if (EndsMatch) {
            Winner = game::DetermineWinner(State);
            EndDescription = game::GenerateCompleteDescription(
                State, Match.MyPlayerId, Winner, Winner == Match.MyPlayerId ? MyScreenName() : GetOpponentName(Match));
        } else {
            BotReply = GenerateBotAnswer(Match, State);
        }
        IsPrepared = true;
    }
};

DetachedTask<PassTurnResult> Send(std::shared_ptr<Submission> submission) {
    try {
        submission->Prepare();
        MatchTurns& turns = ServiceLocator::Matches->Turns();
        co_return co_await (
            submission->EndsMatch
                ? turns.CompleteMatch(submission->Match, submission->State, submission->Winner,
                                      submission->EndDescription, submission->Texts)
                : turns.PassTurn(submission->Match, submission->State, submission->Texts, submission->BotReply));
    } catch (const std::exception& error) { // reported to the player like any other failure
        logger.Error("A turn in {} could not be sent: {}", submission->Match.UniqueId, error.what());
    }
    co_return PassTurnResult{.ErrorCode = NotSent};
}

} // namespace

DetachedTask<SubmissionOutcome> DeliverTurn(Match match, game::QuibbletGameState state, bool endsMatch,
                                            SubmissionCallbacks callbacks) {
    const auto matches = ServiceLocator::Matches;
    const auto submission = std::make_shared<Submission>(
        Submission{.Match = std::move(match), .State = std::move(state), .EndsMatch = endsMatch});
    while (true) {
        const DetachedTask<PassTurnResult> sending = Send(submission);
        callbacks.ShowSending(sending);
        const PassTurnResult result = co_await sending;
        if (result.MustReloadBoard)
            if (auto arrivedState = co_await matches->Boards().FetchMatchState(*result.MatchState))
                submission->State = std::move(*arrivedState);
        if (result.WasSuccessful)
            co_return SubmissionOutcome{
                .IsAccepted = true, .Match = result.MatchState, .State = std::move(submission->State)};
        // The turn no longer fits the match, for instance because the player has already played it on another device.
        // Returns the current state of the match.
        if (result.IsOutdated && result.MatchState)
            if (auto currentState = co_await matches->Boards().FetchMatchState(*result.MatchState))
                co_return SubmissionOutcome{.Match = result.MatchState, .State = std::move(*currentState)};
        if (!co_await callbacks.AskForRetry(result)) co_return SubmissionOutcome();
    }
}

} // namespace client
