#pragma once

#include "state/LivePlayer.h"

namespace game {

/// Creates an instance of a content record, with a new id. The caller has to store it in the player's record.
EntityInstance CreateEntityInstance(LivePlayer& player, const EntityTemplate& record);

/// Returns the content record that an instance was made from.
inline const EntityTemplate* TemplateOf(const LivePlayer& player, const EntityInstance& instance) {
    return player.Templates().GetEntityTemplateById(instance.entity_template_id());
}

} // namespace game
