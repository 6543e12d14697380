#pragma once

#include "match/turn/BoardPart.h"

namespace client {

class QuibbletsPlaceableLetter;
enum class HelpPayment;

/// What is offered before a turn ends: more time when there is none left, and another try when letters are wrong. Each
/// comes once in a turn. While the player decides, his time stands still.
class TurnOffers : public BoardPart {
public:
    /// Whether he has bought some.
    platform::Task<bool> OfferMoreTime();
    /// Whether he plays on: the wrong letters are shown, and lie in the tray again.
    platform::Task<bool> TrySecondChancePowerUp();

    /// An experiment: the points of the turn that ends now, times what a wheel shows. Paid before the turn is stored.
    platform::Task<void> OfferPointsMultiplier();
    /// What that brings on top of so many points.
    static int ExtraPoints(int points);
    /// The turn that has them is stored.
    static void ForgetExtraPoints();

    static void Describe(platform::Description&) {}

private:
    using Letters = std::vector<platform::Ref<QuibbletsPlaceableLetter>>;
    Letters FindWrongLetters() const;
    platform::Task<HelpPayment> OfferSecondChance(int wrongLetters);
    /// Shows where letters were wrong, and brings them back into the tray.
    platform::Task<void> TakeBack(Letters wrong);
    bool ShouldShowPointsMulti(int totalScore) const;
    /// An experiment lets a wheel choose how many there are to have.
    platform::Task<int> ChooseSeconds() const;
};

} // namespace client
