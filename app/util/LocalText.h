#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace client {

/// Names and the texts that take their places, in the order in which they are filled in.
using Substitutions = std::vector<std::pair<std::string, std::string>>;

/// A text of the General sheet in the player's language. The localisation provides it once it runs; until then a key
/// stands for itself.
std::string LocalText(std::string_view key, const Substitutions& substitutions = {});

using LocalTextSource = std::function<std::string(std::string_view key, const Substitutions& substitutions)>;
void SetLocalTextSource(LocalTextSource source);

} // namespace client
