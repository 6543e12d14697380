#include <gtest/gtest.h>

namespace {

using namespace google::protobuf;

// Sets every field of a message and of the messages inside it.
class Filler {
public:
    void Fill(Message& message, int oneofCase = 0) {
        if (message.GetDescriptor()->full_name() == "google.protobuf.Timestamp") {
            auto& time = static_cast<Timestamp&>(message);
            time.set_seconds(-62135596800 + ++count); // a different time for each field, at the start of the year 1
            time.set_nanos(100);
            return;
        }
        const Descriptor& type = *message.GetDescriptor();
        if (std::ranges::count(path, &type)) return;
        path.push_back(&type);
        for (int i = 0; i < type.field_count(); ++i) {
            const FieldDescriptor& field = *type.field(i);
            const OneofDescriptor* oneof = field.containing_oneof();
            if (!oneof || oneof->field(oneofCase % oneof->field_count()) == &field)
                FillField(message, field, oneofCase);
        }
        path.pop_back();
    }

private:
    void FillField(Message& message, const FieldDescriptor& field, int oneofCase) {
        const bool isMapValue = field.containing_type()->map_value() != nullptr;
        const int elements = field.is_repeated() ? std::max(2, CasesOf(field)) : 1;
        for (int i = 0; i < elements; ++i) FillElement(message, field, isMapValue ? oneofCase : i);
    }

    static int CasesOf(const FieldDescriptor& field) {
        const Descriptor* type = field.message_type();
        if (type && field.is_map()) type = type->map_value()->message_type();
        return type && type->oneof_decl_count() ? type->oneof_decl(0)->field_count() : 0;
    }

    void FillElement(Message& message, const FieldDescriptor& field, int oneofCase) {
        const Reflection& reflection = *message.GetReflection();
        const auto set = [&](auto setOne, auto addOne, auto value) {
            (reflection.*(field.is_repeated() ? addOne : setOne))(&message, &field, value);
        };
        ++count;
        switch (field.cpp_type()) {
        case FieldDescriptor::CPPTYPE_INT32: return set(&Reflection::SetInt32, &Reflection::AddInt32, -count);
        case FieldDescriptor::CPPTYPE_UINT32: return set(&Reflection::SetUInt32, &Reflection::AddUInt32, -count);
        case FieldDescriptor::CPPTYPE_INT64:
            return set(&Reflection::SetInt64, &Reflection::AddInt64, std::numeric_limits<int64_t>::max() - count);
        case FieldDescriptor::CPPTYPE_FLOAT: return set(&Reflection::SetFloat, &Reflection::AddFloat, count / 3.0f);
        case FieldDescriptor::CPPTYPE_DOUBLE: return set(&Reflection::SetDouble, &Reflection::AddDouble, count / 3.0);
        case FieldDescriptor::CPPTYPE_BOOL: return set(&Reflection::SetBool, &Reflection::AddBool, true);
        case FieldDescriptor::CPPTYPE_STRING:
            return set(&Reflection::SetString, &Reflection::AddString, "\"Grüße\"\n" + std::to_string(count));
        case FieldDescriptor::CPPTYPE_ENUM: {
            const EnumDescriptor& type = *field.enum_type();
            return set(&Reflection::SetEnumValue, &Reflection::AddEnumValue,
                       type.value(type.value_count() - 1)->number());
        }
        case FieldDescriptor::CPPTYPE_MESSAGE:
            return Fill(*(field.is_repeated() ? reflection.AddMessage(&message, &field)
                                              : reflection.MutableMessage(&message, &field)),
                        oneofCase);
        default: FAIL() << "no value for " << field.full_name();
        }
    }

    std::vector<const Descriptor*> path;
    int count = 0;
};

std::string SerializeDeterministically(const Message& message) {
    std::string bytes;
    io::StringOutputStream stream(&bytes);
    io::CodedOutputStream coded(&stream);
    coded.SetSerializationDeterministic(true); // writes maps in the order of their keys
    message.SerializeToCodedStream(&coded);
    coded.Trim();
    return bytes;
}

TEST(SchemaTest, AFullPlayerSurvivesTheJsonAndTheBinaryForm) {
    game::Player player;
    Filler().Fill(player);

    std::string json;
    ASSERT_TRUE(util::MessageToJsonString(player, &json).ok());
    game::Player fromJson;
    const auto status = util::JsonStringToMessage(json, &fromJson);
    ASSERT_TRUE(status.ok()) << status.ToString();
    EXPECT_TRUE(SerializeDeterministically(fromJson) == SerializeDeterministically(player));

    // Adds unknown fields, as in a save written by a newer version of the game.
    player.GetReflection()->MutableUnknownFields(&player)->AddVarint(5000, 7);
    auto& state = *player.mutable_solo_game_state();
    state.GetReflection()->MutableUnknownFields(&state)->AddLengthDelimited(5000, "newer");
    game::Player fromBytes;
    ASSERT_TRUE(fromBytes.ParseFromString(player.SerializeAsString()));
    EXPECT_TRUE(SerializeDeterministically(fromBytes) == SerializeDeterministically(player));
    EXPECT_EQ(fromBytes.solo_game_state().GetReflection()->GetUnknownFields(fromBytes.solo_game_state()).field_count(),
              1);
}

} // namespace
