#include "backend/Salvage.h"

#include "backend/DamagedFile.h"
#include "backend/Database.h"

#include <boost/json.hpp>
#include <unicode/unistr.h>

namespace backend {

namespace json = boost::json;

namespace {

using Page = DamagedFile::Page;
using Row = DamagedFile::Row;
using Empty = std::monostate;

constexpr const char* rootPagesSetting = "where tables begin";

bool IsValidUtf8(const std::string& bytes) {
    std::string decoded;
    return icu::UnicodeString::fromUTF8(bytes).toUTF8String(decoded) == bytes;
}

struct Column {
    std::string name;
    bool isNumber, isBinary, mayBeEmpty;

    bool Fits(const Value& value) const {
        if (std::holds_alternative<Empty>(value)) return mayBeEmpty;
        const auto* text = std::get_if<std::string>(&value);
        return text ? isBinary || (!isNumber && IsValidUtf8(*text)) : isNumber;
    }
};

/// A table or an index, and the pages of the damaged file that contain its rows.
struct Source {
    std::string name, table;
    bool isIndex, hasRowids;
    std::vector<Column> columns; ///< in the order in which records store them
    DamagedFile::Tree found;

    bool Fits(const Row& row) const {
        // Rows that are older than a column do not contain it.
        if (row.values.size() > columns.size() || (isIndex && row.values.size() < columns.size())) return false;
        return std::ranges::equal(row.values, columns | std::views::take(row.values.size()),
                                  [](const Value& value, const Column& column) { return column.Fits(value); });
    }
};

std::vector<Source> ListSources(Database& data) {
    std::vector<Source> sources;
    for (const auto& [name, table, isIndex, hasRowids] : data.All<std::string, std::string, bool, bool>(
             "SELECT name, tbl_name, type = 'index', type = 'table' AND sql NOT LIKE '%WITHOUT ROWID' "
             "FROM sqlite_schema WHERE rootpage > 0 AND name <> 'sqlite_sequence' ORDER BY type DESC")) {
        Source& source = sources.emplace_back(name, table, isIndex, hasRowids);
        const char* columns = isIndex ? "SELECT ifnull(x.name, 'rowid'), ifnull(t.type, 'INTEGER'), t.\"notnull\", 0 "
                                        "FROM pragma_index_xinfo(?) x LEFT JOIN pragma_table_info(?) t "
                                        "ON t.cid = x.cid ORDER BY x.seqno"
                                      : "SELECT name, type, \"notnull\", pk FROM pragma_table_info(?) WHERE ? <> '' "
                                        "ORDER BY cid";
        for (const auto& [column, type, isRequired, key] :
             data.All<std::string, std::string, bool, bool>(columns, name, table))
            source.columns.push_back(
                {column, type == "INTEGER", type == "BLOB", !isRequired && (hasRowids || isIndex || !key)});
    }
    return sources;
}

/// Returns the number of the root page of each table and index, by name.
std::map<std::string, Page> FindRoots(DamagedFile& damaged) {
    std::map<std::string, Page> roots;
    const auto readPages = [&](const std::vector<Page>& pages) {
        for (const Page page : pages)
            for (const Row& row : damaged.Rows(page)) {
                const auto text = [&](std::size_t column) {
                    const auto* found = std::get_if<std::string>(&row.values[column]);
                    return found ? *found : std::string();
                };
                json::error_code parseError;
                if (row.values.size() == 5 && (text(0) == "table" || text(0) == "index")) {
                    if (const auto* root = std::get_if<Int>(&row.values[3])) roots.emplace(text(1), Page(*root));
                } else if (row.values.size() == 2 && text(0) == rootPagesSetting) {
                    const json::value savedRoots = json::parse(text(1), parseError);
                    for (const auto& [name, root] : savedRoots.is_object() ? savedRoots.get_object() : json::object())
                        if (root.is_int64()) roots.emplace(name, Page(root.get_int64()));
                }
            }
    };
    const auto schemaTree = damaged.FindTree(1);
    readPages(schemaTree.pages);
    if (schemaTree.isBroken) readPages(damaged.OrphanedPages());
    return roots;
}

void FindRows(DamagedFile& damaged, std::vector<Source>& sources) {
    const auto roots = FindRoots(damaged);
    for (Source& source : sources) {
        const auto root = roots.find(source.name);
        source.found = root == roots.end() ? DamagedFile::Tree{.isBroken = true} : damaged.FindTree(root->second);
    }
    if (std::ranges::none_of(sources, [](const Source& source) { return source.found.isBroken; })) return;
    // Some pages have lost the link to their table or index. Assigns each of them to the incomplete table or index that
    // its rows fit. Skips a page that fits none or several.
    for (const Page page : damaged.OrphanedPages()) {
        const auto rows = damaged.Rows(page);
        std::vector<Source*> owners;
        for (Source& source : sources)
            if (source.found.isBroken && source.hasRowids == damaged.HasRowids(page) &&
                std::ranges::all_of(rows, [&](const Row& row) { return source.Fits(row); }))
                owners.push_back(&source);
        if (owners.size() == 1) owners.front()->found.pages.push_back(page);
    }
}

using ColumnValues = std::map<std::string, Value>;

/// Inserts a row, unless it exists already or lacks a required column.
void Insert(Database& data, const std::string& table, const ColumnValues& columnValues) {
    std::string names, placeholders;
    std::vector<Value> values;
    for (const auto& [name, value] : columnValues) {
        names += (names.empty() ? "" : ", ") + name;
        placeholders += placeholders.empty() ? "?" : ", ?";
        values.push_back(value);
    }
    data.RunWith(fmt::format("INSERT OR IGNORE INTO {} ({}) VALUES ({})", table, names, placeholders), values);
}

ColumnValues ColumnValuesOf(const Source& source, const Row& row) {
    ColumnValues columnValues;
    if (source.hasRowids) columnValues["rowid"] = row.id;
    for (std::size_t i = 0; i < row.values.size(); ++i)
        if (!std::holds_alternative<Empty>(row.values[i])) columnValues[source.columns[i].name] = row.values[i];
    return columnValues;
}

/// Rebuilds lost rows from the indexes. An index contains only some columns, so several may contribute to a row.
void CopyFromIndexes(DamagedFile& damaged, Database& data, const std::vector<Source>& sources) {
    std::map<std::pair<std::string, Id>, ColumnValues> lostRows;
    for (const Source& index : sources | std::views::filter(&Source::isIndex))
        for (const Page page : index.found.pages)
            for (const Row& row : damaged.Rows(page)) {
                if (!index.Fits(row)) continue;
                ColumnValues columnValues = ColumnValuesOf(index, row);
                if (index.table == "seat") columnValues["place"] = Int(0); // Salvage sets the real place
                const auto rowid = columnValues.find("rowid");
                if (rowid == columnValues.end()) {
                    Insert(data, index.table, columnValues);
                    continue;
                }
                const Id id = std::get<Int>(rowid->second);
                if (!data.Find<Int>(fmt::format("SELECT 1 FROM {} WHERE rowid = ?", index.table), id))
                    lostRows[{index.table, id}].merge(columnValues);
            }
    for (const auto& [row, columnValues] : lostRows) Insert(data, row.first, columnValues);
}

} // namespace

void Salvage(DamagedFile& damaged, Database& data) {
    std::vector<Source> sources = ListSources(data);
    FindRows(damaged, sources);
    Database::Transaction transaction(data);
    for (const Source& table : sources | std::views::filter([](const Source& source) { return !source.isIndex; }))
        for (const Page page : table.found.pages)
            for (const Row& row : damaged.Rows(page))
                if (table.Fits(row)) Insert(data, table.name, ColumnValuesOf(table, row));
    CopyFromIndexes(damaged, data, sources);
    data.Run("UPDATE seat SET place = 1 WHERE place = 0 AND player <> (SELECT creator FROM match WHERE id = match)");
    // Skips 100,000 ids, so that no new player gets the friends and matches of a lost one.
    data.Run("UPDATE sqlite_sequence SET seq = seq + 100000");
    transaction.Commit();
}

void RepairRows(Database& data) {
    for (const char* repair :
         {// Restores lost accounts: the players' devices still sign in with their keys.
          "INSERT OR IGNORE INTO account (id, generation, expires, deleted) SELECT c.account, abs(random() % "
          "1000000000), "
          "0, EXISTS (SELECT 1 FROM player p WHERE p.account = c.account AND p.name = 'Deleted') FROM credential c",
          "DELETE FROM match WHERE kind_of(more) <> 'object'",
          "DELETE FROM match WHERE history >= 0 AND status <> 'Complete' AND board = '' "
          "AND id NOT IN (SELECT match FROM board)", // the board is lost
          "DELETE FROM team_member WHERE team NOT IN (SELECT id FROM team)",
          "UPDATE match SET reminders = '[]' WHERE kind_of(reminders) <> 'array'",
          "DELETE FROM league_reward WHERE kind_of(reward) <> 'object'",
          "UPDATE blob SET pieces = '[]' WHERE kind_of(pieces) <> 'array'", "DELETE FROM free_piece",
          "INSERT INTO free_piece SELECT id FROM piece WHERE id NOT IN (SELECT used.value FROM blob, "
          "json_each(pieces) used)",
          "DELETE FROM programme WHERE rules <> '' AND kind_of(rules) <> 'object'",
          "DELETE FROM room_message WHERE kind_of(message) <> 'object'",
          "DELETE FROM rewarded_user WHERE kind_of(state) <> 'object'",
          "UPDATE player SET recent_levels = '[]' WHERE kind_of(recent_levels) <> 'array'"})
        data.Run(repair);
}

void SaveRootPages(Database& data) {
    data.Run("INSERT INTO setting (name, value) SELECT ?, json_group_object(name, rootpage) FROM sqlite_schema "
             "WHERE rootpage > 0 ON CONFLICT DO UPDATE SET value = excluded.value WHERE value <> excluded.value",
             rootPagesSetting);
}

} // namespace backend
