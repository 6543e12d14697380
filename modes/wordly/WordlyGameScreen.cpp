#include "modes/wordly/WordlyGameScreen.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/HapticsManager.h"
#include "app/ServiceLocator.h"
#include "app/SoundManager.h"
#include "app/TimeManager.h"
#include "app/util/Culture.h"
#include "content/KnownETs.h"
#include "economy/chest_opened/ChestOpenedDialog.h"
#include "match/powerups/PowerUps.h"
#include "modes/wordly/WordlyBoardStatsDialog.h"
#include "modes/wordly/WordlyCommands.h"
#include "modes/wordly/WordlyGameKeepPlayingDialog.h"
#include "modes/wordly/WordlyGameOverDialog.h"
#include "modes/wordly/WordlyPowerUps.h"
#include "modes/wordly/WordlyPurchaseGuessPopup.h"
#include "platform/motion/Move.h"
#include "state/ET.h"
#include "state/Feature.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/RandomManager.h"
#include "state/Tuning.h"
#include "ui/dialogs/AlertDialog.h"
#include "ui/dialogs/HowToPlayDialog.h"
#include "ui/dialogs/KeepStreakDialog.h"
#include "ui/SafeSetExtensions.h"

namespace client {

using game::WordlyGameBoardComponent;
using game::WordlyLetterState;
namespace KnownETs = game::KnownETs;
using platform::Task;
using namespace std::chrono_literals;
using State = WordlySubmitWordResult::State;

namespace {

/// Keys of the congratulations for finding the word with one guess, two guesses, and so on. If there are several, one
/// is chosen at random. The last entry is also used for all higher numbers.
const std::vector<std::string> guessTexts[] = {
    {"wordly_won_1"},
    {"wordly_won_2", "wordly_won_2_again"},
    {"wordly_won_3", "wordly_won_3_again"},
    {"wordly_won_4", "wordly_won_4_again"},
    {"wordly_won_5", "wordly_won_5_again"},
    {"wordly_won_6", "wordly_won_6_again"},
    {"wordly_won_7"},
};

std::string CheerFor(int guesses) {
    const auto& keys = guessTexts[std::clamp(guesses, 1, int(std::size(guessTexts))) - 1];
    return Loc::alize(keys[GameState::Player->Get<game::RandomManager>().RollExclusive(0, int(keys.size()))]);
}

WordlyManager& Manager() { return *ServiceLocator::WordlyManager; }

} // namespace

void WordlyGameScreen::Describe(platform::Description& d) {
    ScreenView::Describe(d);
    d.Bind<&WordlyGameScreen::CoinWidget, &WordlyGameScreen::gameBoard, &WordlyGameScreen::keyboard,
           &WordlyGameScreen::celebrationOverlay, &WordlyGameScreen::invalidWordMessage,
           &WordlyGameScreen::invalidReuseMessage, &WordlyGameScreen::helpMessage, &WordlyGameScreen::helpText>();
    d.Bind<&WordlyGameScreen::tools, &WordlyGameScreen::powerUpBar, &WordlyGameScreen::OnHelpClicked>();
    d.Optional<&WordlyGameScreen::HardMode>();
}

// --- Opening and closing

Task<void> WordlyGameScreen::OnAboutToShow(std::shared_ptr<BaseScreenViewParams> parameters) {
    const auto viewParameters = std::dynamic_pointer_cast<WordlyGameScreenArguments>(parameters);
    args = viewParameters ? *viewParameters : WordlyGameScreenArguments();
    if (args.gameBoardEtid == 0) args.gameBoardEtid = Manager().EasyBoardEtid();
    co_await Setup();
}

Task<void> WordlyGameScreen::Setup() {
    InputDisabled = true;
    activeWord = co_await Manager().GetActiveWord(args.gameBoardEtid);
    // On a board with random words, starts a new word after a finished one.
    if (!activeWord.period && Manager().IsFinished(activeWord)) {
        co_await Manager().RestartBoard(args.gameBoardEtid, activeWord.dateOffset);
        activeWord = co_await Manager().GetActiveWord(args.gameBoardEtid);
    }
    RestoreBoard();
}

void WordlyGameScreen::RestoreBoard() {
    CoinWidget->Init(game::KnownETs::Coins);
    SafeSetActive(HardMode, Manager().IsHardMode(args.gameBoardEtid));
    celebrationOverlay->Clear();
    invalidWordMessage->opacity = invalidReuseMessage->opacity = helpMessage->opacity = 0;
    keyboardLetterStates.clear();
    keyboard->Init({.onLetter = [this](const std::string& letter) { OnKeyLetter(letter); },
                    .onDelete = [this] { OnKeyDelete(); },
                    .onEnter = [this] { WrapErrors(SubmitWord()); }});
    keyboard->SetInputDisabled(true);
    const auto* board = ET::Find<WordlyGameBoardComponent>(args.gameBoardEtid);
    const auto* state = Manager().FindWordState(activeWord);
    if (!board || !state || !activeWord.IsValid()) return;
    gameBoard->Setup(board->word_len(), board->guesses());
    for (int i = 0; i < state->extra_guesses(); ++i) gameBoard->AddExtraGuess(false);
    for (const auto& guess : state->guesses()) {
        const auto states = game::GetLetterStates(guess, activeWord.word);
        gameBoard->SetWord(guess, states);
        UpdateKeyboardStates(guess, states);
    }
    LockInCorrectLetters();
    ShowPowerUpEffects(false);
    powerUpBar->Init(*this);
}

void WordlyGameScreen::OnShown(bool back) {
    ScreenView::OnShown(back);
    Feature::MarkOpened(game::KnownETs::FeatureWordly);
    WrapErrors(Begin());
}

Task<void> WordlyGameScreen::Begin() {
    if (!activeWord.IsValid()) { // no word is available, so the board cannot be played
        co_await AlertDialog::DisplayFailure(Loc::alize("wordly_no_word_title"), Loc::alize("wordly_no_word_body"));
        ScreenView::Back();
        co_return;
    }
    co_await gameBoard->DoIntroAnimation();
    co_await HowToPlayDialog::DisplayOnce("UI/Wordly/WordlyTutorialDialog", "has_seen_wordly_tutorial");
    co_await OfferStreak();
    clock.Resume(PlayClock::NotShown);
    InputDisabled = false;
    keyboard->SetInputDisabled(false);
    const auto* state = Manager().FindWordState(activeWord);
    if (state->finished() || game::IsWordlyWordFound(*state) || Manager().GuessesLeft(activeWord) <= 0)
        co_await GameOver();
}

void WordlyGameScreen::OnHidding(bool back) {
    clock.Stop(PlayClock::NotShown);
    ScreenView::OnHidding(back);
}

void WordlyGameScreen::OnPaused(bool paused) { paused ? clock.Stop(PlayClock::Pause) : clock.Resume(PlayClock::Pause); }

bool WordlyGameScreen::OnEscapePressed() { return InputDisabled || ScreenView::OnEscapePressed(); }

void WordlyGameScreen::Back() {
    if (!InputDisabled) ReportAndClose("not_finished");
}

void WordlyGameScreen::ReportAndClose(const char* result) {
    const auto* state = Manager().FindWordState(activeWord);
    const int attempts = state ? state->guesses_size() : 0;
    StatsProps properties{{StatsProp::result, result}, {StatsProp::attempts, std::to_string(attempts)}};
    if (Manager().IsLeaderboardVariant() && !args.isProgressionQuest && state && state->finished())
        properties[StatsProp::leaderboard_pts] = game::WordlyPointsForWord(*GameState::Player, *state);
    Stats::Count(StatsAction::wordly_exit, std::move(properties));
    ScreenView::Back();
}

void WordlyGameScreen::RecordPlayTime(bool begins) const {
    if (!GameState::Player || !Manager().FindWordState(activeWord)) return;
    const auto command = begins ? game::CreateWordlyBoardEnterCommand : game::CreateWordlyBoardExitCommand;
    WrapErrors(Enqueue(command(activeWord.gameBoardEtid, activeWord.dateOffset)));
}

// --- Guessing

void WordlyGameScreen::OnKeyLetter(const std::string& letter) {
    PlayClip("KeyPress");
    gameBoard->SetLetter(letter);
    keyboard->SetEnterEnabled(gameBoard->CanSubmitWord());
}

void WordlyGameScreen::OnKeyDelete() {
    PlayClip("KeyPress");
    gameBoard->RemoveLetter();
    keyboard->SetEnterEnabled(false);
}

Task<void> WordlyGameScreen::SubmitWord() {
    const ReentrancyGuard guard(InputDisabled);
    if (!guard || !gameBoard->CanSubmitWord()) co_return;
    PlayClip("KeyPress");
    const auto evaluation = Manager().SubmitWord(activeWord, gameBoard->GetWord());
    // Grants the rewards before the animations, so that the player gets them even when leaving early.
    const auto* state = Manager().FindWordState(activeWord);
    const auto isRewardGranted =
        state && game::IsWordlyWordFound(*state)
            ? std::optional(co_await Manager().FinishBoard(activeWord, args.isProgressionQuest))
            : std::nullopt;
    const auto result = co_await evaluation;
    if (result.state == State::InvalidWord) RejectGuess(*invalidWordMessage);
    if (result.state == State::InvalidReuseLetter) RejectGuess(*invalidReuseMessage);
    if (result.state < State::ValidGuess) co_return;
    const bool isCorrect = result.state == State::CorrectWord;
    if (isCorrect) PlayExpression(HapticsExpression::ImpactMedium);
    UpdateKeyboardStates(result.word, result.letterStates);
    keyboard->SetEnterEnabled(false);
    powerUpBar->SyncInventory();
    co_await gameBoard->RevealWord(result.letterStates);
    if (isCorrect || Manager().GuessesLeft(activeWord) <= 0)
        co_await GameOver(isRewardGranted);
    else
        LockInCorrectLetters();
}

void WordlyGameScreen::RejectGuess(platform::OpacityGroup& message) {
    gameBoard->PlayInvalidWordAnimation();
    ShowMessage(message);
}

void WordlyGameScreen::ShowMessage(platform::OpacityGroup& message) {
    for (auto* group : {invalidWordMessage.Get(), invalidReuseMessage.Get(), helpMessage.Get()}) {
        platform::StopTweens(*group);
        group->opacity = group == &message ? 1 : 0;
    }
    platform::FadeTo(message, 0, {.length = platform::Seconds(.5), .delay = platform::Seconds(1.5)});
}

void WordlyGameScreen::LockInCorrectLetters() {
    const auto* board = ET::Find<WordlyGameBoardComponent>(activeWord.gameBoardEtid);
    const auto* state = Manager().FindWordState(activeWord);
    if (!board || !board->rules().must_reuse_letters() || !state || state->guesses().empty()) return;
    const auto& guess = *state->guesses().rbegin();
    for (int i = 0; i < int(std::min(guess.size(), activeWord.word.size())); ++i)
        if (guess[i] == activeWord.word[i]) gameBoard->SetLetterLocked(i, guess.substr(i, 1));
}

void WordlyGameScreen::UpdateKeyboardStates(const std::string& word, const game::WordlyLetterStates& states) {
    for (size_t i = 0; i < states.size(); ++i) {
        const auto [known, isNew] = keyboardLetterStates.try_emplace(word.substr(i, 1), states[i]);
        known->second = std::max(known->second, states[i]);
    }
    keyboard->UpdateLetterStates(keyboardLetterStates);
}

// --- Power-ups and help

std::vector<int> WordlyGameScreen::PowerUps() const {
    return {KnownETs::WordlyPowerupRemove, KnownETs::WordlyPowerupHighlight, KnownETs::WordlyPowerupShow};
}

bool WordlyGameScreen::CanUsePowerUp(int etid) const {
    return activeWord.IsValid() && !Manager().IsFinished(activeWord) &&
           CanWordlyPowerUpHelp(etid, activeWord, keyboardLetterStates, keyboard->AllLetters());
}

int WordlyGameScreen::PowerUpPrice(int, int coins) const {
    const auto* variant = game::WordlyVariant(*GameState::Player, GameTime::Now());
    const int price = coins + (variant ? variant->cost_increase() : 0);
    return Manager().IsHardMode(activeWord.gameBoardEtid) ? 2 * price : price;
}

Task<void> WordlyGameScreen::ActivePowerUp(int etid, bool isFree) {
    {
        const ReentrancyGuard guard(InputDisabled);
        if (!guard || !CanUsePowerUp(etid) || (!isFree && !co_await ExplainPowerUp(etid))) co_return;
        const auto knownBefore = keyboardLetterStates;
        const auto effect = WordlyPowerUpEffect(etid, activeWord, keyboardLetterStates, keyboard->AllLetters());
        if (isFree)
            co_await EnqueueTogether(effect);
        else if (!co_await Pay(OfferUse(etid, "wordly_powerup", effect,
                                        [=, this](int coins) { return PowerUpPrice(etid, coins); })))
            co_return;
        PlayClip("LetterScoreCorrect");
        ShowPowerUpEffects(true);
        ShowHelpMessage(etid, knownBefore);
        powerUpBar->SyncInventory();
    }
    if (gameBoard->AreAllLettersLockedIn()) co_await SubmitWord();
}

Task<bool> WordlyGameScreen::ExplainPowerUp(int etid) {
    const std::string flag = GetPowerUp(etid).Flag + "_known";
    if (game::CheckFlag(*GameState::Player, flag)) co_return true;
    const PlayClock::ScopedStop reading(clock, PlayClock::Lesson);
    const auto& powerUp = *ET::Get(etid);
    if (!co_await AlertDialog::Display(Loc::GetFriendlyName(powerUp), Loc::GetDesc(powerUp),
                                       Loc::alize("power_up_use")))
        co_return false;
    co_await Enqueue(game::CreateSetFlagCommand(flag, 1));
    co_return true;
}

void WordlyGameScreen::ShowHelpMessage(int etid, const std::map<std::string, WordlyLetterState>& knownBefore) {
    // This power-up shows its letter on the board, so it needs no message.
    if (etid == KnownETs::WordlyPowerupShow) return;
    std::string letters;
    for (const auto& [letter, state] : keyboardLetterStates)
        if (!knownBefore.contains(letter)) letters += (letters.empty() ? "" : ", ") + ToUpper(letter);
    helpText->SetText(
        Loc::alize(etid == KnownETs::WordlyPowerupRemove ? "wordly_removed" : "wordly_marked", {{"letters", letters}}));
    ShowMessage(*helpMessage);
}

void WordlyGameScreen::OnHelpClicked() { WrapErrors(ExplainRules()); }

Task<void> WordlyGameScreen::ExplainRules() {
    const PlayClock::ScopedStop reading(clock, PlayClock::Lesson);
    co_await HowToPlayDialog::Display("UI/Wordly/WordlyTutorialDialog");
}

void WordlyGameScreen::ShowPowerUpEffects(bool animate) {
    const auto& state = *Manager().FindWordState(activeWord);
    for (const auto& shown : state.shown_letters()) {
        if (shown.letter_index() < 0 || shown.letter_index() >= int(activeWord.word.size())) continue;
        const auto letter = activeWord.word.substr(shown.letter_index(), 1);
        if (shown.guess_index() == state.guesses_size())
            gameBoard->SetLetterLocked(shown.letter_index(), letter, animate);
        UpdateKeyboardStates(letter, {WordlyLetterState::Correct});
    }
    for (const auto& [letter, known] : state.power_up_letter_states())
        UpdateKeyboardStates(letter, {WordlyLetterState(std::clamp(known, 0, 2))});
    keyboard->SetEnterEnabled(gameBoard->CanSubmitWord());
}

// --- Game over

Task<void> WordlyGameScreen::GameOver(std::optional<bool> isRewardGranted) {
    const auto* state = Manager().FindWordState(activeWord);
    const bool isFound = game::IsWordlyWordFound(*state), wasFinished = state->finished() && !isRewardGranted;
    if (!isFound && !wasFinished && !args.isProgressionQuest && co_await OfferGuess()) {
        gameBoard->AddExtraGuess(true);
        LockInCorrectLetters();
        co_return;
    }
    InputDisabled = true;
    keyboard->SetInputDisabled(true);
    const bool isRewarded =
        isRewardGranted ? *isRewardGranted : co_await Manager().FinishBoard(activeWord, args.isProgressionQuest);
    const PlayClock::ScopedStop clockStop(clock, PlayClock::Over);
    PlayClip(isFound ? "MatchOver" : "MatchOverLost");
    if (isFound && !wasFinished)
        co_await celebrationOverlay->Show(CheerFor(Manager().FindWordState(activeWord)->guesses_size()));
    if (!args.isProgressionQuest) {
        if (isFound) co_await Celebrate(isRewarded);
        const bool continuesWithNextBoard = co_await OfferNextBoard(isFound);
        co_await OfferStreak();
        if (continuesWithNextBoard) {
            co_await gameBoard->DoOutroAnimation();
            co_await Setup();
            co_await Begin();
            co_return;
        }
        if (Manager().IsLeaderboardVariant()) co_await game::FeatureHooks::ShowInterstitial("wordly");
    }
    ReportAndClose(isFound ? "win" : "lose");
}

Task<bool> WordlyGameScreen::OfferGuess() {
    const PlayClock::ScopedStop asking(clock, PlayClock::Dialog);
    // Hides the power-ups below the board, where the offer appears.
    platform::FadeTo(*tools, 0, {platform::Seconds(.15)});
    const bool hasExtraGuess = co_await WordlyPurchaseGuessPopup::Display(activeWord);
    platform::FadeTo(*tools, 1, {platform::Seconds(.15)});
    co_return hasExtraGuess;
}

Task<void> WordlyGameScreen::Celebrate(bool isRewarded) {
    const auto& rewards = game::Tuning(*GameState::Player).wordly_daily_win_rewards();
    if (isRewarded)
        co_await ChestOpenedDialog::DisplayAsWordlyReward({rewards.begin(), rewards.end()}, activeWord.word);
    co_await WordlyBoardStatsDialog::Display(activeWord);
}

Task<bool> WordlyGameScreen::OfferNextBoard(bool isFound) {
    const auto next = co_await Manager().GetNextBoard();
    if (next && next->CanBegin()) {
        if (!co_await WordlyGameKeepPlayingDialog::Display(*next, activeWord)) co_return false;
        args.gameBoardEtid = next->word.gameBoardEtid;
        co_return true;
    }
    co_return !isFound && co_await WordlyGameOverDialog::Display(activeWord);
}

Task<void> WordlyGameScreen::OfferStreak() {
    const int streak = game::WordlyStreakToKeep(GameState::Player->record);
    if (args.isProgressionQuest || streak < 1 || !game::IsWordlyStreakEnabled(*GameState::Player, GameTime::Now()))
        co_return;
    const auto price = game::WordlyKeepStreakPrice(*GameState::Player, streak);
    const auto answer = co_await KeepStreakDialog::Display(
        {.streak = streak,
         .header = Loc::alize("wordly_streak", {{"streak", std::to_string(streak)}}),
         .body = Loc::alize("wordly_streak_keep", {{"streak", std::to_string(streak)}}),
         .coins = price.coins,
         .allowsVideo = price.allowsVideo,
         .reason = "wordly_keep_streak",
         .createKeepCommands = [](int coins) {
             return std::vector{game::CreateWordlyKeepStreakCommand(true, coins)};
         }});
    if (answer == StreakAnswer::Closed) co_return;
    if (answer == StreakAnswer::Declined) co_await Enqueue(game::CreateWordlyKeepStreakCommand(false, 0));
    Stats::Count(StatsAction::view_wordly_streak_pop_up, {{StatsProp::accepted, IsStreakKept(answer)}});
}

} // namespace client
