#include "app/ServiceLocator.h"
#include "modes/brain_challenge/BrainRules.h"
#include "modes/themed_daily/ThemedDailyPuzzleManager.h"
#include "state/Flags.h"
#include "ui/Sample.h"
#include "ui/UIManager.h"

namespace client {
namespace {

platform::Task<void> OpenThemedMatch() {
    co_await ServiceLocator::UI->LoadScene(UIManager::HomeScene);
    co_await ServiceLocator::ThemedDailyPuzzleManager->Play();
}

void UnlockThemedDaily(game::LivePlayer& player) {
    game::IncTurnsCompletedForFeatures(player, 85);
    (*player.record.mutable_flags())[game::BrainStartSeenFlag] = 1;
}

const Samples themedDailySamples("modes/themed_daily", {{"ThemedMatch", &OpenThemedMatch, &UnlockThemedDaily}});

} // namespace
} // namespace client
