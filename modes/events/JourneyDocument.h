#pragma once

#include "app/util/Json.h"
#include "platform/core/Log.h"
#include "state/RandomManager.h"

namespace client {

inline const platform::Log journeyDocumentLog("client.JourneyDocument");

/// The kind of journey that an event of scope Journey tells of.
enum class JourneyType { Duel, Solo };

/// From what an event's journey is made: a text in it that holds an object. None for other events and, logged, for one
/// that cannot be read.
struct JourneyDocument {
    JourneyType type = JourneyType::Duel;
    json::object generation;

    static std::optional<JourneyDocument> Find(const json::object& configuration);
    static std::optional<JourneyDocument> Parse(const std::string& text);
};

/// Journeys that come again and again step through the maps, or the bosses.
struct JourneyRotation {
    platform::Time firstEvent;
    int recurSeconds = 0, indexOffset = 0;

    static std::optional<JourneyRotation> Parse(const json::object& generation, const char* key);
    /// Which one it is, counted from 0.
    int IndexAt(platform::Time startsOn, int count) const;
};
/// The remainder is never below 0.
inline int WrapIndex(std::int64_t index, int count) { return int((index % count + count) % count); }

/// Each element becomes a T, or there is no list at all.
template <class T> std::optional<std::vector<T>> ParseJourneyList(const json::object& raw, const char* key,
                                                                  std::optional<T> (*parse)(const json::object&)) {
    const auto* list = SafeGetList(raw, key);
    if (!list) {
        journeyDocumentLog.Error("Failed to parse list of {}", key);
        return std::nullopt;
    }
    std::vector<T> all;
    for (const json::value& element : *list) {
        auto one = element.is_object() ? parse(element.get_object()) : std::nullopt;
        if (!one) {
            journeyDocumentLog.Error("Failed to parse {} at index {}", key, all.size());
            return std::nullopt;
        }
        all.push_back(std::move(*one));
    }
    return all;
}

/// The entry whose share of a hundred the roll falls into; null when the shares add up to less.
template <class Entries> auto* PickByChance(const Entries& entries, game::RandomManager& random) {
    const int roll = random.RollInclusive(1, 100);
    int sum = 0;
    const auto found =
        std::ranges::find_if(entries, [&](const auto& entry) { return (sum += entry.pickChance) >= roll; });
    return found == entries.end() ? nullptr : &*found;
}

} // namespace client
