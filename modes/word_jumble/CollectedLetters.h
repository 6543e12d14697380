#pragma once

#include "modes/word_jumble/WordJumbleLetterItem.h"
#include "platform/scene/Canvas.h"

namespace client {

/// Shows the letters that the player has collected: those from the week's solved words, and bought ones.
class CollectedLetters : public platform::Component {
public:
    static void Describe(platform::Description& d);

    /// Updates the letters from the player's record, and closes the offer to buy a letter.
    void Render();
    /// Dims the letters that the player has already used in the phrase.
    void DimUsedLetters(std::string letters);
    void CloseOffer();
    /// Returns the tiles of the letters that the word of `round` contributes.
    std::vector<platform::Node*> TilesOf(int round) const;

private:
    void OfferMissedLetter(int letterIndex);
    void OnRevealMissedClicked() { WrapErrors(BuyMissedLetter()); }
    platform::Task<void> BuyMissedLetter();

    platform::Ref<WordJumbleAnswer> tiles;
    platform::Ref<platform::OpacityGroup> purchaseMissingLetterContainer;
    platform::Ref<platform::Text> makePhraseLabel, purchaseMissingLetterLabel, revealCostLabel;
    std::string used; // the letters that the player has entered into the phrase
    int selectedMissedLetterIndex = -1;
};

} // namespace client
