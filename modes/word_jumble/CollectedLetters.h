#pragma once

#include "modes/word_jumble/WordJumbleLetterItem.h"
#include "platform/scene/Canvas.h"

namespace client {

/// The letters that the week's words have given for the phrase. On Sunday those that were missed are for sale.
class CollectedLetters : public platform::Component {
public:
    static void Describe(platform::Description& d);

    /// As the player's record has them now; nothing is offered any more.
    void Render();
    /// These stand in the phrase by now: theirs are pale.
    void ShowUsed(std::string letters);
    void CloseOffer();
    /// Where those of a round lie.
    std::vector<platform::Node*> TilesOf(int round) const;

private:
    void Offer(int place);
    void OnRevealMissedClicked() { WrapErrors(Reveal()); }
    platform::Task<void> Reveal();

    platform::Ref<WordJumbleAnswer> tiles;
    platform::Ref<platform::OpacityGroup> purchaseMissingLetterContainer;
    platform::Ref<platform::Text> makePhraseLabel, purchaseMissingLetterLabel, revealCostLabel;
    std::string used; // letters that stand in the phrase
    int selectedMissedLetterIndex = -1;
};

} // namespace client
