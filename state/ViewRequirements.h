#pragma once

#include "state/Requirements.h"

namespace client {

/// Returns current values for requirements that only screens and tutorials may use, such as matches in progress and
/// running events: `CheckVisibleAndUnlocked(&set, ViewRequirementsManager(player), now)`
class ViewRequirementsManager final : public game::IGetRequirementsValue {
public:
    explicit ViewRequirementsManager(const game::LivePlayer& player) : player(player) {}
    int GetCurrentRequirementsValue(const game::Requirement& requirement, platform::Time now) const override;
    bool KnowsGeneralTypes() const override { return false; }

private:
    const game::LivePlayer& player;
};

/// Returns how many of the events that the requirement names are running. The requirement contains the content record
/// of the event's feature, or the event's name.
int GetEventActiveRequirementCurrentValue(const game::Requirement& requirement);

} // namespace client
