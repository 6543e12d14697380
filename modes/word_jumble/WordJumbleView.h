#pragma once

#include "modes/word_jumble/CollectedLetters.h"
#include "ui/keyboard/WordlyKeyboard.h"
#include "ui/Payment.h"
#include "ui/ScreenView.h"
#include "ui/widgets/ResourceWidget.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// The screen of one round: a word to guess from a picture or, on Sunday, a phrase made of the collected letters. Typed
/// letters are stored in the player's record, so that the player can leave the screen and continue later.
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
    /// After a word, animates how its letters join the collected ones. After the phrase, shows the reward and closes
    /// the screen.
    platform::Task<void> Claim();
    platform::Task<void> FlyLetters();
    /// Shows a button that starts the next round. If that round cannot be played yet, shows the time until it begins
    /// instead.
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
    int selectedLetterIndex = 0; // index of the tile that gets the next typed letter
    bool inputDisabled = false, canClaim = false;
    std::vector<game::Grant> rewards; // rewards that were granted but not shown yet
};

} // namespace client
