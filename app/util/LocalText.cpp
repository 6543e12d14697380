#include "app/util/LocalText.h"

namespace client {

namespace {
LocalTextSource textSource;
}

std::string LocalText(std::string_view key, const Substitutions& substitutions) {
    return textSource ? textSource(key, substitutions) : std::string(key);
}

void SetLocalTextSource(LocalTextSource source) { textSource = std::move(source); }

} // namespace client
