#pragma once

#include "match/rules/Match.h"
#include "platform/core/Task.h"
#include "platform/scene/Component.h"
#include "platform/scene/Signal.h"

namespace client {

enum class MatchEnding { Won, Lost, Draw };

/// How a match ended for the player: all that the screens at its end show.
struct MatchResult {
    client::Match Match;
    std::string OpponentName;
    std::int64_t OpponentId = 0;
    MatchEnding Outcome = MatchEnding::Draw;
    game::MatchCompletionPerformance MyPerformance, OpponentPerformance;
    int Coins = 0, Crowns = 0, Gems = 0, LeaguePoints = 0;
    int UnboostedPoints = 0;              // of those for the league
    std::vector<game::Grant> ModeRewards; // what a mode of its own has paid for it
    int OpponentWinStreak = 0;            // before this match
    /// Nobody has noted it yet. From then on it is only looked at.
    bool IsFirstView = false;
    /// The first of all views has noted that the player has won all that he can in one day.
    bool IsAtCoinLimit = false;
};

/// What the player's turn was like.
struct TurnNews {
    client::Match Match;
    std::int64_t OpponentId = 0;
    int Points = 0, BonusCells = 0, SeasonalTiles = 0;
    std::vector<std::string> Letters;               // the right ones
    int WrongLetters = 0;                           // that were tried
    std::vector<game::QuibbletHint> Words;          // that they finished
    bool IsPerfect = false, CouldBePerfect = false; // all letters of a full tray were right
    std::vector<std::string> PowerUps;              // that were used: "hint"
    int Seconds = 0;                                // that he took
    bool IsCounted = true; // for achievements, events and gifts; not in a newcomer's first matches, nor in wacky ones
};

/// Where features hear of the player's turns and matches. Each is told once, after the match has kept them; nothing
/// that a feature does can change them or hold them up. A manager asks when it starts: `MatchNews::TurnTaken.Add(*this,
/// &PlayerMissions::OnTurnTaken);`
struct MatchNews {
    static inline platform::Signal<const TurnNews&> TurnTaken;
    /// He has seen what the turn brought, and the match goes on: now something may be said of it.
    static inline platform::Signal<const Match&> TurnShown;
    static inline platform::Signal<const MatchResult&> MatchOver;
    /// He sees how his match ended, and all that it counts for has been told.
    static inline platform::Signal<const MatchResult&> ResultShown;
    /// What each right letter is called in the player's league.
    static constexpr auto LetterInLeague = "PlayValidLetter";
    /// Each turn puts something into the player's piggy bank. Says whether that has filled it.
    static inline platform::Task<bool> (*FillPiggyBank)() = nullptr;
    /// What a feature adds to the celebration of a perfect turn, in that place on the board, such as a coin that falls
    /// into a piggy bank; so much faster as the turn is told. Ends with it.
    static inline platform::Task<void> (*CelebratePerfectTurn)(platform::Ref<platform::Node> place,
                                                               float speed) = nullptr;
    /// A match with somebody else must not run out before so many seconds; why goes to the service.
    static inline platform::Signal<const Match&, int, const std::string&> TimeNeeded;

    /// Modes that keep their own match on the device settle its end themselves, such as what it pays, each time that it
    /// is looked at. Answers what the screens at its end show.
    using Settlement = platform::Errand<MatchResult> (*)(MatchResult result);
    static inline std::map<game::LocalMatchType, Settlement> Settlements;
    /// Tells him what a survivor's round asks for, before its time runs; answers how long he has, in seconds.
    static inline platform::Task<int> (*BeginSurvivorRound)() = nullptr;
    /// A survivor's round is over, with so many right letters. Ends when the mode has led him on.
    static inline platform::Task<void> (*EndSurvivorRound)(bool hasSurvived, int rightLetters) = nullptr;

    /// A match of that kind is not left just so, such as one that would be lost: asks the player, and says whether he
    /// goes.
    using Farewell = platform::Task<bool> (*)(Match match);
    static inline std::map<game::LocalMatchType, Farewell> Farewells;
    /// To which screen a match of that kind leads back, by its id; without an id it is home.
    static inline std::map<game::LocalMatchType, std::string (*)()> WaysBack;
};

} // namespace client
