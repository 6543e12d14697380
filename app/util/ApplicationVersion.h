#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "protocol/values.pb.h"

namespace game {

/// Reads "2.5.7"; what follows a third point is ignored. A text that is no version is logged and gives none;
/// `.value_or(ApplicationVersion())` then goes on with 0.0.0.
std::optional<ApplicationVersion> ParseApplicationVersion(std::string_view text);
/// "2.5.007"
std::string ToVersionString(const ApplicationVersion& version);

/// Whether the version is the other one or a later one.
bool IsAtleast(const ApplicationVersion& version, const ApplicationVersion& other);
/// A text that is no version counts as 0.0.0.
bool IsAtleast(const ApplicationVersion& version, std::string_view other);
bool IsAfter(const ApplicationVersion& version, const ApplicationVersion& other);
bool IsExactly(const ApplicationVersion& version, const ApplicationVersion& other);

} // namespace game
