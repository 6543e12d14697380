// Developer tools for friends and opponents: follows, invitations and matches against bots.
#include "app/PlayerPreferencesManager.h"
#include "app/ServiceLocator.h"
#include "app/SoundManager.h"
#include "app/util/Lists.h"
#include "app/util/StringUtils.h"
#include "devtools/DeveloperDialog.h"
#include "match/lifecycle/GameMatchManager.h"
#include "platform/draw/Markup.h"
#include "services/identity/UserAccountManager.h"
#include "services/social/SocialManager.h"
#include "ui/dialogs/FullScreenKeyboardDialog.h"

namespace client {
namespace {

using ButtonGroup = DeveloperTools::ButtonGroup;
using Ids = std::vector<std::int64_t>;

constexpr const char* followsTitle = "Follows";

SocialManager* Social() {
    const auto& social = ServiceLocator::Social;
    return social && !social->IsOffline() ? social.get() : nullptr;
}

// --- Follows

platform::Task<void> ShowFollows() {
    if (auto* social = Social()) {
        Ids missingProfiles = social->Me().FollowingPlayerIds;
        const Ids& followers = social->Me().FollowerPlayerIds;
        missingProfiles.insert(missingProfiles.end(), followers.begin(), followers.end());
        std::erase_if(missingProfiles, [social](std::int64_t id) { return social->GetCachedProfile(id); });
        if (!missingProfiles.empty()) co_await social->LoadPlayerProfiles(std::move(missingProfiles));
    }
    DeveloperDialog::Display(followsTitle);
}

void SetFollowing(std::int64_t playerId, bool isFollowing) {
    if (auto* social = Social()) WrapErrors(social->UpdateFollowingStatus(isFollowing, playerId, false));
}

platform::Task<void> AskForPlayerToFollow() {
    const auto entry = co_await FullScreenKeyboardDialog::Display("", numberPad);
    if (const auto id = ParseNumber<std::int64_t>(entry.TextEntry); id && entry.DidSubmit) SetFollowing(*id, true);
}

std::string NameOf(const SocialManager& social, std::int64_t playerId) {
    const auto* profile = social.GetCachedProfile(playerId);
    return fmt::format("{} {}", playerId, profile ? platform::Markup::Escape(profile->ScreenName) : "");
}

std::vector<DeveloperRow> Follows() {
    const auto* social = Social();
    if (!social) return {{"There is no social service.", {}}};
    const Ids &following = social->Me().FollowingPlayerIds, &followers = social->Me().FollowerPlayerIds;
    std::vector<DeveloperRow> rows{
        {fmt::format("Following: {}", following.size()), {{"Follow", [] { WrapErrors(AskForPlayerToFollow()); }}}}};
    for (const auto id : following)
        rows.push_back({fmt::format("{}: player does {}follow you back", NameOf(*social, id),
                                    Contains(followers, id) ? "" : "not "),
                        {{"Unfollow", [id] { SetFollowing(id, false); }}}});
    rows.push_back({fmt::format("Followers: {}", followers.size()), {}});
    for (const auto id : followers) {
        const bool isFollowed = Contains(following, id);
        DeveloperRow row{fmt::format("{}: you {}follow this player", NameOf(*social, id), isFollowed ? "" : "do not "),
                         {}};
        if (!isFollowed) row.buttons.push_back({"Follow back", [id] { SetFollowing(id, true); }});
        rows.push_back(std::move(row));
    }
    return rows;
}

// --- Matches

/// Makes the service start a match between the player and a bot after a second.
void ScheduleBot() {
    PlayClip("AdminAction");
    if (auto* matches = OnlineMatches())
        WrapErrors(matches->Service().ScheduleBotMatch(ServiceLocator::Preferences->Locale(), 1, false));
}

void BindAdId() {
    if (const auto& accounts = ServiceLocator::UserAccountManager) WrapErrors(accounts->BindAdjustId("KJPIPKX"));
}

const DeveloperTools socialTools([](DeveloperTools& tools) {
    tools.pages.emplace(followsTitle, &Follows);
    tools.Button(followsTitle, [] { WrapErrors(ShowFollows()); }, ButtonGroup::Rare);
    tools.Button("Bind Adid", &BindAdId, ButtonGroup::Common);
    tools.Button("Schedule Bot", &ScheduleBot, ButtonGroup::Rare);
    tools.Button(
        "Simulate Invite",
        [] {
            if (auto* matches = OnlineMatches()) WrapErrors(matches->Service().SimulateInvite());
        },
        ButtonGroup::Rare);
    tools.Button(
        "Register Invites",
        [] {
            if (auto* matches = OnlineMatches()) WrapErrors(matches->Invitations().RegisterForInvitations(0, true));
        },
        ButtonGroup::Rare);
    tools.Button(
        "Send Invites",
        [] {
            if (auto* matches = OnlineMatches()) WrapErrors(matches->Invitations().SendInvites(0));
        },
        ButtonGroup::Rare);
});

} // namespace
} // namespace client
