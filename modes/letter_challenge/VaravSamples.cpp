#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "modes/letter_challenge/VaravManager.h"
#include "modes/letter_challenge/VaravRules.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "ui/dialogs/HowToPlayDialog.h"
#include "ui/Sample.h"
#include "ui/UIManager.h"

namespace client {
namespace {

using platform::Task;

/// Opens today's challenge with `words` of its words entered and `hints` letters revealed.
Task<void> OpenChallenge(int words, int hints) {
    co_await ServiceLocator::UI->LoadScene(UIManager::HomeScene);
    auto& varav = *ServiceLocator::Varav;
    co_await varav.PlayDailyChallenge();
    if (words + hints == 0) co_return;
    ServiceLocator::UI->OnEscapePressed();
    for (int slot = 0; slot < words; ++slot)
        co_await Enqueue(
            game::CreateSubmitTurnVaravCommand(slot, GameState::Player->record.varav_state().current_words(slot)));
    for (int hint = 0; hint < hints; ++hint) co_await Enqueue(game::CreateHintVaravCommand(0));
    co_await varav.PlayDailyChallenge();
}

void UnlockVarav(game::LivePlayer& player) {
    game::IncTurnsCompletedForFeatures(player, 26); // enough turns to unlock the challenge
    player.record.mutable_flags()->insert({"VaravTutorialDialog_Seen", 1});
}
void UnlockTimedVarav(game::LivePlayer& player) {
    UnlockVarav(player);
    (*player.record.mutable_experiment_overrides())["varav"] = 2;
}

const Samples
    varavSamples("modes/letter_challenge",
                 {
                     {"VaravTutorialDialog", [] { return HowToPlayDialog::Display("UI/Varav/VaravTutorialDialog"); }},
                     {"VaravView", [] { return OpenChallenge(0, 0); }, &UnlockVarav},
                     {"VaravView-hints", [] { return OpenChallenge(3, 2); }, &UnlockVarav},
                     {"VaravView-timed", [] { return OpenChallenge(0, 0); }, &UnlockTimedVarav},
                 });

} // namespace
} // namespace client
