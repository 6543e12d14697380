#include "state/PlayerId.h"

namespace game {

using google::protobuf::FieldDescriptor;

bool HoldsPlayerId(const FieldDescriptor& field) {
    return field.name() == "player_id" || field.name() == "current_player_move" ||
           (field.name() == "id" && field.containing_type() == Player::descriptor());
}

void ReplacePlayerId(google::protobuf::Message& message, std::int64_t from, std::int64_t to) {
    const auto* reflection = message.GetReflection();
    std::vector<const FieldDescriptor*> fields;
    reflection->ListFields(message, &fields);
    for (const FieldDescriptor* field : fields) {
        const bool isMessage = field->cpp_type() == FieldDescriptor::CPPTYPE_MESSAGE;
        if (HoldsPlayerId(*field) && reflection->GetInt64(message, field) == from)
            reflection->SetInt64(&message, field, to);
        if (isMessage && !field->is_repeated()) ReplacePlayerId(*reflection->MutableMessage(&message, field), from, to);
        for (int i = 0; isMessage && field->is_repeated() && i < reflection->FieldSize(message, field); ++i)
            ReplacePlayerId(*reflection->MutableRepeatedMessage(&message, field, i), from, to);
    }
}

} // namespace game
