#pragma once

#include "services/social/matches/Match.h"
#include "social/friends/AddFriendWidget.h"
#include "social/profile/PlayerProfilePic.h"
#include "state/Commands.h"
#include "ui/BaseDialog.h"
#include "ui/Features.h"

namespace game {

/// The player has seen who asked him for these matches. The latest hundred are kept.
PlayerCommand CreateMarkRecentlySeenInviteCommand(const std::vector<std::string>& matchIds);

} // namespace game

namespace client {

/// Somebody has begun a match with the player, who hears of it once and may play at once.
class FirstTimeInviteDialog : public AnswerDialog<bool> {
public:
    /// Shows the first of them and counts all as seen. Whether he wants to play it; it opens by itself.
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
    bool isCounted = false;
};

void RegisterInvitations(Features& features);

} // namespace client
