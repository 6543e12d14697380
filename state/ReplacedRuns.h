#pragma once

#include "state/LivePlayer.h"

namespace game {

// Backups of event states. When a new season, event or week begins, the player's record gets a new state, and the old
// state is backed up. If the change happened only because the clock was wrong, the player later continues with the
// backup. The rewards of the old state are paid before the backup. The old state records this, so they are not paid
// twice.

/// Keeps the latest two backups of each feature.
void BackUpRun(Player& player, std::string_view feature, std::int64_t run, const google::protobuf::Message& state,
               Time now);
/// Copies a backup to `state` and deletes the backup. Returns false if there is none.
bool RestoreRun(Player& player, std::string_view feature, std::int64_t run, google::protobuf::Message& state);
/// Reads a backup without deleting it.
bool FindReplacedRun(const Player& player, std::string_view feature, std::int64_t run,
                     google::protobuf::Message& state);

/// Finds a backup that is dated later than `now`, because the clock was ahead when it was made. Copies it to `state`
/// without deleting it. Returns false if there is none.
bool FindFutureRun(const Player& player, std::string_view feature, Time now, google::protobuf::Message& state);
/// Restores the state that FindFutureRun finds, and deletes its backup.
bool RestoreFutureRun(Player& player, std::string_view feature, Time now, google::protobuf::Message& state);

/// Replaces `state` with the state of another event, and backs up the old state. If the other event has a backup,
/// restores it. Otherwise uses `newState`. `State` must have an event_id.
template <class State>
void ChangeRun(Player& player, std::string_view feature, State& state, State newState, Time now) {
    if (state.event_id() == newState.event_id()) return;
    State backup;
    const bool isRestored = RestoreRun(player, feature, newState.event_id(), backup);
    if (state.event_id() != 0) BackUpRun(player, feature, state.event_id(), state, now);
    state = isRestored ? std::move(backup) : std::move(newState);
}

} // namespace game
