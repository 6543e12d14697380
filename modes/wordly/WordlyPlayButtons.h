#pragma once

#include "modes/wordly/WordlyManager.h"
#include "platform/draw/Text.h"
#include "platform/scene/Description.h"

namespace client {

// Ways to begin a board that is not free. Once paid for, it stays open: the word counts as begun. Each answers whether
// the player may play it now.
platform::Task<bool> BuyBoard(NextWordlyBoard board);
platform::Task<bool> WatchForBoard(NextWordlyBoard board);

/// Begins the next board: at once, or for a video or coins, as far as there is such a way.
class WordlyPlayButtons : public platform::Component {
public:
    static void Describe(platform::Description& d);
    void Show(NextWordlyBoard board, std::function<void()> onBegin);

private:
    void OnPlayClicked() { onBegin(); }
    void OnPlayCoinsClicked() { WrapErrors(Begin(&BuyBoard)); }
    void OnPlayRVClicked() { WrapErrors(Begin(&WatchForBoard)); }
    platform::Task<void> Begin(platform::Task<bool> (*pay)(NextWordlyBoard));

    platform::Ref<platform::Node> PlayButton, PlayButtonRv, PlayButtonCoins;
    platform::Ref<platform::Text> PlayButtonCoinsText;
    NextWordlyBoard next;
    std::function<void()> onBegin;
    bool isClicking = false;
};

} // namespace client
