#include "platform/draw/Style.h"

#include "platform/core/Files.h"
#include "platform/core/Log.h"
#include "platform/scene/Description.h"

namespace platform {
namespace {

/// Returns the contrast ratio, from 1 for equal colours to 21 for black on white.
float Contrast(const Colour& one, const Colour& other) {
    const auto luminance = [](const Colour& colour) {
        const auto linear = [](float c) { return c <= .04045f ? c / 12.92f : std::pow((c + .055f) / 1.055f, 2.4f); };
        return .2126f * linear(colour.r) + .7152f * linear(colour.g) + .0722f * linear(colour.b) + .05f;
    };
    const float a = luminance(one), b = luminance(other);
    return std::max(a, b) / std::min(a, b);
}

/// Returns the minimum contrast between a text and its background. Large bold text needs less.
float MinContrast(const TextStyle& text) { return text.size >= 46 && text.weight >= 700 ? 3 : 4.5f; }

/// Reads attributes into fields, and logs those that are unknown or invalid.
class AttributeReader {
public:
    AttributeReader(const Style& style, std::string location, const pugi::xml_node& element)
        : style(style), location(std::move(location)), element(element) {}

    template <class T> void Read(const char* name, T& value) {
        readAttributes.insert(name);
        const std::string_view text = element.attribute(name).value();
        if (text.empty()) return;
        const auto named = text.starts_with('@') ? style.Value(text.substr(1)) : std::nullopt;
        T read = value;
        if (ReadValue(named ? std::string_view(*named) : text, read))
            value = read;
        else
            LogInvalid(name, text);
    }
    void ReadList(const char* name, std::vector<Colour>& colours) {
        readAttributes.insert(name);
        std::istringstream words(element.attribute(name).value());
        for (std::string word; words >> word;) {
            const auto named = word.starts_with('@') ? style.Value(word.substr(1)) : word;
            if (const auto colour = Colour::Parse(named.value_or(word)))
                colours.push_back(*colour);
            else
                LogInvalid(name, word);
        }
    }
    void LogUnknownAttributes() const {
        for (const auto& attribute : element.attributes())
            if (!readAttributes.contains(attribute.name())) LogInvalid(attribute.name(), attribute.value());
    }

private:
    void LogInvalid(std::string_view name, std::string_view text) const {
        logger.Error("{}: <{}> has an invalid value {}=\"{}\"", location, element.name(), name, text);
    }

    const Style& style;
    const std::string location; // file and line, for log messages
    const pugi::xml_node& element;
    std::set<std::string_view> readAttributes;
};

} // namespace

const Style& Style::Get() {
    static const Style style(AssetsFolder() / "style.xml");
    return style;
}

Style::Style(const std::filesystem::path& file) {
    pugi::xml_document xml;
    const auto text = ReadFile(file);
    if (!text) {
        logger.Error("{}", text.error());
        return;
    }
    const auto location = [&](std::ptrdiff_t offset) {
        return fmt::format("{}:{}", file.string(), LineNumberAt(*text, offset));
    };
    if (const auto result = xml.load_buffer(text->data(), text->size()); !result) {
        logger.Error("{}: {}", location(result.offset), result.description());
        return;
    }
    const auto root = xml.document_element();
    for (const auto& group : root.children("values"))
        for (const auto& attribute : group.attributes()) values[attribute.name()] = attribute.value();

    for (const auto& element : root.child("looks").children()) {
        FontLook look;
        AttributeReader reader(*this, location(element.offset_debug()), element);
        reader.ReadList("colours", look.colours);
        reader.Read("edge", look.edge);
        reader.Read("edgeWidth", look.edgeWidth);
        reader.LogUnknownAttributes();
        looks[element.name()] = look;
    }
    std::map<std::string, Colour> backgrounds;
    for (const auto& element : root.child("texts").children()) {
        const TextStyle* base = Text(element.attribute("like").value());
        TextStyle text = base ? *base : TextStyle();
        AttributeReader reader(*this, location(element.offset_debug()), element);
        std::string like, look;
        reader.Read("like", like);
        reader.Read("font", text.font);
        reader.Read("weight", text.weight);
        reader.Read("italic", text.italic);
        reader.Read("size", text.size);
        reader.Read("smallest", text.smallest);
        reader.Read("lineHeight", text.lineHeight);
        reader.Read("wrap", text.wrap);
        reader.Read("align", text.align);
        reader.Read("place", text.place);
        reader.Read("colour", text.colour);
        reader.Read("look", look);
        Colour& background = backgrounds[element.name()] = backgrounds.contains(like) ? backgrounds[like] : transparent;
        reader.Read("on", background);
        reader.LogUnknownAttributes();
        if (const float contrast = Contrast(text.colour, background); background.a > 0 && contrast < MinContrast(text))
            logger.Error("{}: <{}> has too little contrast, {:.1f} to 1", location(element.offset_debug()),
                         element.name(), contrast);
        if (const FontLook* found = Look(look)) text.look = *found;
        texts[element.name()] = text;
    }
}

std::optional<std::string> Style::Value(std::string_view name) const {
    const auto found = values.find(name);
    return found == values.end() ? std::nullopt : std::optional(found->second);
}

const TextStyle* Style::Text(std::string_view name) const {
    const auto found = texts.find(name);
    return found == texts.end() ? nullptr : &found->second;
}

const FontLook* Style::Look(std::string_view name) const {
    const auto found = looks.find(name);
    return found == looks.end() ? nullptr : &found->second;
}

std::optional<TextStyle> TextStyle::Parse(std::string_view name) {
    const TextStyle* style = Style::Get().Text(name);
    return style ? std::optional(*style) : std::nullopt;
}

std::optional<FontLook> FontLook::Parse(std::string_view name) {
    if (name.empty()) return FontLook();
    const FontLook* look = Style::Get().Look(name);
    return look ? std::optional(*look) : std::nullopt;
}

} // namespace platform
