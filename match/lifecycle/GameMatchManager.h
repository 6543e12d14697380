#pragma once

#include "app/UpdateManager.h"
#include "match/lifecycle/BotMatches.h"
#include "match/lifecycle/MatchInvitations.h"

namespace client {

/// The player's matches with others, from finding somebody to the end. Everybody begins here; each duty has a part of
/// its own:
///
///     MatchManager      what the service knows; Service()
///     MatchBoards       where the boards are kept
///     MatchStarter      opponents, new matches, rematches
///     MatchTurns        turns, the end, giving up
///     BotMatches        computers that turn up and answer
///     MatchInvitations  players who ask each other quietly
class GameMatchManager : public IUpdateable {
public:
    GameMatchManager();
    explicit GameMatchManager(std::shared_ptr<MatchManager> service);
    void Init();

    MatchManager& Service() const { return *service; }
    MatchBoards& Boards() const { return *boards; }
    MatchStarter& Starter() const { return *starter; }
    MatchTurns& Turns() const { return *turns; }
    BotMatches& Bots() const { return *bots; }
    MatchInvitations& Invitations() const { return *invitations; }
    const std::map<std::string, Match>& AllMatches() const { return service->AllMatches(); }
    /// All but those that were opened in vain, as their board is broken.
    std::vector<Match> FindPlayable() const;
    bool Enabled() const { return service->Enabled(); }

    platform::Signal<const Match&> OnMatchUpdated; ///< whoever shows it shows it anew
    platform::Signal<const Match&> OnMatchCreated; ///< one that was not known before
    /// One of the player's matches is to be opened, by its id: whoever shows boards does so.
    platform::Signal<const std::string&> OnMatchWanted;
    /// A match on the device has changed: lists and badges follow it as well.
    void MarkPracticeMatchUpdated(const Match& match) { OnMatchUpdated(match); }

    /// How many wait for the player.
    int CountMyTurns() const;
    int CountActive() const;
    bool IsMatchPlayerOnline(const Match& match, std::int64_t playerId) const;
    /// A computer of one of the player's matches.
    bool IsBotOnline(std::int64_t playerId) const;

    /// Ends what nobody will play on: duels that the game was closed in, and matches that never began.
    platform::Errand<int> TimeOutGames();

private:
    void Update() override;
    float UpdateFrequencySeconds() const override { return 1; }
    void SynchronizeELO(const MatchParticipant& me);
    void FollowOpponent(const Match& match);

    std::shared_ptr<MatchManager> service;
    std::shared_ptr<MatchBoards> boards;
    std::shared_ptr<MatchStarter> starter;
    std::shared_ptr<MatchTurns> turns;
    std::shared_ptr<BotMatches> bots;
    std::shared_ptr<MatchInvitations> invitations;
};

/// Whether the service's side of it may be used now; null without one.
GameMatchManager* OnlineMatches();

} // namespace client
