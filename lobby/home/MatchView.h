#pragma once

#include "match/lobby/MatchOpener.h"

namespace client {

class QuibbletsGameboard;
enum class MatchExit;

/// The home scene's screen with the board on it.
class MatchView : public ScreenView {
public:
    /// Begins a match against the computer and returns its id. A rematch replaces the match `rematchOf`. If there is no
    /// board, tells the player and returns an empty id. An empty difficulty selects the player's own.
    static platform::Task<std::string> BeginMatch(std::string source, std::string rematchOf = {},
                                                  std::string difficulty = {});

    void Init(BaseScene& scene, std::string id) override;
    platform::Task<void> OnAboutToShow(std::shared_ptr<BaseScreenViewParams> parameters) override;
    void OnShowing(bool back) override;
    void OnShown(bool back) override;
    void OnHidding(bool back) override;
    bool OnEscapePressed() override;
    /// Returns to home, wherever the match was opened from.
    void Back() override;

    static void Describe(platform::Description& d);

private:
    void Render(StartedMatchResult match);
    platform::Task<void> StartNextMatch(MatchExit exit);
    /// Shows ads and other prompts that are due, then slides to home.
    platform::Task<void> GoHome();

    platform::Ref<QuibbletsGameboard> Gameboard;
    bool isPlaying = false, showChat = false;
};

} // namespace client
