#pragma once

#include "platform/core/Colour.h"

/// Colours of texts that code sets; all others are in style.xml.
namespace client::Colors {

constexpr platform::Colour DefaultTextColor = platform::white;
constexpr platform::Colour SpendTextButtonColor = platform::white;
constexpr platform::Colour SpendTextButtonColorInvalid = platform::Colour::FromBytes(255, 0, 100); // not affordable

} // namespace client::Colors
