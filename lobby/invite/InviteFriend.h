#pragma once

#include "platform/draw/Text.h"
#include "state/Commands.h"
#include "ui/Features.h"

namespace game {

/// Records that the player has invited a friend from the match list. Gives a reward the first time.
PlayerCommand CreateClickedInviteFriendItemCommand();
/// Schedules the next days on which InviteFriendRow is shown. The first time, they start today. Later, they start after
/// some days without the row.
PlayerCommand CreateSetNextInviteFriendTimestampCommand();

} // namespace game

namespace client {

/// A row in the match list that asks the player to invite a friend. Until the first invitation, the row is shown for
/// some days, then hidden for some days, and so on. After the first invitation, it is shown whenever the player has few
/// matches.
class InviteFriendRow : public platform::Component {
public:
    static void Describe(platform::Description& d);
    /// Returns whether the row is visible now. After its last day, schedules the next days on which it is shown.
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
