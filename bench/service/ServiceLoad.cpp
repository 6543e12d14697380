// How much the players' service bears: service-load [start|turns|chat|team|kill], all of them without a name. It starts
// a service of its own beside itself.
#include "backend/ChatSocket.h"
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

private:
    std::filesystem::path folder;
    pid_t child = 0;
};

struct Tally {
    std::atomic<int> requests = 0, errors = 0;

    void Count(const json::object& answer) {
        ++requests;
        if (!FlagOf(answer, "Successful")) ++errors;
    }
};

/// Each client on a thread of its own until the time is over.
void RunAll(const std::function<void(int client, const std::function<bool()>& goesOn)>& work,
            std::chrono::seconds length) {
    const auto end = Clock::now() + length;
    std::vector<std::jthread> threads;
    for (int i = 0; i < clients; ++i) threads.emplace_back([&, i] { work(i, [&] { return Clock::now() < end; }); });
}

void Report(std::string_view what, const Tally& tally, std::chrono::seconds length, double processor) {
    const int requests = tally.requests;
    fmt::print("{}: {} a second, {} errors, {:.0f} us of the service's processor each\n", what,
               requests / length.count(), tally.errors.load(), processor / requests * 1e6);
}

std::deque<ServiceClient> SignInAll(const Process& service) {
    std::deque<ServiceClient> players;
    for (int i = 0; i < clients; ++i) players.emplace_back(service.address).SignIn();
    return players;
}

void MeasureStart(Process& service) {
    auto players = SignInAll(service);
    Tally tally;
    const double before = service.ProcessorSeconds();
    RunAll(
        [&](int client, const auto& goesOn) {
            ServiceClient& player = players[std::size_t(client)];
            const json::object meta{{"ClientMeta", std::string(1500, 'x')}, {"Level", 3}, {"Language", "en-US"}};
            const json::object save{
                {"BlobName", "GameSave"}, {"BlobId", "PlayerState-11"}, {"Action", "Get"}, {"UrlRequestId", "1"}};
            while (goesOn()) {
                if (player.Send("GET", "/Discover?Action=Discover&AppId=47").status != 200) ++tally.errors;
                ++tally.requests;
                tally.Count(player.Ask("Identity/RefreshAccount"));
                tally.Count(player.Ask("Storage/StorageSession", {{"ShouldCreate", true}}));
                tally.Count(player.Ask("Storage/GenerateSignedUrl", {{"RequestedUrls", json::array{save}}}));
                tally.Count(player.Ask("Social/Init", meta));
                tally.Count(player.Ask("Social/Match/RefreshMatches"));
                tally.Count(player.Ask("Social/ResolveProfiles", {{"PlayerIds", {101, 102, 103}}}));
                tally.Count(player.Ask("Social/UpdateMeta", meta));
            }
        },
        5s);
    Report("requests at the start", tally, 5s, service.ProcessorSeconds() - before);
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

void MeasureChat(Process& service) {
    constexpr int connections = 2000;
    rlimit files{};
    getrlimit(RLIMIT_NOFILE, &files);
    files.rlim_cur = files.rlim_max;
    setrlimit(RLIMIT_NOFILE, &files);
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
    rlimit files{};
    getrlimit(RLIMIT_NOFILE, &files);
    files.rlim_cur = files.rlim_max;
    setrlimit(RLIMIT_NOFILE, &files);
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

} // namespace

int main(int count, char** arguments) {
    const std::map<std::string_view, void (*)(Process&)> measurements = {{"start", MeasureStart},
                                                                         {"turns", MeasureTurns},
                                                                         {"chat", MeasureChat},
                                                                         {"team", MeasureTeam},
                                                                         {"kill", MeasureKills}};
    if (count > 1 && !measurements.contains(arguments[1])) {
        fmt::print(stderr, "service-load [{}]\n", fmt::join(measurements | std::views::keys, "|"));
        return 2;
    }
    std::string folder = (std::filesystem::temp_directory_path() / "service-load-XXXXXX").string();
    if (!mkdtemp(folder.data())) return 1;
    for (const auto& [name, measure] : measurements)
        if (count < 2 || name == arguments[1]) {
            Process service(std::filesystem::path(folder) / name);
            measure(service);
        }
    std::filesystem::remove_all(folder);
}
