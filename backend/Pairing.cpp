// Matchmaking.
#include "backend/Pairing.h"

#include "backend/Bots.h"
#include "backend/MatchSteps.h"

namespace backend {

namespace {

constexpr Int maxStakes = 1'000'000;

MatchRecord NewMatch(const Call& call, std::string format) {
    MatchRecord match;
    match.creator = match.activePlayer = call.caller.player;
    match.created = match.lastMove = call.Now();
    match.format = FindFormat(format) ? std::move(format) : "Default";
    match.difficulty = call.Text("Difficulty", maxOptionLength);
    match.locale = call.Text("Locale", maxOptionLength);
    match.queue = call.Text("QueueName", maxChatText);
    match.stakes = call.Amount("Stakes", maxStakes);
    match.seats = {{call.caller.player}};
    match.boardTurns = -1;
    CopyTexts(call, match, {{"GameMeta", "GameMeta"}, {"Source", "Source"}});
    // Gives each event its own queue. Clients only list matches of the running event, so players of different events
    // must not meet.
    if (FindFormat(match.format)->isEventFormat) match.queue += TextOf(match.clientMembers, "GameMeta");
    return match;
}

/// Adds a player or bot to the match. Bots pay their stakes at once. People pay later, with the action DepositStakes.
void AddPlayer(const Call& call, MatchRecord& match, Id player) {
    match.seats.push_back({player, IsBot(player) ? match.stakes : 0});
    match.clientMembers["MatchStakes"] = DescribeRatingStakes(call.Data(), match);
}

/// Finds the match with the requested options that has waited longest for an opponent.
std::optional<MatchRecord> FindWaitingMatch(const Call& call, const MatchRecord& requested) {
    const auto id = call.Data().Find<Id>(
        "SELECT m.id FROM match m WHERE m.is_waiting = 1 AND m.queue = ?1 AND m.format = ?2 AND m.locale = ?3 "
        "AND m.difficulty = ?4 AND m.stakes = ?5 AND m.creator <> ?6 AND NOT EXISTS (SELECT 1 FROM block "
        "WHERE (player = ?6 AND blocked = m.creator) OR (player = m.creator AND blocked = ?6)) AND m.created > ?7 "
        "AND m.last_move > ?8 ORDER BY m.created, m.id LIMIT 1", // creators of older matches may have left the game
        requested.queue, requested.format, requested.locale, requested.difficulty, requested.stakes, call.caller.player,
        requested.IsLive() ? call.Now() - liveSearchSeconds : 0, call.Now() - threeDays);
    return id ? LoadMatch(call.Data(), *id) : std::nullopt;
}

constexpr Int recentPeriod = 10 * 60, boardCreationTime = 15; // seconds

/// Finds the live match for which the caller already waits. Clients poll until the match has an opponent and a board.
std::optional<Id> FindOwnWaitingMatch(const Call& call, const MatchRecord& requested) {
    return call.Data().Find<Id>(
        "SELECT m.id FROM match m JOIN seat s ON s.match = m.id AND s.player = ? "
        "AND s.hidden = 0 WHERE m.turns = 0 AND m.status <> 'Complete' AND m.format = ? AND m.queue = ? "
        "AND m.difficulty = ? AND m.created > ?",
        call.caller.player, requested.format, requested.queue, requested.difficulty,
        call.Now() - liveSearchSeconds - boardCreationTime);
}

void AddBot(const Call& call, MatchRecord& match) {
    match.isBotMatch = true;
    AddPlayer(call, match, NextBot(call));
}

bool IsOpponentAvailable(const Call& call, const MatchRecord& requested) {
    if (requested.IsLive()) return call.context.connectedPlayers > 1;
    return call.Data()
        .Find<Int>("SELECT 1 FROM player WHERE id <> ? AND country <> 'BOT' AND seen > ? LIMIT 1", call.caller.player,
                   call.Now() - recentPeriod)
        .has_value();
}

/// Whether the caller may start another match. Limits the number of open matches, and also the number of matches
/// started per day, since finished matches are stored for weeks.
bool MayStartMatch(const Call& call) {
    constexpr Int maxPerDay = 1000;
    const Id player = call.caller.player;
    const auto seatCount =
        call.Data().Find<Int>("SELECT COUNT(*) FROM seat WHERE player = ?", player); // a fast first check
    if (seatCount >= maxPerDay &&
        call.Data().Find<Int>("SELECT COUNT(*) FROM seat s JOIN match m ON m.id = s.match WHERE s.player = ?1 "
                              "AND m.creator = ?1 AND m.created > ?2",
                              player, call.Now() - day) >= maxPerDay)
        return false;
    return call.Data()
               .Find<Int>("SELECT COUNT(*) FROM seat s JOIN match m ON m.id = s.match WHERE s.player = ?1 "
                          "AND s.hidden = 0 AND m.status <> 'Complete' AND (m.creator = ?1 OR m.turns > 1 "
                          "OR json_extract(m.more, '$.IsActiveMatch'))",
                          player)
               .value() < MatchLimit(call.Data(), player);
}

ChangeResult FindMatch(const Call& call) {
    MatchRecord match = NewMatch(call, call.Text("Format"));
    if (match.IsLive() && !call.Flag("IsBotMatch")) {
        FillWaitingMatches(call);
        if (const auto awaited = FindOwnWaitingMatch(call, match)) return *awaited;
    }
    if (!MayStartMatch(call)) return Refuse(Refusal::TooManyMatches);
    if (call.Flag("IsBotMatch")) {
        AddBot(call, match);
    } else if (auto waiting = FindWaitingMatch(call, match)) {
        match = std::move(*waiting);
        AddPlayer(call, match, call.caller.player);
        match.activePlayer = call.caller.player;
        match.UpdateLastMove(call.Now());
        NotifyOpponent(call, match);
    } else if (!IsOpponentAvailable(call, match)) {
        AddBot(call, match);
    }
    match.clientMembers["IsActiveMatch"] = call.Flag("IsActiveMatch");
    SetExpiry(match);
    PlanReminders(call, match);
    SaveMatch(call.Data(), match);
    return match.id;
}

std::optional<Id> FindOpponentsRematch(const Call& call, Id opponent, const MatchRecord& requested,
                                       const std::string& playedMatch) {
    if (playedMatch.empty()) return {};
    return call.Data().Find<Id>("SELECT m.id FROM match m JOIN seat s ON s.match = m.id AND s.player = ? "
                                "AND s.hidden = 0 WHERE m.creator = ? AND m.turns < 2 AND (m.status = 'InProgress' "
                                "OR (m.status = 'Init' AND m.created > ?)) AND m.stakes = ? AND m.format = ? "
                                "AND json_extract(m.more, '$.RematchOf') = ?",
                                call.caller.player, opponent, call.Now() - boardCreationTime, requested.stakes,
                                requested.format, playedMatch);
}

/// Joins the rematch that the opponent has already created, so that neither player has to accept a challenge. Returns
/// the match's id.
Id JoinRematch(const Call& call, Id id) {
    MatchRecord match = LoadMatch(call.Data(), id).value();
    if (AcceptChallenge(call, match)) SaveMatch(call.Data(), match);
    return id;
}

bool ExceedsChallengeLimit(const Call& call, Id opponent) {
    constexpr Int maxFromCaller = 10, maxFromAll = 200;
    const Id player = call.caller.player;
    const auto fromCaller =
        call.Data().Find<Int>("SELECT COUNT(*) FROM match m JOIN seat s ON s.match = m.id AND s.player = ? "
                              "WHERE m.creator = ? AND m.turns < 2 AND m.created > ?",
                              opponent, player, call.Now() - day);
    if (fromCaller >= maxFromCaller) return true;
    const auto fromAll =
        call.Data().Find<Int>("SELECT COUNT(*) FROM seat s JOIN match m ON m.id = s.match WHERE s.player = ?1 "
                              "AND s.hidden = 0 AND m.status <> 'Complete' AND m.turns < 2 "
                              "AND m.creator <> ?1",
                              opponent);
    return fromAll >= maxFromAll &&
           !call.Data().Find<Int>("SELECT 1 FROM follow WHERE follower = ? AND followed = ?", opponent, player);
}

ChangeResult CreateCustomMatch(const Call& call) {
    const Id opponent = call.Number("OpponentPlayerId");
    const bool isBot = IsBot(opponent);
    if (opponent == call.caller.player) return Refuse(Refusal::Unknown);
    if (AreBlocked(call.Data(), opponent, call.caller.player)) return Refuse(Refusal::CannotBeChallenged);
    if (!isBot &&
        !call.Data().Find<Id>(
            "SELECT p.id FROM player p JOIN account a ON a.id = p.account WHERE p.id = ? AND a.deleted = 0", opponent))
        return Refuse(Refusal::CannotBeChallenged);
    const std::string playedMatch = call.Text("RematchId", maxChatText);
    MatchRecord match = NewMatch(call, call.Text("Format"));
    if (const auto existing = FindOpponentsRematch(call, opponent, match, playedMatch))
        return JoinRematch(call, *existing);
    if (!isBot && ExceedsChallengeLimit(call, opponent)) return Refuse(Refusal::CannotBeChallenged);
    if (!MayStartMatch(call)) return Refuse(Refusal::TooManyMatches);
    match.queue.clear(); // the match does not come from the matchmaking queue
    match.isBotMatch = isBot;
    AddPlayer(call, match, opponent);
    match.clientMembers["IsActiveMatch"] = isBot; // a person is challenged, and may decline
    match.clientMembers["IsRematch"] = !playedMatch.empty();
    if (!playedMatch.empty()) match.clientMembers["RematchOf"] = playedMatch;
    if (const std::string invitation = call.Text("InvitationId", maxChatText); !invitation.empty()) {
        const bool isInvited =
            call.Data().Run(
                "UPDATE invitation SET accepted = 1 WHERE id = ? AND receiver = ? AND sender = ? AND accepted = 0",
                invitation, call.caller.player, opponent) > 0;
        if (!isInvited) return Refuse(Refusal::UnknownMatch);
        match.clientMembers["InvitationId"] = invitation;
        match.clientMembers["WasSilentInvite"] = true;
    }
    SetExpiry(match);
    PlanReminders(call, match);
    SaveMatch(call.Data(), match);
    NotifyOpponent(call, match);
    return match.id;
}

ChangeResult ActivateBotMatch(const Call& call) {
    const std::string plan = call.Text("PendingBotMatchId");
    const auto bot =
        call.Data().Find<Id>("SELECT bot FROM bot_plan WHERE id = ? AND player = ?", plan, call.caller.player);
    if (!bot) return Refuse(Refusal::UnknownMatch);
    call.Data().Run("DELETE FROM bot_plan WHERE id = ?", plan);
    MatchRecord match = NewMatch(call, "Default");
    match.isBotMatch = true;
    AddPlayer(call, match, *bot);
    match.clientMembers["IsActiveMatch"] = true;
    AddChatLine(call, match, *bot, call.Text("BotGreeting", maxChatText));
    SaveMatch(call.Data(), match);
    return match.id;
}

} // namespace

void FillWaitingMatches(const Call& call) {
    for (const Id id :
         call.Data().All<Id>("SELECT id FROM match WHERE is_waiting = 1 AND creator = ? AND last_move <= ? "
                             "ORDER BY last_move LIMIT 30", // the next request handles the rest
                             call.caller.player, call.Now() - liveSearchSeconds)) {
        MatchRecord match = LoadMatch(call.Data(), id).value();
        if (!match.IsLive() && match.lastMove >= call.Now() - recentPeriod) continue;
        AddBot(call, match);
        match.UpdateLastMove(call.Now());
        if (match.turnCount > 0) {
            match.activePlayer = match.seats.back().player;
            match.clientMembers["BotActsOn"] = call.Now(); // the client has no planned move yet, and computes one
        }
        SetExpiry(match);
        SaveMatch(call.Data(), match);
    }
}

void AddPairingActions(Actions& actions) {
    actions["Social/Match/Register"] = {Needs::Player, {}, EmptyAnswer};
    actions["Social/Match/FindMatch"] = {Needs::Player, FindMatch, AnswerNewMatch};
    actions["Social/Match/CreateCustomMatch"] = {Needs::Player, CreateCustomMatch, AnswerNewMatch};
    actions["Social/Match/ActivateBotMatch"] = {Needs::Player, ActivateBotMatch, AnswerNewMatch};
}

} // namespace backend
