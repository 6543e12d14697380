#pragma once

#include "match/lobby/MatchOpener.h"

namespace client {

class QuibbletsGameboard;
enum class MatchExit;

/// The screen that shows the board of a match.
class MatchView : public ScreenView {
public:
    /// Begins a practice match and returns its id. If no board is available, tells the player and returns an empty
    /// text.
    static platform::Task<std::string> BeginMatch(std::string source, std::string rematchOf = {},
                                                  std::string difficulty = {});

    void Init(BaseScene& scene, std::string id) override;
    platform::Task<void> OnAboutToShow(std::shared_ptr<BaseScreenViewParams> parameters) override;
    void OnShowing(bool back) override;
    void OnShown(bool back) override;
    void OnHidding(bool back) override;
    bool OnEscapePressed() override;
    /// Leaves the match. Opens the home screen, or for some types of matches the screen of their feature. In an
    /// experiment, may open the duel journey instead.
    void Back() override;

    static void Describe(platform::Description& d);

private:
    void Render(StartedMatchResult match);
    platform::Task<void> StartNextMatch(MatchExit exit);
    /// Shows an ad or another prompt if one is due, then opens the screen that follows the match.
    platform::Task<void> GoHome();

    platform::Ref<QuibbletsGameboard> Gameboard;
    bool isPlaying = false, showChat = false;
};

} // namespace client
