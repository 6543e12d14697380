#include "modes/wordly/WordlyBoardStatsDialog.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "ui/dialogs/ShareDialog.h"
#include "ui/SafeSetExtensions.h"

namespace client {

namespace {
/// Formats a duration. Shows at least one second.
std::string FormatPlayTime(int seconds) { return FormatTime(std::chrono::seconds(std::max(seconds, 1)), 2); }
} // namespace

platform::Task<bool> WordlyBoardStatsDialog::Display(WordlyActiveBoardWord word) {
    auto parameters = std::make_shared<Parameters>();
    parameters->AssetName = "UI/Wordly/WordlyBoardStatsDialog";
    parameters->activeWord = std::move(word);
    return ShowForAnswer(std::move(parameters));
}

void WordlyBoardStatsDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&WordlyBoardStatsDialog::wordCompleteContainer, &WordlyBoardStatsDialog::timeStatItem,
           &WordlyBoardStatsDialog::timerContainer, &WordlyBoardStatsDialog::correctWordTiles,
           &WordlyBoardStatsDialog::nextPuzzleTimerText, &WordlyBoardStatsDialog::timeText,
           &WordlyBoardStatsDialog::timeBestText, &WordlyBoardStatsDialog::playedText>();
    d.Bind<&WordlyBoardStatsDialog::winPercText, &WordlyBoardStatsDialog::streakText,
           &WordlyBoardStatsDialog::streakBestText, &WordlyBoardStatsDialog::barItems,
           &WordlyBoardStatsDialog::HardMode, &WordlyBoardStatsDialog::OnShareClicked,
           &WordlyBoardStatsDialog::OnHomeClicked>();
}

void WordlyBoardStatsDialog::Show() {
    const auto& word = ParametersAs<Parameters>().activeWord;
    const auto& boards = GameState::Player->record.wordly_board_states();
    const auto board = boards.find(word.gameBoardEtid);
    const auto stats = board == boards.end() ? game::WordlyBoardStats() : board->second.board_stats();
    const auto* state = WordlyManager::FindWordState(word);

    const bool isFinished = state && state->finished();
    SafeSetActive(wordCompleteContainer, isFinished);
    if (isFinished) correctWordTiles->SetWord(word.word);
    const bool isLast = word.period && !ServiceLocator::WordlyManager->GetPlayableBoard();
    SafeSetActive(timerContainer, isLast);
    if (isLast)
        nextPuzzleTimerText->Show({.End = word.period->end,
                                   .TextKey = "wordly_next_word",
                                   .Format = &TimeLeftLabel::TwoParts,
                                   .AtEnd = TimeLeftLabel::EndText::Nothing});

    SafeSetActive(HardMode, ServiceLocator::WordlyManager->IsHardMode(word.gameBoardEtid));
    SafeSetActive(timeStatItem, state);
    SafeSetText(timeText, FormatPlayTime(state ? state->play_time_ms() / 1000 : 0));
    SafeSetText(timeBestText, stats.words_completed() ? FormatPlayTime(stats.play_time_best()) : "00:00:00");
    SafeSetText(playedText, std::to_string(stats.words_played()));
    const float winRate = stats.words_played() ? float(stats.words_completed()) / float(stats.words_played()) : 0;
    SafeSetText(winPercText, fmt::format("{:.0f}%", winRate * 100));
    SafeSetText(streakText, std::to_string(stats.win_streak()));
    SafeSetText(streakBestText, std::to_string(stats.win_streak_best()));
    ShowGraph(stats.completed_guess_counts());
}

void WordlyBoardStatsDialog::ShowGraph(const google::protobuf::RepeatedField<int>& counts) {
    constexpr float minHeight = .06f;
    std::vector<int> barValues(barItems.size());
    for (int i = 0; i < counts.size() && !barValues.empty(); ++i)
        barValues[std::min<size_t>(i, barValues.size() - 1)] += counts[i];
    const int maxBar = barValues.empty() ? 1 : std::max(1, std::ranges::max(barValues));
    for (size_t i = 0; i < barValues.size(); ++i) {
        SafeSetText(barItems[i].guessCountText, std::to_string(barValues[i]));
        barItems[i].barFill->node->SetAnchors({0, 0},
                                              {1, minHeight + (1 - minHeight) * float(barValues[i]) / float(maxBar)});
        if (barValues[i] == 0) barItems[i].barFill->SetColour(platform::Colour::FromBytes(0xD6, 0xDE, 0xE9));
    }
    // The last bar counts words that needed more than six guesses. It is hidden if there are none.
    if (!barValues.empty()) SafeSetActive(barItems.back().bar, barValues.back() > 0);
}

void WordlyBoardStatsDialog::OnShareClicked() {
    WrapErrors(
        ShareDialog::Display([word = ParametersAs<Parameters>().activeWord](std::string_view source, bool isHtml) {
            return ServiceLocator::WordlyManager->GetShareString(word, source, isHtml);
        }));
}

} // namespace client
