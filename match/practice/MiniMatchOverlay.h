#pragma once

#include "platform/draw/Text.h"
#include "platform/scene/Description.h"

namespace client {

/// Shown after a newcomer's very first match. Shows the coins that the player gets for it, until the player claims
/// them.
class MiniMatchOverlay : public platform::Component {
public:
    /// Shows the overlay, and completes when the player has claimed the coins.
    platform::Task<bool> Display();
    void OnClaimClicked() { WrapErrors(Claim()); }

    static void Describe(platform::Description& d);

private:
    platform::Task<void> Claim();

    platform::Ref<platform::Text> ClaimAmount;
    platform::Promise<bool> claimed;
    bool isBusy = false;
};

} // namespace client
