#include "modes/wordly/WordlyGameScreen.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/SoundManager.h"
#include "app/TimeManager.h"
#include "app/util/TimeFormat.h"
#include "content/KnownETs.h"
#include "economy/chest_opened/ChestOpenedDialog.h"
#include "modes/wordly/WordlyBoardStatsDialog.h"
#include "modes/wordly/WordlyCommands.h"
#include "state/ET.h"
#include "state/FeatureHooks.h"
#include "state/ISimulationManager.h"
#include "state/Resources.h"
#include "state/Tuning.h"
#include "ui/dialogs/AlertDialog.h"
#include "ui/dialogs/ConfirmDialog.h"
#include "ui/dialogs/ConfirmSpendDialog.h"
#include "ui/dialogs/HowToPlayDialog.h"
#include "ui/dialogs/KeepStreakDialog.h"
#include "ui/SafeSetExtensions.h"

namespace client {

using game::WordlyGameBoardComponent;
using game::WordlyLetterState;
using platform::Task;
using namespace std::chrono_literals;
using State = WordlySubmitWordResult::State;

namespace {

constexpr int powerUpEtids[] = {game::KnownETs::WordlyPowerupHighlight, game::KnownETs::WordlyPowerupRemove,
                                game::KnownETs::WordlyPowerupShow}; // as the buttons stand

WordlyManager& Manager() { return *ServiceLocator::WordlyManager; }

/// Asks until the player pays or gives up; who has too few coins is led to the shop. Whether he has paid.
Task<bool> AskToBuy(std::string header, std::string body, PaidOffer offer) {
    for (;;) {
        const auto price = offer.Price();
        if (!price) co_return false;
        const auto answer = co_await ConfirmSpendDialog::Display(header, body, price->Amount, CanPay(*price));
        if (!answer.UserConfirmed) co_return false;
        if (co_await Pay(offer)) co_return true;
    }
}

/// Whether the player would watch a video for it.
Task<bool> AskToWatch(std::string header, std::string body) {
    return ConfirmDialog::Display(ConfirmDisposition::Positive, std::move(header), std::move(body),
                                  Loc::alize("watch_video"));
}

/// Whether he has seen enough of it. What it brings is saved with it.
Task<bool> Watch(std::string reason, game::PlayerCommand reward) {
    co_return bool(co_await game::FeatureHooks::WatchRewardedVideo(
        {.Reason = reason, .Placement = reason, .RewardedAmount = -1, .Reward = {std::move(reward)}}));
}

} // namespace

void WordlyGameScreen::Describe(platform::Description& d) {
    ScreenView::Describe(d);
    d.Bind<&WordlyGameScreen::gameBoard, &WordlyGameScreen::keyboard, &WordlyGameScreen::invalidWordMessage,
           &WordlyGameScreen::invalidReuseMessage>();
    d.Bind<&WordlyGameScreen::powerUps, &WordlyGameScreen::OnHighlightClicked, &WordlyGameScreen::OnRemoveClicked,
           &WordlyGameScreen::OnShowClicked, &WordlyGameScreen::OnHelpClicked>();
    d.Optional<&WordlyGameScreen::HardMode>();
}

// --- Coming and going

Task<void> WordlyGameScreen::OnAboutToShow(std::shared_ptr<BaseScreenViewParams> parameters) {
    const auto given = std::dynamic_pointer_cast<WordlyGameScreenArguments>(parameters);
    args = given ? *given : WordlyGameScreenArguments();
    if (args.gameBoardEtid == 0) args.gameBoardEtid = Manager().EasyBoardEtid();
    co_await Setup();
}

Task<void> WordlyGameScreen::Setup() {
    InputDisabled = true;
    activeWord = co_await Manager().GetActiveWord(args.gameBoardEtid);
    if (!activeWord.period && Manager().IsFinished(activeWord)) { // drawn at random: there is always another one
        co_await Manager().RestartBoard(args.gameBoardEtid, activeWord.dateOffset);
        activeWord = co_await Manager().GetActiveWord(args.gameBoardEtid);
    }
    Restore();
}

void WordlyGameScreen::Restore() {
    SafeSetActive(HardMode, Manager().IsHardMode(args.gameBoardEtid));
    SafeSetActive(invalidWordMessage, false);
    SafeSetActive(invalidReuseMessage, false);
    keyboardLetterStates.clear();
    keyboard->Init({.onLetter = [this](const std::string& letter) { OnKeyLetter(letter); },
                    .onDelete = [this] { OnKeyDelete(); },
                    .onEnter = [this] { WrapErrors(SubmitWord()); }});
    keyboard->SetInputDisabled(true);
    const auto* board = ET::Find<WordlyGameBoardComponent>(args.gameBoardEtid);
    const auto* state = Manager().FindWordState(activeWord);
    if (!board || !state || !activeWord.IsValid()) return;
    gameBoard->Setup(board->word_len(), board->guesses() + state->extra_guesses());
    for (const auto& guess : state->guesses()) {
        const auto states = game::GetLetterStates(guess, activeWord.word);
        gameBoard->SetWord(guess, states);
        RaiseStates(guess, states);
    }
    ShowHelp();
    ShowPowerUps();
}

void WordlyGameScreen::OnShown(bool back) {
    ScreenView::OnShown(back);
    WrapErrors(Begin());
}

Task<void> WordlyGameScreen::Begin() {
    if (!activeWord.IsValid()) { // nobody types into a row that can never be sent
        co_await AlertDialog::Display(Loc::alize("wordly_no_word_title"), Loc::alize("wordly_no_word_body"));
        Back();
        co_return;
    }
    co_await HowToPlayDialog::DisplayOnce("UI/Wordly/WordlyTutorialDialog", "has_seen_wordly_tutorial");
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

void WordlyGameScreen::MarkTime(bool begins) const {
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
    const BusyScope busy(InputDisabled);
    if (!busy || !gameBoard->CanSubmitWord()) co_return;
    PlayClip("KeyPress");
    const auto result = co_await Manager().SubmitWord(activeWord, gameBoard->GetWord());
    if (result.state == State::InvalidWord) WrapErrors(Reject(invalidWordMessage));
    if (result.state == State::InvalidReuseLetter) WrapErrors(Reject(invalidReuseMessage));
    if (result.state >= State::ValidGuess) {
        RaiseStates(result.word, result.letterStates);
        keyboard->SetEnterEnabled(false);
        const bool isCorrect = result.state == State::CorrectWord;
        co_await gameBoard->RevealWord(result.word, result.letterStates, isCorrect);
        if (isCorrect || Manager().GuessesLeft(activeWord) <= 0) co_await GameOver();
    }
}

Task<void> WordlyGameScreen::Reject(platform::Ref<platform::Node> message) {
    SafeSetActive(message, true);
    gameBoard->PlayInvalidWordAnimation();
    co_await platform::Wait(1500ms);
    SafeSetActive(message, false);
}

void WordlyGameScreen::RaiseStates(const std::string& word, const game::WordlyLetterStates& states) {
    for (size_t i = 0; i < states.size(); ++i) {
        const auto [known, isNew] = keyboardLetterStates.try_emplace(word.substr(i, 1), states[i]);
        known->second = std::max(known->second, states[i]);
    }
    keyboard->UpdateLetterStates(keyboardLetterStates);
}

// --- Help

void WordlyGameScreen::ShowPowerUps() {
    for (size_t i = 0; i < std::min(powerUps.size(), std::size(powerUpEtids)); ++i)
        powerUps[i].Show(powerUpEtids[i], args.gameBoardEtid);
}

Task<void> WordlyGameScreen::UsePowerUp(int etid) {
    if (!activeWord.IsValid() || Manager().IsFinished(activeWord)) co_return;
    {
        const BusyScope busy(InputDisabled);
        if (!busy) co_return;
        const auto effect = WordlyPowerUpEffect(etid, activeWord, keyboardLetterStates, keyboard->AllLetters());
        if (effect.empty()) co_return;
        PaidOffer help;
        help.Price = [etid, board = args.gameBoardEtid] { return WordlyPowerUpPrice(etid, board); };
        help.Buy = [effect](ResourcePrice price) {
            auto commands = effect;
            commands.push_back(game::CreateGrantResourceCommand(price.Etid, -price.Amount, "wordly_powerup"));
            return commands;
        };
        if (!co_await Pay(help)) co_return;
        PlayClip("LetterScoreCorrect");
        ShowHelp();
        ShowPowerUps();
    }
    if (gameBoard->IsRowGiven()) co_await SubmitWord();
}

void WordlyGameScreen::OnHelpClicked() { WrapErrors(ExplainRules()); }

Task<void> WordlyGameScreen::ExplainRules() {
    const PlayClock::Stopped reading(clock, PlayClock::Lesson);
    co_await HowToPlayDialog::Display("UI/Wordly/WordlyTutorialDialog");
}

void WordlyGameScreen::ShowHelp() {
    const auto& state = *Manager().FindWordState(activeWord);
    for (const auto& shown : state.shown_letters()) {
        if (shown.letter_index() < 0 || shown.letter_index() >= int(activeWord.word.size())) continue;
        const auto letter = activeWord.word.substr(shown.letter_index(), 1);
        if (shown.guess_index() == state.guesses_size()) gameBoard->SetLetterLocked(shown.letter_index(), letter);
        RaiseStates(letter, {WordlyLetterState::Correct});
    }
    for (const auto& [letter, known] : state.power_up_letter_states())
        RaiseStates(letter, {WordlyLetterState(std::clamp(known, 0, 2))});
    keyboard->SetEnterEnabled(gameBoard->CanSubmitWord());
}

// --- The end

Task<void> WordlyGameScreen::GameOver() {
    const auto* state = Manager().FindWordState(activeWord);
    const bool isFound = game::IsWordlyWordFound(*state), isQuest = args.isProgressionQuest;
    if (!isFound && !state->finished() && !isQuest && co_await OfferGuess()) {
        gameBoard->AddExtraGuess();
        co_return;
    }
    InputDisabled = true;
    keyboard->SetInputDisabled(true);
    const bool isRewarded = co_await Manager().FinishBoard(activeWord, isQuest);
    const PlayClock::Stopped over(clock, PlayClock::Over);
    PlayClip(isFound ? "MatchOver" : "MatchOverLost");
    if (!isQuest) {
        Stats::Count(StatsAction::wordly_exit,
                     {{StatsProp::result, isFound ? "win" : "lose"},
                      {StatsProp::attempts, std::to_string(Manager().FindWordState(activeWord)->guesses_size())}});
        if (isFound)
            co_await Celebrate(isRewarded);
        else
            co_await ShowAnswer();
        co_await OfferStreak();
        if (co_await OfferNextBoard()) {
            co_await Setup();
            co_await Begin();
            co_return;
        }
    }
    Back();
}

Task<bool> WordlyGameScreen::OfferGuess() {
    const PlayClock::Stopped asking(clock, PlayClock::Dialog);
    const int board = activeWord.gameBoardEtid, key = activeWord.dateOffset;
    const auto header = Loc::alize("wordly_extra_guess_title"), body = Loc::alize("wordly_extra_guess_body");
    // A video that fails does not end the word.
    while (Manager().FindWordState(activeWord)->extra_guesses() == 0 &&
           game::FeatureHooks::IsRewardedVideoAvailable()) {
        if (!co_await AskToWatch(header, body)) co_return false;
        if (co_await Watch("wordly_purchase_full_guess_rv",
                           game::CreateWordlyPurchaseExtraGuessCommand(board, key, true)))
            co_return true;
    }
    PaidOffer guess;
    guess.Price = [board, key] {
        return std::optional(
            ResourcePrice{game::WordlyExtraGuessCost(*GameState::Player, board, key, GameTime::Now())});
    };
    guess.Buy = [board, key](ResourcePrice) {
        return std::vector{game::CreateWordlyPurchaseExtraGuessCommand(board, key, false)};
    };
    co_return co_await AskToBuy(header, body, guess);
}

Task<void> WordlyGameScreen::Celebrate(bool isRewarded) {
    const auto& rewards = game::Tuning(*GameState::Player).wordly_daily_win_rewards();
    if (isRewarded) co_await ChestOpenedDialog::DisplayAsWordlyReward({rewards.begin(), rewards.end()});
    co_await WordlyBoardStatsDialog::Display(activeWord);
}

Task<void> WordlyGameScreen::ShowAnswer() {
    std::string body = Loc::alize("wordly_answer", {{"word", activeWord.word}});
    if (activeWord.period)
        body +=
            "\n" + Loc::alize("wordly_next_word", {{"time", FormatTime(activeWord.period->end - GameTime::Now(), 2)}});
    co_await AlertDialog::Display(Loc::alize(game::Embedded, "wordly_lose_header"), body);
}

Task<void> WordlyGameScreen::OfferStreak() {
    const int streak = game::WordlyStreakToKeep(GameState::Player->record);
    if (streak < 1 || !game::IsWordlyStreakEnabled(*GameState::Player, GameTime::Now())) co_return;
    const auto price = game::WordlyKeepStreakPrice(*GameState::Player, streak);
    const auto answer = co_await KeepStreakDialog::Display(
        {.streak = streak,
         .header = Loc::alize("wordly_streak", {{"streak", std::to_string(streak)}}),
         .body = Loc::alize("wordly_streak_keep", {{"streak", std::to_string(streak)}}),
         .coins = price.coins,
         .allowsVideo = price.allowsVideo,
         .reason = "wordly_keep_streak",
         .keep = [](int coins) { return std::vector{game::CreateWordlyKeepStreakCommand(true, coins)}; }});
    if (answer == StreakAnswer::Left) co_return;
    if (answer == StreakAnswer::Declined) co_await Enqueue(game::CreateWordlyKeepStreakCommand(false, 0));
    Stats::Count(StatsAction::view_wordly_streak_pop_up, {{StatsProp::accepted, IsKept(answer)}});
}

Task<bool> WordlyGameScreen::OfferNextBoard() {
    const auto next = co_await Manager().GetPlayableBoard();
    if (!next || next->require_rv()) co_return false;
    const bool isWanted = co_await ConfirmDialog::Display(
        ConfirmDisposition::Positive, Loc::alize("wordly_next_board_title"), Loc::alize("wordly_next_board_body"),
        Loc::alize("wordly_keep_playing_continue"));
    if (isWanted) args.gameBoardEtid = Manager().BoardOf(next->board_loc_etid());
    co_return isWanted;
}

} // namespace client
