#pragma once

#include "ads/network/AdSettings.h"
#include "platform/core/Task.h"
#include "platform/devices/AdNetwork.h"

namespace client {

/// Under an experiment, a second network knows which unit suits the player best, and hears what became of its advice.
class AdAdvisor : public platform::Object {
public:
    explicit AdAdvisor(std::shared_ptr<const AdSettings> settings) : settings(std::move(settings)) {}

    bool IsOn() const;
    /// Before the network starts: retries are the game's business then.
    void Prepare() const;
    void Start() const;
    /// The unit to load instead of this one; this one when it has nothing to say, or takes too long.
    platform::Task<std::string> Recommend(platform::AdFormat format, std::string unit);
    void TellOutcome(platform::AdFormat format, const std::string& unit, bool isLoaded) const;

private:
    const std::shared_ptr<const AdSettings> settings;
    std::map<platform::AdFormat, platform::AdNetwork::Advice> advice; // the latest
};

} // namespace client
