#include "services/links/PersonalInviteLinkManager.h"

#include "analytics/Stats.h"
#include "app/GameConstants.h"
#include "app/GameState.h"
#include "app/net/HttpRequestManager.h"
#include "app/net/ServiceClient.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "services/links/LinkManager.h"
#include "services/social/SocialManager.h"
#include "state/Feature.h"
#include "state/ISimulationManager.h"
#include "ui/Loc.h"
#include "ui/UntrustedText.h"

namespace game {

PlayerCommand CreateSaveInviteLinkCommand(std::string uniqueId, Time expires) {
    SaveInviteLinkCommand payload;
    payload.set_unique_id(std::move(uniqueId));
    *payload.mutable_expires() = ToTimestamp(expires);
    return Command(std::move(payload));
}

PlayerCommandResult ExecuteCommand(const SaveInviteLinkCommand& command, CommandScope& scope) {
    scope.player.record.set_invite_link(command.unique_id());
    *scope.player.record.mutable_invite_link_expires() = command.expires();
    return OkResult();
}

} // namespace game

namespace client {

const char* PersonalInviteLinkManager::NameOfSource(char source) {
    switch (source) {
    case SourceEmail: return "email";
    case SourceSMS: return "sms";
    case SourceCopy: return "clipboard";
    case SourceShare: return "share";
    default: return "unknown";
    }
}

void PersonalInviteLinkManager::Init() {
    if (Feature::IsUnlocked(game::KnownETs::InviteFriendFeature)) WrapErrors(GenerateInviteLinkIfRequired());
}

platform::Task<bool> PersonalInviteLinkManager::GenerateInviteLinkIfRequired() {
    const game::Player& player = GameState::Player->record;
    const bool isLinkValid = player.has_invite_link_expires() && !player.invite_link().empty() &&
                             game::ToTime(player.invite_link_expires()) >= GameTime::Now() + std::chrono::days(1);
    if (isLinkValid || !ServiceLocator::LinkManager) co_return false;
    const auto link = co_await ServiceLocator::LinkManager->CreateLink(
        fmt::format("AppAction=InvitedByPlayer&PlayerId={}", player.id()), true);
    if (link) co_await Enqueue(game::CreateSaveInviteLinkCommand(link->UniqueID, link->ExpiresOn));
    co_return true;
}

std::string PersonalInviteLinkManager::LinkOrigin() {
    const std::string host = ApiHost().empty() ? UnreachableHost() : ApiHost(), service = AddressOfHost(host);
    return host.empty() || service.starts_with("http://") ? HostName : service + "/";
}

bool PersonalInviteLinkManager::HasShareableLink() {
    const game::Player& player = GameState::Player->record;
    return !player.invite_link().empty() && player.has_invite_link_expires() &&
           game::ToTime(player.invite_link_expires()) > GameTime::Now();
}

std::string PersonalInviteLinkManager::GetShareBody(char source, bool html,
                                                    std::optional<game::LocalizationKey> textKey) {
    const std::string& link = GameState::Player->record.invite_link();
    Stats::Count(StatsAction::share_send, {{StatsProp::source, NameOfSource(source)}});
    if (ServiceLocator::LinkManager) WrapErrors(ServiceLocator::LinkManager->LogSend(link, NameOfSource(source)));
    std::string name = ServiceLocator::Social ? ServiceLocator::Social->Me().ScreenName : "";
    if (html) name = EscapeHtml(std::move(name));
    const Loc::Substitutions substitutions{
        {"clickUrl", fmt::format("{}{}/{}{}", LinkOrigin(), GameConstants::AppId, link, source)},
        {"screenName", name.empty() ? Loc::alize("a_player") : name}};
    return textKey ? Loc::alize(*textKey, substitutions)
                   : Loc::alize(html ? "invite_copy_html" : "invite_copy", substitutions);
}

void RegisterInviteLinks(Features& features) {
    features.commands->Add<game::SaveInviteLinkCommand>();
    features.Manager(ServiceLocator::PersonalInviteLinkManager);
}

} // namespace client
