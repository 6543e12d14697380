#pragma once

#include "match/turn/BoardPart.h"

namespace client {

class QuibbletsPlaceableLetter;
enum class HelpPayment;

/// Offers before a turn ends, each at most once per turn.
class TurnOffers : public BoardPart {
public:
    /// Offers more time for the turn. Returns whether the player has accepted it.
    platform::Task<bool> OfferMoreTime();
    /// Returns whether the player has accepted a second chance, so that the turn continues.
    platform::Task<bool> TrySecondChancePowerUp();

    /// The player pays before the turn is stored.
    platform::Task<void> OfferPointsMultiplier();
    /// Returns the extra points that the wheel adds to `points`.
    static int ExtraPoints(int points);
    /// Call this only when the service has stored the turn. Otherwise the player would lose the paid multiplier.
    static void ClearExtraPoints();

    static void Describe(platform::Description&) {}

private:
    using Letters = std::vector<platform::Ref<QuibbletsPlaceableLetter>>;
    Letters FindWrongLetters() const;
    platform::Task<HelpPayment> OfferSecondChance(int wrongLetterCount);
    /// Shows where letters were wrong, and brings them back into the tray.
    platform::Task<void> ReturnWrongLetters(Letters wrongLetters);
    bool ShouldShowPointsMulti(int totalScore) const;
    /// Returns how many more seconds to offer. In an experiment, the player first wins this number on a wheel.
    platform::Task<int> ChooseSeconds() const;
};

} // namespace client
