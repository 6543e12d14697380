#include "content/SolidFile.h"

#include "app/util/GameFile.h"

namespace client {

namespace {

/// Reads the tables at the beginning of the file. Compares every length and count with the size of the remaining file
/// before allocating memory for it.
class TableReader {
public:
    TableReader(std::ifstream& file, std::int64_t size) : file(file), bytesLeft(size) {}

    template <std::integral Number> Number Read() {
        std::array<char, sizeof(Number)> bytes;
        ReadBytes(bytes.data(), bytes.size());
        return std::bit_cast<Number>(bytes);
    }
    /// Reads the number of items that follow. Each takes at least `size` bytes. Throws if the rest of the file is too
    /// short for them.
    int ReadCount(int size) {
        const int count = Read<std::int32_t>();
        if (count < 0 || std::int64_t(count) * size > bytesLeft) throw std::runtime_error("damaged tables");
        return count;
    }
    std::string ReadString() {
        std::string bytes(ReadCount(1), '\0');
        ReadBytes(bytes.data(), bytes.size());
        return bytes;
    }

private:
    void ReadBytes(char* target, std::int64_t size) {
        if (size > bytesLeft || !file.read(target, size)) throw std::runtime_error("unexpected end of file");
        bytesLeft -= size;
    }

    std::ifstream& file;
    std::int64_t bytesLeft;
};

SolidEntryMeta ReadEntry(TableReader& reader) {
    SolidEntryMeta entry{.id = reader.Read<std::int32_t>()};
    entry.contentOffset = reader.Read<std::int64_t>();
    entry.contentLength = reader.Read<std::int32_t>();
    entry.tags.resize(reader.ReadCount(4));
    for (int& tag : entry.tags) tag = reader.Read<std::int32_t>();
    entry.meta = reader.ReadString();
    return entry;
}

template <std::integral Number> void Append(std::string& bytes, Number value) {
    const auto raw = std::bit_cast<std::array<char, sizeof(Number)>>(value);
    bytes.append(raw.data(), raw.size());
}
void AppendBytes(std::string& bytes, std::string_view text) {
    Append(bytes, std::int32_t(text.size()));
    bytes += text;
}

} // namespace

static_assert(std::endian::native == std::endian::little);

std::expected<SolidFile, std::string> SolidFile::Open(const std::filesystem::path& path) {
    std::error_code error;
    const auto size = std::filesystem::file_size(path, error);
    if (error) return std::unexpected(path.string() + "did not exist");
    SolidFile result;
    result.path = path;
    result.file.open(path, std::ios::binary);
    try {
        TableReader reader(result.file, std::int64_t(size));
        result.version = reader.Read<std::int32_t>();
        result.globalMeta = reader.ReadString();
        for (int i = reader.ReadCount(8); i > 0; --i) {
            std::string name = reader.ReadString();
            result.tags[reader.Read<std::int32_t>()] = std::move(name);
        }
        const int count = reader.ReadCount(24);
        result.entries.reserve(count);
        result.idsInFileOrder.reserve(count);
        for (int i = 0; i < count; ++i) {
            SolidEntryMeta entry = ReadEntry(reader);
            const int id = entry.id;
            if (result.entries.insert_or_assign(id, std::move(entry)).second) result.idsInFileOrder.push_back(id);
        }
        result.indexOffset = result.file.tellg();
    } catch (const std::runtime_error& problem) {
        return std::unexpected(fmt::format("{} could not be read: {}", path.string(), problem.what()));
    }
    return result;
}

std::int64_t SolidFile::ContentsLength() {
    file.clear();
    file.seekg(0, std::ios::end);
    return std::int64_t(file.tellg()) - indexOffset;
}

bool SolidFile::IsComplete() {
    const std::int64_t availableLength = ContentsLength();
    return std::ranges::all_of(entries | std::views::values, [=](const SolidEntryMeta& entry) {
        return entry.contentOffset >= 0 && entry.contentLength >= 0 && entry.contentLength <= availableLength &&
               entry.contentOffset <= availableLength - entry.contentLength;
    });
}

SolidEntry SolidFile::Read(const SolidEntryMeta& meta) {
    SolidEntry entry{.id = meta.id, .metaData = meta.meta};
    for (const int tag : meta.tags) {
        const auto name = tags.find(tag);
        if (name == tags.end()) throw std::runtime_error(fmt::format("entry {} has an unknown tag {}", meta.id, tag));
        entry.tags.push_back(name->second);
    }
    const std::int64_t availableLength = ContentsLength();
    if (meta.contentOffset < 0 || meta.contentLength < 0 || meta.contentOffset >= availableLength) return entry;
    entry.contents.resize(std::min<std::int64_t>(meta.contentLength, availableLength - meta.contentOffset));
    file.seekg(indexOffset + meta.contentOffset);
    file.read(entry.contents.data(), std::int64_t(entry.contents.size()));
    entry.contents.resize(file.gcount());
    return entry;
}

std::optional<SolidEntry> SolidFile::Get(int id) {
    const auto entry = entries.find(id);
    if (entry == entries.end()) return std::nullopt;
    return Read(entry->second);
}

std::vector<SolidEntry> SolidFile::GetByTag(std::string_view tag) {
    std::vector<SolidEntry> result;
    const auto tagEntry =
        std::ranges::find(tags, tag, [](const auto& known) { return std::string_view(known.second); });
    if (tagEntry == tags.end()) return result;
    for (const int id : idsInFileOrder)
        if (const auto& entry = entries.at(id); std::ranges::count(entry.tags, tagEntry->first))
            result.push_back(Read(entry));
    return result;
}

std::string SolidFile::Describe() const {
    return fmt::format(
        "Solid File - Version {}\nLoaded from file {}\n{}\nTotal Entries {}\nUnique Tags {}\nIndex offset {}\n",
        version, path.string(),
        globalMeta.empty() ? "No global metadata" : fmt::format("Global Meta Data Length {}", globalMeta.size()),
        entries.size(), tags.size(), indexOffset);
}

void SolidFileBuilder::AddEntry(SolidEntry entry) {
    if (positions.contains(entry.id)) throw std::logic_error(fmt::format("Entry {} already exists", entry.id));
    SetEntry(std::move(entry));
}

void SolidFileBuilder::SetEntry(SolidEntry entry) {
    const auto [position, isNew] = positions.try_emplace(entry.id, entries.size());
    if (isNew)
        entries.push_back(std::move(entry));
    else
        entries[position->second] = std::move(entry);
}

void SolidFileBuilder::AddFile(const std::filesystem::path& path, int id, std::vector<std::string> tags,
                               std::string metaData) {
    auto contents = ReadAllText(path);
    if (!contents) throw std::runtime_error(fmt::format("Provided file {} could not be found", path.string()));
    AddEntry({id, std::move(*contents), std::move(tags), std::move(metaData)});
}

std::string SolidFileBuilder::Build(SolidBuildReport* report) const {
    std::vector<std::string_view> tags; // in the file, the indices of tags begin with 1
    const auto indexOf = [&](std::string_view tag) {
        const auto known = std::ranges::find(tags, tag);
        const auto index = known - tags.begin();
        if (known == tags.end()) tags.push_back(tag);
        return std::int32_t(index + 1);
    };

    std::string table, contents;
    for (const SolidEntry& entry : entries) {
        Append(table, std::int32_t(entry.id));
        Append(table, std::int64_t(contents.size()));
        Append(table, std::int32_t(entry.contents.size()));
        Append(table, std::int32_t(entry.tags.size()));
        for (const std::string& tag : entry.tags) Append(table, indexOf(tag));
        AppendBytes(table, entry.metaData);
        contents += entry.contents;
    }

    std::string fileBytes;
    Append(fileBytes, std::int32_t(1)); // version of the file format
    AppendBytes(fileBytes, globalMeta);
    Append(fileBytes, std::int32_t(tags.size()));
    for (std::size_t i = 0; i < tags.size(); ++i) {
        AppendBytes(fileBytes, tags[i]);
        Append(fileBytes, std::int32_t(i + 1));
    }
    Append(fileBytes, std::int32_t(entries.size()));
    fileBytes += table;
    if (report)
        *report = {int(entries.size()), int(tags.size()), std::int64_t(fileBytes.size()),
                   std::int64_t(contents.size())};
    return fileBytes + contents;
}

std::expected<SolidBuildReport, std::string> SolidFileBuilder::Write(const std::filesystem::path& path) const {
    SolidBuildReport report;
    const auto written = WriteAllText(path, Build(&report));
    if (!written) return std::unexpected(written.error());
    return report;
}

} // namespace client
