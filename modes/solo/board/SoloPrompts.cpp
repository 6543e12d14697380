#include "modes/solo/board/SoloPrompts.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "content/ContentDates.h"
#include "modes/solo/dialogs/SoloGamePromptPowerupDialog.h"
#include "modes/solo/rules/SoloCommands.h"
#include "state/FeatureHooks.h"
#include "state/ISimulationManager.h"
#include "state/Purchases.h"
#include "state/PuzzleDates.h"
#include "state/Resources.h"
#include "state/Tuning.h"
#include "ui/UIManager.h"

namespace client {

using game::FeatureHooks;
using platform::Seconds;
using platform::Task;

namespace {

const game::SoloGameTuning& SoloTuning() { return game::Tuning(*GameState::Player).solo_tuning(); }
Seconds Now() { return platform::MainLoop::Get().RealTime(); }

/// Returns the idle time after which the player is offered letters; nullopt if there is no further offer. `prompts` is
/// the number of earlier offers on this board.
std::optional<Seconds> HintPromptCooldown(int prompts) {
    const auto& cooldowns = SoloTuning().prompt_free_letters_cooldown_seconds();
    const int cooldown = cooldowns.empty() ? 0 : cooldowns[std::min(prompts, cooldowns.size() - 1)];
    return cooldown > 0 ? std::optional(Seconds(cooldown)) : std::nullopt;
}

int LettersPowerupEtid() {
    for (const int etid : SoloTuning().powerup_etids())
        if (etid == KnownETs::SoloPowerupRevealLetters5 || etid == KnownETs::SoloPowerupRevealLetters10) return etid;
    return 0;
}

} // namespace

void SoloPrompts::Init(SoloGridGame& board, SoloPowerups& newPowerups) {
    platform::Object* const taskOwners[] = {this};
    CancelTasks(taskOwners);
    grid = board;
    powerups = newPowerups;
    numHintPrompts = 0;
    hasPromptedSeeWrong = false;
    ResetHintPromptTimer();
}

void SoloPrompts::ResetHintPromptTimer() { idleSince = Now(); }

void SoloPrompts::OnUpdate() {
    const auto cooldown = HintPromptCooldown(numHintPrompts);
    const int etid = LettersPowerupEtid();
    if (!cooldown || etid == 0 || Now() - idleSince < *cooldown || powerups->IsProcessingInput()) return;
    ResetHintPromptTimer();
    ++numHintPrompts;
    WrapErrors(OfferLetters(etid, PromptSource::InGame));
}

bool SoloPrompts::TryPromptSeeWrong() {
    const auto& board = grid->Board();
    if (hasPromptedSeeWrong || board.is_complete() || !game::IsFull(board) || game::IsRevealWrongActive(board) ||
        ServiceLocator::UI->IsDialogOpen())
        return false;
    hasPromptedSeeWrong = true;
    ResetHintPromptTimer();
    WrapErrors(SoloGamePromptPowerupDialog::Display(SoloGamePromptPowerupType::SeeWrong,
                                                    KnownETs::SoloPowerupRevealWrong, *powerups, "in_game"));
    return true;
}

Task<bool> SoloPrompts::OfferLetters(int etid, PromptSource source) {
    const bool isFree = source == PromptSource::InGame ||
                        game::GetTotalLifetimeSpendCents(GameState::Player->record) < 1 ||
                        game::GetResourceValue(*GameState::Player, etid, GameTime::Now()) > 0;
    const bool byVideo = isFree && FeatureHooks::IsRewardedVideoAvailable();
    using enum SoloGamePromptPowerupType;
    co_return co_await SoloGamePromptPowerupDialog::Display(byVideo ? FreeLettersW2E : FreeLettersCoin, etid, *powerups,
                                                            source == PromptSource::InGame ? "in_game" : "exit_game");
}

bool SoloPrompts::WasPromptedRecently() const {
    // The record stores only the day of the last offer, so the cooldown begins at the start of that day.
    constexpr auto cooldown = std::chrono::hours(12);
    if (Now() - idleSince < Seconds(10)) return true;
    const auto& solo = GameState::Player->record.solo_game_state();
    return solo.has_last_free_letters_rv_prompt() &&
           !game::IsOver(game::ToDateTime(solo.last_free_letters_rv_prompt()) + cooldown, cooldown,
                         GameTime::NowLocal());
}

Task<bool> SoloPrompts::OfferOnLeaving() {
    if (WasPromptedRecently()) co_return false;
    co_await Enqueue(game::CreateSoloGameFreeLettersPromptCommand());
    co_return co_await OfferLetters(KnownETs::SoloPowerupRevealLetters5, PromptSource::ExitGame);
}

} // namespace client
