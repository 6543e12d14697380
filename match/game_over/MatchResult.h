#pragma once

#include "match/rules/Match.h"
#include "platform/core/Task.h"

namespace client {

enum class MatchEnding { Won, Lost, Draw };

/// Whoever gives up has lost, whatever the scores say.
MatchEnding GetMatchOutcome(const Match& match, const game::QuibbletGamePlayer& me,
                            const game::QuibbletGamePlayer& opponent);
/// Nobody has won a match that was given up before it began.
MatchEnding GetOpponentMatchOutcome(MatchEnding mine, const Match& match);

// --- What a match brings. Nothing is given here.

/// Drawn by lot, until the player's record holds what he got.
int GetCoinsReward(const Match& match, const game::QuibbletGameState& state, MatchEnding outcome);
int GetCrownsReward(const Match& match, MatchEnding outcome);
/// Of a match for stakes.
int GetGemsReward(const Match& match, MatchEnding outcome);
int GetLeaguePointsReward(const Match& match, MatchEnding outcome);
/// With the booster that the player has now.
int WithLeagueBooster(int points);

bool IsDuelJourneyMatch(const Match& match);
/// Of a mode that keeps its own match on the device, such as the daily puzzle with a theme.
bool IsOfMode(const Match& match);
/// What the planner of ads knows such a match by; empty where a match has no rhythm of its own.
std::string InterstitialModeOf(const Match& match);

// --- How achievements name it.
std::string TypeForAchievements(const Match& match);
std::string OpponentForAchievements(const Match& match, std::int64_t opponentId);

/// How a match ended for the player: all that the screens at its end show.
struct MatchResult {
    /// None while somebody is missing in it.
    static std::optional<MatchResult> Of(const Match& match, const game::QuibbletGameState& state);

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

/// Into the player's record, once for each match, however often and by whom it is asked for. What achievements hear of
/// it follows. Answers the same result, or what the mode of the match has made of it.
platform::Errand<MatchResult> RecordMatchComplete(MatchResult result);

} // namespace client
