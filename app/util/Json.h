#pragma once

#include "platform/core/Time.h"

#include <boost/json.hpp>

#include <cstdint>
#include <expected>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace client {

namespace json = boost::json;

/// Parses a JSON object. If the text does not contain one, the error says why.
std::expected<json::object, std::string> ParseJsonObject(std::string_view text);

/// Returns the value of a key. Returns the default if the key is missing or the value has another type. These functions
/// do not convert: 1.0 is not an integer, and "1" is not a number.
std::string SafeGetString(const json::object& dictionary, std::string_view key, std::string_view defaultValue = {});
/// Like SafeGetLong, but returns only the low 32 bits of the number.
std::int32_t SafeGetInt(const json::object& dictionary, std::string_view key, std::int32_t defaultValue = 0);
std::int64_t SafeGetLong(const json::object& dictionary, std::string_view key, std::int64_t defaultValue = 0);
float SafeGetFloat(const json::object& dictionary, std::string_view key, float defaultValue = 0);
bool SafeGetBool(const json::object& dictionary, std::string_view key, bool defaultValue = false);
/// Parses seconds since 1970, or a date as text. A date without a time zone is UTC.
platform::Time SafeGetDateTime(const json::object& dictionary, std::string_view key, platform::Time defaultValue = {});

/// Returns the object or list of a key. Returns the default if the key is missing, and null if its value has another
/// type.
const json::object* SafeGetDict(const json::object& dictionary, std::string_view key,
                                const json::object* defaultValue = nullptr);
const json::array* SafeGetList(const json::object& dictionary, std::string_view key,
                               const json::array* defaultValue = nullptr);

/// Returns the integers of a list. Skips elements of other types.
std::vector<std::int32_t> SafeGetIntList(const json::object& dictionary, std::string_view key,
                                         std::vector<std::int32_t> defaultValue = {});
/// Like SafeGetIntList, for the 64-bit ids of players.
std::vector<std::int64_t> SafeGetPidList(const json::object& dictionary, std::string_view key,
                                         std::vector<std::int64_t> defaultValue = {});

/// Returns the texts in a list, and skips all other elements. If `mustParse` is true, returns none if the list contains
/// anything but texts and nulls.
std::optional<std::vector<std::string>> SafeGetStringList(const json::object& dictionary, std::string_view key,
                                                          std::optional<std::vector<std::string>> defaultValue,
                                                          bool mustParse);

/// A map whose values are all texts. The functions for it work like those above, but convert the text to the requested
/// type.
using TextMap = std::map<std::string, std::string, std::less<>>;
std::string SafeGetString(const TextMap& dictionary, std::string_view key, std::string_view defaultValue = {});
std::int32_t SafeGetInt(const TextMap& dictionary, std::string_view key, std::int32_t defaultValue = 0);
std::int64_t SafeGetLong(const TextMap& dictionary, std::string_view key, std::int64_t defaultValue = 0);
bool SafeGetBool(const TextMap& dictionary, std::string_view key, bool defaultValue = false);
platform::Time SafeGetDateTime(const TextMap& dictionary, std::string_view key, platform::Time defaultValue = {});

/// Adds line breaks and indentation to a compact JSON text. Fails if the text closes more brackets than it opens.
std::expected<std::string, std::string> FormatJson(std::string_view text);

} // namespace client
