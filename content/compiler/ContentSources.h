#pragma once

#include <boost/json.hpp>

#include <expected>
#include <filesystem>
#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace client {

/// A content record as described in its source file. Names of other records are already replaced with their ids.
struct ContentSource {
    std::string name;
    int id = 0;
    boost::json::object data;
    std::string fileName;
    std::string fileCheckSum;
};

/// Assigns ids to the names of content records. A table lists the ids that code or old saves refer to. All other ids
/// are hashes of the names.
class ContentIds {
public:
    static std::expected<ContentIds, std::string> Read(const std::filesystem::path& table);
    int IdOf(std::string_view name) const;

private:
    std::map<std::string, int, std::less<>> assignedIds;
};

/// Reads all .json files in a folder and its subfolders. Returns an error if a file is invalid, or if two files have
/// the same name or id.
std::expected<std::vector<ContentSource>, std::string> ReadContentSources(const std::filesystem::path& folder,
                                                                          const ContentIds& ids);

} // namespace client
