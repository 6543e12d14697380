// From the first turn to the last. The service keeps turns in order; what happens on the board the players' games
// decide.
#include "backend/Matches.h"

#include "backend/Participants.h"
#include "backend/Profiles.h"

namespace backend {

namespace {

constexpr Id finishedShown = 7 * 24 * 60 * 60, abandonedAfter = 80 * 60 * 60, longestExtension = 10 * 60;
constexpr std::size_t linesKept = 200, levelsKept = 20;

using Names = std::initializer_list<std::pair<const char*, const char*>>;
/// Texts go on as they were sent; one that is missing is empty, never null.
void CopyTexts(const Call& call, MatchRecord& match, Names names) {
    for (const auto& [sent, kept] : names) match.more[kept] = call.Text(sent);
}

void TellOpponent(const Call& call, const MatchRecord& match) {
    const Id opponent = match.Opponent(call.caller.player);
    if (!opponent || match.isBotMatch) return;
    call.world.notices.push_back(
        {opponent, {{"Subject", "Match"}, {"GameMetaData", match.key}, {"SentBy", call.caller.player}}});
    if (const std::string text = call.Text("PushNotifText"); !text.empty())
        call.world.SendMail(
            {{"Kind", "Push"}, {"To", opponent}, {"Title", call.Text("PushNotifTitle")}, {"Text", text}});
}

/// Reminders count from the last move.
void PlanReminders(const Call& call, MatchRecord& match) {
    const json::value* messages = call.body.if_contains("ExpiryMessages");
    match.remindAt = 0;
    if (!messages || !messages->is_array() || messages->get_array().size() > 20) return;
    match.reminders = json::serialize(*messages);
    for (const json::value& message : messages->get_array())
        if (const Id delay = message.is_object() ? NumberOf(message.get_object(), "Delay") : 0; delay > 0)
            if (const Id at = match.lastMove + delay; !match.remindAt || at < match.remindAt) match.remindAt = at;
}

void SetExpiry(MatchRecord& match) {
    const Format* format = FindFormat(match.format);
    match.expires = format && format->expirySeconds > 0 ? match.lastMove + format->expirySeconds : 0;
}

bool IsExpired(const MatchRecord& match, Id now) {
    return match.expires > 0 && match.expires < now && !match.isBotMatch && match.seats.size() > 1 && match.turns > 0 &&
           !match.IsComplete();
}

void AddLine(const Call& call, MatchRecord& match, Id sender, std::string text) {
    if (text.empty()) return;
    json::value& lines = match.more["ChatMessages"];
    if (!lines.is_array()) lines.emplace_array();
    json::array& all = lines.get_array();
    if (all.size() >= linesKept) all.erase(all.begin());
    all.push_back({{"Body", std::move(text)}, {"SentOn", call.Now()}, {"SentBy", sender}});
    match.more["MessageCount"] = NumberOf(match.more, "MessageCount") + 1;
}

void ClearBotMove(MatchRecord& match) {
    for (const char* name : {"BotNextMoveRaw", "BotNewMoveDescription", "BotNextMovePNTitle", "BotNextMovePNBody",
                             "BotMatchCompletedText"})
        match.more[name] = "";
    match.more["BotNextMoveCompleted"] = false;
    match.more["BotActsOn"] = 0;
}

void ClearBotLine(MatchRecord& match) {
    match.more["BotMatchChatText"] = "";
    match.more["BotMatchChatSendTime"] = 0;
}

void KeepBotLine(const Call& call, MatchRecord& match) {
    match.more["BotMatchChatText"] = call.Text("BotChatMessagePendingText");
    match.more["BotMatchChatSendTime"] = call.Now() + std::max(Id(0), call.Number("BotChatMessageSendDelay"));
}

/// The winner is 0 for a draw; a match that nobody won lists none.
void Finish(const Call& call, MatchRecord& match, std::optional<Id> winner) {
    match.status = "Complete";
    match.finished = call.Now();
    match.remindAt = 0;
    match.more["WinningPlayers"] = winner ? json::array{*winner} : json::array();
    if (winner) SettleRatings(call.Data(), match, *winner);
}

void Concede(const Call& call, MatchRecord& match, Id loser, bool isTimedOut) {
    const bool isCancelled = match.turns < 2;
    match.more["Conceded"] = true;
    match.more["ConcededBy"] = loser;
    match.more["TimedOut"] = isTimedOut;
    match.Move(call.Now());
    const Id winner = match.Opponent(loser);
    Finish(call, match, winner && !isCancelled ? std::optional(winner) : std::nullopt);
}

MatchRecord NewMatch(const Call& call, std::string format) {
    MatchRecord match;
    match.creator = match.active = call.caller.player;
    match.created = match.lastMove = call.Now();
    match.format = FindFormat(format) ? std::move(format) : "Default";
    match.difficulty = call.Text("Difficulty");
    match.locale = call.Text("Locale");
    match.queue = call.Text("QueueName");
    match.stakes = std::max(Id(0), call.Number("Stakes"));
    match.seats = {{call.caller.player}};
    match.history = -1;
    CopyTexts(call, match, {{"GameMeta", "GameMeta"}, {"Source", "Source"}});
    return match;
}

void Seat(const Call& call, MatchRecord& match, Id player) {
    match.seats.push_back({player});
    match.more["MatchStakes"] = DescribeStakes(call.Data(), match);
}

/// The one that has waited longest for somebody like the caller.
std::optional<MatchRecord> FindWaiting(const Call& call, const MatchRecord& wanted) {
    const auto id = call.Data().Find<Id>(
        "SELECT m.id FROM match m WHERE m.is_waiting = 1 AND m.queue = ?1 AND m.format = ?2 AND m.locale = ?3 AND "
        "m.difficulty = ?4 AND m.stakes = ?5 AND m.creator <> ?6 AND NOT EXISTS (SELECT 1 FROM block WHERE (player = "
        "?6 AND "
        "blocked = m.creator) OR (player = m.creator AND blocked = ?6)) ORDER BY m.created, m.id LIMIT 1",
        wanted.queue, wanted.format, wanted.locale, wanted.difficulty, wanted.stakes, call.caller.player);
    return id ? LoadMatch(call.Data(), *id) : std::nullopt;
}

Made FindMatch(const Call& call) {
    MatchRecord match = NewMatch(call, call.Text("Format"));
    if (call.Flag("IsBotMatch")) {
        match.isBotMatch = true;
        Seat(call, match, NextBot(call));
    } else if (auto waiting = FindWaiting(call, match)) {
        match = std::move(*waiting);
        Seat(call, match, call.caller.player);
        match.active = call.caller.player;
        match.Move(call.Now());
        TellOpponent(call, match);
    }
    match.more["IsActiveMatch"] = call.Flag("IsActiveMatch");
    SetExpiry(match);
    PlanReminders(call, match);
    SaveMatch(call.Data(), match);
    return match.id;
}

Made CreateCustomMatch(const Call& call) {
    const Id opponent = call.Number("OpponentPlayerId");
    const bool isBot = IsBot(opponent);
    if (opponent == call.caller.player || AreBlocked(call.Data(), opponent, call.caller.player))
        return Refuse(Refusal::Unknown);
    if (!isBot &&
        !call.Data().Find<Id>(
            "SELECT p.id FROM player p JOIN account a ON a.id = p.account WHERE p.id = ? AND a.deleted = 0", opponent))
        return Refuse(Refusal::Unknown);
    MatchRecord match = NewMatch(call, call.Text("Format"));
    match.isBotMatch = isBot;
    Seat(call, match, opponent);
    match.more["IsActiveMatch"] = true;
    match.more["IsRematch"] = !call.Text("RematchId").empty();
    if (const std::string invitation = call.Text("InvitationId"); !invitation.empty()) {
        const bool isInvited = call.Data().Run("DELETE FROM invitation WHERE id = ? AND receiver = ? AND sender = ?",
                                               invitation, call.caller.player, opponent) > 0;
        if (!isInvited) return Refuse(Refusal::UnknownMatch);
        match.more["InvitationId"] = invitation;
        match.more["WasSilentInvite"] = true;
    }
    SetExpiry(match);
    PlanReminders(call, match);
    SaveMatch(call.Data(), match);
    TellOpponent(call, match);
    return match.id;
}

Made ActivateBotMatch(const Call& call) {
    const std::string plan = call.Text("PendingBotMatchId");
    const auto bot =
        call.Data().Find<Id>("SELECT bot FROM bot_plan WHERE id = ? AND player = ?", plan, call.caller.player);
    if (!bot) return Refuse(Refusal::UnknownMatch);
    call.Data().Run("DELETE FROM bot_plan WHERE id = ?", plan);
    MatchRecord match = NewMatch(call, "Default");
    match.isBotMatch = true;
    Seat(call, match, *bot);
    match.more["IsActiveMatch"] = true;
    AddLine(call, match, *bot, call.Text("BotGreeting"));
    SaveMatch(call.Data(), match);
    return match.id;
}

void KeepLevel(const Call& call, const std::string& level) {
    if (level.empty() || level.size() > 100) return;
    const auto known =
        call.Data().Find<std::string>("SELECT recent_levels FROM player WHERE id = ?", call.caller.player);
    json::array levels = json::parse(known.value()).as_array();
    levels.push_back(json::value(level));
    if (levels.size() > levelsKept) levels.erase(levels.begin());
    call.Data().Run("UPDATE player SET recent_levels = ? WHERE id = ?", json::serialize(levels), call.caller.player);
}

/// What a player's request does to a match in which he sits. A request that comes at the wrong time changes nothing and
/// is answered with the match as it stands.
using Step = bool (*)(const Call& call, MatchRecord& match);

Made ChangeMatch(const Call& call, Step step) {
    auto match = FindMatchOf(call, call.Text("MatchId"));
    if (!match) return Refuse(Refusal::UnknownMatch);
    if (step(call, *match)) SaveMatch(call.Data(), *match);
    return match->id;
}

/// Takes the board that was sent if it follows the one that is kept: an old one that comes late must not undo a turn.
bool TakeBoard(const Call& call, MatchRecord& match, Id newTurns) {
    std::string board = call.Text("SerializedGameState");
    const auto turns = CountTurns(board);
    if (!turns || (*turns < 0) != (match.history < 0)) return false;
    if (*turns < 0) return true; // it went to the match's own address
    if (*turns != match.history + newTurns) return false;
    match.history = *turns;
    match.board = std::move(board);
    return true;
}

bool StartMatch(const Call& call, MatchRecord& match) {
    if (match.status != "Init" || match.active != call.caller.player) return false;
    const bool isKeptHere = call.Flag("StoreGameStateOnMatch");
    const auto turns = isKeptHere ? CountTurns(call.Text("SerializedGameState")) : std::optional<Id>(-1);
    if (!turns) return false;
    match.history = *turns;
    match.board = isKeptHere ? call.Text("SerializedGameState") : "";
    match.status = "InProgress";
    match.more["Level"] = call.Text("LevelId");
    for (const auto& [sent, kept] : {std::pair("Difficulty", &match.difficulty), std::pair("Locale", &match.locale)})
        if (std::string text = call.Text(sent); !text.empty()) *kept = std::move(text);
    if (std::string meta = call.Text("GameMeta"); !meta.empty()) match.more["GameMeta"] = std::move(meta);
    KeepLevel(call, call.Text("LevelId"));
    return true;
}

constexpr Names turnTexts = {{"TurnMeta", "LastMoveMeta"}, {"TurnDescription", "LastMoveDescription"}};

bool PassTurn(const Call& call, MatchRecord& match) {
    const Id player = call.caller.player;
    const bool isBotTurn = call.Flag("IsBotTurn") && match.isBotMatch;
    if (match.status != "InProgress" || match.active != (isBotTurn ? match.Opponent(player) : player)) return false;
    if (!TakeBoard(call, match, 1)) return false;
    ++match.turns;
    match.Move(call.Now());
    CopyTexts(call, match, turnTexts);
    if (isBotTurn) {
        ClearBotMove(match);
        match.more["LastBotMoveOn"] = call.Now();
        match.active = player;
    } else {
        const Id opponent = match.Opponent(player);
        match.active = opponent ? opponent : -1;
        if (match.isBotMatch) {
            CopyTexts(call, match,
                      {{"BotTurnData", "BotNextMoveRaw"},
                       {"BotNewMoveDescription", "BotNewMoveDescription"},
                       {"BotNextMovePNTitle", "BotNextMovePNTitle"},
                       {"BotNextMovePNBody", "BotNextMovePNBody"},
                       {"BotMatchCompletedText", "BotMatchCompletedText"}});
            match.more["BotNextMoveCompleted"] = call.Flag("BotNextMoveCompleted");
            match.more["BotActsOn"] = call.Now() + std::max(Id(0), call.Number("BotTurnDelay"));
            KeepBotLine(call, match);
        }
    }
    SetExpiry(match);
    PlanReminders(call, match);
    TellOpponent(call, match);
    return true;
}

bool CompleteMatch(const Call& call, MatchRecord& match) {
    const Id player = call.caller.player, told = call.Number("WinningPlayer");
    const Id winner = told < 0 && match.isBotMatch ? match.Opponent(player) : told;
    const bool isTheirTurn = match.active == player || match.isBotMatch;
    if (match.status != "InProgress" || !isTheirTurn || (winner != 0 && !match.HasPlayer(winner))) return false;
    if (!TakeBoard(call, match, 1)) return false;
    ++match.turns;
    match.Move(call.Now());
    CopyTexts(call, match, turnTexts);
    match.more["GameEndDescription"] = call.Text("CompleteDescription");
    if (match.isBotMatch) {
        ClearBotMove(match);
        ClearBotLine(match);
        AddLine(call, match, match.Opponent(player), call.Text("BotChatMessagePendingText"));
    }
    Finish(call, match, winner);
    TellOpponent(call, match);
    return true;
}

bool ConcedeMatch(const Call& call, MatchRecord& match) {
    if (match.IsComplete()) return false;
    const Id player = call.caller.player, opponent = match.Opponent(player), now = call.Now();
    const bool isAbandoned = match.turns < 2 && match.lastMove + abandonedAfter < now;
    const bool isTheirFault = opponent && match.active == opponent && (IsExpired(match, now) || isAbandoned);
    CopyTexts(call, match, turnTexts);
    Concede(call, match, isTheirFault ? opponent : player, isTheirFault);
    TellOpponent(call, match);
    return true;
}

bool UpdateMatchState(const Call& call, MatchRecord& match) {
    return match.status == "InProgress" && (match.active == call.caller.player || match.isBotMatch) &&
           TakeBoard(call, match, 0);
}

/// Whoever is just playing gets the time to end the turn.
bool ExtendMatch(const Call& call, MatchRecord& match) {
    if (match.IsComplete() || match.active != call.caller.player || match.expires == 0) return false;
    const Id wanted = match.expires + std::clamp(call.Number("ExtendBy"), Id(0), longestExtension);
    match.expires = std::min(wanted, match.lastMove + FindFormat(match.format)->expirySeconds + longestExtension);
    return true;
}

bool PostMessage(const Call& call, MatchRecord& match) {
    const bool isBot = call.Flag("PostASBot") && match.isBotMatch;
    if (isBot) ClearBotLine(match);
    AddLine(call, match, isBot ? match.Opponent(call.caller.player) : call.caller.player,
            call.Text("MessageContents").substr(0, 2000));
    TellOpponent(call, match);
    return true;
}

bool DepositStakes(const Call& call, MatchRecord& match) {
    const auto seat = std::ranges::find(match.seats, call.caller.player, &MatchRecord::Seat::player);
    const Id amount = call.Number("StakeDepositAmount");
    if (seat->deposit > 0 || amount <= 0 || match.stakes <= 0) return false;
    seat->deposit = amount;
    TellOpponent(call, match);
    return true;
}

Answer AnswerMatch(const Call& call, Id made) {
    const auto match = LoadMatch(call.Data(), made);
    if (!match) return Refuse(Refusal::UnknownMatch);
    return json::object{{"NewMatch", DescribeMatch(call.world, *match, call.caller.player)}};
}

Answer AnswerEnd(const Call& call, Id made) {
    Answer answer = AnswerMatch(call, made);
    if (answer) answer->emplace("MyState", DescribeParticipant(call, call.caller.player));
    return answer;
}

Answer AnswerNewMatch(const Call& call, Id made) {
    Answer answer = AnswerEnd(call, made);
    const Id opponent = LoadMatch(call.Data(), made)->Opponent(call.caller.player);
    if (answer && opponent) answer->emplace("Opponent", DescribeParticipant(call, opponent));
    return answer;
}

Action On(Step step, Answer (*answer)(const Call&, Id) = AnswerMatch) {
    return {Needs::Player, [step](const Call& call) { return ChangeMatch(call, step); }, answer};
}

Made Refresh(const Call& call) {
    ExpireMatches(call);
    return 0;
}

} // namespace

void ExpireMatches(const Call& call) {
    for (const Id id :
         call.Data().All<Id>("SELECT m.id FROM seat s JOIN match m ON m.id = s.match WHERE s.player = ? AND "
                             "m.status <> 'Complete' AND m.expires BETWEEN 1 AND ?",
                             call.caller.player, call.Now())) {
        auto match = LoadMatch(call.Data(), id);
        if (!match || !IsExpired(*match, call.Now())) continue;
        Concede(call, *match, match->active, true);
        SaveMatch(call.Data(), *match);
        TellOpponent(call, *match);
    }
}

json::object DescribeMatches(const Call& call) {
    json::object matches;
    std::set<Id> others;
    for (const Id id :
         call.Data().All<Id>("SELECT m.id FROM seat s JOIN match m ON m.id = s.match WHERE s.player = ? AND "
                             "s.hidden = 0 AND (m.status <> 'Complete' OR m.finished > ?)",
                             call.caller.player, call.Now() - finishedShown)) {
        const MatchRecord match = LoadMatch(call.Data(), id).value();
        matches[match.key] = DescribeMatch(call.world, match, call.caller.player);
        if (const Id opponent = match.Opponent(call.caller.player)) others.insert(opponent);
    }
    return {{"Formats", DescribeFormats()},
            {"MatchParticipant", DescribeParticipant(call, call.caller.player)},
            {"MatchData", std::move(matches)},
            {"PlayerProfiles", DescribePlayers(call.world, {others.begin(), others.end()})},
            {"ExpiryEnabled", true},
            {"ExpirySeconds", threeDays},
            {"ExpiryReminders", DescribeReminders()}};
}

std::optional<Blob> FindBoard(World& world, const Blob& named, bool isWriting) {
    if (isWriting) {
        const auto match = LoadMatch(world.data, named.owner);
        const Id writer = std::atoll(named.id.c_str());
        const bool isTheirTurn = match && (match->active == writer || match->isBotMatch);
        if (!isTheirTurn || match->IsComplete()) return {};
    }
    return Blob{named.owner, named.name, "board"};
}

void SendReminders(World& world) {
    const Id now = world.Now();
    for (const auto& [id, active, lastMove, remindAt, reminders] : world.data.All<Id, Id, Id, Id, std::string>(
             "SELECT id, active, last_move, remind_at, reminders FROM match WHERE remind_at BETWEEN 1 AND ? LIMIT 1000",
             now)) {
        Id next = 0;
        for (const json::value& entry : json::parse(reminders).as_array()) {
            const Id at = entry.is_object() ? lastMove + NumberOf(entry.get_object(), "Delay") : 0;
            if (at >= remindAt && at <= now)
                world.SendMail({{"Kind", "Push"},
                                {"To", active},
                                {"Title", TextOf(entry.get_object(), "Title")},
                                {"Text", TextOf(entry.get_object(), "Copy")}});
            if (at > now && (!next || at < next)) next = at;
        }
        world.data.Run("UPDATE match SET remind_at = ? WHERE id = ?", next, id);
    }
}

void AddMatchActions(Actions& actions) {
    actions["Social/Match/RefreshMatches"] = {
        Needs::Player, Refresh,
        [](const Call& call, Id) -> Answer { return json::object{{"MatchState", DescribeMatches(call)}}; }, true};
    actions["Social/Match/Register"] = {Needs::Player, {}, Fine};
    actions["Social/Match/FindMatch"] = {Needs::Player, FindMatch, AnswerNewMatch};
    actions["Social/Match/CreateCustomMatch"] = {Needs::Player, CreateCustomMatch, AnswerNewMatch};
    actions["Social/Match/ActivateBotMatch"] = {Needs::Player, ActivateBotMatch, AnswerNewMatch};
    actions["Social/Match/StartMatch"] = On(StartMatch);
    actions["Social/Match/PassTurn"] = On(PassTurn);
    actions["Social/Match/CompleteMatch"] = On(CompleteMatch, AnswerEnd);
    actions["Social/Match/ConcedeMatch"] = On(ConcedeMatch, AnswerEnd);
    actions["Social/Match/UpdateMatchState"] = On(UpdateMatchState);
    actions["Social/Match/ExtendMatch"] = On(ExtendMatch);
    actions["Social/Match/PostMessage"] = On(PostMessage);
    actions["Social/Match/DepositStakes"] = On(DepositStakes);
}

} // namespace backend
