#include "lobby/invite/InviteReceivedDialog.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/util/Culture.h"
#include "match/lifecycle/GameMatchManager.h"
#include "match/lobby/MatchOpener.h"
#include "platform/core/ReentrancyGuard.h"
#include "services/social/SocialManager.h"
#include "ui/Loc.h"
#include "ui/UntrustedText.h"

namespace client {

platform::Task<bool> InviteReceivedDialog::Display(client::PlayerProfile inviter) {
    return ShowForAnswer<bool>("UI/Dialogs/InviteReceivedDialog", std::move(inviter));
}

void InviteReceivedDialog::Describe(platform::Description& d) {
    using Dialog = InviteReceivedDialog;
    AnswerDialog::Describe(d);
    d.Bind<&Dialog::Difficulty, &Dialog::BodyText, &Dialog::ScoreText, &Dialog::PlayerProfile, &Dialog::OnOkClicked>();
}

void InviteReceivedDialog::Show() {
    client::PlayerProfile inviter = GetSubject<client::PlayerProfile>();
    inviter.ParseIfNecessary();
    BodyText->SetText(
        Loc::alize("invite_dialog_body", {{"screenName", EscapeUntrustedText(inviter.ScreenNameWithoutSuffix())}}));
    ScoreText->SetText(FormatNumber(std::max(0, inviter.ELOScore)));
    Difficulty->Init(GameState::CurrentGameDifficulty(), &GameState::SetCurrentGameDifficulty);
    WrapErrors(PlayerProfile->InitAsOther(std::move(inviter)));
}

platform::Task<void> InviteReceivedDialog::Play() {
    const platform::ReentrancyGuard guard(isBusy);
    if (!guard) co_return;
    const std::int64_t inviter = GetSubject<client::PlayerProfile>().PlayerId;
    const auto& social = ServiceLocator::Social;
    if (social && !social->IsFriend(inviter)) WrapErrors(social->UpdateFollowingStatus(true, inviter, false));
    const std::string id = co_await BeginNewMatch({.Source = "player-invitation",
                                                   .Options = {.difficulty = GameState::CurrentGameDifficulty()},
                                                   .Opponent = inviter});
    if (id.empty()) co_return; // the dialog stays open, so that the player can try again
    if (node) CloseWith(true);
    ServiceLocator::Matches->OnOpenMatchRequested(id);
}

} // namespace client
