// Checks the boards in data/levels and packs them for the game. Called by the build.
#include "levels/LevelPacker.h"

int main(int count, char** arguments) try {
    if (count != 4) {
        fmt::print(stderr, "levelpacker LEVELS PICTURES CONTENT\n");
        return 2;
    }
    const auto errors = client::PackLevels(arguments[1], arguments[2], arguments[3]);
    for (const auto& error : errors) fmt::print(stderr, "{}/{}\n", arguments[1], error);
    return errors.empty() ? 0 : 1;
} catch (const std::exception& error) {
    fmt::print(stderr, "levelpacker: {}\n", error.what());
    return 1;
}
