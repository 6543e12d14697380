#pragma once

#include "state/Requirements.h"

namespace client {

/// Supplies the requirement values that only screens and tutorials may use: matches in progress and running events.
/// `CheckVisibleAndUnlocked(&set, ViewRequirementsManager(player), now)`
class ViewRequirementsManager final : public game::IGetRequirementsValue {
public:
    explicit ViewRequirementsManager(const game::LivePlayer& player) : player(player) {}
    int GetCurrentRequirementsValue(const game::Requirement& requirement, platform::Time now) const override;
    bool KnowsGeneralTypes() const override { return false; }

private:
    const game::LivePlayer& player;
};

/// Returns the number of running events that a requirement names, by the feature's record or by the event's name.
int GetEventActiveRequirementCurrentValue(const game::Requirement& requirement);

} // namespace client
