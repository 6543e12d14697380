#pragma once

#include "state/LivePlayer.h"

namespace game {

// A season, an event or a week that begins takes the place of the one before it in the player's record. What he had
// there is put aside, for the case that it was no next one but a wrong clock: then he goes on with it. All that the old
// one owed is paid before, and its state says so.

/// Of each feature the last few are kept, however old: no clock can tell whether it was wrong by years.
void PutRunAside(Player& player, std::string_view feature, std::int64_t run, const google::protobuf::Message& state,
                 Time now);
/// Fills the state and forgets that it was replaced. False when there is none.
bool TakeRunBack(Player& player, std::string_view feature, std::int64_t run, google::protobuf::Message& state);
/// The same, for who only looks.
bool FindReplacedRun(const Player& player, std::string_view feature, std::int64_t run,
                     google::protobuf::Message& state);

/// What was replaced at a time that still lies ahead: the clock was wrong then. Fills the state from before.
bool FindFromAhead(const Player& player, std::string_view feature, Time now, google::protobuf::Message& state);
/// The same, and forgets that it was replaced.
bool TakeBackFromAhead(Player& player, std::string_view feature, Time now, google::protobuf::Message& state);

/// For records that know their event: makes `state` that of another one, which goes on where it was replaced or begins
/// as `fresh`.
template <class State> void ChangeRun(Player& player, std::string_view feature, State& state, State fresh, Time now) {
    if (state.event_id() == fresh.event_id()) return;
    State old;
    const bool goesOn = TakeRunBack(player, feature, fresh.event_id(), old);
    if (state.event_id() != 0) PutRunAside(player, feature, state.event_id(), state, now);
    state = goesOn ? std::move(old) : std::move(fresh);
}

} // namespace game
