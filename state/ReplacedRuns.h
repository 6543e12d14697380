#pragma once

#include "state/LivePlayer.h"

namespace game {

// When a new season, event or week replaces the one in the player's record, the old state is backed up. If the change
// was due to a wrong clock, the player continues the old one. The old state's rewards are paid before the backup, and
// the state records that, so that they are not paid twice.

/// Backs up a state. Keeps the latest two of each feature, however old, since a clock may be wrong by years.
void BackUpRun(Player& player, std::string_view feature, std::int64_t run, const google::protobuf::Message& state,
               Time now);
/// Restores a backup to `state` and deletes it. Returns false if there is none.
bool RestoreRun(Player& player, std::string_view feature, std::int64_t run, google::protobuf::Message& state);
/// Reads a backup without deleting it.
bool FindReplacedRun(const Player& player, std::string_view feature, std::int64_t run,
                     google::protobuf::Message& state);

/// Reads a backup whose date is in the future, which means that the clock was wrong when the state was replaced.
bool FindFutureRun(const Player& player, std::string_view feature, Time now, google::protobuf::Message& state);
/// Restores the state that FindFutureRun finds, and deletes its backup.
bool RestoreFutureRun(Player& player, std::string_view feature, Time now, google::protobuf::Message& state);

/// Switches `state`, which has an event_id, to another event: continues the backup of that event if there is one, else
/// starts with `fresh`.
template <class State> void ChangeRun(Player& player, std::string_view feature, State& state, State fresh, Time now) {
    if (state.event_id() == fresh.event_id()) return;
    State backup;
    const bool isRestored = RestoreRun(player, feature, fresh.event_id(), backup);
    if (state.event_id() != 0) BackUpRun(player, feature, state.event_id(), state, now);
    state = isRestored ? std::move(backup) : std::move(fresh);
}

} // namespace game
