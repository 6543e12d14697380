#pragma once

#include "modes/wordly/WordlyManager.h"
#include "platform/draw/Text.h"
#include "platform/scene/Description.h"
#include "ui/Payment.h"

namespace client {

using KnownLetters = std::map<std::string, game::WordlyLetterState>;

// Three ways to help a player with his word. Each is one of those he owns, or costs coins: twice as many on a hard
// board.

/// What the power-up would do now, drawn by lot; empty when there is nothing left for it to do.
std::vector<game::PlayerCommand> WordlyPowerUpEffect(int powerUpEtid, const WordlyActiveBoardWord& word,
                                                     const KnownLetters& known, const std::vector<std::string>& keys);
/// One of those that the player owns, else coins; none when it is not sold.
std::optional<ResourcePrice> WordlyPowerUpPrice(int powerUpEtid, int boardEtid);

/// A button that shows how many the player has, or what one costs.
struct WordlyPowerUpButton {
    platform::Ref<platform::Text> amountText;
    platform::Ref<platform::Node> coinIcon;
    void Show(int powerUpEtid, int boardEtid) const;
    static void Describe(platform::Description& d) {
        d.Bind<&WordlyPowerUpButton::amountText, &WordlyPowerUpButton::coinIcon>();
    }
};

} // namespace client
