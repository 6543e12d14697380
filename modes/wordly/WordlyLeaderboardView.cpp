#include "modes/wordly/WordlyLeaderboardView.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/util/Culture.h"
#include "content/KnownETs.h"
#include "modes/wordly/WordlyLeaderboard.h"
#include "modes/wordly/WordlyLobbyItem.h"
#include "ui/BaseScene.h"
#include "ui/dialogs/HowToPlayDialog.h"
#include "ui/SafeSetExtensions.h"

namespace client {

using platform::Task;

namespace {

constexpr size_t maxPlacesShown = 50;

std::string FormatPoints(int points) {
    return Loc::alize(points == 1 ? "wordly_leaderboard_pt" : "wordly_leaderboard_pts",
                      {{"points", FormatNumber(points)}});
}

} // namespace

void WordlyLeaderboardView::Describe(platform::Description& d) {
    ScreenView::Describe(d);
    d.Bind<&WordlyLeaderboardView::CoinWidget, &WordlyLeaderboardView::TimerLabel, &WordlyLeaderboardView::ranking,
           &WordlyLeaderboardView::BottomSwitch, &WordlyLeaderboardView::playButtons,
           &WordlyLeaderboardView::MyTotalPoints>();
    d.Bind<&WordlyLeaderboardView::WordsOfTheDay, &WordlyLeaderboardView::OnHelpClicked,
           &WordlyLeaderboardView::OnHelpLeaderboardClicked>();
}

void WordlyLeaderboardView::OnShowing(bool back) {
    ScreenView::OnShowing(back);
    CoinWidget->Init(game::KnownETs::Coins);
    WrapErrors(Setup());
}

Task<void> WordlyLeaderboardView::Setup() {
    ObserveRun(*this, &WordlyManager::CurrentRun, [this] { WrapErrors(Setup()); });
    auto& manager = *ServiceLocator::WordlyManager;
    const auto words = co_await manager.GetWordsOfTheDay();
    ShowWords(words);
    if (!words.empty())
        TimerLabel->Show({.End = words.front().period->end,
                          .TextKey = "wordly_next_words",
                          .Format = &TimeLeftLabel::TwoParts,
                          .AtEnd = TimeLeftLabel::EndText::LastText});
    const auto next = co_await manager.GetNextBoard();
    const bool canPlay = next && next->CanBegin();
    SafeSetState(BottomSwitch, canPlay ? "play" : "wait");
    if (canPlay) playButtons->Show(*next, [this, board = next->word.gameBoardEtid] { Play(board); });
    ShowLeaderboard();
}

void WordlyLeaderboardView::ShowWords(const std::vector<WordlyActiveBoardWord>& words) {
    int total = 0;
    for (size_t i = 0; i < WordsOfTheDay.size(); ++i) {
        const auto& view = WordsOfTheDay[i];
        const auto* state = i < words.size() ? WordlyManager::FindWordState(words[i]) : nullptr;
        const bool isFinished = state && state->finished();
        const int points = isFinished ? game::WordlyPointsForWord(*GameState::Player, *state) : 0;
        total += points;
        SafeSetState(view.Switch, !isFinished ? "empty" : state->finishedcorrectly() ? "correct" : "wrong");
        SafeSetText(view.Word, isFinished ? ToUpper(words[i].word) : "");
        SafeSetText(view.Points, isFinished ? FormatNumber(points) : "");
    }
    SafeSetText(MyTotalPoints, FormatPoints(total));
}

void WordlyLeaderboardView::ShowLeaderboard() {
    // Refreshes the ranking when its event ends. This is not the time at which the daily words change.
    ObserveRun(*ranking, &CurrentWordlyLeaderboard, [this] { ShowLeaderboard(); });
    if (const auto* event = FindWordlyLeaderboard())
        ranking->Show(CreateEventRanking(*event, maxPlacesShown));
    else
        ranking->Setup({});
}

void WordlyLeaderboardView::Play(int gameBoardEtid) {
    if (Scene().InputEnabled()) WrapErrors(BeginWordlyGame(gameBoardEtid, "leaderboard_view"));
}

void WordlyLeaderboardView::OnHelpClicked() { WrapErrors(HowToPlayDialog::Display("UI/Wordly/WordlyTutorialDialog")); }
void WordlyLeaderboardView::OnHelpLeaderboardClicked() { WrapErrors(WordlyLeaderboardHelpDialog::Display()); }

// --- Help

Task<bool> WordlyLeaderboardHelpDialog::Display() {
    return ShowForAnswer<bool>("UI/Wordly/WordlyLeaderboardHelpDialog");
}

void WordlyLeaderboardHelpDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&WordlyLeaderboardHelpDialog::PointsPerGuess, &WordlyLeaderboardHelpDialog::ZeroPointGuess>();
}

void WordlyLeaderboardHelpDialog::Show() {
    answer = true;
    for (size_t i = 0; i < PointsPerGuess.size(); ++i)
        SafeSetText(PointsPerGuess[i], FormatPoints(game::WordlyPointsForGuesses(*GameState::Player, int(i) + 1)));
    SafeSetText(ZeroPointGuess, FormatPoints(0));
}

} // namespace client
