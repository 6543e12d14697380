#pragma once

#include "backend/Database.h"

#include <fstream>

namespace backend {

/// Reads an SQLite file page by page. SQLite itself loses a whole table if one of its inner pages is damaged.
class DamagedFile {
public:
    using Page = std::uint32_t;
    struct Row {
        Id id = 0; ///< the rowid; 0 in indexes and WITHOUT ROWID tables
        std::vector<Value> values;
    };
    /// The pages with the rows of one table or index. `isBroken` is true if some of the pages are missing.
    struct Tree {
        std::vector<Page> pages;
        bool isBroken = false;
    };

    /// Opens the database file and its WAL. Ignores the WAL from the first invalid frame on.
    explicit DamagedFile(const std::filesystem::path& file);

    /// Returns the schema version; 0 if it is unreadable.
    std::uint32_t Version() const { return version; }
    Tree FindTree(Page root);
    /// Returns the pages with rows that FindTree has not found yet.
    std::vector<Page> OrphanedPages();
    /// Whether the page contains rows of a table with rowids.
    bool HasRowids(Page page);
    /// Returns the rows that can be read completely.
    std::vector<Row> Rows(Page page);

private:
    void ReadWal(const std::filesystem::path& wal);
    std::string Read(Page page);
    void MarkFreePages();

    std::ifstream file, wal;
    std::map<Page, std::streamoff> walOffsets; ///< for each page with a newer version in the WAL, its offset there
    std::size_t pageSize;
    Page pageCount = 0;
    std::uint32_t version = 0;
    std::vector<bool> isKnown; ///< for each page: whether it is free, or belongs to a tree that was found
};

} // namespace backend
