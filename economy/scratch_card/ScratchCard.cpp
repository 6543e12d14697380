#include "economy/scratch_card/ScratchCard.h"

#include "app/util/Lists.h"
#include "economy/wheel/PrizeWheelRules.h"
#include "state/Grants.h"

namespace game {

int ChooseWinningPrize(LivePlayer& player, const ScratchCardRewards& rewards) {
    std::vector<float> chances;
    for (const auto& reward : rewards) chances.push_back(reward.chance());
    return ChooseByChance(player, chances);
}

std::vector<const ScratchCardReward*> GetScratchCardRewardsDisplay(const ScratchCardRewards& rewards, int winner) {
    constexpr std::size_t fieldCount = 9;
    std::vector<const ScratchCardReward*> shown(3, &rewards[winner]), others;
    for (const auto& reward : rewards)
        if (&reward != &rewards[winner]) others.push_back(&reward);
    client::Shuffle(others);
    // One of the other prizes appears twice, so that the player seems to have almost won it.
    if (!others.empty()) shown.push_back(others.front());
    for (const auto* other : others)
        if (shown.size() < fieldCount) shown.push_back(other);
    return shown;
}

PlayerCommand CreateClaimScratchCardCommand(const Grant& prize) {
    ClaimScratchCardCommand payload;
    *payload.mutable_prize() = prize;
    return Command(std::move(payload));
}

PlayerCommandResult ExecuteCommand(const ClaimScratchCardCommand& command, CommandScope& scope) {
    GrantResult given;
    ProcessGrant(scope.player, command.prize(), scope.now, scope.CreateContext(GrantContextType::ScratchCardClaim),
                 given);
    GenericGrantsCommandResult result;
    *result.add_grants() = command.prize();
    return OkResult(std::move(result));
}

void AddScratchCardCommands(CommandTable& commands) { commands.Add<ClaimScratchCardCommand>(); }

} // namespace game
