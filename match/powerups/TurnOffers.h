#pragma once

#include "match/turn/BoardPart.h"

namespace client {

class QuibbletsPlaceableLetter;
enum class HelpPayment;

/// Offers before a turn ends: more time when the clock has run out, and a second chance when letters are wrong. Each
/// offer is made at most once per turn. The clock is paused while the player decides.
class TurnOffers : public BoardPart {
public:
    /// Offers more time for the turn. Returns whether the player has accepted it.
    platform::Task<bool> OfferMoreTime();
    /// Offers to bring wrong letters back into the tray. Returns whether the player continues the turn.
    platform::Task<bool> TrySecondChancePowerUp();

    /// Only in an experiment: offers to multiply the points of the turn with a wheel. The player pays before the turn
    /// is stored.
    platform::Task<void> OfferPointsMultiplier();
    /// Returns the extra points that the wheel adds to `points`.
    static int ExtraPoints(int points);
    /// Call when the turn with the extra points is stored.
    static void ClearExtraPoints();

    static void Describe(platform::Description&) {}

private:
    using Letters = std::vector<platform::Ref<QuibbletsPlaceableLetter>>;
    Letters FindWrongLetters() const;
    platform::Task<HelpPayment> OfferSecondChance(int wrongLetterCount);
    /// Shows where letters were wrong, and brings them back into the tray.
    platform::Task<void> ReturnWrongLetters(Letters wrongLetters);
    bool ShouldShowPointsMulti(int totalScore) const;
    /// Returns the number of seconds to offer. In an experiment a wheel chooses it.
    platform::Task<int> ChooseSeconds() const;
};

} // namespace client
