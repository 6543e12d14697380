#pragma once

#include "platform/core/Colour.h"

/// Colours of texts that code sets; all others are in style.xml.
namespace client::Colors {

constexpr platform::Colour DefaultTextColor = platform::white;
constexpr platform::Colour SpendTextButtonColor = platform::Colour::FromBytes(34, 48, 74);

} // namespace client::Colors
