#pragma once

#include "match/powerups/MatchPowerUpBar.h"
#include "modes/PlayClock.h"
#include "modes/wordly/WordlyGameBoard.h"
#include "modes/wordly/WordlyManager.h"
#include "ui/keyboard/WordlyKeyboard.h"
#include "ui/ScreenView.h"
#include "ui/widgets/CheerOverlay.h"
#include "ui/widgets/ResourceWidget.h"

namespace client {

struct WordlyGameScreenArguments : BaseScreenViewParams {
    int gameBoardEtid = 0;
    /// True for a level of the quest; the quest then grants the rewards, and this screen makes no offers.
    bool isProgressionQuest = false;
};

/// The screen on which the player guesses a word.
class WordlyGameScreen : public ScreenView, PowerUpOwner {
public:
    static void Describe(platform::Description& d);

    platform::Task<void> OnAboutToShow(std::shared_ptr<BaseScreenViewParams> parameters) override;
    void OnShown(bool back) override;
    void OnHidding(bool back) override;
    bool IsProcessingInput() const override { return InputDisabled; }
    bool OnEscapePressed() override;

private:
    void OnPaused(bool paused) override;
    void OnQuitting() override { clock.Stop(PlayClock::NotShown); }
    void RecordPlayTime(bool begins) const;
    platform::Task<void> Setup();
    void RestoreBoard();
    platform::Task<void> Begin();
    void Back() override;
    void OnKeyLetter(const std::string& letter);
    void OnKeyDelete();
    platform::Task<void> SubmitWord();
    void RejectGuess(platform::OpacityGroup& message);
    /// Shows one of the messages for a short time, and hides the others.
    void ShowMessage(platform::OpacityGroup& message);
    /// On a board whose rules require reusing letters, enters the correctly placed letters of the last guess into the
    /// next row.
    void LockInCorrectLetters();

    // --- Power-ups
    std::vector<int> PowerUps() const override;
    bool AcceptsInput() const override { return !InputDisabled; }
    bool CanUsePowerUp(int etid) const override;
    int PowerUpPrice(int etid, int coins) const override;
    void UsePowerUp(int etid, bool isFree) override { WrapErrors(ActivePowerUp(etid, isFree)); }
    std::shared_ptr<void> PauseClock() override {
        return std::make_shared<PlayClock::ScopedStop>(clock, PlayClock::Video);
    }
    std::string VideoSource() const override { return "wordly_"; }
    /// Charges the price of the power-up unless `isFree` is true, then activates it.
    platform::Task<void> ActivePowerUp(int etid, bool isFree);
    /// Explains the power-up before the player uses it for the first time. Returns whether the player still wants to
    /// use it.
    platform::Task<bool> ExplainPowerUp(int etid);
    /// Tells the player which letters the power-up has removed, or marked as occurring in the word. These are the
    /// letters whose state is known now but is missing in `knownBefore`.
    void ShowHelpMessage(int etid, const std::map<std::string, game::WordlyLetterState>& knownBefore);
    /// Updates the board and the keyboard with all letters that power-ups have revealed. If `animate` is true, flips
    /// the tile of a new letter.
    void ShowPowerUpEffects(bool animate);
    void OnHelpClicked();
    platform::Task<void> ExplainRules();

    /// Ends the game, unless the player accepts an extra guess. If the caller has already called
    /// WordlyManager::FinishBoard, `isRewardGranted` is its result. Otherwise this function calls it.
    platform::Task<void> GameOver(std::optional<bool> isRewardGranted = {});
    platform::Task<bool> OfferGuess();
    platform::Task<void> Celebrate(bool isRewarded);
    /// Offers another word. If the player accepts, returns true, and `args` refers to the board of that word.
    platform::Task<bool> OfferNextBoard(bool isFound);
    platform::Task<void> OfferStreak();
    void ReportAndClose(const char* result);

    void UpdateKeyboardStates(const std::string& word, const game::WordlyLetterStates& states);

    platform::Ref<ResourceWidget> CoinWidget;
    platform::Ref<WordlyGameBoard> gameBoard;
    platform::Ref<WordlyKeyboard> keyboard;
    platform::Ref<CheerOverlay> celebrationOverlay;
    platform::Ref<platform::Node> HardMode;
    platform::Ref<platform::OpacityGroup> tools, invalidWordMessage, invalidReuseMessage, helpMessage;
    platform::Ref<platform::Text> helpText;
    platform::Ref<MatchPowerUpBar> powerUpBar;

    WordlyGameScreenArguments args;
    WordlyActiveBoardWord activeWord;
    std::map<std::string, game::WordlyLetterState> keyboardLetterStates;
    bool InputDisabled = false;
    PlayClock clock{[this] { RecordPlayTime(true); }, [this] { RecordPlayTime(false); }};
};

} // namespace client
