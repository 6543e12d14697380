#include "lobby/login_calendar/LoginCalendar.h"

#include "economy/wheel/PrizeWheelDialog.h"
#include "game/GameTest.h"
#include "lobby/feature_unlock/FeatureUnlocks.h"
#include "lobby/login_calendar/DailyLoginCalendarDialog2.h"
#include "lobby/login_calendar/DailyLoginCalendarManager.h"
#include "platform/core/Dates.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Feature.h"
#include "state/ISimulationManager.h"
#include "ui/places/HomeCards.h"

namespace client {

using namespace game::KnownETs;
using namespace std::chrono_literals;
using Calendar = DailyLoginCalendarManager;

/// Starts with a new player who gets a calendar.
class LoginCalendarTest : public RunningGameTest {
protected:
    LoginCalendarTest() { SetVariant(2); }
    static void SetVariant(int variant) {
        WrapErrors(Enqueue(game::CreateSetExperimentOverridesCommand({{"feature_daily_login_calendar", variant}})));
    }
    static const game::DailyLoginCalendarState& State() {
        return GameState::Player->record.daily_login_calendar_state();
    }
    void Claim() {
        WrapErrors(ServiceLocator::DailyLoginCalendarManager->RewardDailyLogin());
        RunUntilIdle();
    }
    /// Returns the unlocked features, but only those that are unlocked by playing turns or by the calendar.
    static std::set<int> UnlockedFeatures() {
        std::set<int> unlocked;
        const auto& templates = GameState::Player->Templates();
        for (const auto* record : templates.GetEntityTemplatesByTag(game::Feature)) {
            const auto* feature = game::FindComponent<game::FeatureComponent>(record);
            if (feature && feature->has_feature_unlock_config() && Feature::IsUnlocked(record->entity_template_id()))
                unlocked.insert(record->entity_template_id());
        }
        return unlocked;
    }
};

TEST_F(LoginCalendarTest, EachDayOffersNextGiftEvenAfterAbsence) {
    EXPECT_TRUE(Calendar::ShouldShowLobbyCarouselItem());
    EXPECT_FALSE(Calendar::ShouldPopCalendar()) << "the first gift is due tomorrow";
    const int before = CoinsHeld();
    ComeBackAfter(UntilMidnight());
    ServiceLocator::UI->CloseAllDialogs();
    WrapErrors(DailyLoginCalendarDialog2::Display());
    RunUntilIdle();
    driver.Back();
    RunUntilIdle();
    ASSERT_TRUE(driver.IsShown("claim")) << "the calendar stays open until the gift is claimed";
    Tap("claim");
    EXPECT_EQ(CoinsHeld(), before + 3);
    EXPECT_EQ(State().claimed_day(), 1);
    Tap("continue");
    Claim();
    EXPECT_EQ(State().claimed_day(), 1) << "only one gift per day";

    ComeBackAfter(5 * 24h);
    ServiceLocator::UI->CloseAllDialogs();
    for (int i = 0; i < 2; ++i) Claim();
    EXPECT_EQ(State().claimed_day(), 2) << "missed gifts are given one per day";
    for (int day = 3; day <= 8; ++day) {
        ComeBackAfter(24h);
        ServiceLocator::UI->CloseAllDialogs();
        if (day == 7) { // claim the last day in the dialog
            WrapErrors(DailyLoginCalendarDialog2::Display());
            RunUntilIdle();
            Tap("claim");
        }
        Claim();
        EXPECT_EQ(State().claimed_day(), std::min(day, 7));
    }
    EXPECT_FALSE(Calendar::ShouldShowLobbyCarouselItem()) << "all gifts are claimed";
}

TEST_F(LoginCalendarTest, RevealsTodaysGiftAfterOneSecond) {
    ComeBackAfter(UntilMidnight());
    ServiceLocator::UI->CloseAllDialogs();
    WrapErrors(DailyLoginCalendarDialog2::Display());
    driver.Wait(.9s);
    EXPECT_TRUE(driver.IsShown("TodaysSegment/Plaque"));
    EXPECT_EQ(Read("TodaysSegment/Plaque/PlaqueLabel"), "Gift 1");
    driver.Wait(1s);
    EXPECT_EQ(driver.Find("TodaysSegment/Plaque")->Get<platform::OpacityGroup>()->opacity, 0);
    EXPECT_EQ(Read("TodaysSegment/Reward/Quantity"), "x3");
}

TEST_F(LoginCalendarTest, HidesFeaturesAlreadyUnlockedByTurns) {
    WrapErrors(Enqueue(game::CreateLogFeatureUnlockedCommand(FeaturePlayerMissions)));
    for (const bool isTomorrow : {false, true}) {
        if (isTomorrow) ComeBackAfter(24h);
        ServiceLocator::UI->CloseAllDialogs();
        WrapErrors(DailyLoginCalendarDialog2::Display());
        RunUntilIdle();
        EXPECT_EQ(Read("TodaysSegment/featureNames"), "Word of the day");
    }
}

TEST_F(LoginCalendarTest, DoesNotAnnounceForTomorrowWhatTurnsHaveJustUnlocked) {
    game::IncTurnsCompletedForFeatures(*GameState::Player, 6); // unlocks the word of the day and the missions
    WrapErrors(DailyLoginCalendarDialog2::Display());
    RunUntilIdle();
    EXPECT_EQ(Read("TodaysSegment/featureNames"), "");
}

/// Today's gift must be revealed even if the first frame takes long. This happens on slow phones, or if the game is
/// suspended right after opening the calendar.
TEST_F(LoginCalendarTest, RevealsTodaysGiftAfterSlowFirstFrame) {
    ComeBackAfter(24h);
    ServiceLocator::UI->CloseAllDialogs();
    GameState::Player->record.mutable_daily_login_calendar_state()->set_claimed_day(3);
    WrapErrors(DailyLoginCalendarDialog2::Display());
    for (int frame = 0; frame < 3; ++frame) engine->Step(1s);
    RunUntilIdle();
    EXPECT_EQ(driver.Find("TodaysSegment/Plaque")->Get<platform::OpacityGroup>()->opacity, 0);
}

TEST_F(LoginCalendarTest, DoesNotShowUsedSpinAsGift) {
    ComeBackAfter(24h);
    ServiceLocator::UI->CloseAllDialogs();
    GameState::Player->record.mutable_daily_login_calendar_state()->set_claimed_day(4);
    WrapErrors(DailyLoginCalendarDialog2::Display());
    RunUntilIdle();
    Tap("claim");
    ASSERT_TRUE(ServiceLocator::UI->IsDialogOpen<PrizeWheelDialog>());
    driver.Tap("take");
    driver.Wait(.5s);
    EXPECT_FALSE(ServiceLocator::UI->IsDialogOpen<PrizeWheelDialog>());
    EXPECT_FALSE(driver.IsShown("FlyUpText"));
}

TEST_F(LoginCalendarTest, CanBeClosedAfterTheClockWasSetBack) {
    ComeBackAfter(UntilMidnight());
    ServiceLocator::UI->CloseAllDialogs();
    WrapErrors(DailyLoginCalendarDialog2::Display());
    RunUntilIdle();
    ASSERT_TRUE(driver.IsShown("claim"));
    *GameState::Player->record.mutable_daily_login_calendar_state()->mutable_next_claim_time() =
        game::ToTimestamp(GameTime::Now() + 9h); // as after setting back the clock: the next gift is not due yet
    RunUntilIdle();
    Tap("continue");
    EXPECT_FALSE(ServiceLocator::UI->IsDialogOpen());
}

TEST_F(LoginCalendarTest, CardAndDialogShowSameDayNumber) {
    for (int day = 1; day <= 3; ++day) {
        ComeBackAfter(24h);
        ServiceLocator::UI->CloseAllDialogs();
        for (const bool isClaimed : {false, true}) {
            SCOPED_TRACE(fmt::format("day {}, taken: {}", day, isClaimed));
            if (isClaimed) Claim();
            auto* card = ServiceLocator::UI->AddHUDElement("UI/Carousel/DailyLoginCalendarCarouselItem");
            RunUntilIdle();
            Tap(isClaimed ? "showCalendar" : "openCalendar");
            EXPECT_EQ(Read("DailyLoginCalendarCarouselItem/dayLabel"), fmt::format("Gift {}", day));
            EXPECT_EQ(Read("DailyLoginCalendarDialog2/CurrentDayLabel"), fmt::format("Gift {}", day));
            ServiceLocator::UI->CloseAllDialogs();
            platform::Destroy(card);
        }
    }
}

TEST_F(LoginCalendarTest, CalendarUnlocksFeaturesAndLocksNone) {
    const int wordly = FeatureWordly;
    const auto opensTomorrow = [&] { return game::UnlocksTomorrow(*GameState::Player, wordly, GameTime::Now()); };
    EXPECT_FALSE(Feature::IsUnlocked(wordly));
    EXPECT_TRUE(opensTomorrow());
    ComeBackAfter(24h);
    ServiceLocator::UI->CloseAllDialogs();
    EXPECT_FALSE(opensTomorrow()) << "the feature unlocks today, not tomorrow";
    Claim();
    EXPECT_TRUE(Feature::IsUnlocked(wordly)) << "the calendar has unlocked the feature";
    const auto isWordlyCardFirst = [] {
        const auto cards = HomeCards::Get().Ranks();
        return std::ranges::max_element(cards, {}, &std::pair<const HomeEntry* const, double>::second)->first ==
               HomeEntries::Get().FindVisible(HomeCard::Wordly);
    };
    EXPECT_TRUE(isWordlyCardFirst()) << "the card of a newly unlocked feature comes first";
    game::SetTimer(*GameState::Player, fmt::format("feature_unlocked_{}", wordly), 0);
    EXPECT_FALSE(isWordlyCardFirst()) << "the card does not come first if the feature was unlocked earlier";

    // The introduction of the calendar must not change which features are unlocked, however many turns the player has
    // taken.
    for (const bool hasCalendar : {false, true})
        for (const int turns : {0, 6, 30, 60, 200}) {
            SCOPED_TRACE(fmt::format("{} turns, calendar: {}", turns, hasCalendar));
            SetVariant(0);
            GameState::Player->record.clear_daily_login_calendar_state();
            (*GameState::Player->record.mutable_counters()).clear();
            game::IncTurnsCompletedForFeatures(*GameState::Player, turns);
            const auto before = UnlockedFeatures();
            WrapErrors(Enqueue(game::CreateStartLoginCalendarCommand(hasCalendar)));
            SetVariant(2);
            EXPECT_EQ(UnlockedFeatures(), before);
        }
}

TEST_F(LoginCalendarTest, OnlyNewPlayersGetCalendar) {
    auto& player = GameState::Player->record;
    player.clear_daily_login_calendar_state();
    *player.mutable_install_date() = game::ToTimestamp(GameTime::Now() - 25h);
    ServiceLocator::DailyLoginCalendarManager->Init();
    RunUntilIdle();
    ComeBackAfter(24h);
    EXPECT_FALSE(State().is_eligible_v2());
    EXPECT_FALSE(Calendar::ShouldShowLobbyCarouselItem());
    EXPECT_FALSE(Calendar::ShouldPopCalendar());
}

TEST_F(LoginCalendarTest, ExperimentVariantOnlyUnlocksFeatures) {
    SetVariant(1);
    const int before = CoinsHeld();
    ComeBackAfter(24h);
    ServiceLocator::DailyLoginCalendarManager->Init();
    RunUntilIdle();
    EXPECT_EQ(State().claimed_day(), 1);
    EXPECT_EQ(CoinsHeld(), before);
    EXPECT_FALSE(Calendar::ShouldShowLobbyCarouselItem());
}

TEST_F(LoginCalendarTest, NextGiftComesAtLocalMidnight) {
    for (const auto offset : {-8h, 0h, 11h}) {
        GameState::Player->record.set_utc_offset_seconds(int(std::chrono::seconds(offset).count()));
        WrapErrors(Enqueue(game::CreateStartLoginCalendarCommand(true)));
        const auto local = game::ToTime(State().next_claim_time()) + offset;
        EXPECT_EQ(local, platform::GetStartOfDay(GameTime::Now() + offset) + 24h);
    }
}

TEST_F(LoginCalendarTest, WrongClockDoesNotBlockNextDay) {
    const auto now = GameTime::Now();
    const struct {
        const char* name;
        std::chrono::hours untilNextClaim;
        bool isDue;
    } cases[] = {{"tomorrow", 12h, false},
                 {"the clock was a day ahead", 36h, false},
                 {"the clock was years ahead", 20000h, true},
                 {"already due", -1h, true}};
    for (const auto& c : cases) {
        *GameState::Player->record.mutable_daily_login_calendar_state()->mutable_next_claim_time() =
            game::ToTimestamp(now + c.untilNextClaim);
        EXPECT_EQ(game::IsNextCalendarDayDue(*GameState::Player, now), c.isDue) << c.name;
    }
}

} // namespace client
