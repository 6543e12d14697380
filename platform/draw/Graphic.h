#pragma once

#include "platform/core/Colour.h"
#include "platform/input/PointerEvents.h"

#include <optional>

namespace platform {

class Painter;

/// A component that draws itself in its node's rectangle, behind the node's children.
class Graphic : public Component, public virtual TouchTarget {
public:
    static void Describe(Description&);

    /// Returns the colour. Its alpha is the graphic's opacity.
    Colour GetColour() const;
    void SetColour(const Colour& value);
    float Opacity() const { return GetColour().a; }
    void SetOpacity(float value);

    /// Whether the graphic catches touches, even while it is transparent. If false, they reach the nodes behind it.
    bool catchesTouches = false;
    bool CatchesTouches() const override { return catchesTouches; }

protected:
    virtual Colour DefaultColour() const { return white; }
    void ResetColour() { colour.reset(); }

private:
    friend class Painter;
    bool IsPartOfLook() const override { return true; }
    /// Draws the graphic in the node's coordinates, in which `bounds` is the node's rectangle.
    virtual void Paint(Painter& painter, const Rect& bounds) = 0;

    std::optional<Colour> colour; // if unset, DefaultColour() applies
    float opacity = 1;
};

} // namespace platform
