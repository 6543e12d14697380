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

/// Reads an object sent by somebody else. The error says what is wrong with the text.
std::expected<json::object, std::string> ParseJsonObject(std::string_view text);

/// A value of a parsed object, or the default where the key is missing or holds something else. Numbers count as whole
/// only when written without a decimal point; texts are never read as numbers.
std::string SafeGetString(const json::object& dictionary, std::string_view key, std::string_view defaultValue = {});
/// A number that is too large keeps its low 32 bits.
std::int32_t SafeGetInt(const json::object& dictionary, std::string_view key, std::int32_t defaultValue = 0);
std::int64_t SafeGetLong(const json::object& dictionary, std::string_view key, std::int64_t defaultValue = 0);
float SafeGetFloat(const json::object& dictionary, std::string_view key, float defaultValue = 0);
bool SafeGetBool(const json::object& dictionary, std::string_view key, bool defaultValue = false);
/// Seconds since 1970, or a date as text; without a time zone it is UTC.
platform::Time SafeGetDateTime(const json::object& dictionary, std::string_view key, platform::Time defaultValue = {});

/// The stored object or list. The default stands in only for a missing key; another kind of value gives none.
const json::object* SafeGetDict(const json::object& dictionary, std::string_view key,
                                const json::object* defaultValue = nullptr);
const json::array* SafeGetList(const json::object& dictionary, std::string_view key,
                               const json::array* defaultValue = nullptr);

/// The whole numbers of a list; everything else in it is skipped.
std::vector<std::int32_t> SafeGetIntList(const json::object& dictionary, std::string_view key,
                                         std::vector<std::int32_t> defaultValue = {});
/// Reads a list of players' ids.
std::vector<std::int64_t> SafeGetPidList(const json::object& dictionary, std::string_view key,
                                         std::vector<std::int64_t> defaultValue = {});

/// The texts of a list; nulls in it are skipped and anything else is logged. With `mustParse`, one wrong element gives
/// none at all, while a missing list is an empty one.
std::optional<std::vector<std::string>> SafeGetStringList(const json::object& dictionary, std::string_view key,
                                                          std::optional<std::vector<std::string>> defaultValue,
                                                          bool mustParse);

/// Values that are still texts, and what reads them.
using TextMap = std::map<std::string, std::string, std::less<>>;
std::string SafeGetString(const TextMap& dictionary, std::string_view key, std::string_view defaultValue = {});
std::int32_t SafeGetInt(const TextMap& dictionary, std::string_view key, std::int32_t defaultValue = 0);
std::int64_t SafeGetLong(const TextMap& dictionary, std::string_view key, std::int64_t defaultValue = 0);
bool SafeGetBool(const TextMap& dictionary, std::string_view key, bool defaultValue = false);
platform::Time SafeGetDateTime(const TextMap& dictionary, std::string_view key, platform::Time defaultValue = {});

/// Re-indents a compact JSON text for reading. Fails when it closes more brackets than it opens.
std::expected<std::string, std::string> FormatJson(std::string_view text);

} // namespace client
