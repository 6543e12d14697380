#include "match/practice/MiniMatchOverlay.h"

#include "app/GameState.h"
#include "app/SoundManager.h"
#include "app/util/Culture.h"
#include "match/practice/PracticeCommands.h"
#include "platform/core/ReentrancyGuard.h"
#include "state/ISimulationManager.h"
#include "state/Tuning.h"

namespace client {

using platform::Task;

void MiniMatchOverlay::Describe(platform::Description& d) {
    d.Bind<&MiniMatchOverlay::ClaimAmount, &MiniMatchOverlay::OnClaimClicked>();
}

Task<bool> MiniMatchOverlay::Display() {
    claimed = {};
    node->SetActive(true);
    PlayClip("MatchOver");
    const int coins = GameState::Player ? Tuning(*GameState::Player).mini_match_coin_reward() : 0;
    ClaimAmount->SetText(FormatNumber(coins));
    return claimed.Wait();
}

Task<void> MiniMatchOverlay::Claim() {
    const ReentrancyGuard guard(isBusy);
    if (!guard) co_return;
    co_await Enqueue(game::CreateCompleteMiniMatchCommand());
    node->SetActive(false);
    claimed.Resolve(true);
}

} // namespace client
