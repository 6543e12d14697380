#include "app/Envelope.h"

namespace game {

using google::protobuf::Descriptor;
using google::protobuf::FieldDescriptor;
using google::protobuf::Message;

const FieldDescriptor& FindCase(const Descriptor& envelope, const Descriptor& payload) {
    for (int i = 0; i < envelope.field_count(); ++i) {
        const FieldDescriptor* field = envelope.field(i);
        if (field->real_containing_oneof() && field->message_type() == &payload) return *field;
    }
    throw std::logic_error(fmt::format("message {} has no oneof case for {}", envelope.name(), payload.name()));
}

const FieldDescriptor* CurrentCase(const Message& envelope) {
    const Descriptor& type = *envelope.GetDescriptor();
    if (type.real_oneof_decl_count() == 0) return nullptr;
    return envelope.GetReflection()->GetOneofFieldDescriptor(envelope, type.oneof_decl(0));
}

std::string CaseName(const Message& envelope) {
    const FieldDescriptor* field = CurrentCase(envelope);
    if (!field) return "None";
    std::string name;
    bool isWordStart = true;
    for (const char c : field->name()) {
        if (c != '_') name += isWordStart ? char(std::toupper(c)) : c;
        isWordStart = c == '_' || std::isdigit(c);
    }
    return name;
}

} // namespace game
