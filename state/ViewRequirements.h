#pragma once

#include "state/Requirements.h"

namespace client {

/// Returns current values for requirements that only screens and tutorials may use.
class ViewRequirementsManager final : public game::IGetRequirementsValue {
public:
    explicit ViewRequirementsManager(const game::LivePlayer& player) : player(player) {}
    int GetCurrentRequirementsValue(const game::Requirement& requirement, platform::Time now) const override;
    bool KnowsGeneralTypes() const override { return false; }

private:
    const game::LivePlayer& player;
};

/// Returns how many events of the required type are running. For a feature such as the reward pass, returns 1 if it is
/// active, otherwise 0.
int GetEventActiveRequirementCurrentValue(const game::Requirement& requirement);

} // namespace client
