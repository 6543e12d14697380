#pragma once

#include "app/net/StorageUrl.h"
#include "services/social/chat/ChatRecords.h"
#include "services/social/matches/MatchParts.h"

namespace client {

constexpr std::string_view MatchStatus_Init = "Init", MatchStatus_InProgress = "InProgress",
                           MatchStatus_Complete = "Complete";

/// A board as the service stores it. It is only parsed when needed, since most matches are only listed. All copies of a
/// match share it.
class StoredBoard {
public:
    StoredBoard(std::string serialized, std::string matchId)
        : matchId(std::move(matchId)), serialized(std::move(serialized)) {}
    explicit StoredBoard(const game::QuibbletGameState& state);

    /// The board as the service stores it: JSON in a JSON string.
    const std::string& Serialized() const;
    /// Null if it is malformed, which is logged once.
    const game::QuibbletGameState* State() const;

private:
    std::string matchId;
    mutable std::string serialized; ///< for a board made here, empty until it is needed
    mutable std::shared_ptr<const game::QuibbletGameState> state;
    mutable bool isParsed = false;
};

/// A computer player's next move, which the service stores until it is due.
struct PendingTurn {
    std::int64_t HappensOn = 0;
    std::string SerializedNewGameState; // JSON
    std::string BotNewMoveDescription, BotNextMovePNTitle, BotNextMovePNBody, BotMatchCompletedText;
    bool BotNextMoveCompleted = false; // it ends the match

    std::optional<game::QuibbletGameState> NewGameState() const;
};

/// A match of the service, or one that is stored on the device.
struct Match {
    std::string UniqueId;
    std::string Level; // the id of its crossword
    std::string Status{MatchStatus_InProgress};
    std::string Difficulty;
    std::string Mode = "Practice"; // determines the time for turns, together with the difficulty
    std::string Source;            // the feature that started it
    std::string GameEndDescription;
    std::vector<std::int64_t> Players;
    std::int64_t MyPlayerId = 0;
    std::int64_t ActivePlayer = -1;
    std::int64_t LastMoveOn = 0; // Unix seconds, like all times here
    int TurnCount = 0;

    // --- Matches against the computer that are stored on the device.
    bool IsPractice = false;
    game::LocalMatchType LocalType = game::LocalMatchType::Practice;
    std::string OpponentName, OpponentIcon; // empty: the usual bot
    int BotDifficultyEtid = 0;

    // --- Matches of the service.
    std::string Locale, GameMeta, LastMoveMeta, QueueName, InvitationId;
    std::string RematchOf; // the match before this rematch
    std::int64_t CreatedBy = 0, CreatedOn = 0, FinishedOn = 0;
    std::int64_t ExpiresOn = 0; // includes any extension
    bool Conceded = false, IsCalledOff = false, TimedOut = false, CanBeExpired = false, IsActiveMatch = false,
         IsRematch = false, WasSilentInvite = false;
    std::int64_t ConcededBy = 0;
    std::vector<std::int64_t> WinningPlayers; // 0 is a draw
    std::string FormatName{"Default"};
    client::FormatConfiguration FormatConfiguration;
    std::optional<StorageUrl> ReadStorageURL, WriteStorageURL;
    std::optional<ChatRoomMembership> ChatRoom;
    std::vector<MatchUserMessage> ChatMessages;
    int MessageCount = 0;
    bool IsUnconfirmed = false;         // shows the expected state; the service has not answered yet
    bool StoreGameStateOnMatch = false; // the board comes with the match, otherwise from the URLs above
    std::shared_ptr<const StoredBoard> Board;

    int StakesAmount = 0; // gems that each player pays in
    std::map<std::int64_t, std::int64_t> DepositedStakes;
    std::optional<MatchStakes> Stakes; // how each possible result changes the ratings

    bool IsBotMatch = false; // the opponent is a computer player of the service
    std::int64_t BotActsOn = 0, LastBotMoveOn = 0, BotMatchChatSendTime = 0;
    std::string BotMatchChatText;
    std::optional<client::PendingTurn> PendingTurn;

    /// The format's rules come with the match, or are in `formats`.
    static std::optional<Match> Parse(const json::object& members, std::int64_t myPlayerId,
                                      const std::map<std::string, client::FormatConfiguration>& formats);

    bool IsComplete() const { return Status == MatchStatus_Complete; }
    /// Whether the service has confirmed the end, so that the result counts.
    bool HasEnded() const { return IsComplete() && !IsUnconfirmed; }
    bool IsInProgress() const { return Status == MatchStatus_InProgress; }
    /// Played alone: no turn of it is ever sent.
    bool IsMiniMatch() const { return IsPractice && Difficulty == "Mini"; }
    bool IsMyTurn() const { return ActivePlayer == MyPlayerId; }
    bool IsFastMatch() const { return FormatName == "Fast"; }
    bool IsFastBotsMatch() const { return FormatName == "FastBots"; }
    bool IsDuelMatch() const { return FormatName == "Duel"; }
    bool IsWackyMode() const { return FormatName.starts_with("Wacky"); }
    bool IsStakesMatch() const { return StakesAmount > 0; }
    bool IsClassicMatch() const;
    /// Whether the opponent is a person, not a computer player of the device or the service.
    bool IsWithPerson() const { return !IsPractice && !IsBotMatch; }
    /// Whether both play the rematch at once, as in a duel or with a person.
    bool IsRematchLive() const { return IsDuelMatch() || IsWithPerson(); }
    /// The opponent's id; -1 without one.
    std::int64_t OpponentId() const;
    std::string GetMatchLocale() const { return Locale.empty() ? "en-US" : Locale; }
    /// Whether the match does not count: it was conceded before both had played, or ended with its event.
    bool WasCancelled() const { return Conceded && (TurnCount < 2 || IsCalledOff); }
    bool WasDraw() const;
    bool HasWon() const;
    bool HasCurrentPlayerDepositedStakes() const;
    bool HasOpponentDepositedStakes() const;
    /// Whether the player still has to pay the stakes, such as after a stranger's challenge.
    bool IsUnpaid() const { return IsStakesMatch() && !IsComplete() && !HasCurrentPlayerDepositedStakes(); }
    /// The event for which it is played; 0 for none.
    std::int64_t EventId() const;
    /// How this result changes the ratings; null before the end, and for matches without ratings.
    const MatchOutcome* GetOutcome(std::int64_t winningPlayer) const;
    /// The type of match in analytics.
    std::string ModeStatString() const;
    /// The league's action for winning the match, such as "WinEasyMatch".
    std::string GetLeagueActionKey() const;
    /// Negative after the deadline; the largest number if there is none.
    int SecondsTillExpires(platform::Time now) const;
};

/// Whether an answer is at least as recent as the known state, as answers may arrive in another order.
bool IsAtLeastAsNew(const Match& answer, const Match& known);

} // namespace client
