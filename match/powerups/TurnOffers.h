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
    /// If the player has placed wrong letters, offers a second chance: the letters return to the tray, and the player
    /// gets more time. Returns whether the player has accepted, so that the turn continues.
    platform::Task<bool> TrySecondChancePowerUp();

    /// Only in an experiment: offers to multiply the points of the turn with a wheel. The player pays before the turn
    /// is stored.
    platform::Task<void> OfferPointsMultiplier();
    /// Returns the extra points that the wheel adds to `points`.
    static int ExtraPoints(int points);
    /// Ends the effect of the wheel. Call this only when the service has stored the turn. If it rejects the turn, the
    /// player keeps the multiplier, which is already paid, for the next attempt.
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
