#include "backend/DamagedFile.h"

namespace backend {

namespace {

using Page = DamagedFile::Page;

constexpr std::size_t defaultPageSize = 8192, headerSize = 100, walHeaderSize = 32, frameHeaderSize = 24;
constexpr std::uint64_t maxRowBytes = 64 << 20;
enum Kind : unsigned char { IndexNode = 2, TableNode = 5, IndexLeaf = 10, TableLeaf = 13 };

/// Reads fields from bytes that may be damaged. If a field extends past the end, its value is meaningless, and
/// `isBroken` becomes true.
struct Cursor {
    std::string_view rest;
    bool isBroken = false;

    std::string_view Take(std::uint64_t size) {
        isBroken |= size > rest.size();
        const std::string_view taken = rest.substr(0, size);
        rest.remove_prefix(taken.size());
        return taken;
    }
    std::int64_t Number(std::size_t size) { // big-endian, signed
        std::uint64_t number = 0;
        const std::string_view bytes = Take(size);
        if (!bytes.empty() && (bytes[0] & 0x80)) number = ~std::uint64_t(0);
        for (const char byte : bytes) number = number << 8 | static_cast<unsigned char>(byte);
        return std::int64_t(number);
    }
    /// Reads a varint: seven bits in each byte, eight in the ninth.
    std::uint64_t Varint() {
        std::uint64_t number = 0;
        for (int i = 0; i < 9; ++i) {
            const auto byte = static_cast<unsigned char>(Number(1));
            if (i == 8) return number << 8 | byte;
            number = number << 7 | (byte & 0x7f);
            if (!(byte & 0x80)) break;
        }
        return number;
    }
};

std::uint32_t NumberAt(std::string_view bytes, std::size_t at, std::size_t size = 4) {
    const std::uint64_t number = at < bytes.size() ? std::uint64_t(Cursor{bytes.substr(at)}.Number(size)) : 0;
    return std::uint32_t(number & ((std::uint64_t(1) << 8 * size) - 1));
}

std::size_t HeaderSizeOf(Page page) { return page == 1 ? headerSize : 0; }

/// Decodes a record: the columns' types, then their values. Empty if it is truncated.
std::vector<Value> ReadRecord(std::string_view record) {
    Cursor types{record};
    const std::uint64_t size = types.Varint();
    if (types.isBroken || size > record.size()) return {};
    Cursor content{record.substr(size)};
    types.rest = types.rest.substr(0, size - std::min<std::uint64_t>(size, record.size() - types.rest.size()));
    std::vector<Value> values;
    while (!types.rest.empty()) {
        constexpr std::array sizes{0, 1, 2, 3, 4, 6, 8};
        const std::uint64_t type = types.Varint();
        if (type == 0)
            values.emplace_back();
        else if (type < sizes.size())
            values.emplace_back(content.Number(std::size_t(sizes[type])));
        else if (type == 8 || type == 9)
            values.emplace_back(std::int64_t(type - 8));
        else if (type < 12) // floats, which no column holds, and reserved types
            return {};
        else
            values.emplace_back(std::string(content.Take((type - 12) / 2)));
    }
    return types.isBroken || content.isBroken ? std::vector<Value>() : values;
}

/// Computes the checksums of a WAL. The checksum of each frame continues from that of the previous frame.
struct WalChecksum {
    bool isBigEndian;
    std::uint32_t first = 0, second = 0;

    void Add(std::string_view bytes) {
        const auto word = [&](std::size_t at) {
            const std::uint32_t number = NumberAt(bytes, at);
            return isBigEndian ? number : std::byteswap(number);
        };
        for (std::size_t at = 0; at + 8 <= bytes.size(); at += 8) {
            first += word(at) + second;
            second += word(at + 4) + first;
        }
    }
    bool Matches(std::string_view bytes, std::size_t at) const {
        return NumberAt(bytes, at) == first && NumberAt(bytes, at + 4) == second;
    }
};

std::string ReadAt(std::ifstream& file, std::streamoff at, std::size_t size) {
    std::string bytes(size, '\0');
    file.clear();
    file.seekg(at);
    file.read(bytes.data(), std::streamsize(size));
    bytes.resize(std::size_t(std::max<std::streamsize>(file.gcount(), 0)));
    return bytes;
}

} // namespace

DamagedFile::DamagedFile(const std::filesystem::path& path) : file(path, std::ios::binary), pageSize(defaultPageSize) {
    constexpr std::string_view signature("SQLite format 3\0", 16);
    const std::string header = ReadAt(file, 0, headerSize);
    const std::size_t storedPageSize = NumberAt(header, 16, 2);
    if (header.starts_with(signature) && storedPageSize >= 512 && std::has_single_bit(storedPageSize))
        pageSize = storedPageSize;
    std::error_code error;
    pageCount = Page(std::filesystem::file_size(path, error) / pageSize);
    ReadWal(path.string() + "-wal");
    isKnown.resize(pageCount + 1);
    const std::string firstPage = Read(1);
    if (!firstPage.starts_with(signature)) return;
    version = NumberAt(firstPage, 60);
    MarkFreePages();
}

void DamagedFile::ReadWal(const std::filesystem::path& path) {
    wal.open(path, std::ios::binary);
    const std::string header = ReadAt(wal, 0, walHeaderSize);
    if (header.size() < walHeaderSize || NumberAt(header, 8) != pageSize) return;
    WalChecksum checksum{.isBigEndian = (NumberAt(header, 0) & 1) != 0};
    checksum.Add(std::string_view(header).substr(0, 24));
    if (!checksum.Matches(header, 24)) return;
    std::map<Page, std::streamoff> transactionPages; // pages of one transaction, valid once its last page is read
    for (std::streamoff at = walHeaderSize;; at += std::streamoff(frameHeaderSize + pageSize)) {
        const std::string frame = ReadAt(wal, at, frameHeaderSize + pageSize);
        if (frame.size() < frameHeaderSize + pageSize || frame.substr(8, 8) != header.substr(16, 8)) return;
        checksum.Add(std::string_view(frame).substr(0, 8));
        checksum.Add(std::string_view(frame).substr(frameHeaderSize));
        if (!checksum.Matches(frame, 16)) return;
        transactionPages[NumberAt(frame, 0)] = at + std::streamoff(frameHeaderSize);
        const Page pages = NumberAt(frame, 4);
        if (!pages) continue;
        pageCount = pages;
        for (const auto& [page, offset] : std::exchange(transactionPages, {})) walOffsets[page] = offset;
    }
}

std::string DamagedFile::Read(Page page) {
    if (page == 0 || page > pageCount) return {};
    if (const auto found = walOffsets.find(page); found != walOffsets.end())
        return ReadAt(wal, found->second, pageSize);
    return ReadAt(file, std::streamoff(page - 1) * std::streamoff(pageSize), pageSize);
}

void DamagedFile::MarkFreePages() {
    for (Page trunkPage = NumberAt(Read(1), 32); trunkPage > 0 && trunkPage <= pageCount && !isKnown[trunkPage];) {
        isKnown[trunkPage] = true;
        const std::string page = Read(trunkPage);
        const std::size_t entries = std::min<std::size_t>(NumberAt(page, 4), pageSize / 4 - 2);
        for (std::size_t i = 0; i < entries; ++i)
            if (const Page free = NumberAt(page, 8 + 4 * i); free <= pageCount) isKnown[free] = true;
        trunkPage = NumberAt(page, 0);
    }
}

DamagedFile::Tree DamagedFile::FindTree(Page root) {
    Tree tree;
    std::vector<Page> pendingPages{root};
    while (!pendingPages.empty()) {
        const Page number = pendingPages.back();
        pendingPages.pop_back();
        const std::string page = Read(number);
        const std::size_t start = HeaderSizeOf(number);
        const int kind = page.size() > start ? page[start] : 0;
        const bool isNode = kind == IndexNode || kind == TableNode;
        if ((!isNode && kind != IndexLeaf && kind != TableLeaf) || isKnown[number]) {
            tree.isBroken = true;
            continue;
        }
        isKnown[number] = true;
        if (kind != TableNode) tree.pages.push_back(number);
        if (!isNode) continue;
        const std::size_t cellCount = NumberAt(page, start + 3, 2);
        pendingPages.push_back(NumberAt(page, start + 8));
        for (std::size_t i = 0; i < cellCount && i < pageSize / 2; ++i)
            pendingPages.push_back(NumberAt(page, NumberAt(page, start + 12 + 2 * i, 2)));
    }
    return tree;
}

std::vector<Page> DamagedFile::OrphanedPages() {
    std::vector<Page> orphans;
    for (Page page = 1; page <= pageCount; ++page)
        if (!isKnown[page] && !Rows(page).empty()) orphans.push_back(page);
    return orphans;
}

bool DamagedFile::HasRowids(Page page) {
    const std::string bytes = Read(page);
    return bytes.size() > HeaderSizeOf(page) && bytes[HeaderSizeOf(page)] == TableLeaf;
}

std::vector<DamagedFile::Row> DamagedFile::Rows(Page number) {
    const std::string page = Read(number);
    const std::size_t start = HeaderSizeOf(number);
    const int kind = page.size() > start ? page[start] : 0;
    if (kind != IndexNode && kind != IndexLeaf && kind != TableLeaf) return {};
    const std::size_t maxLocal = kind == TableLeaf ? pageSize - 35 : (pageSize - 12) * 64 / 255 - 23;
    const std::size_t minLocal = (pageSize - 12) * 32 / 255 - 23;
    const std::size_t cellCount = std::min<std::size_t>(NumberAt(page, start + 3, 2), pageSize / 2);
    std::vector<Row> rows;
    for (std::size_t i = 0; i < cellCount; ++i) {
        const std::size_t at = NumberAt(page, start + (kind == IndexNode ? 12 : 8) + 2 * i, 2);
        if (at < start || at >= page.size()) continue;
        Cursor cell{std::string_view(page).substr(at)};
        if (kind == IndexNode) cell.Take(4);
        const std::uint64_t size = cell.Varint();
        Row row;
        if (kind == TableLeaf) row.id = std::int64_t(cell.Varint());
        if (size > maxRowBytes) continue;
        // A long record continues on overflow pages. `local` is the number of its bytes on this page. If that exceeds
        // `maxLocal`, the page holds only `minLocal` bytes.
        const std::size_t local = minLocal + (size - minLocal) % (pageSize - 4);
        std::string record(cell.Take(size <= maxLocal ? size : local <= maxLocal ? local : minLocal));
        for (Page next = record.size() < size ? Page(cell.Number(4)) : 0; next != 0 && record.size() < size;) {
            const std::string overflow = Read(next);
            if (overflow.size() < pageSize) break;
            record.append(overflow, 4, size - record.size());
            next = NumberAt(overflow, 0);
        }
        if (record.size() == size) row.values = ReadRecord(record);
        if (!row.values.empty()) rows.push_back(std::move(row));
    }
    return rows;
}

} // namespace backend
