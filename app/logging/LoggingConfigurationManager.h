#pragma once

#include <boost/json.hpp>

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

/// How the game's log lines are kept, thinned out and sent.
namespace client::LoggingConfigurationManager {

/// First of all: everything is logged, and reaches the day's file.
void EarlyConfigure();
/// Once the environment is known: logs from its level on, and sends errors to the collector.
void ConfigureLogging();
/// Once per frame.
void Update();

/// From the discovered settings: how many of a hundred players send what a logger writes.
void LoadInstrumentationSettings(const boost::json::object& document);
int GetSampleRate(std::string_view loggerName);
/// How many of a hundred players send errors that no logger of the game wrote.
inline int UnstructuredSampleRate = 100;
/// Whether a line counts. The same players pass each time, so that theirs are complete.
bool IsSampled(int rate, std::optional<std::int64_t> playerId);

} // namespace client::LoggingConfigurationManager
