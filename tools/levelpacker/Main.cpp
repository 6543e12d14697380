// Run by the build: checks data/levels and packs it for the game.
#include "levels/LevelPacker.h"

int main(int count, char** arguments) try {
    if (count != 4) {
        fmt::print(stderr, "levelpacker LEVELS PICTURES CONTENT\n");
        return 2;
    }
    const auto faults = client::PackLevels(arguments[1], arguments[2], arguments[3]);
    for (const auto& fault : faults) fmt::print(stderr, "{}/{}\n", arguments[1], fault);
    return faults.empty() ? 0 : 1;
} catch (const std::exception& error) {
    fmt::print(stderr, "levelpacker: {}\n", error.what());
    return 1;
}
