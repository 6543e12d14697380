#pragma once

#include "app/util/StringUtils.h"

#include <google/protobuf/descriptor.h>

namespace game {

/// Returns the value of a protobuf enum. `text` is its exact name or its number. Returns none for any other text.
template <class Enum> std::optional<Enum> ParseEnum(const std::string& text) {
    const auto* value = google::protobuf::GetEnumDescriptor<Enum>()->FindValueByName(text);
    if (value) return Enum(value->number());
    const auto number = client::ParseNumber<int>(text);
    return number ? std::optional(Enum(*number)) : std::nullopt;
}

} // namespace game
