#pragma once

#include <chrono>
#include <cstdint>
#include <filesystem>
#include <map>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <thread>
#include <tuple>
#include <variant>
#include <vector>

struct sqlite3;
struct sqlite3_stmt;

namespace backend {

/// A number in the database: a count, a score or seconds.
using Int = std::int64_t;
using Id = Int;
constexpr Int minute = 60, hour = 60 * minute, day = 24 * hour, week = 7 * day; // in seconds
/// A column's value: NULL, a number or text.
using Value = std::variant<std::monostate, Int, std::string>;

/// Thrown if the database is found to be damaged. Reopening it salvages what is readable.
class DamagedData : public std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// Marks the file for a full check and repair when it is next opened.
void MarkDamaged(const std::filesystem::path& file);
/// Starts a thread that checks the file immediately, and then once a day. Marks a damaged file for repair.
std::jthread WatchForDamage(std::filesystem::path file);

/// The service's SQLite file. Statements are prepared once. Players' input is always bound, never part of the SQL.
class Database {
public:
    /// Opens the file. If it is damaged, copies the readable rows to a new file, and keeps the damaged one beside it.
    explicit Database(const std::filesystem::path& file);
    /// Opens a file without checking it, and creates the tables up to this schema version.
    Database(const std::filesystem::path& file, std::size_t version);
    ~Database();
    Database(const Database&) = delete;

    /// Executes a statement. Returns the number of changed rows.
    template <class... Values> int Run(std::string_view sql, const Values&... values) {
        return Finish(Bind(sql, values...));
    }
    /// Like Run, with a list of values that is built at run time.
    int RunWith(std::string_view sql, const std::vector<Value>& values);
    /// Returns the first row: a value, or a tuple of several columns. None if the query finds no row.
    template <class... Columns, class... Values> auto Find(std::string_view sql, const Values&... values) {
        sqlite3_stmt* statement = Bind(sql, values...);
        std::optional<Row<Columns...>> row;
        if (Step(statement)) row = Read<Columns...>(statement, std::index_sequence_for<Columns...>());
        Reset(statement);
        return row;
    }
    template <class... Columns, class... Values> auto All(std::string_view sql, const Values&... values) {
        sqlite3_stmt* statement = Bind(sql, values...);
        std::vector<Row<Columns...>> rows;
        while (Step(statement)) rows.push_back(Read<Columns...>(statement, std::index_sequence_for<Columns...>()));
        Reset(statement);
        return rows;
    }
    Id LastId() const;
    /// The file's size in bytes, including uncommitted pages.
    Int Size() { return Find<Int>("PRAGMA page_count").value_or(0) * pageSize; }
    /// Returns how long to pause before each piece of a large write. The pauses give checkpoints time to shorten a long
    /// WAL. The WAL grows if the disk is slow, or if a long read such as a backup blocks checkpoints.
    std::chrono::milliseconds WriteDelay() const;
    /// The WAL's length in pages.
    int WalPages() const;
    /// Whether damage was found since the file was opened. To repair the file, call Reopen() while no transaction is
    /// open.
    bool HasFoundDamage() const { return hasFoundDamage; }
    void Reopen();
    /// Call this for damage that SQLite cannot see, such as a stored text that is no JSON. Marks the file as damaged,
    /// and throws DamagedData.
    [[noreturn]] void ReportDamage(const std::string& reason);

    /// A transaction. The destructor rolls it back unless Commit() was called.
    class Transaction {
    public:
        explicit Transaction(Database& database);
        ~Transaction();
        void Commit();

    private:
        Database& database;
        bool isOpen = true;
    };

private:
    static constexpr Int pageSize = 8192;

    Database();
    void Open(std::size_t version);
    void Close();
    static bool Repair(const std::filesystem::path& file);

    template <class... Columns> using Row =
        std::conditional_t<sizeof...(Columns) == 1, std::tuple_element_t<0, std::tuple<Columns...>>,
                           std::tuple<Columns...>>;

    template <class... Values> sqlite3_stmt* Bind(std::string_view sql, const Values&... values) {
        sqlite3_stmt* statement = Prepare(sql);
        int index = 0;
        (BindValue(statement, ++index, values), ...);
        return statement;
    }
    template <class Value> static void BindValue(sqlite3_stmt* statement, int index, const Value& value) {
        if constexpr (std::is_integral_v<Value>)
            BindNumber(statement, index, Int(value));
        else
            BindText(statement, index, value);
    }
    template <class... Columns, std::size_t... Indexes>
    static Row<Columns...> Read(sqlite3_stmt* statement, std::index_sequence<Indexes...>) {
        return Row<Columns...>{ReadColumn<Columns>(statement, int(Indexes))...};
    }
    template <class Column> static Column ReadColumn(sqlite3_stmt* statement, int index) {
        if constexpr (std::is_integral_v<Column>)
            return Column(ReadNumber(statement, index));
        else
            return ReadText(statement, index);
    }

    sqlite3_stmt* Prepare(std::string_view sql);
    static void BindNumber(sqlite3_stmt* statement, int index, Int value);
    static void BindText(sqlite3_stmt* statement, int index, std::string_view value);
    static Int ReadNumber(sqlite3_stmt* statement, int index);
    static std::string ReadText(sqlite3_stmt* statement, int index);
    bool Step(sqlite3_stmt* statement);
    static void Reset(sqlite3_stmt* statement);
    int Finish(sqlite3_stmt* statement);
    [[noreturn]] void Fail(int result, const std::string& reason);
    void Execute(const char* sql);
    void CreateTables(std::size_t version);
    void StoreVersion(std::size_t version);

    /// Checkpoints the WAL in the background, because the disk may be slow.
    class Checkpointer;

    std::filesystem::path file;
    std::unique_ptr<Checkpointer> checkpointer;
    sqlite3* connection = nullptr;
    bool hasFoundDamage = false;
    std::map<std::string, sqlite3_stmt*, std::less<>> statements;
};

} // namespace backend
