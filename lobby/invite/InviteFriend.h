#pragma once

#include "platform/draw/Text.h"
#include "state/Commands.h"
#include "ui/Features.h"

namespace game {

/// The player has invited somebody from the list of matches: the first time pays.
PlayerCommand CreateClickedInviteFriendItemCommand();
/// The row is offered again from today on, or after some days without it.
PlayerCommand CreateSetNextInviteFriendTimestampCommand();

} // namespace game

namespace client {

/// A row among the matches that asks the player to bring a friend. It comes and goes for some days each, until he has;
/// after that it is there whenever he has little to play.
class InviteFriendRow : public platform::Component {
public:
    static void Describe(platform::Description& d);
    static bool IsWanted();

private:
    void OnEnabled() override;
    void OnClicked() { WrapErrors(Invite()); }
    /// The reward follows, wherever the player is by then.
    platform::Errand<void> Invite();

    platform::Ref<platform::Text> RewardText;
};

void RegisterInviteFriend(Features& features);

} // namespace client
