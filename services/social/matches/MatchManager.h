#pragma once

#include "app/net/ServiceClient.h"
#include "platform/scene/Signal.h"
#include "services/social/matches/Match.h"

namespace client {

class SocialManager;

/// What an action on matches has brought. It is in the manager's own list already.
struct MatchAnswer {
    bool Successful = false;
    int ErrorCode = ServiceError::RequestTimedOutErrorCode;
    std::optional<Match> NewMatch;
    std::optional<MatchParticipant> Opponent;
    std::vector<SentInvitation> SentInvites;
};

/// What is told of a turn: to the list, to the opponent's device, and for a computer opponent what he does next.
struct TurnTexts {
    std::string TurnDescription, TurnMeta, PushNotifText, PushNotifTitle;
};
struct BotAnswer {
    std::string TurnData; // the board after his move, as JSON; empty: he has none
    int TurnDelay = 0;    // seconds
    std::string NewMoveDescription, NextMovePNTitle, NextMovePNBody, MatchCompletedText, ChatMessage;
    bool NextMoveCompleted = false;
    int ChatDelay = 0;
};

struct WantedMatch {
    std::string Difficulty, Format{"Default"}, Locale, QueueName, GameMeta, Source, RematchId, InvitationId;
    std::string TryId; // asked once more with the same one, the service gives the same match
    int Stakes = 0;
    bool IsBotMatch = false;
    ExpiryNotifications ExpiryMessages;
};

/// The player's matches at the service: sends what is done to them, keeps what it answers, and tells what has changed.
/// Of the boards it knows nothing.
class MatchManager : public platform::Object {
public:
    explicit MatchManager(SocialManager& social);
    /// False when the service has no matches for this player.
    bool Init(const json::object& initAnswer);

    bool Enabled() const { return enabled; }
    const std::map<std::string, Match>& AllMatches() const { return matches; }
    /// How many of the last answer could not be read.
    int MissingMatches() const { return missingMatches; }
    /// Null for one that is not known.
    const Match* Find(const std::string& matchId) const;
    const std::optional<MatchParticipant>& Me() const { return me; }
    /// By the player himself; the other way round nobody is told.
    bool IsBlocked(std::int64_t playerId) const { return me && me->IsBlocked(playerId); }
    const FormatConfiguration* FindFormat(const std::string& name) const;
    const std::vector<int>& ExpiryReminders() const { return expiryReminders; }
    int ExpirySeconds() const { return expirySeconds; }

    platform::Signal<const std::string&> OnMatchUpdated; ///< by id
    platform::Signal<const std::string&> OnMatchCreated; ///< somebody has begun one with the player
    platform::Signal<> OnMatchDataRefreshed;             ///< a refresh has ended, well or not
    platform::Signal<const MatchParticipant&> OnMyMatchDataUpdated;

    /// With `cleanMissingMatches` those that the service no longer lists are forgotten.
    platform::Task<bool> RefreshMatches(bool cleanMissingMatches);
    /// Somebody else has done something to it, or to any where none is named: fetches what it is.
    void ProcessMatchUpdated(const std::string& matchId);
    /// Keeps the newer of the match given and the one known.
    void CacheMatch(Match match);
    /// Shows a match as it will be once the service has answered. Undone with the match as it was.
    void ShowMatch(Match match);
    /// The player has begun one on it: the next boards are others.
    void RememberLevel(std::string levelId) {
        if (me) me->RecentLevels.push_back(std::move(levelId));
    }

    // --- Each answers how it went, when the list has changed already.
    using Answer = platform::Task<MatchAnswer>;
    Answer FindMatch(WantedMatch wanted, bool isActiveMatch = true);
    Answer CreateCustomMatch(std::int64_t opponentId, WantedMatch wanted);
    Answer StartMatch(Match match, std::string levelId, std::string difficulty, std::string locale,
                      std::string gameMeta);
    Answer PassTurn(Match match, TurnTexts texts, BotAnswer bot, bool isBotTurn, ExpiryNotifications expiry);
    /// The winner is 0 for a draw.
    Answer CompleteMatch(Match match, std::int64_t winningPlayer, std::string completeDescription, TurnTexts texts,
                         BotAnswer bot = {});
    Answer ConcedeMatch(std::string matchId, TurnTexts texts, bool isEarlyConcede);
    Answer UpdateMatchState(Match match);
    Answer ExtendMatch(std::string matchId, int extendBy, std::string reason, ExpiryNotifications expiry);
    /// Whoever has paid already is only told how the match stands, also when it is listed no longer.
    Answer DepositStakes(std::string matchId, int amount);
    Answer PostUserChatMessage(std::string matchId, std::string contents, std::string pnTitle, std::string pnBody,
                               bool postAsBot, std::int64_t timeStamp);
    /// Takes those that are over off his list, except for these.
    Answer ClearRecentMatches(const std::set<std::string>& kept = {});
    Answer ScheduleBotMatch(std::string locale, int secondDelay, bool requireNotCanned);
    Answer ActivateBotMatch(std::string scheduledBotMatchId, std::string queueName, std::string greeting);
    Answer RegisterForMatches(std::string queueName, std::string scoreName);
    Answer RegisterForInvitations(int secondDelay);
    Answer SendInvites(int batchSize, std::string pushNotifTitle, std::string pushNotifBody);
    Answer SimulateInvite() { return Ask("SimulateInvitation", {}); }
    Answer SetMatchLimit(int newMatchLimit) { return Ask("SetMatchLimit", {{"NewMatchLimit", newMatchLimit}}); }
    Answer AdminSetELO(int newElo) { return Ask("AdminSetELO", {{"NewELOAmount", newElo}}); }
    Answer UpdateBlockList(std::int64_t playerId, bool isBlocked);

private:
    Answer Ask(std::string action, json::object members);
    platform::Task<void> FetchNews();
    void SetMe(const json::object& answer, const json::object& members, std::string_view key);
    void LoadRawMatchData(const json::object& answer, const json::object& state, bool cleanMissingMatches,
                          const std::set<std::string>& knownBefore);

    platform::Ref<SocialManager> social;
    std::map<std::string, Match> matches;
    std::map<std::string, FormatConfiguration> formats;
    std::optional<MatchParticipant> me;
    LatestAnswer ofMe;
    std::set<std::string> news; ///< matches that others have changed
    int missingMatches = 0;
    bool isFetching = false;
    std::vector<int> expiryReminders;
    int expirySeconds = 0;
    bool enabled = false;
};

} // namespace client
