#pragma once

#include <boost/json.hpp>

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

/// Configures the levels, sampling and destinations of log lines.
namespace client::LoggingConfigurationManager {

/// Called first, before the environment is known. Enables all log levels. The log file still applies its own minimum
/// level.
void EarlyConfigure();
/// Starts sending errors to the log collector. In release builds, also applies the log level from the environment. Call
/// this when the environment is known.
void ConfigureLogging();
/// Sends the collected errors to the log collector from time to time. Called once per frame.
void Update();

/// Reads the sample rates from the remote configuration: the percentage of players whose lines are sent, per logger.
void LoadInstrumentationSettings(const boost::json::object& document);
int GetSampleRate(std::string_view loggerName);
/// Percentage of players who send errors that do not come from the game's own loggers.
inline int UnstructuredSampleRate = 100;
/// Whether to send the log lines of this player: true if the last two digits of the player's id are at most `rate`. So
/// a rate of 0 still includes 1 % of the players. Always true while the player is unknown.
bool IsSampled(int rate, std::optional<std::int64_t> playerId);

} // namespace client::LoggingConfigurationManager
