#include "platform/draw/LineBreaks.h"

#include <hb.h>
#include <pango/pangocairo.h>

namespace platform {

static int HyphenWidth(const PangoLayoutRun& run) {
    hb_font_t* font = pango_font_get_hb_font(run.item->analysis.font);
    for (const hb_codepoint_t hyphen : {0x2010, 0x2d})
        if (hb_codepoint_t glyph; hb_font_get_nominal_glyph(font, hyphen, &glyph))
            return hb_font_get_glyph_h_advance(font, glyph);
    return 0;
}

LineBreaks::LineBreaks(PangoLayout* layout, int fontSize) : fontSize(fontSize) {
    pango_layout_set_width(layout, -1);
    const char* text = pango_layout_get_text(layout);
    int count;
    const PangoLogAttr* marks = pango_layout_get_log_attrs_readonly(layout, &count);
    std::vector<int> widths;
    Piece piece;
    const auto endPiece = [&] { pieces.push_back(std::exchange(piece, {})); };
    PangoLayoutIter* at = pango_layout_get_iter(layout);
    do {
        PangoLayoutRun* run = pango_layout_iter_get_run_readonly(at);
        if (!run) {
            piece.endsParagraph = true;
            endPiece();
            continue;
        }
        widths.resize(size_t(run->item->num_chars));
        pango_glyph_item_get_logical_widths(run, text, widths.data());
        const char* letter = text + run->item->offset;
        const PangoLogAttr* mark = marks + g_utf8_pointer_to_offset(text, letter);
        for (const int width : widths) {
            if (mark->is_line_break && (piece.width > 0 || piece.space > 0)) {
                if (mark->break_inserts_hyphen) piece.hyphen = HyphenWidth(*run);
                piece.splitsWord = piece.space == 0 && piece.hyphen == 0 && letter[-1] != '-';
                endPiece();
            }
            if (mark->is_white)
                piece.space += width;
            else
                piece.width += std::exchange(piece.space, 0) + width;
            ++mark;
            letter = g_utf8_next_char(letter);
        }
    } while (pango_layout_iter_next_run(at));
    pango_layout_iter_free(at);
}

LineBreaks::Lines LineBreaks::Wrap(float relativeWidth) const {
    const int width = int(std::ceil(relativeWidth * float(fontSize)));
    Lines lines;
    for (size_t first = 0, next; first < pieces.size(); first = next, ++lines.count) {
        next = first; // becomes the index after the last piece that fits on the line
        int usedWidth = 0;
        for (size_t i = first; i < pieces.size(); ++i) {
            const Piece& piece = pieces[i];
            usedWidth += piece.width;
            if (usedWidth > width) break;
            if (usedWidth + piece.hyphen <= width) next = i + 1;
            if (piece.endsParagraph) break;
            usedWidth += piece.space;
        }
        if (next == first) {
            lines.breaksWords = true;
            ++next;
        }
        const Piece& last = pieces[next - 1];
        lines.areWordsWhole &= !lines.breaksWords && !last.splitsWord;
    }
    return lines;
}

} // namespace platform
