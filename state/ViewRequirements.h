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

/// Lets the match list tell how many matches against others wait for the player's move.
void CountRealMatchesWith(std::function<int()> count);

/// Lets an event feature tell whether its event runs. Feature 0 stands for the events of the backend: it counts those
/// of this template name, or all when the name is empty.
void AnswerEventActive(int featureEtid, std::function<int(const std::string& templateName)> answer);

/// 0 for an event whose feature does not answer yet.
int GetEventActiveRequirementCurrentValue(const game::Requirement& requirement);

} // namespace client
