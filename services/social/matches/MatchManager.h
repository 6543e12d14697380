#pragma once

#include "app/net/ServiceClient.h"
#include "platform/scene/Signal.h"
#include "services/social/matches/Match.h"

namespace client {

class SocialManager;

/// The result of a match action. The manager has already updated its own list of matches.
struct MatchResponse {
    bool Successful = false;
    int ErrorCode = ServiceError::RequestTimedOutErrorCode;
    std::optional<Match> NewMatch;
    std::optional<MatchParticipant> Opponent;
    std::vector<SentInvitation> SentInvites;
};

/// Texts that describe a turn, for the list of matches and for the push notification to the opponent.
struct TurnTexts {
    std::string TurnDescription, TurnMeta, PushNotifText, PushNotifTitle;
};
struct BotAnswer {
    std::string TurnData; // the board after the bot's move, as JSON; empty if the bot does not move
    int TurnDelay = 0;    // in seconds
    std::string NewMoveDescription, NextMovePNTitle, NextMovePNBody, MatchCompletedText, ChatMessage;
    bool NextMoveCompleted = false;
    int ChatDelay = 0;
};

struct MatchRequest {
    std::string Difficulty, Format{"Default"}, Locale, QueueName, GameMeta, Source, RematchId, InvitationId;
    /// Unique id of the request; if the request is sent again with the same id, the service returns the same match.
    std::string TryId;
    int Stakes = 0;
    bool IsBotMatch = false;
    ExpiryNotifications ExpiryMessages;
};

class MatchManager : public platform::Object {
public:
    explicit MatchManager(SocialManager& social);
    /// Reads the matches from the service's response to signing in. Returns false if it contains no match data.
    bool Init(const json::object& initResponse);

    bool Enabled() const { return enabled; }
    const std::map<std::string, Match>& AllMatches() const { return matches; }
    /// Returns how many matches in the last response were invalid and are therefore missing here.
    int MissingMatches() const { return missingMatches; }
    /// Returns the match with this id; null if it is unknown.
    const Match* Find(const std::string& matchId) const;
    const std::optional<MatchParticipant>& Me() const { return me; }
    /// Whether the current player has blocked `playerId`. The client does not know who has blocked the current player.
    bool IsBlocked(std::int64_t playerId) const { return me && me->IsBlocked(playerId); }
    const FormatConfiguration* FindFormat(const std::string& name) const;
    const std::vector<int>& ExpiryReminders() const { return expiryReminders; }
    int ExpirySeconds() const { return expirySeconds; }

    platform::Signal<const std::string&> OnMatchUpdated; ///< emitted with the match's id when a match has changed
    /// Emitted with the match's id when another player has started a match with the current player.
    platform::Signal<const std::string&> OnMatchCreated;
    platform::Signal<> OnMatchDataRefreshed; ///< emitted after each RefreshMatches, even if it failed
    platform::Signal<const MatchParticipant&> OnMyMatchDataUpdated;

    /// Loads all matches. With `cleanMissingMatches`, also removes known matches that are not in the service's list.
    platform::Task<bool> RefreshMatches(bool cleanMissingMatches);
    /// Loads all matches again, because another player has changed a match. `matchId` names the changed match; empty if
    /// unknown.
    void ProcessMatchUpdated(const std::string& matchId);
    /// Stores the match. Does nothing if the known state of the match is newer.
    void CacheMatch(Match match);
    /// Replaces the known state of a match, to show the effect of an action before the service has confirmed it. If the
    /// action fails, call this again with the previous state.
    void ShowMatch(Match match);
    /// Records that the player has started this board, so that the next matches use other boards.
    void AddRecentLevel(std::string levelId) {
        if (me) me->RecentLevels.push_back(std::move(levelId));
    }

    // --- Match actions. Each completes when the service has answered and the list of matches is updated.
    using ResponseTask = platform::Task<MatchResponse>;
    ResponseTask FindMatch(MatchRequest request, bool isActiveMatch = true);
    ResponseTask CreateCustomMatch(std::int64_t opponentId, MatchRequest request);
    ResponseTask StartMatch(Match match, std::string levelId, std::string difficulty, std::string locale,
                            std::string gameMeta);
    ResponseTask PassTurn(Match match, TurnTexts texts, BotAnswer bot, bool isBotTurn, ExpiryNotifications expiry);
    /// `winningPlayer` is the winner's id, or 0 for a draw.
    ResponseTask CompleteMatch(Match match, std::int64_t winningPlayer, std::string completeDescription,
                               TurnTexts texts, BotAnswer bot = {});
    ResponseTask ConcedeMatch(std::string matchId, TurnTexts texts, bool isEarlyConcede);
    ResponseTask UpdateMatchState(Match match);
    ResponseTask ExtendMatch(std::string matchId, int extendBy, std::string reason, ExpiryNotifications expiry);
    /// Pays the player's stake. If it is already paid or the match is over, only returns the match.
    ResponseTask DepositStakes(std::string matchId, int amount);
    ResponseTask PostUserChatMessage(std::string matchId, std::string contents, std::string pnTitle, std::string pnBody,
                                     bool postAsBot, std::int64_t timeStamp);
    /// Removes finished matches from the player's list, except for `keptIds`.
    ResponseTask ClearRecentMatches(const std::set<std::string>& keptIds = {});
    ResponseTask ScheduleBotMatch(std::string locale, int secondDelay, bool requireNotCanned);
    ResponseTask ActivateBotMatch(std::string scheduledBotMatchId, std::string queueName, std::string greeting);
    ResponseTask RegisterForMatches(std::string queueName, std::string scoreName);
    ResponseTask RegisterForInvitations(int secondDelay);
    ResponseTask SendInvites(int batchSize, std::string pushNotifTitle, std::string pushNotifBody);
    ResponseTask SimulateInvite() { return SendAction("SimulateInvitation", {}); }
    ResponseTask SetMatchLimit(int newMatchLimit) {
        return SendAction("SetMatchLimit", {{"NewMatchLimit", newMatchLimit}});
    }
    ResponseTask AdminSetELO(int newElo) { return SendAction("AdminSetELO", {{"NewELOAmount", newElo}}); }
    ResponseTask UpdateBlockList(std::int64_t playerId, bool isBlocked);

private:
    ResponseTask SendAction(std::string action, json::object members);
    platform::Task<void> FetchChangedMatches();
    void SetMe(const json::object& response, const json::object& members, std::string_view key);
    void LoadRawMatchData(const json::object& response, const json::object& state, bool cleanMissingMatches,
                          const std::set<std::string>& knownBefore);

    platform::Ref<SocialManager> social;
    std::map<std::string, Match> matches;
    std::map<std::string, FormatConfiguration> formats;
    std::optional<MatchParticipant> me;
    LatestResponse latestStateResponse;
    std::set<std::string> changedMatches; ///< matches that other players have changed and that have to be loaded again
    int missingMatches = 0;
    bool isFetching = false;
    std::vector<int> expiryReminders;
    int expirySeconds = 0;
    bool enabled = false;
};

} // namespace client
