#pragma once

#include "services/social/matches/Match.h"
#include "social/friends/AddFriendWidget.h"
#include "social/profile/PlayerProfilePic.h"
#include "state/Commands.h"
#include "ui/BaseDialog.h"
#include "ui/Features.h"

namespace game {

/// Records that the player has seen the invitations to these matches, so that they are not shown again.
PlayerCommand CreateMarkRecentlySeenInviteCommand(const std::vector<std::string>& matchIds);

} // namespace game

namespace client {

/// Tells the player that another player has started a match with them.
class FirstTimeInviteDialog : public AnswerDialog<bool> {
public:
    /// Announces the first of these matches, and marks all of them as seen. If the player accepts, opens the match and
    /// returns true.
    static platform::Task<bool> Display(std::vector<Match> matches);
    static void Describe(platform::Description& d);
    void Close() override;

private:
    void Show() override;
    void OnOkClicked();

    platform::Ref<platform::Text> BodyText, Difficulty, StakesAmount, PrizeAmount, ExpiryLabel;
    platform::Ref<platform::Node> StakesSection;
    platform::Ref<client::PlayerProfilePic> PlayerProfilePic;
    platform::Ref<AddFriendWidget> FriendWidget;
    bool isReported = false;
};

void RegisterInvitations(Features& features);

} // namespace client
