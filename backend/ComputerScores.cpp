#include "backend/ComputerScores.h"

#include "backend/Bots.h"

namespace backend {

namespace {

constexpr double pi = std::numbers::pi;
constexpr double pointsOfTurn = 14;

/// Maps time so that it hardly passes at night, when few people play.
double PlayingTime(Int time) { return double(time) - 0.9 * day / (2 * pi) * std::sin(2 * pi * double(time) / day); }

} // namespace

double Chance(std::string_view text) {
    std::uint64_t hash = 14695981039346656037u;
    for (const unsigned char letter : text) hash = (hash ^ letter) * 1099511628211u;
    hash ^= hash >> 32;
    hash *= 0x9E3779B97F4A7C15u;
    return double(hash >> 11) / double(1ull << 53);
}

Int ComputerScore(const Contest& contest, Id computer, Int now) {
    const std::string seed = fmt::format("{} {}", contest.name, computer);
    const double total = double(contest.typicalScore) * std::pow(4, 2 * Chance(seed) - 1);
    const bool isByGame = contest.pointsOfGame > 0;
    const double turns = std::max(1.0, std::round(total / (isByGame ? double(contest.pointsOfGame) : pointsOfTurn)));
    const double ahead = Chance(seed + " ahead"); // random, or all would get their last points at the end
    const double length = std::max(1.0, PlayingTime(contest.ends) - PlayingTime(contest.starts));
    const double done = std::clamp((PlayingTime(now) - PlayingTime(contest.starts)) / length, 0.0, 1.0);
    return Int(std::round(total * std::min(turns, std::floor(done * turns + ahead)) / turns));
}

std::vector<Standings::Entry> RankWithComputers(const Contest& contest, std::vector<Standings::Entry> people,
                                                std::size_t places, Int now) {
    auto& all = people;
    if (contest.typicalScore > 0)
        for (const Id computer : BotPlayers()) {
            if (all.size() >= places) break;
            all.push_back({computer, ComputerScore(contest, computer, now)});
        }
    std::ranges::sort(all, [](const Standings::Entry& left, const Standings::Entry& right) {
        return std::tuple(-left.score, IsBot(left.player), left.player) <
               std::tuple(-right.score, IsBot(right.player), right.player);
    });
    return all;
}

} // namespace backend
