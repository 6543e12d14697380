#include "match/waiting/TurnSubmissionUI.h"

#include "app/ServiceLocator.h"
#include "match/lifecycle/BotAnswers.h"
#include "match/lifecycle/GameMatchManager.h"
#include "match/lifecycle/OpponentName.h"
#include "match/rules/MatchEnd.h"
#include "match/rules/TurnTexts.h"
#include "platform/motion/Move.h"
#include "services/social/SocialManager.h"
#include "ui/Loc.h"

namespace client {

using namespace platform;

namespace {

std::string MyScreenName() { return ServiceLocator::Social->Me().ScreenNameWithoutSuffix(); }

TurnTexts DescribeTurn(const Match& match, const game::QuibbletGameState& state, bool endsMatch) {
    const game::QuibbletTurn& turn = *state.history().rbegin();
    const int turns = state.history_size();
    return {.TurnDescription = game::GenerateMoveDescription(turn, match.MyPlayerId),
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
    ErrorLabelActual->SetText(result.DidTimeOut ? "" : fmt::format("Error Code: {}", result.ErrorCode));
    LoadingDots->SetActive(false);
    ErrorSection->node->SetActive(true);
    ErrorSection->opacity = 0;
    FadeTo(*ErrorSection, 1, {Seconds(.5)});
}

Errand<bool> TurnSubmissionUI::Submit(game::QuibbletGameState state, bool endsMatch) {
    const Match match = Played().Match();
    const auto matches = ServiceLocator::Matches;
    const TurnTexts texts = DescribeTurn(match, state, endsMatch);
    const BotAnswer answer = endsMatch ? BotAnswer() : GenerateBotAnswer(match, state);
    const std::int64_t winner = game::DetermineWinner(state);
    const std::string ending =
        endsMatch
            ? game::GenerateCompleteDescription(state, match.MyPlayerId, winner,
                                                winner == match.MyPlayerId ? MyScreenName() : GetOpponentName(match))
            : "";
    while (true) {
        if (Shows(match.UniqueId)) {
            ErrorSection->node->SetActive(false);
            LoadingDots->SetActive(true);
            SubmissionPanel->SetActive(true);
        }
        const PassTurnResult result =
            co_await (endsMatch ? matches->Turns().CompleteMatch(match, state, winner, ending, texts)
                                : matches->Turns().PassTurn(match, state, texts, answer));
        if (!Shows(match.UniqueId)) co_return result.WasSuccessful;
        if (result.WasSuccessful) {
            SubmissionPanel->SetActive(false);
            Played().SetMatch(*result.MatchState, std::move(state));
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
        if (!co_await choice) co_return false;
    }
}

} // namespace client
