#include "game/FeatureList.h"

#include "app/util/Lists.h"
#include "platform/scene/Engine.h"
#include "state/Commands.h"
#include "state/FeatureHooks.h"
#include "state/Grants.h"
#include "state/RequirementValues.h"
#include "ui/Loc.h"
#include "ui/places/HomeEntries.h"
#include "ui/widgets/TextLabelLocalizer.h"

#include <gtest/gtest.h>

namespace client {

namespace {

using Hooks = game::FeatureHooks;

/// The function that a hook contains when the program starts. Features replace it when they register.
template <auto* Hook> const auto defaultHook = *Hook;
template <auto* Hook> void ExpectHookIsSet() {
    EXPECT_NE(*Hook, defaultHook<Hook>) << std::source_location::current().function_name();
}
template <auto*... All> void ExpectHooksAreSet() { (ExpectHookIsSet<All>(), ...); }

} // namespace

TEST(GameLayoutsTest, HaveNoErrors) {
    platform::Engine engine;
    RegisterFeatures();
    for (const auto& problem : platform::Assets::Get().CheckAll()) ADD_FAILURE() << problem.ToString();
}

TEST(GameLayoutsTest, NameTextsThatExist) {
    platform::Engine engine;
    RegisterFeatures();
    for (const std::string& path : platform::Assets::Get().Layouts())
        for (const auto* text : platform::Assets::Get().Template(path)->GetAllBelow<TextLabelLocalizer>())
            EXPECT_TRUE(Loc::HasKey(text->locSheet, text->locKey)) << text->locKey << " in " << path;
}

TEST(FeatureListTest, EachRequirementAndGrantIsRegistered) {
    const platform::Engine engine;
    RegisterFeatures();
    for (const auto type : game::UnregisteredRequirements()) ADD_FAILURE() << game::RequirementType_Name(type);
    for (const auto type : {game::CollectionTileGrant, game::CollectionAvatarGrant, game::CosmeticPartGrant,
                            game::CollectionCurrencyGrant})
        EXPECT_FALSE(Contains(game::UnregisteredGrants(), type)) << game::GrantType_Name(type);
}

TEST(FeatureListTest, EachHookIsSet) {
    const platform::Engine engine;
    RegisterFeatures();
    ExpectHooksAreSet<
        &Hooks::IsInstallIncentivized, &Hooks::ScoreAchievements, &Hooks::CelebrateLevelUp, &Hooks::LogMatchCompleted,
        &Hooks::CheckAndStartSeasonalAchievement, &Hooks::WinQuestLevel, &Hooks::ResetDailyBrainChallenge,
        &Hooks::RunTutorial, &Hooks::StartTutorial, &Hooks::ShowRules, &Hooks::SkipTutorial,
        &Hooks::MayAskForFirstRating, &Hooks::AskForRating, &Hooks::CountMyTurns, &Hooks::GetDirectRevealCost,
        &Hooks::CountActiveEvents, &Hooks::IsDuelJourneyActive, &Hooks::IsRewardPassActive, &Hooks::IsWackyModeActive,
        &Hooks::IsProgressionQuestActive, &Hooks::GetCollectionCurrencyEtid, &Hooks::LogLeagueAction,
        &Hooks::GetLeaguePointsForAction, &Hooks::GetActiveSeasonalAchievement, &Hooks::IsFreePuzzleAvailable,
        &Hooks::IsDailyBonusAvailable, &Hooks::AchievementTiers, &Hooks::UnsubscribeFromTopics, &Hooks::OpenShop,
        &Hooks::OpenMiniShop, &Hooks::OpenSoloShop, &Hooks::OfferCustomPicture, &Hooks::IsHighlyActive,
        &Hooks::IsRewardedVideoAvailable, &Hooks::IsHighCpmVideoAvailable, &Hooks::WatchRewardedVideo,
        &Hooks::IsInterstitialReady, &Hooks::ShowInterstitial, &Hooks::InterstitialInterval,
        &Hooks::LogSubscriptionRevenue, &Hooks::LogAdsMilestone, &Hooks::GetCurrentRVCPM, &Hooks::GetCurrentITTCPM>();
}

TEST(FeatureListTest, EachCommandHasItsRule) {
    const platform::Engine engine;
    const Features features = RegisterFeatures();
    const auto& kinds = *game::PlayerCommand::descriptor()->oneof_decl(0);
    std::set<std::string> commandsWithoutRule;
    for (int i = 0; i < kinds.field_count(); ++i)
        if (!features.commands->HasRule(kinds.field(i)->number())) commandsWithoutRule.insert(kinds.field(i)->name());
    commandsWithoutRule.erase("admin"); // exists only in developer builds
    const std::set<std::string> obsoleteCommands{"apply_coin_spray",
                                                 "begin_daily_puzzle_command",
                                                 "begin_level",
                                                 "complete_daily_puzzle",
                                                 "complete_level",
                                                 "mark_error_command",
                                                 "reveal_letter",
                                                 "submit_word",
                                                 "update_daily_puzzle_queue",
                                                 "update_level_layout",
                                                 "update_loi_command"};
    EXPECT_EQ(commandsWithoutRule, obsoleteCommands) << "all other commands need a rule";
}

TEST(FeatureListTest, EachHomeEntryIsFilled) {
    const platform::Engine engine;
    RegisterFeatures();
    const HomeEntries& home = HomeEntries::Get();
    const auto expectAll = [&]<class Place>(Place end) {
        for (int entry = 0; entry < int(end); ++entry)
            EXPECT_TRUE(home.IsFilled(Place(entry))) << typeid(Place).name() << " " << entry;
    };
    expectAll(HomeTab::End);
    expectAll(HomeShortcut::End);
    expectAll(HomeReminder::End);
    expectAll(HomeCard::End);
    expectAll(MatchListRow::End);
    expectAll(EventsCard::End);
    // Leaves out the last row, `Developer`, which is not in every build.
    expectAll(SettingsRow::Developer);
    for (int prompt = 0; prompt < int(HomePrompt::End); ++prompt)
        // No feature adds this prompt. The prompt that asks for notifications is one of the PlannedPrompts instead.
        if (HomePrompt(prompt) != HomePrompt::Notifications)
            EXPECT_TRUE(home.Prompts().contains(HomePrompt(prompt))) << prompt;
}

} // namespace client
