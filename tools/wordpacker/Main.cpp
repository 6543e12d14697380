// Run by the build: checks the words of each language in data/words and packs them for the game.
#include "modes/wordly/WordLists.h"

int main(int count, char** arguments) try {
    if (count != 3) {
        fmt::print(stderr, "wordpacker WORDS CONTENT\n");
        return 2;
    }
    bool isGood = true;
    for (const auto& language : std::filesystem::directory_iterator(arguments[1])) {
        if (!language.is_directory()) continue;
        const auto name = language.path().filename();
        for (const auto& fault :
             client::PackWords(language.path(), std::filesystem::path(arguments[2]) / "WordlyFiles" / name)) {
            fmt::print(stderr, "{}/{}\n", language.path().string(), fault);
            isGood = false;
        }
    }
    return isGood ? 0 : 1;
} catch (const std::exception& error) {
    fmt::print(stderr, "wordpacker: {}\n", error.what());
    return 1;
}
