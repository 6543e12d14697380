// Developer tools that open the dialogs for invitations and promotions.
#include "app/ServiceLocator.h"
#include "devtools/DeveloperTools.h"
#include "lobby/invite/InviteReceivedDialog.h"
#include "lobby/promotions/XPromoDialog.h"
#include "match/lifecycle/GameMatchManager.h"
#include "match/lifecycle/OpponentName.h"
#include "services/social/SignIn.h"
#include "social/account/ConnectDialogs.h"

namespace client {
namespace {

using ButtonGroup = DeveloperTools::ButtonGroup;

/// Shows an invitation from one of the player's opponents in online matches.
void TestInvite() {
    if (!OnlineMatches()) return;
    for (const auto& [id, match] : OnlineMatches()->AllMatches())
        if (const PlayerProfile* opponent = FindOpponentProfile(match)) {
            WrapErrors(InviteReceivedDialog::Display(*opponent));
            return;
        }
}

const DeveloperTools inviteTools([](DeveloperTools& tools) {
    tools.Button("Test Invite", &TestInvite, ButtonGroup::Rare);
    tools.Button("FB Connect", [] { WrapErrors(IncentivizedFacebookConnectDialog::Display()); });
    tools.Button("FB Invite", [] { WrapErrors(PromptInvite("Test Invite")); }, ButtonGroup::Rare);
    tools.Button("Varav Xpromo", [] { WrapErrors(VaravXpromoDialog::Display()); }, ButtonGroup::Rare);
});

} // namespace
} // namespace client
