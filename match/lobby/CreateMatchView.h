#pragma once

#include "match/lobby/DifficultyWidget.h"
#include "match/lobby/MatchOpener.h"

namespace client {

/// Where new matches begin: how large the board is, and against whom.
class CreateMatchView : public ScreenView {
public:
    static constexpr const char* ScreenId = "CreateMatch";

    void OnShowing(bool back) override;

    static void Describe(platform::Description& d);

private:
    void OnRandomMatchPressed();
    void OnFastMatchPressed();
    void OnDuelMatchPressed();
    void OnPlayWithFriendsClicked();
    void OnHighStakesClicked();
    void OnPracticeClicked();

    platform::Ref<DifficultyWidget> Difficulty;
    platform::Ref<platform::Node> FastMatchesOption, DuelMatchesOption, HighStakesOption;
};

/// Begins the match and opens it; what goes wrong was told already.
platform::Errand<void> BeginAndOpen(BaseScene& scene, NewMatch wanted);

} // namespace client
