#pragma once

#include "match/lobby/MatchOpener.h"

namespace client {

class QuibbletsGameboard;
enum class MatchExit;

/// The home scene's screen with the board on it.
class MatchView : public ScreenView {
public:
    /// The id of a new match against the computer, which may make room for itself by taking another's place. Empty when
    /// there is no board for it, which the player has then been told. Without a difficulty it has the player's own.
    static platform::Task<std::string> BeginMatch(std::string source, std::string rematchOf = {},
                                                  std::string difficulty = {});

    void Init(BaseScene& scene, std::string id) override;
    platform::Task<void> OnAboutToShow(std::shared_ptr<BaseScreenViewParams> parameters) override;
    void OnShowing(bool back) override;
    void OnShown(bool back) override;
    void OnHidding(bool back) override;
    bool OnEscapePressed() override;
    /// Home, wherever the match was opened from.
    void Back() override;

    static void Describe(platform::Description& d);

private:
    void Render(StartedMatchResult match);
    platform::Task<void> PlayOn(MatchExit exit);
    /// What may come up between two screens comes before the slide.
    platform::Task<void> GoHome();

    platform::Ref<QuibbletsGameboard> Gameboard;
    bool isPlaying = false, showChat = false;
};

} // namespace client
