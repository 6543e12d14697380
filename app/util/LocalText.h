#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace client {

/// Placeholders and their replacements, in the order in which they are applied.
using Substitutions = std::vector<std::pair<std::string, std::string>>;

/// Returns a text from the General sheet of the localisation, in the player's language. Returns the key until the
/// localisation is loaded.
std::string LocalText(std::string_view key, const Substitutions& substitutions = {});

using LocalTextSource = std::function<std::string(std::string_view key, const Substitutions& substitutions)>;
void SetLocalTextSource(LocalTextSource source);

} // namespace client
