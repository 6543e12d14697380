#include "services/social/GameProfileManager.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "platform/core/MainLoop.h"
#include "state/Levels.h"
#include "state/ProfileMetadata.h"
#include "state/Resources.h"

namespace client {

ClientMeta GameProfileManager::GetMetaAndLevel() {
    return {json::serialize(game::GenerateMetadata(*GameState::Player, GameTime::Now())),
            game::PlayerLevel(*GameState::Player)};
}

platform::Task<bool> GameProfileManager::UpdateProfileMeta(bool force) {
    const platform::Seconds now = platform::MainLoop::Get().RealTime();
    if (!force && lastSync && now - *lastSync <= platform::Seconds(300)) co_return true;
    const std::shared_ptr<SocialManager> social = ServiceLocator::Social;
    if (!GameState::Player || !social || social->IsOffline()) co_return false;
    lastSync = now;
    const int score = game::GetResourceValue(*GameState::Player, KnownETs::ScoreCurrency, GameTime::Now());
    co_return co_await social->UpdatePlayerMeta(GetMetaAndLevel(), score);
}

} // namespace client
