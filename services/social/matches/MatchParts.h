#pragma once

#include "app/util/Json.h"

namespace client {

// The small records that come with matches. What cannot be read is left out and logged; the rest goes on without it.

/// How matches of one kind run.
struct FormatConfiguration {
    std::string FormatName;
    bool BotsEnabled = false;   ///< the computer may be the opponent
    bool BotsDefaulted = false; ///< and is, unless somebody asks for a person
    bool DisableELO = false, EnableExpiry = false;
    int ExpirySeconds = 0, GracePeriod = 0; ///< after the last move
    std::vector<int> ExpiryReminders;       ///< seconds after the last move

    static FormatConfiguration Parse(const json::object& members);
};

/// What the service is to tell a player who lets his match wait.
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

/// What a winner would do to a player's rating.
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

/// A player as the matches see him. Of others only the public part is told.
struct MatchParticipant {
    std::int64_t PlayerId = 0;
    std::vector<std::string> ActiveMatches, RecentLevels;
    std::map<std::string, std::int64_t> Scores; ///< ratings by name
    std::vector<std::int64_t> BlockedPlayers, RecentPlayerActivity;
    std::vector<ScheduledBotMatch> ScheduledBotMatches, PreviouslyScheduledBotMatches;
    std::vector<PendingInvitation> PendingInvitations;
    int MatchLimit = 0; ///< of active and scheduled matches together
    int InviteStrikes = 0, InvitesSinceSeen = 0, InviteAcceptStrikes = 0;
    std::int64_t LastInviteSent = 0, LastInviteReceived = 0, LastQueuedForInvites = 0;

    static std::optional<MatchParticipant> Parse(const json::object& members);
    bool IsBlocked(std::int64_t playerId) const;
};

} // namespace client
