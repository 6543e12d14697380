#pragma once

#include "modes/wordly/WordlyManager.h"
#include "platform/draw/Text.h"
#include "platform/scene/Description.h"
#include "ui/widgets/StateSwitch.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// The daily word's entry at home. The card and the row differ only in their layout.
class WordlyLobbyItem : public platform::Component {
public:
    static void Describe(platform::Description& d);

private:
    void OnEnabled() override { WrapErrors(Setup()); }
    platform::Task<void> Setup();
    /// Shows the word as playable, won or lost, and the time until the next one.
    void Render(const NextWordlyBoard& nextBoard);
    void OnClicked() { WrapErrors(PlayClickedAsync()); }
    platform::Task<void> PlayClickedAsync();

    platform::Ref<StateSwitch> UnlockedStateSwitch, RvButtonSwitch;
    platform::Ref<platform::Node> HardMode, StreakContainer;
    platform::Ref<platform::Text> StreakText;
    platform::Ref<TimeLeftLabel> TimerText;
    std::string source; // the caller, for analytics
    bool isClicking = false;
};

/// Opens the next word or, in the leaderboard variant, the leaderboard screen.
platform::Task<void> EnterWordly(std::string source);
/// Opens the board in the home scene. `source` names the caller for analytics.
platform::Task<void> BeginWordlyGame(int gameBoardEtid, std::string source, bool isProgressionQuest = false);

} // namespace client
