#include "app/ServiceLocator.h"
#include "content/KnownETs.h"
#include "progression/achievements/AchievementsManager.h"
#include "progression/achievements_page/AchievementNotices.h"
#include "progression/missions/PlayerMissions.h"
#include "progression/seasons/SampleSeason.h"
#include "progression/trophy_room/TrophyRoom.h"
#include "state/Flags.h"
#include "state/Grants.h"
#include "state/PlayerNames.h"
#include "ui/dialogs/HowToPlayDialog.h"
#include "ui/Icons.h"
#include "ui/Loc.h"
#include "ui/places/HomeEntries.h"
#include "ui/places/Pace.h"
#include "ui/Sample.h"
#include "ui/UIManager.h"

namespace client {
namespace {

using platform::Task;

/// Prepares a player who has played for some weeks, with progress in all goals and some rewards to claim.
void PrepareWeeksOfPlay(game::LivePlayer& player) {
    game::IncTurnsCompletedForFeatures(player, 60);
    auto& flags = *player.record.mutable_flags();
    flags[game::Flag_FTUEComplete] = flags["has_seen_achievements_tutorial"] = flags["skip_player_missions"] = 1;
    game::MarkSeasonSeen(player);
    for (const int motd : {1010, 1011, 1020, 1021, 1030, 1031}) player.record.add_seen_motds(motd);
    for (const auto* record : player.Templates().GetEntityTemplatesByTag(game::Feature))
        (*player.record.mutable_ftue_unlocking_features_state()
              ->mutable_new_dialog_seen_count_by_feature_etid())[record->entity_template_id()] = 1;
    game::SetCounter(player, fmt::format("{}_completed", game::KnownETs::AchievementGroupDaily), 23);
    for (int number = 0; const auto* goal : player.Templates().GetEntityTemplatesByTag(game::Achievement)) {
        const auto& tiers = goal->components().achievement().tiers();
        auto& state = (*player.record.mutable_achievement_states())[goal->entity_template_id()];
        const int reached = std::min(number++ % 5, tiers.size());
        const int claimed = number % 4 == 1 ? std::max(0, reached - 1) : reached;
        state.set_version(1);
        state.set_score(reached < tiers.size() ? tiers[reached].goals(0).score() * 3 / 5
                                               : tiers[reached - 1].goals(0).score());
        if (reached > 0 && reached < tiers.size())
            state.set_score(std::max(state.score(), tiers[reached - 1].goals(0).score()));
        state.set_tier_index(claimed);
        state.set_last_claimed_tier_index(claimed - 1);
        state.set_next_claimable_tier_index(reached - 1);
        state.set_notif_tier_index(reached - 1);
        if (number % 3 == 0) flags[fmt::format("{}_trophyroom", goal->entity_template_id())] = 1;
    }
}

Task<void> OpenPage() {
    RecordEventPrompt(); // marks today's event dialog as shown, so that it does not cover the screen
    co_await ServiceLocator::UI->LoadScene(UIManager::HomeScene);
    HomeEntries::Get().tabRequested("ACHIEVEMENTS", "sample");
}

Task<void> OpenTrophyRoom() {
    RecordEventPrompt(); // marks today's event dialog as shown, so that it does not cover the screen
    co_await ServiceLocator::UI->LoadScene(UIManager::HomeScene);
    ShowMyTrophyRoom();
}

Task<void> OpenOthersTrophyRoom() {
    PlayerProfile profile = PlayerProfile::CreateOfflinePlayer();
    profile.PlayerId = 77;
    profile.IsBot = true;
    profile.ScreenName = "Marigold";
    co_await AchievementsTrophyRoomDialog::Display(std::move(profile));
}

void PrepareMissions(game::LivePlayer& player) {
    PrepareWeeksOfPlay(player);
    player.record.clear_achievement_states();
    (*player.record.mutable_flags())["skip_player_missions"] = 0;
}

/// Completes one mission and brings progress in two others.
Task<void> BeginMissions() {
    co_await ScoreGoals(game::SubmitTurn,
                        {{game::CorrectLetters, 9}, {game::CompletedWords, 2}, {game::BounsTiles, 2}});
}
Task<void> OpenMissions() {
    co_await BeginMissions();
    co_await PlayerMissionsDialog::Display();
}
Task<void> OpenHomeWithMissions() {
    RecordEventPrompt(); // marks today's event dialog as shown, so that it does not cover the screen
    co_await BeginMissions();
    co_await ServiceLocator::UI->LoadScene(UIManager::HomeScene);
}

/// Shows the notification about an achievement, without its animation.
Task<void> OpenNotice() {
    RecordEventPrompt(); // marks today's event dialog as shown, so that it does not cover the screen
    co_await ServiceLocator::UI->LoadScene(UIManager::HomeScene);
    platform::Node& notice = *ServiceLocator::UI->AddRawToDialogCanvas("UI/Widgets/AchievementsNotification");
    const auto* goal = ServiceLocator::Achievements->GetActiveNormalAchievements().back();
    notice.Find("notifContainer")->SetAnchoredPosition({0, -250});
    notice.Find("notifNameText")
        ->Get<platform::Text>()
        ->SetText(Loc::alize(goal->components().achievement().presentation().name()));
    notice.Find("notifDescext")->Get<platform::Text>()->SetText(DescribeGoal(*goal));
    SetIcon(*notice.Find("notifIcon"), goal->components().achievement().presentation().icon());
}

game::Grant Reward(int resource, int amount) { return game::MakeGrant(game::ResourceGrant, resource, amount); }

Task<void> OpenClaimed(const char* titleKey) {
    RecordEventPrompt(); // marks today's event dialog as shown, so that it does not cover the screen
    co_await ServiceLocator::UI->LoadScene(UIManager::HomeScene);
    platform::Node& flyUp = *ServiceLocator::UI->AddRawToDialogCanvas("UI/Widgets/AchievementsFlyUp");
    flyUp.Find("header")->Get<platform::Text>()->SetText(Loc::alize(titleKey));
    std::vector<platform::Ref<ShopBundleSingleItem>> rows;
    for (auto* row : flyUp.GetAllBelow<ShopBundleSingleItem>()) rows.emplace_back(*row);
    ShopBundleSingleItem::PopulateShopBundleItemsFromGrants(
        rows, std::vector{Reward(game::KnownETs::Coins, 12), Reward(game::KnownETs::ResourceXp, 35)});
}

const Samples achievementSamples(
    "progression",
    {
        {"Achievements", &OpenPage, &PrepareWeeksOfPlay},
        {"Achievements-claimed", [] { return OpenClaimed("goal_claimed"); }, &PrepareWeeksOfPlay},
        {"Achievements-notice", &OpenNotice, &PrepareWeeksOfPlay},
        {"Achievements-paid", [] { return OpenClaimed("goal_paid_later"); }, &PrepareWeeksOfPlay},
        {"AchievementsTutorialDialog",
         [] { return HowToPlayDialog::Display("UI/Dialogs/Achievements/AchievementsTutorialDialog"); }},
        {"Missions", &OpenMissions, &PrepareMissions},
        {"Missions-home", &OpenHomeWithMissions, &PrepareMissions},
        {"NewAchievementsDialog", [] { return HowToPlayDialog::Display("UI/Dialogs/NewAchievementsDialog"); }},
        {"NewMilestonesDialog", [] { return HowToPlayDialog::Display("UI/Dialogs/NewMilestonesDialog"); }},
        {"TrophyRoom", &OpenTrophyRoom, &PrepareWeeksOfPlay},
        {"TrophyRoom-another", &OpenOthersTrophyRoom, &PrepareWeeksOfPlay},
    });

} // namespace
} // namespace client
