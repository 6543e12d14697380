#pragma once

#include "platform/draw/Text.h"
#include "state/Commands.h"
#include "ui/Features.h"

namespace game {

/// Records that the player has invited a friend from the match list. Gives a reward the first time.
PlayerCommand CreateClickedInviteFriendItemCommand();
/// Schedules the next period of days in which InviteFriendRow is shown. Does nothing if the current period is not over
/// yet.
PlayerCommand CreateSetNextInviteFriendTimestampCommand();

} // namespace game

namespace client {

class InviteFriendRow : public platform::Component {
public:
    static void Describe(platform::Description& d);
    /// Returns whether the row should be visible now. If the days on which it is shown are over, also schedules the
    /// next ones.
    static bool UpdateVisibility();

private:
    void OnEnabled() override;
    void OnClicked() { WrapErrors(Invite()); }
    /// Lets the player invite a friend. Gives the reward for the first invitation, even if the player has left the
    /// screen meanwhile.
    platform::DetachedTask<void> Invite();

    platform::Ref<platform::Text> RewardText;
};

void RegisterInviteFriend(Features& features);

} // namespace client
