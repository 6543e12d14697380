// Moves a guest's friends, matches and team to the account that the guest signs in to.
#include "backend/GuestTransfer.h"

#include "backend/MatchSteps.h"
#include "backend/Profiles.h"
#include "backend/Teams.h"

#include <boost/algorithm/string/replace.hpp>

namespace backend {

namespace {

struct PlayerDataTransfer {
    const Call& call;
    Id from, to;

    /// Moves the guest's rows of a table to the account `to`. Skips rows that the account already has.
    void Move(std::string_view table, std::string_view column) const {
        call.Data().Run(fmt::format("UPDATE OR IGNORE {0} SET {1} = ?1 WHERE {1} = ?2", table, column), to, from);
    }
    /// Gives the guest's relations to other players, such as friendships, to the account `to`.
    void MovePairs(std::string_view table, std::string_view firstColumn, std::string_view secondColumn) const {
        Move(table, firstColumn);
        Move(table, secondColumn);
        call.Data().Run(fmt::format("DELETE FROM {0} WHERE {1} = ?1 OR {2} = ?1 OR ({1} = ?2 AND {2} = ?2)", table,
                                    firstColumn, secondColumn),
                        from, to);
    }
    void MoveChatMessages(const std::string& room) const {
        call.Data().Run("UPDATE room_message SET message = json_set(message, '$.SentBy', ?1) WHERE room = ?2 "
                        "AND json_extract(message, '$.SentBy') = ?3",
                        to, room, from);
    }
    void ReplaceId(json::value& id) const {
        if (id.is_int64() && id.get_int64() == from) id = to;
    }
    /// Replaces the guest's id in the JSON of a board. `quote` is the quotation mark around ids: `"`, or `\"` if the
    /// JSON is stored inside a JSON string.
    std::string ReplaceIdsOnBoard(std::string_view board, std::string_view quote) const {
        const auto quotedId = [&](Id player) { return fmt::format("{0}{1}{0}", quote, player); };
        return boost::replace_all_copy(std::string(board), quotedId(from), quotedId(to));
    }
    /// Replaces the guest's id in the match's JSON members. The board is stored separately; see ReplaceIdsOnBoard.
    void ReplaceIdsInMembers(json::object& members) const {
        if (auto* botMove = members.if_contains("BotNextMoveRaw"); botMove && botMove->is_string())
            *botMove = ReplaceIdsOnBoard(botMove->get_string(), "\"");
        if (auto* loser = members.if_contains("ConcededBy")) ReplaceId(*loser);
        for (const char* list : {"WinningPlayers", "ChatMessages"})
            if (auto* entries = members.if_contains(list); entries && entries->is_array())
                for (json::value& entry : entries->get_array())
                    ReplaceId(entry.is_object() ? entry.get_object()["SentBy"] : entry);
    }
};

void MoveFriends(const PlayerDataTransfer& transfer) {
    const auto friends = transfer.call.Data().All<Id>("SELECT follower FROM follow WHERE followed = ?1 "
                                                      "UNION SELECT followed FROM follow WHERE follower = ?1",
                                                      transfer.from);
    transfer.MovePairs("follow", "follower", "followed");
    transfer.MovePairs("block", "player", "blocked");
    transfer.MovePairs("met", "player", "other");
    transfer.MovePairs("invitation", "sender", "receiver");
    for (const Id player : friends) // each friend's profile lists the guest, so the friend's client has to reload it
        transfer.call.context.notifications.push_back({player, {{"Subject", "Profile"}, {"SentBy", transfer.to}}});
}

/// Moves the guest's matches to the other account. Returns false if the boards are so large that other requests would
/// wait too long.
bool MoveMatches(const PlayerDataTransfer& transfer) {
    std::size_t bytesLeft = 32 << 20;
    const Call& call = transfer.call;
    Database& data = call.Data();
    const auto visibleMatches = data.All<Id>(
        "SELECT m.id FROM seat s JOIN match m ON m.id = s.match WHERE s.player = ? AND s.hidden = 0", transfer.from);
    transfer.Move("seat", "player");
    for (const char* column : {"creator", "active"})
        data.Run(fmt::format("UPDATE match SET {0} = ?1 WHERE {0} = ?2 AND id IN (SELECT match FROM seat "
                             "WHERE player = ?1) AND id NOT IN (SELECT match FROM seat WHERE player = ?2)",
                             column),
                 transfer.to, transfer.from);
    for (const Id id : visibleMatches) {
        MatchRecord match = LoadMatch(data, id).value();
        if (match.size > bytesLeft) return false;
        bytesLeft -= match.size;
        if (match.HasPlayer(transfer.from)) { // a match between the two accounts cannot continue
            if (match.IsComplete()) continue;
            CancelMatch(call, match);
        } else {
            transfer.ReplaceIdsInMembers(match.clientMembers);
            match.board = transfer.ReplaceIdsOnBoard(match.board, "\\\"");
            if (!match.IsComplete() && match.seats.size() == 2)
                match.clientMembers["MatchStakes"] = DescribeRatingStakes(data, match);
            transfer.MoveChatMessages("match-" + match.key);
        }
        SaveMatch(data, match);
        if (const Id opponent = match.Opponent(transfer.to); opponent && !match.isBotMatch)
            call.context.notifications.push_back(
                {opponent, {{"Subject", "Match"}, {"GameMetaData", match.key}, {"SentBy", transfer.to}}});
    }
    return true;
}

/// Moves the guest's place in a team to the other account. If that account already has a team, the guest leaves the
/// team instead.
void MoveTeamMembership(const PlayerDataTransfer& transfer) {
    if (const Id team = TeamOf(transfer.call.Data(), transfer.from);
        team && !TeamOf(transfer.call.Data(), transfer.to)) {
        for (const char* table : {"team_member", "help_request", "help_click"}) transfer.Move(table, "player");
        transfer.MoveChatMessages(TeamRoom(team));
        NotifyTeam(transfer.call, team, "Team", "");
    }
    LeaveTeamForGood(transfer.call);
    transfer.call.Data().Run("DELETE FROM team_waiting WHERE player = ?", transfer.from);
}

} // namespace

bool FitsTransferLimits(const Call& call, Id recipient) {
    constexpr Int maxListed = 2000, maxMatches = 10'000; // maximums for the guest and the recipient together
    const auto [friends, blocked, matches, allMatches] =
        call.Data()
            .Find<Int, Int, Int, Int>("SELECT (SELECT COUNT(*) FROM follow WHERE follower IN (?1, ?2)), "
                                      "(SELECT COUNT(*) FROM block WHERE player IN (?1, ?2)), "
                                      "(SELECT COUNT(*) FROM seat WHERE player IN (?1, ?2) AND hidden = 0), "
                                      "(SELECT COUNT(*) FROM seat WHERE player IN (?1, ?2))",
                                      call.caller.player, recipient)
            .value();
    return std::max({friends, blocked, matches}) <= maxListed && allMatches <= maxMatches;
}

bool TransferGuestData(const Call& call, Id recipient) {
    const PlayerDataTransfer transfer{call, call.caller.player, recipient};
    if (!MoveMatches(transfer)) return false;
    call.Data().Run("UPDATE link SET player = ? WHERE player = ?", transfer.to, transfer.from);
    call.Data().Run("UPDATE install SET inviter = ?1 WHERE inviter = ?2 AND is_claimed = 0 AND player <> ?1",
                    transfer.to, transfer.from);
    MoveFriends(transfer);
    MoveTeamMembership(transfer);
    NotifyContacts(call, transfer.to);
    // Closes the guest's connections, which would otherwise stay in chat rooms.
    call.context.notifications.push_back({.to = transfer.from, .endsSession = true});
    return true;
}

} // namespace backend
