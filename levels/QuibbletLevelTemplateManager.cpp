#include "levels/QuibbletLevelTemplateManager.h"

#include "app/Environment.h"
#include "app/util/ApplicationVersion.h"
#include "app/util/GameFile.h"
#include "app/util/Guid.h"
#include "levels/SoloLevels.h"
#include "platform/core/Log.h"

namespace client {

using game::QuibbletGameState;
using game::QuibbletHint;

namespace {

const platform::Log managerLog("client.QuibbletLevelTemplateManager");

/// The largest share of picture clues on a board.
constexpr double maxPictureShare = .4;

/// Number of boards per day and difficulty. This is slightly more than the most active players need.
constexpr int boardsPerDay = 5;

QuibbletHint MakeHint(const QuibbletLevelTemplateWord& word, std::string answer, int id) {
    QuibbletHint hint;
    hint.set_answer(std::move(answer));
    hint.set_row(word.Row);
    hint.set_col(word.Col);
    hint.set_is_vertical(word.IsVertical);
    hint.set_is_themed(word.IsThemed);
    hint.set_hint_id(id);
    return hint;
}

QuibbletGameState MakeState(const QuibbletLevelTemplate& level) {
    QuibbletGameState state;
    state.set_unique_id(NewGuid());
    state.set_level_id(level.LevelId);
    state.set_theme(level.ThemeName);
    state.set_rows(level.Rows);
    state.set_cols(level.Cols);
    return state;
}

} // namespace

template <class Record> std::optional<Record> QuibbletLevelTemplateManager::LoadResource(std::string_view path) const {
    const auto file = platform::PathInside(packed, fmt::format("{}.json", path));
    const auto text = file ? ReadAllText(*file) : std::unexpected("not a path");
    if (!text) return std::nullopt;
    try {
        return boost::json::value_to<Record>(boost::json::parse(*text));
    } catch (const std::exception& error) {
        managerLog.Error("{} is damaged: {}", path, error.what());
        return std::nullopt;
    }
}

std::filesystem::path QuibbletLevelTemplateManager::DatabaseFile() const {
    const auto version = Environment::Current ? Environment::Current->AppVersion : std::nullopt;
    return persistent /
           fmt::format("HintDatabase.{}.txt", ToVersionString(version.value_or(game::ApplicationVersion())));
}

std::filesystem::path QuibbletLevelTemplateManager::ThemedDatabaseFile() const {
    return persistent / ("Themed" + DatabaseFile().filename().string());
}

platform::Task<bool> QuibbletLevelTemplateManager::Init() {
    const auto index = LoadResource<QuibbletLevelTemplateIndex>("Quibblets/Indices/AllLevels");
    if (!index) {
        managerLog.Error("Failed to load master level index");
        co_return false;
    }
    levelFile = std::ifstream(packed / "Quibblets/Levels.txt", std::ios::binary);
    KnownLevelsByDifficulty = {{std::string(PuzzleDifficulty_Tutorial), index->TutorialPuzzles},
                               {std::string(PuzzleDifficulty_Easy), index->EasyPuzzles},
                               {std::string(PuzzleDifficulty_Medium), index->NormalPuzzles},
                               {std::string(PuzzleDifficulty_Demo), index->DemoPuzzles},
                               {std::string(PuzzleDifficulty_Hard), index->HardPuzzles}};
    const auto byTheme = [](auto& levels) { return KnownLevels(levels.begin(), levels.end()); };
    KnownEasyThemedLevelsByTheme = byTheme(index->EasyThemedIndex);
    KnownMediumThemedLevelsByTheme = byTheme(index->NormalThemedIndex);
    KnownHardThemedLevelsByTheme = byTheme(index->HardThemedIndex);

    auto plain = OpenDatabase(false), themed = OpenDatabase(true);
    if (!plain || !themed) co_return false;
    clues = std::move(*plain);
    themedClues = std::move(*themed);
    co_return true;
}

std::optional<ClueDatabase> QuibbletLevelTemplateManager::OpenDatabase(bool isThemed) {
    const std::string_view themed = isThemed ? "themed " : "", kind = isThemed ? "Themed" : "";
    const auto offsets = LoadResource<HintDatabaseIndex>(fmt::format("Quibblets/Indices/{}HintWordIndex", kind));
    if (!offsets || offsets->Offsets.empty()) {
        managerLog.Error("Failed to load {}hint word index", themed);
        return std::nullopt;
    }
    const auto file = isThemed ? ThemedDatabaseFile() : DatabaseFile();
    const auto original = ReadAllText(packed / fmt::format("{}HintDatabase.txt", kind));
    const std::uintmax_t lastRecord = offsets->Offsets.back();
    // Replaces the copy if it differs from the packed file, since the index contains the positions of the records in
    // the packed file.
    if (original && original->size() > lastRecord && ReadAllText(file) != original)
        if (const auto copied = WriteAllText(file, *original); !copied) {
            managerLog.Error("Failed to copy the {}database file: {}", themed, copied.error());
            // If the disk is full, stops the start with this error, so that the player can free some space.
            if (IsHDFull(copied.error())) throw std::runtime_error(copied.error());
        }
    if (FileLength(file) <= lastRecord) {
        managerLog.Error("The {}database file is missing or ends too early", themed);
        return std::nullopt;
    }
    return ClueDatabase(file, offsets->Offsets);
}

const QuibbletParsedClueset* QuibbletLevelTemplateManager::FetchClueSetFromDatabase(int wordId, bool isThemed) {
    return (isThemed ? themedClues : clues).Fetch(wordId);
}

const QuibbletLevelTemplate* QuibbletLevelTemplateManager::GetTemplate(const std::string& levelId) {
    if (const auto loaded = loadedLevels.find(levelId); loaded != loadedLevels.end()) return &loaded->second;
    auto level = LoadTemplate(levelId);
    if (!level) {
        managerLog.Error("Failed to create a level with level {}", levelId);
        return nullptr;
    }
    return &loadedLevels.emplace(levelId, std::move(*level)).first->second;
}

std::optional<QuibbletLevelTemplate> QuibbletLevelTemplateManager::LoadTemplate(const std::string& levelId) {
    for (const auto* levelLists : {&KnownLevelsByDifficulty, &KnownEasyThemedLevelsByTheme,
                                   &KnownMediumThemedLevelsByTheme, &KnownHardThemedLevelsByTheme})
        for (const auto& [name, levels] : *levelLists) {
            const auto found = std::ranges::find(levels, levelId, &LevelOffsets::value_type::first);
            if (found == levels.end()) continue;
            std::string line;
            levelFile.clear();
            levelFile.seekg(found->second);
            std::getline(levelFile, line);
            return ReadTemplate(line);
        }
    return std::nullopt;
}

std::optional<QuibbletGameState> QuibbletLevelTemplateManager::CreateCrossword(const std::string& levelId,
                                                                               std::string_view theme) {
    const auto* level = GetTemplate(levelId);
    if (!level || (!theme.empty() && level->ThemeName != theme)) return std::nullopt;

    auto state = MakeState(*level);
    std::vector<const QuibbletParsedClueset*> clueSets;
    for (const auto& word : level->Words) {
        const auto* found = FetchClueSetFromDatabase(word.WordId, word.IsThemed);
        if (!found || std::ranges::max(word.Clues) >= std::ssize(found->WordClues)) {
            managerLog.Error("Failed to generate level {} clue referenced a bad word id {} at col {} row {}", levelId,
                             word.WordId, word.Col, word.Row);
            return std::nullopt;
        }
        *state.add_hints() = MakeHint(word, found->Word, state.hints_size());
        clueSets.push_back(found);
    }
    ChooseClues(state, level->Words, clueSets);
    return state;
}

std::optional<QuibbletGameState> QuibbletLevelTemplateManager::CreateGameWithLevel(const std::string& levelId,
                                                                                   const game::BoardSetup& setup,
                                                                                   std::string_view theme) {
    auto state = CreateCrossword(levelId, theme);
    if (state) SetUpBoard(*state, setup, random);
    return state;
}

std::optional<game::SoloQuibbletGameState>
QuibbletLevelTemplateManager::CreateSoloGameWithLevel(const std::string& levelId) {
    const auto crossword = CreateCrossword(levelId, {});
    return crossword ? game::ToSoloGame(*crossword) : std::nullopt;
}

std::optional<game::SoloQuibbletGameState> QuibbletLevelTemplateManager::CreateSoloGameForDifficulty(
    const std::string& difficulty, const std::vector<std::string>& recentLevels, std::optional<int> day) {
    const auto& levels = FindLevels(difficulty, {});
    for (const int level : OrderByFreshness(levels, recentLevels, day))
        if (auto game = CreateSoloGameWithLevel(levels[level].first)) return game; // skips damaged levels
    return std::nullopt;
}

void QuibbletLevelTemplateManager::ChooseClues(QuibbletGameState& state,
                                               const std::vector<QuibbletLevelTemplateWord>& words,
                                               const std::vector<const QuibbletParsedClueset*>& clueSets) {
    bool hasGap = false;
    int pictureCount = 0;
    const auto spots = ClueSpots(state);
    const auto isShared = [](const game::ClueSpot& spot) { return spot.across >= 0 && spot.down >= 0; };
    const auto chooseText = [&](int word) {
        const auto& texts = clueSets[word]->WordClues;
        const auto& clue = texts[AdvanceClue(words[word], WithoutSecondGap(texts, words[word].Clues, hasGap))];
        hasGap |= IsMissingPieceHint(clue);
        state.mutable_hints(word)->set_hint(clue);
    };
    // Words that share a clue cell come first, since they have fewer clues to choose from.
    for (const auto& spot : spots | std::views::filter(isShared))
        for (const int word : {spot.down, spot.across}) chooseText(word);
    for (const auto& spot : spots) {
        if (isShared(spot)) continue;
        const int word = std::max(spot.across, spot.down);
        chooseText(word); // also choose a text, in case the picture cannot be loaded
        const auto& icons = clueSets[word]->IconClues;
        if (icons.empty() || double(pictureCount) / state.hints_size() >= maxPictureShare) continue;
        if (const auto& icon = PickRandom(icons, random); !IsBlacklistedIcon(icon)) {
            state.mutable_hints(word)->set_icon(icon);
            ++pictureCount;
        }
    }
}

/// Returns the next clue of a word. The first clue on this device is random; after that, the clues are used in turn. A
/// themed word always gets a random clue.
int QuibbletLevelTemplateManager::AdvanceClue(const QuibbletLevelTemplateWord& word,
                                              const std::vector<int>& clueIndices) {
    constexpr char notShown = ' ', firstClue = '0';
    if (word.IsThemed) return PickRandom(clueIndices, random); // LastClues has no entries for themed words
    LastClues.resize(std::max(LastClues.size(), size_t(word.WordId) + 1), notShown);
    char& lastClue = LastClues[word.WordId];
    const auto nextClue = std::ranges::upper_bound(clueIndices, lastClue - firstClue);
    const int clue = lastClue == notShown            ? PickRandom(clueIndices, random)
                     : nextClue == clueIndices.end() ? clueIndices.front()
                                                     : *nextClue;
    lastClue = char(firstClue + clue);
    return clue;
}

std::optional<QuibbletGameState> QuibbletLevelTemplateManager::CreateGameFromBakedLevel(const std::string& levelId,
                                                                                        game::BoardSetup setup) {
    const auto level = LoadResource<QuibbletBakedLevel>("Quibblets/FTUELevels/" + levelId);
    if (!level) {
        managerLog.Error("Failed to create a level with level {}", levelId);
        return std::nullopt;
    }
    std::map<std::string, std::string, std::less<>> texts;
    for (const auto& clue : level->Clues) texts[clue.Answer] = clue.Clue;

    auto state = MakeState(level->Template);
    state.set_level_id(levelId);
    state.set_is_curated(true);
    for (const auto& word : level->Template.Words) {
        auto& hint = *state.add_hints() = MakeHint(word, word.WordLiteral, state.hints_size());
        hint.set_icon(word.ForceIcon);
    }
    for (const auto& spot : ClueSpots(state))
        for (const int word : {spot.across, spot.down}) {
            if (word < 0) continue;
            auto& hint = *state.mutable_hints(word);
            if (spot.across >= 0 && spot.down >= 0) hint.clear_icon(); // two clues in one cell are always texts
            const auto text = texts.find(hint.answer());
            if (!hint.icon().empty()) continue;
            hint.set_hint(text == texts.end() ? "NOT FOUND" : text->second);
            // Marks the clue as shown, so that the next board uses another clue of the word.
            const auto& templateWord = level->Template.Words[word];
            if (const auto* databaseEntry = FetchClueSetFromDatabase(templateWord.WordId, false))
                if (const auto clue = std::ranges::find(databaseEntry->WordClues, hint.hint());
                    clue != databaseEntry->WordClues.end())
                    AdvanceClue(templateWord, {int(clue - databaseEntry->WordClues.begin())});
        }

    std::vector<game::Cell> filled;
    for (int row = 0; row < int(level->Grid.size()); ++row)
        for (int col = 0; col < int(level->Grid[row].size()); ++col)
            if (level->Grid[row][col] == 'x') filled.push_back({row, col});
    setup.prefilledCells = filled;
    setup.openingTray = level->InitialTray;
    setup.hasBonusCells &= setup.difficulty != PuzzleDifficulty_Mini;
    SetUpBoard(state, setup, random);
    return state;
}

const LevelOffsets& QuibbletLevelTemplateManager::FindLevels(std::string_view difficulty,
                                                             std::string_view theme) const {
    static const LevelOffsets none;
    const auto& themed = difficulty == PuzzleDifficulty_EasyThemed     ? KnownEasyThemedLevelsByTheme
                         : difficulty == PuzzleDifficulty_MediumThemed ? KnownMediumThemedLevelsByTheme
                                                                       : KnownHardThemedLevelsByTheme;
    const auto& levels = theme.empty() ? KnownLevelsByDifficulty : themed;
    const auto found = levels.find(theme.empty() ? difficulty : theme);
    return found == levels.end() ? none : found->second;
}

std::optional<QuibbletGameState> QuibbletLevelTemplateManager::CreatePracticeGame(std::int64_t playerId,
                                                                                  const std::string& difficulty,
                                                                                  const std::string& levelId,
                                                                                  std::string_view theme) {
    const game::BoardSetup setup{.player = playerId, .difficulty = difficulty};
    return levelId.empty() ? CreateGame(setup, {}, theme) : CreateGameWithLevel(levelId, setup, theme);
}

std::optional<QuibbletGameState> QuibbletLevelTemplateManager::CreateGame(const game::BoardSetup& setup,
                                                                          const std::vector<std::string>& recentLevels,
                                                                          std::string_view theme,
                                                                          std::optional<int> day) {
    const auto& levels = FindLevels(setup.difficulty, theme);
    for (const int level : OrderByFreshness(levels, recentLevels, day))
        if (auto state = CreateGameWithLevel(levels[level].first, setup, theme)) return state;
    return std::nullopt;
}

std::optional<QuibbletGameState>
QuibbletLevelTemplateManager::CreateTutorialGame(const game::BoardSetup& setup,
                                                 const std::vector<std::string>& recentLevels) {
    const auto& levels = FindLevels(PuzzleDifficulty_Tutorial, {});
    for (const int level : OrderByFreshness(levels, recentLevels, {}))
        if (!Contains(recentLevels, levels[level].first))
            if (auto state = CreateGameWithLevel(levels[level].first, setup)) return state;
    return std::nullopt;
}

std::vector<int> QuibbletLevelTemplateManager::OrderByFreshness(const LevelOffsets& levels,
                                                                const std::vector<std::string>& recentLevels,
                                                                std::optional<int> day) {
    std::unordered_map<std::string_view, int> recentRanks(recentLevels.size());
    for (const std::string& level : recentLevels) recentRanks.try_emplace(level, int(recentRanks.size()));
    // Levels that were never played come first, then all others, beginning with the one played longest ago.
    const int count = int(levels.size());
    const int firstIndex = count == 0 ? 0 : day ? *day * boardsPerDay % count : random.Next(count);
    std::vector<int> order(count), sortRanks(count);
    for (int i = 0; i < count; ++i) {
        const auto known = recentRanks.find(levels[i].first);
        const int daysAhead = (i + count - firstIndex) % count / boardsPerDay;
        sortRanks[i] = known == recentRanks.end() ? daysAhead : count + int(recentRanks.size()) - known->second;
        order[i] = i;
    }
    Shuffle(order, random);
    std::ranges::stable_sort(order, {}, [&](int level) { return sortRanks[level]; });
    return order;
}

} // namespace client
