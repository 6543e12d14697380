#include "match/flow/TurnEndHooks.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "levels/BoardGrid.h"
#include "match/records/MatchResult.h"
#include "match/rules/BoardThemes.h"
#include "match/turn/MatchModel.h"
#include "platform/core/Log.h"
#include "state/ET.h"
#include "state/FeatureHooks.h"
#include "state/Flags.h"
#include "state/PlayerStats.h"

#include <boost/algorithm/string/case_conv.hpp>

namespace client {

namespace {

const platform::Log hooksLog("client.QuibbletsGameboard");

bool IsVowel(const std::string& letter) {
    return letter.size() == 1 && std::string_view("aeiou").contains(boost::to_lower_copy(letter).front());
}

std::vector<game::ActionProperty> ActionProperties(const TurnSummary& turn, bool hasFilledPiggyBank) {
    std::vector<game::ActionProperty> values{
        {game::CorrectLetters, int(turn.Letters.size())},
        {game::CompletedWords, int(turn.Words.size())},
        {game::TurnPoints, turn.Points},
        {game::PerfectTurn, int(turn.IsPerfect)},
        {game::BounsTiles, turn.BonusCells},
        {game::SeasonalTilePlaced, turn.SeasonalTiles},
        {game::TurnDuration, turn.Seconds},
        {game::PiggyBankFilled, int(hasFilledPiggyBank)},
        {game::MatchDifficulty, boost::to_lower_copy(turn.Match.Difficulty)},
        {game::MatchType, TypeForAchievements(turn.Match)},
        {game::MatchOpponent, OpponentForAchievements(turn.Match, turn.OpponentId)}};
    for (const auto& word : turn.Words)
        values.push_back({game::CompletedWorLen, int(game::LettersOf(word.answer()).size())});
    values.push_back({game::CompletedPictureHints,
                      int(std::ranges::count_if(turn.Words, [](const auto& word) { return !word.icon().empty(); }))});
    values.push_back({game::PowerUpsUsed, int(turn.PowerUps.size())});
    for (const auto& powerUp : turn.PowerUps) values.push_back({game::PowerUps, powerUp});
    values.push_back({game::Vowels, int(std::ranges::count_if(turn.Letters, &IsVowel))});
    return values;
}

} // namespace

TurnSummary SummarizeTurn(const MatchModel& model, const game::ScoredTurn& scored, int heldLetters) {
    TurnSummary summary{.Match = model.Match(),
                        .OpponentId = model.OpponentId(),
                        .Points = scored.turn.total_score(),
                        .SeasonalTiles = FindSeason(model.Match()) ? scored.seasonalTiles : 0,
                        .WrongLetters = int(scored.wrongIndices.size()),
                        .IsPerfect = scored.isPerfect,
                        .CouldBePerfect = heldLetters == game::TraySize,
                        .Seconds = int(std::ceil(model.Turn().TimeTaken))};
    summary.IsCounted = !summary.Match.IsWackyMode() && GameState::Player &&
                        game::CountStartedMatches(*GameState::Player) > game::Newcomer::MatchesWithoutOtherFeatures;
    for (const auto& modifier : scored.turn.modifiers())
        summary.BonusCells += modifier.has_bonus() || modifier.has_multiplier();
    const game::BoardGrid grid(model.State());
    for (const auto& letter : scored.turn.letters_placed())
        if (const auto* cell = grid.Find({letter.tile_row(), letter.tile_col()}))
            summary.Letters.push_back(cell->letter);
    for (const auto& word : model.State().hints())
        if (std::ranges::count(scored.solvedHintIds, word.hint_id())) summary.Words.push_back(word);
    const auto& turn = model.Turn();
    if (turn.HasUsedTimeExtend) summary.PowerUps.push_back("time_extend");
    if (turn.HasUsedReveal) summary.PowerUps.push_back("hint");
    if (turn.HasUsedSwap) summary.PowerUps.push_back("swap");
    if (turn.HasUsedSuperSwap) summary.PowerUps.push_back("super_swap");
    return summary;
}

static platform::Task<void> UpdateLeague(int correctLetters) {
    game::FeatureHooks::LogLeagueAction(MatchHooks::CorrectLetterAction, correctLetters);
    co_return;
}

/// Updates the achievements after a turn. Fills the piggy bank first, because some achievements depend on it.
static platform::DetachedTask<void> UpdateAchievements(TurnSummary turn) {
    bool hasFilledPiggyBank = false;
    try {
        if (MatchHooks::FillPiggyBank && !turn.Match.IsWackyMode())
            hasFilledPiggyBank = co_await MatchHooks::FillPiggyBank();
    } catch (const std::exception& error) {
        hooksLog.Error("Failed to fill the piggy bank: {}", error.what());
    }
    if (!turn.IsCounted) co_return;
    co_await game::FeatureHooks::ScoreAchievements(game::SubmitTurn, ActionProperties(turn, hasFilledPiggyBank));
    if (turn.CouldBePerfect)
        co_await game::FeatureHooks::ScoreAchievements(game::PerfectTurnStreak,
                                                       {{game::PerfectTurn, int(turn.IsPerfect)}});
}

static void CountSeasonalTiles(const TurnSummary& turn) {
    const auto* season = turn.SeasonalTiles > 0 ? FindSeason(turn.Match) : nullptr;
    if (!season ||
        season->components().seasonal_achievement().event_type() != game::SeasonalAchievementEventType_Leaderboard)
        return;
    Stats::Count(StatsAction::seasonal_event_icons_claimed, {{StatsProp::entity_template_name, ET::GetName(*season)},
                                                             {StatsProp::num_seasonal_icons, turn.SeasonalTiles}});
}

void NotifyFeatures(const TurnSummary& turn) {
    MatchHooks::TurnTaken(turn);
    if (!turn.Match.IsWackyMode()) WrapErrors(UpdateLeague(int(turn.Letters.size())));
    CountSeasonalTiles(turn);
    WrapErrors(UpdateAchievements(turn));
}

} // namespace client
