#include "modes/solo/SoloGameScreen.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/ViewEventBus.h"
#include "content/KnownETs.h"
#include "match/powerups/PowerUps.h"
#include "modes/solo/dialogs/SoloGameHowToPlayDialog.h"
#include "modes/solo/dialogs/SoloGameOverDialog.h"
#include "modes/solo/dialogs/SoloGamePowerupUpsellDialog.h"
#include "modes/solo/journey/SoloJourneyView.h"
#include "modes/solo/rules/SoloCommands.h"
#include "modes/solo/rules/SoloTime.h"
#include "modes/solo/SoloModeManager.h"
#include "modes/solo/SoloStreak.h"
#include "state/Feature.h"
#include "state/FeatureHooks.h"
#include "state/ISimulationManager.h"
#include "state/PuzzleDates.h"
#include "state/Tuning.h"
#include "ui/BaseScene.h"
#include "ui/places/HomeEntries.h"
#include "ui/SafeSetExtensions.h"
#include "ui/UIManager.h"

#include <boost/algorithm/string/case_conv.hpp>

namespace client {

using game::FeatureHooks;
using platform::Task;

void SoloGameScreen::Describe(platform::Description& d) {
    ScreenView::Describe(d);
    d.Bind<&SoloGameScreen::Header, &SoloGameScreen::GameGrid, &SoloGameScreen::ZoomView, &SoloGameScreen::Clue,
           &SoloGameScreen::keyboards, &SoloGameScreen::Powerups, &SoloGameScreen::Prompts,
           &SoloGameScreen::Interstitials, &SoloGameScreen::PowerUpBar, &SoloGameScreen::BoardArea,
           &SoloGameScreen::BesideBoard, &SoloGameScreen::BelowBoard>();
    d.Bind<&SoloGameScreen::OnBackButtonClicked, &SoloGameScreen::OnHelpClicked, &SoloGameScreen::OnSettingsClicked,
           &SoloGameScreen::OnCoinsClicked>();
}

// --- Opening and closing

Task<void> SoloGameScreen::OnAboutToShow(std::shared_ptr<BaseScreenViewParams> parameters) {
    arguments = dynamic_cast<SoloGameScreenArguments&>(*parameters);
    Setup();
    co_return;
}

void SoloGameScreen::Setup() {
    PlacePowerUps();
    const auto gameOver = [this] { WrapErrors(GameOver()); };
    GameGrid->Init(arguments->Board, {.onClueSelected = [this](const auto& hint) { OnClueSelected(hint); },
                                      .onEdited =
                                          [this] {
                                              Prompts->ResetHintPromptTimer();
                                              Prompts->TryPromptSeeWrong();
                                          },
                                      .onSolved = [this] { ReportSolvedBoard(); },
                                      .onGameOver = gameOver});
    Powerups->Init(*GameGrid, gameOver);
    Prompts->Init(*GameGrid, *Powerups);
    Interstitials->Init(clock, [this] { return GameGrid->Board().is_complete(); });
    const auto& board = GameGrid->Board();
    Header->Init(board);
    PowerUpBar->Init(*this);
    const auto& zoomByDifficulty = game::Tuning(*GameState::Player).solo_tuning().zoom_level_per_difficulty();
    const auto zoom = zoomByDifficulty.find(board.difficulty());
    ZoomView->ResetZoom(true, zoom == zoomByDifficulty.end() ? 1 : zoom->second);
    Clue->Init({.onLeft = [this] { GameGrid->OnClueLeft(); },
                .onRight = [this] { GameGrid->OnClueRight(); },
                .onClueTapped = [this] { GameGrid->OnClueTapped(); }});
    InitKeyboard();
    // Selects a clue now, since the player may use a power-up for it before the board begins.
    GameGrid->SelectInitialClue();
}

void SoloGameScreen::InitKeyboard() {
    // Selects the keyboard for the board's language, which may differ from the game's language.
    const auto locale = GetLocale(GameGrid->Board());
    const auto matching = std::ranges::find_if(keyboards, [&](const auto& each) { return each->Locale() == locale; });
    const auto& keyboard = matching == keyboards.end() ? keyboards.front() : *matching;
    SafeSetActive(keyboards, false);
    SafeSetActive(keyboard, true);
    keyboard->Init({.onLetter = [this](const std::string& letter) { GameGrid->OnLetterPressed(letter); },
                    .onDelete = [this] { GameGrid->OnDeletePressed(); },
                    .onZoom = [this] { WrapErrors(ZoomView->ToggleZoom()); }});
    ZoomView->changed.Remove(*this);
    ZoomView->changed.Add(*this, [this, keyboard] { keyboard->SetZoomedIn(ZoomView->IsZoomedIn()); });
}

void SoloGameScreen::OnShown(bool back) {
    ScreenView::OnShown(back);
    Feature::MarkOpened(game::KnownETs::FeatureSoloMode);
    ServiceLocator::ViewEvents->On<game::IAPPurchaseViewEvent>(*this,
                                                               [this](const auto&) { Interstitials->SetNextAdTime(); });
    WrapErrors(Begin());
}

Task<void> SoloGameScreen::Begin() {
    if (!game::WouldKeepStreak(GameState::Player->record, GameGrid->Board(), GameTime::Now()) &&
        !co_await OfferSoloStreak() && arguments->Board.type == game::SoloBoard::Normal) {
        // The player has closed the offer to keep the streak without an answer. Leaves the board, so that the offer can
        // be made again.
        Navigate();
        co_return;
    }
    // This function also runs when the player returns from another screen, but power-ups are offered only once.
    if (std::exchange(arguments->DoPowerupUpsell, false) && !co_await OfferPowerups()) {
        Navigate();
        co_return;
    }
    if (!ServiceLocator::UI->IsDialogOpen() && !co_await FeatureHooks::RunTutorial(game::SoloGameScriptContext) &&
        GameGrid->Board().difficulty() == "Hard")
        co_await FeatureHooks::RunTutorial(game::SoloLargeGameScriptContext);
    if (!IsActive()) co_return; // the player left the screen during the tutorial
    clock.Resume(PlayClock::NotShown);
    Interstitials->SetNextAdTime();
    Prompts->ResetHintPromptTimer();
    Prompts->TryPromptSeeWrong(); // the player may have left the board full, but with mistakes
}

void SoloGameScreen::OnHidding(bool back) {
    clock.Stop(PlayClock::NotShown);
    // Stops listening to purchases. OnShown() starts it again.
    if (ServiceLocator::ViewEvents) ServiceLocator::ViewEvents->OffAll(*this);
    ScreenView::OnHidding(back);
}

void SoloGameScreen::OnPaused(bool paused) {
    paused ? clock.Stop(PlayClock::Pause) : clock.Resume(PlayClock::Pause);
    Prompts->ResetHintPromptTimer();
}

void SoloGameScreen::RecordPlayTime(bool begins) const {
    if (!GameState::Player || !game::FindSoloBoard(std::as_const(GameState::Player->record), arguments->Board)) return;
    const auto command = begins ? game::CreateSoloGameBeginTimerCommand : game::CreateSoloGameEndTimerCommand;
    WrapErrors(Enqueue(command(arguments->Board)));
}

void SoloGameScreen::PlacePowerUps() {
    constexpr float widthOfPhone = 1186;
    // If the screen is wider than a phone, the power-ups fit beside the board.
    const bool isWide = BoardArea->Size().x > widthOfPhone + 1;
    if (BesideBoard->IsActive() == isWide) return;
    BesideBoard->SetActive(isWide);
    BelowBoard->SetActive(!isWide);
    PowerUpBar->node->SetParent(isWide ? BesideBoard.Get() : BelowBoard.Get());
}

void SoloGameScreen::OnFrame() {
    PlacePowerUps();
    if (!arguments || !GameState::Player) return;
    ServiceLocator::UI->IsDialogOpen() ? clock.Stop(PlayClock::Dialog) : clock.Resume(PlayClock::Dialog);
    if (!clock.IsRunning() || GameGrid->Board().is_complete()) return;
    Header->RenderTimer(GameGrid->Board());
    Prompts->OnUpdate();
    Interstitials->OnUpdate();
}

void SoloGameScreen::OnClueSelected(const game::QuibbletHint& hint) {
    Clue->Render(hint, GetLocale(GameGrid->Board()));
    if (const auto* cursor = GameGrid->CursorNode())
        ZoomView->Reveal(*cursor, {platform::Seconds(.2), platform::Ease::OutCubic});
}

void SoloGameScreen::OnHelpClicked() { WrapErrors(SoloGameHowToPlayDialog::Display(arguments->Board.type)); }
void SoloGameScreen::OnSettingsClicked() {
    if (!IsProcessingInput()) HomeEntries::Get().OpenFeature(game::KnownETs::FeatureSettingsMenu, "solo");
}

void SoloGameScreen::OnCoinsClicked() {
    if (!IsProcessingInput()) WrapErrors(game::FeatureHooks::OpenSoloShop(game::ShoppingContext::Coins));
}

// --- Power-ups

/// Offers power-ups before the board begins. Returns false if the player goes back instead of playing.
Task<bool> SoloGameScreen::OfferPowerups() {
    std::vector<SoloGamePowerupUpsellResult> offers;
    for (const int etid : game::Tuning(*GameState::Player).solo_tuning().upsell_powerup_etids()) {
        const auto price = SoloPowerupPrice(etid);
        const bool byVideo =
            offers.size() == 1 && FeatureHooks::IsRewardedVideoAvailable() && !(price && CanPay(*price));
        if (offers.size() < 2) offers.push_back({etid, byVideo, arguments->PowerupsOfLastBoard.contains(etid)});
    }
    if (offers.empty()) co_return true;
    const auto answer = co_await SoloGamePowerupUpsellDialog::Display(std::move(offers),
                                                                      SoloModeManager::FormatDay(arguments->Board.day));
    for (const auto& chosen : answer.Chosen)
        co_await Powerups->Use(chosen.PowerupEtid, chosen.IsW2E ? PowerupPayment::Video : PowerupPayment::StockOrCoins,
                               {});
    co_return answer.IsPlaying;
}

std::vector<int> SoloGameScreen::PowerUps() const {
    return {KnownETs::SoloPowerupRevealWrong, KnownETs::SoloPowerupRevealHint, KnownETs::SoloPowerupRevealLetters5};
}

void SoloGameScreen::UsePowerUp(int etid, bool isFree) {
    const platform::Ref<platform::Node> powerUpButton = PowerUpBar->node->Find(GetPowerUp(etid).Name);
    WrapErrors(Powerups->Use(etid, isFree ? PowerupPayment::Nothing : PowerupPayment::StockOrCoins, powerUpButton));
}

bool SoloGameScreen::IsPowerUpActive(int etid) const {
    return etid == KnownETs::SoloPowerupRevealWrong && game::IsRevealWrongActive(GameGrid->Board());
}

// --- The end

/// Reports a solved daily board to achievements, leagues and analytics. Must run before the final animations. Otherwise
/// the result is lost if the player closes the game during the animations.
void SoloGameScreen::ReportSolvedBoard() {
    const PlayClock::ScopedStop clockStop(clock, PlayClock::Over);
    const auto& board = GameGrid->Board();
    if (board.type() != game::SoloBoard::Normal) return;
    const bool isToday = game::LocalDayNumber(GameTime::Now()) == board.day_index();
    WrapErrors(FeatureHooks::ScoreAchievements(
        game::CompleteSoloGame, {{game::NumStars, board.stars_earned()}, {game::IsTodaysChallenge, int(isToday)}}));
    FeatureHooks::LogLeagueAction(SoloModeManager::GetLeagueScoringAction(board.difficulty(), board.stars_earned()), 1);
    Stats::Count(StatsAction::game_finished, {{StatsProp::game_mode, "quibblets_solo"},
                                              {StatsProp::difficulty, boost::to_lower_copy(board.difficulty())},
                                              {StatsProp::solo_stars, std::to_string(board.stars_earned())}});
}

Task<void> SoloGameScreen::GameOver() {
    const PlayClock::ScopedStop clockStop(clock, PlayClock::Over);
    const auto board = GameGrid->Board();
    Header->RenderTimer(board);
    const bool isDaily = board.type() == game::SoloBoard::Normal;
    const bool shouldLeave =
        board.type() == game::SoloBoard::ProgressionQuest || co_await SoloGameOverDialog::Display(arguments->Board);
    // Grants the journey's prize if this was the last level.
    if (board.type() == game::SoloBoard::SoloJourney) co_await ClaimSoloJourney();
    if (isDaily && SoloInterstitials::ShouldEndGameITT()) co_await FeatureHooks::ShowInterstitial("solo_mode");
    if (shouldLeave) Navigate();
}

bool SoloGameScreen::OnEscapePressed() {
    if (!HomeEntries::Get().isTutorialRunning()) OnBackButtonClicked();
    return true;
}

Task<void> SoloGameScreen::Leave() {
    const ReentrancyGuard guard(isLeaving);
    if (!guard || IsProcessingInput()) co_return;
    const bool isUnfinishedDaily =
        GameGrid->Board().type() == game::SoloBoard::Normal && !GameGrid->Board().is_complete();
    if (isUnfinishedDaily && co_await Prompts->OfferOnLeaving()) co_return;
    const bool isUnfinishedQuest =
        GameGrid->Board().type() == game::SoloBoard::ProgressionQuest && !GameGrid->Board().is_complete();
    if (isUnfinishedQuest && !co_await ConfirmLeavingQuest()) co_return;
    clock.Stop(PlayClock::NotShown);
    if (isUnfinishedDaily) LogExit();
    Navigate();
}

void SoloGameScreen::Navigate() {
    const bool isDaily = arguments->Board.type == game::SoloBoard::Normal;
    if (isDaily && SoloModeManager::IsSoloMetaEnabled() && Scene().InputEnabled())
        WrapErrors(Scene().ShowScreenAsync("SoloMetaView", false, true));
    else
        Back();
}

void SoloGameScreen::LogExit() const {
    const auto& board = GameGrid->Board();
    Stats::Count(StatsAction::solo_mode_exit,
                 {{StatsProp::game_mode, "quibblets_solo"},
                  {StatsProp::difficulty, boost::to_lower_copy(board.difficulty())},
                  {StatsProp::solo_stars, std::to_string(board.stars_earned())},
                  {StatsProp::time_played_seconds, std::to_string(board.time_played_ms() / 1000)}});
}

} // namespace client
