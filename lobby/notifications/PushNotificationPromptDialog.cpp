#include "lobby/notifications/PushNotificationPromptDialog.h"

#include "ads/planner/PlannedPrompts.h"
#include "content/KnownETs.h"
#include "services/social/PushNotificationManager.h"
#include "services/social/SocialManager.h"
#include "state/Feature.h"
#include "ui/Payment.h"

namespace client {

using platform::Task;

static PushNotificationManager* Push() {
    return ServiceLocator::Social ? ServiceLocator::Social->PushNotifs.get() : nullptr;
}

Task<bool> PushNotificationPromptDialog::Display() {
    auto parameters = std::make_shared<AnswerDialogParams<bool>>();
    parameters->AssetName = "UI/Dialogs/PushNotificationPromptDialog";
    return ShowForAnswer(std::move(parameters));
}

void PushNotificationPromptDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&PushNotificationPromptDialog::OnOkClicked>();
}

Task<void> PushNotificationPromptDialog::Ask() {
    const BusyScope busy(isBusy);
    if (busy && Push()) CloseWith(co_await Push()->PromptForPermissions());
}

void RegisterNotificationPrompt(Features& features) {
    features.Layout<PushNotificationPromptDialog>("UI/Dialogs/PushNotificationPromptDialog");
    PlannedPrompts::Get().Add(KnownETs::FeaturePushNotifications,
                              {.isWanted =
                                   [](auto&) {
                                       return Push() && !Push()->HasGrantedPerms() &&
                                              Feature::IsUnlocked(KnownETs::FeaturePushNotifications);
                                   },
                               .show = &PushNotificationPromptDialog::Display});
}

} // namespace client
