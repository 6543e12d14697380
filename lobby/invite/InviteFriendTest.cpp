#include "lobby/invite/InviteFriend.h"
#include "game/GameTest.h"
#include "lobby/invite/InstallAttributionDialog.h"
#include "services/links/PersonalInviteLinkManager.h"
#include "services/TestService.h"
#include "state/ISimulationManager.h"
#include "ui/places/HomeEntries.h"

namespace client {

TEST_F(RunningGameTest, RewardsFirstInvitationOnce) {
    UnlockByTurns(15);
    EXPECT_FALSE(InviteFriendRow::UpdateVisibility()) << "the row is hidden without an invite link";
    WrapErrors(Enqueue(game::CreateSaveInviteLinkCommand("abc", GameTime::Now() + std::chrono::hours(99))));
    const std::string link = std::exchange(*GameState::Player->record.mutable_invite_link(), "");
    EXPECT_FALSE(PersonalInviteLinkManager::HasShareableLink()) << "the link has moved to the guest's new account";
    GameState::Player->record.set_invite_link(link);
    {
        const ServiceRedirection serviceOverride("play.example.org:8443");
        EXPECT_TRUE(PersonalInviteLinkManager::GetShareBody('c', false).contains("https://play.example.org:8443/"));
    }
    InviteFriendRow::UpdateVisibility(); // the first call only schedules the days on which the row is shown
    RunUntilIdle();
    ASSERT_TRUE(InviteFriendRow::UpdateVisibility());
    HomeEntries::Get().changed();
    RunUntilIdle();
    const int coinsBefore = CoinsHeld();
    Tap("InviteFriendRow");
    PressBack();
    EXPECT_EQ(CoinsHeld(), coinsBefore) << "no reward if the player has not sent the link";
    for (int i = 0; i < 2; ++i) {
        Tap("InviteFriendRow");
        Tap("ShareDialog/sms");
        Tap("ShareDialog/mail"); // the dialog stays open until the player closes it
        PressBack();
    }
    EXPECT_EQ(CoinsHeld(), coinsBefore + 10);
    WrapErrors(InstallAttributionDialog::Display());
    RunUntilIdle();
    const auto countMails = [] { return platform::Devices::Get().bridge.CallsOf("SystemServices.ComposeMail").size(); };
    const std::size_t sent = countMails();
    Tap("InstallAttributionDialog/mail");
    EXPECT_EQ(countMails(), sent + 1);
    WrapErrors(Enqueue(game::CreateClickedInviteFriendItemCommand()));
    RunUntilIdle();
    EXPECT_EQ(CoinsHeld(), coinsBefore + 10);
}

} // namespace client
