#include "app/util/StringUtils.h"

#include "app/GameConstants.h"
#include "app/util/Unicode.h"

#include <unicode/brkiter.h>

namespace client {

namespace {

constexpr std::string_view emphasisTextColor = "FF2E65";

constexpr bool IsDigit(char c) { return c >= '0' && c <= '9'; }
constexpr bool IsLetter(char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); }

/// Returns the first `length` UTF-16 units of a text, or one less if the cut would split a surrogate pair.
std::u16string_view FirstUnits(std::u16string_view text, size_t length) {
    if (length > 0 && length < text.size() && U16_IS_LEAD(text[length - 1])) --length;
    return text.substr(0, length);
}
std::u16string_view LastUnits(std::u16string_view text, size_t length) {
    if (length > 0 && length < text.size() && U16_IS_TRAIL(text[text.size() - length])) --length;
    return text.substr(text.size() - length);
}

} // namespace

std::string ReplaceAll(std::string text, std::string_view from, std::string_view to) {
    for (size_t at = text.find(from); at != std::string::npos; at = text.find(from, at + to.size()))
        text.replace(at, from.size(), to);
    return text;
}

std::string ApplyWildCards(std::string text) {
    text = ReplaceAll(std::move(text), "<strong>", fmt::format("<color=#{}>", emphasisTextColor));
    text = ReplaceAll(std::move(text), "<br>", "\n");
    text = ReplaceAll(std::move(text), "%APP_NAME%", GameConstants::AppDisplayName);
    return ReplaceAll(std::move(text), "</strong>", "</color>");
}

std::string ReverseApplyWildCards(std::string text) { return ReplaceAll(std::move(text), "\n", "<br>"); }

std::string WrapWithRichTextBoldTag(std::string_view body) { return fmt::format("<b>{}</b>", body); }
std::string WrapWithRichTextItalicsTag(std::string_view body) { return fmt::format("<i>{}</i>", body); }
std::string WrapWithRichTextColorTag(std::string_view body, std::string_view color) {
    return fmt::format("<color={}>{}</color>", color, body);
}
std::string WrapWithRichTextSizeTag(std::string_view body, int size) {
    return fmt::format("<size={}>{}</size>", size, body);
}

std::string UriCombine(std::initializer_list<std::string_view> parts) {
    std::string result;
    for (std::string_view part : parts) {
        while (part.starts_with('/')) part.remove_prefix(1);
        while (part.ends_with('/')) part.remove_suffix(1);
        if (std::ranges::all_of(result, platform::IsBlank))
            result = part;
        else
            result.append("/").append(part);
    }
    return result;
}

std::string ReplaceSmartQuotes(std::string text) {
    for (const char* quote : {"\u2018", "\u2019"}) text = ReplaceAll(std::move(text), quote, "'");
    for (const char* quote : {"\u201C", "\u201D"}) text = ReplaceAll(std::move(text), quote, "\"");
    return text;
}

std::string ScrubJsonString(std::string rawJson) { return ReplaceSmartQuotes(std::move(rawJson)); }

std::string ReplaceSoftHyphens(std::string text) { return ReplaceAll(std::move(text), "#", "\u00AD"); }

std::string PreparePossibleEmojiText(std::string_view text) {
    return ReplaceAll(ReplaceAll(std::string(text), "\uFE0E", ""), "\uFE0F", "");
}

std::string TruncateString(std::string_view text, int maxLength, std::string_view message) {
    if (maxLength <= 0) return {};
    const auto utf16Text = ToUtf16(text), utf16Message = ToUtf16(message);
    const size_t limit = maxLength;
    if (utf16Text.size() <= limit) return std::string(text);
    if (limit <= utf16Message.size()) return ToUtf8(FirstUnits(utf16Text, limit));
    return ToUtf8(FirstUnits(utf16Text, limit - utf16Message.size())).append(message);
}

std::string TruncateStringMiddle(std::string_view text, int maxLength, std::string_view message) {
    if (maxLength <= 0) return {};
    const auto utf16Text = ToUtf16(text), utf16Message = ToUtf16(message);
    const size_t limit = maxLength;
    if (utf16Text.size() <= limit) return std::string(text);
    const bool hasRoom = limit > utf16Message.size();
    const size_t half = (hasRoom ? limit - utf16Message.size() : limit) / 2;
    return ToUtf8(FirstUnits(utf16Text, half))
        .append(hasRoom ? message : "")
        .append(ToUtf8(LastUnits(utf16Text, half)));
}

std::vector<std::string> GraphemeClusters(std::string_view text) {
    const auto whole = icu::UnicodeString::fromUTF8(icu::StringPiece(text.data(), std::int32_t(text.size())));
    UErrorCode status = U_ZERO_ERROR;
    const std::unique_ptr<icu::BreakIterator> breaks(
        icu::BreakIterator::createCharacterInstance(icu::Locale::getRoot(), status));
    if (U_FAILURE(status)) throw std::runtime_error("ICU has no rules for character boundaries");
    breaks->setText(whole);
    std::vector<std::string> clusters;
    for (std::int32_t from = breaks->first(), to = breaks->next(); to != icu::BreakIterator::DONE;
         from = std::exchange(to, breaks->next()))
        whole.tempSubStringBetween(from, to).toUTF8String(clusters.emplace_back());
    return clusters;
}

std::string Reverse(std::string_view text) {
    std::string result;
    for (const auto& cluster : GraphemeClusters(text) | std::views::reverse) result += cluster;
    return result;
}

template <std::integral Number> std::optional<Number> ParseNumber(std::string_view text) {
    text = Trim(text);
    if (text.starts_with('+') && text.size() > 1 && IsDigit(text[1])) text.remove_prefix(1);
    Number number{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || end != text.data() + text.size()) return {};
    return number;
}
template std::optional<std::int32_t> ParseNumber(std::string_view);
template std::optional<std::int64_t> ParseNumber(std::string_view);

std::optional<bool> ParseBool(std::string_view text) {
    const auto equals = [word = Trim(text)](std::string_view other) {
        return std::ranges::equal(word, other, {}, [](char c) { return c >= 'A' && c <= 'Z' ? char(c + 32) : c; });
    };
    if (equals("true")) return true;
    if (equals("false")) return false;
    return {};
}

namespace {

/// Removes the part of an e-mail address before the "@" from `rest`. Returns false if this part is invalid.
bool SkipLocalPart(std::string_view& rest) {
    if (rest.starts_with('"')) {
        size_t at = 1;
        for (; at < rest.size() && rest[at] != '"'; ++at) {
            if (rest[at] == '\r') return false;
            if (rest[at] == '\\' && (++at == rest.size() || !std::string_view("\"\r\\").contains(rest[at])))
                return false;
        }
        rest.remove_prefix(std::min(at + 1, rest.size()));
        return true;
    }
    const std::string_view local = rest.substr(0, rest.find('@'));
    rest.remove_prefix(local.size());
    return !local.empty() && !local.starts_with('.') && !local.ends_with('.') && !local.contains("..") &&
           std::ranges::all_of(local, [](char c) {
               return IsLetter(c) || IsDigit(c) || std::string_view("-!#$%&'*+/=?^_`{|}~.").contains(c);
           });
}

} // namespace

bool IsValidEmail(std::string_view email) {
    if (!SkipLocalPart(email) || !email.starts_with('@')) return false;
    const std::string_view host = email.substr(1);
    const size_t lastDot = host.rfind('.');
    if (lastDot == std::string_view::npos || lastDot == 0) return false;
    const std::string_view domain = host.substr(0, lastDot), topLevel = host.substr(lastDot + 1);
    const auto isEnd = [](char c) { return IsLetter(c) || IsDigit(c); };
    return topLevel.size() >= 2 && std::ranges::all_of(topLevel, IsLetter) && isEnd(domain.front()) &&
           isEnd(domain.back()) && std::ranges::all_of(domain, [&](char c) {
               return isEnd(c) || std::string_view("_.-").contains(c) || (c & 0x80); // non-ASCII letters
           });
}

int LevenshteinDistance(std::string_view from, std::string_view to) {
    const auto s = ToUtf16(from), t = ToUtf16(to);
    std::vector<int> row(t.size() + 1);
    std::iota(row.begin(), row.end(), 0);
    for (size_t i = 1; i <= s.size(); ++i) {
        int diagonal = std::exchange(row[0], int(i));
        for (size_t j = 1; j <= t.size(); ++j) {
            const int replaced = diagonal + (s[i - 1] != t[j - 1]);
            diagonal = row[j];
            row[j] = std::min({replaced, row[j] + 1, row[j - 1] + 1});
        }
    }
    return row.back();
}

namespace {
constexpr std::string_view base64Digits = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
}

std::string Base64Encode(std::string_view bytes) {
    std::string text;
    for (size_t at = 0; at < bytes.size(); at += 3) {
        const std::string_view group = bytes.substr(at, 3);
        std::uint32_t bits = 0;
        for (size_t i = 0; i < 3; ++i) bits = bits << 8 | (i < group.size() ? std::uint8_t(group[i]) : 0);
        for (size_t i = 0; i < 4; ++i) text += i <= group.size() ? base64Digits[bits >> (18 - 6 * i) & 63] : '=';
    }
    return text;
}

std::optional<std::string> Base64Decode(std::string_view text) {
    if (text.size() % 4 != 0) return {};
    const size_t padding = text.ends_with("==") ? 2 : text.ends_with('=') ? 1 : 0;
    text.remove_suffix(padding);
    std::string bytes;
    std::uint32_t bits = 0;
    for (int filled = 0; const char c : text) {
        const size_t value = base64Digits.find(c);
        if (value == std::string_view::npos) return {};
        bits = bits << 6 | std::uint32_t(value);
        filled += 6;
        if (filled >= 8) bytes += char(bits >> (filled -= 8));
    }
    return bytes;
}

std::string ObjectToString(std::initializer_list<std::pair<std::string_view, std::string>> fields,
                           std::string_view separator) {
    std::string text;
    for (const auto& [name, value] : fields) text += fmt::format("{}={}{}", name, value, separator);
    return text;
}

std::string GetAnalyticsValueString(platform::Time value) {
    const std::chrono::year_month_day date(platform::DayOf(value));
    const std::chrono::hh_mm_ss clock(
        std::chrono::floor<std::chrono::seconds>(value - platform::StartOf(platform::DayOf(value))));
    return fmt::format("{:02}/{:02}/{:04} {:02}:{:02}:{:02}", unsigned(date.month()), unsigned(date.day()),
                       int(date.year()), clock.hours().count(), clock.minutes().count(), clock.seconds().count());
}

} // namespace client
