#include "modes/race/RacePrize.h"

namespace client {

void RacePrize::Describe(platform::Description& d) {
    d.Bind<&RacePrize::placeLabel, &RacePrize::prize, &RacePrize::heldMark>();
}

void RacePrize::ShowAll(const std::vector<platform::Ref<RacePrize>>& prizes, const game::RaceStanding& standing) {
    const bool canHighlight = standing.Round == game::RacePhase::Active || standing.IsWon();
    for (int place = 0; place < int(prizes.size()); ++place) {
        RacePrize& prize = *prizes[size_t(place)];
        const bool hasPrize =
            place < standing.Config->rewards_size() && !standing.Config->rewards(place).rewards().empty();
        prize.node->SetActive(hasPrize);
        if (!hasPrize) continue;
        prize.heldMark->SetActive(canHighlight && standing.Place == place);
        const game::Grant& grant = standing.Config->rewards(place).rewards(0);
        if (std::exchange(prize.shownGrant, &grant) == &grant) continue;
        prize.placeLabel->SetText(std::to_string(place + 1));
        prize.prize->Load(grant, {});
    }
}

} // namespace client
