#pragma once

#include "content/KnownETs.h"
#include "content/TestTemplates.h"
#include "levels/SoloLevels.h"
#include "modes/solo/rules/SoloCommands.h"
#include "modes/solo/rules/SoloLetters.h"
#include "modes/solo/rules/SoloMonth.h"
#include "modes/solo/rules/SoloTime.h"
#include "platform/core/Dates.h"
#include "simulation/CommandRunner.h"
#include "state/experiments/ExperimentManager.h"
#include "state/PuzzleDates.h"
#include "state/Resources.h"

#include <gmock/gmock.h>

namespace game {

/// A fixture that plays this small board. Tests set the current time in `now`.
///
///       CUP↓
///  CAT→  C A T
///        U
///  PAN→  P A N
class SoloRulesTest : public testing::Test {
protected:
    static constexpr int C = 5, A = 6, T = 7, U = 9, P = 13, A2 = 14, N = 15;

    SoloRulesTest() {
        templates->Add(KnownETs::StarCurrency, "e_star", R"({"soloGameStarTuning": {"timeLimitsPerDifficulty":
            {"Easy": {"timeLimit3StarsSeconds": 60, "timeLimit2StarsSeconds": 120}}}})");
        templates->Add(KnownETs::FeatureSoloMode, "e_solo", R"({"soloMode": {"metaTuning": {
            "firstChestStarLimit": 10, "keepStreakCoinCosts": [{"streakLimit": 3, "coinCost": 10, "canW2e": true},
                                                               {"streakLimit": 9, "coinCost": 15}],
            "firstChestRewards": [{"grantType": "ResourceGrant", "grantSubjectId": 29179, "grantAmount": 1}],
            "oneStarRewards": [{"grantType": "ResourceGrant", "grantSubjectId": 29179, "grantAmount": 10}],
            "twoStarRewards": [{"grantType": "ResourceGrant", "grantSubjectId": 29179, "grantAmount": 100}],
            "threeStarRewards": [{"grantType": "ResourceGrant", "grantSubjectId": 29179, "grantAmount": 1000}]}}})");
        templates->Add(KnownETs::Coins, "e_coins", R"({"resource": {"storage": 1, "maxValue": 100000}})");
        AddSoloCommands(commands);
        InitializeExperiments(*player, "{}");
        SetMeta(2);
    }

    void SetMeta(int variant) { player->experiments->ReceiveTarnwickConfig({{"solo_meta", std::to_string(variant)}}); }
    static Time At(std::chrono::year_month_day date, std::chrono::seconds time = std::chrono::hours(12)) {
        return FromLocalTime(platform::StartOf(date) + time);
    }

    static SoloBoard NewBoard() {
        QuibbletGameState crossword;
        crossword.set_level_id("tiny");
        crossword.set_rows(3);
        crossword.set_cols(3);
        const auto add = [&](const char* answer, int row, bool isVertical) {
            auto& hint = *crossword.add_hints();
            hint.set_answer(answer);
            hint.set_hint(std::string("clue of ") + answer);
            hint.set_row(row);
            hint.set_is_vertical(isVertical);
        };
        add("cup", 0, true);
        add("pan", 2, false);
        add("cat", 0, false);
        return *ToSoloGame(crossword);
    }

    PlayerCommandResult Run(PlayerCommand command) {
        CommandStamps().Stamp(command, now);
        return RunCommand(commands, *player, command);
    }
    std::string Error(PlayerCommand command) { return Run(std::move(command)).error_message(); }
    SoloGameEnterLetterCommandResult Enter(int cell, std::string_view letter) {
        return Run(CreateSoloGameEnterLetterCommand(id, cell, letter, false)).solo_game_enter_letter_result();
    }
    /// Begins the day's board, and solves it after `time`.
    SoloGameEnterLetterCommandResult Solve(std::chrono::seconds time = std::chrono::seconds(30)) {
        Begin();
        Run(CreateSoloGameBeginTimerCommand(id));
        now += time;
        for (const auto& [cell, letter] : {std::pair(C, "c"), {A, "a"}, {T, "t"}, {U, "u"}, {P, "p"}, {A2, "a"}})
            Enter(cell, letter);
        return Enter(N, "n");
    }
    void Begin() { ASSERT_TRUE(Run(CreateSoloGamePlayCommand(id.day, "Easy", NewBoard())).successful()); }
    void GoTo(std::chrono::year_month_day date, std::chrono::seconds time = std::chrono::hours(12)) {
        now = At(date, time);
        id.day = DayNumberOf(platform::StartOf(date));
    }

    const SoloBoard& Board() const { return *FindSoloBoard(std::as_const(player->record), id); }
    const SoloGameMetaState& Meta() const { return player->record.solo_game_state().meta_state(); }
    int Coins() const { return GetCoins(*player, now); }

    const std::shared_ptr<client::TestTemplates> templates = std::make_shared<client::TestTemplates>();
    const std::shared_ptr<LivePlayer> player = std::make_shared<LivePlayer>(templates);
    CommandTable commands;
    SoloBoardId id{SoloBoard::Normal, 800};
    Time now = At(std::chrono::year(2024) / 3 / 11);
};

} // namespace game
