#pragma once

#include "state/LivePlayer.h"

namespace game {

/// A new instance of a record for the player to own, with an id of its own. The caller stores it in the player's state.
EntityInstance CreateEntityInstance(LivePlayer& player, const EntityTemplate& record);

/// The record that an instance was made from.
inline const EntityTemplate* TemplateOf(const LivePlayer& player, const EntityInstance& instance) {
    return player.Templates().GetEntityTemplateById(instance.entity_template_id());
}

} // namespace game
