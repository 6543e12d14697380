#pragma once

#include "modes/wordly/WordlyManager.h"
#include "platform/draw/Text.h"
#include "ui/widgets/CarouselScroller.h"

namespace client {

/// The lobby's card of the word of the day: play, or how it went and when the next word comes.
class WordlyCarouselItem : public CarouselScrollerItem {
public:
    static void Describe(platform::Description& d);

private:
    void OnEnabled() override { WrapErrors(Setup()); }
    void OnFrame() override;
    platform::Task<void> Setup();
    void Render();
    void OnClicked();

    platform::Ref<platform::Node> PlayButton, HardMode, StreakContainer;
    platform::Ref<platform::Text> StateText, StreakText;

    WordlyActiveBoardWord activeWord;
    bool isPlayable = false;
    platform::Seconds lastTick{0};
};

/// Opens the board in the home scene; the source says what led there.
platform::Task<void> BeginWordlyGame(int gameBoardEtid, std::string source);

} // namespace client
