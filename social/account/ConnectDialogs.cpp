#include "social/account/ConnectDialogs.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "content/KnownETs.h"
#include "platform/core/ReentrancyGuard.h"
#include "social/account/NetworkConnect.h"
#include "state/Feature.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "ui/places/HomeEntries.h"
#include "ui/SafeSetExtensions.h"

namespace client {

using platform::DetachedTask;
using platform::Task;

// --- The reminder to connect

Task<bool> FacebookConnectPromptDialog::Display() {
    auto parameters = std::make_shared<AnswerDialogParams<bool>>();
    parameters->AssetName = "UI/Dialogs/FacebookConnectPromptDialog";
    parameters->IsSystemDialog = true;
    return ShowForAnswer(std::move(parameters));
}

void FacebookConnectPromptDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&FacebookConnectPromptDialog::dontShowAgainToggle, &FacebookConnectPromptDialog::OnOkClicked>();
}

DetachedTask<void> FacebookConnectPromptDialog::BeginFacebookConnect() {
    const ReentrancyGuard guard(isBusy);
    if (!guard) co_return;
    accepted = true;
    hasConnectFailed = false;
    const bool isConnected = co_await ConnectWith(SignInProvider::Facebook);
    if (!node) co_return;
    hasConnectFailed = !isConnected;
    if (isConnected) Close();
}

void FacebookConnectPromptDialog::Close() {
    if (dontShowAgainToggle->IsOn()) WrapErrors(Enqueue(game::CreateSetFlagCommand(DisabledFlag, 1)));
    Stats::Count(StatsAction::view_fb_reminder,
                 {{StatsProp::accepted, accepted}, {StatsProp::error, hasConnectFailed}});
    answer = true;
    AnswerDialog::Close();
}

// --- The offer of coins for connecting

Task<bool> IncentivizedFacebookConnectDialog::Display() {
    auto parameters = std::make_shared<AnswerDialogParams<bool>>();
    parameters->AssetName = "UI/Dialogs/IncentivizedFacebookConnectDialog";
    parameters->IsSystemDialog = true;
    return ShowForAnswer(std::move(parameters));
}

void IncentivizedFacebookConnectDialog::Describe(platform::Description& d) {
    using Dialog = IncentivizedFacebookConnectDialog;
    AnswerDialog::Describe(d);
    d.Bind<&Dialog::IncentiveLabelAmount, &Dialog::OnConfirmClicked>();
}

void IncentivizedFacebookConnectDialog::Show() {
    IncentiveLabelAmount->SetText(
        Loc::alize("connect_fb_prompt_incentivized_text", {{"coins", FacebookConnectRewardText()}}));
}

DetachedTask<void> IncentivizedFacebookConnectDialog::BeginConnect() {
    const ReentrancyGuard guard(isBusy);
    if (guard && co_await ConnectForReward() && node) CloseWith(true);
}

// --- The offer as a row in the match list

bool IncentivizedFacebookConnect::IsAvailable() {
    return GameState::Player && Feature::IsUnlocked(game::KnownETs::IncentivizedFBConnect) &&
           CanReceiveFacebookConnectReward(*GameState::Player);
}

void IncentivizedFacebookConnect::Describe(platform::Description& d) {
    using Row = IncentivizedFacebookConnect;
    d.Bind<&Row::BodyText, &Row::RewardText, &Row::OnClicked>();
}

void IncentivizedFacebookConnect::OnEnabled() {
    if (!GameState::Player) return;
    const std::string coins = FacebookConnectRewardText();
    RewardText->SetText("+" + coins);
    BodyText->SetText(Loc::alize("connect_fb_prompt_text", {{"coins", coins}}));
}

void IncentivizedFacebookConnect::OnClicked() { WrapErrors(ConnectForReward()); }

} // namespace client
