#include "app/util/Lists.h"
#include "content/TestTemplates.h"
#include "game/GameTest.h"
#include "modes/EventVideos.h"
#include "modes/travel_world/TravelWorldView.h"
#include "platform/core/Dates.h"
#include "platform/core/TestTimeZone.h"
#include "platform/input/Input.h"
#include "platform/widgets/Button.h"
#include "progression/achievements/Goals.h"
#include "state/ET.h"
#include "ui/places/HomeEntries.h"

namespace client {

using namespace std::chrono_literals;

TEST(TravelOfferTest, LeadsToEachPlaceOnce) {
    game::LivePlayer player(PackedTemplates());
    auto& travel = *player.record.mutable_travel_world_state();
    Random random(5);
    const auto roll = [&](int limit) { return random.Next(limit); };
    const auto places = game::TravelLocations(player);
    std::set<int> visitedLocations;
    for (std::size_t journey = 0; journey < places.size(); ++journey) {
        const auto offer = game::NextTravelOffer(player, roll);
        ASSERT_FALSE(offer.etids.empty()) << "after " << journey << " places";
        ASSERT_LE(offer.etids.size(), 3u);
        if (journey > 0) // the content defines the first offer; later ones are random
            for (const int location : offer.etids)
                for (const int overlappingLocation : game::TravelLocation(player, location)->overlapping_locations())
                    EXPECT_FALSE(Contains(offer.etids, overlappingLocation)) << "an offer has no overlapping places";
        if (offer.repeatsEarlierPlaces) travel.clear_previous_locations();
        for (const int etid : offer.etids) travel.add_previous_locations(etid);
        travel.set_did_show_initial_selections(true);
        travel.set_current_location(offer.etids.back());
        EXPECT_TRUE(game::NextTravelOffer(player, roll).etids.empty() || journey == 0 || !visitedLocations.empty());
        auto& place = (*travel.mutable_location_states())[offer.etids.back()];
        EXPECT_FALSE(game::HasSeenAllPlaces(player)) << "some places are not completed yet";
        place.set_completed(true);
        EXPECT_TRUE(visitedLocations.insert(offer.etids.back()).second);
    }
    EXPECT_TRUE(game::HasSeenAllPlaces(player));
    EXPECT_TRUE(game::NextTravelOffer(player, roll).etids.empty());
}

TEST(EventVideosTest, VideosAreLimitedUntilLocalMidnight) {
    for (const char* zone : {"Asia/Tokyo", "America/Los_Angeles"}) {
        const platform::TestTimeZone timeZone(zone);
        const platform::Time evening = platform::FromLocalTime(platform::UnixEpoch + 20000 * 24h + 21h);
        game::TravelWorldState state;
        for (int i = 0; i < 3; ++i) {
            EXPECT_FALSE(game::NextEventVideoAt(state, 3, evening));
            game::CountEventVideo(state, evening);
        }
        EXPECT_EQ(game::NextEventVideoAt(state, 3, evening), evening + 3h) << zone;
        game::CountEventVideo(state, evening + 3h);
        EXPECT_EQ(state.num_rv_in_period(), 1) << zone;
        EXPECT_FALSE(game::NextEventVideoAt(state, 1, evening - 24h * 99)) << "a date in the future is ignored";
    }
}

class TravelWorldTest : public RunningGameTest {
protected:
    TravelWorldTest() {
        UnlockByTurns(300);
        for (const char* flag : {"has_seen_travel_world_new_feature", "travel_world_intro"})
            (*GameState::Player->record.mutable_flags())[flag] = 1;
        RunUntilIdle();
    }
    static const game::TravelWorldState& State() { return GameState::Player->record.travel_world_state(); }
    static int Stamps() { return game::TravelStamps(*GameState::Player, GameTime::Now()); }
    static void GiveStamps(int stamps) {
        game::GrantResource(*GameState::Player, game::KnownETs::TravelWorldCurrency, stamps, GameTime::Now(),
                            game::GrantContextType::Admin);
    }
    void OpenWorld() {
        HomeEntries::Get().OpenFeature(game::KnownETs::FeatureTravelWorld, "test");
        RunUntilIdle();
        CloseOpenDialogs();
    }
};

TEST_F(TravelWorldTest, TheIntroductionIsSkippedAfterAVisit) {
    const auto isIntroShown = [&] {
        WrapErrors(HomeEntries::Get().Prompts().at(HomePrompt::TravelWorldIntro)(HomeArrival::Return));
        RunUntilIdle();
        const bool isOpen = driver.IsShown("HowToPlayDialog");
        CloseOpenDialogs();
        return isOpen;
    };
    const auto clearIntroductionFlag = [] {
        GameState::Player->record.mutable_flags()->erase("has_seen_travel_world_new_feature");
    };
    clearIntroductionFlag();
    EXPECT_TRUE(isIntroShown());
    EXPECT_FALSE(isIntroShown());
    clearIntroductionFlag();
    OpenWorld();
    PressBack();
    EXPECT_FALSE(isIntroShown());
}

TEST_F(TravelWorldTest, APictureIsUncoveredSquareBySquare) {
    OpenWorld();
    ASSERT_TRUE(driver.IsShown("TravelWorldView"));
    Tap("place1");
    const int first = State().current_location();
    ASSERT_GT(first, 0);
    EXPECT_TRUE(platform::Input::Get().IsIgnoringTaps())
        << "taps are ignored for a moment, since a second tap would buy a square";
    auto& view = *ServiceLocator::UI->ActiveScene();
    std::vector<platform::Node*> squares;
    for (auto* square : view.node->GetAllBelow<TravelWorldViewSection>())
        if (square->node->IsActiveInTree()) squares.push_back(square->node.Get());
    ASSERT_EQ(squares.size(), 16u);
    EXPECT_EQ(Read("TravelWorldView/CostLabel"), "5");
    const auto tap = [&](platform::Node& square) { square.GetBelow<platform::Button>()->tapped(); };

    tap(*squares[0]);
    RunUntilIdle();
    EXPECT_TRUE(driver.IsShown("CurrencyShopDialog")) << "the shop opens if the stamps do not suffice";
    PressBack();
    driver.Wait(1s);
    GiveStamps(5 * 16);
    for (auto* square : squares) {
        tap(*square);
        EXPECT_EQ(platform::Input::Get().IsIgnoringTaps(), square == squares.back())
            << "only the last square blocks taps";
        tap(*square); // a second tap, which must be ignored
        RunUntilIdle();
    }
    EXPECT_EQ(Stamps(), 0);
    EXPECT_TRUE(State().location_states().at(first).completed());
    EXPECT_EQ(game::GetFlag(*GameState::Player, "travel_diary_badge", 0), 1);
    Tap("PolaroidCamera");
    PressBack();
    EXPECT_FALSE(State().selected_locations().empty()) << "the next places are offered";
    Tap("place1");
    EXPECT_TRUE(driver.IsShown("TravelWorldView/CostLabel")) << "the next picture is covered";
    Tap("diary");
    EXPECT_EQ(Read("discoveredAmountText"), "1/12");
}

TEST_F(TravelWorldTest, TheOpenPageFollowsTheNumberOfStamps) {
    OpenWorld();
    Tap("place1");
    const std::string howToEarnStamps = Read("StampsLabel");
    Tap("TravelWorldView/shop");
    Tap("CurrencyShopDialog/video");
    CloseOpenDialogs();
    EXPECT_EQ(Read("StampsLabel"), "Tap a square to uncover it.");
    Tap("BlurContainer");
    EXPECT_EQ(Stamps(), 0);
    EXPECT_EQ(Read("StampsLabel"), howToEarnStamps);
}

TEST_F(TravelWorldTest, LeavingBeforeThePhotoStillOffersTheNextPlace) {
    for (const bool waitsForCamera : {false, true}) {
        OpenWorld();
        Tap("place1");
        auto& place = (*GameState::Player->record.mutable_travel_world_state()
                            ->mutable_location_states())[State().current_location()];
        for (int square = 1; square < place.num_pieces(); ++square) (*place.mutable_pieces_unlocked())[square] = true;
        GiveStamps(5);
        PressBack();
        OpenWorld();
        EXPECT_FALSE(driver.IsShown("BlurContainer[1]")) << "an uncovered square stays uncovered";
        const auto squares = ServiceLocator::UI->ActiveScene()->node->GetAllBelow<TravelWorldViewSection>();
        std::ranges::find_if(squares, [](const auto* square) { return square->node->IsActiveInTree(); })
            .operator*()
            ->node->GetBelow<platform::Button>()
            ->tapped();
        if (waitsForCamera) RunUntilIdle();
        PressBack();
        CloseOpenDialogs(); // closes the dialog with the reward
        OpenWorld();
        const int previousLocation = State().current_location();
        Tap("place1");
        EXPECT_NE(State().current_location(), previousLocation);
        GameState::Player->record.clear_travel_world_state();
        PressBack();
    }
}

TEST_F(TravelWorldTest, TheShopOffersStampsForMoneyAndVideos) {
    TapCard("UI/TravelWorld/TravelWorldCarouselItem", "card/play");
    for (const auto& [opener, button, stamps] :
         {std::tuple("shop", "video", 5), {"shop", "buy1", 40}, {"ResourceWidget", "buy2", 100}}) {
        const int stampsBefore = Stamps();
        Tap(std::string("TravelWorldView/") + opener);
        Tap(std::string("CurrencyShopDialog/") + button);
        CloseOpenDialogs();
        EXPECT_EQ(Stamps(), stampsBefore + stamps) << button;
    }
    EXPECT_EQ(State().num_rv_in_period(), 1);
    GameState::Player->record.mutable_travel_world_state()->set_num_rv_in_period(2);
    Tap("TravelWorldView/shop");
    Tap("CurrencyShopDialog/video");
    PressBack(); // closes the dialog with the reward
    EXPECT_FALSE(driver.IsShown("CurrencyShopDialog/video")) << "the daily limit of videos is reached";
    CloseOpenDialogs();
    PressBack();
    auto& places = *GameState::Player->record.mutable_travel_world_state()->mutable_location_states();
    for (const int etid : game::TravelLocations(*GameState::Player)) places[etid].set_completed(true);
    OpenWorld();
    EXPECT_FALSE(driver.IsShown("TravelWorldView/shop")) << "no stamps are sold after the last place";
    Tap("diary");
    EXPECT_EQ(Read("discoveredAmountText"), "12/12");
}

TEST_F(TravelWorldTest, TurnsEarnStampsRepeatedly) {
    OpenWorld();
    Tap("place1");
    const auto& goals = *game::ET::Get(game::KnownETs::FeatureTravelWorld);
    // The number of points needed differs between players.
    const int goal = game::TrackOf(*GameState::Player, goals, GameTime::Now()).CurrentTierPoints();
    for (int turn = 1; turn <= 3 * goal; ++turn) {
        WrapErrors(ScoreGoals(game::SubmitTurn, {}));
        RunUntilIdle();
        EXPECT_EQ(Stamps(), turn / goal * 10) << "stamps can be earned several times in a match";
    }
    auto& state = GameState::Player->record.mutable_achievement_states()->at(game::KnownETs::FeatureTravelWorld);
    // Simulates that the game was killed after a goal was reached, but before its reward was granted.
    state.set_next_claimable_tier_index(state.tier_index());
    ServiceLocator::TravelWorldManager = std::make_shared<TravelWorldManager>();
    ServiceLocator::TravelWorldManager->Init();
    RunUntilIdle();
    EXPECT_EQ(Stamps(), 40);
    Tap("TravelWorldView/play");
    EXPECT_TRUE(GameState::Gameboard.lock());
}

} // namespace client
