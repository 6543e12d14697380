// Tests rematches between two players. The other player is a client without a window.
#include "match/lifecycle/Rematches.h"
#include "match/lifecycle/NewMatch.h"
#include "match/lifecycle/OnlineTest.h"
#include "match/lifecycle/OpponentName.h"
#include "match/QuibbletsGameboard.h"
#include "match/rules/MatchHooks.h"
#include "platform/draw/Image.h"
#include "state/FeatureHooks.h"
#include "state/Flags.h"
#include "state/TestHook.h"

namespace client {

class RematchesTest : public OnlineTest {
protected:
    RematchesTest() {
        game::SetCounter(*GameState::Player, "MatchesStarted", 9);
        (*GameState::Player->record.mutable_flags())["new_game_ignore"] = 1; // turns off prompts for a new match
    }
    /// Challenges the other player to a duel and begins the first turn. The board stays open. Returns the match's id.
    std::string BeginDuel() {
        const std::string id = Await<std::string>(BeginNewMatch({.Source = "rematch",
                                                                 .Options = {.difficulty = "Easy", .format = "Duel"},
                                                                 .Opponent = other.id,
                                                                 .RematchOf = "the last one"}));
        ServiceLocator::Matches->OnOpenMatchRequested(id);
        EXPECT_TRUE(Until([&] { return driver.IsShown("StartGameBtn"); }));
        RunUntilIdle();
        driver.Tap("StartGameBtn");
        RunUntilIdle();
        return id;
    }
    std::string OpponentName() const { return GetOpponentName(ShownBoard()->Model().Match()); }
    /// Makes the other player start a rematch. Returns the new match's id.
    std::string ReceiveRematch(const std::string& previousMatchId, const std::string& format) {
        const auto begun = Await<CreateMatchResult>(other.matches->Starter().CreateCustomMatch(
            Me(), "rematch", {.difficulty = "Easy", .format = format}, "", previousMatchId));
        return begun ? begun->MatchState.UniqueId : "";
    }

    OnlinePlayer& other = SignIn();
};

TEST_F(RematchesTest, AnIncomingDuelOpensItsDialogAtHome) {
    RunUntilIdle();
    Match firstMatch = *ServiceLocator::Matches->Service().Find(ReceiveChallengeFrom(other));
    firstMatch.UniqueId = "0"; // first in the order of ids
    ServiceLocator::Matches->Service().ShowMatch(firstMatch);
    const std::string id = ReceiveRematch("the last one", "Duel");
    ASSERT_TRUE(Until([&] { return driver.IsShown("FirstTimeInviteDialog"); }));
    EXPECT_FALSE(HasOpponentJoinedDuel(*other.Find(id)));
    RunUntilIdle();
    driver.Tap("FirstTimeInviteDialog/play");
    ASSERT_TRUE(Until([&] { return driver.IsShown("AwaitingPlayerTextLabel"); }));
    EXPECT_EQ(Read("AwaitingPlayerTextLabel"), OpponentName() + " is playing") << "the opponent has the first turn";
    Await(other.social->Matches->RefreshMatches(false));
    EXPECT_TRUE(HasOpponentJoinedDuel(*other.Find(id))) << "the opponent sees that the player is at the board";
    ShownBoard()->ExitChosen()(MatchExit::NextMatch);
    ASSERT_TRUE(Until([&] { return driver.IsShown("ConfirmDialog"); })) << "leaving would lose the duel";
    driver.Back();
    players.clear(); // the other player closes the game
    EXPECT_TRUE(Until([&] { return Read("AwaitingPlayerTextLabel") == "Waiting for " + OpponentName(); }));
}

TEST_F(RematchesTest, AnInvitationToADuelIsShownWhenTheGameStarts) {
    engine->Pause();
    const std::string id = ReceiveRematch("the last one", "Duel");
    Start();
    ASSERT_TRUE(driver.IsShown("FirstTimeInviteDialog"));
    EXPECT_FALSE(ServiceLocator::Matches->Service().Find(id)->IsComplete());
}

TEST_F(RematchesTest, TheDialogOfACancelledDuelCloses) {
    RunUntilIdle();
    const std::string id = ReceiveRematch("the last one", "Duel");
    ASSERT_TRUE(Until([&] { return driver.IsShown("FirstTimeInviteDialog"); }));
    Await<bool>(other.matches->Turns().ConcedeMatch(*other.Find(id)));
    EXPECT_TRUE(Until([&] { return !driver.IsShown("FirstTimeInviteDialog"); }));
}

TEST_F(RematchesTest, TheInvitingPlayerWaitsUntilTheOpponentJoinsTheDuel) {
    const std::string id = BeginDuel();
    const auto getExpiryTime = [&] {
        std::int64_t expires = 0;
        host.Do([&](backend::Service& service) {
            expires = service.GetContext().data.Find<std::int64_t>("SELECT MAX(expires) FROM match").value();
        });
        return expires;
    };
    const std::int64_t firstExpiryTime = getExpiryTime();
    MatchHooks::MoreTimeRequested(ShownBoard()->Model().Match(), 180, "more time");
    EXPECT_TRUE(Until([&] { return getExpiryTime() > firstExpiryTime; })) << "the first turn can be extended, too";
    Pass();
    ASSERT_TRUE(Until([&] { return driver.IsShown("AwaitingPlayerTextLabel"); }));
    EXPECT_EQ(Read("AwaitingPlayerTextLabel"), "Waiting for " + OpponentName());
    Await(other.social->Matches->ExtendMatch(id, 0, "Joined", {}));
    EXPECT_TRUE(Until([&] { return Read("AwaitingPlayerTextLabel") == OpponentName() + " is playing"; }));

    const game::TestHook ads(game::FeatureHooks::ShowInterstitial, [](std::string context) -> platform::Task<bool> {
        ADD_FAILURE() << context << ": no ad may appear while the turn's time is running";
        co_return false;
    });
    PlayTurnAs(other, id);
    EXPECT_TRUE(Until([&] { return driver.IsShown("StartGameBtn"); }));
    Start(); // restarts the game, which concedes the duel
    RunUntilIdle();
    Await(other.social->Matches->RefreshMatches(false));
    EXPECT_TRUE(other.Find(id)->HasWon());
}

TEST_F(RematchesTest, TheTimerOfTheOpponentShowsAnExtension) {
    const std::string id = BeginDuel();
    Pass();
    ASSERT_TRUE(Until([&] { return driver.IsShown("TheirDuelTimerFill"); }));
    const auto& ring = *driver.Find("TheirDuelTimerFill")->Get<platform::Image>();
    ASSERT_TRUE(Until([&] { return ring.fillAmount < .9f; }));
    Await(other.social->Matches->ExtendMatch(id, 60, "more time", {}));
    EXPECT_TRUE(Until([&] { return ring.fillAmount > .95f; }));
}

TEST_F(RematchesTest, TheTurnIntroShowsTheTimeLeftToStartADuel) {
    const std::string id = Await<std::string>(BeginNewMatch(
        {.Source = "rematch", .Options = {.difficulty = "Easy", .format = "Duel"}, .Opponent = other.id}));
    ServiceLocator::Matches->OnOpenMatchRequested(id);
    ASSERT_TRUE(Until([&] { return driver.IsShown("StartWithinText"); }));
    EXPECT_TRUE(Read("StartWithinText").starts_with("Start within 02:"));
    Await(ServiceLocator::Matches->Service().ExtendMatch(id, 180, "more time", {}));
    RunUntilIdle();
    EXPECT_TRUE(Read("StartWithinText").starts_with("Start within 05:"));
}

TEST_F(RematchesTest, LeavingADuelNeedsConfirmationAndConcedesIt) {
    const std::string id = BeginDuel();
    const auto isOver = [&] { return ServiceLocator::Matches->Service().Find(id)->IsComplete(); };
    // Tries to open another screen. This would leave the duel, so the game asks for confirmation.
    WrapErrors(ServiceLocator::UI->ActiveScene()->BeginShowScreenAsync("CreateMatch"));
    RunUntilIdle();
    Tap("ConfirmDialog/GreyButton");
    EXPECT_TRUE(ShownBoard());
    EXPECT_FALSE(isOver());
    Tap("BackButton");
    Tap("ConfirmDialog/GreyButton");
    EXPECT_TRUE(ShownBoard());
    EXPECT_FALSE(isOver());
    Tap("BackButton");
    Tap("ConfirmDialog/GreenButton");
    EXPECT_FALSE(ShownBoard());
    EXPECT_TRUE(Until(isOver));
}

TEST_F(RematchesTest, ADeclinedDuelIsNotShownAsConceded) {
    const std::string id = BeginDuel();
    Pass();
    ASSERT_TRUE(Until([&] { return driver.IsShown("AwaitingPlayerTextLabel"); }));
    Await(other.social->Matches->RefreshMatches(false));
    Await<bool>(other.matches->Turns().ConcedeMatch(*other.Find(id), GivenUpBy::Nobody));
    ASSERT_TRUE(Until([&] { return driver.IsShown("GameOverOverlay"); }));
    EXPECT_EQ(Read("opponentProfileUI/concededText"), "Declined");
}

TEST_F(RematchesTest, AnIncomingDuelIsAnnouncedOnOtherScreens) {
    WrapErrors(ServiceLocator::UI->ActiveScene()->BeginShowScreenAsync("CreateMatch"));
    RunUntilIdle();
    ReceiveRematch("the last one", "Duel");
    ASSERT_TRUE(Until([&] { return driver.IsShown("CurrencyDisplayGroup"); }));
    EXPECT_TRUE(Read("CurrencyDisplayGroup/CurrencyAmount").ends_with(" wants a duel, right now!"));
    EXPECT_FALSE(driver.IsShown("FirstTimeInviteDialog")) << "the invitation appears only on the home screen";
}

TEST_F(RematchesTest, TheResultScreenShowsTheOpponentsRematchRequest) {
    const std::string id = ReceiveRematch("", "Default");
    ReceiveRematch("another match", "Default");
    Await(ServiceLocator::Social->Matches->RefreshMatches(true));
    ServiceLocator::Matches->OnOpenMatchRequested(id);
    ASSERT_TRUE(Until([&] { return driver.IsShown("NotYourTurnOverlay"); }));
    Await<bool>(ServiceLocator::Matches->Turns().ConcedeMatch(*ServiceLocator::Matches->Service().Find(id)));
    ASSERT_TRUE(Until([&] { return driver.IsShown("GameOverOverlay"); }));
    EXPECT_FALSE(driver.IsShown("rematchRequest")) << "the request refers to another match";
    const std::string rematchId = ReceiveRematch(id, "Default");
    EXPECT_TRUE(Until([&] { return driver.IsShown("rematchRequest"); }));
    Await(other.social->Matches->RefreshMatches(false));
    Await<bool>(other.matches->Turns().ConcedeMatch(*other.Find(rematchId)));
    EXPECT_TRUE(Until([&] { return !driver.IsShown("rematchRequest"); }))
        << "the request disappears when the opponent withdraws it";
}

} // namespace client
