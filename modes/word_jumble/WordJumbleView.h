#pragma once

#include "modes/word_jumble/CollectedLetters.h"
#include "ui/keyboard/WordlyKeyboard.h"
#include "ui/Payment.h"
#include "ui/ScreenView.h"
#include "ui/widgets/ResourceWidget.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// The screen of a round: a word for a picture or, on Sunday, a phrase of the week's letters. Each typed letter is
/// recorded at once.
class WordJumbleView : public ScreenView {
public:
    static void Describe(platform::Description& d);

    void Init(BaseScene& scene, std::string id) override;
    void OnShowing(bool back) override;
    void OnShown(bool back) override;

private:
    void Setup();
    void SetupNormalRound();
    void SetupPhraseRound();
    void UpdateButtons();
    const std::vector<platform::Ref<WordJumbleLetterItem>>& Tiles() const;

    void OnLetterEntered(const std::string& letter);
    void OnClear();
    void OnEnter();
    void SetLetter(int index, const std::string& letter);
    platform::Task<void> HandleWordEnteredCorrectly();
    platform::Task<void> HandleWordEnteredIncorrectly();

    void OnHelpClicked();
    void OnHintClicked() { WrapErrors(BuyHint()); }
    platform::Task<void> BuyHint();
    bool CanHint(int index) const;
    int GetNextHintIndex() const;
    void OnClaimClicked() { WrapErrors(Claim()); }
    /// Moves the word's letters to those of the week. After the phrase, opens a chest.
    platform::Task<void> Claim();
    platform::Task<void> FlyLetters();
    /// Shows the time until the next round, or a button if it has begun.
    void ShowNextRound();
    void OnNextClicked() { WrapErrors(StartNextRound()); }
    platform::Task<void> StartNextRound();

    platform::Ref<ResourceWidget> CoinWidget;
    platform::Ref<WordlyKeyboard> keyboard;
    platform::Ref<StateSwitch> stateSwitch, statusStateSwitch;
    platform::Ref<platform::Text> hintCostLabel, rewardLabel, phraseLabel, givenLabel;
    platform::Ref<platform::Image> hintIcon, phraseIcon;
    platform::Ref<platform::OpacityGroup> hintButton;
    platform::Ref<WordJumbleAnswer> letterTiles, phraseTiles;
    platform::Ref<CollectedLetters> collected;
    platform::Ref<TimeLeftLabel> nextRound;
    platform::Ref<platform::Node> playNext, rewardRow;

    std::string answer;
    int selectedLetterIndex = 0; // the tile to be filled next
    bool inputDisabled = false, canClaim = false;
    std::vector<game::Grant> rewards; // not yet shown
};

} // namespace client
