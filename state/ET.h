#pragma once

#include "content/EntityTemplateProvider.h"
#include "content/KnownETs.h"

/// Looks up content records (entity templates) in the current player's content, or in the global content before a
/// player is loaded. Functions that have a LivePlayer use `player.Templates()` instead.
namespace game::ET {

const EntityTemplate* Get(int etid);
std::string GetName(int etid);
std::string GetName(const EntityTemplate& record);
/// Returns the id and name of a content record for logs and analytics, such as "29179:e_resource_coin"; "0:none" for
/// the id 0.
std::string GetEtidNameStr(int etid);

template <class Component> const Component* Find(int etid) { return FindComponent<Component>(Get(etid)); }

} // namespace game::ET

namespace client {
namespace ET = game::ET;
}
