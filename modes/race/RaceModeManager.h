#pragma once

#include "modes/race/RaceRules.h"
#include "platform/core/Object.h"
#include "platform/core/Task.h"
#include "ui/ObservedRun.h"

namespace client {

struct Features;
void RegisterRaceMode(Features& features);

/// Runs races. The player and four bots compete to reach a goal first. The player earns points in matches.
class RaceModeManager : public platform::Object {
public:
    void Init();

    static bool IsUnlocked();
    /// Whether there is a race to show: one that can be started, is running or has ended.
    static bool IsActive();
    static game::RaceStanding Standing();
    static Run CurrentRun();
    /// Whether a race is open and there are enough bots for it. Also true while the player is already in a race.
    static bool CanStart();
    /// Returns the race's name and icon.
    static const game::AchievementPresentation& PresentationOf(const game::RaceModeConfig& race);

    platform::Task<void> StartNewRace();
    /// Grants the reward for the player's place and returns it. Empty if there is none or it was already claimed.
    platform::DetachedTask<std::vector<game::Grant>> Claim();

private:
    void OnScored(const game::AchievementScoredModelEvent& scored);
    bool isStarting = false;
};

} // namespace client
