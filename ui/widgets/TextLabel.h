#pragma once

#include "platform/core/Task.h"
#include "platform/draw/Text.h"

namespace client {

/// Every `<Text>` of the game's layouts. It can put on the name style that a player has bought for his name.
class TextLabel : public platform::Text {
public:
    static void Describe(platform::Description& d);

    /// Puts on a name style, by its content id; 0 takes it off.
    void UseCosmeticName(int cosmeticEtid);
    /// Takes it off again.
    void ResetFont();

    /// Labels whose letters move begin anew; others stay as they are.
    virtual void TriggerAnimIfRelevant() {}

    /// The name style that the local player wears, 0 for none. Set by the feature that sells them.
    static inline std::function<int()> UsingCosmeticNameEtid;

private:
    void OnEnabled() override;

    bool UsePlayerCosmeticNameStyle = false; // shows the local player's own name
    int usingCosmeticName = 0;
    platform::TextStyle ownStyle; // while a name style is on
    platform::Colour ownColour;
};

} // namespace client
