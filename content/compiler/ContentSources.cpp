#include "content/compiler/ContentSources.h"

#include "app/util/GameFile.h"
#include "app/util/HashUtils.h"
#include "app/util/Json.h"
#include "app/util/StringUtils.h"

namespace client {

namespace {

constexpr int FirstFreeId = 200001;

using NamesAndIds = std::map<std::string, int, std::less<>>;

bool IsRecordName(std::string_view text) { return text.starts_with("e_"); }

/// Replaces the names of records in `value` with their ids. Returns an error that contains the first unknown name.
std::expected<void, std::string> ReplaceNames(json::value& value, const NamesAndIds& records) {
    const auto idOf = [&](std::string_view name) -> std::expected<int, std::string> {
        const auto record = records.find(name);
        if (record == records.end()) return std::unexpected(std::string(name));
        return record->second;
    };
    if (value.is_string() && IsRecordName(value.get_string())) {
        const auto id = idOf(value.get_string());
        if (!id) return std::unexpected(id.error());
        value = *id;
    } else if (value.is_array()) {
        for (auto& element : value.get_array())
            if (const auto done = ReplaceNames(element, records); !done) return done;
    } else if (value.is_object()) {
        json::object replaced;
        for (auto& [key, element] : value.get_object()) {
            if (const auto done = ReplaceNames(element, records); !done) return done;
            const auto id = IsRecordName(key) ? idOf(key) : 0;
            if (!id) return std::unexpected(id.error());
            replaced.emplace(IsRecordName(key) ? std::to_string(*id) : std::string(key), std::move(element));
        }
        value = std::move(replaced);
    }
    return {};
}

std::expected<ContentSource, std::string> ReadSource(const std::filesystem::path& file) {
    const auto text = ReadAllText(file);
    if (!text) return std::unexpected(text.error());
    auto data = ParseJsonObject(*text);
    if (!data) return std::unexpected(fmt::format("Caught exception parsing {} {}", file.string(), data.error()));
    ContentSource source{.name = SafeGetString(*data, "entityTemplateId"),
                         .data = std::move(*data),
                         .fileName = file.string(),
                         .fileCheckSum = CreateMD5(*text)};
    if (!source.data.contains("entityTemplateId"))
        return std::unexpected("Raw entity template didn't have an entity template id " + source.fileName);
    if (source.name.empty())
        return std::unexpected("Raw entity template didn't have a valid string " + source.fileName);
    if (!IsRecordName(source.name))
        return std::unexpected(file.string() + ": \"entityTemplateId\" must be a name that begins with e_");
    return source;
}

} // namespace

std::expected<ContentIds, std::string> ContentIds::Read(const std::filesystem::path& table) {
    const auto text = ReadAllText(table);
    if (!text) return std::unexpected(text.error());
    ContentIds result;
    std::istringstream lines(*text);
    for (std::string line; std::getline(lines, line);) {
        if (Trim(line).empty()) continue;
        const auto tab = line.find('\t');
        const auto id = ParseNumber<int>(tab == line.npos ? "" : std::string_view(line).substr(tab + 1));
        if (!id || *id <= 0 || !result.assignedIds.emplace(line.substr(0, tab), *id).second)
            return std::unexpected(fmt::format("{}: wrong line \"{}\"", table.string(), line));
    }
    return result;
}

int ContentIds::IdOf(std::string_view name) const {
    if (const auto known = assignedIds.find(name); known != assignedIds.end()) return known->second;
    const auto number = std::stoul(CreateMD5(name).substr(0, 8), nullptr, 16);
    return FirstFreeId + int(number % (std::numeric_limits<int>::max() - FirstFreeId));
}

std::expected<std::vector<ContentSource>, std::string> ReadContentSources(const std::filesystem::path& folder,
                                                                          const ContentIds& ids) {
    std::vector<ContentSource> sources;
    NamesAndIds idsByName;
    std::map<int, std::string> namesById;
    for (const auto& file : GatherFiles(folder, false)) {
        if (file.extension() != ".json") continue;
        auto source = ReadSource(file);
        if (!source) return std::unexpected(source.error());
        source->id = ids.IdOf(source->name);
        if (!idsByName.emplace(source->name, source->id).second)
            return std::unexpected(
                fmt::format("{}: Duplicate entity template name {}", source->fileName, source->name));
        if (const auto [existing, isNew] = namesById.emplace(source->id, source->name); !isNew)
            return std::unexpected(fmt::format("Encountered duplicate id {} on et named {}: {} has the same id; change "
                                               "one of them in the table of ids",
                                               source->id, source->name, existing->second));
        sources.push_back(std::move(*source));
    }
    for (ContentSource& source : sources) {
        json::value data = std::move(source.data);
        if (const auto done = ReplaceNames(data, idsByName); !done)
            return std::unexpected(
                fmt::format("{}: {} names {}, which does not exist", source.fileName, source.name, done.error()));
        source.data = std::move(data.get_object());
    }
    return sources;
}

} // namespace client
