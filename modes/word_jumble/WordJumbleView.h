#pragma once

#include "modes/word_jumble/CollectedLetters.h"
#include "ui/keyboard/WordlyKeyboard.h"
#include "ui/Payment.h"
#include "ui/ScreenView.h"
#include "ui/widgets/ResourceWidget.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// The round that the player has begun: a word that a picture tells, or on Sunday the phrase of the week's letters.
/// Whatever he types is kept at once.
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
    /// The day's letters fly to those of the week; after the phrase there is a chest.
    platform::Task<void> Claim();
    platform::Task<void> FlyLetters();
    /// When the next word comes; the way to it when that is there already.
    void ShowNextRound();
    void OnNextClicked() { WrapErrors(GoOn()); }
    platform::Task<void> GoOn();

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
    std::vector<game::Grant> rewards; // of the phrase, until they were shown
};

} // namespace client
