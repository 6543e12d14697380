#pragma once

#include "match/turn/BoardPart.h"

namespace client {

class QuibbletsPlaceableLetter;
enum class HelpPayment;

/// Shows offers to the player before a turn ends, such as more time. Each offer appears at most once per turn.
class TurnOffers : public BoardPart {
public:
    /// Offers more time for the turn. Returns whether the player has accepted it.
    platform::Task<bool> OfferMoreTime();
    /// Offers a second chance if letters are in wrong cells. Returns whether the player has accepted; the turn then
    /// continues.
    platform::Task<bool> TrySecondChancePowerUp();

    /// Offers a wheel that multiplies the points of the turn. Does nothing if the player already has a multiplier, or
    /// if no offer is due.
    platform::Task<void> OfferPointsMultiplier();
    /// Returns the extra points that a turn with `points` gets from the player's points multiplier; 0 if the player has
    /// none.
    static int ExtraPoints(int points);
    /// Deletes the multiplier that the player has paid for. Call this only after the service has stored the turn.
    static void ClearExtraPoints();

    static void Describe(platform::Description&) {}

private:
    using Letters = std::vector<platform::Ref<QuibbletsPlaceableLetter>>;
    Letters FindWrongLetters() const;
    platform::Task<HelpPayment> OfferSecondChance(int wrongLetterCount);
    /// Marks the cells with wrong letters, gives the player more time, and returns these letters to the tray.
    platform::Task<void> ReturnWrongLetters(Letters wrongLetters);
    bool ShouldShowPointsMulti(int totalScore) const;
    /// Returns how many more seconds to offer. In an experiment, the player first wins this number on a wheel.
    platform::Task<int> ChooseSeconds() const;
};

} // namespace client
