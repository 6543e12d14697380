// What the main player's friends do in World, the test that simulates evenings of several players.
#include "game/world/World.h"

#include "match/rules/MatchEnd.h"
#include "services/social/teams/TeamManager.h"
#include "social/teams/GameTeamManager.h"

namespace client {

namespace {

void Play(World& world, Friend& one, Match match, game::QuibbletGameState board, Random& dice) {
    MatchTurns& turns = one.Online().matches->Turns();
    const auto state = PlayTurn(match, std::move(board), dice);
    AwaitResult<PassTurnResult>(world.Engine(),
                                game::IsMatchOver(state, one.Id(), false)
                                    ? turns.CompleteMatch(match, state, game::DetermineWinner(state), "over", {})
                                    : turns.PassTurn(match, state, {}));
}

void ChallengeRobin(World& world, Friend& one, Random& dice) {
    const OnlinePlayer& player = one.Online();
    const int stakes = std::array{0, 12, 60}[std::size_t(dice.Next(3))];
    const MatchRequest request{
        .Difficulty = "Easy", .Locale = "en-US", .TryId = std::to_string(dice.Next(1 << 30)), .Stakes = stakes};
    const MatchResponse created =
        AwaitResult(world.Engine(), player.social->Matches->CreateCustomMatch(world.RobinId(), request));
    if (!created.NewMatch) return;
    if (stakes > 0) one.DepositStakes(world.Engine(), created.NewMatch->UniqueId, stakes);
    if (!World::IsGameRunning()) return; // the following calls create a board, which requires GameState::Player
    const auto begun = AwaitResult<CreateMatchResult>(
        world.Engine(), player.matches->Starter().StartMatch(*created.NewMatch, {}, {.difficulty = "Easy"}, false));
    if (begun) Play(world, one, begun->MatchState, begun->GameState, dice);
}

/// Returns a random unfinished match of this friend; null if there is none. With `mustBeFriendsTurn`, selects only
/// matches in which it is the friend's turn.
const Match* PickMatch(const Friend& one, Random& dice, bool mustBeFriendsTurn) {
    std::vector<const Match*> candidates;
    for (const auto& [id, match] : one.Online().matches->AllMatches())
        if (!match.IsComplete() && (!mustBeFriendsTurn || (match.IsMyTurn() && match.IsInProgress())))
            candidates.push_back(&match);
    return candidates.empty() ? nullptr : PickRandom(candidates, dice);
}

void TakeTurn(World& world, Friend& one, Random& dice) {
    one.RecordMissedResults(world.Engine());
    const Match* match = PickMatch(one, dice, true);
    if (!match) return;
    const std::string id = match->UniqueId;
    if (match->StakesAmount > 0 && !match->HasCurrentPlayerDepositedStakes())
        one.DepositStakes(world.Engine(), id, match->StakesAmount);
    const Match currentMatch = *one.Online().Find(id);
    auto board = AwaitResult(world.Engine(), one.Online().matches->Boards().FetchMatchState(currentMatch));
    if (board) Play(world, one, currentMatch, std::move(*board), dice);
}

void ConcedeMatch(World& world, Friend& one, Random& dice) {
    one.RecordMissedResults(world.Engine());
    if (const Match* match = PickMatch(one, dice, false)) one.ConcedeMatch(world.Engine(), *match);
}

/// Joins the main player's team, helps its members and requests help.
void HelpInTeam(World& world, Friend& one, Random&) {
    if (!GameTeamManager::IsAvailable() || !ServiceLocator::Teams->MyTeam()) return;
    const std::int64_t robinsTeamId = ServiceLocator::Teams->MyTeam()->TeamId;
    const std::shared_ptr teams = one.Online().social->Teams;
    AwaitResult(world.Engine(), teams->RefreshMyTeam());
    if (!teams->MyTeam()) AwaitResult(world.Engine(), teams->JoinTeam(robinsTeamId, 0, 0));
    if (!teams->MyTeam()) return;
    const Team team = *teams->MyTeam();
    for (const TeamMember& member : team.Roster)
        for (const TeamMemberRequest& request : member.OutstandingRequests)
            if (member.PlayerId != one.Id()) one.Ask("Social/Team/ClickRequest", {{"RequestId", request.UniqueId}});
    AwaitResult(world.Engine(), teams->CreateRequest(TeamMemberRequest::Coins));
}

/// Calls `action` for a random friend. Does nothing while the game is offline.
template <void (*action)(World&, Friend&, Random&)> void Do(World& world, Random& dice) {
    if (world.IsOnline()) action(world, world.PickFriend(dice), dice);
}

} // namespace

void World::LetFriendsPlay(Random& dice) {
    for (auto& one : friends)
        if (IsOnline()) TakeTurn(*this, *one, dice);
}

const std::vector<SimulatedEvent> friendEvents = {{"a friend asks Robin for a match", 4, &Do<&ChallengeRobin>},
                                                  {"a friend takes a turn", 6, &Do<&TakeTurn>},
                                                  {"a friend concedes a match", 2, &Do<&ConcedeMatch>},
                                                  {"a friend helps in Robin's team", 3, &Do<&HelpInTeam>}};

} // namespace client
