#pragma once

#include "match/powerups/MatchPowerUpBar.h"
#include "modes/PlayClock.h"
#include "modes/solo/board/ClueContainer.h"
#include "modes/solo/board/PinchZoomView.h"
#include "modes/solo/board/SoloGridGame.h"
#include "modes/solo/board/SoloPowerups.h"
#include "modes/solo/board/SoloPrompts.h"
#include "modes/solo/SoloGameHeader.h"
#include "modes/solo/SoloInterstitials.h"
#include "ui/keyboard/WordlyKeyboard.h"
#include "ui/ScreenView.h"

namespace client {

struct SoloGameScreenArguments : BaseScreenViewParams {
    SoloGameScreenArguments(game::SoloBoardId board, bool doPowerupUpsell, std::set<int> powerupsOfLastBoard = {})
        : Board(board), DoPowerupUpsell(doPowerupUpsell), PowerupsOfLastBoard(std::move(powerupsOfLastBoard)) {}

    game::SoloBoardId Board;
    bool DoPowerupUpsell; // whether to offer power-ups before the board begins
    std::set<int> PowerupsOfLastBoard;
};

/// The screen on which the player solves a solo board.
class SoloGameScreen : public ScreenView, public PowerUpOwner {
public:
    static void Describe(platform::Description& d);
    static inline platform::Task<bool> (*ConfirmLeavingQuest)() = []() -> platform::Task<bool> { co_return true; };

    platform::Task<void> OnAboutToShow(std::shared_ptr<BaseScreenViewParams> parameters) override;
    void OnShown(bool back) override;
    void OnHidding(bool back) override;
    bool IsProcessingInput() const override { return Powerups->IsProcessingInput(); }
    bool OnEscapePressed() override;

private:
    void OnFrame() override;
    void OnPaused(bool paused) override;
    void OnQuitting() override { clock.Stop(PlayClock::NotShown); }
    void RecordPlayTime(bool begins) const;

    void Setup();
    /// Places the power-ups beside the board on wide screens, which leaves more height for the board.
    void PlacePowerUps();
    void InitKeyboard();
    platform::Task<void> Begin();
    platform::Task<bool> OfferPowerups();
    std::vector<int> PowerUps() const override;
    bool AcceptsInput() const override { return !IsProcessingInput() && !GameGrid->Board().is_complete(); }
    void UsePowerUp(int etid, bool isFree) override;
    bool IsPowerUpActive(int etid) const override;
    std::shared_ptr<void> PauseClock() override {
        return std::make_shared<PlayClock::ScopedStop>(clock, PlayClock::Video);
    }
    std::string VideoSource() const override { return "solo_"; }
    void OnClueSelected(const game::QuibbletHint& hint);
    void OnHelpClicked();
    void OnSettingsClicked();
    void OnCoinsClicked();

    void ReportSolvedBoard();
    platform::Task<void> GameOver();
    void OnBackButtonClicked() { WrapErrors(Leave()); }
    platform::Task<void> Leave();
    void LogExit() const;
    /// Leaves the board: opens the monthly calendar, or returns to the previous screen.
    void Navigate();

    platform::Ref<SoloGameHeader> Header;
    platform::Ref<SoloGridGame> GameGrid;
    platform::Ref<PinchZoomView> ZoomView;
    platform::Ref<ClueContainer> Clue;
    std::vector<platform::Ref<WordlyKeyboard>> keyboards;
    platform::Ref<SoloPowerups> Powerups;
    platform::Ref<SoloPrompts> Prompts;
    platform::Ref<SoloInterstitials> Interstitials;
    platform::Ref<MatchPowerUpBar> PowerUpBar;
    platform::Ref<platform::Node> BoardArea, BesideBoard, BelowBoard;

    std::optional<SoloGameScreenArguments> arguments;
    PlayClock clock{[this] { RecordPlayTime(true); }, [this] { RecordPlayTime(false); }};
    bool isLeaving = false;
};

} // namespace client
