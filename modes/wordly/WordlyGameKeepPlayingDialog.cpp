#include "modes/wordly/WordlyGameKeepPlayingDialog.h"

#include "app/ServiceLocator.h"
#include "ui/SafeSetExtensions.h"

namespace client {

namespace {
struct KeepPlayingParameters : AnswerDialogParams<bool> {
    NextWordlyBoard next;
    WordlyActiveBoardWord lastWord;
    std::vector<WordlyActiveBoardWord> wordsOfTheDay;
};
} // namespace

platform::Task<bool> WordlyGameKeepPlayingDialog::Display(NextWordlyBoard next, WordlyActiveBoardWord lastWord) {
    auto parameters = std::make_shared<KeepPlayingParameters>();
    parameters->AssetName = "UI/Wordly/WordlyGameKeepPlayingDialog";
    parameters->next = std::move(next);
    parameters->lastWord = std::move(lastWord);
    auto& manager = *ServiceLocator::WordlyManager;
    if (manager.IsLeaderboardVariant()) parameters->wordsOfTheDay = co_await manager.GetWordsOfTheDay();
    co_return co_await ShowForAnswer(std::move(parameters));
}

void WordlyGameKeepPlayingDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&WordlyGameKeepPlayingDialog::VariantSwitch, &WordlyGameKeepPlayingDialog::header,
           &WordlyGameKeepPlayingDialog::LeaderboardPillText, &WordlyGameKeepPlayingDialog::nextPuzzleTimerText,
           &WordlyGameKeepPlayingDialog::answer, &WordlyGameKeepPlayingDialog::HardMode,
           &WordlyGameKeepPlayingDialog::correctWordTiles, &WordlyGameKeepPlayingDialog::playButtons>();
    d.Bind<&WordlyGameKeepPlayingDialog::LeaderboardGameSwitches>();
}

void WordlyGameKeepPlayingDialog::Show() {
    const auto& parameters = ParametersAs<KeepPlayingParameters>();
    const NextWordlyBoard& next = parameters.next;
    const WordlyActiveBoardWord& lastWord = parameters.lastWord;
    const auto* state = WordlyManager::FindWordState(lastWord);
    const bool didWin = state && state->finishedcorrectly();
    SafeSetText(header, game::Embedded, didWin ? "wordly_gamescene_gameover_continue" : "wordly_lose_header");
    SafeSetActive(answer, !didWin);
    if (!didWin) correctWordTiles->SetWord(lastWord.word);
    SafeSetActive(HardMode, ServiceLocator::WordlyManager->IsHardMode(next.word.gameBoardEtid));
    if (next.word.period)
        nextPuzzleTimerText->Show({.End = next.word.period->end,
                                   .TextKey = "wordly_time_left",
                                   .Format = &TimeLeftLabel::TwoParts,
                                   .AtEnd = TimeLeftLabel::EndText::Nothing});
    playButtons->Show(next, [this] { CloseWith(true); });
    SafeSetState(VariantSwitch, parameters.wordsOfTheDay.empty() ? "normal" : "leaderboard");
    if (!parameters.wordsOfTheDay.empty()) ShowWordsOfTheDay();
}

void WordlyGameKeepPlayingDialog::ShowWordsOfTheDay() {
    const auto& words = ParametersAs<KeepPlayingParameters>().wordsOfTheDay;
    int finishedCount = 0;
    for (size_t i = 0; i < LeaderboardGameSwitches.size(); ++i) {
        const auto* state = i < words.size() ? WordlyManager::FindWordState(words[i]) : nullptr;
        const bool isFinished = state && state->finished();
        SafeSetActive(LeaderboardGameSwitches[i], i < words.size());
        SafeSetState(LeaderboardGameSwitches[i], !isFinished                  ? "empty"
                                                 : state->finishedcorrectly() ? "correct"
                                                                              : "wrong");
        finishedCount += isFinished;
    }
    SafeSetText(LeaderboardPillText, game::General, "wordly_keep_playing_wordcount",
                {{"num", std::to_string(finishedCount)}, {"total", std::to_string(words.size())}});
}

} // namespace client
