#pragma once

#include <google/protobuf/io/zero_copy_stream_impl_lite.h>

namespace client {

/// Serialises a message deterministically, so that unchanged content keeps its checksum.
inline std::string SerializeDeterministically(const google::protobuf::Message& message) {
    std::string bytes;
    google::protobuf::io::StringOutputStream stream(&bytes);
    google::protobuf::io::CodedOutputStream coded(&stream);
    coded.SetSerializationDeterministic(true);
    message.SerializeToCodedStream(&coded);
    coded.Trim();
    return bytes;
}

} // namespace client
