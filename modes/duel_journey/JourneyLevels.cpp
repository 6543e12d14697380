#include "modes/duel_journey/JourneyLevels.h"

#include "content/KnownETs.h"
#include "ui/UIUtils.h"

namespace client {

namespace {

using DuelConfiguration = DuelJourneyConfiguration;
namespace KnownETs = game::KnownETs;

int PickBot(int level, const DuelConfiguration::LevelPlan& plan) {
    for (const auto& bot : plan.botDifficulties)
        if (bot.range.Covers(level)) return bot.botDifficultyEtid;
    return 0; // selects the default difficulty
}

std::string PickBoard(int level, const std::vector<DuelConfiguration::Board>& boards, game::RandomManager& random) {
    for (const auto& board : boards)
        if (board.range.Covers(level))
            if (const auto* picked = PickByChance(board.boardDifficulties, random)) return picked->difficulty;
    return "Easy";
}

} // namespace

std::vector<JourneyLevel> GenerateJourneyLevels(const DuelJourneyEvent& event,
                                                const DuelConfiguration::LevelRules& rules,
                                                const JourneyOpponents& opponents) {
    if (rules.levels.empty()) return {};
    game::RandomManager random(std::uint32_t(event.Id32()));
    const auto* picked = PickByChance(rules.levels, random);
    const DuelConfiguration::LevelPlan& plan = picked ? *picked : rules.levels.back();
    std::vector<JourneyLevel> levels(size_t(plan.numLevels));
    for (int number = 1; number <= plan.numLevels; ++number) {
        JourneyLevel& level = levels[size_t(number - 1)];
        const bool isBoss = number == plan.numLevels;
        level.botDifficultyEtid =
            isBoss && opponents.bossDifficultyEtid ? opponents.bossDifficultyEtid : PickBot(number, plan);
        level.boardDifficulty = PickBoard(number, rules.boards, random);
        if (isBoss) {
            level.opponentName = BossName(opponents.boss.name());
            level.opponentIcon = opponents.boss.bot_icon();
            continue;
        }
        if (opponents.names && !opponents.names->empty())
            level.opponentName = opponents.names->Get(random.RollExclusive(0, opponents.names->size()));
        if (!opponents.icons.empty())
            level.opponentIcon = opponents.icons[size_t(random.RollExclusive(0, int(opponents.icons.size())))];
    }
    return levels;
}

void MakeOpponentsHard(std::vector<JourneyLevel>& levels, bool endsVeryHard) {
    const auto hardCount = endsVeryHard ? std::lrint(float(levels.size()) * .7f) : long(levels.size());
    for (long i = 0; i < long(levels.size()); ++i)
        levels[size_t(i)].botDifficultyEtid =
            i < hardCount ? KnownETs::BotDifficultyHard : KnownETs::BotDifficultyVeryHard;
}

int ReviveCostOf(const DuelConfiguration& config, int levelsLeft) {
    for (const auto& cost : config.reviveCosts)
        if (cost.left.Covers(levelsLeft)) return cost.coinCost;
    return 10;
}

} // namespace client
