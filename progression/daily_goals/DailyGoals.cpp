#include "progression/daily_goals/DailyGoals.h"

#include "app/GameState.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "platform/core/Dates.h"
#include "progression/achievements/AchievementsManager.h"
#include "progression/daily_goals/AchievementUIDaily.h"
#include "state/Feature.h"
#include "ui/Features.h"
#include "ui/Loc.h"
#include "ui/places/HomeCards.h"
#include "ui/Reminders.h"

namespace client {

using game::KnownETs::AchievementGroupDaily;
using game::KnownETs::FeatureDailyGoals;

namespace {

bool HasActiveGoal() {
    return ServiceLocator::Achievements && ServiceLocator::Achievements->IsReady() &&
           Feature::IsUnlocked(FeatureDailyGoals) &&
           !game::ActiveGoalsIn(*GameState::Player, AchievementGroupDaily).empty();
}

double RankGoalCard() {
    const game::LivePlayer& player = *GameState::Player;
    const auto track =
        game::TrackOf(player, *game::ActiveGoalsIn(player, AchievementGroupDaily).front(), GameTime::Now());
    if (track.HasReward()) return HomeCards::Claimable;
    return track.IsComplete() ? HomeCards::Inactive
                              : HomeCards::RankByProgress(track.Points, track.CurrentTierPoints());
}

std::optional<TurnProgress> ProgressOfGoal(const TurnSummary&) {
    if (HasActiveGoal())
        for (const auto* goal : game::ActiveGoalsIn(*GameState::Player, AchievementGroupDaily))
            if (auto progress = ProgressOfTurn(*goal)) {
                progress->Text = DescribeGoal(*goal);
                return progress;
            }
    return std::nullopt;
}

/// Schedules a notification for each of the next four days that have a daily goal.
void ScheduleReminders(const ScheduleReminder& schedule) {
    const auto& manager = ServiceLocator::Achievements;
    const auto* group = manager && manager->IsReady() ? manager->FindOpenGroup(AchievementGroupDaily) : nullptr;
    if (!group || group->Content().daily_notif_trigger_offset() < 1 || group->Schedule.OpenSeconds <= 0) return;
    const auto today = platform::GetStartOfDay(platform::ToLocalTime(GameTime::Now()));
    for (int day = 1, planned = 0; planned < 4 && day <= 60; ++day) {
        const auto reminderTime = platform::FromLocalTime(
            today + std::chrono::days(day) + std::chrono::seconds(group->Content().daily_notif_trigger_offset()));
        if (reminderTime >= game::PeriodAt(group->Schedule, reminderTime).WindowEnd) continue;
        schedule(reminderTime, "", Loc::alize(group->Content().daily_notif()));
        ++planned;
    }
}

} // namespace

void RegisterDailyGoals(Features& features) {
    features.Widget<AchievementUIDaily>();
    HomeEntries& home = HomeEntries::Get();
    home.AddEntry<AchievementUIDaily>(HomeCard::DailyGoal, "UI/Carousel/DailyAchievementCarouselItem", &HasActiveGoal);
    HomeCards::Get().SetRank(HomeCard::DailyGoal, &RankGoalCard);
    home.AddDestination(FeatureDailyGoals,
                        [](const std::string& source) { HomeEntries::Get().tabRequested("ACHIEVEMENTS", source); });
    TurnProgressBars::Add(TurnProgressBars::DailyGoal, &ProgressOfGoal);
    LocalNotifManager::Get().Add({"daily_achievement", "new", &ScheduleReminders, FeatureDailyGoals});
}

} // namespace client
