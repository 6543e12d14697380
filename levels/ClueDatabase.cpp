#include "levels/ClueDatabase.h"

#include "app/util/Lists.h"
#include "app/util/StringUtils.h"
#include "levels/HintDatabase.h"
#include "platform/core/Log.h"

namespace client {

namespace {

const platform::Log databaseLog("client.QuibbletLevelTemplateManager");

constexpr std::string_view pictureMark = "icon:";

std::vector<std::string_view> SplitTrimmed(std::string_view text, char separator) {
    std::vector<std::string_view> pieces;
    for (const auto piece : std::views::split(text, separator)) pieces.push_back(Trim(std::string_view(piece)));
    return pieces;
}

} // namespace

const std::string* QuibbletParsedClueset::ShortestWordClue() const { return ShortestClue(WordClues); }

std::vector<int> WithoutSecondGap(const std::vector<std::string>& clues, std::vector<int> clueIndices, bool hasGap) {
    const auto hasGapAt = [&](int clueIndex) { return IsMissingPieceHint(clues[clueIndex]); };
    if (hasGap && !std::ranges::all_of(clueIndices, hasGapAt)) std::erase_if(clueIndices, hasGapAt);
    return clueIndices;
}

std::expected<QuibbletParsedClueset, std::string> ParseClueSet(std::string_view record) {
    const auto parts = SplitTrimmed(record, ']');
    const auto clues = SplitTrimmed(parts.empty() ? std::string_view() : parts[0], '[');
    if (clues.size() < 2) return std::unexpected("hint didn't have enough parts");
    if (clues[0].empty()) return std::unexpected("the record has no word");

    QuibbletParsedClueset clueSet{.Word = std::string(clues[0])};
    for (const auto clue : clues | std::views::drop(1))
        if (!clue.empty()) (clue.starts_with(pictureMark) ? clueSet.IconClues : clueSet.WordClues).emplace_back(clue);
    for (const auto icon : parts | std::views::drop(1))
        if (!icon.empty()) clueSet.IconClues.emplace_back(icon);
    if (clueSet.WordClues.empty()) return std::unexpected("No word clues available!");
    return clueSet;
}

bool IsMissingPieceHint(std::string_view hintText) { return hintText.contains('_'); }

bool IsBlacklistedIcon(std::string_view iconName) {
    static constexpr std::string_view names[] = {"icon_riot", "icon_riots",   "icon_trace", "icon_traces", "icon_rs",
                                                 "icon_ne",   "icon_imaging", "icon_canon", "icon_native"};
    return Contains(names, iconName);
}

std::expected<std::string, std::string> ClueDatabase::ReadRecord(int wordId) const {
    std::ifstream stream(file, std::ios::binary | std::ios::ate);
    const std::streamoff size = stream.tellg();
    const std::streamoff start = offsets[wordId];
    const std::streamoff end = wordId + 1 < int(offsets.size()) ? std::streamoff(offsets[wordId + 1]) : size;
    if (!stream || start < 0 || end <= start || end > size) return std::unexpected("the record is not in the file");
    std::string record(size_t(end - start), '\0');
    stream.seekg(start);
    if (!stream.read(record.data(), end - start)) return std::unexpected("the file cannot be read");
    return record;
}

const QuibbletParsedClueset* ClueDatabase::Fetch(int wordId) {
    if (const auto cached = parsed.find(wordId); cached != parsed.end()) return &cached->second;
    if (wordId < 0 || wordId >= int(offsets.size())) {
        databaseLog.Error("Unknown word id {}", wordId);
        return nullptr;
    }
    const auto record = ReadRecord(wordId);
    auto clueSet = record ? ParseClueSet(*record) : std::unexpected(record.error());
    if (!clueSet) {
        databaseLog.Error("Failed to parse clue for word id {}: {}", wordId, clueSet.error());
        return nullptr;
    }
    return &parsed.emplace(wordId, std::move(*clueSet)).first->second;
}

} // namespace client
