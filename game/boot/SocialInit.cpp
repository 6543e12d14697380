// The startup step that connects to the social service.
#include "app/GameConstants.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/util/Culture.h"
#include "game/boot/LocalIdentity.h"
#include "game/boot/OfflinePlay.h"
#include "game/boot/StartupSteps.h"
#include "platform/core/Files.h"
#include "platform/devices/Devices.h"
#include "platform/devices/MessageHub.h"
#include "platform/scene/Engine.h"
#include "services/identity/UserAccountManager.h"
#include "services/social/chat/ChatManager.h"
#include "services/social/events/EventManager.h"
#include "services/social/GameProfileManager.h"
#include "services/social/LastProfile.h"
#include "services/social/leagues/LeagueManager.h"
#include "services/social/ProfileImageCache.h"
#include "services/social/PushNotificationManager.h"
#include "services/social/SignIn.h"
#include "state/FeatureHooks.h"
#include "state/LivePlayer.h"
#include "ui/Features.h"
#include "ui/Reminders.h"
#include "ui/UIManager.h"
#include "ui/UIReferenceManager.h"

namespace client {

static platform::Task<void> StartSocialManagers() {
    return StartManagers(platform::Engine::Get().Part<Features>().socialManagers);
}

// --- The rules of the leagues. They are stored on the device for offline play.

static std::filesystem::path LeagueRulesFile() { return platform::Devices::Get().store.Folder() / "LeagueRules.json"; }

static void CacheLeagueRules(const json::object& initResponse) {
    const json::object* league = SafeGetDict(initResponse, "League");
    const std::string rules = league ? json::serialize(*league) : "";
    if (platform::ReadFile(LeagueRulesFile()).value_or("") != rules) platform::ReplaceFile(LeagueRulesFile(), rules);
}

platform::Task<void> SocialInitDependencyAction::Execute() {
    const auto social = std::make_shared<SocialManager>();
    ServiceLocator::Social = social;
    game::FeatureHooks::IsPlayerFriend = [](std::int64_t playerId) {
        return ServiceLocator::Social && ServiceLocator::Social->IsFriend(playerId);
    };
    game::FeatureHooks::IsConnectedToSocialNetwork = [] {
        return IsSignedInWith(SignInProvider::Facebook) ||
               (ServiceLocator::Social && ServiceLocator::Social->Me().FacebookUser.has_value());
    };
    game::FeatureHooks::UpdateProfileMeta = [] {
        if (ServiceLocator::Social && ServiceLocator::GameProfileManager)
            WrapErrors(ServiceLocator::GameProfileManager->UpdateProfileMeta(true));
    };
    social->OpenOutbox(PendingRequestsFile(GameState::Player->record.id()));
    social->Events = std::make_shared<EventManager>();
    social->Leagues = std::make_shared<LeagueManager>();
    social->PushNotifs = std::make_shared<PushNotificationManager>();
    bool isOffline = ApiHost().empty() || GameConstants::SocialOffline;
    const int error = isOffline ? ServiceError::OK
                                : co_await social->Init(ServiceLocator::UserAccountManager->Caller(),
                                                        GameProfileManager::GetMetaAndLevel());
    if (error && CanPlayOffline()) {
        SwitchToOffline();
        isOffline = true;
    }
    if (isOffline) {
        social->InitOffline();
        if (auto rules = ParseJsonObject(platform::ReadFile(LeagueRulesFile()).value_or("")))
            social->Leagues->InitOffline(std::move(*rules));
        co_await StartSocialManagers();
        WrapErrors(social->PushNotifs->Init());
        co_return OnComplete();
    }
    if (error)
        co_return OnFailed(fmt::format("Failed to initialize social {}", FormatNumber(error)), PanicSolution::Restart);
    social->Chat->PersistMessages(UnsentChatFile(GameState::Player->record.id()));
    social->Events->Init(social->InitResponse());
    social->Leagues->Init(social->InitResponse());
    CacheLeagueRules(social->InitResponse());
    WrapErrors(social->PushNotifs->Init());
    WrapErrors(StartSignInProviders());
    const auto pictures = std::make_shared<ProfileImageCache>();
    PictureService::Current = pictures;
    ServiceLocator::UI->References().RemoveImageFromCache = [pictures](const std::string& key) {
        pictures->RemoveImageFromCache(key);
    };
    if (platform::Devices::Get().store.preferences.HasKey(lostAccountKey)) co_await CopyLastProfile(pictures);
    SaveLastProfile(social->Me());
    social->OnMyProfileUpdated.Add(*social, &SaveLastProfile);
    co_await StartSocialManagers();
    OnComplete();
}

platform::Task<void> PushNotificationDependencyAction::Execute() {
    // Turns on push notifications only if the player has allowed them before. Other players are asked later: by a
    // prompt, or when they tap the bell button in a match.
    if (ServiceLocator::Social->PushNotifs->GetPermissionAnswer() == true)
        WrapErrors(ServiceLocator::Social->PushNotifs->PromptForPermissions());
    WrapErrors(ServiceLocator::Social->PushNotifs->ClearBadgeCount());
    LocalNotifManager::Get().NotificationClicked(platform::Devices::Get().messages.LaunchData());
    OnComplete();
    co_return;
}

} // namespace client
