#pragma once

#include "app/net/StorageUrl.h"
#include "services/social/chat/ChatRecords.h"
#include "services/social/matches/MatchParts.h"

namespace client {

constexpr std::string_view MatchStatus_Init = "Init", MatchStatus_InProgress = "InProgress",
                           MatchStatus_Complete = "Complete";

/// The board of a match, either parsed or in the service's format. Converts it to the other form when that is first
/// needed.
class StoredBoard {
public:
    StoredBoard(std::string serialized, std::string matchId)
        : matchId(std::move(matchId)), serialized(std::move(serialized)) {}
    explicit StoredBoard(const game::QuibbletGameState& state);

    /// Returns the board in the service's format: JSON inside a JSON string.
    const std::string& Serialized() const;
    /// Returns the parsed board. If it is invalid, logs an error once and returns null.
    const game::QuibbletGameState* State() const;

private:
    std::string matchId;
    mutable std::string serialized; ///< the board as text; for a new board, empty until Serialized is called
    mutable std::shared_ptr<const game::QuibbletGameState> state;
    mutable bool isParsed = false;
};

/// A bot's next move. The service stores it until it is due.
struct PendingTurn {
    std::int64_t HappensOn = 0;
    std::string SerializedNewGameState; // the board after the move, as JSON
    std::string BotNewMoveDescription, BotNextMovePNTitle, BotNextMovePNBody, BotMatchCompletedText;
    bool BotNextMoveCompleted = false; // whether the move ends the match

    std::optional<game::QuibbletGameState> NewGameState() const;
};

/// A match. The service stores it, except for practice matches, which are stored on the device.
struct Match {
    std::string UniqueId;
    std::string Level; // id of the crossword
    std::string Status{MatchStatus_InProgress};
    std::string Difficulty;
    std::string Mode = "Practice"; // kind of match, such as "fast"; it determines the time limit for turns, for example
    std::string Source;            // the feature from which the match was started
    std::string GameEndDescription;
    std::vector<std::int64_t> Players;
    std::int64_t MyPlayerId = 0;
    std::int64_t ActivePlayer = -1;
    std::int64_t LastMoveOn = 0; // Unix time in seconds, like all times in this struct
    int TurnCount = 0;

    // --- For practice matches, which are stored on the device
    bool IsPractice = false;
    game::LocalMatchType LocalType = game::LocalMatchType::Practice;
    std::string OpponentName, OpponentIcon; // if empty, the opponent is the default bot
    int BotDifficultyEtid = 0;

    // --- For matches that the service stores
    std::string Locale, GameMeta, LastMoveMeta, QueueName, InvitationId;
    std::string RematchOf; // for a rematch: id of the previous match
    std::int64_t CreatedBy = 0, CreatedOn = 0, FinishedOn = 0;
    std::int64_t ExpiresOn = 0; // time at which the match expires, including any extension
    bool Conceded = false, IsCalledOff = false, TimedOut = false, CanBeExpired = false, IsRematch = false;
    bool IsActiveMatch = false;   // false while a challenge is waiting for the opponent's consent
    bool WasSilentInvite = false; // whether the match began with an accepted invitation
    std::int64_t ConcededBy = 0;
    std::vector<std::int64_t> WinningPlayers; // contains only 0 after a draw
    std::string FormatName{"Default"};
    client::FormatConfiguration FormatConfiguration;
    std::optional<StorageUrl> ReadStorageURL, WriteStorageURL;
    std::optional<ChatRoomMembership> ChatRoom;
    std::vector<MatchUserMessage> ChatMessages;
    int MessageCount = 0;
    /// Whether the match already shows the expected result of an action to which the service has not responded yet.
    bool IsUnconfirmed = false;
    /// Whether the board is part of the match. Otherwise it is loaded from `ReadStorageURL`.
    bool StoreGameStateOnMatch = false;
    std::shared_ptr<const StoredBoard> Board;

    int StakesAmount = 0; // number of gems that each player pays to take part
    std::map<std::int64_t, std::int64_t> DepositedStakes;
    std::optional<MatchStakes> Stakes; // how each possible result would change the players' ratings

    bool IsBotMatch = false; // whether the opponent is a bot of the service
    std::int64_t BotActsOn = 0, LastBotMoveOn = 0, BotMatchChatSendTime = 0;
    std::string BotMatchChatText;
    std::optional<client::PendingTurn> PendingTurn;

    /// Parses a match. If it does not contain the rules of its format, they are taken from `formats`.
    static std::optional<Match> Parse(const json::object& members, std::int64_t myPlayerId,
                                      const std::map<std::string, client::FormatConfiguration>& formats);

    bool IsComplete() const { return Status == MatchStatus_Complete; }
    /// Whether the match is over and the service has confirmed that, so that the result is final.
    bool HasEnded() const { return IsComplete() && !IsUnconfirmed; }
    bool IsInProgress() const { return Status == MatchStatus_InProgress; }
    /// Whether this is the small first match, which a new player plays without an opponent.
    bool IsMiniMatch() const { return IsPractice && Difficulty == "Mini"; }
    bool IsMyTurn() const { return ActivePlayer == MyPlayerId; }
    bool IsFastMatch() const { return FormatName == "Fast"; }
    bool IsFastBotsMatch() const { return FormatName == "FastBots"; }
    bool IsDuelMatch() const { return FormatName == "Duel"; }
    bool IsWackyMode() const { return FormatName.starts_with("Wacky"); }
    bool IsStakesMatch() const { return StakesAmount > 0; }
    bool IsClassicMatch() const;
    /// Whether the opponent is a person, not a bot.
    bool IsWithPerson() const { return !IsPractice && !IsBotMatch; }
    /// Whether the opponent may already be waiting at the new board when the player accepts a rematch.
    bool IsRematchLive() const { return IsDuelMatch() || IsWithPerson(); }
    /// Returns the opponent's id; -1 if there is no opponent.
    std::int64_t OpponentId() const;
    std::string GetMatchLocale() const { return Locale.empty() ? "en-US" : Locale; }
    /// Whether the match does not count, because it was conceded early or cancelled by the service.
    bool WasCancelled() const { return Conceded && (TurnCount < 2 || IsCalledOff); }
    bool WasDraw() const;
    bool HasWon() const;
    bool HasCurrentPlayerDepositedStakes() const;
    bool HasOpponentDepositedStakes() const;
    /// Whether the player still has to pay the stakes, for example after another player's challenge.
    bool IsUnpaid() const { return IsStakesMatch() && !IsComplete() && !HasCurrentPlayerDepositedStakes(); }
    /// Returns the id of the event to which the match belongs; 0 if there is none.
    std::int64_t EventId() const;
    /// Returns how the players' ratings change if `winningPlayer` has won; pass 0 for a draw. Returns null for matches
    /// that have no ratings, were cancelled or are not over yet.
    const MatchOutcome* GetOutcome(std::int64_t winningPlayer) const;
    /// Returns the name that analytics uses for this type of match.
    std::string ModeStatString() const;
    /// Returns the name of the league's scoring action for winning the match, such as "WinEasyMatch".
    std::string GetLeagueActionKey() const;
    /// Returns the seconds until the match expires: a negative number after it has expired, and the largest int if it
    /// does not expire.
    int SecondsTillExpires(platform::Time now) const;
};

/// Whether `received` is at least as recent as `known`. Responses can arrive out of order, so check this before
/// replacing a match.
bool IsAtLeastAsNew(const Match& received, const Match& known);

} // namespace client
