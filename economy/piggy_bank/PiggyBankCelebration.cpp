#include "economy/piggy_bank/PiggyBankCelebration.h"

#include "analytics/Stats.h"
#include "app/ExperimentNames.h"
#include "app/GameState.h"
#include "app/SoundManager.h"
#include "economy/piggy_bank/PiggyBankManager.h"
#include "platform/scene/Assets.h"
#include "platform/scene/Description.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Flags.h"

namespace client {

using platform::Task;

void PiggyBankCelebration::Describe(platform::Description& d) {
    d.Bind<&PiggyBankCelebration::amountLabel, &PiggyBankCelebration::pigAnimator>();
    d.Optional<&PiggyBankCelebration::OnAnimationFinished>(); // called by the animation clips
}

static bool CanPlayAnimation() {
    return GetExperimentVariant(ExperimentNames::FtueDetails) != 1 ||
           GetExperimentVariant(ExperimentNames::EndTurnSequence01) > 0 ||
           game::CheckFlag(*GameState::Player, "has_seen_piggy_tutorial");
}

Task<void> PiggyBankCelebration::Play(platform::Ref<platform::Node> parent, float speed) {
    const auto bank = PiggyBankManager::Bank();
    if (!parent || !bank || bank->Amount <= 0 || !CanPlayAnimation()) co_return;
    platform::Node* pig = platform::Assets::Get().Create("UI/PiggyBankCelebration", parent.Get());
    if (!pig) co_return;
    const platform::Ref pigRef(*pig);
    const int coins = bank->Content->amount_per_fill();
    pig->Get<PiggyBankCelebration>()->pigAnimator->speed = speed;
    co_await pig->Get<PiggyBankCelebration>()->Play(bank->Amount - coins < bank->Content->fill_amount(), coins);
    if (pigRef) Destroy(pigRef);
}

Task<void> PiggyBankCelebration::Play(bool hadRoom, int coins) {
    const char* clip = hadRoom ? "PiggyBankFill" : "PiggyBankFull";
    amountLabel->SetText(fmt::format("+{}", coins));
    pigAnimator->Play(clip);
    PlayClip(clip);
    Stats::Count(StatsAction::piggy_filling, {{StatsProp::full, hadRoom}});
    co_await finished.Wait();
}

} // namespace client
