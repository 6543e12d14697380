#pragma once

#include "modes/wordly/WordlyManager.h"
#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

class WordlyPurchaseGuessPopup : public AnswerDialog<bool> {
public:
    /// Offers another guess for coins or a video. Returns whether the player has received it.
    static platform::Task<bool> Display(WordlyActiveBoardWord word);
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void OnPurchaseGuessCoins() { WrapErrors(BuyGuess()); }
    void OnPurchaseGuessRv() { WrapErrors(WatchVideoForGuess()); }
    void OnAdButton() { WrapErrors(WatchVideoForCoins()); }
    platform::Task<void> BuyGuess();
    platform::Task<void> WatchVideoForGuess();
    platform::Task<void> WatchVideoForCoins();

    platform::Ref<StateSwitch> rvSwitch;
    platform::Ref<platform::Node> rvContainer;
    platform::Ref<platform::Text> costText, rvCoinRewardText;
    bool isBusy = false;
};

} // namespace client
