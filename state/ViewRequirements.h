#pragma once

#include "state/Requirements.h"

namespace client {

/// Answers what only screens may ask: whether matches wait for the player, and which events run. Tutorials look here
/// besides the player's own requirements. `CheckVisibleAndUnlocked(&set, ViewRequirementsManager(player), now)`
class ViewRequirementsManager final : public game::IGetRequirementsValue {
public:
    explicit ViewRequirementsManager(const game::LivePlayer& player) : player(player) {}
    int GetCurrentRequirementsValue(const game::Requirement& requirement, platform::Time now) const override;
    bool KnowsGeneralTypes() const override { return false; }

private:
    const game::LivePlayer& player;
};

/// How many events run of those that a requirement names: by the feature's record, or by the name of the event.
int GetEventActiveRequirementCurrentValue(const game::Requirement& requirement);

} // namespace client
