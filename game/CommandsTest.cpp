// Tests every command that features register, with random contents.
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "content/TestTemplates.h"
#include "game/FeatureList.h"
#include "platform/core/Log.h"
#include "platform/scene/Engine.h"
#include "simulation/CommandRunner.h"
#include "state/experiments/ExperimentManager.h"
#include "state/PlayerLifecycle.h"
#include "state/Resources.h"

#include <google/protobuf/util/message_differencer.h>
#include <gtest/gtest.h>

namespace client {

using google::protobuf::FieldDescriptor, google::protobuf::Message;
using google::protobuf::util::MessageDifferencer;

namespace {

/// Fills a message with random contents: mostly small numbers and ids of existing content records, and a few invalid
/// values.
class RandomPayloads {
public:
    explicit RandomPayloads(const EntityTemplateManager& content) {
        for (const auto& [etid, name] : content.Index()->entity_id_to_name()) records.emplace_back(etid, name);
        std::ranges::sort(records); // sorted, because the order of the index differs between runs
    }

    void Fill(Message& message, int depth = 0) {
        if (auto* time = dynamic_cast<google::protobuf::Timestamp*>(&message))
            return time->set_seconds(Roll(2'000'000'000));
        for (int i = 0; i < message.GetDescriptor()->field_count(); ++i) {
            const FieldDescriptor& field = *message.GetDescriptor()->field(i);
            if (!field.is_map() && !field.is_repeated() && Roll(4) > 0) Set(message, field, depth);
            if (!field.is_map() && field.is_repeated() && field.message_type() && depth < 5)
                for (int remaining = Roll(3); remaining > 0; --remaining)
                    Fill(*message.GetReflection()->AddMessage(&message, &field), depth + 1);
        }
    }

private:
    int Roll(int end) { return int(random() % unsigned(end)); }
    int RandomNumber(const FieldDescriptor& field) {
        const bool isRecord = field.name().ends_with("id");
        return isRecord && Roll(8) > 0 ? records[Roll(int(records.size()))].first : Roll(200) - 20;
    }
    void Set(Message& message, const FieldDescriptor& field, int depth) {
        const auto& values = *message.GetReflection();
        switch (field.cpp_type()) {
        case FieldDescriptor::CPPTYPE_INT32: return values.SetInt32(&message, &field, RandomNumber(field));
        case FieldDescriptor::CPPTYPE_INT64: return values.SetInt64(&message, &field, RandomNumber(field));
        case FieldDescriptor::CPPTYPE_BOOL: return values.SetBool(&message, &field, Roll(2) > 0);
        case FieldDescriptor::CPPTYPE_FLOAT: return values.SetFloat(&message, &field, float(Roll(100)) / 50);
        case FieldDescriptor::CPPTYPE_ENUM: return values.SetEnumValue(&message, &field, Roll(30));
        case FieldDescriptor::CPPTYPE_STRING:
            return values.SetString(&message, &field, records[Roll(int(records.size()))].second);
        case FieldDescriptor::CPPTYPE_MESSAGE:
            if (depth < 5) Fill(*values.MutableMessage(&message, &field), depth + 1);
            return;
        default: return;
        }
    }

    std::vector<std::pair<int, std::string>> records;
    std::mt19937 random; // has a fixed seed, so each run uses the same numbers
};

} // namespace

class CommandsTest : public testing::Test {
protected:
    CommandsTest() {
        platform::SetLogLevel(spdlog::level::off); // rejected commands would write thousands of log lines
        ServiceLocator::Time = std::make_shared<TimeManager>();
    }
    ~CommandsTest() override { platform::SetLogLevel(spdlog::level::info); }
    const platform::Engine engine;
};

TEST_F(CommandsTest, RejectedCommandsLeaveThePlayerUnchanged) {
    const Features features = RegisterFeatures();
    const auto content = PackedTemplates();
    const auto player = std::make_shared<game::LivePlayer>(content, game::CreatePlayer(platform::UtcClock::now(), 42));
    game::InitPlayer(*player);
    game::InitializeExperiments(*player, "{}");
    GameState::Player = player;

    RandomPayloads payloads(*content);
    game::CommandStamps stamps;
    platform::Time now = platform::UtcClock::now();
    const auto& kinds = *game::PlayerCommand::descriptor()->oneof_decl(0);
    for (int i = 0; i < 30 * kinds.field_count(); ++i) {
        const FieldDescriptor& kind = *kinds.field(i % kinds.field_count());
        if (!features.commands->HasRule(kind.number())) continue;
        game::PlayerCommand command;
        payloads.Fill(*command.GetReflection()->MutableMessage(&command, &kind));
        stamps.Stamp(command, now += std::chrono::hours(1));

        const game::Player before = player->record;
        const auto result = game::RunCommand(*features.commands, *player, command);
        ASSERT_TRUE(result.successful() || MessageDifferencer::Equals(before, player->record))
            << result.error_message() << ": " << command.ShortDebugString();
    }
    for (const auto& [etid, amount] : player->record.wallet())
        EXPECT_LE(amount, game::GetResourceMaxValue(*player, etid)) << content->GetEntityTemplateName(etid);
    game::Player loaded;
    ASSERT_TRUE(loaded.ParseFromString(player->record.SerializeAsString()));
    EXPECT_TRUE(MessageDifferencer::Equals(loaded, player->record));
}

} // namespace client
