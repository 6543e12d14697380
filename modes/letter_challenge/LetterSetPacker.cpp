#include "modes/letter_challenge/LetterSets.h"
#include "modes/wordgraph/DawgBuilder.h"
#include "modes/wordgraph/DawgFiles.h"
#include "platform/core/Files.h"

namespace client {

std::vector<std::string> PackLetterChallenge(const std::filesystem::path& words, const std::filesystem::path& content) {
    const auto letterSetText = platform::ReadFile(words / "letter_sets.txt"),
               dictionaryText = platform::ReadFile(words / "dictionary.txt");
    if (!letterSetText || !dictionaryText) return {(letterSetText ? dictionaryText : letterSetText).error()};
    DawgBuilder<bool> builder;
    for (const auto word : std::views::split(*dictionaryText, '\n'))
        if (!word.empty()) builder.Insert(std::string_view(word.begin(), word.end()), true);
    const auto dictionary = builder.BuildDawg();

    std::vector<std::string> errors;
    const auto letterSets = ReadLetterSets(*letterSetText);
    const auto lines = size_t(std::ranges::count(*letterSetText, '\n'));
    if (letterSets.size() != lines)
        errors.push_back(fmt::format("letter_sets.txt: {} of {} lines can be used", letterSets.size(), lines));
    for (const auto& set : letterSets)
        for (const auto& word : set.Words()) {
            if (!CanBeSpelled(word, set.Letters))
                errors.push_back(fmt::format("{} cannot be spelled with {}", word, set.Letters));
            if (!dictionary[word]) errors.push_back(fmt::format("{} is not in the dictionary", word));
        }
    if (!errors.empty()) return errors;
    std::filesystem::create_directories((content / letterSetFile).parent_path());
    for (const auto& [name, bytes] :
         {std::pair(letterSetFile, *letterSetText), {dictionaryFile, SaveAsYaleDawg(dictionary)}})
        if (const int error = platform::ReplaceFile(content / name, bytes))
            return {fmt::format("{}: cannot be written: {}", name, std::strerror(error))};
    return {};
}

} // namespace client
