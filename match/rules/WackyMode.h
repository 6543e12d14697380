#pragma once

#include "services/social/events/EventManager.h"
#include "services/social/matches/Match.h"
#include "ui/ShownRun.h"

namespace client {

/// Matches with others by other rules, for as long as an event runs. Its start says which rules they are.
namespace WackyMode {

/// None while no such event runs, or the player has not come so far.
std::optional<EventInstance> GetActiveEventInstance();
Run CurrentRun();
/// Empty, and logged, for an event that does not say.
std::string GetEventModeId(const EventInstance& event);
/// Null for one whose mode the game does not know.
const game::WackyModeMatchConfig* GetEventMatchConfig(const EventInstance& event);
/// Null while no such event runs.
const game::WackyModeMatchConfig* GetActiveMatchConfig();
/// Null for every other format.
const game::WackyModeMatchConfig* GetMatchConfigByFormat(const std::string& format);
/// Null for matches by the usual rules.
const game::WackyModeMatchConfig* GetMatchConfig(const Match& match);
/// The whole ranking of the event in which matches of that format count. Null until somebody shows it.
inline platform::Task<void> (*ShowLeaderboard)(std::string format) = nullptr;
/// What is different in matches of that format.
inline platform::Task<void> (*ShowRules)(std::string format) = nullptr;
/// Whether letters bring nothing, so that no turn is perfect either.
bool DoOnlyWordsScore(const Match& match);

} // namespace WackyMode
} // namespace client
