#include "app/ServiceLocator.h"
#include "lobby/invite/FirstTimeInviteDialog.h"
#include "lobby/invite/InstallAttributionDialog.h"
#include "lobby/invite/InviteReceivedDialog.h"
#include "services/social/SocialManager.h"
#include "social/account/ChangePasswordDialog.h"
#include "state/LivePlayer.h"
#include "ui/Sample.h"
#include "ui/UIManager.h"

namespace client {
namespace {

PlayerProfile SampleInviter() {
    PlayerProfile inviter;
    inviter.PlayerId = 7;
    inviter.ScreenName = "Robin#12";
    inviter.AvatarUrl = "Avatar:Fox";
    inviter.ClientTrustedRawMeta = R"({"ELO":1240,"InstallDate":1700000000,"MatchStats":{}})";
    return inviter;
}

/// Returns a function that prepares a player with this many invited friends. The reward of the first milestone was
/// already given.
auto WithFriends(int count) {
    return [count](game::LivePlayer& player) {
        auto& state = *player.record.mutable_install_attribution();
        for (int id = 1; id <= count; ++id) state.add_rewarded_installs(id);
        state.set_num_rewarded_tiers(1);
    };
}

const Samples inviteSamples(
    "invite",
    {
        {"Received", [] { return InviteReceivedDialog::Display(SampleInviter()); }},
        {"First",
         [] {
             ServiceLocator::Social->CacheProfile(
                 {{"PlayerId", 7}, {"AppId", 47}, {"ScreenName", "Robin#12"}, {"AvatarUrl", "Avatar:Fox"}});
             Match match{.UniqueId = "a", .Difficulty = "Medium", .StakesAmount = 12};
             match.Players = {1, 7};
             match.MyPlayerId = 1;
             match.FormatConfiguration.ExpirySeconds = 86'400;
             return FirstTimeInviteDialog::Display({match});
         }},
        {"Card", [] { ServiceLocator::UI->AddHUDElement("UI/Carousel/InstallAttributionItem"); }, WithFriends(2)},
        {"Milestones", &InstallAttributionDialog::Display, WithFriends(2)},
        {"MilestoneReached", &InstallAttributionDialog::Display, WithFriends(3)},
        {"NewPassword", [] { return ChangePasswordDialog::Display("token", "hash"); }},
    });

} // namespace
} // namespace client
