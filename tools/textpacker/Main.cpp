#include "ui/localization/TextPacker.h"

int main(int argc, char** argv) {
    if (argc != 3) {
        fmt::print(stderr, "textpacker TEXTS OUTPUT\n");
        return 2;
    }
    const auto result = client::PackTexts(argv[1], argv[2]);
    if (result) return 0;
    fmt::print(stderr, "error: {}\n", result.error());
    return 1;
}
