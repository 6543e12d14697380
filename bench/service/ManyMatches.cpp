// Measures a service that stores many players and a long history of matches.
#include "backend/Matches.h"
#include "backend/MatchRecord.h"
#include "bench/service/ServiceLoad.h"

namespace backend {

using namespace std::chrono_literals;

namespace {

/// Adds matches to the database: one per player for each day from `first` to `last`. Both count the days back from
/// today.
void AddDailyMatches(const std::filesystem::path& folder, std::span<const Account> players, Int first, Int last) {
    constexpr Int openDays = 2;
    const std::string board =
        json::serialize(json::value(R"({"history":[],"hints":")" + std::string(11'000, 'x') + "\"}"));
    Database data(folder / "service.db");
    const auto bots = data.All<Id>("SELECT id FROM player WHERE country = 'BOT'");
    for (Int daysAgo = first; daysAgo >= last; --daysAgo) {
        Database::Transaction transaction(data);
        for (std::size_t i = 0; i < players.size(); ++i) {
            const std::size_t other = (i + std::size_t(daysAgo % 40) + 1) % players.size();
            MatchRecord match;
            match.isBotMatch = i % 2 > 0;
            match.creator = match.activePlayer = players[i].id;
            match.seats = {{match.creator}, {match.isBotMatch ? bots[other % bots.size()] : players[other].id}};
            match.created = ServiceContext::DeviceNow() - daysAgo * day;
            match.lastMove = match.created + day / 2;
            match.status = "InProgress";
            match.format = "Default";
            match.turnCount = 20;
            match.board = board;
            match.reminders = R"([{"Delay":172800,"Copy":"It's your turn.","Title":"Your turn!"}])";
            match.remindAt = match.lastMove + 2 * day;
            match.expires = match.lastMove + 3 * day;
            if (daysAgo > openDays) {
                match.status = "Complete";
                match.finished = match.lastMove;
                match.remindAt = 0;
            }
            SaveMatch(data, match);
            // Marks the results of finished matches as seen by both players.
            if (match.IsComplete()) data.Run("UPDATE seat SET told = 1 WHERE match = ?", match.id);
        }
        transaction.Commit();
    }
}

/// Groups the accounts into teams of 20. Every fourth player requests help from the team.
void CreateTeams(const Process& service, std::span<const Account> accounts) {
    constexpr std::size_t members = 20;
    json::value team;
    for (std::size_t i = 0; i < accounts.size(); ++i) {
        auto connection = Reconnect(service, accounts.subspan(i, 1));
        ServiceClient& player = connection.front();
        if (i % members == 0)
            team = player.Ask("Social/Team/Create", {{"TeamName", fmt::format("Team {}", i)}, {"Emblem", "Emblem_01"}})
                       .at("NewTeam")
                       .at("TeamId");
        else
            player.Ask("Social/Team/Join", {{"TeamId", team}});
        if (i % 4 == 0) player.Ask("Social/Team/CreateRequest", {{"RequestType", "CoinRequest"}});
    }
}

/// Stores the ids of a day's requests, as the service does to detect repeated requests. The service deletes them when
/// they expire.
void AddRequestRecords(const std::filesystem::path& folder, int count) {
    Database data(folder / "service.db");
    Database::Transaction transaction(data);
    for (int i = 0; i < count; ++i)
        data.Run("INSERT INTO done (digest, made, at) VALUES (?, 0, ?)", RandomBytes(32),
                 ServiceContext::DeviceNow() - day + Int(i) * day / count);
    transaction.Commit();
}

/// Removes the database from the operating system's page cache, as happens on a busy computer.
void DropPageCache(const std::filesystem::path& folder) {
    for (const char* name : {"service.db", "service.db-wal"}) {
        const int file = open((folder / name).c_str(), O_RDONLY);
        if (file < 0) continue;
        fdatasync(file);
        posix_fadvise(file, 0, 0, POSIX_FADV_DONTNEED);
        close(file);
    }
}

double Gigabytes(const Process& service) {
    return double(std::filesystem::file_size(service.folder / "service.db")) / 1e9;
}

} // namespace

/// Measures how fast the service responds while it catches up on background work after an hour of downtime. The service
/// has 10,000 accounts and 200,000 matches.
void MeasureResponsesAfterDowntime(Process& service) {
    constexpr auto measuringTime = 2min;
    {
        const auto accounts = MakeAccounts(service, 10'000);
        CreateTeams(service, accounts);
        service.Kill();
        AddDailyMatches(service.folder, accounts, 20, 1);
        AddRequestRecords(service.folder, 500'000);
        Database(service.folder / "service.db").Run("UPDATE setting SET value = value - 3600 WHERE name = 'awake'");
    }
    DropPageCache(service.folder);
    const auto start = Clock::now();
    service.Start();
    ServiceClient player(service.address);
    const auto ask = [&] {
        const auto requestStart = Clock::now();
        player.Send("GET", "/Discover?Action=Discover&AppId=47");
        return SecondsSince(requestStart) * 1e3;
    };
    ask();
    fmt::print("{:.1f} GB: first response after {:.2f} s\n", Gigabytes(service), SecondsSince(start));
    std::fflush(stdout);
    std::vector<double> waits;
    for (int second = 0; Clock::now() - start < measuringTime; ++second) {
        if (second % 10 == 0) DropPageCache(service.folder);
        for (const double end = SecondsSince(start) + 1; SecondsSince(start) < end; std::this_thread::sleep_for(1ms))
            waits.push_back(ask());
    }
    std::ranges::sort(waits, std::greater());
    fmt::print("longest response times within {}: {:.0f} ms\n", measuringTime,
               fmt::join(waits | std::views::take(10), ", "));
}

/// Measures the service with 2,000 simultaneous players: without any matches, with the matches of some days, and with
/// those of a year, before and after old matches are cleared.
void MeasureYearOfMatches(Process& service) {
    constexpr int simultaneousPlayers = 2000;
    const auto accounts = MakeAccounts(service, 3000);
    const auto measure = [&](const char* label) {
        std::fflush(stdout);
        service.Kill();
        const auto start = Clock::now();
        service.Start();
        auto connected = Reconnect(service, std::span(accounts).first(simultaneousPlayers));
        connected.front().Ask("Social/Init");
        fmt::print("{}, {:.1f} GB: first response after {:.2f} s\n", label, Gigabytes(service), SecondsSince(start));
        std::list<ChatSocket> sockets;
        for (const ServiceClient& player : connected) sockets.emplace_back(service.address, player.playerToken);
        MeasureClientStarts(service, connected, 20s);
    };
    // Matches whose result the player has seen are listed for 7 days after their end. So 9 days cover all matches that
    // players see.
    constexpr Int recentDays = 9;
    measure("no matches");
    service.Kill();
    AddDailyMatches(service.folder, accounts, recentDays, 1);
    measure("the first days");
    service.Kill();
    AddDailyMatches(service.folder, accounts, 365, recentDays + 1);
    measure("a year of matches that were never cleared");
    service.Kill();
    const auto start = Clock::now();
    ServiceContext context({.folder = service.folder});
    for (Id lastId = 0; (lastId = ClearOldMatches(context, lastId));) {
    }
    fmt::print("clean-up finished after {:.0f} s of work\n", SecondsSince(start));
    measure("a year of matches");
}

} // namespace backend
