#include "progression/achievements_page/AchievementsUI.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "progression/achievements/AchievementsManager.h"
#include "progression/seasons/SeasonalAchievementsManager.h"
#include "state/ET.h"
#include "state/Feature.h"
#include "state/Grants.h"
#include "ui/places/HomeEntries.h"

namespace client {

namespace {

struct AchievementCellData : ListCellData {
    std::string Subject() const override { return std::to_string(Etid); }
    int Etid = 0;
    ClaimButton::Celebration Celebrate;
};
struct DailyGoalCellData : ListCellData {
    std::string Subject() const override { return "today"; }
    ClaimButton::Celebration Celebrate;
};

struct SeasonCellData : ListCellData {
    std::string Subject() const override { return "season"; }
};

/// The page stores its rows as a list of achievement ids. These two values stand for the rows that show no achievement.
constexpr int seasonRow = -1, dailyGoalRow = 0;

int ExperienceFor(const game::EntityTemplate& goal, int tier) {
    const auto* current = game::TierGoalOf(*GameState::Player, goal, tier, GameTime::Now());
    if (!current) return 0;
    const auto found = game::FindGrants(current->rewards(), game::ResourceGrant, game::KnownETs::ResourceXp);
    return found.empty() ? 0 : found.front().grant_amount();
}

} // namespace

void SortAchievements(game::OpenGoals& goals, AchievementSort sort) {
    struct SortKey {
        int group, rank, order;
        const game::EntityTemplate* goal;
        auto operator<=>(const SortKey&) const = default;
    };
    std::vector<SortKey> sortKeys;
    for (const auto* goal : goals) {
        const auto track = game::TrackOf(*GameState::Player, *goal, GameTime::Now());
        const int group = track.IsComplete() ? 2 : track.HasReward() ? 0 : 1;
        const int rank = group != 1                                     ? 0
                         : sort == AchievementSort::NearestToCompletion ? track.CurrentTierPoints() - track.Points
                         : sort == AchievementSort::Milestone           ? track.ClaimedTiers
                                                                        : -ExperienceFor(*goal, track.CurrentTier());
        sortKeys.push_back({group, rank, goal->components().achievement().presentation().display_order(), goal});
    }
    std::ranges::stable_sort(sortKeys, {},
                             [](const SortKey& key) { return std::tuple(key.group, key.rank, key.order); });
    std::ranges::transform(sortKeys, goals.begin(), &SortKey::goal);
}

// --- The list

void AchievementsUI::Describe(platform::Description& d) { d.Bind<&AchievementsUI::scroller>(); }

void AchievementsUI::Setup() {
    scroller->RegisterCell<AchievementCellData, AchievementCell>();
    scroller->RegisterCell<DailyGoalCellData, DailyGoalCell>();
    scroller->RegisterCell<SeasonCellData, SeasonCell>();
    scroller->Init();
    HomeEntries::Get().changed.Add(*this, &AchievementsUI::Refresh);
    Refresh();
}

void AchievementsUI::SetSort(AchievementSort newSort) {
    sort = newSort;
    Refresh();
    ScrollToTop();
}

void AchievementsUI::ScrollToTop() {
    if (scroller->GetNumberOfCells() > 0) scroller->JumpToDataIndex(0);
}

void AchievementsUI::Refresh() {
    const auto& manager = ServiceLocator::Achievements;
    if (!manager || !GameState::Player || !node->IsActiveInTree()) return;
    std::vector<int> visible;
    const auto& seasons = ServiceLocator::SeasonalAchievements;
    if (seasons && seasons->IsUnlocked()) visible.push_back(seasonRow);
    if (Feature::IsUnlocked(game::KnownETs::FeatureDailyGoals)) visible.push_back(dailyGoalRow);
    auto goals = manager->GetActiveNormalAchievements();
    SortAchievements(goals, sort);
    for (const auto* goal : goals) visible.push_back(goal->entity_template_id());
    if (visible == shownRows) return scroller->Refresh();

    shownRows = std::move(visible);
    ListItems items;
    for (const int etid : shownRows)
        if (etid == seasonRow) {
            items.push_back(std::make_shared<SeasonCellData>());
        } else if (etid == dailyGoalRow) {
            auto item = std::make_shared<DailyGoalCellData>();
            item->Celebrate = celebrate;
            items.push_back(std::move(item));
        } else {
            auto item = std::make_shared<AchievementCellData>();
            item->Etid = etid;
            item->Celebrate = celebrate;
            items.push_back(std::move(item));
        }
    scroller->Populate(std::move(items));
}

// --- Its rows

void AchievementCell::Describe(platform::Description& d) {
    ListCellItem::Describe(d);
    d.Bind<&AchievementCell::row>();
}

void AchievementCell::OnNewDataReceived() {
    const auto& data = DataAs<AchievementCellData>();
    row->celebrate = data.Celebrate;
    if (const auto* goal = ET::Get(data.Etid)) row->Setup(*goal);
}

void SeasonCell::Describe(platform::Description& d) {
    ListCellItem::Describe(d);
    d.Bind<&SeasonCell::row>();
}

void DailyGoalCell::Describe(platform::Description& d) {
    ListCellItem::Describe(d);
    d.Bind<&DailyGoalCell::row>();
}

void DailyGoalCell::OnNewDataReceived() {
    row->Goal().celebrate = DataAs<DailyGoalCellData>().Celebrate;
    row->Setup();
}

} // namespace client
