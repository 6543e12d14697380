#include "state/FormerOpponents.h"

#include <google/protobuf/io/coded_stream.h>

namespace game {

namespace {

namespace io = google::protobuf::io;

constexpr std::string_view feature = "opponents"; // the key in replaced_runs
constexpr std::size_t maxOpponents = 5000;

/// An opponent with the serialized statistics. The list is in the order in which opponents were added.
struct Former {
    std::int64_t id = 0;
    std::string stats;
};

/// Calls `use` with each opponent's id, the size of the statistics and the stream at their start, until it returns
/// false.
template <class Use> void ForEachAside(const Player& player, Use use) {
    const auto& runs = player.replaced_runs();
    const auto aside = std::ranges::find(runs, feature, &ReplacedRun::feature);
    if (aside == runs.end()) return;
    io::CodedInputStream in(reinterpret_cast<const std::uint8_t*>(aside->state().data()), int(aside->state().size()));
    std::uint64_t id = 0;
    std::uint32_t size = 0;
    while (in.ReadVarint64(&id) && in.ReadVarint32(&size) && use(std::int64_t(id), int(size), in)) {
    }
}

/// Restores the numbers that Shorten leaves out: each side has lost the matches that the other has won, and both have
/// played equally many.
void FillIn(VersusStats& stats) {
    PlayerStatistics &mine = *stats.mutable_my_stats(), &theirs = *stats.mutable_their_stats();
    for (auto [one, other] : {std::pair(&mine, &theirs), std::pair(&theirs, &mine)}) {
        one->set_games_tied(mine.games_tied());
        one->set_games_lost(other->games_won());
        one->set_games_played(one->games_won() + one->games_lost() + one->games_tied());
    }
}

std::string Shorten(const VersusStats& stats) {
    VersusStats shown;
    for (auto [from, to] : {std::pair(&stats.my_stats(), shown.mutable_my_stats()),
                            std::pair(&stats.their_stats(), shown.mutable_their_stats())}) {
        to->set_games_won(from->games_won());
        to->set_total_points_won(from->total_points_won());
        to->set_perfect_turns_submitted(from->perfect_turns_submitted());
        to->set_best_turn_to_date(from->best_turn_to_date());
        to->set_best_game_to_date(from->best_game_to_date());
    }
    shown.mutable_my_stats()->set_games_tied(stats.my_stats().games_tied());
    return shown.SerializeAsString();
}

void Write(Player& player, std::span<const Former> all) {
    std::string bytes;
    for (const Former& one : all) {
        std::array<std::uint8_t, 20> numbers{};
        auto* end = io::CodedOutputStream::WriteVarint64ToArray(std::uint64_t(one.id), numbers.data());
        end = io::CodedOutputStream::WriteVarint32ToArray(std::uint32_t(one.stats.size()), end);
        bytes.append(numbers.data(), end).append(one.stats);
    }
    auto& runs = *player.mutable_replaced_runs();
    const auto known = std::ranges::find(runs, feature, &ReplacedRun::feature);
    ReplacedRun& aside = known == runs.end() ? *runs.Add() : *known;
    aside.set_feature(std::string(feature));
    aside.set_state(std::move(bytes));
}

std::vector<Former> ReadAllBut(const Player& player, std::int64_t forgotten = 0) {
    std::vector<Former> all;
    ForEachAside(player, [&](std::int64_t id, int size, io::CodedInputStream& in) {
        Former one{id, {}};
        const bool isWhole = in.ReadString(&one.stats, size);
        if (isWhole && id != forgotten && !player.versus_stats().contains(id)) all.push_back(std::move(one));
        return isWhole;
    });
    return all;
}

} // namespace

std::optional<VersusStats> FindFormerOpponent(const Player& player, std::int64_t id) {
    std::optional<VersusStats> found;
    ForEachAside(player, [&](std::int64_t one, int size, io::CodedInputStream& in) {
        if (one != id) return in.Skip(size);
        std::string stats;
        if (in.ReadString(&stats, size) && found.emplace().ParseFromString(stats)) FillIn(*found);
        return false;
    });
    return found;
}

void ArchiveOpponents(Player& player, const std::vector<std::int64_t>& ids) {
    if (ids.empty()) return;
    std::vector<Former> all = ReadAllBut(player);
    for (const std::int64_t id : ids) {
        all.push_back({id, Shorten(player.versus_stats().at(id))});
        player.mutable_versus_stats()->erase(id);
    }
    Write(player, std::span(all).last(std::min(all.size(), maxOpponents)));
}

void ForgetOpponent(Player& player, std::int64_t id) {
    player.mutable_match_friends()->erase(id);
    player.mutable_versus_stats()->erase(id);
    if (FindFormerOpponent(player, id)) Write(player, ReadAllBut(player, id));
}

} // namespace game
