#include "ads/videos/LateReward.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "content/EntityTemplateManager.h"
#include "platform/scene/Engine.h"
#include "ui/Features.h"

namespace client {

bool CanStillGrant(const std::vector<game::PlayerCommand>& reward) {
    if (!GameState::Player || !ServiceLocator::GlobalEntityTemplateManager) return false;
    const auto& commands = platform::Engine::Get().Part<Features>().commands;
    game::LivePlayer copy(ServiceLocator::GlobalEntityTemplateManager, GameState::Player->record);
    copy.experiments = GameState::Player->experiments;
    copy.commandTime = GameTime::Now();
    return std::ranges::all_of(reward, [&](const game::PlayerCommand& command) {
        game::CommandScope scope{copy, command, copy.commandTime};
        return commands->Execute(command, scope).successful();
    });
}

} // namespace client
