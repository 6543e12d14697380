// Load tests of the players' service. `service-load start|turns|saves|chat|team|kill|evenings|many|year` runs one of
// them; `year` needs 14 GB of disk space.
#include "bench/service/ServiceLoad.h"

namespace backend {

using namespace std::chrono_literals;

namespace {

constexpr int clients = 200;

struct RequestStats {
    std::atomic<int> requests = 0, errors = 0;
    std::atomic<double> slowest = 0; ///< longest response time in milliseconds

    void Count(const json::object& answer) {
        ++requests;
        if (!FlagOf(answer, "Successful")) ++errors;
    }
    void UpdateSlowest(Clock::duration time) {
        const double milliseconds = std::chrono::duration<double, std::milli>(time).count();
        for (double longest = slowest;
             longest < milliseconds && !slowest.compare_exchange_weak(longest, milliseconds);) {
        }
    }
};

/// Starts a thread for each client, which calls `work` once. The function `hasTime` returns false when the time is up.
void RunAll(const std::function<void(int client, const std::function<bool()>& hasTime)>& work,
            std::chrono::seconds length, int count = clients) {
    const auto end = Clock::now() + length;
    std::vector<std::jthread> threads;
    for (int i = 0; i < count; ++i) threads.emplace_back([&, i] { work(i, [&] { return Clock::now() < end; }); });
}

void Report(std::string_view label, const RequestStats& stats, std::chrono::seconds length, double cpuSeconds) {
    const int requests = stats.requests;
    fmt::print("{}: {} requests per second, {} errors, {:.0f} us of the service's CPU time each", label,
               requests / length.count(), stats.errors.load(), cpuSeconds / requests * 1e6);
    fmt::print("{}\n",
               stats.slowest > 0 ? fmt::format(", the slowest answer after {:.0f} ms", stats.slowest.load()) : "");
}

std::deque<ServiceClient> SignInAll(const Process& service) {
    std::deque<ServiceClient> players;
    for (int i = 0; i < clients; ++i) players.emplace_back(service.address).SignIn();
    return players;
}

} // namespace

void MeasureClientStarts(const Process& service, std::deque<ServiceClient>& players, std::chrono::seconds length) {
    RequestStats stats;
    const double cpuBefore = service.CpuSeconds();
    RunAll(
        [&](int client, const auto& hasTime) {
            ServiceClient& player = players[std::size_t(client)];
            const json::object meta{{"ClientMeta", std::string(1500, 'x')}, {"Level", 3}, {"Language", "en-US"}};
            const json::object save{
                {"BlobName", "GameSave"}, {"BlobId", "PlayerState-11"}, {"Action", "Get"}, {"UrlRequestId", "1"}};
            const std::pair<const char*, json::object> requests[] = {
                {"Identity/RefreshAccount", {}},
                {"Storage/StorageSession", {{"ShouldCreate", true}}},
                {"Storage/GenerateSignedUrl", {{"RequestedUrls", json::array{save}}}},
                {"Social/Init", meta},
                {"Social/Match/RefreshMatches", {}},
                {"Social/ResolveProfiles", {{"PlayerIds", {101, 102, 103}}}},
                {"Social/UpdateMeta", meta}};
            while (hasTime()) {
                if (player.Send("GET", "/Discover?Action=Discover&AppId=47").status != 200) ++stats.errors;
                ++stats.requests;
                for (const auto& [action, body] : requests) {
                    const auto start = Clock::now();
                    stats.Count(player.Ask(action, body));
                    stats.UpdateSlowest(Clock::now() - start);
                }
            }
        },
        length, int(players.size()));
    Report(fmt::format("starts of {} players", players.size()), stats, length, service.CpuSeconds() - cpuBefore);
}

namespace {

void MeasureStartsOfAll(Process& service) {
    auto players = SignInAll(service);
    MeasureClientStarts(service, players, 5s);
}

std::string SerializedBoard(int turns) {
    json::array history(std::size_t(turns), json::object{{"playerId", "1"}});
    const json::object state{{"history", std::move(history)}, {"hints", std::string(25'000, 'x')}};
    return json::serialize(json::value(json::serialize(state)));
}

void MeasureTurns(Process& service) {
    auto players = SignInAll(service);
    RequestStats stats;
    const double cpuBefore = service.CpuSeconds();
    RunAll(
        [&](int client, const auto& hasTime) {
            // Each match has two clients, which alternate. The thread of the first client sends the turns of both.
            if (client % 2) return;
            ServiceClient* pair[] = {&players[std::size_t(client)], &players[std::size_t(client + 1)]};
            while (hasTime()) {
                const auto created =
                    pair[0]->Ask("Social/Match/CreateCustomMatch", {{"OpponentPlayerId", pair[1]->id}});
                const std::string match = TextOf(created.at("NewMatch").as_object(), "UniqueId");
                pair[0]->Ask(
                    "Social/Match/StartMatch",
                    {{"MatchId", match}, {"StoreGameStateOnMatch", true}, {"SerializedGameState", SerializedBoard(0)}});
                for (int turn = 1; turn < 20 && hasTime(); ++turn) {
                    const auto answer = pair[(turn + 1) % 2]->Ask(
                        "Social/Match/PassTurn", {{"MatchId", match}, {"SerializedGameState", SerializedBoard(turn)}});
                    stats.Count(answer);
                    if (NumberOf(answer.at("NewMatch").as_object(), "TurnCount") != turn) ++stats.errors;
                }
                pair[0]->Ask("Social/Match/ConcedeMatch", {{"MatchId", match}});
            }
        },
        5s);
    Report("turns", stats, 5s, service.CpuSeconds() - cpuBefore);
}

/// Measures the response times of one client while other clients upload the large saves of long-term players.
void MeasureSaves(Process& service) {
    constexpr std::size_t size = 8'800'000, saves = 100;
    ServiceClient measuredClient(service.address);
    measuredClient.SignIn();
    std::vector<double> waits;
    const auto ask = [&] {
        const auto start = Clock::now();
        measuredClient.Ask("Social/ResolveProfiles", {{"PlayerIds", {101}}});
        waits.push_back(std::chrono::duration<double, std::milli>(Clock::now() - start).count());
    };
    const auto report = [&](std::string_view label) {
        std::ranges::sort(waits);
        fmt::print("{}: median response time {:.1f} ms, 99th percentile {:.1f}, maximum {:.1f}\n", label,
                   waits[waits.size() / 2], waits[waits.size() * 99 / 100], waits.back());
        waits.clear();
    };
    for (int i = 0; i < 2000; ++i) ask();
    report("without saves");

    std::atomic<bool> isOver = false;
    double millisecondsPerSave = 0;
    std::jthread saving([&] {
        std::vector<std::string> addresses;
        std::deque<ServiceClient> players;
        for (int i = 0; i < 4; ++i) {
            players.emplace_back(service.address).SignIn();
            const json::object wanted{
                {"BlobName", "GameSave"}, {"BlobId", "PlayerState-11"}, {"Action", "Post"}, {"UrlRequestId", "1"}};
            const json::object urls =
                players.back().Ask("Storage/GenerateSignedUrl", {{"RequestedUrls", json::array{wanted}}});
            const std::string url(urls.at("Urls").at("0").at("FullUrl").as_string());
            addresses.push_back(url.substr(url.find("/Blob/")));
        }
        std::string save;
        while (save.size() < size) save += RandomBytes(1 << 16);
        const auto start = Clock::now();
        for (std::size_t i = 0; i < saves; ++i) {
            save[i * 1000] ^= 1;
            std::ranges::rotate(save, save.begin() + 1);
            if (players[i % 4].Send("PUT", addresses[i % 4], save).status != 200) fmt::print("a save was rejected\n");
        }
        millisecondsPerSave = std::chrono::duration<double, std::milli>(Clock::now() - start).count() / saves;
        isOver = true;
    });
    while (!isOver) ask();
    report(fmt::format("{} saves of {:.1f} MB", saves, size / 1e6));
    fmt::print("a save takes {:.0f} ms, the file {:.0f} MB\n", millisecondsPerSave,
               double(std::filesystem::file_size(service.folder / "service.db")) / 1e6);
}

void MeasureChat(Process& service) {
    constexpr int connections = 2000;
    const auto players = SignInAll(service);
    const double memoryBefore = service.Megabytes();
    std::list<ChatSocket> sockets;
    for (int i = 0; i < connections; ++i) {
        sockets.emplace_back(service.address, players[std::size_t(i) % clients].playerToken).Send("Ping", {});
        sockets.back().Await("Pong");
    }
    fmt::print("{} chat connections: {:.0f} MB, {:.0f} before\n", connections, service.Megabytes(), memoryBefore);
}

/// Measures the time until a chat message has reached all members of a team, while 2,000 connections are open.
void MeasureTeam(Process& service) {
    constexpr std::size_t connections = 2000, members = 25, messageCount = 100;
    auto players = SignInAll(service);
    const json::value team = players[0]
                                 .Ask("Social/Team/Create", {{"TeamName", "Wordsmiths"}, {"Emblem", "Emblem_01"}})
                                 .at("NewTeam")
                                 .at("TeamId");
    std::vector<std::unique_ptr<ChatSocket>> sockets;
    std::string room;
    for (std::size_t i = 0; i < connections; ++i) {
        ServiceClient& player = players[i % clients];
        sockets.push_back(std::make_unique<ChatSocket>(service.address, player.playerToken));
        if (i >= members) continue;
        if (i) player.Ask("Social/Team/Join", {{"TeamId", team}});
        const json::object membership = player.Ask("Social/Team/Refresh").at("ChatRoom").as_object();
        room = TextOf(membership, "RoomId");
        sockets.back()->Send("JoinRoom", membership);
        sockets.back()->Await("RoomJoinResult");
    }
    std::vector<double> waits;
    for (std::size_t message = 0; message < messageCount; ++message) {
        const std::string id = std::to_string(message);
        const auto start = Clock::now();
        sockets[message % members]->Send("PostUserMessage",
                                         {{"Room", room}, {"UniqueId", id}, {"Text", "Hello"}, {"Persist", true}});
        for (std::size_t member = 0; member < members; ++member)
            while (TextOf(sockets[member]->Await("NewMessage"), "UniqueId") != id) {
            }
        waits.push_back(std::chrono::duration<double, std::milli>(Clock::now() - start).count());
    }
    std::ranges::sort(waits);
    fmt::print("a message reaches {} members: {:.1f} ms, at most {:.1f} ms, with {} connections\n", members,
               waits[messageCount / 2], waits.back(), connections);
}

/// Kills the service repeatedly, and prints how many acknowledged writes were lost.
void MeasureKills(Process& service) {
    constexpr int kills = 200, writers = 16;
    std::deque<ServiceClient> players = SignInAll(service);
    std::vector<int> acknowledged(writers);
    int lost = 0, totalWrites = 0;
    for (int round = 0; round < kills; ++round) {
        std::vector<std::jthread> threads;
        for (int i = 0; i < writers; ++i)
            threads.emplace_back([&, i] {
                ServiceClient player(service.address);
                const ServiceClient& account = players[std::size_t(i)];
                player.accountToken = account.accountToken;
                player.playerToken = account.playerToken;
                try {
                    while (true) {
                        const int next = acknowledged[std::size_t(i)] + 1;
                        if (FlagOf(player.Ask("Social/UpdateMeta", {{"ProgressionScore", next}}), "Successful"))
                            acknowledged[std::size_t(i)] = next;
                    }
                } catch (const std::exception&) {
                } // the request failed, since the service was killed
            });
        std::this_thread::sleep_for(std::chrono::milliseconds(5 + round % 40));
        service.Kill();
        threads.clear();
        service.Start();
        for (int i = 0; i < writers; ++i) {
            ServiceClient reader(service.address);
            reader.accountToken = players[std::size_t(i)].accountToken;
            reader.playerToken = players[std::size_t(i)].playerToken;
            const Id id = players[std::size_t(i)].id;
            const auto profile =
                reader.Ask("Social/ResolveProfiles", {{"PlayerIds", {id}}}).at("Results").at(std::to_string(id));
            if (NumberOf(profile.as_object(), "ProgressionScore") < acknowledged[std::size_t(i)]) ++lost;
        }
    }
    for (const int count : acknowledged) totalWrites += count;
    fmt::print("killed {} times during {} acknowledged writes: {} lost\n", kills, totalWrites, lost);
}

} // namespace

} // namespace backend

int main(int count, char** arguments) {
    using namespace backend;
    using Measurements = std::map<std::string_view, void (*)(Process&)>;
    const Measurements quick = {{"start", MeasureStartsOfAll}, {"turns", MeasureTurns}, {"saves", MeasureSaves},
                                {"chat", MeasureChat},         {"team", MeasureTeam},   {"kill", MeasureKills}};
    Measurements measurements = {
        {"evenings", MeasureEvenings}, {"many", MeasureResponsesAfterDowntime}, {"year", MeasureYearOfMatches}};
    measurements.insert(quick.begin(), quick.end());
    if (count > 1 && !measurements.contains(arguments[1])) {
        fmt::print(stderr, "service-load [{}]\n", fmt::join(measurements | std::views::keys, "|"));
        return 2;
    }
    SetOpenFiles(RLIM_INFINITY);
    std::string folder = (std::filesystem::temp_directory_path() / "service-load-XXXXXX").string();
    if (!mkdtemp(folder.data())) return 1;
    for (const auto& [name, measure] : count < 2 ? quick : measurements)
        if (count < 2 || name == arguments[1]) {
            Process service(std::filesystem::path(folder) / name);
            measure(service);
        }
    std::filesystem::remove_all(folder);
}
