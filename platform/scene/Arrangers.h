// Components that lay out the children of their node, and LayoutItem, by which a child asks for a size.
#pragma once

#include "platform/scene/Component.h"

namespace platform {

/// Tells the parent's arranger which size this node should get. If `preferred` is negative along an axis, the node's
/// own size or content decides there.
class LayoutItem : public Component {
public:
    Vec2 minimum{0, 0}, preferred{-1, -1};
    /// The child's weight when the arranger distributes the remaining room; with 0, the child gets none of it.
    Vec2 share{0, 0};
    /// If true, the arranger ignores the node, which keeps its own placement.
    bool leaveOut = false;

    static void Describe(Description&);

private:
    bool IsPartOfLook() const override { return true; }
};

struct Padding {
    float left = 0, right = 0, top = 0, bottom = 0;
    /// Parses "48" (all sides), "48,24" (left and right, top and bottom) or four numbers (left, right, top, bottom).
    static std::optional<Padding> Parse(std::string_view text);
    bool operator==(const Padding&) const = default;
};

/// Base class of the components that lay out the children of their node. After changing a field in code, call
/// node->RequestLayout().
class Arranger : public Component {
public:
    Arranger();
    Padding padding;

protected:
    std::vector<Node*> ArrangedChildren() const;
    /// Places a child along an axis of the node. `from` is the distance from the node's left or bottom edge.
    void Place(Node& child, Axis axis, float from, float length) const;

private:
    bool IsPartOfLook() const override { return true; }
};

/// The alignment of children if there is more room than they take.
enum class Alignment { Start, Centre, End };

/// Lays out children in a row or column.
class LinearArranger : public Arranger {
public:
    float spacing = 0;
    /// Alignment along the row or column; its start is the left or the top.
    Alignment alignment = Alignment::Centre;
    /// Alignment across the row or column, for children that do not fill it.
    Alignment across = Alignment::Centre;

    static void Describe(Description&);

protected:
    explicit LinearArranger(Axis along) : along(along) {}

private:
    bool GetSizeHint(Axis axis, SizeHint& hint) override;
    void Arrange(Axis axis) override;
    Axis along;
};

class Row : public LinearArranger {
public:
    Row() : LinearArranger(Axis::Horizontal) {}
};

class Column : public LinearArranger {
public:
    Column() : LinearArranger(Axis::Vertical) {}
};

enum class Corner { UpperLeft, UpperRight, LowerLeft, LowerRight };

/// Lays out children in equal cells, starting at a corner.
class Grid : public Arranger {
public:
    Vec2 cellSize{100, 100}, spacing;
    Corner corner = Corner::UpperLeft;
    /// Fills row after row if horizontal, else column after column.
    Axis along = Axis::Horizontal;
    /// Fixed number of columns or rows. With 0 for both, there are as many columns as the width allows.
    int columns = 0, rows = 0;

    static void Describe(Description&);

private:
    bool GetSizeHint(Axis axis, SizeHint& hint) override;
    void Arrange(Axis axis) override;
    struct Shape {
        int columns, rows;
    };
    Shape ShapeFor(int count) const;
};

/// Resizes its node to the content.
class FitContent : public Arranger {
public:
    bool width = false, height = true;
    /// Limits the node to the size of its parent, minus this distance on each side; no limit if negative.
    float inside = -1;

    static void Describe(Description&);

private:
    void Arrange(Axis axis) override;
};

} // namespace platform
