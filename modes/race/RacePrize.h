#pragma once

#include "modes/race/RaceRules.h"
#include "ui/widgets/ShopBundleSingleItem.h"

namespace client {

/// Shows the prize for one place in the race. Highlighted while the player is at that place.
class RacePrize : public platform::Component {
public:
    static void Describe(platform::Description& d);
    /// Shows the prize for place i + 1 in `prizes[i]`. Hides the elements of places without a prize.
    static void ShowAll(const std::vector<platform::Ref<RacePrize>>& prizes, const game::RaceStanding& standing);

private:
    platform::Ref<platform::Text> placeLabel;
    platform::Ref<ShopBundleSingleItem> prize;
    platform::Ref<platform::Node> heldMark;
    const game::Grant* shownGrant = nullptr;
};

} // namespace client
