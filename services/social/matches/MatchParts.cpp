#include "services/social/matches/MatchParts.h"

#include "app/util/Lists.h"
#include "app/util/StringUtils.h"
#include "platform/core/Log.h"

namespace client {

namespace {

const platform::Log participantLog("client.MatchParticipant");

/// Parses the list `key` of `members`. Skips entries without a valid id, time or player.
template <class T> std::vector<T> ParseList(const json::object& members, std::string_view key, std::string_view time,
                                            std::int64_t T::* timeField, std::string_view player,
                                            std::int64_t T::* playerField) {
    std::vector<T> parsed;
    const json::array* list = SafeGetList(members, key);
    for (const json::value& entry : list ? *list : json::array()) {
        if (!entry.is_object()) continue;
        const json::object& raw = entry.get_object();
        T record;
        record.UniqueId = SafeGetString(raw, "UniqueId");
        record.*playerField = SafeGetLong(raw, player, -1);
        if (timeField) record.*timeField = SafeGetLong(raw, time, -1);
        if (record.UniqueId.empty() || record.*playerField < 0 || (timeField && record.*timeField < 0))
            participantLog.Error("Skipping an entry of {} that lacks its id, time or player", key);
        else
            parsed.push_back(std::move(record));
    }
    return parsed;
}

} // namespace

FormatConfiguration FormatConfiguration::Parse(const json::object& members) {
    return {.FormatName = SafeGetString(members, "FormatName"),
            .BotsEnabled = SafeGetBool(members, "BotsEnabled"),
            .BotsDefaulted = SafeGetBool(members, "BotsDefaulted"),
            .DisableELO = SafeGetBool(members, "DisableELO"),
            .EnableExpiry = SafeGetBool(members, "EnableExpiry"),
            .ExpirySeconds = SafeGetInt(members, "ExpirySeconds"),
            .GracePeriod = SafeGetInt(members, "GracePeriod"),
            .ExpiryReminders = SafeGetIntList(members, "ExpiryNotifications")};
}

json::object ExpiryNotification::ToJSONObject() const {
    return {{"Delay", Delay}, {"Copy", Copy}, {"Final", Final}, {"Title", Title}};
}

std::optional<MatchStakes> ParseMatchStakes(const json::object& members) {
    MatchStakes stakes;
    for (const auto& [winner, outcome] : members) {
        const auto winnerId = ParseNumber<std::int64_t>(winner);
        const json::object* results = outcome.is_object() ? SafeGetDict(outcome.get_object(), "Results") : nullptr;
        if (!winnerId || !results) return {};
        for (const auto& [player, result] : *results) {
            const auto playerId = ParseNumber<std::int64_t>(player);
            if (!playerId || !result.is_object()) return {};
            stakes[*winnerId][*playerId] = {SafeGetInt(result.get_object(), "BaseScore"),
                                            SafeGetInt(result.get_object(), "Delta")};
        }
    }
    return stakes;
}

std::vector<SentInvitation> ParseSentInvitations(const json::object& members) {
    return ParseList<SentInvitation>(members, "SentInvitations", "", nullptr, "ToPlayer", &SentInvitation::ToPlayer);
}

std::optional<MatchParticipant> MatchParticipant::Parse(const json::object& members) {
    MatchParticipant participant;
    participant.PlayerId = SafeGetLong(members, "PlayerId");
    auto matches = SafeGetStringList(members, "ActiveMatches", {}, true);
    auto levels = SafeGetStringList(members, "RecentLevels", {}, true);
    if (participant.PlayerId < 0 || !matches || !levels) {
        participantLog.Error("Failed to parse match participant {}", participant.PlayerId < 0 ? "bad player id"
                                                                     : !matches               ? "active matches"
                                                                                              : "recent levels");
        return {};
    }
    participant.ActiveMatches = std::move(*matches);
    participant.RecentLevels = std::move(*levels);
    participant.RecentPlayerActivity = SafeGetPidList(members, "RecentPlayerActivity");
    for (const auto& [name, field] : {std::pair("MatchLimit", &MatchParticipant::MatchLimit),
                                      {"InviteStrikes", &MatchParticipant::InviteStrikes},
                                      {"InvitesSinceSeen", &MatchParticipant::InvitesSinceSeen},
                                      {"InviteAcceptStrikes", &MatchParticipant::InviteAcceptStrikes}})
        participant.*field = SafeGetInt(members, name);
    for (const auto& [name, field] : {std::pair("LastInviteSent", &MatchParticipant::LastInviteSent),
                                      {"LastInviteReceived", &MatchParticipant::LastInviteReceived},
                                      {"LastQueuedForInvites", &MatchParticipant::LastQueuedForInvites}})
        participant.*field = SafeGetLong(members, name);
    for (const auto& [name, field] :
         {std::pair("ScheduledBotMatches", &MatchParticipant::ScheduledBotMatches),
          {"PreviouslyScheduledBotMatches", &MatchParticipant::PreviouslyScheduledBotMatches}})
        participant.*field = ParseList<ScheduledBotMatch>(members, name, "FiresOn", &ScheduledBotMatch::FiresOn,
                                                          "Opponent", &ScheduledBotMatch::OpponentId);
    participant.PendingInvitations =
        ParseList<PendingInvitation>(members, "PendingInvitations", "SentOn", &PendingInvitation::SentOn, "FromPlayer",
                                     &PendingInvitation::FromPlayer);
    if (const json::object* scores = SafeGetDict(members, "Scores")) {
        for (const auto& [name, score] : *scores)
            if (score.is_int64()) participant.Scores[std::string(name)] = score.get_int64();
    } else {
        participantLog.Error("Match participant had no scores?");
    }
    if (const json::object* blocked = SafeGetDict(members, "BlockList"))
        for (const auto& [player, ignored] : *blocked)
            if (const auto id = ParseNumber<std::int64_t>(player)) participant.BlockedPlayers.push_back(*id);
    return participant;
}

bool MatchParticipant::IsBlocked(std::int64_t playerId) const { return Contains(BlockedPlayers, playerId); }

} // namespace client
