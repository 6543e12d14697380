#include "state/PlayerLifecycle.h"

namespace game {

namespace {
constexpr int FirstEntityId = 1000; // ids of instances count on from here
}

Player CreatePlayer(Time now, std::int64_t userId) {
    Player player;
    player.set_id(userId);
    *player.mutable_install_date() = ToTimestamp(now);
    player.set_last_entity_id(FirstEntityId);
    player.mutable_player_history();
    std::random_device source;
    player.set_global_rng_seed(std::uniform_int_distribution(0, 0x7ffffffd)(source));
    return player;
}

void InitPlayer(LivePlayer& player) { player.record.mutable_high_stakes(); }

} // namespace game
