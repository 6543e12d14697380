#pragma once

#include "analytics/Stats.h"
#include "app/util/Json.h"

namespace client {

/// Decides which actions an analytics service receives. The sampling rates are in percent. They are sent with each
/// event, so that the service can estimate the real number of events.
class Sampler {
public:
    /// Creates a sampler that drops nothing.
    Sampler() = default;
    /// Creates a sampler that sends frequent actions only for a fixed share of the players, and some actions not at
    /// all.
    static Sampler ByUser();

    void SetUserId(std::int64_t id);
    /// Returns the sampling rate of the action in percent. Returns 0 if the action must not be sent for this player.
    float RateFor(std::string_view action) const;
    float GetGlobalSampleRate() const;
    /// Whether the global sampling rate excludes this player.
    bool IsGloballySampled() const { return isByUser && !Passes(GetGlobalSampleRate()); }
    /// Reads the sampling rates from the remote configuration: {"Enabled": true, "Samplers": [{"Action": "dau", "Rate":
    /// 5}]}.
    void Configure(const json::object& section);

private:
    static constexpr std::string_view anyAction = "*";

    bool Passes(float rate) const { return rate > 0 && (!samplingValue || *samplingValue < rate); }
    float CountryFactor(std::string_view action) const;

    bool isByUser = false, isEnabled = true;
    std::map<std::string, float, std::less<>> rates, countryFactors;
    std::set<std::string, std::less<>> sameInAllCountries;
    /// A number from 0 to 100 that is computed from the user id; none until the id is known.
    std::optional<float> samplingValue;
};

} // namespace client
