#pragma once

#include "modes/wordly/WordlyManager.h"
#include "platform/draw/Text.h"
#include "platform/scene/Description.h"
#include "ui/widgets/StateSwitch.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// The way from home to the word of the day: a card and a row, which differ in their layout only.
class WordlyLobbyItem : public platform::Component {
public:
    static void Describe(platform::Description& d);

private:
    void OnEnabled() override { WrapErrors(Setup()); }
    platform::Task<void> Setup();
    /// Playable, won or lost, with the time until there is another word.
    void Render(const NextWordlyBoard& shown);
    void OnClicked() { WrapErrors(PlayClickedAsync()); }
    platform::Task<void> PlayClickedAsync();

    platform::Ref<StateSwitch> UnlockedStateSwitch, RvButtonSwitch;
    platform::Ref<platform::Node> HardMode, StreakContainer;
    platform::Ref<platform::Text> StreakText;
    platform::Ref<TimeLeftLabel> TimerText;
    std::string source; // what led to the game, for analytics
    bool isClicking = false;
};

/// Where home leads: to the next word, or to the ranking where players compete.
platform::Task<void> EnterWordly(std::string source);
/// Opens the board in the home scene; the source says what led there.
platform::Task<void> BeginWordlyGame(int gameBoardEtid, std::string source, bool isProgressionQuest = false);

} // namespace client
