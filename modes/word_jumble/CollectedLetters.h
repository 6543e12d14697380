#pragma once

#include "modes/word_jumble/WordJumbleLetterItem.h"
#include "platform/scene/Canvas.h"

namespace client {

/// Shows the letters that the week's words have given for the phrase. On Sunday, missed letters are for sale.
class CollectedLetters : public platform::Component {
public:
    static void Describe(platform::Description& d);

    /// Refreshes the letters from the player's record, and closes any offer.
    void Render();
    /// Dims the letters that are already used in the phrase.
    void DimUsedLetters(std::string letters);
    void CloseOffer();
    /// Returns the tiles of a round's letters.
    std::vector<platform::Node*> TilesOf(int round) const;

private:
    void OfferMissedLetter(int place);
    void OnRevealMissedClicked() { WrapErrors(BuyMissedLetter()); }
    platform::Task<void> BuyMissedLetter();

    platform::Ref<WordJumbleAnswer> tiles;
    platform::Ref<platform::OpacityGroup> purchaseMissingLetterContainer;
    platform::Ref<platform::Text> makePhraseLabel, purchaseMissingLetterLabel, revealCostLabel;
    std::string used; // letters that stand in the phrase
    int selectedMissedLetterIndex = -1;
};

} // namespace client
