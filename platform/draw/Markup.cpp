#include "platform/draw/Markup.h"

namespace platform {
namespace {

constexpr std::pair<std::string_view, Markup::Kind> kinds[] = {{"b", Markup::Bold},     {"i", Markup::Italic},
                                                               {"color", Markup::Tint}, {"colour", Markup::Tint},
                                                               {"size", Markup::Size},  {"link", Markup::Link}};

/// Markup::Escape puts this character before and after each "<", so that the parser does not take it for the beginning
/// of a tag. Escape also removes this character from the text itself.
constexpr char escapeMark = 2;

std::optional<Markup::Kind> KindOf(std::string_view name) {
    const auto found = std::ranges::find(kinds, name, &std::pair<std::string_view, Markup::Kind>::first);
    return found == std::end(kinds) ? std::nullopt : std::optional(found->second);
}

bool ReadSize(std::string_view text, float fontSize, float& size) {
    float number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    const std::string_view rest(end, text.data() + text.size() - end);
    if (error != std::errc() || number <= 0 || number > 1000 || (!rest.empty() && rest != "%")) return false;
    size = rest == "%" ? fontSize * number / 100 : number;
    return true;
}

/// Parses the text between "<" and ">" as an opening tag; none if it is something else.
std::optional<Markup::Span> ReadTag(std::string_view tag, float fontSize) {
    const size_t equals = tag.find('=');
    const auto kind = KindOf(tag.substr(0, equals));
    if (!kind) return std::nullopt;
    std::string_view value = equals == tag.npos ? std::string_view() : tag.substr(equals + 1);
    if (value.size() >= 2 && value.front() == '"' && value.back() == '"') value = value.substr(1, value.size() - 2);

    Markup::Span span{*kind, 0, 0, white, 0, {}};
    switch (*kind) {
    case Markup::Bold:
    case Markup::Italic: return equals == tag.npos ? std::optional(span) : std::nullopt;
    case Markup::Tint:
        if (const auto colour = Colour::Parse(value))
            span.colour = *colour;
        else
            return std::nullopt;
        break;
    case Markup::Size:
        if (!ReadSize(value, fontSize, span.size)) return std::nullopt;
        break;
    case Markup::Link: span.link = value; break;
    }
    return span;
}

} // namespace

Markup Markup::Parse(std::string_view source, float fontSize) {
    Markup result;
    std::vector<Span> open;
    const auto close = [&](size_t index) {
        open[index].end = result.text.size();
        if (open[index].end > open[index].begin) result.spans.push_back(open[index]);
        open.erase(open.begin() + index);
    };
    while (!source.empty()) {
        const size_t begin = source.find('<');
        if (begin != source.npos && begin > 0 && source[begin - 1] == escapeMark) {
            (result.text += source.substr(0, begin - 1)) += '<';
            source.remove_prefix(begin + 1);
            if (source.starts_with(escapeMark)) source.remove_prefix(1);
            continue;
        }
        const size_t end = begin == source.npos ? begin : source.find('>', begin);
        if (end == source.npos) break;
        const std::string_view tag = source.substr(begin + 1, end - begin - 1);
        result.text += source.substr(0, begin);
        if (auto span = ReadTag(tag, fontSize)) {
            span->begin = result.text.size();
            open.push_back(std::move(*span));
        } else {
            const auto kind = tag.starts_with('/') ? KindOf(tag.substr(1)) : std::nullopt;
            const auto opening = kind ? std::ranges::find(open.rbegin(), open.rend(), *kind, &Span::kind) : open.rend();
            if (opening != open.rend()) {
                close(open.rend() - opening - 1);
            } else if (!kind) {
                result.text += '<';
                source.remove_prefix(begin + 1);
                continue;
            }
        }
        source.remove_prefix(end + 1);
    }
    for (const char c : source)
        if (c != escapeMark) result.text += c;
    while (!open.empty()) close(open.size() - 1);
    // Sorts outer spans before inner ones, since later spans override earlier ones.
    std::ranges::stable_sort(result.spans, {}, [](const Span& span) { return std::pair(span.begin, -long(span.end)); });
    return result;
}

std::string Markup::Escape(std::string_view text) {
    std::string escaped;
    for (const char c : text) {
        if (c == escapeMark) continue;
        if (c == '<')
            escaped += {escapeMark, '<', escapeMark};
        else
            escaped += c;
    }
    return escaped;
}

bool Markup::HasColours() const { return std::ranges::find(spans, Tint, &Span::kind) != spans.end(); }

} // namespace platform
