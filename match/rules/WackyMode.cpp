#include "match/rules/WackyMode.h"

#include "app/ServiceLocator.h"
#include "content/KnownETs.h"
#include "platform/core/Dates.h"
#include "platform/core/Log.h"
#include "services/social/SocialManager.h"
#include "state/ET.h"
#include "state/Feature.h"

namespace client::WackyMode {

namespace {

const platform::Log wackyLog("client.WackyModeManager");

const game::WackyModeMatchConfig* FindConfig(const std::function<bool(const game::WackyModeMatchConfig&)>& condition) {
    const auto* content = ET::Find<game::WackyModeComponent>(game::KnownETs::FeatureWackyMode);
    if (!content) return nullptr;
    const auto found = std::ranges::find_if(content->match_configs(), condition);
    return found == content->match_configs().end() ? nullptr : &*found;
}

/// Parses the event's metadata, which is JSON in a string.
std::optional<json::object> ReadMetadata(const EventInstance& event) {
    const json::object* scope = SafeGetDict(event.Configuration, "Scope");
    if (!scope) return std::nullopt;
    const std::string text = SafeGetString(*scope, "MetaData", SafeGetString(*scope, "Metadata"));
    auto metadata = ParseJsonObject(text);
    return metadata ? std::optional(std::move(*metadata)) : std::nullopt;
}

} // namespace

std::optional<EventInstance> GetActiveEventInstance() {
    const auto& social = ServiceLocator::Social;
    if (!social || !social->Events || !Feature::IsUnlocked(game::KnownETs::FeatureWackyMode)) return std::nullopt;
    const auto& events = social->Events->Catalog(); // sorted by end
    const auto found = std::ranges::find_if(events, [](const EventInstance& event) {
        return event.Type == EventType::WackyMode && event.HasStarted() && !event.HasEnded();
    });
    return found == events.end() ? std::nullopt : std::optional(*found);
}

Run CurrentRun() {
    const auto event = GetActiveEventInstance();
    return event ? Run{event->UniqueId} : Run();
}

/// Returns the game mode of this event. The event takes place regularly, each time with the next mode in its list.
std::string GetEventModeId(const EventInstance& event) {
    const auto metadata = ReadMetadata(event);
    const auto modes = metadata ? SafeGetStringList(*metadata, "Modes", {}, false).value_or(std::vector<std::string>())
                                : std::vector<std::string>();
    const std::int64_t secondsPerRecurrence = metadata ? SafeGetLong(*metadata, "RecurFreqSeconds") : 0;
    if (modes.empty() || secondsPerRecurrence <= 0) {
        wackyLog.Error("MetaData for WackyMode event incorrect {}", event.UniqueId);
        return "";
    }
    const double secondsSinceFirst =
        double(platform::ToUnixTime(event.StartsOn) - SafeGetLong(*metadata, "RecurBaseTime"));
    const auto recurrence = std::int64_t(std::nearbyint(float(secondsSinceFirst / double(secondsPerRecurrence))));
    const auto count = std::int64_t(modes.size());
    return modes[std::size_t((recurrence % count + count) % count)];
}

const game::WackyModeMatchConfig* GetEventMatchConfig(const EventInstance& event) {
    const std::string mode = GetEventModeId(event);
    if (mode.empty()) return nullptr;
    const auto* config = FindConfig([&](const auto& config) { return config.mode_id() == mode; });
    if (!config) wackyLog.Error("Could not find wacky mode match config for id {}", mode);
    return config;
}

const game::WackyModeMatchConfig* GetActiveMatchConfig() {
    const auto event = GetActiveEventInstance();
    return event ? GetEventMatchConfig(*event) : nullptr;
}

const game::WackyModeMatchConfig* GetMatchConfigByFormat(const std::string& format) {
    return FindConfig([&](const auto& config) { return config.match_format() == format; });
}

const game::WackyModeMatchConfig* GetMatchConfig(const Match& match) {
    return match.IsWackyMode() ? GetMatchConfigByFormat(match.FormatName) : nullptr;
}

bool DoOnlyWordsScore(const Match& match) {
    const auto* config = GetMatchConfig(match);
    return config && config->only_words_score();
}

} // namespace client::WackyMode
