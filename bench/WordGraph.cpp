// Measures loading the dictionary of the letter challenge, and looking up a word.
#include "content/PackedContent.h"
#include "modes/letter_challenge/LetterSets.h"
#include "modes/wordgraph/DawgFiles.h"
#include "platform/core/Files.h"

#include <benchmark/benchmark.h>

namespace client {
namespace {

std::string DictionaryBytes() { return platform::ReadFile(PackedContentFolder() / dictionaryFile).value(); }

void OpenWordGraph(benchmark::State& state) {
    const std::string bytes = DictionaryBytes();
    for (auto _ : state) benchmark::DoNotOptimize(Dawg<bool>::Load(bytes));
    state.counters["bytes"] = double(bytes.size());
}
BENCHMARK(OpenWordGraph)->Unit(benchmark::kMillisecond);

void FindInWordGraph(benchmark::State& state) {
    const auto words = Dawg<bool>::Load(DictionaryBytes()).value();
    const std::string word = state.range(0) ? "mastery" : "masterx";
    for (auto _ : state) benchmark::DoNotOptimize(words[word]);
}
BENCHMARK(FindInWordGraph)->ArgName("is_word")->Arg(0)->Arg(1);

} // namespace
} // namespace client
