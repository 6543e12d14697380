#pragma once

#include "app/UpdateManager.h"
#include "match/lifecycle/BotMatches.h"
#include "match/lifecycle/MatchInvitations.h"

namespace client {

/// The entry point to the player's online matches. Each task has a class of its own:
///
///     MatchManager      the list of matches, synchronised with the service
///     MatchBoards       storage of the boards
///     MatchStarter      opponents, new matches, rematches
///     MatchTurns        turns, the end of matches, concessions
///     BotMatches        bots that start matches and reply
///     MatchInvitations  invitations that are sent and accepted without asking the player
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
    /// Returns all matches except those whose board is invalid.
    std::vector<Match> FindPlayable() const;
    bool Enabled() const { return service->Enabled(); }

    platform::Signal<const Match&> OnMatchUpdated; ///< sent when a known match has changed
    platform::Signal<const Match&> OnMatchCreated; ///< sent when another player has started a match with this player
    /// Send this signal with a match's id to open the match.
    platform::Signal<const std::string&> OnOpenMatchRequested;
    /// Sends OnMatchUpdated for a practice match, so that lists and badges are updated.
    void MarkPracticeMatchUpdated(const Match& match) { OnMatchUpdated(match); }

    /// Counts the matches in which it is the player's turn.
    int CountMyTurns() const;
    int CountUnfinishedMatches() const;
    bool IsMatchPlayerOnline(const Match& match, std::int64_t playerId) const;
    /// Whether this bot seems to be online in one of the player's matches.
    bool IsBotOnline(std::int64_t playerId) const;

    /// Ends abandoned matches, and all duels in which no opponent is waiting. Returns the number of ended matches, not
    /// including duels.
    platform::DetachedTask<int> TimeOutGames();

private:
    void Update() override;
    float UpdateFrequencySeconds() const override { return 1; }
    void SynchronizeELO(const MatchParticipant& me);
    void SubscribeToOpponent(const Match& match);

    std::shared_ptr<MatchManager> service;
    std::shared_ptr<MatchBoards> boards;
    std::shared_ptr<MatchStarter> starter;
    std::shared_ptr<MatchTurns> turns;
    std::shared_ptr<BotMatches> bots;
    std::shared_ptr<MatchInvitations> invitations;
};

/// Returns the manager, or null while online matches are disabled.
GameMatchManager* OnlineMatches();

} // namespace client
