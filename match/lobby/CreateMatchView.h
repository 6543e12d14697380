#pragma once

#include "match/lobby/DifficultyWidget.h"
#include "ui/ScreenView.h"

namespace client {

/// The screen where the player starts a new match, and chooses the board size and the kind of opponent.
class CreateMatchView : public ScreenView {
public:
    static constexpr const char* ScreenId = "CreateMatch";

    void OnShowing(bool back) override;
    void OnShown(bool back) override;

    static void Describe(platform::Description& d);

private:
    void OnRandomMatchPressed();
    void OnFastMatchPressed();
    void OnDuelMatchPressed();
    void OnPlayWithFriendsClicked();
    void OnHighStakesClicked();
    void OnPracticeClicked();
    void OnFastTutorialClicked() { WrapErrors(ExplainAndOfferMode(false)); }
    void OnDuelTutorialClicked() { WrapErrors(ExplainAndOfferMode(true)); }
    /// Explains the mode in a dialog, and begins a match if the player accepts.
    platform::Task<void> ExplainAndOfferMode(bool isDuel);
    template <platform::DetachedTask<void> (*Begin)(BaseScene&)> void BeginIfInputEnabled();

    platform::Ref<DifficultyWidget> Difficulty;
    platform::Ref<platform::Node> FastMatchesOption, DuelMatchesOption, HighStakesOption;
    platform::Ref<platform::Text> stakesInfo;
};

} // namespace client
