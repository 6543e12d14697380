#pragma once

#include <google/protobuf/message.h>

#include <stdexcept>
#include <string>

namespace game {

/// An envelope is a message whose oneof holds one of many payload types, such as ModelEvent. Returns the field of the
/// oneof for a payload type. Each type occurs once in its envelope.
const google::protobuf::FieldDescriptor& FindCase(const google::protobuf::Descriptor& envelope,
                                                  const google::protobuf::Descriptor& payload);

template <class Envelope, class Payload> const google::protobuf::FieldDescriptor& CaseOf() {
    static const auto& field = FindCase(*Envelope::descriptor(), *Payload::descriptor());
    return field;
}

/// The field that is set in the envelope's oneof; null when none is.
const google::protobuf::FieldDescriptor* CurrentCase(const google::protobuf::Message& envelope);

/// The name of the envelope's current case as content and analytics spell it, such as "SetFlag"; "None" without one.
std::string CaseName(const google::protobuf::Message& envelope);

/// Returns the payload. The envelope's current case must be this type.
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
