#include "match/waiting/TurnSubmissionUI.h"

#include "app/ServiceLocator.h"
#include "match/lifecycle/BotAnswers.h"
#include "match/lifecycle/GameMatchManager.h"
#include "match/lifecycle/OpponentName.h"
#include "match/lifecycle/OpponentWords.h"
#include "match/rules/MatchEnd.h"
#include "match/rules/TurnTexts.h"
#include "platform/core/Log.h"
#include "platform/motion/Move.h"
#include "services/social/SocialManager.h"
#include "ui/Loc.h"

namespace client {

using namespace platform;

namespace {

const Log logger("client.TurnSubmissionUI");

constexpr int NotSent = 90002; // the service never saw it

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

} // namespace

void TurnSubmissionUI::Describe(Description& d) {
    d.Bind<&TurnSubmissionUI::SubmissionPanel, &TurnSubmissionUI::LoadingDots, &TurnSubmissionUI::ErrorSection,
           &TurnSubmissionUI::ErrorLabelUserFacing, &TurnSubmissionUI::ErrorLabelActual,
           &TurnSubmissionUI::OnRetryClicked, &TurnSubmissionUI::OnCancelClicked>();
}

void TurnSubmissionUI::OnCreated() {
    Played().changed.Add(*this, [this] {
        if (Played().Phase() != MatchPhase::Judged) Answer(false); // he has left
    });
}

void TurnSubmissionUI::Answer(bool triesAgain) {
    SubmissionPanel->SetActive(false);
    choice.Resolve(triesAgain);
}

bool TurnSubmissionUI::Shows(const std::string& matchId) const {
    return node && Played().Phase() == MatchPhase::Judged && Played().Match().UniqueId == matchId;
}

void TurnSubmissionUI::ShowError(const PassTurnResult& result) {
    ErrorLabelUserFacing->SetText(
        Loc::alize(result.DidTimeOut ? "turn_submit_fail_timeout" : "turn_submit_fail_generic"));
    ErrorLabelActual->SetText(
        result.DidTimeOut ? "" : Loc::alize("turn_submit_code", {{"code", std::to_string(result.ErrorCode)}}));
    SubmissionPanel->SetActive(true);
    LoadingDots->SetActive(false);
    ErrorSection->node->SetActive(true);
    ErrorSection->opacity = 0;
    FadeTo(*ErrorSection, 1, {Seconds(.5)});
}

void TurnSubmissionUI::OnRetryClicked() {
    logger.Error("Retry Clicked");
    Answer(true);
}

void TurnSubmissionUI::OnCancelClicked() {
    logger.Error("Cancel clicked");
    Answer(false);
}

struct TurnSubmissionUI::Parcel {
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

Errand<PassTurnResult> TurnSubmissionUI::Send(std::shared_ptr<Parcel> parcel) {
    try {
        parcel->Pack();
        MatchTurns& turns = ServiceLocator::Matches->Turns();
        co_return co_await (
            parcel->EndsMatch
                ? turns.CompleteMatch(parcel->Match, parcel->State, parcel->Winner, parcel->Ending, parcel->Texts)
                : turns.PassTurn(parcel->Match, parcel->State, parcel->Texts, parcel->Answer));
    } catch (const std::exception& error) { // the player hears of it as of any other failure
        logger.Error("A turn in {} could not be sent: {}", parcel->Match.UniqueId, error.what());
    }
    co_return PassTurnResult{.ErrorCode = NotSent};
}

Errand<bool> TurnSubmissionUI::BeginSubmit(game::QuibbletGameState state, bool endsMatch) {
    const Match match = Played().Match();
    const auto matches = ServiceLocator::Matches;
    wasGivenUp = false;
    const auto parcel =
        std::make_shared<Parcel>(Parcel{.Match = match, .State = std::move(state), .EndsMatch = endsMatch});
    while (true) {
        const platform::Errand<PassTurnResult> sending = Send(parcel);
        CallAfter(Seconds(.4), [this, self = Ref(*this), id = match.UniqueId, sending] { // most arrive at once
            if (!self || sending.IsReady() || !Shows(id)) return;
            ErrorSection->node->SetActive(false);
            LoadingDots->SetActive(true);
            SubmissionPanel->SetActive(true);
        });
        const PassTurnResult result = co_await sending;
        if (result.HadArrived)
            if (auto there = co_await matches->Boards().FetchMatchState(*result.MatchState))
                parcel->State = std::move(*there);
        if (!Shows(match.UniqueId)) co_return result.WasSuccessful;
        if (result.WasSuccessful) {
            SubmissionPanel->SetActive(false);
            Played().SetMatch(*result.MatchState, std::move(parcel->State));
            co_return true;
        }
        if (result.IsOutdated && result.MatchState) {
            // The opponent has ended it meanwhile: the loop shows what is there now.
            auto now = co_await matches->Boards().FetchMatchState(*result.MatchState);
            if (now && Shows(match.UniqueId)) {
                SubmissionPanel->SetActive(false);
                Played().SetMatch(*result.MatchState, std::move(*now));
                Played().BeginFreshTurn(false);
                co_return false;
            }
        }
        choice = {};
        ShowError(result);
        if (co_await choice) continue;
        if (Shows(match.UniqueId)) wasGivenUp = true;
        co_return false;
    }
}

} // namespace client
