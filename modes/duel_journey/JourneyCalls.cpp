#include "modes/duel_journey/JourneyCalls.h"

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

struct Kind {
    int variant;        // experiment variant that uses this kind
    const char* source; // for analytics
    const google::protobuf::Timestamp& (game::Player::*last)() const;
    void (game::SetDJForceDisplayTimerCommand::*note)(bool);
};
using Stamp = game::SetDJForceDisplayTimerCommand;
const Kind kinds[] = {
    {1, "automatic_main_lobby", &game::Player::last_dj_load_redirect, &Stamp::set_set_app_load},
    {2, "automatic_main_back_from_game", &game::Player::last_dj_back_to_lobby_direct, &Stamp::set_set_back_to_lobby},
    {3, "automatic_next_turn", &game::Player::last_dj_nextmatch_redirect, &Stamp::set_set_next_match}};

} // namespace

bool IsCalledToJourney(const game::Player& player, int variant, JourneyCall insteadOf, platform::Time now) {
    const Kind& kind = kinds[int(insteadOf)];
    // An unset timestamp counts as long past.
    const auto isPast = [&](const google::protobuf::Timestamp& time, int days) {
        return now - game::ToTime(time) >= std::chrono::days(days);
    };
    return variant == kind.variant && player.days_since_dj_unlocked() > 1 && isPast(player.last_dj_play(), 2) &&
           isPast((player.*kind.last)(), 1);
}

bool CallToJourney(JourneyCall insteadOf) {
    const Kind& kind = kinds[int(insteadOf)];
    const int variant = GetExperimentVariant(ExperimentNames::AggressiveDjRedirect01);
    if (!GameState::Player || !IsCalledToJourney(GameState::Player->record, variant, insteadOf, GameTime::Now()) ||
        !Feature::IsUnlocked(game::KnownETs::FeatureDuelJourney) || !game::FeatureHooks::IsDuelJourneyActive() ||
        !HomeEntries::Get().Go(game::KnownETs::FeatureDuelJourney, kind.source))
        return false;
    game::SetDJForceDisplayTimerCommand called;
    (called.*kind.note)(true);
    WrapErrors(Enqueue(game::Command(std::move(called))));
    return true;
}

} // namespace client
