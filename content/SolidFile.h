#pragma once

#include <cstdint>
#include <expected>
#include <filesystem>
#include <fstream>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace client {

/// The metadata of an entry in the file.
struct SolidEntryMeta {
    int id = 0;
    std::vector<int> tags; // keys in the file's table of tags
    std::string meta;
    int contentLength = 0;
    std::int64_t contentOffset = 0; // offset in bytes from the start of the first entry's contents
};

struct SolidEntry {
    int id = 0;
    std::string contents;
    std::vector<std::string> tags;
    std::string metaData;
};

/// A file with many entries, each of which is found by its id and read with a single disk access.
class SolidFile {
public:
    /// Opens a file and keeps it open. The tables are validated against the size of the file. The contents of the
    /// entries are not read.
    static std::expected<SolidFile, std::string> Open(const std::filesystem::path& path);

    const std::string& GlobalMeta() const { return globalMeta; }
    int FileVersion() const { return version; }
    /// Whether the file is long enough for the contents of all entries. False for a truncated file.
    bool IsComplete();

    /// Returns the entry with this id; none if it does not exist. In a truncated file, its contents may be incomplete.
    std::optional<SolidEntry> Get(int id);
    std::vector<SolidEntry> GetByTag(std::string_view tag);
    /// Returns a short description of the file for developers.
    std::string Describe() const;

private:
    SolidEntry Read(const SolidEntryMeta& meta);
    std::int64_t ContentsLength();

    std::filesystem::path path;
    std::ifstream file;
    int version = 0;
    std::string globalMeta;
    std::map<int, std::string> tags;
    std::unordered_map<int, SolidEntryMeta> entries;
    std::vector<int> idsInFileOrder;
    std::int64_t indexOffset = 0; // end of the index in bytes; the contents of the entries begin there
};

struct SolidBuildReport {
    int numEntries = 0;
    int uniqueTags = 0;
    std::int64_t metaLength = 0; // length in bytes of everything before the contents of the entries
    std::int64_t payloadLength = 0;
};

/// Creates a SolidFile. The entries are written in the order in which their ids were first added.
class SolidFileBuilder {
public:
    void AttachGlobalMeta(std::string contents) { globalMeta = std::move(contents); }
    /// Adds an entry. Throws if an entry with this id exists.
    void AddEntry(SolidEntry entry);
    /// Adds or replaces an entry.
    void SetEntry(SolidEntry entry);
    /// Adds an entry whose contents are those of a file.
    void AddFile(const std::filesystem::path& path, int id, std::vector<std::string> tags = {},
                 std::string metaData = {});

    std::string Build(SolidBuildReport* report = nullptr) const;
    std::expected<SolidBuildReport, std::string> Write(const std::filesystem::path& path) const;

private:
    std::string globalMeta;
    std::vector<SolidEntry> entries;
    std::unordered_map<int, std::size_t> positions;
};

} // namespace client
