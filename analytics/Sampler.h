#pragma once

#include "analytics/Stats.h"
#include "app/util/Json.h"

namespace client {

/// Decides which actions an analytics service receives. Rates are in percent and sent along, so that the service can
/// scale its counts back up.
class Sampler {
public:
    /// Lets every action pass.
    Sampler() = default;
    /// For services that charge per event: frequent actions pass only for a fixed share of the players.
    static Sampler ByUser();

    void SetUserId(std::int64_t id);
    /// Returns the sample rate of the action; 0 if it is dropped.
    float RateFor(std::string_view action) const;
    float GetGlobalSampleRate() const;
    /// Whether the global sample rate excludes this player.
    bool IsGloballySampled() const { return isByUser && !Passes(GetGlobalSampleRate()); }
    /// Reads the remote configuration: {"Enabled": true, "Samplers": [{"Action": "dau", "Rate": 5}]}.
    void Configure(const json::object& section);

private:
    static constexpr std::string_view anyAction = "*";

    bool Passes(float rate) const { return rate > 0 && (!userValue || *userValue < rate); }
    float CountryFactor(std::string_view action) const;

    bool isByUser = false, isEnabled = true;
    std::map<std::string, float, std::less<>> rates, countryFactors;
    std::set<std::string, std::less<>> sameInAllCountries;
    std::optional<float> userValue; ///< 0 to 100, computed from the user id; empty until the id is known
};

} // namespace client
