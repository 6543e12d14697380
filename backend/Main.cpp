// Runs the game's service as a separate program.
#include "backend/Community.h"
#include "backend/Server.h"

#include <boost/asio/ip/tcp.hpp>

#include <fcntl.h>
#include <malloc.h>
#include <sys/file.h>
#include <sys/resource.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

namespace {

constexpr const char* usage = R"(quibblets-service [options]

Serves the game's players on this machine:
  --data FOLDER       keeps accounts, saves and matches there instead of in the user's own folder
  --port PORT         listens there instead of at any free port
  --public HOST[:PORT]
                      players elsewhere reach it under this name, through a web server with a certificate: see
                      docs/hosting.md
  --discovery FILE    the game's configuration for clients, as JSON
  --codes FILE        promotion codes and their rewards, such as {"HELLO": "e_resource_coin,5"}
  --community FOLDER  rules and rewards of leagues, events and teams
  --levels FOLDER     boards for clients that request one
  --rewarded FILE     partners' offers, and how they are paid out
  --secrets FILE      secrets shared with the game, which sign requests and rewards
  --content FOLDER    files that clients may download
  --background        prints the address and runs in the background, until a minute after the last client has left. If a
                      service already runs for that folder, only prints its address
  --trial             lets tests set the clock, make actions fail and sign in as anybody
)";

struct Options {
    backend::Settings settings;
    backend::Server::Options server;
    unsigned short previousPort = 0;
    bool isBackground = false, isHelp = false;
};

std::filesystem::path DefaultFolder() {
    const char *data = std::getenv("XDG_DATA_HOME"), *home = std::getenv("HOME");
    const std::filesystem::path base = data && *data ? data : fmt::format("{}/.local/share", home ? home : ".");
    return base / "quibblets" / "backend";
}

Options ParseOptions(std::span<char*> arguments) {
    Options options;
    options.settings.folder = DefaultFolder();
    const std::map<std::string_view, std::function<void(const char*)>> optionsWithValue = {
        {"--data", [&](const char* value) { options.settings.folder = value; }},
        {"--port", [&](const char* value) { options.server.port = static_cast<unsigned short>(std::stoi(value)); }},
        {"--public", [&](const char* value) { options.settings.publicName = value; }},
        {"--discovery", [&](const char* value) { options.settings.discovery = backend::ReadJson(value); }},
        {"--codes", [&](const char* value) { options.settings.promoCodes = backend::ReadJson(value); }},
        {"--community", [&](const char* value) { options.settings.community = backend::ReadCommunity(value); }},
        {"--levels", [&](const char* value) { options.settings.levels = value; }},
        {"--rewarded", [&](const char* value) { options.settings.rewarded = backend::ReadJson(value); }},
        {"--secrets",
         [&](const char* value) {
             const auto secrets = backend::ReadJson(value);
             options.settings.signingSalt = backend::TextOf(secrets, "DozoZaduSessionId");
             options.settings.helpSalt = backend::TextOf(secrets, "XCodeBuildVersion");
         }},
        {"--content", [&](const char* value) { options.settings.content = value; }}};
    for (std::size_t i = 1; i < arguments.size(); ++i) {
        const std::string_view name = arguments[i];
        if (const auto found = optionsWithValue.find(name); found != optionsWithValue.end() && i + 1 < arguments.size())
            found->second(arguments[++i]);
        else if (name == "--background")
            options.isBackground = options.settings.isOnDemand = true;
        else if (name == "--trial")
            options.settings.isTrial = true;
        else if (name == "--help")
            options.isHelp = true;
        else
            throw std::runtime_error(fmt::format("unknown option {}, or its value is missing", name));
    }
    options.settings.outbox = options.settings.folder / "outbox.jsonl";
    return options;
}

/// A lock on the data folder. The locked file contains the address of the service that runs there.
class FolderLock {
public:
    explicit FolderLock(const std::filesystem::path& folder) {
        std::filesystem::create_directories(folder);
        file = open((folder / "address").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
        if (file < 0) throw std::system_error(errno, std::generic_category(), "cannot write to " + folder.string());
    }
    ~FolderLock() { close(file); }
    bool TryLock() { return flock(file, LOCK_EX | LOCK_NB) == 0; }
    void WriteAddress(const std::string& address) {
        if (ftruncate(file, 0) != 0 || pwrite(file, address.data(), address.size(), 0) < 0)
            throw std::system_error(errno, std::generic_category(), "cannot write the address file");
    }
    std::string ReadAddress() const {
        char text[64];
        const ssize_t size = pread(file, text, sizeof text, 0);
        return {text, std::size_t(std::max(size, ssize_t(0)))};
    }

private:
    int file;
};

unsigned short PortOf(const std::string& address) {
    unsigned short port = 0;
    if (const auto colon = address.find(':'); colon != std::string::npos)
        std::from_chars(address.data() + colon + 1, address.data() + address.size(), port);
    return port;
}

/// Creates the server. Reuses the previous port if it is free, so that running games find the service again.
std::unique_ptr<backend::Server> Listen(const Options& options) {
    auto serverOptions = options.server;
    if (serverOptions.port == 0) serverOptions.port = options.previousPort;
    try {
        return std::make_unique<backend::Server>(options.settings, serverOptions);
    } catch (const boost::system::system_error&) {
        if (serverOptions.port == options.server.port) throw;
    } // the previous port is taken, so the service uses any free port
    return std::make_unique<backend::Server>(options.settings, options.server);
}

/// Raises the limit of open files, usually 1,024, as each player holds two connections.
void AllowManyConnections() {
    rlimit files{};
    getrlimit(RLIMIT_NOFILE, &files);
    files.rlim_cur = files.rlim_max;
    setrlimit(RLIMIT_NOFILE, &files);
}

/// Keeps freed memory in the process, so that it can be reused. Requesting memory from the system for each answer would
/// take longer than the answer itself.
void KeepFreedMemory() {
    mallopt(M_MMAP_THRESHOLD, 1 << 20);
    mallopt(M_TRIM_THRESHOLD, 64 << 20);
}

void Serve(const Options& options, FolderLock& folderLock,
           const std::function<void(const std::string&)>& reportAddress) {
    AllowManyConnections();
    KeepFreedMemory();
    // The process handles no signals, so a signal ends it without shutting down the server. That is safe, because the
    // data survives a kill at any moment.
    const auto server = Listen(options);
    const std::jthread damageWatcher = backend::WatchForDamage(options.settings.folder / "service.db");
    folderLock.WriteAddress(server->Address());
    reportAddress(server->Address());
    server->Run();
}

/// Starts the service in a child process. The parent prints the service's address when the service accepts connections.
int ServeInBackground(Options options, FolderLock& folderLock) {
    options.server.idleTimeout = std::chrono::minutes(1);
    options.server.clientTimeout = std::chrono::years(1); // a game whose window is minimised sends nothing for hours
    int pipeEnds[2];
    if (pipe2(pipeEnds, O_CLOEXEC) != 0) throw std::runtime_error("cannot create a pipe");
    const pid_t child = fork();
    if (child < 0) throw std::runtime_error("cannot create a child process");
    if (child > 0) {
        close(pipeEnds[1]);
        char text[64];
        const ssize_t size = read(pipeEnds[0], text, sizeof text);
        if (size <= 0) return 1;
        fmt::print("{}\n", std::string_view(text, std::size_t(size)));
        return 0;
    }
    setsid();
    close(pipeEnds[0]);
    // Closes the output. A caller that reads it would otherwise wait until the child exits.
    const int devNull = open("/dev/null", O_RDWR | O_CLOEXEC);
    dup2(devNull, STDIN_FILENO);
    dup2(devNull, STDOUT_FILENO);
    Serve(options, folderLock, [&](const std::string& address) {
        if (write(pipeEnds[1], address.data(), address.size()) < 0)
            throw std::runtime_error("the parent process has ended");
        close(pipeEnds[1]);
        dup2(devNull, STDERR_FILENO);
    });
    return 0;
}

/// Whether a service answers at this address. The connection also postpones the exit of that service, so that it is
/// still running when the game connects.
bool IsListening(const std::string& address) {
    const unsigned short port = PortOf(address);
    if (!port) return false;
    boost::asio::io_context context;
    boost::system::error_code error;
    const auto host = boost::asio::ip::make_address(address.substr(0, address.find(':')), error);
    boost::asio::ip::tcp::socket(context).connect({host, port}, error);
    return !error;
}

int Run(Options options) {
    FolderLock folderLock(options.settings.folder);
    // Retries for five seconds, as another service may just be starting or exiting.
    for (int attempt = 0; !folderLock.TryLock(); ++attempt) {
        const std::string address = folderLock.ReadAddress();
        if (options.isBackground && IsListening(address)) {
            fmt::print("{}\n", address);
            return 0;
        }
        if (attempt == 50) throw std::runtime_error("another service is already using this folder");
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
    }
    options.previousPort = PortOf(folderLock.ReadAddress());
    folderLock.WriteAddress("");
    if (options.isBackground) return ServeInBackground(options, folderLock);
    Serve(options, folderLock, [](const std::string& address) {
        fmt::print("{}\n", address);
        std::fflush(stdout);
    });
    return 0;
}

} // namespace

int main(int count, char** arguments) {
    umask(077); // new files are readable only by their owner, since they contain accounts and password mails
    try {
        const Options options = ParseOptions({arguments, std::size_t(count)});
        if (!options.isHelp) return Run(options);
        fmt::print("{}", usage);
        return 0;
    } catch (const std::exception& error) {
        fmt::print(stderr, "{}\n", error.what());
        return 1;
    }
}
