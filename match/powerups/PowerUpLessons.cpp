#include "match/powerups/PowerUpLessons.h"

#include "app/ExperimentNames.h"
#include "app/GameState.h"
#include "content/KnownETs.h"
#include "state/experiments/ExperimentManager.h"
#include "state/FeatureHooks.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/PlayerStats.h"
#include "state/Resources.h"
#include "ui/places/HomeEntries.h"

namespace client {

namespace {

/// Returns 1 once the lessons have begun; -1 before.
int LessonsFlag() { return game::GetFlag(*GameState::Player, "forced_powerup_ftue", -1); }
int CountStartedMatches() { return game::CountStartedMatches(*GameState::Player); }

/// Whether the player has reached the second turn of match number `lessonMatch`, in which a power-up is taught.
/// `turnCount` belongs to the current match.
bool IsLessonReached(int lessonMatch, int turnCount) {
    const int matches = CountStartedMatches();
    return matches > lessonMatch || (matches == lessonMatch && turnCount > 1);
}

bool AreLessonsOn() { return GetExperimentVariant(ExperimentNames::ForcedPowerupFtue01) > 0; }

/// A lesson that explains a power-up. It starts in the second turn of the player's match number `MatchNumber`, and ends
/// when the player taps the power-up's button. If the player leaves before that, the lesson starts again when the turn
/// is reopened.
struct Lesson {
    int MatchNumber;
    int Etid; // id of the power-up; 0 for the video that brings coins
    const char *Script, *Flag;
};
constexpr Lesson lessons[] = {
    {1, game::KnownETs::DirectRevealPowerup, "e_power_up_lesson_reveal", "forced_powerup_ftue_forceplace"},
    {2, game::KnownETs::PowerUpHint, "e_power_up_lesson_hint", "forced_powerup_ftue_hint"},
    {3, game::KnownETs::PowerUpSwap, "e_power_up_lesson_swap", "forced_powerup_ftue_swap"},
    {4, 0, "e_power_up_lesson_coin_video", "forced_powerup_ftue_rv"}};

bool CanBeTapped(const PowerUpOwner& owner, int etid) {
    if (!etid) return game::FeatureHooks::IsRewardedVideoAvailable();
    return std::ranges::count(owner.PowerUps(), etid) && owner.CanUsePowerUp(etid);
}

} // namespace

void BeginPowerUpLessons() {
    if (!AreLessonsOn() || LessonsFlag() >= 1) return;
    std::vector commands{game::CreateSetFlagCommand("forced_powerup_ftue", 1)};
    for (const auto& [etid, amount] : {std::pair(game::KnownETs::DirectRevealPowerup, 2),
                                       {game::KnownETs::PowerUpHint, 1},
                                       {game::KnownETs::PowerUpSwap, 1}})
        commands.push_back(game::CreateGrantResourceCommand(etid, amount, "forced_powerup_ftue"));
    WrapErrors(EnqueueTogether(std::move(commands)));
}

void TeachPowerUp(const PowerUpOwner& owner) {
    const auto& isTutorialRunning = HomeEntries::Get().isTutorialRunning;
    const auto match = owner.CurrentMatch();
    if (isTutorialRunning() || !match) return;
    if (AreFreeCoinsDue(owner))
        return WrapErrors(game::FeatureHooks::RunTutorial(game::UxScriptContext::CoinRvFreeContext));
    if (!AreLessonsOn() || match->TurnCount != 2 || game::FeatureHooks::AreTutorialsAndLimitsOff) return;
    const auto& player = *GameState::Player;
    for (const Lesson& lesson : lessons) {
        if (lesson.MatchNumber != CountStartedMatches() || game::CheckFlag(player, lesson.Flag)) continue;
        if (!CanBeTapped(owner, lesson.Etid)) continue;
        return game::FeatureHooks::StartTutorial(
            player.Templates().GetEntityTemplateByNameThisIsExpensive(lesson.Script)->entity_template_id());
    }
}

bool IsPowerUpTaught(const PowerUpOwner& owner, int etid) {
    const auto match = owner.CurrentMatch();
    if (!match || LessonsFlag() < 1) return true;
    switch (etid) {
    case game::KnownETs::DirectRevealPowerup: return IsLessonReached(1, match->TurnCount);
    case game::KnownETs::PowerUpHint: return IsLessonReached(2, match->TurnCount);
    case game::KnownETs::PowerUpSwap:
    case game::KnownETs::PowerUpSuperSwap: return IsLessonReached(3, match->TurnCount);
    default: return true;
    }
}

bool IsPowerUpBarTaught(const PowerUpOwner& owner) {
    const auto match = owner.CurrentMatch();
    return !match || (LessonsFlag() > 0 && (CountStartedMatches() != 1 || match->TurnCount > 1));
}

bool IsCoinVideoTaught(const PowerUpOwner& owner) {
    const auto match = owner.CurrentMatch();
    return !match || (LessonsFlag() >= 0 && IsLessonReached(4, match->TurnCount));
}

bool AreFreeCoinsDue(const PowerUpOwner& owner) {
    return IsCoinVideoTaught(owner) && !game::CheckFlag(*GameState::Player, "forced_powerup_ftue_5_coins");
}

} // namespace client
