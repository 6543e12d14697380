#include "progression/daily_goals/AchievementUIDaily.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "content/KnownETs.h"
#include "progression/achievements/AchievementsManager.h"
#include "ui/places/HomeEntries.h"

namespace client {

using game::KnownETs::AchievementGroupDaily;

void AchievementUIDaily::Describe(platform::Description& d) {
    using Row = AchievementUIDaily;
    d.Bind<&Row::goal, &Row::dayState>();
    d.Optional<&Row::timeLeft, &Row::OnClicked>();
}

void AchievementUIDaily::OnCreated() { HomeEntries::Get().changed.Add(*this, &AchievementUIDaily::Setup); }

void AchievementUIDaily::Setup() {
    const auto& manager = ServiceLocator::Achievements;
    if (!manager || !GameState::Player) return;
    const auto* group = manager->FindOpenGroup(AchievementGroupDaily);
    for (const auto& label : timeLeft) label->Stop();
    if (!group || !game::FindGroupState(*GameState::Player, AchievementGroupDaily)) return dayState->SetState("locked");
    const auto goals = game::ActiveGoalsIn(*GameState::Player, AchievementGroupDaily);
    dayState->SetState(goals.empty() ? "pause" : "goal");
    if (!goals.empty()) goal->Setup(*goals.front());
    for (const auto& label : timeLeft)
        label->Show({.End = manager->GetNextGoalsTime(*group),
                     .Format = &TimeLeftLabel::TwoParts,
                     .AtEnd = TimeLeftLabel::EndText::Nothing});
}

void AchievementUIDaily::OnClicked() { HomeEntries::Get().tabRequested("ACHIEVEMENTS", "daily_goal"); }

} // namespace client
