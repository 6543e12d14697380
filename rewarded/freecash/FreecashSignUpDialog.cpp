#include "rewarded/freecash/FreecashSignUpDialog.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "content/KnownETs.h"
#include "platform/core/ReentrancyGuard.h"
#include "rewarded/freecash/Freecash.h"
#include "state/ET.h"
#include "state/Feature.h"
#include "state/LivePlayer.h"
#include "state/Tuning.h"
#include "ui/Features.h"
#include "ui/places/HomeEntries.h"
#include "ui/places/PlannedPrompts.h"
#include "ui/SafeSetExtensions.h"

namespace client {

using platform::Task;

namespace {

bool IsFreecashUnlocked() { return GameState::Player && Feature::IsUnlocked(game::KnownETs::FeatureFreecash); }

} // namespace

Task<bool> FreecashSignUpDialog::Display(std::string source) {
    auto parameters = std::make_shared<SubjectDialogParams<bool, std::string>>();
    parameters->AssetName = "UI/Dialogs/FreecashSignUpDialog";
    parameters->IsSystemDialog = true;
    parameters->subject = std::move(source);
    return ShowForAnswer(std::move(parameters));
}

void FreecashSignUpDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&FreecashSignUpDialog::rewardIcon, &FreecashSignUpDialog::rewardLabel,
           &FreecashSignUpDialog::OnSignUpClicked>();
}

void FreecashSignUpDialog::Show() {
    Stats::Count(StatsAction::freecash_view_popup, {{StatsProp::type, "cash"}});
    const game::Grant& reward = game::Tuning(*GameState::Player).freecash_sign_up_dialog_reward();
    SetIcon(rewardIcon, reward.grant_subject_id());
    SafeSetText(rewardLabel, game::General, "freecash_reward_dialog", {{"amt", std::to_string(reward.grant_amount())}});
}

platform::DetachedTask<void> FreecashSignUpDialog::SignUp() {
    const ReentrancyGuard guard(isBusy);
    if (!guard) co_return;
    co_await FreecashSignUpFlow(GetSubject<std::string>());
    if (node) CloseWith(true);
}

void FreecashLobbyPill::Describe(platform::Description& d) { d.Bind<&FreecashLobbyPill::OnSignUpClicked>(); }

void FreecashLobbyPill::OnSignUpClicked() { WrapErrors(FreecashSignUpDialog::Display("lobby_pill")); }

void RegisterFreecash(Features& features) {
    game::AddFreecashCommands(*features.commands);
    features.Layout<FreecashSignUpDialog>("UI/Dialogs/FreecashSignUpDialog");
    HomeEntries::Get().AddEntry<FreecashLobbyPill>(HomeReminder::Partner, "UI/Lobby/FreecashLobbyPill",
                                                   &IsFreecashUnlocked);
    PlannedPrompts::Get().Add(game::KnownETs::FeatureFreecash,
                              {.isAvailable = [](auto&) { return IsFreecashUnlocked(); },
                               .show = [] { return FreecashSignUpDialog::Display("match"); }});
}

} // namespace client
