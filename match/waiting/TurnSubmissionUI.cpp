#include "match/waiting/TurnSubmissionUI.h"

#include "app/ServiceLocator.h"
#include "match/lifecycle/GameMatchManager.h"
#include "platform/core/Log.h"
#include "platform/motion/Move.h"
#include "ui/Loc.h"

namespace client {

using namespace platform;

void TurnSubmissionUI::Describe(Description& d) {
    d.Bind<&TurnSubmissionUI::SubmissionPanel, &TurnSubmissionUI::LoadingDots, &TurnSubmissionUI::ErrorSection,
           &TurnSubmissionUI::ErrorLabelUserFacing, &TurnSubmissionUI::ErrorLabelActual,
           &TurnSubmissionUI::OnRetryClicked, &TurnSubmissionUI::OnCancelClicked>();
}

void TurnSubmissionUI::OnCreated() {
    Model().changed.Add(*this, [this] {
        if (Model().Phase() != MatchPhase::Scoring) ResolveChoice(false); // the player has left, so do not retry
    });
    if (ServiceLocator::Matches) // closes the error message if the service has received the turn after all
        ServiceLocator::Matches->OnMatchUpdated.Add(*this, [this](const Match& match) {
            if (IsShowing(match.UniqueId) && match.TurnCount > Model().Match().TurnCount) ResolveChoice(true);
        });
}

void TurnSubmissionUI::ResolveChoice(bool triesAgain) {
    Hide();
    choice.Resolve(triesAgain);
}

bool TurnSubmissionUI::IsShowing(const std::string& matchId) const {
    return node && Model().Phase() == MatchPhase::Scoring && Model().Match().UniqueId == matchId;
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
    ResolveChoice(true);
}

void TurnSubmissionUI::OnCancelClicked() {
    logger.Error("Cancel clicked");
    ResolveChoice(false);
}

SubmissionCallbacks TurnSubmissionUI::MakeSubmissionCallbacks() {
    wasGivenUp = false;
    const std::string id = Model().Match().UniqueId;
    return {.ShowSending =
                [panel = Ref(*this), id](DetachedTask<PassTurnResult> sending) {
                    if (panel) panel->ShowSending(id, std::move(sending));
                },
            .AskForRetry =
                [panel = Ref(*this), id](PassTurnResult failure) {
                    if (panel) return panel->AskForRetry(id, std::move(failure));
                    Promise<bool> declined;
                    declined.Resolve(false);
                    return declined.Wait();
                }};
}

void TurnSubmissionUI::ShowSending(const std::string& matchId, DetachedTask<PassTurnResult> sending) {
    // Shows the panel only after a short time, since most turns are sent faster.
    CallAfter(Seconds(.4), [self = Ref(*this), matchId, sending] {
        if (!self || sending.IsReady() || !self->IsShowing(matchId)) return;
        self->ErrorSection->node->SetActive(false);
        self->LoadingDots->SetActive(true);
        self->SubmissionPanel->SetActive(true);
    });
}

Task<bool> TurnSubmissionUI::AskForRetry(std::string matchId, PassTurnResult failure) {
    if (!IsShowing(matchId)) co_return false;
    choice = {};
    ShowError(failure);
    if (co_await choice) co_return true;
    wasGivenUp = IsShowing(matchId);
    co_return false;
}

} // namespace client
