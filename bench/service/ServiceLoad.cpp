// How much the players' service bears: service-load [start|turns|saves|chat|team|kill|year], all but the last without a
// name. It starts a service of its own beside itself. A year of matches takes 14 GB for some minutes.
#include "backend/ChatSocket.h"
#include "backend/Matches.h"
#include "backend/MatchRecord.h"
#include "backend/ServiceClient.h"

#include <csignal>
#include <fcntl.h>
#include <sched.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

namespace {

using namespace backend;
using namespace std::chrono_literals;
using Clock = std::chrono::steady_clock;

constexpr int clients = 200;

void SetOpenFiles(rlim_t wanted) {
    rlimit files{};
    getrlimit(RLIMIT_NOFILE, &files);
    files.rlim_cur = std::min(wanted, files.rlim_max);
    setrlimit(RLIMIT_NOFILE, &files);
}

/// The service as a process that can be killed, on one core.
class Process {
public:
    explicit Process(std::filesystem::path folder) : folder(std::move(folder)) { Start(); }
    ~Process() { Kill(); }

    void Start() {
        int ends[2];
        if (pipe(ends) != 0) throw std::runtime_error("no pipe");
        child = fork();
        if (child == 0) {
            cpu_set_t one;
            CPU_ZERO(&one);
            CPU_SET(0, &one);
            sched_setaffinity(0, sizeof one, &one);
            SetOpenFiles(1024); // as usual
            dup2(ends[1], STDOUT_FILENO);
            close(ends[0]);
            close(ends[1]);
            const auto program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "quibblets-service";
            const auto layouts = std::filesystem::canonical(program.parent_path() / "assets/UI"); // of the sources
            const std::string community = layouts.parent_path().parent_path() / "data/community";
            execl(program.c_str(), program.c_str(), "--data", folder.c_str(), "--community", community.c_str(),
                  nullptr);
            _exit(1);
        }
        close(ends[1]);
        char text[64];
        const ssize_t size = read(ends[0], text, sizeof text);
        close(ends[0]);
        if (size <= 1) throw std::runtime_error("the service does not start");
        address.assign(text, std::size_t(size - 1));
    }
    void Kill() {
        if (child > 0) {
            kill(child, SIGKILL);
            waitpid(child, nullptr, 0);
        }
        child = 0;
    }
    double ProcessorSeconds() const {
        std::ifstream file(fmt::format("/proc/{}/stat", child));
        std::string word;
        for (int i = 0; i < 13; ++i) file >> word;
        double user = 0, system = 0;
        file >> user >> system;
        return (user + system) / double(sysconf(_SC_CLK_TCK));
    }
    double Megabytes() const {
        std::ifstream file(fmt::format("/proc/{}/statm", child));
        double all = 0, resident = 0;
        file >> all >> resident;
        return resident * double(sysconf(_SC_PAGESIZE)) / (1 << 20);
    }

    std::string address;
    const std::filesystem::path folder;

private:
    pid_t child = 0;
};

struct Tally {
    std::atomic<int> requests = 0, errors = 0;
    std::atomic<double> slowest = 0; ///< in milliseconds

    void Count(const json::object& answer) {
        ++requests;
        if (!FlagOf(answer, "Successful")) ++errors;
    }
    void Took(Clock::duration time) {
        const double milliseconds = std::chrono::duration<double, std::milli>(time).count();
        for (double known = slowest; known < milliseconds && !slowest.compare_exchange_weak(known, milliseconds);) {
        }
    }
};

/// Each client on a thread of its own until the time is over.
void RunAll(const std::function<void(int client, const std::function<bool()>& goesOn)>& work,
            std::chrono::seconds length, int count = clients) {
    const auto end = Clock::now() + length;
    std::vector<std::jthread> threads;
    for (int i = 0; i < count; ++i) threads.emplace_back([&, i] { work(i, [&] { return Clock::now() < end; }); });
}

void Report(std::string_view what, const Tally& tally, std::chrono::seconds length, double processor) {
    const int requests = tally.requests;
    fmt::print("{}: {} requests a second, {} errors, {:.0f} us of the service's processor each", what,
               requests / length.count(), tally.errors.load(), processor / requests * 1e6);
    fmt::print("{}\n",
               tally.slowest > 0 ? fmt::format(", the slowest answer after {:.0f} ms", tally.slowest.load()) : "");
}

std::deque<ServiceClient> SignInAll(const Process& service) {
    std::deque<ServiceClient> players;
    for (int i = 0; i < clients; ++i) players.emplace_back(service.address).SignIn();
    return players;
}

/// Who has an account; nobody's line stays open.
struct Account {
    std::string accountToken, playerToken;
    Id id = 0;
};

std::vector<Account> MakeAccounts(const Process& service, int count) {
    std::vector<Account> accounts;
    for (int i = 0; i < count; ++i) {
        ServiceClient player(service.address);
        player.SignIn();
        accounts.push_back({player.accountToken, player.playerToken, player.id});
    }
    return accounts;
}

std::deque<ServiceClient> ComeBack(const Process& service, std::span<const Account> accounts) {
    std::deque<ServiceClient> players;
    for (const Account& account : accounts) {
        ServiceClient& player = players.emplace_back(service.address);
        player.accountToken = account.accountToken;
        player.playerToken = account.playerToken;
        player.id = account.id;
    }
    return players;
}

/// What a game asks when it starts, again and again.
void MeasureStarts(const Process& service, std::deque<ServiceClient>& players, std::chrono::seconds length) {
    Tally tally;
    const double before = service.ProcessorSeconds();
    RunAll(
        [&](int client, const auto& goesOn) {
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
            while (goesOn()) {
                if (player.Send("GET", "/Discover?Action=Discover&AppId=47").status != 200) ++tally.errors;
                ++tally.requests;
                for (const auto& [action, body] : requests) {
                    const auto asked = Clock::now();
                    tally.Count(player.Ask(action, body));
                    tally.Took(Clock::now() - asked);
                }
            }
        },
        length, int(players.size()));
    Report(fmt::format("starts of {} players", players.size()), tally, length, service.ProcessorSeconds() - before);
}

void MeasureStart(Process& service) {
    auto players = SignInAll(service);
    MeasureStarts(service, players, 5s);
}

std::string Board(int turns) {
    json::array history(std::size_t(turns), json::object{{"playerId", "1"}});
    const json::object state{{"history", std::move(history)}, {"hints", std::string(25'000, 'x')}};
    return json::serialize(json::value(json::serialize(state)));
}

void MeasureTurns(Process& service) {
    auto players = SignInAll(service);
    Tally tally;
    const double before = service.ProcessorSeconds();
    RunAll(
        [&](int client, const auto& goesOn) {
            if (client % 2) return; // plays on the other one's thread: turns follow each other
            ServiceClient* pair[] = {&players[std::size_t(client)], &players[std::size_t(client + 1)]};
            while (goesOn()) {
                const auto made = pair[0]->Ask("Social/Match/CreateCustomMatch", {{"OpponentPlayerId", pair[1]->id}});
                const std::string match = TextOf(made.at("NewMatch").as_object(), "UniqueId");
                pair[0]->Ask("Social/Match/StartMatch",
                             {{"MatchId", match}, {"StoreGameStateOnMatch", true}, {"SerializedGameState", Board(0)}});
                for (int turn = 1; turn < 20 && goesOn(); ++turn) {
                    const auto answer = pair[(turn + 1) % 2]->Ask(
                        "Social/Match/PassTurn", {{"MatchId", match}, {"SerializedGameState", Board(turn)}});
                    tally.Count(answer);
                    if (NumberOf(answer.at("NewMatch").as_object(), "TurnCount") != turn) ++tally.errors;
                }
                pair[0]->Ask("Social/Match/ConcedeMatch", {{"MatchId", match}});
            }
        },
        5s);
    Report("turns", tally, 5s, service.ProcessorSeconds() - before);
}

/// What somebody else waits for his answers while those who have played for years save, one after the other.
void MeasureSaves(Process& service) {
    constexpr std::size_t size = 8'800'000, saves = 100;
    ServiceClient other(service.address);
    other.SignIn();
    std::vector<double> took;
    const auto ask = [&] {
        const auto asked = Clock::now();
        other.Ask("Social/ResolveProfiles", {{"PlayerIds", {101}}});
        took.push_back(std::chrono::duration<double, std::milli>(Clock::now() - asked).count());
    };
    const auto report = [&](std::string_view when) {
        std::ranges::sort(took);
        fmt::print("{}: an answer after {:.1f} ms, one in a hundred after {:.1f}, the slowest after {:.1f}\n", when,
                   took[took.size() / 2], took[took.size() * 99 / 100], took.back());
        took.clear();
    };
    for (int i = 0; i < 2000; ++i) ask();
    report("nobody saves");

    std::atomic<bool> isOver = false;
    double each = 0;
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
            if (players[i % 4].Send("PUT", addresses[i % 4], save).status != 200) fmt::print("a save was refused\n");
        }
        each = std::chrono::duration<double, std::milli>(Clock::now() - start).count() / saves;
        isOver = true;
    });
    while (!isOver) ask();
    report(fmt::format("{} saves of {:.1f} MB", saves, size / 1e6));
    fmt::print("a save takes {:.0f} ms, the file {:.0f} MB\n", each,
               double(std::filesystem::file_size(service.folder / "service.db")) / 1e6);
}

void MeasureChat(Process& service) {
    constexpr int connections = 2000;
    const auto players = SignInAll(service);
    const double before = service.Megabytes();
    std::list<ChatSocket> sockets;
    for (int i = 0; i < connections; ++i) {
        sockets.emplace_back(service.address, players[std::size_t(i) % clients].playerToken).Send("Ping", {});
        sockets.back().Await("Pong");
    }
    fmt::print("{} chat connections: {:.0f} MB, {:.0f} before\n", connections, service.Megabytes(), before);
}

/// A line that somebody writes, until all of his team have it, while so many others are connected.
void MeasureTeam(Process& service) {
    constexpr std::size_t connections = 2000, members = 25, lines = 100;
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
    std::vector<double> took;
    for (std::size_t line = 0; line < lines; ++line) {
        const std::string id = std::to_string(line);
        const auto start = Clock::now();
        sockets[line % members]->Send("PostUserMessage",
                                      {{"Room", room}, {"UniqueId", id}, {"Text", "Hello"}, {"Persist", true}});
        for (std::size_t member = 0; member < members; ++member)
            while (TextOf(sockets[member]->Await("NewMessage"), "UniqueId") != id) {
            }
        took.push_back(std::chrono::duration<double, std::milli>(Clock::now() - start).count());
    }
    std::ranges::sort(took);
    fmt::print("a line reaches {} members: {:.1f} ms, at most {:.1f} ms, with {} connections\n", members,
               took[lines / 2], took.back(), connections);
}

/// Kills the service again and again while everybody writes. Whatever was answered must be there afterwards.
void MeasureKills(Process& service) {
    constexpr int kills = 200, writers = 16;
    std::deque<ServiceClient> players = SignInAll(service);
    std::vector<int> answered(writers);
    int lost = 0, written = 0;
    for (int round = 0; round < kills; ++round) {
        std::vector<std::jthread> threads;
        for (int i = 0; i < writers; ++i)
            threads.emplace_back([&, i] {
                ServiceClient player(service.address);
                const ServiceClient& known = players[std::size_t(i)];
                player.accountToken = known.accountToken;
                player.playerToken = known.playerToken;
                try {
                    while (true) {
                        const int next = answered[std::size_t(i)] + 1;
                        if (FlagOf(player.Ask("Social/UpdateMeta", {{"ProgressionScore", next}}), "Successful"))
                            answered[std::size_t(i)] = next;
                    }
                } catch (const std::exception&) {
                } // killed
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
            if (NumberOf(profile.as_object(), "ProgressionScore") < answered[std::size_t(i)]) ++lost;
        }
    }
    for (const int count : answered) written += count;
    fmt::print("killed {} times during {} answered writes: {} lost\n", kills, written, lost);
}

/// What a service that never forgot a match has of these days, the first of them so long ago, when each player began
/// one a day.
void PlayDaily(const std::filesystem::path& folder, std::span<const Account> players, Id first, Id last) {
    constexpr Id day = 24 * 60 * 60, stillOpen = 2;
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
            if (today > stillOpen) {
                match.status = "Complete";
                match.finished = match.lastMove;
            }
            SaveMatch(data, match);
            data.Run("UPDATE seat SET told = ? WHERE match = ?", match.finished, match.id);
        }
        change.Commit();
    }
}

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
        fmt::print("{}, {:.1f} GB: the first answer after {:.2f} s\n", when,
                   double(std::filesystem::file_size(service.folder / "service.db")) / 1e9,
                   std::chrono::duration<double>(Clock::now() - start).count());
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
    fmt::print("all were cleared in {:.0f} s of work\n", std::chrono::duration<double>(Clock::now() - start).count());
    measure("a year of matches");
}

} // namespace

int main(int count, char** arguments) {
    const std::map<std::string_view, void (*)(Process&)> measurements = {
        {"start", MeasureStart}, {"turns", MeasureTurns}, {"saves", MeasureSaves}, {"chat", MeasureChat},
        {"team", MeasureTeam},   {"kill", MeasureKills},  {"year", MeasureYear}};
    if (count > 1 && !measurements.contains(arguments[1])) {
        fmt::print(stderr, "service-load [{}]\n", fmt::join(measurements | std::views::keys, "|"));
        return 2;
    }
    SetOpenFiles(RLIM_INFINITY);
    std::string folder = (std::filesystem::temp_directory_path() / "service-load-XXXXXX").string();
    if (!mkdtemp(folder.data())) return 1;
    for (const auto& [name, measure] : measurements)
        if (count < 2 ? name != "year" : name == arguments[1]) {
            Process service(std::filesystem::path(folder) / name);
            measure(service);
        }
    std::filesystem::remove_all(folder);
}
