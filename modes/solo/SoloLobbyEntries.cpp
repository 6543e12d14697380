#include "modes/solo/SoloLobbyEntries.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "modes/solo/SoloModeManager.h"
#include "state/experiments/ExperimentManager.h"
#include "ui/ObservedRun.h"
#include "ui/SafeSetExtensions.h"

namespace client {

namespace {

/// Returns a text with the length of the streak, or "play now" if there is no streak.
std::string StreakText() {
    const game::Player& player = GameState::Player->record;
    const auto& meta = player.solo_game_state().meta_state();
    const bool isStreakRunning = meta.has_streak_expires_after() && !game::HasSoloStreakLapsed(player, GameTime::Now());
    if (!isStreakRunning || meta.current_streak() < 1) return Loc::alize(game::Embedded, "play_now");
    return Loc::alize("solo_streak_lobby", {{"num", std::to_string(meta.current_streak())}});
}

} // namespace

void SoloChallengeLobbyItem::Describe(platform::Description& d) {
    d.Bind<&SoloChallengeLobbyItem::DateLabel, &SoloChallengeLobbyItem::StreakLabel, &SoloChallengeLobbyItem::trigger,
           &SoloChallengeLobbyItem::OnPlayClicked>();
    d.Optional<&SoloChallengeLobbyItem::stateSwitch>();
}

void SoloChallengeLobbyItem::UpdateUI() {
    if (!GameState::Player || !ServiceLocator::SoloModeManager) return;
    const auto currentPuzzle = [] { return Run{.id = ServiceLocator::SoloModeManager->GetPlayableFreeDayIndex()}; };
    ObserveRun(*this, currentPuzzle, [this] { UpdateUI(); }); // refreshes at midnight and when a board is finished
    const int day = int(currentPuzzle().id);
    if (day < 0) return;
    SafeSetText(DateLabel, SoloModeManager::FormatDay(day));
    SafeSetText(StreakLabel, StreakText());
    SafeSetState(stateSwitch, GetExperimentVariant(ExperimentNames::SoloStreakOnLobby) > 0 ? "streak" : "default");
}

void SoloChallengeLobbyItem::OnPlayClicked() {
    Stats::Count(StatsAction::tap_shortcut, {{StatsProp::type, "solo_challenge"}, {StatsProp::trigger, trigger}});
    WrapErrors(ServiceLocator::SoloModeManager->BeginFreeDay());
}

} // namespace client
