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
    bool isProgressionQuest = false; // no rewards or offers here; the quest handles them
};

/// The screen for one word, from the first guess to the rewards.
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
    void Reject(platform::OpacityGroup& message);
    /// Shows a message briefly, replacing any other.
    void ShowMessage(platform::OpacityGroup& message);
    /// On hard boards, puts the letters already found into the next row.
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
    platform::Task<void> ActivePowerUp(int etid, bool isFree);
    /// Explains the power-up before its first use. Returns whether the player still wants it.
    platform::Task<bool> ExplainPowerUp(int etid);
    /// Names the letters that the power-up has just marked or removed.
    void ShowHelpMessage(int etid, const std::map<std::string, game::WordlyLetterState>& knownBefore);
    /// Shows everything that power-ups have revealed so far. `animate` flips the tile of a new letter.
    void ShowPowerUpEffects(bool animate);
    void OnHelpClicked();
    platform::Task<void> ExplainRules();

    /// `isRewardGranted` is set if the word was just found, and says whether the daily reward was granted.
    platform::Task<void> GameOver(std::optional<bool> isRewardGranted = {});
    platform::Task<bool> OfferGuess();
    platform::Task<void> Celebrate(bool isRewarded);
    /// Offers another board. Returns whether the player continues; `args` then holds that board.
    platform::Task<bool> OfferBoard(bool isFound);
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
