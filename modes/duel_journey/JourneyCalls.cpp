#include "modes/duel_journey/JourneyCalls.h"

#include "app/ExperimentNames.h"
#include "app/GameState.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Feature.h"
#include "state/ISimulationManager.h"
#include "ui/places/HomeEntries.h"

namespace game {

static PlayerCommandResult ExecuteCommand(const SetDJForceDisplayTimerCommand& command, CommandScope& scope) {
    Player& player = scope.player.record;
    const auto now = ToTimestamp(scope.now);
    if (command.set_play_clicked()) *player.mutable_last_dj_play() = now;
    if (command.set_app_load()) *player.mutable_last_dj_load_redirect() = now;
    if (command.set_next_match()) *player.mutable_last_dj_nextmatch_redirect() = now;
    if (command.set_back_to_lobby()) *player.mutable_last_dj_back_to_lobby_direct() = now;
    return OkResult();
}

void AddDuelJourneyCommands(CommandTable& commands) { commands.Add<SetDJForceDisplayTimerCommand>(); }

} // namespace game

namespace client {

bool IsCalledToJourney(const game::Player& player, int variant, JourneyCall insteadOf, platform::Time now) {
    const bool isHome = insteadOf == JourneyCall::Home;
    // A time that was never noted is long past.
    const auto isPast = [&](const google::protobuf::Timestamp& time, int days) {
        return now - game::ToTime(time) >= std::chrono::days(days);
    };
    return variant == (isHome ? 2 : 3) && player.days_since_dj_unlocked() > 1 && isPast(player.last_dj_play(), 2) &&
           isPast(isHome ? player.last_dj_back_to_lobby_direct() : player.last_dj_nextmatch_redirect(), 1);
}

bool CallToJourney(JourneyCall insteadOf) {
    const bool isHome = insteadOf == JourneyCall::Home;
    const int variant = GetExperimentVariant(ExperimentNames::AggressiveDjRedirect01);
    if (!GameState::Player || !IsCalledToJourney(GameState::Player->record, variant, insteadOf, GameTime::Now()) ||
        !Feature::IsUnlocked(game::KnownETs::FeatureDuelJourney) ||
        !HomeEntries::Get().Go(game::KnownETs::FeatureDuelJourney,
                               isHome ? "automatic_main_back_from_game" : "automatic_next_turn"))
        return false;
    game::SetDJForceDisplayTimerCommand called;
    called.set_set_back_to_lobby(isHome);
    called.set_set_next_match(!isHome);
    WrapErrors(Enqueue(game::Command(std::move(called))));
    return true;
}

} // namespace client
