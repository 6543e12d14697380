#include "modes/duel_journey/JourneyRedirects.h"

#include "app/ExperimentNames.h"
#include "app/GameState.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "state/Commands.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Feature.h"
#include "state/FeatureHooks.h"
#include "state/ISimulationManager.h"
#include "ui/places/HomeEntries.h"

namespace client {

namespace {

struct RedirectKind {
    int variant;        // experiment variant that uses this redirect
    const char* source; // entry point reported to analytics
    const google::protobuf::Timestamp& (game::Player::*lastRedirect)() const;
    void (game::SetDJForceDisplayTimerCommand::*markRedirect)(bool);
};
using TimerCommand = game::SetDJForceDisplayTimerCommand;
const RedirectKind redirectKinds[] = {
    {1, "automatic_main_lobby", &game::Player::last_dj_load_redirect, &TimerCommand::set_set_app_load},
    {2, "automatic_main_back_from_game", &game::Player::last_dj_back_to_lobby_direct,
     &TimerCommand::set_set_back_to_lobby},
    {3, "automatic_next_turn", &game::Player::last_dj_nextmatch_redirect, &TimerCommand::set_set_next_match}};

} // namespace

bool ShouldRedirectToJourney(const game::Player& player, int variant, JourneyRedirect trigger, platform::Time now) {
    const RedirectKind& kind = redirectKinds[int(trigger)];
    // Whether at least `days` days have passed since `time`. Also true for an unset timestamp.
    const auto isPast = [&](const google::protobuf::Timestamp& time, int days) {
        return now - game::ToTime(time) >= std::chrono::days(days);
    };
    return variant == kind.variant && player.days_since_dj_unlocked() > 1 && isPast(player.last_dj_play(), 2) &&
           isPast((player.*kind.lastRedirect)(), 1);
}

bool RedirectToJourney(JourneyRedirect trigger) {
    const RedirectKind& kind = redirectKinds[int(trigger)];
    const int variant = GetExperimentVariant(ExperimentNames::AggressiveDjRedirect01);
    if (!GameState::Player || !ShouldRedirectToJourney(GameState::Player->record, variant, trigger, GameTime::Now()) ||
        !Feature::IsUnlocked(game::KnownETs::FeatureDuelJourney) || !game::FeatureHooks::IsDuelJourneyActive() ||
        !HomeEntries::Get().OpenFeature(game::KnownETs::FeatureDuelJourney, kind.source))
        return false;
    game::SetDJForceDisplayTimerCommand timerCommand;
    (timerCommand.*kind.markRedirect)(true);
    WrapErrors(Enqueue(game::Command(std::move(timerCommand))));
    return true;
}

} // namespace client
