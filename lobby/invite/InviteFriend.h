#pragma once

#include "platform/draw/Text.h"
#include "state/Commands.h"
#include "ui/Features.h"

namespace game {

/// Records an invitation from the match list, and rewards the first one.
PlayerCommand CreateClickedInviteFriendItemCommand();
/// Schedules the row: from today on, or after some days without it.
PlayerCommand CreateSetNextInviteFriendTimestampCommand();

} // namespace game

namespace client {

/// A row in the match list that asks the player to invite a friend. Until the first invitation it is shown for some
/// days and hidden for some days. After that it is shown whenever the player has few matches.
class InviteFriendRow : public platform::Component {
public:
    static void Describe(platform::Description& d);
    /// Returns whether the row is shown now. Schedules its next days once the current ones are over.
    static bool UpdateVisibility();

private:
    void OnEnabled() override;
    void OnClicked() { WrapErrors(Invite()); }
    /// Invites a friend. The reward is granted even if the player has left the screen.
    platform::DetachedTask<void> Invite();

    platform::Ref<platform::Text> RewardText;
};

void RegisterInviteFriend(Features& features);

} // namespace client
