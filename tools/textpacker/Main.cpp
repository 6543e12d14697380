#include "ui/localization/TextPacker.h"

int main(int argc, char** argv) {
    if (argc != 3) {
        fmt::print(stderr, "textpacker TEXTS OUTPUT\n");
        return 2;
    }
    const auto done = client::PackTexts(argv[1], argv[2]);
    if (done) return 0;
    fmt::print(stderr, "error: {}\n", done.error());
    return 1;
}
