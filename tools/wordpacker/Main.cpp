// Checks the words of each language in data/words and packs them for the game. Called by the build.
#include "modes/letter_challenge/LetterSets.h"
#include "modes/word_jumble/WordJumbleData.h"
#include "modes/wordly/WordLists.h"

int main(int count, char** arguments) try {
    if (count != 4) {
        fmt::print(stderr, "wordpacker WORDS ASSETS CONTENT\n");
        return 2;
    }
    bool isGood = true;
    for (const auto& language : std::filesystem::directory_iterator(arguments[1])) {
        if (!language.is_directory()) continue;
        const std::filesystem::path content = arguments[3];
        auto errors = client::PackWords(language.path(), content / "WordlyFiles" / language.path().filename());
        if (language.path().filename() == "en-US") { // the other daily games exist only in English
            std::ranges::move(client::PackLetterChallenge(language.path(), content), std::back_inserter(errors));
            std::ranges::move(client::PackWordJumble(language.path(), arguments[2], content),
                              std::back_inserter(errors));
        }
        for (const auto& error : errors) fmt::print(stderr, "{}/{}\n", language.path().string(), error);
        isGood &= errors.empty();
    }
    return isGood ? 0 : 1;
} catch (const std::exception& error) {
    fmt::print(stderr, "wordpacker: {}\n", error.what());
    return 1;
}
