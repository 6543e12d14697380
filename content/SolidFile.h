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

/// An entry's row in the tables of the file.
struct SolidEntryMeta {
    int id = 0;
    std::vector<int> tags; // indexes into the tag table
    std::string meta;
    int contentLength = 0;
    std::int64_t contentOffset = 0; // from the start of all contents
};

struct SolidEntry {
    int id = 0;
    std::string contents;
    std::vector<std::string> tags;
    std::string metaData;
};

/// A file of many records, each found by its id with one read. The tables come first; opening reads nothing else.
/// Little-endian: version, length and bytes of the global metadata, tags, entries, then all contents without a gap.
class SolidFile {
public:
    /// Opens a file and keeps it open. Its tables are checked against its size; its contents are not looked at.
    static std::expected<SolidFile, std::string> Open(const std::filesystem::path& path);

    const std::string& GlobalMeta() const { return globalMeta; }
    int FileVersion() const { return version; }
    /// Whether the file is long enough for all of its contents.
    bool IsComplete();

    /// Returns none for an unknown id. In a truncated file an entry may be shorter than it was.
    std::optional<SolidEntry> Get(int id);
    std::vector<SolidEntry> GetByTag(std::string_view tag);
    /// Returns a summary of the file in a few lines.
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
    std::vector<int> idsInFileOrder; // ids as the file lists them
    std::int64_t indexOffset = 0;
};

struct SolidBuildReport {
    int numEntries = 0;
    int uniqueTags = 0;
    std::int64_t metaLength = 0; // everything ahead of the contents
    std::int64_t payloadLength = 0;
};

/// Builds a SolidFile. Entries keep the order in which their ids were first added.
class SolidFileBuilder {
public:
    void AttachGlobalMeta(std::string contents) { globalMeta = std::move(contents); }
    /// Throws if the id exists.
    void AddEntry(SolidEntry entry);
    /// Adds or replaces an entry.
    void SetEntry(SolidEntry entry);
    /// Adds an entry that holds a whole file.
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
