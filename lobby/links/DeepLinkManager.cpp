#include "lobby/links/DeepLinkManager.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/util/StringUtils.h"
#include "lobby/home/HomePrompts.h"
#include "lobby/home/LobbyScene.h"
#include "lobby/invite/InviteReceivedDialog.h"
#include "platform/core/Log.h"
#include "platform/core/ReentrancyGuard.h"
#include "platform/devices/Devices.h"
#include "platform/devices/MessageHub.h"
#include "services/links/LinkManager.h"
#include "services/links/PersonalInviteLinkManager.h"
#include "services/social/SocialManager.h"
#include "social/account/ChangePasswordDialog.h"
#include "state/LivePlayer.h"
#include "state/PlayerStats.h"
#include "state/ResourceStats.h"
#include "ui/Features.h"
#include "ui/places/HomeEntries.h"
#include "ui/UIManager.h"

namespace client {

using platform::Task;

namespace {

constexpr std::string_view DeepLinkAction_ResetPassword = "ConfirmResetPassword";
constexpr std::size_t maxIdLength = 100;
/// Key of the preference with the players whose invitations were not answered yet. The next session shows these
/// invitations again.
constexpr const char* invitersKey = "InvitedBy";
/// Preference that stores the ids of invitation links that the player has opened, but that were not reported to the
/// service yet.
constexpr const char* unreportedKey = "FollowedInvitation";

std::vector<std::string> ReadStoredIds(const char* key) {
    std::istringstream storedIds(platform::Devices::Get().store.preferences.GetString(key));
    return {std::istream_iterator<std::string>(storedIds), {}};
}
void UpdateStoredIds(const char* key, const std::string& id, bool isPending) {
    auto ids = ReadStoredIds(key);
    if (Contains(ids, id) == isPending) return;
    isPending ? ids.push_back(id) : void(std::erase(ids, id));
    platform::Preferences& preferences = platform::Devices::Get().store.preferences;
    preferences.SetString(key, fmt::format("{}", fmt::join(ids, " ")));
    preferences.Save();
}

std::string GetQueryValue(const platform::OpenedLink& link, const std::string& name) {
    const auto found = link.query.find(name);
    return found == link.query.end() ? "" : found->second;
}

/// Returns the id of the invitation, which is the last part of the link. Returns an empty string if that part is not a
/// valid id.
std::string ParseInvitationId(const platform::OpenedLink& link) {
    std::string id = link.rawQuery.substr(link.rawQuery.rfind('/') + 1);
    const bool isId =
        id.size() > 1 && id.size() <= maxIdLength && std::ranges::all_of(id, [](char c) {
            return (c >= '0' && c <= '9') || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z') || c == '-' || c == '_';
        });
    return isId ? id : "";
}

/// Whether the player is on a page other than home, without an open dialog, tutorial, match or puzzle.
bool IsOnOtherPage() {
    const auto& ui = ServiceLocator::UI;
    const auto* scene = ui ? dynamic_cast<const LobbyScene*>(ui->ActiveScene()) : nullptr;
    return GameState::LoadComplete && scene && scene->InputEnabled() && !scene->IsAtHome() && !ui->IsDialogOpen() &&
           !HomeEntries::Get().isTutorialRunning() && game::CurrentActivity::Describe().empty();
}

/// Opens the dialog for a link that the player has opened. A password reset comes before an invitation. Returns whether
/// a dialog was shown.
Task<bool> ShowPendingLink(HomeArrival) {
    if (GameState::GoToResetPassword) {
        co_await ChangePasswordDialog::DisplayFromLink();
        co_return true;
    }
    if (game::CountStartedMatches(*GameState::Player) < game::Newcomer::MatchesWithoutOffers)
        co_return false; // new players must complete the lessons of the first matches before they see an invitation
    const auto inviter = ServiceLocator::DeepLinkManager->TakeInvitation();
    if (!inviter) co_return false;
    co_await InviteReceivedDialog::Display(*inviter);
    ServiceLocator::DeepLinkManager->EndInvitation();
    // Other invitations may be waiting. The next one opens when the player is on the home screen.
    HomePrompts::Get().PrioritizePrompt(HomePrompt::PendingLink);
    co_return true;
}

} // namespace

void DeepLinkManager::Init() {
    platform::MessageHub& hub = platform::Devices::Get().messages;
    hub.SetLinkOrigins({PersonalInviteLinkManager::HostName, PersonalInviteLinkManager::LinkOrigin(), "quibblets://"});
    hub.linkOpened.Add(*this, &DeepLinkManager::OnLinkOpened);
}

void DeepLinkManager::OnLinkOpened(const platform::OpenedLink& link) {
    // Handle a password reset at once: the start of the game may be waiting for the new password.
    if (GetQueryValue(link, "AppAction") == DeepLinkAction_ResetPassword) return ProcessResetPassword(link);
    queue.push_back(link);
    if (isActivated) WrapErrors(ProcessQueue());
}

Task<bool> DeepLinkManager::Activate() {
    isActivated = true;
    const bool hadQueuedLinks = !queue.empty();
    for (const std::string& uniqueId : ReadStoredIds(unreportedKey)) co_await ProcessDeepLinkInvite(uniqueId);
    co_await ProcessQueue();
    for (const std::string& id : ReadStoredIds(invitersKey))
        if (const auto inviter = ParseNumber<std::int64_t>(id); inviter && ServiceLocator::Social)
            co_await AddInvitation(*inviter);
    co_return hadQueuedLinks;
}

Task<void> DeepLinkManager::ProcessQueue() {
    const ReentrancyGuard guard(isProcessing);
    while (guard && isActivated && !queue.empty()) {
        const platform::OpenedLink link = std::move(queue.front());
        queue.pop_front();
        try {
            co_await Process(link);
        } catch (const std::exception& error) {
            logger.Error("A link cannot be followed: {}", error.what());
        }
    }
}

Task<void> DeepLinkManager::Process(platform::OpenedLink link) {
    const std::string action = GetQueryValue(link, "AppAction");
    if (!action.empty()) logger.Error("Unsupported app action {}", action);
    if (const std::string id = ParseInvitationId(link); !id.empty()) co_await ProcessDeepLinkInvite(id);
}

void DeepLinkManager::ProcessResetPassword(const platform::OpenedLink& link) {
    const std::string token = GetQueryValue(link, "token"), hash = GetQueryValue(link, "hash");
    if (token.empty() || hash.empty())
        return logger.Error("Failed to parse reset password - {} was missing", token.empty() ? "token" : "hash");
    logger.Info("Opening a link to reset the password");
    GameState::ResetPasswordToken = token;
    GameState::ResetPasswordHash = hash;
    GameState::GoToResetPassword = true;
    if (GameState::LoadComplete) WrapErrors(ChangePasswordDialog::DisplayFromLink());
}

Task<void> DeepLinkManager::ProcessDeepLinkInvite(std::string uniqueId) {
    const auto& links = ServiceLocator::LinkManager;
    UpdateStoredIds(unreportedKey, uniqueId, true);
    const auto link = links ? co_await links->ClickLink(uniqueId) : std::unexpected(LinkManager::LinkError::NoAnswer);
    if (!link && link.error() == LinkManager::LinkError::NoAnswer) co_return; // the next session tries again
    UpdateStoredIds(unreportedKey, uniqueId, false);
    if (!link) co_return;
    Stats::Count(StatsAction::share_activate,
                 {{StatsProp::source, PersonalInviteLinkManager::NameOfSource(uniqueId.back())}});
    co_await AddInvitation(link->CreatedByPlayer);
}

Task<void> DeepLinkManager::AddInvitation(std::int64_t inviterId) {
    if (inviterId == shownInviter) co_return; // the dialog for this invitation is already open
    const auto profiles = co_await ServiceLocator::Social->LoadPlayerProfiles({inviterId});
    const auto inviter = profiles.find(inviterId);
    if (inviter == profiles.end()) co_return logger.Error("Failed to process player profile for invitation");
    if (inviter->second.IsDeleted || inviter->second.IsMe())
        co_return UpdateStoredIds(invitersKey, std::to_string(inviterId), false);
    if (std::ranges::find(pendingInviters, inviterId, &PlayerProfile::PlayerId) == pendingInviters.end())
        pendingInviters.push_back(inviter->second);
    UpdateStoredIds(invitersKey, std::to_string(inviterId), true);
    // The home screen shows the invitation as its next prompt. On another page, the invitation is shown at once, unless
    // the player is in a match, a puzzle or a dialog.
    HomePrompts::Get().PrioritizePrompt(HomePrompt::PendingLink);
    if (IsOnOtherPage()) WrapErrors(ShowPendingLink(HomeArrival::Return));
}

std::optional<PlayerProfile> DeepLinkManager::TakeInvitation() {
    if (pendingInviters.empty()) return {};
    PlayerProfile inviter = std::move(pendingInviters.front());
    pendingInviters.pop_front();
    shownInviter = inviter.PlayerId;
    return inviter;
}

void DeepLinkManager::EndInvitation() {
    UpdateStoredIds(invitersKey, std::to_string(std::exchange(shownInviter, 0)), false);
}

void RegisterDeepLinks(Features& features) {
    ServiceLocator::DeepLinkManager = std::make_shared<DeepLinkManager>();
    ServiceLocator::DeepLinkManager->Init();
    features.At(LifecycleEvent::Restart, [] { ServiceLocator::DeepLinkManager->OnRestart(); });
    features.AtSessionStart([](bool) -> platform::Task<void> {
        // Do not wait for this task, because the service may be slow.
        WrapErrors(ServiceLocator::DeepLinkManager->Activate());
        co_return;
    });
    features.Layout<ChangePasswordDialog>("UI/Dialogs/ChangePasswordDialog");
    HomeEntries::Get().AddPrompt(HomePrompt::PendingLink, &ShowPendingLink);
}

} // namespace client
