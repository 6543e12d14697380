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

using Id = std::int64_t;
constexpr Id minute = 60, hour = 60 * minute, day = 24 * hour, week = 7 * day; // in seconds
/// A column of any row.
using Value = std::variant<std::monostate, Id, std::string>;

/// The file cannot be read any more where something was asked. Whoever opens it anew goes on with what can be saved.
class DamagedData : public std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// Whoever opens the file next looks at all of it, and mends it.
void Suspect(const std::filesystem::path& file);
/// Looks at everything beside the running service, each day anew.
std::jthread WatchForDamage(std::filesystem::path file);

/// The service's one file. Statements are prepared once; what a player sent only ever arrives as a bound value.
class Database {
public:
    /// What a damaged file still has is brought into a new one, when its beginning cannot be read or somebody suspects
    /// it. The damaged one stays beside it.
    explicit Database(const std::filesystem::path& file);
    /// With the tables of an older version.
    Database(const std::filesystem::path& file, std::size_t version);
    ~Database();
    Database(const Database&) = delete;

    /// How many rows it changed.
    template <class... Values> int Run(std::string_view sql, const Values&... values) {
        return Finish(Bind(sql, values...));
    }
    /// For columns that are only known when it runs.
    int RunWith(std::string_view sql, const std::vector<Value>& values);
    /// The first row: a value, or a tuple of several columns.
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
    /// Of the file, in bytes, with what is not committed yet.
    Id Size() { return Find<Id>("PRAGMA page_count").value_or(0) * pageSize; }
    /// So long waits whoever writes much, before each piece: the disk is slower than what is written, or somebody reads
    /// for minutes, such as a backup, and all that is written meanwhile has to be kept twice.
    std::chrono::milliseconds Pause() const;
    /// So many pages lie in the journal.
    int JournalLength() const;
    /// Something that was asked for is damaged: opened anew, it is mended. Nothing may be under way then.
    bool IsSuspect() const { return isSuspect; }
    void OpenAnew();
    /// What it holds makes no sense, though it could be read.
    [[noreturn]] void Distrust(const std::string& reason);

    /// All or nothing: what is not committed is undone at the end of the scope.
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
    static constexpr Id pageSize = 8192;

    Database();
    void Open(std::size_t version);
    void Close();
    static bool Mend(const std::filesystem::path& file);

    template <class... Columns> using Row =
        std::conditional_t<sizeof...(Columns) == 1, std::tuple_element_t<0, std::tuple<Columns...>>,
                           std::tuple<Columns...>>;

    template <class... Values> sqlite3_stmt* Bind(std::string_view sql, const Values&... values) {
        sqlite3_stmt* statement = Prepare(sql);
        int place = 0;
        (BindOne(statement, ++place, values), ...);
        return statement;
    }
    template <class Value> static void BindOne(sqlite3_stmt* statement, int place, const Value& value) {
        if constexpr (std::is_integral_v<Value>)
            BindNumber(statement, place, Id(value));
        else
            BindText(statement, place, value);
    }
    template <class... Columns, std::size_t... Places>
    static Row<Columns...> Read(sqlite3_stmt* statement, std::index_sequence<Places...>) {
        return Row<Columns...>{ReadOne<Columns>(statement, int(Places))...};
    }
    template <class Column> static Column ReadOne(sqlite3_stmt* statement, int place) {
        if constexpr (std::is_integral_v<Column>)
            return Column(ReadNumber(statement, place));
        else
            return ReadText(statement, place);
    }

    sqlite3_stmt* Prepare(std::string_view sql);
    static void BindNumber(sqlite3_stmt* statement, int place, Id value);
    static void BindText(sqlite3_stmt* statement, int place, std::string_view value);
    static Id ReadNumber(sqlite3_stmt* statement, int place);
    static std::string ReadText(sqlite3_stmt* statement, int place);
    bool Step(sqlite3_stmt* statement);
    static void Reset(sqlite3_stmt* statement);
    int Finish(sqlite3_stmt* statement);
    [[noreturn]] void Fail(int result, const std::string& reason);
    void Execute(const char* sql);
    void CreateTables(std::size_t version);
    void NoteVersion(std::size_t version);

    /// Brings what lies in the journal into the file itself, which the disk may take long for.
    class Clerk;

    std::filesystem::path file;
    std::unique_ptr<Clerk> clerk;
    sqlite3* connection = nullptr;
    bool isSuspect = false;
    std::map<std::string, sqlite3_stmt*, std::less<>> statements;
};

} // namespace backend
