#pragma once

#include <boost/json.hpp>

#include <expected>
#include <filesystem>
#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace client {

/// A record as its source file describes it, with ids where the file has names.
struct ContentSource {
    std::string name;
    int id = 0;
    boost::json::object data;
    std::string fileName;
    std::string fileCheckSum;
};

/// Maps the names of records to ids. Ids that code or old saves rely on are in a table, "name TAB id" on each line. All
/// others are hashes of the name, so they need not be assigned.
class ContentIds {
public:
    static std::expected<ContentIds, std::string> Read(const std::filesystem::path& table);
    int IdOf(std::string_view name) const;

private:
    std::map<std::string, int, std::less<>> assignedIds;
};

/// Reads every .json file below a folder, in the order of their paths.
std::expected<std::vector<ContentSource>, std::string> ReadContentSources(const std::filesystem::path& folder,
                                                                          const ContentIds& ids);

} // namespace client
