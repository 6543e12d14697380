#include "state/ET.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "content/EntityTemplateManager.h"
#include "state/LivePlayer.h"

namespace game::ET {

static const IEntityTemplateProvider& Templates() {
    static const client::EntityTemplateManager none;
    if (client::GameState::Player) return client::GameState::Player->Templates();
    if (client::ServiceLocator::GlobalEntityTemplateManager)
        return *client::ServiceLocator::GlobalEntityTemplateManager;
    return none;
}

const EntityTemplate* Get(int etid) { return Templates().GetEntityTemplateById(etid); }

std::string GetName(int etid) { return Templates().GetEntityTemplateName(etid); }

std::string GetName(const EntityTemplate& record) { return GetName(record.entity_template_id()); }

std::string GetEtidNameStr(int etid) { return etid ? fmt::format("{}:{}", etid, GetName(etid)) : "0:none"; }

} // namespace game::ET
