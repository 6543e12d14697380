#include "progression/achievements_page/AchievementsPage.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "economy/level_up/LevelUpDialog.h"
#include "progression/achievements/AchievementsManager.h"
#include "progression/achievements/FlyUpAchievementRewards.h"
#include "progression/achievements_page/AchievementNotices.h"
#include "progression/seasons/SeasonalAchievementsManager.h"
#include "progression/trophy_room/TrophyRoom.h"
#include "services/reporting/AdjustManager.h"
#include "state/Feature.h"
#include "state/Levels.h"
#include "ui/Features.h"
#include "ui/places/HomeEntries.h"
#include "ui/SafeSetExtensions.h"
#include "ui/tabs/TabButton.h"

namespace client {

using game::KnownETs::FeatureAchievements;
using game::KnownETs::FeaturePlayerLevel;

// --- The tab

void AchievementsTabContent::Display(const std::string& source) {
    Stats::Count(StatsAction::achievements_view_screen, {{StatsProp::source, source}});
    BaseHomeTabContent::Display(source);
    if (auto* page = loadedAsset ? loadedAsset->Get<AchievementsPage>() : nullptr) page->Display();
    if (ShouldExplainAchievements()) WrapErrors(ExplainAchievements());
}

void AchievementsTabBadge::OnFirstFrame() {
    HomeEntries::Get().changed.Add(*this, &AchievementsTabBadge::Render);
    Render();
}

void AchievementsTabBadge::Render() {
    const auto& manager = ServiceLocator::Achievements;
    if (!manager || !GameState::Player) return;
    const auto& seasons = ServiceLocator::SeasonalAchievements;
    const auto season = seasons ? seasons->GetActiveSeasonalAchievement() : std::nullopt;
    const bool hasSeasonReward =
        season && game::TrackOf(*GameState::Player, *season->Record, GameTime::Now()).HasReward();
    node->Get<TabButton>()->SetBadge(false, manager->CountClaimable() + hasSeasonReward);
}

// --- The page

void AchievementsPage::Describe(platform::Description& d) {
    using Page = AchievementsPage;
    d.Bind<&Page::achievementsUI, &Page::playerProfile, &Page::experience, &Page::sortItems, &Page::levelText,
           &Page::OnSortSelected, &Page::OnHelpClicked, &Page::OnTrophyRoomClicked>();
    d.Optional<&Page::trophyRoomBadge, &Page::trophyRoomBadgeLabel>();
}

void AchievementsPage::OnCreated() {
    if (!GameState::Player) return;
    achievementsUI->celebrate = [this](ClaimButton::Grants grants) { return ShowClaim(std::move(grants)); };
    achievementsUI->Setup();
    HomeEntries::Get().changed.Add(*this, &AchievementsPage::Render);
    WrapErrors(playerProfile->InitAsMe());
    Render();
}

void AchievementsPage::Display() {
    achievementsUI->Refresh();
    achievementsUI->ScrollToTop();
    Render();
}

void AchievementsPage::Render() {
    if (!GameState::Player || ClaimButton::IsBusy()) return;
    experience->UpdateXpProgressBar(FeaturePlayerLevel);
    const int nextLevel = game::GetDisplayedLevelIndex(GameState::Player->record, FeaturePlayerLevel) + 2;
    const bool isMaxLevel = experience->Total() <= 0;
    levelText->SetText(isMaxLevel ? "" : Loc::alize("level_next", {{"level", std::to_string(nextLevel)}}));
    const int trophies = CountNewTrophies();
    SafeSetActive(trophyRoomBadge, trophies > 0);
    SafeSetText(trophyRoomBadgeLabel, std::to_string(trophies));
    for (int i = 0; i < int(sortItems.size()); ++i)
        sortItems[std::size_t(i)]->SetState(i == int(achievementsUI->Sort()) ? "selected" : "other");
}

void AchievementsPage::OnSortSelected(int index) {
    achievementsUI->SetSort(AchievementSort(index));
    Render();
}

void AchievementsPage::OnHelpClicked() { WrapErrors(ExplainAchievements()); }
void AchievementsPage::OnTrophyRoomClicked() { ShowMyTrophyRoom(); }

static void ReportLevelUp(int level) {
    const StatsProps properties{{StatsProp::new_value, level}};
    Stats::Count(StatsAction::achievements_level_up, properties);
    if (ServiceLocator::Adjust) ServiceLocator::Adjust->LogEvent("achievements_level_up_any");
    static const std::map<int, StatsAction> milestones{
#define LEVEL(number) {number, StatsAction::achievements_level_up_##number}
        LEVEL(2),  LEVEL(3),  LEVEL(5),  LEVEL(6),  LEVEL(7),  LEVEL(8),  LEVEL(9),  LEVEL(10),
        LEVEL(11), LEVEL(12), LEVEL(14), LEVEL(15), LEVEL(16), LEVEL(17), LEVEL(18), LEVEL(20),
        LEVEL(22), LEVEL(24), LEVEL(25), LEVEL(26), LEVEL(28), LEVEL(30), LEVEL(32)};
#undef LEVEL
    const auto milestone = milestones.find(level);
    if (milestone == milestones.end()) return;
    if (ServiceLocator::Adjust) ServiceLocator::Adjust->LogEvent(std::string(NameOf(milestone->second)));
    Stats::Count(milestone->second, properties);
}

platform::Task<void> AchievementsPage::ShowClaim(ClaimButton::Grants grants) {
    co_await FlyUpAchievementRewards::Play(std::move(grants), false);
    const auto levelUp = LevelUpDialog::HasUnseenLevelUp(*GameState::Player);
    constexpr platform::Seconds animationTime{.5};
    if (!levelUp) {
        const auto& levels = GameState::Player->record.level_state();
        const auto found = levels.find(FeaturePlayerLevel);
        if (found != levels.end() && experience->Total() > 0)
            co_await experience->AnimateProgressBar(found->second.xp_in_level(), animationTime);
        co_return;
    }
    if (experience->Total() > 0) co_await experience->AnimateProgressBar(experience->Total(), animationTime);
    if (co_await LevelUpDialog::Display(*levelUp)) ReportLevelUp(game::PlayerLevel(GameState::Player->record));
}

void RegisterAchievementsPage(Features& features) {
    features.Widget<AchievementCell>();
    features.Widget<AchievementsTabBadge>();
    features.Widget<AchievementsTabContent>();
    features.Widget<AchievementsUI>();
    features.Widget<DailyGoalCell>();
    features.Widget<SeasonCell>();
    features.Layout<AchievementsPage>("UI/Achievements/AchievementsPage");
    HomeEntries& home = HomeEntries::Get();
    home.AddEntry<TabButton>(HomeTab::Achievements, "UI/Lobby/Tabs/Achievements",
                             [] { return GameState::Player && Feature::IsUnlocked(FeatureAchievements); });
    home.AddDestination(FeatureAchievements,
                        [](const std::string& source) { HomeEntries::Get().tabRequested("ACHIEVEMENTS", source); });
    RegisterAchievementNotices(features);
}

} // namespace client
