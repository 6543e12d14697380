#include "economy/subscriptions/SubscriptionDialogs.h"

#include "app/GameState.h"
#include "app/SoundManager.h"
#include "app/util/Culture.h"
#include "economy/subscriptions/Subscriptions.h"
#include "economy/subscriptions/SubscriptionSignupDialog.h"
#include "platform/core/Dates.h"
#include "platform/motion/Move.h"
#include "state/AdRevenue.h"
#include "ui/Loc.h"
#include "ui/RewardLook.h"
#include "ui/SafeSetExtensions.h"

namespace client {

using platform::Seconds;

void SubscriptionCelebrationSplash::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&SubscriptionCelebrationSplash::CanvasUnderlay>();
    d.Optional<&SubscriptionCelebrationSplash::HoldDelayMS>();
}

platform::Task<bool> SubscriptionCelebrationSplash::Display(bool isSystemDialog) {
    auto parameters = std::make_shared<AnswerDialogParams<bool>>();
    parameters->AssetName = "UI/Dialogs/SubscriptionCelebrationSplash";
    parameters->IsSystemDialog = isSystemDialog;
    return ShowForAnswer(std::move(parameters));
}

platform::Task<void> SubscriptionCelebrationSplash::Play() {
    SafeSetAlpha(CanvasUnderlay, 0);
    FadeTo(*CanvasUnderlay, 1, {Seconds(.25)});
    PlayClip("LevelComplete");
    co_await platform::Wait(std::chrono::milliseconds(HoldDelayMS));
    co_await FadeTo(*CanvasUnderlay, 0, {Seconds(.25)});
    CloseWith(true);
}

void SubscriptionInformationDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&SubscriptionInformationDialog::MainTextLabel>();
}

platform::Task<bool> SubscriptionInformationDialog::Display() {
    return ShowForAnswer<bool>("UI/Dialogs/SubscriptionInformationDialog");
}

void SubscriptionInformationDialog::Show() {
    const auto subscription = FindActiveSubscription();
    std::string text = Loc::alize(game::Shop, "subscribe_information",
                                  {{"name", Loc::alize(game::General, "app_name") + " Premium"}}) +
                       " " + Loc::alize(game::Shop, "subscribe_gifts_wait");
    if (subscription)
        text += "\n\n" + Loc::alize(game::Shop, "subscribe_until",
                                    {{"date", FormatShortDate(ToLocalTime(subscription->EndsAt))}});
    if (const int minutes = game::StoredAdFreeMinutes(*GameState::Player))
        text += " " + Loc::alize(game::Shop, "subscribe_ad_free_kept", {{"time", AdFreeText(minutes)}});
    MainTextLabel->SetText(text + "\n\n" +
                           SubscriptionDialogUtils::GetDisclaimerText(
                               subscription ? subscription->Etid : GetOfferedSubscriptions().Monthly));
}

} // namespace client
