#pragma once

#include "match/lobby/DifficultyWidget.h"
#include "platform/widgets/Button.h"
#include "ui/ScreenView.h"

namespace client {

/// Lets the player choose the mode of a new match. Replaces CreateMatchView in an experiment.
class SelectGameModeView : public ScreenView {
public:
    static constexpr const char* ScreenId = "SelectGameMode";

    void OnShowing(bool back) override;

    static void Describe(platform::Description& d);

private:
    void UpdateChallengesGameModeButton();
    void UpdateLightningMatchText();
    /// Whether to show the "new" badge. It is shown for a week, which begins with the first call.
    bool UpdateNewBadgeTimer() const;

    void OnClassicSelected();
    void OnChallengesSelected();
    void OnLightningMatchSelected();
    void OnLightningMatchTutorialClicked() { WrapErrors(ExplainLightningMatch()); }
    /// Explains the mode in a dialog, and begins a match if the player accepts.
    platform::Task<void> ExplainLightningMatch();
    platform::DetachedTask<void> BeginDuelMatch();

    platform::Ref<DifficultyWidget> Difficulty;
    platform::Ref<platform::Button> challengesButton;
    platform::Ref<platform::Node> challengesDisabledState, lightningGameModeButton, lightningMatchNewBadge;
    platform::Ref<platform::Text> lightningMatchTitle, lightningMatchDescription;
    platform::Ref<StateSwitch> lightningMatchIconSwitch; // states: duel, fast
};

} // namespace client
