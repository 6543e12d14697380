#pragma once

#include "services/social/events/EventManager.h"
#include "services/social/matches/Match.h"
#include "ui/ObservedRun.h"

namespace client {

/// Online matches with special rules while an event runs. The event's start time selects the rules.
namespace WackyMode {

/// Returns none if no such event runs, or if the feature is locked.
std::optional<EventInstance> GetActiveEventInstance();
Run CurrentRun();
/// Returns an empty id and logs an error if the event's metadata names no mode.
std::string GetEventModeId(const EventInstance& event);
/// Null if the event's mode is unknown.
const game::WackyModeMatchConfig* GetEventMatchConfig(const EventInstance& event);
/// Null while no wacky event runs.
const game::WackyModeMatchConfig* GetActiveMatchConfig();
/// Null if the format is no wacky mode.
const game::WackyModeMatchConfig* GetMatchConfigByFormat(const std::string& format);
/// Returns null for matches with the default rules.
const game::WackyModeMatchConfig* GetMatchConfig(const Match& match);
/// Shows the leaderboard of the format's event. Null until a feature registers it.
inline platform::Task<void> (*ShowLeaderboard)(std::string format) = nullptr;
/// Shows the rules of that format.
inline platform::Task<void> (*ShowRules)(std::string format) = nullptr;
/// Whether letters earn nothing. No turn is perfect then.
bool DoOnlyWordsScore(const Match& match);

} // namespace WackyMode
} // namespace client
