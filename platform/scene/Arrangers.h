// Components that place the children of their node, and what a child may ask of them.
#pragma once

#include "platform/scene/Component.h"

namespace platform {

/// What a child asks of the arranger above it. A negative size means: whatever its content says.
class LayoutItem : public Component {
public:
    Vec2 minimum{0, 0}, preferred{-1, -1};
    /// Part in what is left over, 0 for none.
    Vec2 share{0, 0};
    /// Stands where its own placement puts it; the arranger passes it by.
    bool leaveOut = false;

    static void Describe(Description&);

private:
    bool IsLook() const override { return true; }
};

struct Padding {
    float left = 0, right = 0, top = 0, bottom = 0;
    /// "48" on all sides, "48,24" left and right, top and bottom, or all four in the order above.
    static std::optional<Padding> Parse(std::string_view text);
    bool operator==(const Padding&) const = default;
};

/// The base of all arrangers: they work before the frame is drawn, or at once with Node::LayoutNow. Inactive children
/// take no room. Switched off, an arranger leaves its children where they stand. After changing a field in code, call
/// node->RequestLayout().
class Arranger : public Component {
public:
    Arranger();
    Padding padding;

protected:
    std::vector<Node*> ArrangedChildren() const;
    /// Puts a child so that it takes this stretch of the node, counted from the left or from the bottom.
    void Place(Node& child, Axis axis, float from, float length) const;

private:
    bool IsLook() const override { return true; }
};

/// Where children stand when there is more room than they take.
enum class Alignment { Start, Centre, End };

/// Children one after another.
class Line : public Arranger {
public:
    float spacing = 0;
    /// Along the line, from its beginning (left or top).
    Alignment alignment = Alignment::Centre;
    /// Across it, for children that do not fill the width of the line.
    Alignment across = Alignment::Centre;

    static void Describe(Description&);

protected:
    explicit Line(Axis along) : along(along) {}

private:
    bool Wish(Axis axis, SizeWish& wish) override;
    void Arrange(Axis axis) override;
    Axis along;
};

class Row : public Line {
public:
    Row() : Line(Axis::Horizontal) {}
};

class Column : public Line {
public:
    Column() : Line(Axis::Vertical) {}
};

enum class Corner { UpperLeft, UpperRight, LowerLeft, LowerRight };

/// Children in equal cells, filled from a corner on.
class Grid : public Arranger {
public:
    Vec2 cellSize{100, 100}, spacing;
    Corner corner = Corner::UpperLeft;
    /// One line of cells is filled after another: rows, or columns.
    Axis along = Axis::Horizontal;
    /// Fixes the number; with 0 for both, as many columns as the width allows.
    int columns = 0, rows = 0;

    static void Describe(Description&);

private:
    bool Wish(Axis axis, SizeWish& wish) override;
    void Arrange(Axis axis) override;
    struct Shape {
        int columns, rows;
    };
    Shape ShapeFor(int count) const;
};

/// Gives its node the size of its content.
class FitContent : public Arranger {
public:
    bool width = false, height = true;
    /// From 0 on it never grows out of its parent, and keeps this far from its edges: texts in it shrink instead.
    float inside = -1;

    static void Describe(Description&);

private:
    void Arrange(Axis axis) override;
};

} // namespace platform
