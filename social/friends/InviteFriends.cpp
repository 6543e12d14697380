#include "social/friends/InviteFriends.h"

#include "analytics/Stats.h"
#include "app/ServiceLocator.h"
#include "services/links/PersonalInviteLinkManager.h"
#include "ui/dialogs/AlertDialog.h"
#include "ui/dialogs/ShareDialog.h"
#include "ui/Loc.h"

namespace client {

platform::Task<bool> EnsureInviteLink() {
    co_await ServiceLocator::PersonalInviteLinkManager->GenerateInviteLinkIfRequired();
    if (PersonalInviteLinkManager::HasShareableLink()) co_return true;
    co_await AlertDialog::DisplayFailure(Loc::alize(game::Embedded, "oops"), Loc::alize("invite_no_link"));
    co_return false;
}

platform::Task<bool> InviteFriends(std::string source) {
    if (!co_await EnsureInviteLink()) co_return false;
    const auto channel = std::make_shared<char>();
    co_await ShareDialog::Display(
        [channel](std::string_view letter, bool isHtml) {
            *channel = letter.front();
            return PersonalInviteLinkManager::GetShareBody(*channel, isHtml);
        },
        "invite_title");
    if (!*channel) co_return false;
    Stats::Count(
        StatsAction::view_share,
        {{StatsProp::source, source}, {StatsProp::accepted, true}, {StatsProp::type, GetShareMethodName(*channel)}});
    co_return true;
}

std::string GetShareMethodName(char channel) {
    return channel == 'p' ? "text" : channel == 'e' ? "email" : channel ? "more" : "";
}

} // namespace client
