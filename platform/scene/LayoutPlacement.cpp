// The attributes that place a node:
//
//   fill=""  fill="24"  fill="left,right,top,bottom"    over the whole parent, less these margins
//   at="top"  at="bottom left"  at="centre"             an edge, a corner or the middle
//   size="980x720"  w="300"  h="*"                      * takes the remaining room, 2* twice as much
//   move="0,-40"  pivot=".5,0"  turn="-6"  scale=".8"
//   anchors="0,0,.5,1"                                  for placements that the others cannot express
//
// Without an attribute a node fills its parent, so that children of rows and columns need no more than a width or a
// height.
#include "platform/scene/Arrangers.h"
#include "platform/scene/LayoutReader.h"

namespace platform {

namespace {

struct AxisPlacement {
    float anchorMin = 0, anchorMax = 1, size = 0, offsetMin = 0, offsetMax = 0, pivot = .5f, share = 0;

    bool Fills() const { return anchorMin < anchorMax; }
    void SetFixed(float anchor, float length) {
        anchorMin = anchorMax = anchor;
        size = length;
    }
};

/// Parses a width or height: "300" is a fixed size, "*" and "2*" are shares of the remaining room. Returns false if the
/// text is invalid.
bool ReadLength(std::string_view text, AxisPlacement& side, float anchor) {
    if (text.ends_with('*')) {
        side = {.pivot = side.pivot, .share = 1};
        text.remove_suffix(1);
        return text.empty() || ReadValue(text, side.share);
    }
    float length;
    if (!ReadValue(text, length)) return false;
    side.SetFixed(anchor, length);
    return true;
}

bool ReadAnchor(std::string_view text, Vec2& anchor) {
    while (!text.empty()) {
        const std::string_view word = TakeWord(text, text.contains('-') ? '-' : ' ');
        if (word == "left" || word == "right")
            anchor.x = word == "right";
        else if (word == "top" || word == "bottom")
            anchor.y = word == "top";
        else if (word != "centre")
            return false;
    }
    return true;
}

void ApplyPlacement(Node& node, const AxisPlacement& x, const AxisPlacement& y, Vec2 pivot) {
    const auto offsets = [](const AxisPlacement& side) {
        if (side.Fills()) return std::pair(side.offsetMin, side.offsetMax);
        // A node with a fixed size lies inside its parent: it touches the edge to which it is anchored, or is centred.
        return std::pair(-side.size * side.anchorMin, side.size * (1 - side.anchorMin));
    };
    const auto [left, right] = offsets(x);
    const auto [low, high] = offsets(y);
    node.SetPivot(pivot);
    node.SetAnchors({x.anchorMin, y.anchorMin}, {x.anchorMax, y.anchorMax});
    node.SetOffsets({left, low}, {right, high});
}

/// Sets the node's anchors from two corners, the lower left and the upper right, such as "0,0,.5,1". Returns false if
/// the text is invalid.
bool ApplyAnchors(std::string_view text, Node& node) {
    float corners[4]{};
    for (float& value : corners)
        if (!ReadValue(TakeWord(text, ','), value)) return false;
    node.SetAnchors({corners[0], corners[1]}, {corners[2], corners[3]});
    return true;
}

} // namespace

void LayoutReader::ReadPlacement(Element xml, Node& node, bool isNew) {
    const auto readAttribute = [&](const char* name, auto& value) {
        const auto attribute = xml.attribute(name);
        if (!attribute) return false;
        if (ReadValue(ResolveStyleValue(xml, attribute.value()), value)) return true;
        ReportProblem(xml, fmt::format("{}=\"{}\" is invalid", name, attribute.value()));
        return false;
    };

    AxisPlacement x, y;
    if (!isNew) { // a copy of another layout already has a placement
        const Vec2 min = node.AnchorMin(), max = node.AnchorMax(), size = node.SizeDelta();
        x = {min.x, max.x, size.x, node.OffsetMin().x, node.OffsetMax().x, node.Pivot().x};
        y = {min.y, max.y, size.y, node.OffsetMin().y, node.OffsetMax().y, node.Pivot().y};
    }
    Vec2 anchor{x.Fills() ? .5f : x.anchorMin, y.Fills() ? .5f : y.anchorMin};
    const auto at = xml.attribute("at");
    if (at) {
        anchor = {.5f, .5f};
        if (!ReadAnchor(at.value(), anchor)) ReportProblem(xml, fmt::format("at=\"{}\" is not a position", at.value()));
        if (!x.Fills()) x.anchorMin = x.anchorMax = anchor.x;
        if (!y.Fills()) y.anchorMin = y.anchorMax = anchor.y;
    }
    if (const auto fill = xml.attribute("fill")) {
        Padding margins;
        if (*fill.value()) readAttribute("fill", margins);
        x = {.offsetMin = margins.left, .offsetMax = -margins.right};
        y = {.offsetMin = margins.bottom, .offsetMax = -margins.top};
    }
    if (Vec2 size; readAttribute("size", size)) {
        x.SetFixed(anchor.x, size.x);
        y.SetFixed(anchor.y, size.y);
    }
    for (const auto& [name, side, anchorCoordinate] : {std::tuple("w", &x, anchor.x), std::tuple("h", &y, anchor.y)})
        if (const auto length = xml.attribute(name);
            length && !ReadLength(ResolveStyleValue(xml, length.value()), *side, anchorCoordinate))
            ReportProblem(xml, fmt::format("{}=\"{}\" is not a length", name, length.value()));

    // With `fit`, the pivot is the anchor, so that a node that is anchored to the left edge grows to the right.
    const std::string_view fit = xml.attribute("fit").value();
    if (at && xml.attribute("fit") && fit != "height" && x.Fills()) x.SetFixed(anchor.x, 0);
    if (at && xml.attribute("fit") && fit != "width" && y.Fills()) y.SetFixed(anchor.y, 0);
    Vec2 pivot{x.pivot, y.pivot};
    if (xml.attribute("fit") && !x.Fills()) pivot.x = x.anchorMin;
    if (xml.attribute("fit") && !y.Fills()) pivot.y = y.anchorMin;
    readAttribute("pivot", pivot);
    const bool keepsPlacement = !isNew && !at && !xml.attribute("size") && !xml.attribute("w") && !xml.attribute("h") &&
                                !xml.attribute("fill") && !xml.attribute("pivot") && !xml.attribute("fit");
    if (!keepsPlacement) ApplyPlacement(node, x, y, pivot);
    if (const auto anchors = xml.attribute("anchors"); anchors && !ApplyAnchors(anchors.value(), node))
        ReportProblem(xml, "anchors must be four numbers");
    if (auto* item = node.Get<LayoutItem>()) { // a size given here replaces the preferred size of the copied layout
        if (xml.attribute("size") || xml.attribute("w")) item->preferred.x = -1;
        if (xml.attribute("size") || xml.attribute("h")) item->preferred.y = -1;
    }
    if (x.share > 0 || y.share > 0) node.GetOrAdd<LayoutItem>().share = {x.share, y.share};
    if (Vec2 move; readAttribute("move", move)) node.SetAnchoredPosition(node.AnchoredPosition() + move);
    if (float turn; readAttribute("turn", turn)) node.SetAngle(turn);
    if (float scale; readAttribute("scale", scale)) node.SetScale(scale);
}

} // namespace platform
