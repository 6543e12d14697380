#include "match/flow/TurnPrompts.h"

#include "analytics/Stats.h"
#include "app/ExperimentNames.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "content/KnownETs.h"
#include "match/board/BoardButtons.h"
#include "match/board/MatchTimer.h"
#include "match/guides/TutorialDialogs.h"
#include "match/powerups/BoardPowerUps.h"
#include "match/waiting/MatchEmojis.h"
#include "state/experiments/ExperimentManager.h"
#include "state/FeatureHooks.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/PlayerNames.h"
#include "ui/Loc.h"
#include "ui/places/HomeEntries.h"
#include "ui/places/Pace.h"

namespace client {

static constexpr auto emojiFlag = "emoji_prompt_seen";

void TurnPrompts::Describe(platform::Description& d) { d.Bind<&TurnPrompts::featurePrompt>(); }

void TurnPrompts::OnCreated() {
    Model().changed.Add(*this, [this] {
        if (Model().Phase() == MatchPhase::Playing || !featurePrompt->node->IsActive()) return;
        CancelTasks(std::array<platform::Object*, 1>{this}); // the player left, or the match ended, during a prompt
        featurePrompt->node->SetActive(false);
    });
}

std::vector<TurnPrompts::Prompt> TurnPrompts::FindDuePrompts() const {
    const auto isOnlyFollowUpEnabled = [](ExperimentName original, ExperimentName followUp) {
        return GetExperimentVariant(original) == 0 && GetExperimentVariant(followUp) >= 1;
    };
    std::vector<Prompt> prompts;
    if (isOnlyFollowUpEnabled(ExperimentNames::DoneBtnReposition, ExperimentNames::DoneBtnReposition02))
        prompts.push_back(
            {"submit_button_prompt_seen", "prompt_submit_button", Part<BoardButtons>().GetSubmitButton()});
    if (isOnlyFollowUpEnabled(ExperimentNames::DirectRevealPowerup, ExperimentNames::DirectRevealPowerup02))
        prompts.push_back({"place_powerup_prompt_seen", "prompt_direct_reveal",
                           Part<BoardPowerUps>().Bar().ButtonOf(game::KnownETs::DirectRevealPowerup)});
    const auto& player = *GameState::Player;
    const bool hasNeverSentEmoji =
        !game::CheckFlag(player, game::Flag_SentEmoji) && player.record.turns_completed() >= 15;
    if (hasNeverSentEmoji || GetExperimentVariant(ExperimentNames::FeatureCosmeticEmojis) == 2)
        prompts.push_back({emojiFlag, "prompt_emoji", Part<MatchEmojis>().Bar().node});
    std::erase_if(prompts, [](const Prompt& prompt) {
        return !prompt.button || !prompt.button->IsActiveInTree() || game::CheckFlag(*GameState::Player, prompt.flag);
    });
    return prompts;
}

platform::Task<void> TurnPrompts::ShowDuePrompts() {
    co_await platform::NextFrame(); // if this turn has a lesson, it is running from the next frame on
    if (!GameState::Player || HomeEntries::Get().isTutorialRunning()) co_return;
    if (Model().Match().IsDuelMatch()) co_return; // do not keep the opponent waiting
    const std::string& difficulty = Model().Match().Difficulty;
    const bool isZoomUseful = difficulty != "Easy" && Model().State().history_size() < 2;
    // Large boards are hard to read without zooming, so the tip is shown even if the limit on prompts is used up.
    const bool isZoomNeeded = difficulty == "Hard";
    if (isZoomUseful && !game::FeatureHooks::AreTutorialsAndLimitsOff &&
        (isZoomNeeded || MayOpenPrompt(PromptKind::Tip)) && ZoomTutorialDialog::ShouldShow()) {
        const auto hold = Part<MatchTimer>().PauseClock();
        RecordPrompt(PromptKind::Tip);
        co_await ZoomTutorialDialog::Display();
    }
    for (const Prompt& prompt : FindDuePrompts()) {
        if (!MayOpenPrompt(PromptKind::Tip)) co_return;
        RecordPrompt(PromptKind::Tip);
        const auto hold = Part<MatchTimer>().PauseClock();
        if (prompt.flag == emojiFlag) Stats::Count(StatsAction::emoji_explanation);
        co_await featurePrompt->Show(prompt.button, Loc::alize(game::General, prompt.textKey));
        co_await Enqueue(game::CreateSetFlagCommand(prompt.flag, 1));
        if (prompt.flag == emojiFlag) Part<MatchEmojis>().Bar().ToggleList();
    }
}

} // namespace client
