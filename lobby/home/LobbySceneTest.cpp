#include "lobby/home/LobbyScene.h"
#include "game/GameTest.h"
#include "match/lifecycle/GameMatchManager.h"
#include "match/lobby/NewMatches.h"
#include "match/practice/PracticeCommands.h"
#include "match/practice/PracticeStarter.h"
#include "match/QuibbletsGameboard.h"
#include "platform/widgets/RecyclingList.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/PlayerNames.h"
#include "state/RequirementValues.h"
#include "ui/places/HomeEntries.h"
#include "ui/widgets/CarouselScroller.h"

namespace client {

class LobbySceneTest : public RunningGameTest {
protected:
    bool IsAtHome() const { return driver.IsShown("PlayButton") && !driver.IsShown("Tile_0_0"); }
};

TEST_F(LobbySceneTest, ContinuesMatchAndShowsResultAfterRestart) {
    // Ends the introduction, because new players always return to their first match.
    WrapErrors(Enqueue(game::CreateSetFlagCommand(game::Flag_FTUEComplete, 1)));
    EXPECT_TRUE(driver.IsShown("ActiveMatchesEmpty"));
    Tap("PlayButton");
    EXPECT_TRUE(driver.IsShown("Tile_0_0"));
    const std::string firstMatchId = PracticeStarter::FindAll().front().UniqueId;
    PressBack();
    EXPECT_TRUE(IsAtHome());
    EXPECT_FALSE(driver.IsShown("ActiveMatchesEmpty"));
    Tap("ContinueButton");
    EXPECT_TRUE(driver.IsShown("Tile_0_0"));
    Start(); // restarts in the middle of the match
    EXPECT_TRUE(IsAtHome());
    Tap("ContinueButton");
    Tap("StartGameBtn");
    EXPECT_EQ(PracticeStarter::FindAll().size(), 1u);
    EXPECT_EQ(game::GetCounterValue(*GameState::Player, "MatchesStarted"), 1);

    const auto state = GameState::Player->record.practice_matches().at(firstMatchId).save_state();
    WrapErrors(Enqueue(game::CreateCompletePracticeMatchCommand(state, firstMatchId, false, "Over")));
    ServiceLocator::SimulationManager->ForceSave();
    Start(); // restarts before the result was shown
    EXPECT_FALSE(driver.IsShown("ContinueButton"));
    // Skips the prize wheel, which would open before the result.
    game::SetCounter(*GameState::Player, "game_finished_pw_seen", 99);
    Tap("descText");
    EXPECT_TRUE(driver.IsShown("GameOverOverlay"));
}

TEST_F(LobbySceneTest, ReturnsToHomeTabFromMatchStartedOnOtherTab) {
    UnlockByTurns(38);
    HomeEntries::Get().changed();
    RunUntilIdle();
    const auto isHomeTab = [] { return dynamic_cast<LobbyScene&>(*ServiceLocator::UI->ActiveScene()).IsAtHome(); };
    HomeEntries::Get().tabRequested("EVENTS", "test");
    RunUntilIdle();
    EXPECT_FALSE(isHomeTab());
    WrapErrors(PlayNewMatch("test"));
    RunUntilIdle();
    EXPECT_TRUE(driver.IsShown("Tile_0_0"));
    PressBack();
    CloseOpenDialogs();
    EXPECT_TRUE(isHomeTab());
}

TEST_F(LobbySceneTest, ReturnsHomeIfThereIsNoNextMatch) {
    UnlockByTurns(38);
    WrapErrors(PlayNewMatch("test"));
    RunUntilIdle();
    ASSERT_TRUE(driver.IsShown("Tile_0_0"));
    ShownBoard()->ExitChosen()(MatchExit::NextMatch);
    RunUntilIdle();
    CloseOpenDialogs();
    EXPECT_TRUE(IsAtHome());
    EXPECT_EQ(PracticeStarter::FindAll().size(), 1u) << "no new match may be created";
}

TEST_F(LobbySceneTest, CarouselScrollsTogetherWithMatchList) {
    UnlockByTurns(38);
    for (int match = 0; match < 8; ++match) {
        WrapErrors(PlayNewMatch("test"));
        RunUntilIdle();
        PressBack();
        CloseOpenDialogs();
    }
    auto& list = *driver.Find("LobbyView/Scroller")->Get<platform::RecyclingList>();
    const auto carouselY = [this] { return driver.Find("Cards")->WorldPosition().y; };
    const float yBefore = carouselY();
    driver.Drag("Cards", "PlayerBar");
    RunUntilIdle();
    const float scrolledPosition = list.ScrollPosition();
    EXPECT_GT(scrolledPosition, 100);
    EXPECT_GT(carouselY(), yBefore);
    driver.Drag("descText", "PlayButton");
    RunUntilIdle();
    EXPECT_LT(list.ScrollPosition(), scrolledPosition);
}

TEST_F(LobbySceneTest, ConcedingAsksOnlyIfBothHavePlayed) {
    const auto countOpenMatches = [] {
        return std::ranges::count_if(PracticeStarter::FindAll(), &Match::IsInProgress);
    };
    const auto concede = [this] {
        Tap("detailsButton");
        Tap("concedeButton");
    };
    Tap("PlayButton");
    PressBack();
    EXPECT_EQ(countOpenMatches(), 1);
    concede();
    EXPECT_EQ(countOpenMatches(), 0) << "a match without turns is cancelled without a confirmation";
    EXPECT_EQ(Read("descText"), "Match Cancelled");

    Tap("PlayButton");
    PressBack();
    for (auto& [id, match] : *GameState::Player->record.mutable_practice_matches()) match.set_turn_count(2);
    ServiceLocator::Matches->MarkPracticeMatchUpdated(PracticeStarter::FindAll().front());
    RunUntilIdle();
    concede();
    Tap("ConfirmDialog/GreyButton");
    EXPECT_EQ(countOpenMatches(), 1);
    concede();
    Tap("ConfirmDialog/GreenButton");
    EXPECT_EQ(countOpenMatches(), 0);
}

TEST_F(LobbySceneTest, BackKeyReturnsHomeThenAsksToQuit) {
    game::Requirement swap;
    swap.set_requirement_type(game::CanUseSwapPowerUpRequirement);
    const auto canSwap = [&] { return game::GetCurrentRequirementsValue(*GameState::Player, swap, GameTime::Now()); };
    EXPECT_EQ(canSwap(), 0) << "no match is open";
    Tap("PlayButton");
    EXPECT_EQ(canSwap(), 1);
    PressBack();
    EXPECT_TRUE(IsAtHome());
    EXPECT_FALSE(ServiceLocator::UI->IsDialogOpen());
    PressBack();
    EXPECT_TRUE(ServiceLocator::UI->IsDialogOpen());
}

TEST_F(LobbySceneTest, RepeatedBackKeyOnlyReturnsHome) {
    driver.Tap("PlayButton");
    RunUntilIdle();
    driver.Back();
    driver.Back();
    RunUntilIdle();
    EXPECT_TRUE(IsAtHome());
    EXPECT_FALSE(ServiceLocator::UI->IsDialogOpen()) << "the second key press must not ask whether to quit";
}

TEST_F(LobbySceneTest, OpensTheShop) {
    Tap("shopTab");
    EXPECT_TRUE(driver.IsShown("ShopDialog"));
}

TEST_F(LobbySceneTest, AddsCardAsSoonAsFeatureRequestsIt) {
    HomeEntries::Get().AddEntry<CarouselScrollerItem>(HomeCard::End, "Test/Piggy",
                                                      [] { return game::CheckFlag(*GameState::Player, "HasPiggy"); });
    const auto countCards = [&] {
        const platform::Node* dotsContainer = driver.Find("dotsContainer"); // null if there is only one card
        return dotsContainer ? std::ranges::count_if(dotsContainer->Children(), &platform::Node::IsActive) : 1;
    };
    RunUntilIdle();
    const auto cardsBefore = countCards();
    WrapErrors(Enqueue(game::CreateSetFlagCommand("HasPiggy", 1)));
    RunUntilIdle();
    EXPECT_EQ(countCards(), cardsBefore + 1);
}

} // namespace client
