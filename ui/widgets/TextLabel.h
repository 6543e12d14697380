#pragma once

#include "platform/core/Task.h"
#include "platform/draw/Text.h"

namespace client {

/// The class behind `<Text>` in all layouts of the game. It can show a player's name in a cosmetic style.
class TextLabel : public platform::Text {
public:
    static void Describe(platform::Description& d);

    /// Applies a cosmetic name style. `cosmeticEtid` is the id of its content record; 0 removes the style.
    void UseCosmeticName(int cosmeticEtid);
    /// Removes the name style.
    void ResetFont();

    /// Starts the letter animation of an AnimatedTextLabel, unless it is one that starts automatically. Other labels
    /// have no animation.
    virtual void TriggerAnimIfRelevant() {}

private:
    void OnEnabled() override;

    /// Whether the label uses the local player's name style. Set it for labels that show this player's name.
    bool UsePlayerCosmeticNameStyle = false;
    int usingCosmeticName = 0;
    platform::TextStyle originalStyle; // the label's own style, stored while a name style is applied
    platform::Colour originalColour;
};

} // namespace client
