#pragma once

#include "modes/wordly/WordlyManager.h"
#include "platform/draw/Text.h"
#include "platform/scene/Description.h"

namespace client {

// Both functions let the player pay for the board, with coins or by watching a video. They return whether the player
// has paid.
platform::Task<bool> BuyBoard(NextWordlyBoard board);
platform::Task<bool> WatchVideoForBoard(NextWordlyBoard board);

/// The buttons that start the next board: for free, for a video, or for coins.
class WordlyPlayButtons : public platform::Component {
public:
    static void Describe(platform::Description& d);
    void Show(NextWordlyBoard board, std::function<void()> onBegin);

private:
    void OnPlayClicked() { onBegin(); }
    void OnPlayCoinsClicked() { WrapErrors(Begin(&BuyBoard)); }
    void OnPlayRVClicked() { WrapErrors(Begin(&WatchVideoForBoard)); }
    platform::Task<void> Begin(platform::Task<bool> (*pay)(NextWordlyBoard));

    platform::Ref<platform::Node> PlayButton, PlayButtonRv, PlayButtonCoins;
    platform::Ref<platform::Text> PlayButtonCoinsText;
    NextWordlyBoard next;
    std::function<void()> onBegin;
    bool isClicking = false;
};

} // namespace client
