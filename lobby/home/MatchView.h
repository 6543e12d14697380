#pragma once

#include "ui/ScreenView.h"

namespace client {

class QuibbletsGameboard;
enum class MatchExit;

struct MatchViewParams : BaseScreenViewParams {
    explicit MatchViewParams(std::string id) : MatchId(std::move(id)) {}
    std::string MatchId;
};

/// The home scene's screen with the board on it.
class MatchView : public ScreenView {
public:
    /// The id of a new match against the computer, which may make room for itself by taking another's place. Empty when
    /// there is no board for it, which the player has then been told.
    static platform::Task<std::string> BeginMatch(std::string source, std::string rematchOf = {});

    /// Whether there is such a match.
    static bool CanShow(const std::string& matchId);

    void Init(BaseScene& scene, std::string id) override;
    platform::Task<void> OnAboutToShow(std::shared_ptr<BaseScreenViewParams> parameters) override;
    void OnShowing(bool back) override;
    void OnShown(bool back) override;
    void OnHidding(bool back) override;
    bool OnEscapePressed() override;

    static void Describe(platform::Description& d);

private:
    void Render(const std::string& matchId);
    platform::Task<void> PlayOn(MatchExit exit);

    platform::Ref<QuibbletsGameboard> Gameboard;
    bool isPlaying = false;
};

} // namespace client
