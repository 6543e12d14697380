#pragma once

#include <google/protobuf/message.h>

#include <stdexcept>
#include <string>

namespace game {

/// Returns the field of the envelope for this type of payload. An envelope, such as ModelEvent, is a message whose
/// oneof holds one of many payload types.
const google::protobuf::FieldDescriptor& FindCase(const google::protobuf::Descriptor& envelope,
                                                  const google::protobuf::Descriptor& payload);

template <class Envelope, class Payload> const google::protobuf::FieldDescriptor& CaseOf() {
    static const auto& field = FindCase(*Envelope::descriptor(), *Payload::descriptor());
    return field;
}

/// Returns the field of the envelope's oneof that is set; null if none is.
const google::protobuf::FieldDescriptor* CurrentCase(const google::protobuf::Message& envelope);

/// Returns the name of the payload, such as "SetFlag"; "None" if the envelope is empty.
std::string CaseName(const google::protobuf::Message& envelope);

/// Returns the payload of the envelope. It must have the type `Payload`.
template <class Payload, class Envelope> const Payload& PayloadOf(const Envelope& envelope) {
    return static_cast<const Payload&>(envelope.GetReflection()->GetMessage(envelope, &CaseOf<Envelope, Payload>()));
}

template <class Envelope, class Payload> Envelope Wrap(Payload payload) {
    Envelope envelope;
    auto* payloadField = envelope.GetReflection()->MutableMessage(&envelope, &CaseOf<Envelope, Payload>());
    static_cast<Payload*>(payloadField)->Swap(&payload);
    return envelope;
}

} // namespace game
