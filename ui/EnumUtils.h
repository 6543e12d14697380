#pragma once

#include "platform/scene/FieldTypes.h"

namespace client {

/// Returns the enumeration value `shift` positions after `start`. After the last value it continues with the first.
template <class E> E ShiftEnum(E start, int shift) {
    std::vector<E> values;
    if constexpr (google::protobuf::is_proto_enum<E>::value) {
        const auto& all = *google::protobuf::GetEnumDescriptor<E>();
        for (int i = 0; i < all.value_count(); ++i) values.push_back(E(all.value(i)->number()));
        std::ranges::sort(values);
    } else {
        const auto names = platform::NamesOfValues<E>();
        for (size_t i = 0; i < names.size(); ++i)
            if (!names[i].empty()) values.push_back(E(i));
    }
    const auto found = std::ranges::find(values, start);
    if (found == values.end()) return start;
    const int count = int(values.size());
    return values[((found - values.begin() + shift) % count + count) % count];
}

} // namespace client
