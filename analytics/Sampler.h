#pragma once

#include "analytics/Stats.h"
#include "app/util/Json.h"

namespace client {

/// Which actions one analytics service gets to hear of. Rates are in percent; the service can scale its counts back up
/// with them.
class Sampler {
public:
    /// Everything passes.
    Sampler() = default;
    /// For a service that is paid by the action: rare ones always pass, frequent ones for a part of the players only,
    /// and always for the same.
    static Sampler ByUser();

    void SetUserId(std::int64_t id);
    /// The rate that applies; 0 when the action does not pass.
    float RateFor(std::string_view action) const;
    float GetGlobalSampleRate() const;
    /// Whether this player is left out of what all actions have in common.
    bool IsGloballySampled() const { return isByUser && !Passes(GetGlobalSampleRate()); }
    /// {"Enabled": true, "Samplers": [{"Action": "dau", "Rate": 5}]}, as the makers set it from afar.
    void Configure(const json::object& section);

private:
    static constexpr std::string_view everything = "*";

    bool Passes(float rate) const { return rate > 0 && (!userValue || *userValue < rate); }
    float CountryFactor(std::string_view action) const;

    bool isByUser = false, isEnabled = true;
    std::map<std::string, float, std::less<>> rates, countryFactors;
    std::set<std::string, std::less<>> sameInAllCountries;
    std::optional<float> userValue; ///< from 0 to 100, once it is known who plays
};

} // namespace client
