#pragma once

#include "match/rules/Match.h"
#include "platform/core/Task.h"
#include "platform/scene/Component.h"
#include "platform/scene/Signal.h"

namespace client {

enum class MatchEnding { Won, Lost, Draw };

/// How a match ended for the player, with everything that the result screens show.
struct MatchResult {
    client::Match Match;
    std::string OpponentName;
    std::int64_t OpponentId = 0;
    MatchEnding Outcome = MatchEnding::Draw;
    game::MatchCompletionPerformance MyPerformance, OpponentPerformance;
    int Coins = 0, Crowns = 0, Gems = 0, LeaguePoints = 0;
    int UnboostedPoints = 0;              // LeaguePoints without the booster
    std::vector<game::Grant> ModeRewards; // rewards that the match's game mode has already granted
    int OpponentWinStreak = 0;            // the opponent's win streak before this match
    /// Whether the player sees the final result for the first time. Only this view records the result.
    bool IsFirstView = false;
    /// Whether a won match pays no coins because the daily limit is reached. Only set for the first view.
    bool IsAtCoinLimit = false;
};

/// Summary of one turn of the player.
struct TurnSummary {
    client::Match Match;
    std::int64_t OpponentId = 0;
    int Points = 0, BonusCells = 0, SeasonalTiles = 0;
    std::vector<std::string> Letters;      // letters that were placed correctly
    int WrongLetters = 0;                  // letters that were tried in wrong cells
    std::vector<game::QuibbletHint> Words; // words that these letters completed
    /// `IsPerfect`: all letters of a full tray were right. `CouldBePerfect`: the tray was full.
    bool IsPerfect = false, CouldBePerfect = false;
    std::vector<std::string> PowerUps; // used in this turn, e.g. "hint"
    int Seconds = 0;                   // how long the turn took
    /// Whether the turn counts for achievements, events and gifts. False in a newcomer's first matches and in matches
    /// of a wacky mode.
    bool IsCounted = true;
};

/// Tells features about the player's turns and matches.
struct MatchHooks {
    static inline platform::Signal<const TurnSummary&> TurnTaken;
    /// Sent when the player has seen the turn's score and the match goes on. Features may now show messages.
    static inline platform::Signal<const Match&> TurnShown;
    static inline platform::Signal<const MatchResult&> MatchOver;
    /// Sent when the result of a match is shown. This can happen again when the player reopens the match.
    static inline platform::Signal<const MatchResult&> ResultShown;
    /// Name of the league action for placing a correct letter.
    static constexpr auto CorrectLetterAction = "PlayValidLetter";
    /// Adds the coins for one turn to the piggy bank. Returns whether this has filled the piggy bank.
    static inline platform::Task<bool> (*FillPiggyBank)() = nullptr;
    /// Plays an additional animation for a perfect turn at `place`, such as a coin that falls into a piggy bank.
    /// `speed` is the playback speed. Completes when the animation has ended.
    static inline platform::Task<void> (*CelebratePerfectTurn)(platform::Ref<platform::Node> place,
                                                               float speed) = nullptr;
    /// Sent when an online match must stay open for at least this number of seconds. The text tells the service the
    /// reason.
    static inline platform::Signal<const Match&, int, const std::string&> MoreTimeRequested;

    /// Function that records the end of a match and returns its result. It is called each time the result is shown, but
    /// must give the rewards only once.
    using Settlement = platform::DetachedTask<MatchResult> (*)(MatchResult result);
    static inline std::map<game::LocalMatchType, Settlement> Settlements;
    /// Shows the goal of a survivor round before the clock starts. Returns the time limit in seconds.
    static inline platform::Task<int> (*BeginSurvivorRound)() = nullptr;
    /// Ends a survivor round. Completes when the survivor mode has taken the player to its next screen.
    static inline platform::Task<void> (*EndSurvivorRound)(bool hasSurvived, int rightLetters) = nullptr;

    using LeaveConfirmation = platform::Task<bool> (*)(Match match);
    static inline std::map<game::LocalMatchType, LeaveConfirmation> LeaveConfirmations;
    /// Each function returns the id of the screen that follows a match of this type. An empty id stands for the home
    /// screen.
    static inline std::map<game::LocalMatchType, std::string (*)()> ScreensAfterMatch;
};

} // namespace client
