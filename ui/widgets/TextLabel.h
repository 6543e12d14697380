#pragma once

#include "platform/core/Task.h"
#include "platform/draw/Text.h"

namespace client {

/// The `<Text>` of all game layouts. It can show a cosmetic name style.
class TextLabel : public platform::Text {
public:
    static void Describe(platform::Description& d);

    /// Applies a name style, by its content id; 0 removes it.
    void UseCosmeticName(int cosmeticEtid);
    /// Removes the name style.
    void ResetFont();

    /// Restarts the letter animation of labels that have one.
    virtual void TriggerAnimIfRelevant() {}

    /// Returns the local player's name style, 0 for none. Set by the feature that sells them.
    static inline std::function<int()> UsingCosmeticNameEtid;

private:
    void OnEnabled() override;

    bool UsePlayerCosmeticNameStyle = false; // shows the local player's own name
    int usingCosmeticName = 0;
    platform::TextStyle originalStyle; // the original, while a name style is applied
    platform::Colour originalColour;
};

} // namespace client
