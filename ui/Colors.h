#pragma once

#include "platform/core/Colour.h"

/// Text colours that are set in code. Most other colours are defined in style.xml.
namespace client::Colors {

constexpr platform::Colour DefaultTextColor = platform::white;
constexpr platform::Colour SpendTextButtonColor = platform::white;
/// For a price that the player cannot afford.
constexpr platform::Colour SpendTextButtonColorInvalid = platform::Colour::FromBytes(255, 0, 100);

} // namespace client::Colors
