// Measures the daily words without drawing: opening their board, checking a guess, and saving a year of words.
#include "bench/RunningGame.h"
#include "modes/wordly/WordlyGameScreen.h"

#include <benchmark/benchmark.h>

namespace client {
namespace {

struct WordlyFixture : PlayerFixture {
    WordlyFixture() { ServiceLocator::WordlyManager = std::make_shared<WordlyManager>(); }
    ~WordlyFixture() { ServiceLocator::WordlyManager = nullptr; }
    WordlyActiveBoardWord Today() const {
        const auto word = ServiceLocator::WordlyManager->GetActiveWord(ServiceLocator::WordlyManager->EasyBoardEtid());
        while (!word.IsReady()) platform::Engine::Get().Step();
        return word.Result();
    }
};

void OpenWordlyBoard(benchmark::State& state) {
    WordlyFixture fixture;
    for (auto _ : state) {
        auto* node = platform::Assets::Get().Create("UI/Wordly/WordlyGameScreen");
        const auto shown = node->Get<WordlyGameScreen>()->OnAboutToShow({});
        while (!shown.IsReady()) fixture.engine.Step();
        state.PauseTiming();
        platform::DestroyNow(*node);
        state.ResumeTiming();
    }
}
BENCHMARK(OpenWordlyBoard)->Unit(benchmark::kMillisecond);

void CheckWordlyGuess(benchmark::State& state) {
    WordlyFixture fixture;
    const auto word = fixture.Today();
    auto& board = GameState::Player->record.mutable_wordly_board_states()->at(word.gameBoardEtid);
    for (auto _ : state) {
        // With an argument of 1, creates a new manager, which loads the word list again.
        if (state.range(0)) ServiceLocator::WordlyManager = std::make_shared<WordlyManager>();
        const auto result = ServiceLocator::WordlyManager->SubmitWord(word, "crane");
        while (!result.IsReady()) fixture.engine.Step();
        board.mutable_board_word_states()->at(word.dateOffset).clear_guesses();
    }
}
BENCHMARK(CheckWordlyGuess)->ArgName("first")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

/// Reports by how much a year with two words a day increases the size of the save. The player needs four guesses per
/// word, and a hint for every fifth word.
void YearOfWordlyWords(benchmark::State& state) {
    game::Player player;
    auto& boards = *player.mutable_wordly_board_states();
    const auto now = game::ToTimestamp(platform::UtcClock::now());
    for (const int board : {1'000'001, 1'000'002})
        for (int day = 0; day < 365; ++day) {
            auto& word = (*boards[board].mutable_board_word_states())[day + 300];
            word.set_word("crane");
            for (const char* guess : {"slate", "grain", "brace", "crane"}) word.add_guesses(guess);
            word.set_date_offset(day + 300);
            *word.mutable_start_time() = *word.mutable_last_start_time() = now;
            word.set_finished(true);
            word.set_finishedcorrectly(true);
            word.set_play_time_ms(95'000);
            if (day % 5 != 0) continue;
            word.add_shown_letters()->set_letter_index(3);
            for (const char* letter : {"q", "x"}) (*word.mutable_power_up_letter_states())[letter] = 0;
        }
    for (auto _ : state) benchmark::DoNotOptimize(player.SerializeAsString());
    state.counters["bytes"] = double(player.ByteSizeLong());
}
BENCHMARK(YearOfWordlyWords)->Unit(benchmark::kMicrosecond);

} // namespace
} // namespace client
