#pragma once

#include "modes/wordly/WordlyManager.h"
#include "platform/draw/Text.h"
#include "platform/scene/Description.h"
#include "ui/widgets/StateSwitch.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// The daily word's entry on the home screen. Used for both the card and the row in the match list, which differ only
/// in their layout.
class WordlyLobbyItem : public platform::Component {
public:
    static void Describe(platform::Description& d);

private:
    void OnEnabled() override { WrapErrors(Setup()); }
    platform::Task<void> Setup();
    /// Shows whether the word can be played, was found or was not found, and the time until the next word.
    void Render(const NextWordlyBoard& nextBoard);
    void OnClicked() { WrapErrors(PlayClickedAsync()); }
    platform::Task<void> PlayClickedAsync();

    platform::Ref<StateSwitch> UnlockedStateSwitch, RvButtonSwitch;
    platform::Ref<platform::Node> HardMode, StreakContainer;
    platform::Ref<platform::Text> StreakText;
    platform::Ref<TimeLeftLabel> TimerText;
    std::string source; // name of this entry, for analytics
    bool isClicking = false;
};

platform::Task<void> EnterWordly(std::string source);
/// Opens a board. `source` names the caller for analytics.
platform::Task<void> BeginWordlyGame(int gameBoardEtid, std::string source, bool isProgressionQuest = false);

} // namespace client
