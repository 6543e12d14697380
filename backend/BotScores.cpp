#include "backend/BotScores.h"

#include "backend/Bots.h"

namespace backend {

namespace {

constexpr double pi = std::numbers::pi;
constexpr double pointsPerTurn = 14;

/// Converts a time into playing time, which hardly advances at night (UTC), when few people play.
double PlayingTime(Int time) { return double(time) - 0.9 * day / (2 * pi) * std::sin(2 * pi * double(time) / day); }

} // namespace

double PseudoRandom(std::string_view text) {
    std::uint64_t hash = 14695981039346656037u;
    for (const unsigned char letter : text) hash = (hash ^ letter) * 1099511628211u;
    hash ^= hash >> 32;
    hash *= 0x9E3779B97F4A7C15u;
    return double(hash >> 11) / double(1ull << 53);
}

Int BotScore(const Contest& contest, Id bot, Int now) {
    const std::string seed = fmt::format("{} {}", contest.name, bot);
    const double finalScore = double(contest.typicalScore) * std::pow(4, 2 * PseudoRandom(seed) - 1);
    const bool scoresPerGame = contest.pointsPerGame > 0;
    const double turns =
        std::max(1.0, std::round(finalScore / (scoresPerGame ? double(contest.pointsPerGame) : pointsPerTurn)));
    // Without this random offset, all bots would get their last points at the very end.
    const double turnOffset = PseudoRandom(seed + " ahead");
    const double length = std::max(1.0, PlayingTime(contest.ends) - PlayingTime(contest.starts));
    const double elapsedShare = std::clamp((PlayingTime(now) - PlayingTime(contest.starts)) / length, 0.0, 1.0);
    return Int(std::round(finalScore * std::min(turns, std::floor(elapsedShare * turns + turnOffset)) / turns));
}

std::vector<Standings::Entry> RankWithBots(const Contest& contest, std::vector<Standings::Entry> people,
                                           std::size_t minEntries, Int now) {
    auto& entries = people;
    if (contest.typicalScore > 0)
        for (const Id bot : CompetingBots()) {
            if (entries.size() >= minEntries) break;
            entries.push_back({bot, BotScore(contest, bot, now)});
        }
    std::ranges::sort(entries, [](const Standings::Entry& left, const Standings::Entry& right) {
        return std::tuple(-left.score, IsBot(left.player), left.player) <
               std::tuple(-right.score, IsBot(right.player), right.player);
    });
    return entries;
}

} // namespace backend
