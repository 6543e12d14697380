// The turns of a match. The service keeps their order; the clients decide what happens on the board.
#include "backend/Turns.h"

#include "backend/Events.h"
#include "backend/MatchSteps.h"
#include "backend/Names.h"

namespace backend {

namespace {

constexpr Int maxExtension = 10 * 60;
constexpr std::size_t maxRecentLevels = 40; // number of recent boards stored for each player

void ClearBotChatLine(MatchRecord& match) {
    match.clientMembers["BotMatchChatText"] = "";
    match.clientMembers["BotMatchChatSendTime"] = 0;
}

void PlanBotChatLine(const Call& call, MatchRecord& match) {
    match.clientMembers["BotMatchChatText"] = call.Text("BotChatMessagePendingText", maxChatText);
    match.clientMembers["BotMatchChatSendTime"] = call.Now() + DelayOf(call.body, "BotChatMessageSendDelay");
}

void AddRecentLevel(const Call& call, const std::string& level) {
    if (level.empty() || level.size() > 100) return;
    const auto storedLevels =
        call.Data().Find<std::string>("SELECT recent_levels FROM player WHERE id = ?", call.caller.player);
    json::array levels = ParseStoredJson(call.Data(), storedLevels.value()).as_array();
    levels.erase(std::remove(levels.begin(), levels.end(), json::value(level)), levels.end());
    levels.push_back(json::value(level));
    if (levels.size() > maxRecentLevels) levels.erase(levels.begin());
    call.Data().Run("UPDATE player SET recent_levels = ? WHERE id = ?", json::serialize(levels), call.caller.player);
}

/// A function that carries out a request on a match. Returns whether it has changed the match, which is then saved.
using Step = bool (*)(const Call& call, MatchRecord& match);

ChangeResult ChangeMatch(const Call& call, Step step) {
    auto match = FindMatchOf(call, call.Text("MatchId"));
    if (!match) return Refuse(Refusal::UnknownMatch);
    if (step(call, *match)) SaveMatch(call.Data(), *match);
    return match->id;
}

/// Stores the board of the request in the match. Returns false if the board is invalid or does not continue the stored
/// board, because a delayed request must not undo a turn.
bool AcceptBoard(const Call& call, MatchRecord& match, Int newTurns) {
    std::string board = call.Text("SerializedGameState", Limits::MaxBoardBytes);
    const auto turns = CountTurns(board);
    if (!turns || (*turns < 0) != (match.boardTurns < 0)) return false;
    // The request contains no board: the client uploads the boards of this match separately, to the match's URL.
    if (*turns < 0) return true;
    if (*turns != match.boardTurns + newTurns) return false;
    match.boardTurns = *turns;
    match.board = std::move(board);
    return true;
}

/// Whether the caller has paid the stakes. Always true without stakes, and against a computer player.
bool HasPaid(const Call& call, const MatchRecord& match) {
    const auto seat = std::ranges::find(match.seats, call.caller.player, &MatchRecord::Seat::player);
    return match.stakes <= 0 || match.isBotMatch || seat->deposit > 0;
}

bool StartMatch(const Call& call, MatchRecord& match) {
    if (match.status != "Init" || match.activePlayer != call.caller.player || !HasPaid(call, match)) return false;
    const bool isBoardStored = call.Flag("StoreGameStateOnMatch");
    std::string board = isBoardStored ? call.Text("SerializedGameState", Limits::MaxBoardBytes) : "";
    const auto turns = isBoardStored ? CountTurns(board) : std::optional<Int>(-1);
    if (!turns) return false;
    match.boardTurns = *turns;
    match.board = std::move(board);
    match.status = "InProgress";
    match.clientMembers["Level"] = call.Text("LevelId", maxChatText);
    for (const auto& [nameInRequest, storedText] :
         {std::pair("Difficulty", &match.difficulty), std::pair("Locale", &match.locale)})
        if (std::string text = call.Text(nameInRequest, maxOptionLength); !text.empty()) *storedText = std::move(text);
    if (std::string meta = call.Text("GameMeta", maxChatText); !meta.empty() && match.queue.empty())
        // Matches from a queue keep their "GameMeta", which may name the event that they belong to.
        match.clientMembers["GameMeta"] = std::move(meta);
    AddRecentLevel(call, call.Text("LevelId"));
    if (match.IsLive()) NotifyOpponent(call, match); // in a live match, the opponent joins right away
    return true;
}

constexpr TextNames turnTexts = {{"TurnMeta", "LastMoveMeta"}, {"TurnDescription", "LastMoveDescription"}};

bool PassTurn(const Call& call, MatchRecord& match) {
    const Id player = call.caller.player;
    const bool isBotTurn = call.Flag("IsBotTurn") && match.isBotMatch;
    if (match.status != "InProgress" || match.activePlayer != (isBotTurn ? match.Opponent(player) : player))
        return false;
    if (!HasPaid(call, match) || !AcceptBoard(call, match, 1)) return false;
    if (match.turnCount == 1 && !isBotTurn)
        AddRecentLevel(call, TextOf(match.clientMembers, "Level")); // the second player's first turn
    ++match.turnCount;
    match.UpdateLastMove(call.Now());
    CopyTexts(call, match, turnTexts);
    if (isBotTurn) {
        ClearBotMove(match);
        match.clientMembers["LastBotMoveOn"] = call.Now();
        match.activePlayer = player;
    } else {
        const Id opponent = match.Opponent(player);
        match.activePlayer = opponent ? opponent : -1;
        if (match.isBotMatch) {
            match.clientMembers["BotNextMoveRaw"] = call.Text("BotTurnData", Limits::MaxBoardBytes);
            CopyTexts(call, match,
                      {{"BotNewMoveDescription", "BotNewMoveDescription"},
                       {"BotNextMovePNTitle", "BotNextMovePNTitle"},
                       {"BotNextMovePNBody", "BotNextMovePNBody"},
                       {"BotMatchCompletedText", "BotMatchCompletedText"}});
            match.clientMembers["BotNextMoveCompleted"] = call.Flag("BotNextMoveCompleted");
            match.clientMembers["BotActsOn"] = call.Now() + DelayOf(call.body, "BotTurnDelay");
            PlanBotChatLine(call, match);
        }
    }
    SetExpiry(match);
    PlanReminders(call, match);
    NotifyOpponent(call, match);
    return true;
}

bool CompleteMatch(const Call& call, MatchRecord& match) {
    const Id player = call.caller.player, sentWinner = call.Number("WinningPlayer");
    const Id winner = sentWinner < 0 && match.isBotMatch ? match.Opponent(player) : sentWinner;
    const bool isPlayersTurn = match.activePlayer == player || match.isBotMatch;
    if (match.status != "InProgress" || !isPlayersTurn || (winner != 0 && !match.HasPlayer(winner))) return false;
    if (match.turnCount < 1 && !match.isBotMatch) return false; // the match cannot end before the opponent has moved
    if (!HasPaid(call, match) || !AcceptBoard(call, match, 1)) return false;
    ++match.turnCount;
    match.UpdateLastMove(call.Now());
    CopyTexts(call, match, turnTexts);
    match.clientMembers["GameEndDescription"] = call.Text("CompleteDescription", maxChatText);
    if (match.isBotMatch) {
        ClearBotChatLine(match);
        AddChatLine(call, match, match.Opponent(player), call.Text("BotChatMessagePendingText", maxChatText));
    }
    FinishMatch(call, match, winner);
    NotifyOpponent(call, match);
    return true;
}

/// Whether the match's event is over, so that a win no longer counts.
bool IsEventOver(const Call& call, const MatchRecord& match) {
    if (!FindFormat(match.format)->isEventFormat) return false;
    const json::value meta = ParseUntrustedJson(TextOf(match.clientMembers, "GameMeta"));
    return !meta.is_object() || !IsMatchEventRunning(call.context, ClampedNumberOf(meta.get_object(), "eventId"));
}

bool ConcedeMatch(const Call& call, MatchRecord& match) {
    if (match.IsComplete()) return false;
    if (call.Flag("IsEarlyConcede")) { // the client asks to end the match without a result
        if (IsEventOver(call, match)) {
            CancelMatch(call, match);
            NotifyOpponent(call, match);
            return true;
        }
        // In all other cases, a match can end without a result only before both players have moved.
        if (match.turnCount > 1) return false;
    }
    const Id player = call.caller.player, opponent = match.Opponent(player);
    const Int now = call.Now();
    const bool isAbandoned =
        match.turnCount < 2 && std::max(match.lastMove + Limits::AbandonAfterSeconds, match.expires) < now;
    const bool isOpponentsFault = opponent && match.activePlayer == opponent && (IsExpired(match, now) || isAbandoned);
    CopyTexts(call, match, turnTexts);
    Concede(call, match, isOpponentsFault ? opponent : player, isOpponentsFault);
    NotifyOpponent(call, match);
    return true;
}

bool UpdateMatchState(const Call& call, MatchRecord& match) {
    return match.status == "InProgress" && (match.activePlayer == call.caller.player || match.isBotMatch) &&
           AcceptBoard(call, match, 0);
}

/// Gives the caller more time for the current turn. In a live match, the first request of the invited player also
/// accepts the challenge.
bool ExtendMatch(const Call& call, MatchRecord& match) {
    const bool hasAccepted = match.IsLive() && match.creator != call.caller.player && AcceptChallenge(call, match);
    if (match.IsComplete() || match.activePlayer != call.caller.player || match.expires == 0) return hasAccepted;
    const Int requestedExpiry = match.expires + std::clamp(call.Number("ExtendBy"), Int(0), maxExtension);
    const Int latestExpiry = match.lastMove + FindFormat(match.format)->expirySeconds + maxExtension;
    // Never shortens the time: after a downtime of the service, `expires` may already be later than `latestExpiry`.
    match.expires = std::max(match.expires, std::min(requestedExpiry, latestExpiry));
    if (match.IsLive()) NotifyOpponent(call, match); // the opponent's client shows the remaining time
    return true;
}

/// Whether the player has sent too many chat lines in the last ten seconds. They are limited because each line makes
/// the opponent's client reload its matches.
bool ExceedsChatLimit(const Call& call, const MatchRecord& match, Id player) {
    constexpr Int maxLines = 10, rateWindow = 10;
    const json::value* lines = match.clientMembers.if_contains("ChatMessages");
    return lines && lines->is_array() && std::ranges::count_if(lines->get_array(), [&](const json::value& line) {
                                             return NumberOf(line.as_object(), "SentBy") == player &&
                                                    NumberOf(line.as_object(), "SentOn") > call.Now() - rateWindow;
                                         }) >= maxLines;
}

bool PostMessage(const Call& call, MatchRecord& match) {
    const bool isBot = call.Flag("PostASBot") && match.isBotMatch;
    const Id player = isBot ? match.Opponent(call.caller.player) : call.caller.player;
    if (ExceedsChatLimit(call, match, player)) return false;
    if (isBot) ClearBotChatLine(match);
    // Clients show these messages until they have joined the chat room, whose messages are censored, too.
    AddChatLine(call, match, player,
                Censor(call.Text("MessageContents", maxChatText), call.context.settings.community));
    NotifyOpponent(call, match);
    return true;
}

/// Records that the caller has paid the stakes. Refuses the payment once the match is over, because the clients have
/// then already shared out the deposits.
bool DepositStakes(const Call& call, MatchRecord& match) {
    const auto seat = std::ranges::find(match.seats, call.caller.player, &MatchRecord::Seat::player);
    const Int amount = call.Number("StakeDepositAmount");
    if (match.IsComplete() || seat->deposit > 0 || match.stakes <= 0 || amount != match.stakes) return false;
    seat->deposit = amount;
    NotifyOpponent(call, match);
    return true;
}

Action MatchAction(Step step, Answer (*answer)(const Call&, Id) = AnswerMatch) {
    return {Needs::Player, [step](const Call& call) { return ChangeMatch(call, step); }, answer};
}

} // namespace

void AddTurnActions(Actions& actions) {
    actions["Social/Match/StartMatch"] = MatchAction(StartMatch);
    actions["Social/Match/PassTurn"] = MatchAction(PassTurn);
    actions["Social/Match/CompleteMatch"] = MatchAction(CompleteMatch, AnswerEnd);
    actions["Social/Match/ConcedeMatch"] = MatchAction(ConcedeMatch, AnswerEnd);
    actions["Social/Match/UpdateMatchState"] = MatchAction(UpdateMatchState);
    actions["Social/Match/ExtendMatch"] = MatchAction(ExtendMatch);
    actions["Social/Match/PostMessage"] = MatchAction(PostMessage);
    actions["Social/Match/DepositStakes"] = MatchAction(DepositStakes);
}

} // namespace backend
