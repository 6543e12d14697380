#pragma once

#include "platform/scene/Node.h"

namespace client {

// The pictures that stand for players and teams. Each fills the parent and leaves the children that are there already;
// null when there is no such picture, not even the anonymous one.

/// One of the game's own avatars, by name; the anonymous one for an unknown name.
platform::Node* LoadCannedAvatarIcon(const std::string& iconName, platform::Node& parent);
/// Of a cosmetic avatar; null when the record has none.
platform::Node* LoadCosmeticAvatarIcon(int cosmeticEtid, platform::Node& parent);
/// Of a team.
platform::Node* LoadEmblem(const std::string& iconName, platform::Node& parent);
platform::Node* LoadAnonIcon(platform::Node& parent);

} // namespace client
