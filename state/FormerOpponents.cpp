#include "state/FormerOpponents.h"

#include <google/protobuf/io/coded_stream.h>

namespace game {

namespace {

namespace io = google::protobuf::io;

constexpr std::string_view feature = "opponents"; // the name under which `replaced_runs` stores the opponents
constexpr std::size_t maxOpponents = 5000;

/// An opponent and the serialized statistics of matches against them. Opponents are stored in the order in which they
/// were added.
struct ArchivedOpponent {
    std::int64_t id = 0;
    std::string stats;
};

/// Calls `visit` for each archived opponent until it returns false.
template <class Use> void ForEachArchived(const Player& player, Use visit) {
    const auto& runs = player.replaced_runs();
    const auto archive = std::ranges::find(runs, feature, &ReplacedRun::feature);
    if (archive == runs.end()) return;
    io::CodedInputStream in(reinterpret_cast<const std::uint8_t*>(archive->state().data()),
                            int(archive->state().size()));
    std::uint64_t id = 0;
    std::uint32_t size = 0;
    while (in.ReadVarint64(&id) && in.ReadVarint32(&size) && visit(std::int64_t(id), int(size), in)) {
    }
}

/// Computes the statistics that are not stored, such as lost games, from the stored ones.
void RestoreOmittedStats(VersusStats& stats) {
    PlayerStatistics &mine = *stats.mutable_my_stats(), &theirs = *stats.mutable_their_stats();
    for (auto [side, otherSide] : {std::pair(&mine, &theirs), std::pair(&theirs, &mine)}) {
        side->set_games_tied(mine.games_tied());
        side->set_games_lost(otherSide->games_won());
        side->set_games_played(side->games_won() + side->games_lost() + side->games_tied());
    }
}

std::string SerializeShownStats(const VersusStats& stats) {
    VersusStats shownStats;
    for (auto [from, to] : {std::pair(&stats.my_stats(), shownStats.mutable_my_stats()),
                            std::pair(&stats.their_stats(), shownStats.mutable_their_stats())}) {
        to->set_games_won(from->games_won());
        to->set_total_points_won(from->total_points_won());
        to->set_perfect_turns_submitted(from->perfect_turns_submitted());
        to->set_best_turn_to_date(from->best_turn_to_date());
        to->set_best_game_to_date(from->best_game_to_date());
    }
    shownStats.mutable_my_stats()->set_games_tied(stats.my_stats().games_tied());
    return shownStats.SerializeAsString();
}

void Write(Player& player, std::span<const ArchivedOpponent> opponents) {
    std::string bytes;
    for (const ArchivedOpponent& opponent : opponents) {
        std::array<std::uint8_t, 20> numbers{};
        auto* end = io::CodedOutputStream::WriteVarint64ToArray(std::uint64_t(opponent.id), numbers.data());
        end = io::CodedOutputStream::WriteVarint32ToArray(std::uint32_t(opponent.stats.size()), end);
        bytes.append(numbers.data(), end).append(opponent.stats);
    }
    auto& runs = *player.mutable_replaced_runs();
    const auto existing = std::ranges::find(runs, feature, &ReplacedRun::feature);
    ReplacedRun& archive = existing == runs.end() ? *runs.Add() : *existing;
    archive.set_feature(std::string(feature));
    archive.set_state(std::move(bytes));
}

std::vector<ArchivedOpponent> ReadAllExcept(const Player& player, std::int64_t excludedId = 0) {
    std::vector<ArchivedOpponent> opponents;
    ForEachArchived(player, [&](std::int64_t id, int size, io::CodedInputStream& in) {
        ArchivedOpponent opponent{id, {}};
        const bool isWhole = in.ReadString(&opponent.stats, size);
        if (isWhole && id != excludedId && !player.versus_stats().contains(id))
            opponents.push_back(std::move(opponent));
        return isWhole;
    });
    return opponents;
}

} // namespace

std::optional<VersusStats> FindArchivedOpponent(const Player& player, std::int64_t id) {
    std::optional<VersusStats> result;
    ForEachArchived(player, [&](std::int64_t opponentId, int size, io::CodedInputStream& in) {
        if (opponentId != id) return in.Skip(size);
        std::string stats;
        if (in.ReadString(&stats, size) && result.emplace().ParseFromString(stats)) RestoreOmittedStats(*result);
        return false;
    });
    return result;
}

void ArchiveOpponents(Player& player, const std::vector<std::int64_t>& ids) {
    if (ids.empty()) return;
    std::vector<ArchivedOpponent> opponents = ReadAllExcept(player);
    for (const std::int64_t id : ids) {
        opponents.push_back({id, SerializeShownStats(player.versus_stats().at(id))});
        player.mutable_versus_stats()->erase(id);
    }
    Write(player, std::span(opponents).last(std::min(opponents.size(), maxOpponents)));
}

void DeleteOpponent(Player& player, std::int64_t id) {
    player.mutable_match_friends()->erase(id);
    player.mutable_versus_stats()->erase(id);
    if (FindArchivedOpponent(player, id)) Write(player, ReadAllExcept(player, id));
}

} // namespace game
