#include "content/EntityTemplateManager.h"
#include "economy/daily_bonus/DailyBonus.h"
#include "game/GameTest.h"
#include "lobby/feature_unlock/FeatureUnlockedDialog.h"
#include "lobby/feature_unlock/FeatureUnlocks.h"
#include "lobby/feature_unlock/FtueUnlockingFeaturesManager.h"
#include "lobby/motd/MOTDDialog.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Feature.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/PlayerNames.h"
#include "ui/places/HomeEntries.h"

namespace client {

using namespace std::chrono_literals;
using game::KnownETs::FeatureVarav, game::KnownETs::FeatureWordly;

class FeatureUnlockTest : public RunningGameTest {
protected:
    FeatureUnlockTest() { // marks the announcement of missions as seen, so that it does not open in these tests
        (*GameState::Player->record.mutable_ftue_unlocking_features_state()
              ->mutable_new_dialog_seen_count_by_feature_etid())[game::KnownETs::FeaturePlayerMissions] = 1;
    }
    static void CompleteTurns(int amount) { game::IncTurnsCompletedForFeatures(*GameState::Player, amount); }
    void TriggerHomePrompts() {
        HomeEntries::Get().promptBecameDue();
        RunUntilIdle();
    }
    /// Marks all features as announced except this one.
    static void LeaveOnlyUnannounced(int feature) {
        UnlockByTurns(0);
        GameState::Player->record.mutable_ftue_unlocking_features_state()
            ->mutable_new_dialog_seen_count_by_feature_etid()
            ->erase(feature);
    }
    static bool IsAnnounced() { return ServiceLocator::UI->IsDialogOpen<FeatureUnlockedDialog>(); }
};

TEST_F(FeatureUnlockTest, AnnouncesUnlockedFeatureOnceAndOpensIt) {
    LeaveOnlyUnannounced(FeatureWordly);
    CompleteTurns(5);
    TriggerHomePrompts();
    EXPECT_EQ(Read("FeatureTeaserHUD/UnlocksAtLevel"), "Opens soon")
        << "no number of turns is shown during the introduction";
    game::SetCounter(*GameState::Player, "MatchesStarted", 3);
    for (const char* lesson : {"1", "2", "3"}) GameState::Player->record.add_recent_matches_completed(lesson);
    TriggerHomePrompts();
    EXPECT_FALSE(Feature::IsUnlocked(FeatureWordly));
    EXPECT_FALSE(IsAnnounced());
    EXPECT_EQ(Read("FeatureTeaserHUD/FeatureName"), "Word of the day");
    Tap("FeatureTeaserHUD/PrimaryButton");
    EXPECT_EQ(Read("AlertDialog/BodyText"), "A new word every day. Six guesses.\nAfter 1 more turn, or tomorrow.");
    game::LivePlayer tomorrow(ServiceLocator::GlobalEntityTemplateManager, GameState::Player->record);
    auto& calendar = *tomorrow.record.mutable_daily_login_calendar_state();
    calendar.set_claimed_day(calendar.claimed_day() + 1);
    EXPECT_TRUE(game::CheckFtueFeatureUnlocked(tomorrow, FeatureWordly));
    Tap("AlertDialog/ButtonText");

    CompleteTurns(1);
    TriggerHomePrompts();
    ASSERT_TRUE(IsAnnounced());
    EXPECT_EQ(Read("FeatureTeaserHUD/FeatureName"), "Letter challenge") << "the teaser shows the next feature";
    driver.Tap("GenericFeatureUnlockedDialog/go");
    RunUntilIdle();
    EXPECT_TRUE(driver.IsShown("WordlyGameScreen"));
    EXPECT_FALSE(IsAnnounced()) << "the announcement must not cover the feature";
    ServiceLocator::UI->CloseAllDialogs();
    RunUntilIdle();
    driver.Back();
    TriggerHomePrompts();
    EXPECT_FALSE(IsAnnounced());
}

TEST_F(FeatureUnlockTest, DoesNotAnnounceUsedOrOldFeature) {
    LeaveOnlyUnannounced(FeatureWordly);
    CompleteTurns(6);
    HomeEntries::Get().OpenFeature(FeatureWordly, "card"); // the player opens the feature before it is announced
    RunUntilIdle();
    ServiceLocator::UI->CloseAllDialogs();
    PressBack();
    CloseOpenDialogs();
    TriggerHomePrompts();
    EXPECT_FALSE(IsAnnounced());

    LeaveOnlyUnannounced(FeatureVarav);
    CompleteTurns(60);
    ASSERT_TRUE(Feature::IsUnlocked(FeatureVarav));
    ComeBackAfter(3 * 24h);
    for (int i = 0; i < 9 && ServiceLocator::UI->IsDialogOpen(); ++i) {
        EXPECT_FALSE(IsAnnounced());
        PressBack();
    }
    TriggerHomePrompts();
    EXPECT_FALSE(IsAnnounced());

    // At this start, the message of the day opens in place of the announcement. Three days later, the announcement is
    // dropped, because the feature was unlocked too long ago.
    LeaveOnlyUnannounced(game::KnownETs::FeatureSoloMode);
    GameState::Player->record.clear_seen_motds();
    ServiceLocator::SimulationManager->ForceSave();
    Start();
    EXPECT_TRUE(ServiceLocator::UI->IsDialogOpen<MOTDDialog>());
    CloseOpenDialogs();
    ComeBackAfter(3 * 24h);
    CloseOpenDialogs();
    TriggerHomePrompts();
    EXPECT_FALSE(IsAnnounced());
}

/// Older versions unlocked these features after fewer turns. In saves from those versions, the features must stay
/// unlocked.
TEST_F(FeatureUnlockTest, KeepsFeaturesOfOlderSavesUnlocked) {
    using namespace game::KnownETs;
    const struct {
        int turns;
        std::vector<int> unlocked, locked;
    } cases[] = {{4, {}, {FeatureDailyGoals, DailyBonusTurns}},
                 {9, {FeatureDailyGoals, DailyBonusTurns, MainDailyBonusEtid}, {FeatureEvents, FeaturePointsChest}},
                 {24,
                  {FeatureEvents, FeatureEventsSolo, FeatureLeagues, FeatureVarav, FeaturePickPrize, FeatureSoloMode},
                  {FeatureDuelJourney}},
                 {47, {FeatureDailyGoals, FeatureSeasonalAchievements, FeatureDuelJourney}, {FeatureRaceMode}}};
    for (const auto& [turns, unlocked, locked] : cases) {
        game::Player& record = GameState::Player->record;
        record.clear_ftue_unlocking_features_state();
        record.clear_flags();
        game::SetCounter(*GameState::Player, game::Counter_TurnsCompletedForFeatures, turns);
        ServiceLocator::SimulationManager->ForceSave();
        Start();
        for (int restart = 0; restart < 2; ++restart, Start()) {
            for (const int feature : unlocked) EXPECT_TRUE(Feature::IsUnlocked(feature)) << turns << ": " << feature;
            for (const int feature : locked) EXPECT_FALSE(Feature::IsUnlocked(feature)) << turns << ": " << feature;
            EXPECT_EQ(game::IsDailyBonusUnlocked(*GameState::Player, DailyBonusTurns, GameTime::Now()), turns > 4);
        }
    }
}

TEST_F(FeatureUnlockTest, KeepsFeatureUnlockedWhenRequiredTurnsIncrease) {
    CompleteTurns(38);
    ComeBackAfter(1s);
    const auto* record = GameState::Player->Templates().GetEntityTemplateById(game::KnownETs::FeatureSoloMode);
    auto& config = *const_cast<game::EntityTemplate*>(record)
                        ->mutable_components()
                        ->mutable_feature()
                        ->mutable_feature_unlock_config();
    config.set_turns_unlock(60);
    EXPECT_TRUE(Feature::IsUnlocked(game::KnownETs::FeatureSoloMode));
}

TEST_F(FeatureUnlockTest, ExperimentSelectsUnlockDay) {
    game::FeatureUnlockConfig config;
    config.set_days_unlock(1);
    config.set_days_unlock_variant_3(3);
    config.set_days_unlock_variant_4(4);
    config.set_days_unlock_variant_5(5);
    config.set_days_unlock_variant_6(6);
    const int expectedDays[] = {1, 1, 1, 3, 4, 5, 6, 1};
    for (int variant = 0; variant < int(std::size(expectedDays)); ++variant) {
        WrapErrors(Enqueue(game::CreateSetExperimentOverridesCommand({{"feature_daily_login_calendar", variant}})));
        EXPECT_EQ(game::UnlockDayOf(config), expectedDays[variant]) << variant;
    }
}

TEST_F(FeatureUnlockTest, EveryAnnouncementHasDialogAndDestination) {
    const auto& templates = GameState::Player->Templates();
    int prompts = 0;
    for (const auto* record : templates.GetEntityTemplatesByTag(game::Feature))
        if (const auto* feature = game::FindComponent<game::FeatureComponent>(record))
            for (const auto& prompt : feature->feature_unlocked_prompts()) {
                const std::string& path = prompt.dialog_asset().path();
                const platform::Node* layout = platform::Assets::Get().Template(path);
                EXPECT_TRUE(layout && layout->Get<FeatureUnlockedDialog>())
                    << templates.GetEntityTemplateName(record->entity_template_id()) << " " << path;
                EXPECT_TRUE(HomeEntries::Get().HasDestination(record->entity_template_id())) << path;
                ++prompts;
            }
    EXPECT_GT(prompts, 0);
}

} // namespace client
