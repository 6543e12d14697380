#include "modes/events/JourneyDocument.h"

namespace client {

std::optional<JourneyDocument> JourneyDocument::Find(const json::object& configuration) {
    const auto* scope = SafeGetDict(configuration, "Scope");
    const auto* journey = scope ? SafeGetDict(*scope, "Journey") : nullptr;
    if (!journey) return std::nullopt;
    const auto text = SafeGetString(*journey, "GenerationConfig");
    return Parse(text.empty() ? SafeGetString(*journey, "SoloGenerationConfig") : text);
}

std::optional<JourneyDocument> JourneyDocument::Parse(const std::string& text) {
    auto generation = ParseJsonObject(text);
    if (!generation) {
        journeyDocumentLog.Error("Null result from decoding json {}", generation.error());
        return std::nullopt;
    }
    const bool isSolo = SafeGetString(*generation, "JourneyType") == "Solo";
    return JourneyDocument{isSolo ? JourneyType::Solo : JourneyType::Duel, std::move(*generation)};
}

std::optional<JourneyRotation> JourneyRotation::Parse(const json::object& generation, const char* key) {
    const auto* raw = SafeGetDict(generation, key);
    if (!raw) return std::nullopt;
    const JourneyRotation parsed{SafeGetDateTime(*raw, "FirstEvent"), SafeGetInt(*raw, "RecurSeconds", -1),
                                 SafeGetInt(*raw, "IndexOffset", -1)};
    if (parsed.firstEvent != platform::Time() && parsed.recurSeconds > 0 && parsed.indexOffset != -1) return parsed;
    journeyDocumentLog.Error("Failed to parse {}", key);
    return std::nullopt;
}

int JourneyRotation::IndexAt(platform::Time startsOn, int count) const {
    const double secondsSinceFirst = std::chrono::duration<double>(startsOn - firstEvent).count();
    return WrapIndex(indexOffset + std::llrint(secondsSinceFirst / recurSeconds), count);
}

} // namespace client
