#pragma once

#include "services/social/events/EventManager.h"
#include "services/social/matches/Match.h"
#include "ui/ObservedRun.h"

namespace client {

/// Online matches with special rules, which players can start while a wacky event runs. An event lists several modes,
/// and its start time decides which of them is played.
namespace WackyMode {

/// Returns the wacky event that is running now; none if there is none, or if the feature is locked.
std::optional<EventInstance> GetActiveEventInstance();
Run CurrentRun();
/// Returns the id of the mode that is played in the event. If the event's metadata is invalid, logs an error and
/// returns an empty id.
std::string GetEventModeId(const EventInstance& event);
/// Returns the special rules of the event's matches; null if the event's mode is unknown.
const game::WackyModeMatchConfig* GetEventMatchConfig(const EventInstance& event);
/// Returns the rules of the wacky event that is running now; null if there is none.
const game::WackyModeMatchConfig* GetActiveMatchConfig();
/// Returns the rules of the wacky mode with this match format; null if there is no such mode.
const game::WackyModeMatchConfig* GetMatchConfigByFormat(const std::string& format);
/// Returns the special rules of a match; null if it has the default rules.
const game::WackyModeMatchConfig* GetMatchConfig(const Match& match);
/// Shows the leaderboard of the format's event. Null until a feature registers it.
inline platform::Task<void> (*ShowLeaderboard)(std::string format) = nullptr;
/// Shows the rules of the format's wacky mode. Null until a feature registers it.
inline platform::Task<void> (*ShowRules)(std::string format) = nullptr;
/// Whether only completed words earn points in this match. In such a match, no turn counts as perfect.
bool DoOnlyWordsScore(const Match& match);

} // namespace WackyMode
} // namespace client
