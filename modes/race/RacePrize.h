#pragma once

#include "modes/race/RaceRules.h"
#include "ui/widgets/ShopBundleSingleItem.h"

namespace client {

/// What a place in the race brings, told before the race begins; marked while the player has that place.
class RacePrize : public platform::Component {
public:
    static void Describe(platform::Description& d);
    /// The first places, as many as there are prizes and room for.
    static void ShowAll(const std::vector<platform::Ref<RacePrize>>& prizes, const game::RaceStanding& standing);

private:
    platform::Ref<platform::Text> placeLabel;
    platform::Ref<ShopBundleSingleItem> prize;
    platform::Ref<platform::Node> heldMark;
    const game::Grant* shown = nullptr;
};

} // namespace client
