// A service for which many have played for long.
#include "backend/ChatSocket.h"
#include "backend/Matches.h"
#include "backend/MatchRecord.h"
#include "bench/service/ServiceLoad.h"

namespace backend {

using namespace std::chrono_literals;

namespace {

/// What a service that never forgot a match has of these days, the first of them so long ago, when each player began
/// one a day.
void PlayDaily(const std::filesystem::path& folder, std::span<const Account> players, Id first, Id last) {
    constexpr Id stillOpen = 2;
    const std::string board =
        json::serialize(json::value(R"({"history":[],"hints":")" + std::string(11'000, 'x') + "\"}"));
    Database data(folder / "service.db");
    const auto computers = data.All<Id>("SELECT id FROM player WHERE country = 'BOT'");
    for (Id today = first; today >= last; --today) {
        Database::Transaction change(data);
        for (std::size_t i = 0; i < players.size(); ++i) {
            const std::size_t other = (i + std::size_t(today % 40) + 1) % players.size();
            MatchRecord match;
            match.isBotMatch = i % 2 > 0;
            match.creator = match.active = players[i].id;
            match.seats = {{match.creator},
                           {match.isBotMatch ? computers[other % computers.size()] : players[other].id}};
            match.created = World::DeviceNow() - today * day;
            match.lastMove = match.created + day / 2;
            match.status = "InProgress";
            match.format = "Default";
            match.turns = 20;
            match.board = board;
            match.reminders = R"([{"Delay":172800,"Copy":"It's your turn.","Title":"Your turn!"}])";
            match.remindAt = match.lastMove + 2 * day;
            match.expires = match.lastMove + 3 * day;
            if (today > stillOpen) {
                match.status = "Complete";
                match.finished = match.lastMove;
                match.remindAt = 0;
            }
            SaveMatch(data, match);
            if (match.IsComplete()) data.Run("UPDATE seat SET told = 1 WHERE match = ?", match.id); // all have seen it
        }
        change.Commit();
    }
}

double Gigabytes(const Process& service) {
    return double(std::filesystem::file_size(service.folder / "service.db")) / 1e9;
}

} // namespace

/// With 2,000 players at once, of 3,000 who have an account.
void MeasureYear(Process& service) {
    constexpr int atOnce = 2000;
    const auto accounts = MakeAccounts(service, 3000);
    const auto measure = [&](const char* when) {
        std::fflush(stdout);
        service.Kill();
        const auto start = Clock::now();
        service.Start();
        auto there = ComeBack(service, std::span(accounts).first(atOnce));
        there.front().Ask("Social/Init");
        fmt::print("{}, {:.1f} GB: the first answer after {:.2f} s\n", when, Gigabytes(service), SecondsSince(start));
        std::list<ChatSocket> sockets;
        for (const ServiceClient& player : there) sockets.emplace_back(service.address, player.playerToken);
        MeasureStarts(service, there, 20s);
    };
    constexpr Id seen = 9; // what a player still sees of his last days costs the same whatever was before
    measure("no matches");
    service.Kill();
    PlayDaily(service.folder, accounts, seen, 1);
    measure("the first days");
    service.Kill();
    PlayDaily(service.folder, accounts, 365, seen + 1);
    measure("a year of matches that were never cleared");
    service.Kill();
    const auto start = Clock::now();
    World world({.folder = service.folder});
    for (Id last = 0; (last = ClearOldMatches(world, last));) {
    }
    fmt::print("all were cleared in {:.0f} s of work\n", SecondsSince(start));
    measure("a year of matches");
}

} // namespace backend
