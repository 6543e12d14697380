#include "lobby/notifications/PushNotificationPromptDialog.h"

#include "ads/videos/AdMediationManager.h"
#include "app/GameState.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "lobby/home/HomeView.h"
#include "platform/core/ReentrancyGuard.h"
#include "platform/devices/Devices.h"
#include "platform/devices/MessageHub.h"
#include "services/social/PushNotificationManager.h"
#include "services/social/SocialManager.h"
#include "state/Feature.h"
#include "ui/BaseScene.h"
#include "ui/dialogs/ConfirmDialog.h"
#include "ui/Loc.h"
#include "ui/places/HomeEntries.h"
#include "ui/places/PlannedPrompts.h"
#include "ui/Reminders.h"
#include "ui/UIManager.h"

#include <unicode/uchar.h>
#include <unicode/unistr.h>

namespace client {

using platform::Task;

static PushNotificationManager* GetPushManager() {
    return ServiceLocator::Social ? ServiceLocator::Social->PushNotifs.get() : nullptr;
}

Task<bool> PushNotificationPromptDialog::Display() {
    return ShowForAnswer<bool>("UI/Dialogs/PushNotificationPromptDialog");
}

void PushNotificationPromptDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&PushNotificationPromptDialog::OnOkClicked>();
}

Task<void> PushNotificationPromptDialog::Ask() {
    const ReentrancyGuard guard(isBusy);
    if (guard && GetPushManager()) CloseWith(co_await GetPushManager()->PromptForPermissions());
}

/// If the player has used up today's free turns, schedules a notification for midnight, when there are new ones.
static void ScheduleTurnsNotification(const ScheduleReminder& schedule) {
    if (!GameState::DidSeeTurnExpired || !ServiceLocator::Ads) return;
    const auto limit = ServiceLocator::Ads->turnLimits.GetRewardedTurnVideoLimit(*GameState::Player, GameTime::Now());
    if (limit.ViewRequired)
        schedule(limit.ResetTime, Loc::alize("ln_turns_avail_title"), Loc::alize("ln_turns_avail_body"));
}

void RegisterNotificationPrompt(Features& features) {
    LocalNotifManager::Get().Add({.Schedule = &ScheduleTurnsNotification});
    features.Layout<PushNotificationPromptDialog>("UI/Dialogs/PushNotificationPromptDialog");
    PlannedPrompts::Get().Add(KnownETs::FeaturePushNotifications,
                              {.isAvailable =
                                   [](auto&) {
                                       return GetPushManager() && GetPushManager()->GetPermissionAnswer() != true &&
                                              Feature::IsUnlocked(KnownETs::FeaturePushNotifications);
                                   },
                               .show = &PushNotificationPromptDialog::Display,
                               .after = AfterPrompt::Unrecorded});
}

// --- Notifications on a desktop, shown as dialogs

namespace {

/// Removes emoji, for which desktop fonts often have no glyphs.
std::string RemoveEmoji(const std::string& text) {
    const auto codePoints = icu::UnicodeString::fromUTF8(text);
    icu::UnicodeString remaining;
    for (int i = 0; i < codePoints.length(); i = codePoints.moveIndex32(i, 1))
        if (!u_hasBinaryProperty(codePoints.char32At(i), UCHAR_EXTENDED_PICTOGRAPHIC))
            remaining.append(codePoints.char32At(i));
    std::string result;
    return remaining.toUTF8String(result);
}

/// Shows the latest of the due notifications in a dialog, then removes all of them.
Task<void> ShowLatestNotification(std::vector<std::pair<platform::Time, int>> due) {
    platform::MessageHub& hub = platform::Devices::Get().messages;
    const platform::LocalNotification notification = hub.Scheduled().at(std::ranges::max(due).second);
    const bool isAccepted =
        co_await ConfirmDialog::Display(ConfirmDisposition::Neutral, RemoveEmoji(notification.title), notification.text,
                                        Loc::alize("notification_open"), Loc::alize("notification_later"), true);
    // Cancel the notifications only after the answer: if the game restarts before it, they must be shown again.
    for (const auto& [time, id] : due) hub.Cancel(id);
    if (!isAccepted) co_return;
    LocalNotifManager& reminders = LocalNotifManager::Get();
    reminders.NotificationClicked(notification.data);
    if (const int feature = reminders.TakeFeature()) HomeEntries::Get().OpenFeature(feature, "notification");
}

/// Whether the player is in a match, in a puzzle or on another screen. Notifications then wait until the player is on
/// the home screen.
bool IsAwayFromHome() {
    const BaseScene* scene = ServiceLocator::UI->ActiveScene();
    const ScreenView* view = scene ? scene->GetActiveScreenView() : nullptr;
    return view && !dynamic_cast<const HomeView*>(view);
}

void ShowDueNotifications() {
    if (!GameState::LoadComplete || !ServiceLocator::UI || ServiceLocator::UI->IsDialogOpen() || IsAwayFromHome())
        return;
    std::vector<std::pair<platform::Time, int>> due;
    for (const auto& [id, notification] : platform::Devices::Get().messages.Scheduled())
        if (notification.fireTime <= platform::UtcClock::now()) due.emplace_back(notification.fireTime, id);
    if (!due.empty()) WrapErrors(ShowLatestNotification(std::move(due)));
}

} // namespace

void SimulateNotifications() {
    platform::Engine::Get().Part<Features>().At(LifecycleEvent::EveryFrame, &ShowDueNotifications);
}

} // namespace client
