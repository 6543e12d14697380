#pragma once

#include "state/LivePlayer.h"

namespace game {

// Backups of event states. The state of an event is replaced when the next event starts. If that happened only because
// the clock was wrong, the backup is restored.

/// Stores a backup of `state`. Only the latest two backups of each feature are kept.
void BackUpRun(Player& player, std::string_view feature, std::int64_t run, const google::protobuf::Message& state,
               Time now);
/// Copies a backup to `state` and deletes the backup. Returns false if there is none.
bool RestoreRun(Player& player, std::string_view feature, std::int64_t run, google::protobuf::Message& state);
/// Reads a backup without deleting it.
bool FindReplacedRun(const Player& player, std::string_view feature, std::int64_t run,
                     google::protobuf::Message& state);

/// Finds a backup that was made while the clock was ahead, and copies it to `state`. Returns false if there is none.
bool FindFutureRun(const Player& player, std::string_view feature, Time now, google::protobuf::Message& state);
/// Like FindFutureRun, but also deletes all backups of this feature that were made while the clock was ahead.
bool RestoreFutureRun(Player& player, std::string_view feature, Time now, google::protobuf::Message& state);

/// Backs up `state` and replaces it with `newState`, the state of another event. If that event already has a backup,
/// restores the backup instead.
template <class State>
void ChangeRun(Player& player, std::string_view feature, State& state, State newState, Time now) {
    if (state.event_id() == newState.event_id()) return;
    State backup;
    const bool isRestored = RestoreRun(player, feature, newState.event_id(), backup);
    if (state.event_id() != 0) BackUpRun(player, feature, state.event_id(), state, now);
    state = isRestored ? std::move(backup) : std::move(newState);
}

} // namespace game
