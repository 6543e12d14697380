#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "protocol/values.pb.h"

namespace game {

/// Parses a version such as "2.5.7". Ignores anything after a third dot.
std::optional<ApplicationVersion> ParseApplicationVersion(std::string_view text);
/// Formats a version with three digits in its last part: "2.5.007" for version 2.5.7.
std::string ToVersionString(const ApplicationVersion& version);

/// Whether `version` is `other` or later.
bool IsAtleast(const ApplicationVersion& version, const ApplicationVersion& other);
/// Like the function above, with the other version as a text. An invalid text counts as version 0.0.0.
bool IsAtleast(const ApplicationVersion& version, std::string_view other);
bool IsAfter(const ApplicationVersion& version, const ApplicationVersion& other);
bool IsExactly(const ApplicationVersion& version, const ApplicationVersion& other);

} // namespace game
