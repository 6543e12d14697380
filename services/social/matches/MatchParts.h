#pragma once

#include "app/util/Json.h"

namespace client {

// Small records that come with matches. Malformed ones are logged and skipped.

/// The rules of a match format.
struct FormatConfiguration {
    std::string FormatName;
    bool BotsEnabled = false;   ///< the opponent may be a computer player
    bool BotsDefaulted = false; ///< the opponent is a computer player by default
    bool DisableELO = false, EnableExpiry = false;
    int ExpirySeconds = 0, GracePeriod = 0; ///< seconds after the last move
    std::vector<int> ExpiryReminders;       ///< seconds after the last move

    static FormatConfiguration Parse(const json::object& members);
};

/// A reminder that the service sends to a player who does not move.
struct ExpiryNotification {
    int Delay = 0; ///< seconds after the last move
    std::string Copy, Title;
    bool Final = false; ///< tells that the match is over

    json::object ToJSONObject() const;
};
using ExpiryNotifications = std::vector<ExpiryNotification>;

struct MatchUserMessage {
    std::string Body;
    std::int64_t SentOn = 0, SentBy = 0;
};

/// How one result changes a player's rating.
struct MatchOutcomePerPlayer {
    int BaseScore = 0, Delta = 0;
};
using MatchOutcome = std::map<std::int64_t, MatchOutcomePerPlayer>; ///< by player
using MatchStakes = std::map<std::int64_t, MatchOutcome>;           ///< by winner; 0 is a draw
std::optional<MatchStakes> ParseMatchStakes(const json::object& members);

/// A match against the computer that the service will offer later.
struct ScheduledBotMatch {
    std::string UniqueId;
    std::int64_t FiresOn = 0, OpponentId = 0;
};
struct PendingInvitation {
    std::string UniqueId;
    std::int64_t SentOn = 0, FromPlayer = 0;
};
struct SentInvitation {
    std::string UniqueId;
    std::int64_t ToPlayer = 0;
};
std::vector<SentInvitation> ParseSentInvitations(const json::object& members);

/// A player's state in matches. For other players only the public part is set.
struct MatchParticipant {
    std::int64_t PlayerId = 0;
    std::vector<std::string> ActiveMatches, RecentLevels;
    std::map<std::string, std::int64_t> Scores; ///< ratings by name
    std::vector<std::int64_t> BlockedPlayers, RecentPlayerActivity;
    std::vector<ScheduledBotMatch> ScheduledBotMatches, PreviouslyScheduledBotMatches;
    std::vector<PendingInvitation> PendingInvitations;
    int MatchLimit = 0; ///< maximum of active and scheduled matches together
    int InviteStrikes = 0, InvitesSinceSeen = 0, InviteAcceptStrikes = 0;
    std::int64_t LastInviteSent = 0, LastInviteReceived = 0, LastQueuedForInvites = 0;

    static std::optional<MatchParticipant> Parse(const json::object& members);
    bool IsBlocked(std::int64_t playerId) const;
};

} // namespace client
