#include "lobby/invite/InviteReceivedDialog.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/util/Culture.h"
#include "match/lifecycle/GameMatchManager.h"
#include "match/lobby/MatchOpener.h"
#include "services/social/SocialManager.h"
#include "ui/Loc.h"
#include "ui/UntrustedText.h"

namespace client {

namespace {

platform::DetachedTask<void> PlayWith(std::int64_t inviter) {
    const auto& social = ServiceLocator::Social;
    if (social && !social->IsFriend(inviter)) WrapErrors(social->UpdateFollowingStatus(true, inviter, false));
    const std::string id = co_await BeginNewMatch({.Source = "player-invitation",
                                                   .Options = {.difficulty = GameState::CurrentGameDifficulty()},
                                                   .Opponent = inviter});
    if (!id.empty()) ServiceLocator::Matches->OnOpenMatchRequested(id);
}

} // namespace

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

void InviteReceivedDialog::OnOkClicked() {
    const std::int64_t inviter = GetSubject<client::PlayerProfile>().PlayerId;
    CloseWith(true);
    WrapErrors(PlayWith(inviter));
}

} // namespace client
