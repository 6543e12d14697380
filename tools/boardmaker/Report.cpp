#include "tools/boardmaker/Report.h"

#include "tools/boardmaker/Collection.h"
#include "tools/boardmaker/Vocabulary.h"

#include <boost/algorithm/string/case_conv.hpp>

namespace boardmaker {

namespace {

constexpr size_t shownExamples = 40;

/// Returns the words in a clue that have more than three letters, in lower case.
std::vector<std::string> ContentWords(std::string_view clue) {
    std::vector<std::string> result;
    std::string word;
    for (const char c : boost::to_lower_copy(std::string(clue)) + ' ') {
        if (std::isalpha(c))
            word += c;
        else if (word.size() > 3)
            result.push_back(std::exchange(word, ""));
        else
            word.clear();
    }
    return result;
}

bool ShareMeaning(std::string_view one, std::string_view other) {
    const auto others = ContentWords(other);
    return std::ranges::any_of(ContentWords(one), [&](const auto& word) {
        return std::ranges::any_of(others, [&](const auto& second) { return AreRelated(word, second); });
    });
}

/// Returns the pattern of a clue that is too vague, such as "somebody's place" for "Fox's place". Returns an empty text
/// for all other clues.
std::string GetClichePattern(std::string_view clue) {
    static constexpr std::string_view clichePatterns[] = {"place", "need",  "partner", "part", "job", "home",
                                                          "wear",  "thing", "want",    "gift", "one"};
    const auto owner = clue.find("'s ");
    if (owner == clue.npos) return "";
    auto thing = clue.substr(owner + 3);
    if (thing.ends_with('s')) thing.remove_suffix(1);
    return std::ranges::find(clichePatterns, thing) == std::end(clichePatterns) ? ""
                                                                                : "somebody's " + std::string(thing);
}

struct Finding {
    std::string title;
    std::vector<std::string> examples;

    std::string Text() const {
        std::string text = fmt::format("{}: {}\n", title, examples.size());
        for (const auto& example : examples | std::views::take(shownExamples)) text += "  " + example + "\n";
        return text;
    }
};

/// Returns a summary of the boards in a file, such as the number of words in a board. It also says how many boards lie
/// between two uses of the same word.
std::string Describe(const std::string& file, const std::vector<client::CrosswordLevel>& boards) {
    std::map<std::string_view, std::vector<int>> boardsOf; // key: word; value: indices of the boards that contain it
    std::vector<int> gaps;
    double words = 0, letters = 0, inflected = 0;
    int maxShared = 0;
    for (int i = 0; i < int(boards.size()); ++i) {
        std::map<int, int> shared;
        for (const auto& word : boards[i].words) {
            ++words;
            letters += double(word.answer.size());
            inflected += IsInflected(word.answer);
            auto& previousBoards = boardsOf[word.answer];
            if (!previousBoards.empty()) gaps.push_back(i - previousBoards.back());
            for (const int board : previousBoards) maxShared = std::max(maxShared, ++shared[board]);
            previousBoards.push_back(i);
        }
    }
    std::ranges::sort(gaps);
    const auto gapQuantile = [&](double share) { return gaps.empty() ? 0 : gaps[size_t(double(gaps.size()) * share)]; };
    return fmt::format(
        "{}: {} boards of {:.1f} words with {:.2f} letters, {:.1f} of them plurals or past forms; no two "
        "boards share more than {} words; boards between uses of a word: median {}, 10th percentile {}\n",
        file, boards.size(), words / double(boards.size()), letters / words, inflected / double(boards.size()),
        maxShared, gapQuantile(.5), gapQuantile(.1));
}

} // namespace

std::string Report(const std::vector<client::CluedWord>& words, const client::LongWords& longWords,
                   const Boards& boards) {
    std::string text;
    std::map<std::string, int> uses;
    for (const auto& [file, fileBoards] : boards) {
        text += Describe(file, fileBoards);
        for (const auto& board : fileBoards)
            for (const auto& word : board.words) ++uses[word.answer];
    }
    // The words, each with its number of boards per clue. This number is negative, so that sorting puts the most used
    // words first.
    std::vector<std::pair<double, const client::CluedWord*>> wordsByUse;
    Finding reworded{"Words whose clues all have the same meaning", {}};
    std::set<std::string> tooLongWords;
    std::map<std::string, int> clichePatterns;
    size_t clues = 0;
    for (const auto& word : words) {
        wordsByUse.emplace_back(-double(uses[word.answer]) / double(word.clues.size()), &word);
        const auto sharesMeaning = [&](const auto& clue) { return ShareMeaning(word.clues.front(), clue); };
        if (word.clues.size() > 1 && std::ranges::all_of(word.clues | std::views::drop(1), sharesMeaning))
            reworded.examples.push_back(fmt::format("{}: {}", word.answer, fmt::join(word.clues, " / ")));
        for (const auto& clue : word.clues) {
            if (const auto clichePattern = GetClichePattern(clue); !clichePattern.empty())
                ++clichePatterns[clichePattern];
            for (auto& piece : ContentWords(clue))
                if (client::CountClueLines(longWords.MarkBreaks(piece)) == client::tooManyLines)
                    tooLongWords.insert(std::move(piece));
        }
        clues += word.clues.size();
    }
    std::ranges::sort(wordsByUse);
    text += fmt::format("{} words, {} clues\nWords with the most boards per clue:\n", words.size(), clues);
    for (const auto& [negativeUse, word] : wordsByUse | std::views::take(shownExamples))
        text += fmt::format("  {} on {} boards: {}\n", word->answer, uses[word->answer], fmt::join(word->clues, " / "));
    text += reworded.Text();
    text += fmt::format("Words too wide for a line, to be split in long-words.txt: {}\n", fmt::join(tooLongWords, " "));
    for (const auto& [clichePattern, count] : clichePatterns) text += fmt::format("{}: {}\n", clichePattern, count);
    return text;
}

} // namespace boardmaker
