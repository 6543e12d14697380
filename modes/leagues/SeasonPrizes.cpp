#include "modes/leagues/SeasonPrizes.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "services/social/Outbox.h"
#include "services/social/SocialManager.h"
#include "state/Grants.h"
#include "state/ISimulationManager.h"

namespace game {

PlayerCommand CreateClaimLeagueRewardsCommand(int season, int position, std::string note,
                                              const std::vector<Grant>& grants) {
    ClaimLeagueRewardsCommand payload;
    payload.set_season(season);
    payload.set_position(position);
    payload.set_note(std::move(note));
    payload.mutable_grants()->Assign(grants.begin(), grants.end());
    return Command(std::move(payload));
}

static PlayerCommandResult ExecuteCommand(const ClaimLeagueRewardsCommand& command, CommandScope& scope) {
    auto& claimed = *scope.player.record.mutable_league_rewards();
    if (!claimed.contains(command.season())) {
        const GrantResult grantResult =
            ProcessGrants(scope.player, command.grants(), scope.now, scope.CreateContext(GrantContextType::League));
        ClaimedLeagueReward& season = claimed[command.season()];
        season.set_season(command.season());
        season.set_position(command.position());
        season.set_note(command.note());
        for (const Grant& grant : grantResult.Flattened())
            *(grant.grant_type() == ResourceGrant ? season.add_resource_grants() : season.add_other_grants()) = grant;
    }
    const ClaimedLeagueReward& season = claimed[command.season()];
    ClaimLeagueRewardsResult answer;
    for (const auto* grants : {&season.resource_grants(), &season.other_grants()})
        answer.mutable_grants()->MergeFrom(*grants);
    return OkResult(std::move(answer));
}

void AddSeasonPrizeCommands(CommandTable& commands) { commands.Add<ClaimLeagueRewardsCommand>(); }

} // namespace game

namespace client {

std::vector<LeagueReward> FindUnclaimedSeasons() {
    const auto& social = ServiceLocator::Social;
    if (!social || !GameState::Player) return {};
    auto seasons = social->Me().LeagueRewards;
    std::erase_if(seasons, [](const LeagueReward& season) {
        return GameState::Player->record.league_rewards().contains(season.Season);
    });
    std::ranges::sort(seasons, std::ranges::greater(), &LeagueReward::Season);
    return seasons;
}

platform::DetachedTask<std::vector<game::Grant>> ClaimSeason(LeagueReward season) {
    const auto result = co_await Enqueue(
        game::CreateClaimLeagueRewardsCommand(season.Season, season.Position, season.Note,
                                              season.Reward ? season.Reward->Rewards : std::vector<game::Grant>()));
    if (co_await WhenSaved() && ServiceLocator::Social)
        ServiceLocator::Social->RequestQueue->Add({"League", "ClaimRewards", {{"Season", season.Season}}});
    const auto& rewards = result.claim_league_rewards_result().grants();
    co_return std::vector<game::Grant>(rewards.begin(), rewards.end());
}

} // namespace client
