#pragma once

#include "content/EntityTemplateProvider.h"
#include "content/KnownETs.h"

/// Shortcuts to the content of the current player, or to the global content before there is one. Rules that take a
/// player use `player.Templates()` instead.
namespace game::ET {

const EntityTemplate* Get(int etid);
std::string GetName(int etid);
std::string GetName(const EntityTemplate& record);
/// For logs and analytics: "29179:e_resource_coin", "0:none".
std::string GetEtidNameStr(int etid);

template <class Component> const Component* Find(int etid) { return FindComponent<Component>(Get(etid)); }

} // namespace game::ET

namespace client {
namespace ET = game::ET;
}
