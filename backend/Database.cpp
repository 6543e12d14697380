#include "backend/Database.h"

#include "backend/DamagedFile.h"
#include "backend/Names.h"
#include "backend/Salvage.h"

#include <boost/json.hpp>
#include <sqlite3.h>

#include <sys/resource.h>
#include <unistd.h>

namespace backend {

namespace json = boost::json;

namespace {

/// Schema migrations. Each raises the version by one. Existing entries must not change.
constexpr const char* migrations[] = {R"(
    CREATE TABLE setting (name TEXT PRIMARY KEY, value BLOB) WITHOUT ROWID;
    CREATE TABLE account (id INTEGER PRIMARY KEY AUTOINCREMENT, generation INTEGER NOT NULL DEFAULT 1,
        expires INTEGER NOT NULL, deleted INTEGER NOT NULL DEFAULT 0);
    CREATE TABLE credential (id INTEGER PRIMARY KEY, account INTEGER NOT NULL, kind INTEGER NOT NULL,
        key TEXT NOT NULL, password BLOB NOT NULL DEFAULT '', email TEXT NOT NULL DEFAULT '',
        verified INTEGER NOT NULL DEFAULT 0, UNIQUE (kind, key));
    CREATE INDEX credential_account ON credential (account);
    CREATE TABLE password_reset (account INTEGER PRIMARY KEY, digest BLOB NOT NULL, expires INTEGER NOT NULL);
    CREATE TABLE player (id INTEGER PRIMARY KEY AUTOINCREMENT, account INTEGER, app INTEGER NOT NULL,
        name TEXT NOT NULL, avatar TEXT NOT NULL DEFAULT 'Avatar:Anon', has_own_name INTEGER NOT NULL DEFAULT 0,
        private_name TEXT NOT NULL DEFAULT '', private_avatar TEXT NOT NULL DEFAULT '',
        language TEXT NOT NULL DEFAULT '', country TEXT NOT NULL DEFAULT '', platform TEXT NOT NULL DEFAULT '',
        app_version TEXT NOT NULL DEFAULT '', meta TEXT NOT NULL DEFAULT '', level INTEGER NOT NULL DEFAULT 1,
        progression INTEGER NOT NULL DEFAULT 0, picture_time INTEGER NOT NULL DEFAULT 0,
        reports INTEGER NOT NULL DEFAULT 0, session TEXT NOT NULL DEFAULT '', rating INTEGER NOT NULL DEFAULT 1200,
        match_limit INTEGER NOT NULL DEFAULT 0, recent_levels TEXT NOT NULL DEFAULT '[]',
        seen INTEGER NOT NULL DEFAULT 0);
    CREATE UNIQUE INDEX player_account ON player (account, app);
    CREATE INDEX player_name ON player (name COLLATE NOCASE);
    CREATE TABLE follow (follower INTEGER, followed INTEGER, PRIMARY KEY (follower, followed)) WITHOUT ROWID;
    CREATE INDEX follow_followed ON follow (followed);
    CREATE TABLE block (player INTEGER, blocked INTEGER, PRIMARY KEY (player, blocked)) WITHOUT ROWID;
    CREATE TABLE push_token (player INTEGER, device TEXT, platform TEXT, token TEXT,
        PRIMARY KEY (player, device)) WITHOUT ROWID;
    CREATE TABLE blob (owner INTEGER, name TEXT, id TEXT, bytes BLOB NOT NULL, changed INTEGER NOT NULL,
        PRIMARY KEY (owner, name, id));
    CREATE TABLE done (digest BLOB PRIMARY KEY, made INTEGER NOT NULL, at INTEGER NOT NULL) WITHOUT ROWID;
    CREATE INDEX done_at ON done (at);
    CREATE TABLE link (id TEXT PRIMARY KEY, player INTEGER NOT NULL, app INTEGER NOT NULL, url TEXT NOT NULL,
        is_app_link INTEGER NOT NULL, created INTEGER NOT NULL, expires INTEGER NOT NULL,
        clicks INTEGER NOT NULL DEFAULT 0) WITHOUT ROWID;
    CREATE TABLE promo_claim (code TEXT, player INTEGER, PRIMARY KEY (code, player)) WITHOUT ROWID;
    INSERT INTO sqlite_sequence (name, seq) VALUES ('player', 1000);
)",
                                      R"(
    CREATE TABLE match (id INTEGER PRIMARY KEY AUTOINCREMENT, key TEXT NOT NULL UNIQUE, creator INTEGER NOT NULL,
        status TEXT NOT NULL, active INTEGER NOT NULL, turns INTEGER NOT NULL, created INTEGER NOT NULL,
        last_move INTEGER NOT NULL, finished INTEGER NOT NULL, expires INTEGER NOT NULL, format TEXT NOT NULL,
        difficulty TEXT NOT NULL, locale TEXT NOT NULL, queue TEXT NOT NULL, stakes INTEGER NOT NULL,
        is_bot INTEGER NOT NULL, is_waiting INTEGER NOT NULL, history INTEGER NOT NULL, remind_at INTEGER NOT NULL,
        reminders TEXT NOT NULL, board TEXT NOT NULL, more TEXT NOT NULL);
    CREATE INDEX match_waiting ON match (queue, format, locale, difficulty, stakes, created) WHERE is_waiting = 1;
    CREATE INDEX match_reminder ON match (remind_at) WHERE remind_at > 0;
    CREATE TABLE seat (match INTEGER, player INTEGER, place INTEGER NOT NULL, deposit INTEGER NOT NULL DEFAULT 0,
        hidden INTEGER NOT NULL DEFAULT 0, PRIMARY KEY (match, player)) WITHOUT ROWID;
    CREATE INDEX seat_player ON seat (player, hidden);
    CREATE TABLE bot_plan (id TEXT PRIMARY KEY, player INTEGER NOT NULL, bot INTEGER NOT NULL, fires INTEGER NOT NULL)
        WITHOUT ROWID;
    CREATE INDEX bot_plan_player ON bot_plan (player);
    CREATE TABLE invitation (id TEXT PRIMARY KEY, sender INTEGER NOT NULL, receiver INTEGER NOT NULL, sent INTEGER NOT NULL)
        WITHOUT ROWID;
    CREATE INDEX invitation_receiver ON invitation (receiver);
    ALTER TABLE player ADD COLUMN invited_from INTEGER NOT NULL DEFAULT 0;
    CREATE TABLE room_message (id INTEGER PRIMARY KEY, room TEXT NOT NULL, message TEXT NOT NULL);
    CREATE INDEX room_message_room ON room_message (room, id);
)",
                                      R"(
    CREATE TABLE score (board TEXT, player INTEGER, score INTEGER NOT NULL, at INTEGER NOT NULL,
        PRIMARY KEY (board, player)) WITHOUT ROWID;
    CREATE INDEX score_rank ON score (board, score DESC, at, player);
    CREATE INDEX score_player ON score (player, board);
    ALTER TABLE player ADD COLUMN league TEXT NOT NULL DEFAULT '';
    ALTER TABLE player ADD COLUMN league_season INTEGER NOT NULL DEFAULT 0;
    ALTER TABLE player ADD COLUMN joins_events INTEGER NOT NULL DEFAULT 0;
    CREATE TABLE league_reward (player INTEGER, season INTEGER, reward TEXT NOT NULL, is_claimed INTEGER NOT NULL DEFAULT 0,
        PRIMARY KEY (player, season)) WITHOUT ROWID;
    CREATE TABLE event_entry (player INTEGER, event INTEGER, registered INTEGER NOT NULL, threshold INTEGER NOT NULL DEFAULT 0,
        final_rank INTEGER NOT NULL DEFAULT -1, PRIMARY KEY (player, event)) WITHOUT ROWID;
    CREATE TABLE league_group (id INTEGER PRIMARY KEY, season INTEGER NOT NULL, tier TEXT NOT NULL,
        is_finished INTEGER NOT NULL DEFAULT 0);
    CREATE INDEX league_group_season ON league_group (season, tier);
    CREATE TABLE league_seat (player INTEGER, league_group INTEGER, PRIMARY KEY (player, league_group)) WITHOUT ROWID;
    CREATE INDEX league_seat_group ON league_seat (league_group);
    CREATE TABLE team (id INTEGER PRIMARY KEY AUTOINCREMENT, app INTEGER NOT NULL, name TEXT NOT NULL, emblem TEXT NOT NULL,
        policy INTEGER NOT NULL, min_level INTEGER NOT NULL, language TEXT NOT NULL, created INTEGER NOT NULL,
        renamed INTEGER NOT NULL DEFAULT 0);
    CREATE INDEX team_name ON team (name COLLATE NOCASE);
    CREATE TABLE team_member (player INTEGER PRIMARY KEY, team INTEGER NOT NULL, role INTEGER NOT NULL, joined INTEGER NOT NULL);
    CREATE INDEX team_member_team ON team_member (team, joined);
    CREATE TABLE team_waiting (team INTEGER, player INTEGER, PRIMARY KEY (team, player)) WITHOUT ROWID;
    CREATE TABLE help_request (id INTEGER PRIMARY KEY, key TEXT NOT NULL UNIQUE, player INTEGER NOT NULL, team INTEGER NOT NULL,
        type TEXT NOT NULL, data TEXT NOT NULL, posted INTEGER NOT NULL, expires INTEGER NOT NULL);
    CREATE INDEX help_request_player ON help_request (player, posted);
    CREATE TABLE help_click (request INTEGER, player INTEGER, at INTEGER NOT NULL, data TEXT NOT NULL,
        is_claimed INTEGER NOT NULL DEFAULT 0, PRIMARY KEY (request, player)) WITHOUT ROWID;
    CREATE INDEX help_click_player ON help_click (player, at);
)",
                                      R"(
    CREATE TABLE network_user (id INTEGER PRIMARY KEY, player INTEGER NOT NULL UNIQUE, name TEXT NOT NULL);
)",
                                      R"(
    ALTER TABLE team_waiting ADD COLUMN at INTEGER NOT NULL DEFAULT 0;
)",
                                      R"(
    CREATE TABLE rewarded_user (player INTEGER PRIMARY KEY, state TEXT NOT NULL);
)",
                                      R"(
    CREATE TABLE install (player INTEGER PRIMARY KEY, at INTEGER NOT NULL, inviter INTEGER NOT NULL DEFAULT 0,
        is_claimed INTEGER NOT NULL DEFAULT 0);
    CREATE INDEX install_inviter ON install (inviter);
)",
                                      R"(
    ALTER TABLE league_group ADD COLUMN founded INTEGER NOT NULL DEFAULT 0;
)",
                                      R"(
    UPDATE player SET avatar = 'Avatar:Fox' WHERE avatar = 'Avatar:Anon' AND country <> 'BOT';
)",
                                      R"(
    UPDATE player SET level = MAX(0, MIN(level, 1000000)), progression = MAX(0, MIN(progression, 1000000));
    UPDATE player SET progression = level WHERE country = 'BOT';
    UPDATE team SET min_level = MAX(0, MIN(min_level, 1000000));
    ALTER TABLE help_request ADD COLUMN places INTEGER NOT NULL DEFAULT 3;
    UPDATE help_request SET places = MAX(1, MIN(3, (SELECT COUNT(*) - 1 FROM team_member WHERE team = help_request.team)))
        WHERE expires > unixepoch() AND team > 0;
)",
                                      R"(
    ALTER TABLE invitation ADD COLUMN accepted INTEGER NOT NULL DEFAULT 0;
    CREATE INDEX invitation_sender ON invitation (sender);
)",
                                      R"(
    ALTER TABLE seat ADD COLUMN told INTEGER NOT NULL DEFAULT 0;
    UPDATE seat SET told = 1 WHERE match IN (SELECT id FROM match WHERE status = 'Complete');
)",
                                      R"(
    CREATE TABLE met (player INTEGER, other INTEGER, at INTEGER NOT NULL, PRIMARY KEY (player, other)) WITHOUT ROWID;
    CREATE INDEX match_open ON match (format, expires) WHERE status <> 'Complete';
)",
                                      R"(
    ALTER TABLE blob ADD COLUMN digest BLOB NOT NULL DEFAULT '';
)",
                                      R"(
    CREATE TABLE programme (kind TEXT, number INTEGER, first INTEGER, since INTEGER NOT NULL, rules TEXT NOT NULL,
        PRIMARY KEY (kind, number, first)) WITHOUT ROWID;
    CREATE TABLE piece (id INTEGER PRIMARY KEY, bytes BLOB NOT NULL);
    CREATE TABLE free_piece (id INTEGER PRIMARY KEY);
    ALTER TABLE blob ADD COLUMN pieces TEXT NOT NULL DEFAULT '[]';
    CREATE TRIGGER blob_changed AFTER UPDATE OF pieces ON blob WHEN json_valid(old.pieces) BEGIN
        INSERT OR IGNORE INTO free_piece SELECT value FROM json_each(old.pieces); END;
    CREATE TRIGGER blob_gone AFTER DELETE ON blob WHEN json_valid(old.pieces) BEGIN
        INSERT OR IGNORE INTO free_piece SELECT value FROM json_each(old.pieces); END;
)",
                                      R"(
    CREATE INDEX player_computer ON player (id) WHERE country = 'BOT';
    CREATE INDEX help_request_expires ON help_request (expires);
    CREATE INDEX match_waits ON match (creator) WHERE is_waiting = 1;
)",
                                      R"(
    CREATE TABLE board (match INTEGER PRIMARY KEY, text TEXT NOT NULL);
)",
                                      R"(
    DROP INDEX help_request_expires;
    CREATE INDEX help_request_team ON help_request (team, expires);
)",
                                      R"(
    DELETE FROM team_member WHERE team NOT IN (SELECT id FROM team); -- as older services mended damaged files
)",
                                      R"(
    CREATE INDEX push_token_token ON push_token (token);
    CREATE INDEX link_player ON link (player, created);
)"};

/// Queries that look for damage. The first one reads only the schema, the second one reads all pages. For an intact
/// file, they return "ok" or no rows.
constexpr const char *schemaCheck = "SELECT 'ok' FROM sqlite_schema", *quickCheck = "PRAGMA quick_check(1)";
/// Like `quickCheck`, but also checks whether the indexes match their tables. If they do not, writes can fail.
constexpr const char* fullCheck = "PRAGMA integrity_check(1)";

bool IsDamaged(const std::filesystem::path& file, const char* check) {
    sqlite3* connection = nullptr;
    const auto isFault = [](void*, int, char** texts, char**) { return int(std::string_view(texts[0]) != "ok"); };
    int result = sqlite3_open_v2(file.c_str(), &connection, SQLITE_OPEN_READWRITE, nullptr);
    sqlite3_busy_timeout(connection, 5000);
    if (result == SQLITE_OK) result = sqlite3_exec(connection, check, isFault, nullptr, nullptr);
    // A damaged byte in the header can look like a newer file format. SQLite then opens the file read-only.
    const bool isReadOnly = sqlite3_db_readonly(connection, "main") == 1;
    sqlite3_close(connection);
    // SQLite returns SQLITE_ERROR for an unknown file format.
    constexpr std::array faults{SQLITE_ABORT, SQLITE_NOTADB, SQLITE_CORRUPT, SQLITE_ERROR};
    return isReadOnly || std::ranges::find(faults, result) != faults.end();
}

/// Returns the path of the marker file for a database that may be damaged.
std::filesystem::path MarkerOf(const std::filesystem::path& file) { return file.string() + ".suspect"; }

/// Renames the database, including its WAL. The main file is renamed last. If the service is killed before that, the
/// next start chooses the same new name and renames the remaining files.
void MoveDatabase(const std::filesystem::path& from, const std::filesystem::path& to) {
    for (const char* part : {"-wal", "-shm", ""})
        if (std::filesystem::exists(from.string() + part))
            std::filesystem::rename(from.string() + part, to.string() + part);
}

/// Returns an unused name under which the damaged file can be kept.
std::filesystem::path UnusedDamagedName(const std::filesystem::path& file) {
    std::filesystem::path damagedCopy = file.string() + ".damaged";
    for (int next = 2; std::filesystem::exists(damagedCopy); ++next)
        damagedCopy = fmt::format("{}.damaged-{}", file.string(), next);
    return damagedCopy;
}

/// The SQL function fold(name), for comparing names without regard to case. SQLite's own lower() converts only ASCII
/// letters.
void Fold(sqlite3_context* context, int, sqlite3_value** values) {
    const auto* text = reinterpret_cast<const char*>(sqlite3_value_text(values[0]));
    const std::string folded = FoldCase({text ? text : "", std::size_t(sqlite3_value_bytes(values[0]))});
    sqlite3_result_text64(context, folded.data(), folded.size(), SQLITE_TRANSIENT, SQLITE_UTF8);
}

/// The SQL function kind_of(text). Returns "object" or "array" if the text is such a JSON value, otherwise "". Parses
/// the text like the service does, since SQLite's own JSON functions accept more.
void KindOf(sqlite3_context* context, int, sqlite3_value** values) {
    const auto* bytes = static_cast<const char*>(sqlite3_value_blob(values[0]));
    json::error_code parseError;
    const json::value value =
        json::parse(json::string_view(bytes, bytes ? std::size_t(sqlite3_value_bytes(values[0])) : 0), parseError);
    const char* kind = parseError ? "" : value.is_object() ? "object" : value.is_array() ? "array" : "";
    sqlite3_result_text(context, kind, -1, SQLITE_STATIC);
}

} // namespace

void MarkDamaged(const std::filesystem::path& file) { std::ofstream mark(MarkerOf(file)); }

std::jthread WatchForDamage(std::filesystem::path file) {
    return std::jthread([file = std::move(file)](const std::stop_token& stopToken) {
        setpriority(PRIO_PROCESS, id_t(gettid()), 19); // lowers the priority of this thread only
        std::mutex unusedMutex;
        std::unique_lock lock(unusedMutex);
        std::condition_variable_any condition;
        do {
            if (!IsDamaged(file, quickCheck)) continue;
            MarkDamaged(file);
            spdlog::error("{} is damaged: the next start repairs it", file.string());
        } while (
            !condition.wait_for(lock, stopToken, std::chrono::days(1), [&] { return stopToken.stop_requested(); }));
    });
}

/// Repairs the file if it is damaged. Returns whether the file was suspect, which means that it has a marker file or an
/// unreadable schema. Only suspect files are checked in full, since that takes minutes for a large file. The service
/// may be killed at any time, because the repaired copy is completed before it replaces the damaged file.
bool Database::Repair(const std::filesystem::path& file) {
    const std::filesystem::path unfinished = file.string() + ".unfinished", repaired = file.string() + ".mended";
    const bool isSuspect = std::filesystem::exists(MarkerOf(file)) || IsDamaged(file, schemaCheck);
    if (!std::filesystem::exists(repaired) && isSuspect && IsDamaged(file, fullCheck)) {
        for (const char* part : {"", "-wal", "-shm"}) std::filesystem::remove(unfinished.string() + part);
        DamagedFile damaged(file);
        const std::size_t version = damaged.Version();
        {
            Database data(unfinished, version > 0 ? std::min(version, std::size(migrations)) : std::size(migrations));
            Salvage(damaged, data);
            data.CreateTables(std::size(migrations));
            RepairRows(data);
        }
        std::filesystem::rename(unfinished, repaired);
    }
    if (std::filesystem::exists(repaired)) {
        const std::filesystem::path damagedCopy = UnusedDamagedName(file);
        MoveDatabase(file, damagedCopy);
        std::filesystem::rename(repaired, file);
        spdlog::error("{} was damaged: recovered the readable data, and kept the damaged file as {}", file.string(),
                      damagedCopy.string());
    }
    std::filesystem::remove(MarkerOf(file));
    return isSuspect;
}

/// Checkpoints the WAL in a thread of its own, so that the service can answer requests at the same time.
class Database::Checkpointer {
public:
    explicit Checkpointer(const std::filesystem::path& file)
        : thread([this, file](const std::stop_token& stopToken) {
              setpriority(PRIO_PROCESS, id_t(gettid()), 5); // lowers the priority of this thread only
              sqlite3* connection = nullptr;
              // Runs a query as well, because sqlite3_open does not open the WAL.
              const bool isOpen = sqlite3_open(file.c_str(), &connection) == SQLITE_OK &&
                                  sqlite3_exec(connection, schemaCheck, nullptr, nullptr, nullptr) == SQLITE_OK;
              if (isOpen)
                  for (std::unique_lock lock(mutex); condition.wait(lock, stopToken, [this] { return isRequested; });) {
                      isRequested = false;
                      lock.unlock();
                      Checkpoint(connection);
                      lock.lock();
                  }
              sqlite3_close(connection);
          }) {}

    /// SQLite calls this function after each commit. `pages` is the length of the WAL.
    static int OnCommit(void* checkpointer, sqlite3*, const char*, int pages) {
        static_cast<Checkpointer*>(checkpointer)->walPages = pages;
        if (pages > checkpointAt) static_cast<Checkpointer*>(checkpointer)->RequestCheckpoint(pages > restartAt);
        return SQLITE_OK;
    }
    bool IsWalTooLong() const { return walPages > pauseAt; }
    std::atomic<bool> isBehind = false;
    std::atomic<int> walPages = 0;

private:
    /// WAL lengths in pages of 8 kB. Above `checkpointAt`, the WAL is checkpointed. Above `restartAt`, it is restarted,
    /// and large writes are delayed a little. Above `pauseAt`, they are delayed much longer.
    static constexpr int checkpointAt = 4000, restartAt = 12'000, pauseAt = 40'000;

    void RequestCheckpoint(bool isUrgent) {
        {
            const std::scoped_lock lock(mutex);
            isRequested = true;
            isBehind = isBehind || isUrgent;
        }
        condition.notify_one();
    }
    /// Repeats the checkpoint while new commits arrive. If a complete checkpoint leaves a WAL that is too long,
    /// restarts the WAL. A restart blocks writers briefly.
    void Checkpoint(sqlite3* connection) {
        int pages = 1, checkpointedPages = 0, result = SQLITE_OK;
        for (int attempt = 0; attempt < 10 && checkpointedPages < pages && result == SQLITE_OK; ++attempt)
            result =
                sqlite3_wal_checkpoint_v2(connection, nullptr, SQLITE_CHECKPOINT_PASSIVE, &pages, &checkpointedPages);
        if (pages > restartAt && checkpointedPages == pages) {
            sqlite3_busy_timeout(connection, 100);
            sqlite3_wal_checkpoint_v2(connection, nullptr, SQLITE_CHECKPOINT_RESTART, nullptr, nullptr);
        }
        // Ends the short delay of large writes that `isBehind` causes, even if the checkpoint is incomplete: a long
        // read, such as a backup, can prevent a complete checkpoint for a long time.
        isBehind = false;
    }

    std::mutex mutex;
    std::condition_variable_any condition;
    bool isRequested = false;
    std::jthread thread; // last, so that it ends before the members that it uses
};

std::chrono::milliseconds Database::WriteDelay() const {
    if (checkpointer && checkpointer->IsWalTooLong()) return std::chrono::milliseconds(100);
    return std::chrono::milliseconds(checkpointer && checkpointer->isBehind ? 5 : 0);
}

int Database::WalPages() const { return checkpointer ? checkpointer->walPages.load() : 0; }

Database::Database() = default;

Database::Database(const std::filesystem::path& path) : Database() {
    file = path;
    Reopen();
}

Database::Database(const std::filesystem::path& path, std::size_t version) : Database() {
    file = path;
    Open(version);
}

void Database::Open(std::size_t version) {
    if (sqlite3_open(file.c_str(), &connection) != SQLITE_OK)
        throw std::runtime_error(fmt::format("cannot open {}", file.string()));
    sqlite3_busy_timeout(connection, 5000);
    // With synchronous = NORMAL, all commits survive if the process is killed, but a power failure can lose the latest
    // ones. The size limit truncates a WAL that has grown during a backup.
    Execute("PRAGMA page_size = 8192; PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL; "
            "PRAGMA cache_size = -16000; PRAGMA journal_size_limit = 100000000;");
    for (const auto& [name, function] : {std::pair("fold", &Fold), std::pair("kind_of", &KindOf)})
        sqlite3_create_function(connection, name, 1, SQLITE_UTF8 | SQLITE_DETERMINISTIC, nullptr, function, nullptr,
                                nullptr);
    CreateTables(version);
    checkpointer = std::make_unique<Checkpointer>(file);
    sqlite3_wal_hook(connection, &Checkpointer::OnCommit, checkpointer.get());
}

Database::~Database() { Close(); }

void Database::Close() {
    // The checkpointer has its own connection. It is closed first, so that SQLite removes the WAL when this connection
    // closes.
    checkpointer.reset();
    for (const auto& [sql, statement] : std::exchange(statements, {})) sqlite3_finalize(statement);
    sqlite3_close(std::exchange(connection, nullptr));
}

void Database::Reopen() {
    Close();
    const bool wasSuspect = Repair(file);
    Open(std::size(migrations));
    if (wasSuspect) RepairRows(*this);
    SaveRootPages(*this);
    hasFoundDamage = false;
}

void Database::CreateTables(std::size_t version) {
    const Int headerVersion = Find<Int>("PRAGMA user_version").value_or(0);
    // The version is stored in the table `setting` and in the file's header. The table takes precedence, because a
    // single damaged byte in the header would run the wrong migrations.
    std::optional<Int> tableVersion;
    if (Find<Int>("SELECT 1 FROM sqlite_schema WHERE name = 'setting'"))
        tableVersion = Find<Int>("SELECT value FROM setting WHERE name = 'version'");
    const auto currentVersion = std::size_t(tableVersion.value_or(headerVersion));
    if (currentVersion > std::size(migrations))
        throw std::runtime_error("the database was created by a newer version of the service");
    for (std::size_t next = currentVersion; next < version; ++next) {
        Transaction transaction(*this);
        Execute(migrations[next]);
        StoreVersion(next + 1);
        transaction.Commit();
    }
    if (currentVersion >= version && tableVersion != headerVersion) StoreVersion(currentVersion);
}

void Database::StoreVersion(std::size_t version) {
    Execute(fmt::format("PRAGMA user_version = {}", version).c_str());
    Run("INSERT OR REPLACE INTO setting (name, value) VALUES ('version', ?)", std::to_string(version));
}

int Database::RunWith(std::string_view sql, const std::vector<Value>& values) {
    sqlite3_stmt* statement = Prepare(sql);
    for (int index = 0; const Value& value : values) {
        ++index;
        if (const auto* number = std::get_if<Int>(&value)) BindNumber(statement, index, *number);
        if (const auto* text = std::get_if<std::string>(&value)) BindText(statement, index, *text);
    }
    return Finish(statement);
}

Id Database::LastId() const { return sqlite3_last_insert_rowid(connection); }

sqlite3_stmt* Database::Prepare(std::string_view sql) {
    if (!connection) throw std::runtime_error("the database is not open");
    if (const auto found = statements.find(sql); found != statements.end()) return found->second;
    sqlite3_stmt* statement = nullptr;
    if (const int result =
            sqlite3_prepare_v3(connection, sql.data(), int(sql.size()), SQLITE_PREPARE_PERSISTENT, &statement, nullptr))
        Fail(result, fmt::format("{} in {}", sqlite3_errmsg(connection), sql));
    return statements[std::string(sql)] = statement;
}

void Database::BindNumber(sqlite3_stmt* statement, int index, Int value) {
    sqlite3_bind_int64(statement, index, value);
}

void Database::BindText(sqlite3_stmt* statement, int index, std::string_view value) {
    // An empty view may hold a null pointer, which would bind NULL instead of an empty text. SQLITE_STATIC: SQLite does
    // not copy the text, which exists until the statement has run.
    sqlite3_bind_text64(statement, index, value.data() ? value.data() : "", value.size(), SQLITE_STATIC, SQLITE_UTF8);
}

Int Database::ReadNumber(sqlite3_stmt* statement, int index) { return sqlite3_column_int64(statement, index); }

std::string Database::ReadText(sqlite3_stmt* statement, int index) {
    const void* bytes = sqlite3_column_blob(statement, index);
    return bytes ? std::string(static_cast<const char*>(bytes), std::size_t(sqlite3_column_bytes(statement, index)))
                 : std::string();
}

bool Database::Step(sqlite3_stmt* statement) {
    const int result = sqlite3_step(statement);
    if (result == SQLITE_ROW) return true;
    if (result == SQLITE_DONE) return false;
    const std::string reason = sqlite3_errmsg(connection);
    Reset(statement);
    Fail(result, reason);
}

void Database::Fail(int result, const std::string& reason) {
    if (result != SQLITE_CORRUPT && result != SQLITE_NOTADB) throw std::runtime_error(reason);
    ReportDamage(reason);
}

void Database::ReportDamage(const std::string& reason) {
    MarkDamaged(file);
    hasFoundDamage = true;
    throw DamagedData(reason);
}

void Database::Reset(sqlite3_stmt* statement) {
    sqlite3_reset(statement);
    sqlite3_clear_bindings(statement);
}

int Database::Finish(sqlite3_stmt* statement) {
    while (Step(statement)) {
    }
    Reset(statement);
    return sqlite3_changes(connection);
}

void Database::Execute(const char* sql) {
    if (const int result = sqlite3_exec(connection, sql, nullptr, nullptr, nullptr))
        Fail(result, sqlite3_errmsg(connection));
}

Database::Transaction::Transaction(Database& database) : database(database) { database.Run("BEGIN IMMEDIATE"); }

Database::Transaction::~Transaction() {
    if (isOpen) sqlite3_exec(database.connection, "ROLLBACK", nullptr, nullptr, nullptr);
}

void Database::Transaction::Commit() {
    database.Run("COMMIT");
    isOpen = false;
}

} // namespace backend
