#include "levels/HintDatabase.h"

#include "platform/core/Files.h"
#include "platform/core/Log.h"

#include <boost/algorithm/string/case_conv.hpp>

namespace client {

namespace {

std::string ToLower(std::string_view word) { return boost::to_lower_copy(std::string(word)); }

} // namespace

void HintDatabase::AddWord(std::string_view word) {
    auto lower = ToLower(word);
    if (wordIds.try_emplace(lower, int(words.size())).second) words.push_back({std::move(lower), {}, {}});
}

void HintDatabase::AddClue(std::string_view word, std::string clue) {
    if (auto* entry = Find(word)) {
        entry->clues.push_back(std::move(clue));
        ++totalClues;
    }
}

void HintDatabase::AddIconClue(std::string_view word, std::string icon) {
    if (auto* entry = Find(word)) {
        entry->icons.push_back(std::move(icon));
        ++totalClues;
    }
}

bool HintDatabase::IsKnownWord(std::string_view word) const { return wordIds.contains(ToLower(word)); }

int HintDatabase::GetWordID(std::string_view word) const { return wordIds.at(ToLower(word)); }

const std::vector<std::string>& HintDatabase::GetClues(std::string_view word) const { return Get(word).clues; }

const std::string* HintDatabase::GetShortestClue(std::string_view word) const { return ShortestClue(GetClues(word)); }

int HintDatabase::IconCount(std::string_view word) const { return int(Get(word).icons.size()); }

HintDatabase::Entry* HintDatabase::Find(std::string_view word) {
    const auto found = wordIds.find(ToLower(word));
    return found == wordIds.end() ? nullptr : &words[found->second];
}

std::string HintDatabase::Entry::Record() const {
    std::string record = word;
    for (const auto& clue : clues) record += '[' + clue;
    record += ']';
    for (const auto& icon : icons) record += icon + ']';
    return record + '\n';
}

std::string HintDatabase::GenerateDatabase() const {
    std::string text;
    for (const auto& entry : words) text += entry.Record();
    return text;
}

std::vector<int> HintDatabase::GenerateOffsetIndex() const {
    std::vector<int> offsets;
    int offset = 0;
    for (const auto& entry : words) {
        offsets.push_back(offset);
        offset += int(entry.Record().size());
    }
    return offsets;
}

std::string HintDatabase::GenerateJSONDatabase() const {
    boost::json::array clues, lookup;
    for (const auto& entry : words) {
        clues.push_back({{"word", entry.word},
                         {"hints", boost::json::value_from(entry.clues)},
                         {"iconHints", boost::json::value_from(entry.icons)}});
        lookup.push_back({{"wordId", lookup.size()}, {"word", entry.word}});
    }
    return boost::json::serialize(boost::json::object{{"clues", std::move(clues)}, {"lookup", std::move(lookup)}});
}

std::expected<void, std::string> HintDatabase::WriteHaveReport(const std::filesystem::path& haveFile,
                                                               std::string_view delim,
                                                               std::string_view fauxFreq) const {
    std::string text;
    for (const auto& entry : words) text += fmt::format("{}{}{}\n", entry.word, delim, fauxFreq);
    if (const int error = platform::ReplaceFile(haveFile, text)) return std::unexpected(std::strerror(error));
    logger.Error("Wrote {} using delim {} - {} valid hints", std::filesystem::absolute(haveFile).string(), delim,
                 words.size());
    return {};
}

void HintDatabase::LogContents() const {
    logger.Info("Word database contains {} words and {} clues ", words.size(), totalClues);
}

const std::string* ShortestClue(const std::vector<std::string>& clues) {
    const auto shortest = std::ranges::min_element(clues, {}, [](const auto& clue) { return clue.size(); });
    return shortest == clues.end() ? nullptr : &*shortest;
}

} // namespace client
