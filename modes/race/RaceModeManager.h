#pragma once

#include "modes/race/RaceRules.h"
#include "platform/core/Object.h"
#include "platform/core/Task.h"
#include "ui/ShownRun.h"

namespace client {

struct Features;
void RegisterRaceMode(Features& features);

/// A race for a few days, which the player runs beside his matches.
class RaceModeManager : public platform::Object {
public:
    void Init();

    static bool IsUnlocked();
    /// Whether there is one to begin, to run or to be paid for.
    static bool IsActive();
    static game::RaceStanding Standing();
    static Run CurrentRun();
    /// Without computers to run against there is none.
    static bool CanStart();
    /// What it is called and looks like.
    static const game::AchievementPresentation& PresentationOf(const game::RaceModeConfig& race);

    platform::Task<void> StartNewRace();
    /// What his place has brought; nothing for who has had it.
    platform::Errand<std::vector<game::Grant>> Claim();

private:
    void OnScored(const game::AchievementScoredModelEvent& scored);
    bool isStarting = false;
};

} // namespace client
