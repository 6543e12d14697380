#pragma once

#include "app/net/StorageUrl.h"
#include "services/social/chat/ChatRecords.h"
#include "services/social/matches/MatchParts.h"

namespace client {

constexpr std::string_view MatchStatus_Init = "Init", MatchStatus_InProgress = "InProgress",
                           MatchStatus_Complete = "Complete";

/// A board as the service keeps it: a text until somebody looks at it, since most of a player's matches are only
/// listed. All copies of a match share it.
class KeptBoard {
public:
    KeptBoard(std::string serialized, std::string matchId)
        : matchId(std::move(matchId)), serialized(std::move(serialized)) {}
    explicit KeptBoard(const game::QuibbletGameState& state);

    /// A JSON text within a JSON text.
    const std::string& Serialized() const;
    /// Null when it cannot be read, which is logged once.
    const game::QuibbletGameState* State() const;

private:
    std::string matchId;
    mutable std::string serialized; ///< empty until it is asked for, of a board made here
    mutable std::shared_ptr<const game::QuibbletGameState> state;
    mutable bool isRead = false;
};

/// What the service keeps of the computer's next move until it is due.
struct PendingTurn {
    std::int64_t HappensOn = 0;
    std::string SerializedNewGameState; // JSON
    std::string BotNewMoveDescription, BotNextMovePNTitle, BotNextMovePNBody, BotMatchCompletedText;
    bool BotNextMoveCompleted = false; // it ends the match

    std::optional<game::QuibbletGameState> NewGameState() const;
};

/// A match as lists and boards see it, wherever it is kept.
struct Match {
    std::string UniqueId;
    std::string Level; // the id of its crossword
    std::string Status{MatchStatus_InProgress};
    std::string Difficulty;
    std::string Mode = "Practice"; // with the difficulty it says how long turns take
    std::string Source;            // the feature that started it
    std::string GameEndDescription;
    std::vector<std::int64_t> Players;
    std::int64_t MyPlayerId = 0;
    std::int64_t ActivePlayer = -1;
    std::int64_t LastMoveOn = 0; // Unix seconds, like all times here
    int TurnCount = 0;

    // --- The computer's part, for matches that live on the device.
    bool IsPractice = false;
    game::LocalMatchType LocalType = game::LocalMatchType::Practice;
    std::string OpponentName, OpponentIcon; // empty: the usual bot
    int BotDifficultyEtid = 0;

    // --- Matches of the service.
    std::string Locale, GameMeta, LastMoveMeta, QueueName, InvitationId;
    std::string RematchOf; // the match after which it was wanted
    std::int64_t CreatedBy = 0, CreatedOn = 0, FinishedOn = 0;
    std::int64_t ExpiresOn = 0; // also after it was given more time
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
    bool IsUnconfirmed = false;         // shown as it should become; the service has not answered yet
    bool StoreGameStateOnMatch = false; // else the board lies at the addresses above
    std::shared_ptr<const KeptBoard> Board;

    int StakesAmount = 0; // gems that each player pays in
    std::map<std::int64_t, std::int64_t> DepositedStakes;
    std::optional<MatchStakes> Stakes; // what each end would do to the ratings

    bool IsBotMatch = false; // the opponent is one of the service's computers
    std::int64_t BotActsOn = 0, LastBotMoveOn = 0, BotMatchChatSendTime = 0;
    std::string BotMatchChatText;
    std::optional<client::PendingTurn> PendingTurn;

    /// The rules of its kind come with it, or are among those that were told at the start.
    static std::optional<Match> Parse(const json::object& members, std::int64_t myPlayerId,
                                      const std::map<std::string, client::FormatConfiguration>& formats);

    bool IsComplete() const { return Status == MatchStatus_Complete; }
    /// And the service has said so: from then on its end can be counted.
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
    /// Against a person, not a computer of the device or the service.
    bool IsWithPerson() const { return !IsPractice && !IsBotMatch; }
    /// Whoever plays again finds the other one at the board at once: two people do, and both sides of a duel.
    bool IsRematchLive() const { return IsDuelMatch() || IsWithPerson(); }
    /// -1 while nobody has joined.
    std::int64_t OpponentId() const;
    std::string GetMatchLocale() const { return Locale.empty() ? "en-US" : Locale; }
    /// Given up before it really began, or over with its event: it counts for nobody.
    bool WasCancelled() const { return Conceded && (TurnCount < 2 || IsCalledOff); }
    bool WasDraw() const;
    bool HasWon() const;
    bool HasCurrentPlayerDepositedStakes() const;
    bool HasOpponentDepositedStakes() const;
    /// He would have to pay first: a stranger may ask him to.
    bool IsUnpaid() const { return IsStakesMatch() && !IsComplete() && !HasCurrentPlayerDepositedStakes(); }
    /// The event for which it is played; 0 for none.
    std::int64_t EventId() const;
    /// None while it goes on, and for matches without ratings.
    const MatchOutcome* GetOutcome(std::int64_t winningPlayer) const;
    /// What analytics call its kind.
    std::string ModeStatString() const;
    /// What winning it is called in the league.
    std::string GetLeagueActionKey() const;
    /// Negative once its time is over; the largest number for one that never ends by itself.
    int SecondsTillExpires(platform::Time now) const;
};

/// Whether an answer tells no less than what is known: they may arrive in another order than they were given.
bool IsAtLeastAsNew(const Match& answer, const Match& known);

} // namespace client
