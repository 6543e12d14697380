#include "modes/word_jumble/WordJumbleData.h"
#include "platform/core/Files.h"

namespace client {

namespace {
constexpr size_t minWeeks = 3 * 52;

std::string Sorted(std::string letters) {
    std::ranges::sort(letters);
    return letters;
}
} // namespace

std::vector<std::string> PackWordJumble(const std::filesystem::path& words, const std::filesystem::path& assets,
                                        const std::filesystem::path& content) {
    const auto text = platform::ReadFile(words / "jumble_weeks.txt");
    if (!text) return {text.error()};
    const auto data = ReadWordJumbleData(*text);
    if (!data) return {"jumble_weeks.txt: " + data.error()};

    std::vector<std::string> errors;
    const auto requirePicture = [&](const std::string& name) {
        if (!std::filesystem::exists(assets / (name + ".svg"))) errors.push_back(name + ": there is no such picture");
    };
    std::map<std::string, int> lastWeeks;
    for (int week = 0; week < int(data->puzzles.size()); ++week) {
        const auto& puzzle = data->puzzles[size_t(week)];
        if (Sorted(puzzle.PhraseLetters()) != Sorted(puzzle.LettersToCollect()))
            errors.push_back(fmt::format("\"{}\" is not made of the letters of its words", puzzle.phraseGuess));
        requirePicture(JumblePhrasePicture(puzzle.icon));
        for (const auto& round : puzzle.rounds) {
            requirePicture(JumbleWordPicture(round.word));
            const auto [lastWeek, isNew] = lastWeeks.try_emplace(round.word, week);
            if (!isNew && week - lastWeek->second < minWeeksBetweenRepeats)
                errors.push_back(fmt::format("\"{}\" repeats \"{}\" within a year", puzzle.phraseGuess, round.word));
            lastWeek->second = week;
        }
    }
    if (data->puzzles.size() < minWeeks) errors.emplace_back("jumble_weeks.txt: fewer weeks than three years have");
    if (!errors.empty()) return errors;
    std::filesystem::create_directories((content / wordJumbleFile).parent_path());
    if (const int error = platform::ReplaceFile(content / wordJumbleFile, *text))
        return {fmt::format("{}: cannot be written: {}", wordJumbleFile, std::strerror(error))};
    return {};
}

} // namespace client
