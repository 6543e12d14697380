#include "progression/reward_pass/RewardPassSamples.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "platform/core/Dates.h"
#include "progression/reward_pass/RewardPassChallenges.h"
#include "progression/reward_pass/RewardPassDialogs.h"
#include "progression/reward_pass/RewardPassManager.h"
#include "services/social/SocialManager.h"
#include "state/FeatureHooks.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/PlayerNames.h"
#include "state/Resources.h"
#include "ui/dialogs/HowToPlayDialog.h"
#include "ui/places/HomeEntries.h"
#include "ui/places/Pace.h"
#include "ui/Sample.h"
#include "ui/UIManager.h"

namespace client {

void ScheduleSampleSeasons(int daysAgo) {
    constexpr std::int64_t day = 86'400;
    const auto first = std::int64_t(platform::ToUnixTime(GameTime::Now())) - daysAgo * day;
    json::array seasons;
    for (int i = 0; i < 3; ++i)
        seasons.push_back({{"UniqueId", 7 + i},
                           {"StartsOn", first + i * 30 * day},
                           {"EndsOn", first + (i * 30 + 28) * day},
                           {"TemplateName", "reward_pass"},
                           {"Configuration",
                            {{"Registration", {{"Ruleset", "{}"}}},
                             {"Scope", {{"RewardPass", json::object()}}},
                             {"Scoring", {{"PrimaryScoreName", "points"}}},
                             {"Presentation", json::object()},
                             {"RewardStructure", {{"Tiers", json::array()}}}}}});
    SocialManager& social = *ServiceLocator::Social;
    social.Events = std::make_shared<EventManager>();
    social.Events->Init(
        {{"EventInit", {{"Catalog", {{"ActiveEvents", std::move(seasons)}}}, {"MyEventState", json::object()}}}});
}

namespace {

using platform::Task;

void GrantKeys(int keys) {
    WrapErrors(Enqueue(game::CreateGrantResourceCommand(KnownETs::RewardPassResource, keys, "sample")));
}

/// Opens the reward pass in a season that began `daysAgo` days ago, with `claimedTiers` tiers claimed.
Task<void> OpenPage(int daysAgo, int keys, int claimedTiers, bool hasPass = false) {
    ScheduleSampleSeasons(daysAgo);
    co_await ServiceLocator::RewardPass->Setup();
    GrantKeys(keys);
    auto& pass = *GameState::Player->record.mutable_reward_pass_state();
    pass.set_purchased_premium(hasPass);
    pass.set_claimed_normal_tier_index(claimedTiers - 1);
    if (hasPass) pass.set_claimed_premium_tier_index(claimedTiers - 1);
    RecordEventPrompt();
    co_await ServiceLocator::UI->LoadScene(UIManager::HomeScene);
    HomeEntries::Get().tabRequested("REWARDPASS", "sample");
}

Task<bool> ShowEnd(int keys) {
    ScheduleSampleSeasons(0);
    co_await ServiceLocator::RewardPass->Setup();
    GrantKeys(keys);
    ScheduleSampleSeasons(29);
    co_return co_await RewardPassEventOverDialog::Display();
}

/// Prepares a player who sees no other prompts on the home screen.
void PreparePlayer(game::LivePlayer& player) {
    game::IncTurnsCompletedForFeatures(player, 200);
    for (const char* flag :
         {"has_seen_reward_pass_help", "Seen_DailyBrainChallengeStartDialog2", game::Flag_FTUEComplete})
        (*player.record.mutable_flags())[flag] = 1;
    for (const int message : {1010, 1011, 1020, 1021, 1030, 1031}) player.record.add_seen_motds(message);
    auto& seenFeatures =
        *player.record.mutable_ftue_unlocking_features_state()->mutable_new_dialog_seen_count_by_feature_etid();
    for (const auto* feature : player.Templates().GetEntityTemplatesByTag(game::Feature))
        seenFeatures[feature->entity_template_id()] = 1;
}

const Samples rewardPassSamples(
    "progression/reward_pass",
    {
        {"RewardPassView", [] { return OpenPage(3, 58, 2); }, &PreparePlayer},
        {"RewardPassView-first-day", [] { return OpenPage(0, 0, 0); }, &PreparePlayer},
        {"RewardPassView-with-pass", [] { return OpenPage(20, 700, 17, true); }, &PreparePlayer},
        {"RewardPassView-complete", [] { return OpenPage(25, 1300, 30); }, &PreparePlayer},
        {"RewardPassView-another",
         [] {
             const auto* challenge =
                 GameState::Player->Templates().GetEntityTemplateByNameThisIsExpensive("e_achievement_rp_w01");
             const int etid = challenge->entity_template_id();
             (*GameState::Player->record.mutable_achievement_states())[etid].set_score(16);
             return ConfirmChallengeSkip(etid);
         }},
        {"RewardPassHelpDialog",
         [] {
             ScheduleSampleSeasons(3);
             return HowToPlayDialog::Display("UI/RewardPass/RewardPassHelpDialog");
         },
         &PreparePlayer},
        {"RewardPassPurchaseDialog",
         [] {
             ScheduleSampleSeasons(3);
             GrantKeys(170);
             return ShowForAnswer<PurchaseResult>("UI/RewardPass/RewardPassPurchaseDialog");
         },
         &PreparePlayer},
        {"RewardPassUpSellDialog",
         [] {
             ScheduleSampleSeasons(3);
             GrantKeys(170);
             return ShowForAnswer<PurchaseResult>("UI/RewardPass/RewardPassUpSellDialog");
         },
         &PreparePlayer},
        {"RewardPassCelebrationSplash",
         [] {
             ServiceLocator::UI->AddRawToDialogCanvas("UI/RewardPass/RewardPassCelebrationSplash")
                 ->Get<RewardPassCelebrationSplash>()
                 ->ShowRewards();
         }},
        {"RewardPassEventOverDialog", [] { return ShowEnd(170); }, &PreparePlayer},
        {"RewardPassEventOverDialog-nothing", [] { return ShowEnd(0); }, &PreparePlayer},
    });

} // namespace
} // namespace client
