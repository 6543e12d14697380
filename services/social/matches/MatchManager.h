#pragma once

#include "app/net/ServiceClient.h"
#include "platform/scene/Signal.h"
#include "services/social/matches/Match.h"

namespace client {

class SocialManager;

/// The result of an action. The manager's own list is updated already.
struct MatchResponse {
    bool Successful = false;
    int ErrorCode = ServiceError::RequestTimedOutErrorCode;
    std::optional<Match> NewMatch;
    std::optional<MatchParticipant> Opponent;
    std::vector<SentInvitation> SentInvites;
};

/// Texts about a turn: for the list of matches, and for a push notification to the opponent.
struct TurnTexts {
    std::string TurnDescription, TurnMeta, PushNotifText, PushNotifTitle;
};
struct BotAnswer {
    std::string TurnData; // the board after the computer player's move, as JSON; empty: no move
    int TurnDelay = 0;    // seconds
    std::string NewMoveDescription, NextMovePNTitle, NextMovePNBody, MatchCompletedText, ChatMessage;
    bool NextMoveCompleted = false;
    int ChatDelay = 0;
};

struct MatchRequest {
    std::string Difficulty, Format{"Default"}, Locale, QueueName, GameMeta, Source, RematchId, InvitationId;
    std::string TryId; // identifies the request: a retry with the same id gets the same match
    int Stakes = 0;
    bool IsBotMatch = false;
    ExpiryNotifications ExpiryMessages;
};

/// The player's matches at the service: sends actions, stores the answers, and reports changes. It does not look at the
/// boards.
class MatchManager : public platform::Object {
public:
    explicit MatchManager(SocialManager& social);
    /// Reads the service's answer from the beginning of the session. Returns false if it contains no match data.
    bool Init(const json::object& initResponse);

    bool Enabled() const { return enabled; }
    const std::map<std::string, Match>& AllMatches() const { return matches; }
    /// Number of malformed matches in the last answer.
    int MissingMatches() const { return missingMatches; }
    /// Null for an unknown match.
    const Match* Find(const std::string& matchId) const;
    const std::optional<MatchParticipant>& Me() const { return me; }
    /// Whether this player has blocked the other one. The service does not tell who has blocked this player.
    bool IsBlocked(std::int64_t playerId) const { return me && me->IsBlocked(playerId); }
    const FormatConfiguration* FindFormat(const std::string& name) const;
    const std::vector<int>& ExpiryReminders() const { return expiryReminders; }
    int ExpirySeconds() const { return expirySeconds; }

    platform::Signal<const std::string&> OnMatchUpdated; ///< the match with this id has changed
    platform::Signal<const std::string&> OnMatchCreated; ///< another player has started a match with the player
    platform::Signal<> OnMatchDataRefreshed;             ///< emitted after each refresh, even a failed one
    platform::Signal<const MatchParticipant&> OnMyMatchDataUpdated;

    /// With `cleanMissingMatches`, removes matches that the service no longer lists.
    platform::Task<bool> RefreshMatches(bool cleanMissingMatches);
    /// Loads the matches again, as another player has changed this one, or any if `matchId` is empty.
    void ProcessMatchUpdated(const std::string& matchId);
    /// Stores the match, unless the known state is newer.
    void CacheMatch(Match match);
    /// Shows a match in its expected state until the service has answered. Call it with the former state to undo that.
    void ShowMatch(Match match);
    /// Notes a board that the player has begun, so that the next matches use others.
    void AddRecentLevel(std::string levelId) {
        if (me) me->RecentLevels.push_back(std::move(levelId));
    }

    // --- Each returns the result, after the list is updated.
    using Answer = platform::Task<MatchResponse>;
    Answer FindMatch(MatchRequest request, bool isActiveMatch = true);
    Answer CreateCustomMatch(std::int64_t opponentId, MatchRequest request);
    Answer StartMatch(Match match, std::string levelId, std::string difficulty, std::string locale,
                      std::string gameMeta);
    Answer PassTurn(Match match, TurnTexts texts, BotAnswer bot, bool isBotTurn, ExpiryNotifications expiry);
    /// `winningPlayer` is 0 for a draw.
    Answer CompleteMatch(Match match, std::int64_t winningPlayer, std::string completeDescription, TurnTexts texts,
                         BotAnswer bot = {});
    Answer ConcedeMatch(std::string matchId, TurnTexts texts, bool isEarlyConcede);
    Answer UpdateMatchState(Match match);
    Answer ExtendMatch(std::string matchId, int extendBy, std::string reason, ExpiryNotifications expiry);
    /// If the player has paid already, only returns the match, even if it is no longer listed.
    Answer DepositStakes(std::string matchId, int amount);
    Answer PostUserChatMessage(std::string matchId, std::string contents, std::string pnTitle, std::string pnBody,
                               bool postAsBot, std::int64_t timeStamp);
    /// Removes finished matches from the player's list, except for `keptIds`.
    Answer ClearRecentMatches(const std::set<std::string>& keptIds = {});
    Answer ScheduleBotMatch(std::string locale, int secondDelay, bool requireNotCanned);
    Answer ActivateBotMatch(std::string scheduledBotMatchId, std::string queueName, std::string greeting);
    Answer RegisterForMatches(std::string queueName, std::string scoreName);
    Answer RegisterForInvitations(int secondDelay);
    Answer SendInvites(int batchSize, std::string pushNotifTitle, std::string pushNotifBody);
    Answer SimulateInvite() { return SendAction("SimulateInvitation", {}); }
    Answer SetMatchLimit(int newMatchLimit) { return SendAction("SetMatchLimit", {{"NewMatchLimit", newMatchLimit}}); }
    Answer AdminSetELO(int newElo) { return SendAction("AdminSetELO", {{"NewELOAmount", newElo}}); }
    Answer UpdateBlockList(std::int64_t playerId, bool isBlocked);

private:
    Answer SendAction(std::string action, json::object members);
    platform::Task<void> FetchChangedMatches();
    void SetMe(const json::object& answer, const json::object& members, std::string_view key);
    void LoadRawMatchData(const json::object& answer, const json::object& state, bool cleanMissingMatches,
                          const std::set<std::string>& knownBefore);

    platform::Ref<SocialManager> social;
    std::map<std::string, Match> matches;
    std::map<std::string, FormatConfiguration> formats;
    std::optional<MatchParticipant> me;
    LatestResponse latestStateResponse;
    std::set<std::string> changedMatches; ///< matches that others have changed
    int missingMatches = 0;
    bool isFetching = false;
    std::vector<int> expiryReminders;
    int expirySeconds = 0;
    bool enabled = false;
};

} // namespace client
