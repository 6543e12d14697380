#include "app/util/Json.h"

#include "app/util/Culture.h"
#include "app/util/StringUtils.h"
#include "platform/core/Log.h"

using platform::Time;

namespace client {

namespace {

const platform::Log jsonLog("client.DictionaryExtensions");

std::optional<std::int64_t> ToInteger(const json::value& value) {
    if (const auto* number = value.if_int64()) return *number;
    if (const auto* number = value.if_uint64(); number && std::in_range<std::int64_t>(*number)) return *number;
    return {};
}

std::optional<Time> ParseDate(std::string_view text) {
    const auto time = platform::ParseIsoTime(text);
    return time ? time : ParseLocalDate(text);
}

template <class Number>
std::vector<Number> IntegersOf(const json::object& dictionary, std::string_view key, std::vector<Number> defaultValue) {
    const json::array* list = SafeGetList(dictionary, key);
    if (!list) return defaultValue;
    std::vector<Number> numbers;
    for (const auto& element : *list)
        if (const auto number = ToInteger(element)) numbers.push_back(Number(*number));
    return numbers;
}

/// Converts the value of a key. Returns the default if the key is missing or the conversion fails.
template <class Map, class Value, class Convert>
Value ConvertOrDefault(const Map& dictionary, std::string_view key, Value defaultValue, Convert convert) {
    const auto found = dictionary.find(key);
    if (found == dictionary.end()) return defaultValue;
    const std::optional<Value> value = convert(std::get<1>(*found));
    return value ? *value : defaultValue;
}

} // namespace

std::expected<json::object, std::string> ParseJsonObject(std::string_view text) {
    boost::system::error_code error;
    json::value value = json::parse({text.data(), text.size()}, error);
    if (error) return std::unexpected(error.message());
    if (!value.is_object()) return std::unexpected("not a JSON object");
    return std::move(value.get_object());
}

std::string SafeGetString(const json::object& dictionary, std::string_view key, std::string_view defaultValue) {
    const json::value* value = dictionary.if_contains(key);
    return std::string(value && value->is_string() ? std::string_view(value->get_string()) : defaultValue);
}

std::int32_t SafeGetInt(const json::object& dictionary, std::string_view key, std::int32_t defaultValue) {
    return std::int32_t(SafeGetLong(dictionary, key, defaultValue));
}

std::int64_t SafeGetLong(const json::object& dictionary, std::string_view key, std::int64_t defaultValue) {
    const json::value* value = dictionary.if_contains(key);
    return value ? ToInteger(*value).value_or(defaultValue) : defaultValue;
}

float SafeGetFloat(const json::object& dictionary, std::string_view key, float defaultValue) {
    const json::value* value = dictionary.if_contains(key);
    return value && value->is_number() ? value->to_number<float>() : defaultValue;
}

bool SafeGetBool(const json::object& dictionary, std::string_view key, bool defaultValue) {
    const json::value* value = dictionary.if_contains(key);
    return value && value->is_bool() ? value->get_bool() : defaultValue;
}

Time SafeGetDateTime(const json::object& dictionary, std::string_view key, Time defaultValue) {
    const json::value* value = dictionary.if_contains(key);
    if (!value) return defaultValue;
    if (const auto* text = value->if_string()) return ParseDate(std::string_view(*text)).value_or(defaultValue);
    google::protobuf::Timestamp stamp;
    if (const auto seconds = ToInteger(*value)) {
        stamp.set_seconds(*seconds);
        return game::ToTime(stamp);
    }
    return defaultValue;
}

const json::object* SafeGetDict(const json::object& dictionary, std::string_view key,
                                const json::object* defaultValue) {
    const json::value* value = dictionary.if_contains(key);
    return value ? value->if_object() : defaultValue;
}

const json::array* SafeGetList(const json::object& dictionary, std::string_view key, const json::array* defaultValue) {
    const json::value* value = dictionary.if_contains(key);
    return value ? value->if_array() : defaultValue;
}

std::vector<std::int32_t> SafeGetIntList(const json::object& dictionary, std::string_view key,
                                         std::vector<std::int32_t> defaultValue) {
    return IntegersOf(dictionary, key, std::move(defaultValue));
}

std::vector<std::int64_t> SafeGetPidList(const json::object& dictionary, std::string_view key,
                                         std::vector<std::int64_t> defaultValue) {
    return IntegersOf(dictionary, key, std::move(defaultValue));
}

std::optional<std::vector<std::string>> SafeGetStringList(const json::object& dictionary, std::string_view key,
                                                          std::optional<std::vector<std::string>> defaultValue,
                                                          bool mustParse) {
    const json::array* list = SafeGetList(dictionary, key);
    if (!list) return defaultValue || !mustParse ? std::move(defaultValue) : std::vector<std::string>();
    std::vector<std::string> texts;
    for (const auto& element : *list) {
        if (const auto* text = element.if_string()) {
            texts.emplace_back(*text);
        } else if (!element.is_null()) {
            jsonLog.Error("Caught exception parsing list of type string {} is not a string", json::serialize(element));
            if (mustParse) return {};
        }
    }
    return texts;
}

std::string SafeGetString(const TextMap& dictionary, std::string_view key, std::string_view defaultValue) {
    return ConvertOrDefault(dictionary, key, std::string(defaultValue),
                            [](const std::string& text) { return std::optional(text); });
}

std::int32_t SafeGetInt(const TextMap& dictionary, std::string_view key, std::int32_t defaultValue) {
    return ConvertOrDefault(dictionary, key, defaultValue, ParseNumber<std::int32_t>);
}

std::int64_t SafeGetLong(const TextMap& dictionary, std::string_view key, std::int64_t defaultValue) {
    return ConvertOrDefault(dictionary, key, defaultValue, ParseNumber<std::int64_t>);
}

bool SafeGetBool(const TextMap& dictionary, std::string_view key, bool defaultValue) {
    return ConvertOrDefault(dictionary, key, defaultValue, ParseBool);
}

Time SafeGetDateTime(const TextMap& dictionary, std::string_view key, Time defaultValue) {
    return ConvertOrDefault(dictionary, key, defaultValue, ParseDate);
}

std::expected<std::string, std::string> FormatJson(std::string_view text) {
    std::string result;
    int depth = 0;
    bool inString = false, escaped = false;
    const auto breakLine = [&] { result.append("\n").append(4 * depth, ' '); };
    for (const char c : text) {
        if (inString) {
            result += c;
            if (c == '"' && !escaped) inString = false;
            escaped = c == '\\' && !escaped;
            continue;
        }
        if (c == '}' || c == ']') {
            if (--depth < 0) return std::unexpected("unbalanced closing bracket");
            breakLine();
        }
        result += c;
        if (c == '{' || c == '[') {
            ++depth;
            breakLine();
        }
        if (c == ',') breakLine();
        if (c == ':') result += ' ';
        inString = c == '"';
    }
    return result;
}

} // namespace client
