#pragma once

#include "match/rules/PracticeMatches.h"

namespace client {

/// A match as lists and boards see it, wherever it is kept.
struct Match {
    std::string UniqueId;
    std::string Level; // the id of its crossword
    std::string Status{game::MatchInProgress};
    std::string Difficulty;
    std::string Mode = "Practice";
    std::string Source; // the feature that started it
    std::string GameEndDescription;
    std::vector<std::int64_t> Players;
    std::int64_t ActivePlayer = -1;
    std::int64_t LastMoveOn = 0; // Unix seconds
    int TurnCount = 0;

    // --- With other players
    std::string FormatName = "Default"; // "Fast", "FastBots", "Duel" and others have rules of their own
    bool IsBotMatch = false;            // the opponent is one of the service's computers
    int StakesAmount = 0;               // gems that each of them puts in
    std::map<std::int64_t, std::int64_t> DepositedStakes;
    bool Conceded = false, TimedOut = false;
    std::int64_t ConcededBy = 0;

    // --- The computer's part, for matches that live on the device.
    bool IsPractice = false;
    game::LocalMatchType LocalType = game::LocalMatchType::Practice;
    std::string OpponentName, OpponentIcon; // empty: the usual bot
    int BotDifficultyEtid = 0;

    bool IsComplete() const { return Status == game::MatchComplete; }
    bool IsMiniMatch() const { return Difficulty == "Mini"; }
    /// Given up before both had played.
    bool WasCancelled() const { return Conceded && TurnCount < 2; }
    bool IsStakesMatch() const { return StakesAmount > 0; }
    bool IsFastMatch() const { return FormatName == "Fast" || FormatName == "FastBots"; }
    bool IsDuelMatch() const { return FormatName == "Duel"; }
    bool IsWackyMode() const { return FormatName.starts_with("Wacky"); }
    bool IsDuelJourneyMatch() const { return IsPractice && LocalType == game::LocalMatchType::DuelsJourney; }
    bool IsThemedDailyMatch() const { return IsPractice && LocalType == game::LocalMatchType::ThemedDaily; }
    bool IsSurvivorMatch() const { return IsPractice && LocalType == game::LocalMatchType::SurvivorMode; }
    /// With another player, and without any of these.
    bool IsClassicMatch() const {
        return !IsPractice && !IsStakesMatch() && !IsFastMatch() && !IsDuelMatch() && !IsWackyMode();
    }
    /// What winning it is called in a league.
    std::string GetLeagueActionKey() const;
};

/// Where the player goes after a match.
enum class MatchExit { Lobby, Rematch, NewMatch, NextMatch };

/// The record's board goes its own way: whoever changes it stores it with a command.
Match ToMatch(const game::PracticeMatch& record, std::int64_t currentPlayer);

} // namespace client
