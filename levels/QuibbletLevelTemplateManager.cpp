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

/// Pictures are fun, but not everywhere.
constexpr double pictureShare = .4;

using ThemedIndex = std::optional<std::vector<QuibbletLevelTemplateIndexThemed>>;

std::map<std::string, std::set<std::string>, std::less<>> LevelsByTheme(const ThemedIndex& index) {
    std::map<std::string, std::set<std::string>, std::less<>> levels;
    if (index)
        for (const auto& theme : *index) levels[theme.Theme] = {theme.Puzzles.begin(), theme.Puzzles.end()};
    return levels;
}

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

QuibbletGameState BeginState(const QuibbletLevelTemplate& level) {
    QuibbletGameState state;
    state.set_unique_id(NewGuid());
    state.set_level_id(level.LevelId);
    state.set_theme(level.ThemeName);
    state.set_rows(level.Rows);
    state.set_cols(level.Cols);
    return state;
}

/// One of a word's clues, of those that can be read in a cell. A board has at most one with a gap, where the word has
/// another.
const std::string& AssignRandomClue(const QuibbletParsedClueset& clues, int& currentMissingPieceClues, Random& random) {
    std::vector<const std::string*> all, whole;
    const auto fits = [](const std::string& clue) { return LinesOfClue(clue) <= linesOfCell; };
    const bool isAnyReadable = std::ranges::any_of(clues.WordClues, fits);
    for (const auto& clue : clues.WordClues) {
        if (isAnyReadable && !fits(clue)) continue;
        all.push_back(&clue);
        if (!IsMissingPieceHint(clue)) whole.push_back(&clue);
    }
    const auto& clue = *PickRandom(currentMissingPieceClues > 0 && !whole.empty() ? whole : all, random);
    if (IsMissingPieceHint(clue)) ++currentMissingPieceClues;
    return clue;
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
    const auto know = [this](std::string_view difficulty, const std::vector<std::string>& levels) {
        KnownLevelsByDifficulty[std::string(difficulty)] = {levels.begin(), levels.end()};
    };
    know(PuzzleDifficulty_Tutorial, index->TutorialPuzzles);
    know(PuzzleDifficulty_Easy, index->EasyPuzzles);
    know(PuzzleDifficulty_Medium, index->NormalPuzzles);
    know(PuzzleDifficulty_Demo, index->DemoPuzzles);
    know(PuzzleDifficulty_Hard, index->HardPuzzles);
    KnownEasyThemedLevelsByTheme = LevelsByTheme(index->EasyThemedIndex);
    KnownMediumThemedLevelsByTheme = LevelsByTheme(index->NormalThemedIndex);
    KnownHardThemedLevelsByTheme = LevelsByTheme(index->HardThemedIndex);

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
    // The copy may be damaged, or from a build with other clues, whose records begin elsewhere.
    if (original && original->size() > lastRecord && ReadAllText(file) != original)
        if (const auto copied = WriteAllText(file, *original); !copied) {
            managerLog.Error("Failed to copy the {}database file: {}", themed, copied.error());
            if (IsHDFull(copied.error())) throw std::runtime_error(copied.error()); // the player can make room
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
    auto level = LoadResource<QuibbletLevelTemplate>("Quibblets/Levels/" + levelId);
    if (!level) {
        managerLog.Error("Failed to create a level with level {}", levelId);
        return nullptr;
    }
    return &loadedLevels.emplace(levelId, std::move(*level)).first->second;
}

std::optional<QuibbletGameState> QuibbletLevelTemplateManager::CreateCrossword(const std::string& levelId,
                                                                               std::string_view theme) {
    const auto* level = GetTemplate(levelId);
    if (!level || (!theme.empty() && level->ThemeName != theme)) return std::nullopt;

    auto state = BeginState(*level);
    std::vector<const QuibbletParsedClueset*> clueSets;
    for (const auto& word : level->Words) {
        const auto* found = FetchClueSetFromDatabase(word.WordId, word.IsThemed);
        if (!found) {
            managerLog.Error("Failed to generate level {} clue referenced a bad word id {} at col {} row {}", levelId,
                             word.WordId, word.Col, word.Row);
            return std::nullopt;
        }
        *state.add_hints() = MakeHint(word, found->Word, state.hints_size());
        clueSets.push_back(found);
    }
    ChooseClues(state, clueSets);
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
    const std::string& difficulty, const std::vector<std::string>& recentLevels, const game::Player& player) {
    const auto known = KnownLevelsByDifficulty.find(difficulty);
    if (known == KnownLevelsByDifficulty.end()) return std::nullopt;
    for (auto levels = known->second; !levels.empty();) { // a damaged one is passed over
        const auto next = game::NextSoloLevel(levels, recentLevels, player, difficulty);
        if (auto game = CreateSoloGameWithLevel(next)) return game;
        levels.erase(next);
    }
    return std::nullopt;
}

void QuibbletLevelTemplateManager::ChooseClues(QuibbletGameState& state,
                                               const std::vector<const QuibbletParsedClueset*>& clueSets) {
    int missingPieces = 0, pictures = 0;
    const auto spots = ClueSpots(state);
    const auto isShared = [](const game::ClueSpot& spot) { return spot.across >= 0 && spot.down >= 0; };
    // Half a cell holds a short text only, so these come first.
    for (const auto& spot : spots | std::views::filter(isShared))
        for (const int word : {spot.down, spot.across}) {
            const auto& clue = ClueForHalfCell(clueSets[word]->WordClues);
            if (IsMissingPieceHint(clue)) ++missingPieces;
            state.mutable_hints(word)->set_hint(clue);
        }
    for (const auto& spot : spots) {
        if (isShared(spot)) continue;
        const int word = std::max(spot.across, spot.down);
        auto& hint = *state.mutable_hints(word);
        // Behind each picture stands a text, for whoever cannot load it.
        hint.set_hint(AssignRandomClue(*clueSets[word], missingPieces, random));
        const auto& icons = clueSets[word]->IconClues;
        if (icons.empty() || double(pictures) / state.hints_size() >= pictureShare) continue;
        if (const auto& icon = PickRandom(icons, random); !IsBlacklistedIcon(icon)) {
            hint.set_icon(icon);
            ++pictures;
        }
    }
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

    auto state = BeginState(level->Template);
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
            if (hint.icon().empty()) hint.set_hint(text == texts.end() ? "NOT FOUND" : text->second);
        }

    std::vector<game::Cell> filled;
    for (int row = 0; row < int(level->Grid.size()); ++row)
        for (int col = 0; col < int(level->Grid[row].size()); ++col)
            if (level->Grid[row][col] == 'x') filled.push_back({row, col});
    setup.filled = filled;
    setup.openingTray = level->InitialTray;
    setup.hasBonusCells &= setup.difficulty != PuzzleDifficulty_Mini;
    SetUpBoard(state, setup, random);
    return state;
}

std::vector<std::string> QuibbletLevelTemplateManager::Candidates(std::string_view difficulty,
                                                                  std::string_view theme) const {
    const auto& themed = difficulty == PuzzleDifficulty_EasyThemed     ? KnownEasyThemedLevelsByTheme
                         : difficulty == PuzzleDifficulty_MediumThemed ? KnownMediumThemedLevelsByTheme
                                                                       : KnownHardThemedLevelsByTheme;
    const auto& levels = theme.empty() ? KnownLevelsByDifficulty : themed;
    const auto found = levels.find(theme.empty() ? difficulty : theme);
    if (found == levels.end()) return {};
    return {found->second.begin(), found->second.end()};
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
                                                                          std::string_view theme) {
    return CreateGameOf(Candidates(setup.difficulty, theme), setup, recentLevels, theme);
}

std::optional<QuibbletGameState>
QuibbletLevelTemplateManager::CreateTutorialGame(const game::BoardSetup& setup,
                                                 const std::vector<std::string>& recentLevels) {
    auto levels = Candidates(PuzzleDifficulty_Tutorial, {});
    std::erase_if(levels, [&](const std::string& level) { return Contains(recentLevels, level); });
    return CreateGameOf(std::move(levels), setup, recentLevels, {});
}

std::optional<QuibbletGameState>
QuibbletLevelTemplateManager::CreateGameOf(std::vector<std::string> levels, const game::BoardSetup& setup,
                                           const std::vector<std::string>& recentLevels, std::string_view theme) {
    Shuffle(levels, random);
    // Those that were never played first, then what was played longest ago.
    std::map<std::string_view, size_t> played;
    for (const std::string& level : recentLevels) played.try_emplace(level, played.size());
    std::ranges::stable_sort(levels, std::ranges::greater(), [&](const std::string& level) {
        const auto known = played.find(level);
        return known == played.end() ? played.size() : known->second;
    });
    for (const auto& level : levels)
        if (auto state = CreateGameWithLevel(level, setup, theme)) return state;
    return std::nullopt;
}

} // namespace client
