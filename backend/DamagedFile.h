#pragma once

#include "backend/Database.h"

#include <fstream>

namespace backend {

/// Reads a database's file by its pages. SQLite gives up a whole table where one page above its rows is damaged; here
/// each page tells what it holds.
class DamagedFile {
public:
    using Page = std::uint32_t;
    struct Row {
        Id id = 0; ///< of tables that number their rows
        std::vector<Value> values;
    };
    /// The pages below a root that hold rows, and whether some of them cannot be found any more.
    struct Tree {
        std::vector<Page> pages;
        bool isBroken = false;
    };

    /// With the journal beside it, as far as that is whole.
    explicit DamagedFile(const std::filesystem::path& file);

    /// How many changes of its tables the file has seen; 0 when it does not say.
    std::uint32_t Version() const { return version; }
    Tree Find(Page root);
    /// Pages with rows that belong to no tree found so far.
    std::vector<Page> Rest();
    /// Whether its rows are numbered, and do not lie in the order of a key.
    bool IsNumbered(Page page);
    /// Without those that cannot be read to their end.
    std::vector<Row> Rows(Page page);

private:
    void ReadJournal(const std::filesystem::path& journal);
    std::string Read(Page page);
    void FindFree();

    std::ifstream file, journal;
    std::map<Page, std::streamoff> newer; ///< where the journal has it
    std::size_t pageSize;
    Page count = 0;
    std::uint32_t version = 0;
    std::vector<bool> isKnown; ///< free, or in a tree that was found
};

} // namespace backend
