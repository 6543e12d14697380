#pragma once

#include "app/util/Json.h"
#include "platform/core/Log.h"
#include "state/RandomManager.h"

namespace client {

inline const platform::Log journeyDocumentLog("client.JourneyDocument");

/// The kinds of journeys that the service schedules as events.
enum class JourneyType { Duel, Solo };

/// The configuration of an event's journey, stored as JSON text. `Find` returns nullopt for events without a journey.
/// It also returns nullopt for invalid JSON, and logs an error.
struct JourneyDocument {
    JourneyType type = JourneyType::Duel;
    json::object generation;

    static std::optional<JourneyDocument> Find(const json::object& configuration);
    static std::optional<JourneyDocument> Parse(const std::string& text);
};

/// Selects the map or the boss of a recurring journey. All maps and bosses are used in turn.
struct JourneyRotation {
    platform::Time firstEvent;
    int recurSeconds = 0, indexOffset = 0;

    static std::optional<JourneyRotation> Parse(const json::object& generation, const char* key);
    /// Returns the index, from 0, of the map or boss for the journey that starts at `startsOn`. `count` is the number
    /// of maps or bosses.
    int IndexAt(platform::Time startsOn, int count) const;
};
/// Returns the non-negative remainder of `index` divided by `count`.
inline int WrapIndex(std::int64_t index, int count) { return int((index % count + count) % count); }

/// Parses each element of the list `key` into a T. Returns nullopt if there is no such list, or if any element is
/// invalid.
template <class T> std::optional<std::vector<T>> ParseJourneyList(const json::object& raw, const char* key,
                                                                  std::optional<T> (*parse)(const json::object&)) {
    const auto* list = SafeGetList(raw, key);
    if (!list) {
        journeyDocumentLog.Error("Failed to parse list of {}", key);
        return std::nullopt;
    }
    std::vector<T> elements;
    for (const json::value& element : *list) {
        auto parsed = element.is_object() ? parse(element.get_object()) : std::nullopt;
        if (!parsed) {
            journeyDocumentLog.Error("Failed to parse {} at index {}", key, elements.size());
            return std::nullopt;
        }
        elements.push_back(std::move(*parsed));
    }
    return elements;
}

/// Chooses a random entry. The chance of each entry is its `pickChance`, in percent. If the sum is below 100, the
/// result may be null.
template <class Entries> auto* PickByChance(const Entries& entries, game::RandomManager& random) {
    const int roll = random.RollInclusive(1, 100);
    int sum = 0;
    const auto found =
        std::ranges::find_if(entries, [&](const auto& entry) { return (sum += entry.pickChance) >= roll; });
    return found == entries.end() ? nullptr : &*found;
}

} // namespace client
