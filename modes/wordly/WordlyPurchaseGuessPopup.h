#pragma once

#include "modes/wordly/WordlyManager.h"
#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// The last guess was wrong: offers one more, below the board, which stays in sight. The first one may come with a
/// video.
class WordlyPurchaseGuessPopup : public AnswerDialog<bool> {
public:
    /// Whether the player has got another guess.
    static platform::Task<bool> Display(WordlyActiveBoardWord word);
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void OnPurchaseGuessCoins() { WrapErrors(BuyGuess()); }
    void OnPurchaseGuessRv() { WrapErrors(WatchForGuess()); }
    void OnAdButton() { WrapErrors(WatchForCoins()); }
    platform::Task<void> BuyGuess();
    platform::Task<void> WatchForGuess();
    platform::Task<void> WatchForCoins();

    platform::Ref<StateSwitch> rvSwitch;
    platform::Ref<platform::Node> rvContainer;
    platform::Ref<platform::Text> costText, rvCoinRewardText;
    bool isBusy = false;
};

} // namespace client
