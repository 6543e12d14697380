#pragma once

#include "app/util/Json.h"

namespace client {

// Small records that are parts of matches. Invalid records from the service are logged and skipped.

/// The rules of a match format.
struct FormatConfiguration {
    std::string FormatName;
    bool BotsEnabled = false;   ///< whether the opponent may be a bot
    bool BotsDefaulted = false; ///< whether the opponent is a bot by default
    bool DisableELO = false, EnableExpiry = false;
    /// A match expires `ExpirySeconds` after the last move. The game does not use `GracePeriod`.
    int ExpirySeconds = 0, GracePeriod = 0;
    std::vector<int> ExpiryReminders; ///< times of the reminders, in seconds after the last move

    static FormatConfiguration Parse(const json::object& members);
};

/// A reminder that the service sends if the player does not move.
struct ExpiryNotification {
    int Delay = 0; ///< seconds after the start of the turn
    std::string Copy, Title;
    bool Final = false; ///< whether this notification tells that the match is over

    json::object ToJSONObject() const;
};
using ExpiryNotifications = std::vector<ExpiryNotification>;

struct MatchUserMessage {
    std::string Body;
    std::int64_t SentOn = 0, SentBy = 0;
};

/// How one possible result of a match changes a player's rating.
struct MatchOutcomePerPlayer {
    int BaseScore = 0, Delta = 0;
};
using MatchOutcome = std::map<std::int64_t, MatchOutcomePerPlayer>; ///< key: player id
using MatchStakes = std::map<std::int64_t, MatchOutcome>;           ///< key: id of the possible winner; 0 for a draw
std::optional<MatchStakes> ParseMatchStakes(const json::object& members);

/// A planned match against a bot. The game starts it after the time `FiresOn`.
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

/// The service's data about a player: ratings, limits and blocked players. For other players, only the public part is
/// set.
struct MatchParticipant {
    std::int64_t PlayerId = 0;
    std::vector<std::string> ActiveMatches, RecentLevels;
    std::map<std::string, std::int64_t> Scores; ///< key: name of the rating
    std::vector<std::int64_t> BlockedPlayers, RecentPlayerActivity;
    std::vector<ScheduledBotMatch> ScheduledBotMatches, PreviouslyScheduledBotMatches;
    std::vector<PendingInvitation> PendingInvitations;
    int MatchLimit = 0; ///< maximum number of matches, counting active and scheduled ones together
    int InviteStrikes = 0, InvitesSinceSeen = 0, InviteAcceptStrikes = 0;
    std::int64_t LastInviteSent = 0, LastInviteReceived = 0, LastQueuedForInvites = 0;

    static std::optional<MatchParticipant> Parse(const json::object& members);
    bool IsBlocked(std::int64_t playerId) const;
};

} // namespace client
