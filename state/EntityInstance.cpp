#include "state/EntityInstance.h"

namespace game {

EntityInstance CreateEntityInstance(LivePlayer& player, const EntityTemplate& record) {
    player.record.set_last_entity_id(player.record.last_entity_id() + 1);
    EntityInstance instance;
    instance.set_instance_id(player.record.last_entity_id());
    *instance.mutable_created_on() = ToTimestamp(platform::UtcClock::now());
    instance.set_entity_template_id(record.entity_template_id());
    auto& data = *instance.mutable_persistent_data();
    if (record.components().has_word_stage()) data.mutable_word_stage();
    return instance;
}

} // namespace game
