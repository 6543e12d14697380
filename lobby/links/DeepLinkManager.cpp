#include "lobby/links/DeepLinkManager.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/util/StringUtils.h"
#include "lobby/home/HomePrompts.h"
#include "lobby/home/LobbyScene.h"
#include "lobby/invite/InviteReceivedDialog.h"
#include "platform/core/Log.h"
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
#include "ui/Payment.h"
#include "ui/places/HomeEntries.h"
#include "ui/UIManager.h"

namespace client {

using platform::Task;

namespace {

constexpr std::string_view DeepLinkAction_ResetPassword = "ConfirmResetPassword";
constexpr std::size_t longestId = 100;
/// Whose invitations the player has not answered yet: he may close the game before he sees them, or while one lies
/// open.
constexpr const char* invitersKey = "InvitedBy";
/// Which ones he has followed while the service could not hear of it.
constexpr const char* untoldKey = "FollowedInvitation";

std::vector<std::string> Remembered(const char* key) {
    std::istringstream kept(platform::Devices::Get().store.preferences.GetString(key));
    return {std::istream_iterator<std::string>(kept), {}};
}
void Remember(const char* key, const std::string& id, bool isOpen) {
    auto ids = Remembered(key);
    if (Contains(ids, id) == isOpen) return;
    isOpen ? ids.push_back(id) : void(std::erase(ids, id));
    platform::Preferences& preferences = platform::Devices::Get().store.preferences;
    preferences.SetString(key, fmt::format("{}", fmt::join(ids, " ")));
    preferences.Save();
}

std::string Value(const platform::OpenedLink& link, const std::string& name) {
    const auto found = link.query.find(name);
    return found == link.query.end() ? "" : found->second;
}

/// The last part of the address; nothing where it cannot be the id of an invitation.
std::string InvitationIn(const platform::OpenedLink& link) {
    std::string id = link.rawQuery.substr(link.rawQuery.rfind('/') + 1);
    const bool isId =
        id.size() > 1 && id.size() <= longestId && std::ranges::all_of(id, [](char c) {
            return (c >= '0' && c <= '9') || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z') || c == '-' || c == '_';
        });
    return isId ? id : "";
}

/// He looks at a page beside home and plays nothing there.
bool IsBesideHome() {
    const auto& ui = ServiceLocator::UI;
    const auto* scene = ui ? dynamic_cast<const LobbyScene*>(ui->ActiveScene()) : nullptr;
    return GameState::LoadComplete && scene && scene->InputEnabled() && !scene->IsAtHome() && !ui->IsDialogOpen() &&
           !HomeEntries::Get().isLessonRunning() && game::PlayedNow::Describe().empty();
}

/// What links have brought while the player could not look at it.
Task<bool> ShowWhatWaits(HomeArrival) {
    if (GameState::GoToResetPassword) {
        co_await ChangePasswordDialog::FollowLink();
        co_return true;
    }
    if (game::MatchesBegun(*GameState::Player) < game::Newcomer::NoOffers) co_return false; // he learns the game first
    const auto inviter = ServiceLocator::DeepLinkManager->TakeInvitation();
    if (!inviter) co_return false;
    co_await InviteReceivedDialog::Display(*inviter);
    ServiceLocator::DeepLinkManager->EndInvitation();
    HomePrompts::Get().AskFirst(HomePrompt::Invitation); // another friend may have invited him, too
    co_return true;
}

} // namespace

void DeepLinkManager::Init() {
    platform::MessageHub& hub = platform::Devices::Get().messages;
    hub.SetLinkOrigins({PersonalInviteLinkManager::HostName, PersonalInviteLinkManager::LinkOrigin(), "quibblets://"});
    hub.linkOpened.Add(*this, &DeepLinkManager::OnLinkOpened);
}

void DeepLinkManager::OnLinkOpened(const platform::OpenedLink& link) {
    // At once: a start may wait for nothing else.
    if (Value(link, "AppAction") == DeepLinkAction_ResetPassword) return ProcessResetPassword(link);
    queue.push_back(link);
    if (isActivated) WrapErrors(FollowAll());
}

Task<bool> DeepLinkManager::Activate() {
    isActivated = true;
    const bool hasWaited = !queue.empty();
    for (const std::string& untold : Remembered(untoldKey)) co_await ProcessDeepLinkInvite(untold);
    co_await FollowAll();
    for (const std::string& id : Remembered(invitersKey))
        if (const auto inviter = ParseNumber<std::int64_t>(id); inviter && ServiceLocator::Social)
            co_await KeepInvitation(*inviter);
    co_return hasWaited;
}

Task<void> DeepLinkManager::FollowAll() {
    const BusyScope busy(isFollowing);
    while (busy && isActivated && !queue.empty()) {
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
    const std::string action = Value(link, "AppAction");
    if (!action.empty()) logger.Error("Unsupported app action {}", action);
    if (const std::string id = InvitationIn(link); !id.empty()) co_await ProcessDeepLinkInvite(id);
}

void DeepLinkManager::ProcessResetPassword(const platform::OpenedLink& link) {
    const std::string token = Value(link, "token"), hash = Value(link, "hash");
    if (token.empty() || hash.empty())
        return logger.Error("Failed to parse reset password - {} was missing", token.empty() ? "token" : "hash");
    logger.Info("A link leads to a new password");
    GameState::ResetPasswordToken = token;
    GameState::ResetPasswordHash = hash;
    GameState::GoToResetPassword = true;
    if (GameState::LoadComplete) WrapErrors(ChangePasswordDialog::FollowLink());
}

Task<void> DeepLinkManager::ProcessDeepLinkInvite(std::string uniqueId) {
    const auto& links = ServiceLocator::LinkManager;
    Remember(untoldKey, uniqueId, true);
    const auto link = links ? co_await links->ClickLink(uniqueId) : std::unexpected(LinkManager::NoLink::NoAnswer);
    if (!link && link.error() == LinkManager::NoLink::NoAnswer) co_return; // the next session tells it
    Remember(untoldKey, uniqueId, false);
    if (!link) co_return;
    Stats::Count(StatsAction::share_activate,
                 {{StatsProp::source, PersonalInviteLinkManager::LongSource(uniqueId.back())}});
    co_await KeepInvitation(link->CreatedByPlayer);
}

Task<void> DeepLinkManager::KeepInvitation(std::int64_t inviterId) {
    if (inviterId == askedAbout) co_return; // he has followed the link once more, with the question before him
    const auto profiles = co_await ServiceLocator::Social->LoadPlayerProfiles({inviterId});
    const auto inviter = profiles.find(inviterId);
    if (inviter == profiles.end()) co_return logger.Error("Failed to process player profile for invitation");
    if (inviter->second.IsDeleted || inviter->second.IsMe())
        co_return Remember(invitersKey, std::to_string(inviterId), false);
    if (std::ranges::find(invitedBy, inviterId, &PlayerProfile::PlayerId) == invitedBy.end())
        invitedBy.push_back(inviter->second);
    Remember(invitersKey, std::to_string(inviterId), true);
    HomePrompts::Get().AskFirst(HomePrompt::Invitation); // in a match it waits until he comes home
    if (IsBesideHome()) WrapErrors(ShowWhatWaits(HomeArrival::Return));
}

std::optional<PlayerProfile> DeepLinkManager::TakeInvitation() {
    if (invitedBy.empty()) return {};
    PlayerProfile inviter = std::move(invitedBy.front());
    invitedBy.pop_front();
    askedAbout = inviter.PlayerId;
    return inviter;
}

void DeepLinkManager::EndInvitation() { Remember(invitersKey, std::to_string(std::exchange(askedAbout, 0)), false); }

void RegisterDeepLinks(Features& features) {
    ServiceLocator::DeepLinkManager = std::make_shared<DeepLinkManager>();
    ServiceLocator::DeepLinkManager->Init();
    features.At(Moment::Restart, [] { ServiceLocator::DeepLinkManager->Rest(); });
    features.AtSessionStart([](bool) -> platform::Task<void> {
        // The service may take its time with them.
        WrapErrors(ServiceLocator::DeepLinkManager->Activate());
        co_return;
    });
    features.Layout<ChangePasswordDialog>("UI/Dialogs/ChangePasswordDialog");
    HomeEntries::Get().Prompt(HomePrompt::Invitation, &ShowWhatWaits);
}

} // namespace client
