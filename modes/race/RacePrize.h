#pragma once

#include "modes/race/RaceRules.h"
#include "ui/widgets/ShopBundleSingleItem.h"

namespace client {

/// The prize for a place in the race, marked while the player holds that place.
class RacePrize : public platform::Component {
public:
    static void Describe(platform::Description& d);
    /// Shows the prizes for the first places, as many as fit.
    static void ShowAll(const std::vector<platform::Ref<RacePrize>>& prizes, const game::RaceStanding& standing);

private:
    platform::Ref<platform::Text> placeLabel;
    platform::Ref<ShopBundleSingleItem> prize;
    platform::Ref<platform::Node> heldMark;
    const game::Grant* shownGrant = nullptr;
};

} // namespace client
