#pragma once

#include "match/turn/BoardPart.h"

namespace client {

/// What is offered before a turn ends: more time when there is none left, and another try when letters are wrong. Each
/// comes once in a turn. While the player decides, his time stands still.
class TurnOffers : public BoardPart {
public:
    /// Whether he has bought some.
    platform::Task<bool> OfferMoreTime();
    /// Whether he plays on: the wrong letters are shown, and lie in the tray again.
    platform::Task<bool> TrySecondChancePowerUp();

    static void Describe(platform::Description&) {}
};

} // namespace client
