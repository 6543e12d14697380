#include "match/lifecycle/TurnDelivery.h"

#include "app/ServiceLocator.h"
#include "match/lifecycle/BotAnswers.h"
#include "match/lifecycle/GameMatchManager.h"
#include "match/lifecycle/OpponentName.h"
#include "match/lifecycle/OpponentWords.h"
#include "match/rules/MatchEnd.h"
#include "match/rules/TurnTexts.h"
#include "platform/core/Log.h"
#include "services/social/SocialManager.h"

namespace client {

using platform::Errand;

namespace {

constexpr int NotSent = 90002; // the service never received the turn

std::string MyScreenName() { return ServiceLocator::Social->Me().ScreenNameWithoutSuffix(); }

TurnTexts DescribeTurn(const Match& match, const game::QuibbletGameState& state, bool endsMatch) {
    const game::QuibbletTurn& turn = *state.history().rbegin();
    const int turns = state.history_size();
    std::string description = game::GenerateMoveDescription(turn, match.MyPlayerId);
    const OpponentWords words(match);
    return {.TurnDescription = std::move(description),
            .PushNotifText = game::GeneratePushNotifText(turn, MyScreenName(), turns, endsMatch),
            .PushNotifTitle = game::GeneratePushNotifTitle(MyScreenName(), turns, match.IsStakesMatch())};
}

/// The data of a submission, computed once for all retries.
struct Parcel {
    client::Match Match;
    game::QuibbletGameState State;
    bool EndsMatch = false, IsPacked = false;
    TurnTexts Texts;
    BotAnswer Answer;
    std::int64_t Winner = 0;
    std::string Ending;

    void Pack() {
        if (IsPacked) return;
        Texts = DescribeTurn(Match, State, EndsMatch);
        if (EndsMatch) {
            Winner = game::DetermineWinner(State);
            Ending = game::GenerateCompleteDescription(
                State, Match.MyPlayerId, Winner, Winner == Match.MyPlayerId ? MyScreenName() : GetOpponentName(Match));
        } else {
            Answer = GenerateBotAnswer(Match, State);
        }
        IsPacked = true;
    }
};

Errand<PassTurnResult> Send(std::shared_ptr<Parcel> parcel) {
    try {
        parcel->Pack();
        MatchTurns& turns = ServiceLocator::Matches->Turns();
        co_return co_await (
            parcel->EndsMatch
                ? turns.CompleteMatch(parcel->Match, parcel->State, parcel->Winner, parcel->Ending, parcel->Texts)
                : turns.PassTurn(parcel->Match, parcel->State, parcel->Texts, parcel->Answer));
    } catch (const std::exception& error) { // reported to the player like any other failure
        logger.Error("A turn in {} could not be sent: {}", parcel->Match.UniqueId, error.what());
    }
    co_return PassTurnResult{.ErrorCode = NotSent};
}

} // namespace

Errand<DeliveredTurn> DeliverTurn(Match match, game::QuibbletGameState state, bool endsMatch, DeliveryView view) {
    const auto matches = ServiceLocator::Matches;
    const auto parcel =
        std::make_shared<Parcel>(Parcel{.Match = std::move(match), .State = std::move(state), .EndsMatch = endsMatch});
    while (true) {
        const Errand<PassTurnResult> sending = Send(parcel);
        view.ShowSending(sending);
        const PassTurnResult result = co_await sending;
        if (result.HadArrived)
            if (auto there = co_await matches->Boards().FetchMatchState(*result.MatchState))
                parcel->State = std::move(*there);
        if (result.WasSuccessful)
            co_return DeliveredTurn{.Counts = true, .Match = result.MatchState, .State = std::move(parcel->State)};
        if (result.IsOutdated && result.MatchState) // the opponent has ended the match meanwhile
            if (auto now = co_await matches->Boards().FetchMatchState(*result.MatchState))
                co_return DeliveredTurn{.Match = result.MatchState, .State = std::move(*now)};
        if (!co_await view.AskForRetry(result)) co_return DeliveredTurn();
    }
}

} // namespace client
