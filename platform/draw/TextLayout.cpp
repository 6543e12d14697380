#include "platform/draw/TextLayout.h"

#include "platform/core/Log.h"
#include "platform/draw/LineBreaks.h"

#include <pango/pangocairo.h>

namespace platform {
namespace {

constexpr size_t maxCachedTexts = 1000, maxCachedSizes = 3;
constexpr int maxBalancedLines = 3; // texts with more lines are balanced only if they are centred
constexpr char32_t softHyphen = 0xad, zeroWidthSpace = 0x200b;

std::vector<std::string> fallbackFonts;
int fontsRevision = 0;

/// All texts are laid out in one font size and then scaled: each new size would cost 1 ms for finding its fonts.
constexpr float layoutFontSize = 48;
constexpr int layoutPangoSize = int(layoutFontSize) * PANGO_SCALE;

Rect Scaled(const PangoRectangle& r, float scale) {
    return {float(r.x) * scale, float(r.y) * scale, float(r.width) * scale, float(r.height) * scale};
}

hb_font_t* (*createFont)(PangoFont*); // Pango's original function, which CreateFont replaces and calls

/// Creates a font like Pango does, but gives Lato the line height of version 2.007. All screens are made for that line
/// height.
hb_font_t* CreateFont(PangoFont* font) {
    hb_font_t* const made = createFont(font);
    PangoFontDescription* description = pango_font_describe(font);
    const bool isLato = pango_font_description_get_family(description) == std::string_view("Lato");
    pango_font_description_free(description);
    if (!isLato) return made;

    static hb_font_funcs_t* const latoFunctions = [] {
        hb_font_funcs_t* own = hb_font_funcs_create();
        const auto measure = [](hb_font_t* font, void*, hb_font_extents_t* line, void*) -> hb_bool_t {
            int size;
            hb_font_get_scale(font, nullptr, &size);
            line->ascender = int(std::lround(size * .805));
            line->descender = int(std::lround(size * -.195));
            line->line_gap = int(std::lround(size * .2));
            return true;
        };
        hb_font_funcs_set_font_h_extents_func(own, measure, nullptr, nullptr);
        return own;
    }();
    hb_font_t* const result = hb_font_create_sub_font(made); // inherits all functions that are not replaced below
    hb_font_destroy(made);
    hb_font_set_funcs(result, latoFunctions, nullptr, nullptr);
    return result;
}

PangoContext* Context() {
    static PangoContext* context = [] {
        PangoContext* made = pango_font_map_create_context(pango_cairo_font_map_get_default());
        cairo_font_options_t* options = cairo_font_options_create();
        cairo_font_options_set_antialias(options, CAIRO_ANTIALIAS_GRAY);
        // Without hinting, lines break at the same words in every window size.
        cairo_font_options_set_hint_style(options, CAIRO_HINT_STYLE_NONE);
        cairo_font_options_set_hint_metrics(options, CAIRO_HINT_METRICS_OFF);
        pango_cairo_context_set_font_options(made, options);
        cairo_font_options_destroy(options);
        pango_context_set_round_glyph_positions(made, false);

        PangoFontDescription* lato = pango_font_description_from_string("Lato");
        PangoFont* font = pango_context_load_font(made, lato);
        // All fonts share this class, so Pango now calls CreateFont for every font.
        createFont = std::exchange(PANGO_FONT_GET_CLASS(font)->create_hb_font, &CreateFont);
        g_object_unref(font);
        pango_font_description_free(lato);
        return made;
    }();
    return context;
}

/// Logs a missing font, once for each family. Pango replaces it with a similar one.
void CheckFont(const std::string& family) {
    static std::set<std::string, std::less<>> checkedFamilies;
    if (!checkedFamilies.insert(family).second) return;
    if (!pango_font_map_get_family(pango_cairo_font_map_get_default(), family.c_str()))
        logger.Error("The font \"{}\" is not installed; using a fallback font", family);
}

/// Inserts no-break spaces, so that no line begins with a dash or ends with a Russian word of one letter.
std::string InsertNoBreakSpaces(const std::string& text) {
    constexpr std::string_view dash = " — ", shortWords = "авиокусяАВИОКУСЯ";
    std::string result;
    for (size_t at = 0; at < text.size(); ++at) {
        const auto mustNotBreak = [&, all = std::string_view(text)] {
            const bool isAfterLetter = at >= 2 && shortWords.contains(all.substr(at - 2, 2));
            return all.substr(at).starts_with(dash) ||
                   (isAfterLetter && (at == 2 || all[at - 3] == ' ' || all[at - 3] == '\n'));
        };
        if (text[at] == ' ' && mustNotBreak())
            result += "\u00a0";
        else
            result += text[at];
    }
    return result;
}

/// Inserts invisible break opportunities into very long words. Without them, the screen could freeze for seconds.
void InsertBreakOpportunities(Markup& markup) {
    constexpr int maxWordLength = 200, lettersToBreak = 4;
    const auto isLong = [](std::string_view text) {
        for (size_t at = 0, end; at < text.size(); at = end + 1) {
            end = std::min(text.find_first_of(" \n", at), text.size());
            if (end - at > maxWordLength) return true;
        }
        return false;
    };
    std::string& text = markup.text;
    if (!isLong(text) || !g_utf8_validate(text.data(), gssize(text.size()), nullptr)) return;

    const long count = g_utf8_strlen(text.data(), long(text.size()));
    std::vector<PangoLogAttr> breaks(size_t(count) + 1);
    pango_get_log_attrs(text.data(), int(text.size()), -1, pango_context_get_language(Context()), breaks.data(),
                        int(breaks.size()));
    std::string separated;
    std::vector<size_t> insertions; // offsets of the insertions in the original text
    const char* from = text.data();
    for (long start = 0, end; start < count; start = end) {
        for (end = start + 1; end < count && !breaks[size_t(end)].is_line_break;) ++end;
        for (long i = start, letters = 0; i < end; ++i) {
            const bool isLetter = i > start && breaks[size_t(i)].is_cursor_position;
            if (end - start > maxWordLength && isLetter && ++letters % lettersToBreak == 0) {
                insertions.push_back(size_t(from - text.data()));
                separated += "\u200b";
            }
            const char* next = g_utf8_next_char(from);
            separated.append(from, next);
            from = next;
        }
    }
    text = std::move(separated);
    const auto shift = [&insertions](size_t& index) {
        index += 3 * size_t(std::ranges::lower_bound(insertions, index) - insertions.begin());
    };
    for (Markup::Span& span : markup.spans) shift(span.begin), shift(span.end);
}

/// Whether the text may have coloured glyphs: emojis, or signs from U+2300 to U+2FFF.
bool HasColouredGlyphs(std::string_view text) {
    for (size_t i = 0; i + 1 < text.size(); ++i)
        if (text[i] == '\xF0' || (text[i] == '\xE2' && text[i + 1] >= '\x8C')) return true;
    return text.contains("\uFE0F"); // turns the sign before it into an emoji
}

/// Replaces characters that are missing from all fonts with "…". Otherwise each of them would appear as a box with a
/// number. Adjacent ones share a single "…". Returns whether there were any such characters.
bool ReplaceUnknownCharacters(PangoLayout* layout, Markup& markup) {
    if (pango_layout_get_unknown_glyphs_count(layout) == 0) return false;
    std::set<size_t> unknown; // byte offsets of the missing characters
    PangoLayoutIter* runs = pango_layout_get_iter(layout);
    do {
        const PangoGlyphItem* run = pango_layout_iter_get_run_readonly(runs);
        for (int i = 0; run && i < run->glyphs->num_glyphs; ++i)
            if (const PangoGlyph glyph = run->glyphs->glyphs[i].glyph;
                glyph != PANGO_GLYPH_EMPTY && glyph & PANGO_GLYPH_UNKNOWN_FLAG)
                unknown.insert(size_t(run->item->offset + run->glyphs->log_clusters[i]));
    } while (pango_layout_iter_next_run(runs));
    pango_layout_iter_free(runs);

    constexpr std::string_view ellipsis = "…";
    std::string text;
    std::vector<size_t> newOffsets(markup.text.size() + 1); // for each byte of `markup.text`: its offset in `text`
    for (size_t at = 0; at < markup.text.size();) {
        const size_t next = size_t(g_utf8_next_char(markup.text.data() + at) - markup.text.data());
        std::fill(newOffsets.begin() + long(at), newOffsets.begin() + long(std::min(next, markup.text.size())),
                  text.size());
        if (!unknown.contains(at))
            text.append(markup.text, at, next - at);
        else if (!text.ends_with(ellipsis))
            text += ellipsis;
        at = next;
    }
    newOffsets.back() = text.size();
    for (Markup::Span& span : markup.spans) span.begin = newOffsets[span.begin], span.end = newOffsets[span.end];
    markup.text = std::move(text);
    return true;
}

void SetFont(PangoLayout* layout, const TextStyle& style) {
    std::string families = style.font;
    for (const std::string& family : fallbackFonts) families += "," + family;
    PangoFontDescription* font = pango_font_description_new();
    pango_font_description_set_family(font, families.c_str());
    pango_font_description_set_weight(font, PangoWeight(style.weight));
    pango_font_description_set_style(font, style.italic ? PANGO_STYLE_ITALIC : PANGO_STYLE_NORMAL);
    pango_font_description_set_absolute_size(font, layoutFontSize * PANGO_SCALE);
    pango_layout_set_font_description(layout, font);
    pango_font_description_free(font);
}

/// Sets the line height. Pango's own function for this gives wrong results with emojis.
void SetLineHeight(PangoLayout* layout, float lineHeight, bool hasEmojis) {
    if (!hasEmojis) return pango_layout_set_line_spacing(layout, lineHeight);
    PangoFontMetrics* font = pango_context_get_metrics(Context(), pango_layout_get_font_description(layout), nullptr);
    const int textHeight = pango_font_metrics_get_ascent(font) + pango_font_metrics_get_descent(font);
    pango_layout_set_spacing(layout, int(lineHeight * float(pango_font_metrics_get_height(font))) - textHeight);
    pango_font_metrics_unref(font);
}

void AddAttribute(PangoAttrList* list, PangoAttribute* attribute, const Markup::Span& span) {
    attribute->start_index = span.begin;
    attribute->end_index = span.end;
    pango_attr_list_insert(list, attribute);
}

void ApplyMarkup(PangoLayout* layout, const Markup& markup, const TextStyle& style, float fontSize) {
    PangoAttrList* list = pango_attr_list_new();
    for (const Markup::Span& span : markup.spans) {
        const auto to16Bits = [](float value) { return static_cast<guint16>(value * 65535); };
        switch (span.kind) {
        case Markup::Bold:
            AddAttribute(list, pango_attr_weight_new(PangoWeight(std::min(900, style.weight + 200))), span);
            break;
        case Markup::Italic: AddAttribute(list, pango_attr_style_new(PANGO_STYLE_ITALIC), span); break;
        case Markup::Size:
            AddAttribute(list, pango_attr_size_new_absolute(int(span.size / fontSize * layoutFontSize * PANGO_SCALE)),
                         span);
            break;
        case Markup::Tint:
            AddAttribute(
                list,
                pango_attr_foreground_new(to16Bits(span.colour.r), to16Bits(span.colour.g), to16Bits(span.colour.b)),
                span);
            AddAttribute(list, pango_attr_foreground_alpha_new(to16Bits(span.colour.a)), span);
            break;
        case Markup::Link: break;
        }
    }
    pango_layout_set_attributes(layout, list);
    pango_attr_list_unref(list);
}

void SetSource(cairo_t* cairo, const Colour& colour) {
    cairo_set_source_rgba(cairo, colour.r, colour.g, colour.b, colour.a);
}

/// Fills each line with a gradient from its top to its bottom.
void FillLines(cairo_t* cairo, PangoLayout* layout, const std::vector<Colour>& colours) {
    PangoLayoutIter* lines = pango_layout_get_iter(layout);
    do {
        PangoRectangle ink, logical;
        pango_layout_iter_get_line_extents(lines, &ink, &logical);
        const Rect line = Scaled(ink, 1.f / PANGO_SCALE);
        cairo_pattern_t* gradient = cairo_pattern_create_linear(0, line.y, 0, line.Top());
        for (size_t i = 0; i < colours.size(); ++i)
            cairo_pattern_add_color_stop_rgba(gradient, colours.size() > 1 ? double(i) / (colours.size() - 1) : 0,
                                              colours[i].r, colours[i].g, colours[i].b, colours[i].a);
        cairo_set_source(cairo, gradient);
        cairo_move_to(cairo, double(logical.x) / PANGO_SCALE,
                      double(pango_layout_iter_get_baseline(lines)) / PANGO_SCALE);
        pango_cairo_layout_line_path(cairo, pango_layout_iter_get_line_readonly(lines));
        cairo_fill(cairo);
        cairo_pattern_destroy(gradient);
    } while (pango_layout_iter_next_line(lines));
    pango_layout_iter_free(lines);
}

struct CacheKey {
    std::string text;
    TextStyle style;
    Vec2 availableSize;
    bool operator==(const CacheKey& o) const {
        return text == o.text && availableSize.x == o.availableSize.x && availableSize.y == o.availableSize.y &&
               style == o.style;
    }
    struct Hash {
        size_t operator()(const CacheKey& key) const {
            return std::hash<std::string>()(key.text) ^ size_t(key.availableSize.x * 64) * 31 ^
                   size_t(key.style.size * 64) * 7919;
        }
    };
};

/// An LRU cache of layouts, the latest first.
struct Cache {
    std::list<std::pair<CacheKey, std::shared_ptr<const TextLayout>>> entries;
    std::unordered_map<CacheKey, decltype(entries)::iterator, CacheKey::Hash> entriesByKey;
} cache;

} // namespace

void AddFallbackFont(const std::string& family) {
    if (std::ranges::find(fallbackFonts, family) != fallbackFonts.end()) return;
    CheckFont(family);
    fallbackFonts.insert(fallbackFonts.begin(), family);
    ++fontsRevision;
    cache = {};
}

void SetTextLanguage(const std::string& language) {
    pango_context_set_language(Context(), pango_language_from_string(language.c_str()));
    ++fontsRevision;
    cache = {};
}

int FontsRevision() { return fontsRevision; }

std::shared_ptr<const TextLayout> TextLayout::Make(const std::string& text, const TextStyle& style,
                                                   Vec2 availableSize) {
    CacheKey key{text, style, availableSize};
    // Leaves out of the key what does not change the layout. For example, most texts get their colour only when they
    // are drawn, so a fading colour does not fill the cache.
    if (style.look.IsPlain() && text.find("<colo") == text.npos && !HasColouredGlyphs(text)) key.style.colour = white;
    if (style.smallest <= 0 && style.place == VerticalAlign::Top) key.availableSize.y = 0;
    if (const auto found = cache.entriesByKey.find(key); found != cache.entriesByKey.end()) {
        cache.entries.splice(cache.entries.begin(), cache.entries, found->second);
        return found->second->second;
    }
    std::shared_ptr<const TextLayout> made(new TextLayout(key.text, key.style, key.availableSize));
    cache.entries.emplace_front(key, made);
    cache.entriesByKey.emplace(std::move(key), cache.entries.begin());
    if (cache.entries.size() > maxCachedTexts) {
        cache.entriesByKey.erase(cache.entries.back().first);
        cache.entries.pop_back();
    }
    return made;
}

float TextLayout::Height(const std::string& text, const TextStyle& style, float width) {
    TextStyle fixed = style;
    fixed.smallest = 0;
    fixed.place = VerticalAlign::Top;
    return Make(text, fixed, {width, 0})->Size().y;
}

LineBreaks LineBreaks::Of(const std::string& text, const TextStyle& style) {
    PangoLayout* layout = pango_layout_new(Context());
    SetFont(layout, style);
    const Markup markup = Markup::Parse(InsertNoBreakSpaces(text), style.size);
    pango_layout_set_text(layout, markup.text.data(), int(markup.text.size()));
    ApplyMarkup(layout, markup, style, style.size);
    LineBreaks breaks(layout, layoutPangoSize);
    g_object_unref(layout);
    return breaks;
}

TextLayout::TextLayout(const std::string& text, const TextStyle& style, Vec2 availableSize)
    : style(style), availableSize(availableSize), layout(pango_layout_new(Context())) {
    CheckFont(style.font);
    pango_layout_set_auto_dir(layout, false); // lines begin on the left in every script
    pango_layout_set_wrap(layout, PANGO_WRAP_WORD_CHAR);
    pango_layout_set_alignment(layout, style.align == TextAlign::Left     ? PANGO_ALIGN_LEFT
                                       : style.align == TextAlign::Centre ? PANGO_ALIGN_CENTER
                                                                          : PANGO_ALIGN_RIGHT);

    LayOutText(text, style.size);
    if (style.smallest > 0 && !Fits()) {
        float tooLarge = style.size, fits = std::min(style.smallest, style.size);
        while (tooLarge - fits > 1) {
            const float middle = std::floor((tooLarge + fits) / 2);
            if (middle <= fits) break;
            LayOutText(text, middle);
            (Fits() ? fits : tooLarge) = middle;
        }
        LayOutText(text, fits);
        // A single line that is too long, such as a name, ends in "…".
        if (!style.wrap && availableSize.x > 0 && !Fits()) {
            pango_layout_set_alignment(layout, PANGO_ALIGN_LEFT);
            pango_layout_set_width(layout, int(availableSize.x / UnitsPerPango()));
            pango_layout_set_ellipsize(layout, PANGO_ELLIPSIZE_END);
            Measure();
        }
    }
    if (style.wrap && availableSize.x > 0) BalanceLines();
    if (!style.wrap || availableSize.x <= 0) {
        const float spare = (availableSize.x > 0 ? availableSize.x : size.x) - size.x;
        offset.x = style.align == TextAlign::Left ? 0 : style.align == TextAlign::Centre ? spare / 2 : spare;
    }
    if (availableSize.y > 0 && style.place != VerticalAlign::Top)
        offset.y = (availableSize.y - size.y) / (style.place == VerticalAlign::Middle ? 2 : 1);
}

TextLayout::~TextLayout() { g_object_unref(layout); }

float TextLayout::UnitsPerPango() const { return fontSize / (layoutFontSize * PANGO_SCALE); }

void TextLayout::SetWrapWidth(float width) { pango_layout_set_width(layout, int(std::ceil(width / UnitsPerPango()))); }

void TextLayout::LayOutText(const std::string& text, float newSize) {
    const bool isNew = fontSize == 0;
    fontSize = std::max(newSize, .1f);
    if (!isNew && std::ranges::find(markup.spans, Markup::Size, &Markup::Span::kind) == markup.spans.end()) {
        if (style.wrap && availableSize.x > 0) SetWrapWidth(availableSize.x);
        return Measure();
    }
    markup = Markup::Parse(InsertNoBreakSpaces(text), fontSize);
    if (style.wrap && availableSize.x > 0) InsertBreakOpportunities(markup);
    SetFont(layout, style);
    if (style.lineHeight != 1) SetLineHeight(layout, style.lineHeight, HasColouredGlyphs(markup.text));
    const auto updatePango = [this] {
        pango_layout_set_text(layout, markup.text.data(), int(markup.text.size()));
        ApplyMarkup(layout, markup, style, fontSize);
    };
    updatePango();
    if (style.wrap && availableSize.x > 0) SetWrapWidth(availableSize.x);
    if (ReplaceUnknownCharacters(layout, markup)) updatePango();
    Measure();
}

void TextLayout::Measure() {
    PangoRectangle logical;
    pango_layout_get_extents(layout, nullptr, &logical);
    size = Scaled(logical, UnitsPerPango()).Size();
}

/// If the last line is short, gives all lines similar lengths. Does not add a line.
void TextLayout::BalanceLines() {
    const int lines = pango_layout_get_line_count(layout);
    const bool hasSoftHyphens = markup.text.contains("\u00ad"); // narrower lines could break words at soft hyphens
    const bool isCentred = style.align == TextAlign::Centre;
    if (lines < 2 || hasSoftHyphens || (!isCentred && lines > maxBalancedLines) || !Fits()) return;
    PangoRectangle lastLine;
    pango_layout_line_get_extents(pango_layout_get_line_readonly(layout, lines - 1), nullptr, &lastLine);
    if (float(lastLine.width) * UnitsPerPango() > size.x / (isCentred ? 2 : 3)) return;

    const LineBreaks breaks(layout, layoutPangoSize);
    float fits = availableSize.x, tooNarrow = size.x / 2;
    while (fits - tooNarrow > fontSize / 4) {
        const float middle = (fits + tooNarrow) / 2;
        const auto wrapped = breaks.Wrap(middle / fontSize);
        (wrapped.count == lines && !wrapped.breaksWords ? fits : tooNarrow) = middle;
    }
    SetWrapWidth(fits);
    if (pango_layout_get_line_count(layout) != lines || !Fits()) SetWrapWidth(fits = availableSize.x);
    Measure();
    if (style.align != TextAlign::Left) offset.x = (availableSize.x - fits) / (isCentred ? 2 : 1);
}

/// Whether the text fits the available area without a break inside a word.
bool TextLayout::Fits() const {
    constexpr float tolerance = .5f;
    if ((availableSize.x > 0 && size.x > availableSize.x + tolerance) ||
        (availableSize.y > 0 && size.y > availableSize.y + tolerance))
        return false;
    int count;
    const PangoLogAttr* breaks = pango_layout_get_log_attrs_readonly(layout, &count);
    const char* text = pango_layout_get_text(layout);
    for (int i = 1; i < pango_layout_get_line_count(layout); ++i) {
        const int start = pango_layout_line_get_start_index(pango_layout_get_line_readonly(layout, i));
        if (!breaks[g_utf8_pointer_to_offset(text, text + start)].is_line_break) return false;
    }
    return true;
}

const TextLayout::Details& TextLayout::GetDetails() const {
    if (details) return *details;
    details.emplace();
    auto& [lines, characters, words] = *details;
    const float scale = UnitsPerPango();
    const char* text = pango_layout_get_text(layout);
    PangoLayoutIter* at = pango_layout_get_iter(layout);
    bool isInWord = false;
    do {
        PangoLayoutLine* line = pango_layout_iter_get_line_readonly(at);
        const float baseline = offset.y + float(pango_layout_iter_get_baseline(at)) * scale;
        if (lines.empty() || lines.back().baseline != baseline) {
            PangoRectangle logical;
            pango_layout_iter_get_line_extents(at, nullptr, &logical);
            Rect bounds = Scaled(logical, scale);
            bounds.x += offset.x, bounds.y += offset.y;
            lines.push_back({bounds, baseline, int(characters.size()), 0});
        }
        const int index = pango_layout_iter_get_index(at);
        if (text[index] == '\0') continue;
        char32_t code = g_utf8_get_char(text + index);
        if (code == zeroWidthSpace) continue;
        if (code == softHyphen) {
            const int end = pango_layout_line_get_start_index(line) + pango_layout_line_get_length(line);
            const bool isShown = index + 2 == end && text[end] != '\0' && text[end] != '\n';
            if (!isShown) continue;
            code = '-';
        }
        const bool isSpace = g_unichar_isspace(code);
        if (!isSpace && !isInWord) words.push_back({int(characters.size()), 0});
        isInWord = !isSpace;
        if (isInWord) ++words.back().characterCount;
        PangoRectangle extents;
        pango_layout_iter_get_char_extents(at, &extents);
        const Rect bounds = Scaled(extents, scale);
        characters.push_back({code, offset.x + bounds.x, bounds.width, baseline, int(lines.size()) - 1,
                              isSpace ? -1 : int(words.size()) - 1});
        ++lines.back().characterCount;
    } while (pango_layout_iter_next_char(at));
    pango_layout_iter_free(at);
    return *details;
}

std::string_view TextLayout::LinkAt(Vec2 point) const {
    int index, trailing;
    const Vec2 inside = (point - offset) / UnitsPerPango();
    if (!pango_layout_xy_to_index(layout, int(inside.x), int(inside.y), &index, &trailing)) return {};
    std::string_view link;
    for (const Markup::Span& span : markup.spans)
        if (span.kind == Markup::Link && size_t(index) >= span.begin && size_t(index) < span.end) link = span.link;
    return link;
}

const TextLayout::Raster& TextLayout::RasterAt(float pixelsPerUnit) const {
    const auto found = std::ranges::find(rasters, pixelsPerUnit, &std::pair<float, Raster>::first);
    if (found == rasters.end()) {
        rasters.emplace_front(pixelsPerUnit, Rasterise(pixelsPerUnit));
        if (rasters.size() > maxCachedSizes) rasters.pop_back();
    } else if (found != rasters.begin()) {
        rasters.splice(rasters.begin(), rasters, found);
    }
    return rasters.front().second;
}

TextLayout::Raster TextLayout::Rasterise(float scale) const {
    PangoRectangle extents;
    pango_layout_get_extents(layout, &extents, nullptr);
    const Rect ink = Scaled(extents, UnitsPerPango());
    if (ink.IsEmpty()) return {nullptr, {}, true};

    const float outlineWidth = style.look.edgeWidth * fontSize;
    const float left = std::floor((ink.x - outlineWidth) * scale) - 1,
                top = std::floor((ink.y - outlineWidth) * scale) - 1;
    const float right = std::ceil((ink.Right() + outlineWidth) * scale) + 1,
                bottom = std::ceil((ink.Top() + outlineWidth) * scale) + 1;
    const bool takesColour = style.look.IsPlain() && !markup.HasColours() && !HasColouredGlyphs(markup.text);

    auto bitmap = std::make_shared<Bitmap>(int(right - left), int(bottom - top));
    bitmap->Draw([&](cairo_surface_t* surface) {
        cairo_t* cairo = cairo_create(surface);
        cairo_translate(cairo, -left, -top);
        const double layoutScale = scale * fontSize / layoutFontSize;
        cairo_scale(cairo, layoutScale, layoutScale);
        if (outlineWidth > 0) {
            pango_cairo_layout_path(cairo, layout);
            cairo_set_line_width(cairo, style.look.edgeWidth * layoutFontSize * 2);
            cairo_set_line_join(cairo, CAIRO_LINE_JOIN_ROUND);
            SetSource(cairo, style.look.edge);
            cairo_stroke(cairo);
        }
        if (style.look.colours.empty()) {
            SetSource(cairo, takesColour ? white : style.colour.WithOpacity(1));
            cairo_move_to(cairo, 0, 0);
            pango_cairo_show_layout(cairo, layout);
        } else {
            FillLines(cairo, layout, style.look.colours);
        }
        cairo_destroy(cairo);
    });
    const Rect bounds{offset.x + left / scale, offset.y + top / scale, bitmap->Width() / scale,
                      bitmap->Height() / scale};
    return {std::move(bitmap), bounds, takesColour};
}

} // namespace platform

extern "C" const char* __lsan_default_suppressions() {
    return "leak:libfontconfig\nleak:librsvg\nleak:__cxa_thread_atexit_impl";
}
