#include "platform/scene/Arrangers.h"

#include "platform/scene/Description.h"
#include "platform/scene/Layout.h"

namespace platform {

namespace {

void SetAlong(Vec2& v, Axis axis, float value) { (axis == Axis::Horizontal ? v.x : v.y) = value; }

float PaddingBefore(const Padding& padding, Axis axis) {
    return axis == Axis::Horizontal ? padding.left : padding.bottom;
}
float TotalPadding(const Padding& padding, Axis axis) {
    return axis == Axis::Horizontal ? padding.left + padding.right : padding.top + padding.bottom;
}

float SpaceBefore(Alignment alignment, float freeSpace) {
    return alignment == Alignment::Start ? 0 : alignment == Alignment::Centre ? freeSpace / 2 : freeSpace;
}

bool HasOwnSize(const Node& child, Axis axis) {
    const auto* item = child.Get<LayoutItem>();
    return item && Along(item->preferred, axis) >= 0;
}

} // namespace

void LayoutItem::Describe(Description& d) {
    d.Optional<&LayoutItem::minimum, &LayoutItem::preferred, &LayoutItem::share, &LayoutItem::leaveOut>();
}

std::optional<Padding> Padding::Parse(std::string_view text) {
    std::vector<float> sides;
    for (const auto part : std::views::split(text, ',')) {
        float side;
        if (!ReadValue(std::string_view(part), side)) return std::nullopt;
        sides.push_back(side);
    }
    if (sides.size() == 1) return Padding{sides[0], sides[0], sides[0], sides[0]};
    if (sides.size() == 2) return Padding{sides[0], sides[0], sides[1], sides[1]};
    if (sides.size() == 4) return Padding{sides[0], sides[1], sides[2], sides[3]};
    return std::nullopt;
}

// --- The base

Arranger::Arranger() {
    if (node) node->hasArranger = true;
}

std::vector<Node*> Arranger::ArrangedChildren() const {
    std::vector<Node*> children = node->Children();
    std::erase_if(children, [](Node* child) {
        const auto* item = child->Get<LayoutItem>();
        return !child->IsActive() || (item && item->leaveOut);
    });
    return children;
}

void Arranger::Place(Node& child, Axis axis, float from, float length) const {
    // Keeps the anchors, because they tell the next layout whether the child fills the available length.
    const float parentLength = Along(node->Size(), axis);
    Vec2 min = child.OffsetMin(), max = child.OffsetMax();
    SetAlong(min, axis, from - parentLength * Along(child.AnchorMin(), axis));
    SetAlong(max, axis, from + length - parentLength * Along(child.AnchorMax(), axis));
    const Vec2 oldMin = child.OffsetMin(), oldMax = child.OffsetMax();
    if (!(min == oldMin && max == oldMax)) child.SetOffsets(min, max);
}

// --- Row and column

void LinearArranger::Describe(Description& d) {
    d.OptionalAs<&LinearArranger::padding>("pad");
    d.OptionalAs<&LinearArranger::spacing>("gap");
    d.OptionalAs<&LinearArranger::alignment>("align");
    d.Optional<&LinearArranger::across>();
}

bool LinearArranger::GetSizeHint(Axis axis, SizeHint& hint) {
    const auto children = ArrangedChildren();
    for (const Node* child : children) {
        const SizeHint childHint = Layout::GetSizeHint(*child, axis);
        if (axis == along)
            hint = {hint.minimum + childHint.minimum, hint.preferred + childHint.preferred, 0};
        else
            hint = {std::max(hint.minimum, childHint.minimum), std::max(hint.preferred, childHint.preferred), 0};
    }
    const float extra =
        TotalPadding(padding, axis) + (axis == along && !children.empty() ? spacing * (children.size() - 1) : 0);
    hint.minimum += extra;
    hint.preferred += extra;
    return true;
}

void LinearArranger::Arrange(Axis axis) {
    const auto children = ArrangedChildren();
    if (children.empty()) return;
    const float innerLength = Along(node->Size(), axis) - TotalPadding(padding, axis);

    if (axis != along) {
        for (Node* child : children) {
            const SizeHint hint = Layout::GetSizeHint(*child, axis);
            const bool fills = Along(child->AnchorMax() - child->AnchorMin(), axis) > 0 && !HasOwnSize(*child, axis);
            const float length =
                fills || hint.share > 0 ? innerLength : std::min(hint.preferred, std::max(innerLength, hint.minimum));
            // The alignment counts from the left or from the top, but positions count from the left or from the bottom.
            const float freeSpace = innerLength - length, spaceBefore = SpaceBefore(across, freeSpace);
            Place(*child, axis,
                  PaddingBefore(padding, axis) + (axis == Axis::Horizontal ? spaceBefore : freeSpace - spaceBefore),
                  length);
        }
        return;
    }

    std::vector<SizeHint> hints;
    float minimum = 0, preferred = 0, shares = 0;
    for (const Node* child : children) {
        hints.push_back(Layout::GetSizeHint(*child, axis));
        minimum += hints.back().minimum;
        preferred += hints.back().preferred;
        shares += hints.back().share;
    }
    const float available = innerLength - spacing * (children.size() - 1);
    const float spare = available - preferred;
    // If room is short, all sizes shrink from the preferred towards the minimum one.
    const float squeeze = spare < 0 && preferred > minimum ? std::min(1.f, -spare / (preferred - minimum)) : 0;
    float at = spare > 0 && shares == 0 ? SpaceBefore(alignment, spare) : 0;
    for (std::size_t i = 0; i < children.size(); ++i) {
        const SizeHint& hint = hints[i];
        float length = hint.preferred - (hint.preferred - hint.minimum) * squeeze;
        if (spare > 0 && shares > 0) length += spare * hint.share / shares;
        const float from = axis == Axis::Horizontal ? at : innerLength - at - length;
        Place(*children[i], axis, PaddingBefore(padding, axis) + from, length);
        at += length + spacing;
    }
}

// --- Grid

void Grid::Describe(Description& d) {
    d.OptionalAs<&Grid::padding>("pad");
    d.OptionalAs<&Grid::cellSize>("cell");
    d.OptionalAs<&Grid::spacing>("gap");
    d.Optional<&Grid::corner, &Grid::along, &Grid::columns, &Grid::rows>();
}

Grid::Shape Grid::ShapeFor(int count) const {
    const auto lines = [count](int perLine) { return (count + perLine - 1) / perLine; };
    if (columns > 0) return {columns, lines(columns)};
    if (rows > 0) return {lines(rows), rows};
    const float innerWidth = node->Size().x - padding.left - padding.right;
    const int columnsThatFit =
        std::max(1, int((innerWidth + spacing.x + .001f) / std::max(1.f, cellSize.x + spacing.x)));
    return {columnsThatFit, lines(columnsThatFit)};
}

bool Grid::GetSizeHint(Axis axis, SizeHint& hint) {
    const int count = int(ArrangedChildren().size());
    const Shape shape = ShapeFor(count);
    const int cells = axis == Axis::Horizontal ? std::min(shape.columns, std::max(count, columns)) : shape.rows;
    hint.minimum = hint.preferred =
        TotalPadding(padding, axis) + cells * Along(cellSize, axis) + std::max(0, cells - 1) * Along(spacing, axis);
    return true;
}

void Grid::Arrange(Axis axis) {
    const auto children = ArrangedChildren();
    const Shape shape = ShapeFor(int(children.size()));
    const float step = Along(cellSize + spacing, axis);
    const bool fromRight = corner == Corner::UpperRight || corner == Corner::LowerRight;
    const bool fromTop = corner == Corner::UpperLeft || corner == Corner::UpperRight;
    const bool fromEnd = axis == Axis::Horizontal ? fromRight : fromTop;
    const float innerLength = Along(node->Size(), axis) - TotalPadding(padding, axis);
    for (int i = 0; i < int(children.size()); ++i) {
        const int column = along == Axis::Horizontal ? i % shape.columns : i / shape.rows;
        const int row = along == Axis::Horizontal ? i / shape.columns : i % shape.rows;
        const float offset = step * (axis == Axis::Horizontal ? column : row);
        const float length = Along(cellSize, axis);
        Place(*children[i], axis, PaddingBefore(padding, axis) + (fromEnd ? innerLength - offset - length : offset),
              length);
    }
}

// --- Size to content

void FitContent::Describe(Description& d) {
    d.Optional<&FitContent::width, &FitContent::height, &FitContent::inside>();
}

void FitContent::Arrange(Axis axis) {
    if (!(axis == Axis::Horizontal ? width : height)) return;
    Vec2 size = node->Size();
    SizeHint hint;
    if (!Layout::GetContentSizeHint(*node, axis, hint)) return;
    if (inside >= 0 && node->Parent())
        hint.preferred = std::min(hint.preferred, Along(node->Parent()->Size(), axis) - 2 * inside);
    if (Along(size, axis) == hint.preferred) return;
    SetAlong(size, axis, hint.preferred);
    node->SetSize(size);
}

} // namespace platform
