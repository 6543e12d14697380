#include "platform/draw/Graphic.h"

#include "platform/scene/Description.h"

namespace platform {

void Graphic::Describe(Description& d) {
    d.Optional<&Graphic::colour, &Graphic::opacity>();
    d.OptionalAs<&Graphic::catchesTouches>("catch");
}

Colour Graphic::GetColour() const {
    Colour result = colour ? *colour : DefaultColour();
    result.a *= opacity;
    return result;
}

void Graphic::SetColour(const Colour& value) {
    colour = value;
    opacity = 1;
}

void Graphic::SetOpacity(float value) {
    if (colour) colour->a = 1;
    opacity = value;
}

} // namespace platform
