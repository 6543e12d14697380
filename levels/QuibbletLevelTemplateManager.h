#pragma once

#include "app/util/Lists.h"
#include "levels/BoardSetup.h"
#include "levels/ClueDatabase.h"
#include "levels/LevelTemplates.h"

#include "platform/core/Task.h"

namespace client {

// Names of difficulties. They are case-sensitive.
constexpr std::string_view PuzzleDifficulty_Tutorial = "Tutorial", PuzzleDifficulty_Default = "Easy",
                           PuzzleDifficulty_Demo = "Demo", PuzzleDifficulty_Easy = "Easy",
                           PuzzleDifficulty_Medium = "Medium", PuzzleDifficulty_Hard = "Hard",
                           PuzzleDifficulty_Mini = "Mini", PuzzleDifficulty_EasyThemed = "EasyThemed",
                           PuzzleDifficulty_MediumThemed = "MediumThemed", PuzzleDifficulty_HardThemed = "HardThemed";

/// Creates the boards of matches and solo games from the packed crosswords.
class QuibbletLevelTemplateManager : public platform::Object {
public:
    /// `packed`: the folder of packed content. `persistent`: a folder that the game may write to. A `random` with the
    /// same seed gives the same boards.
    QuibbletLevelTemplateManager(std::filesystem::path packed, std::filesystem::path persistent, Random random = {})
        : packed(std::move(packed)), persistent(std::move(persistent)), random(std::move(random)) {}

    /// Loads the indices of levels and clues. Logs an error and returns false if one is missing. Throws if the disk has
    /// no room for the clues.
    platform::Task<bool> Init();

    using KnownLevels = std::map<std::string, LevelOffsets, std::less<>>;
    KnownLevels KnownLevelsByDifficulty;
    KnownLevels KnownEasyThemedLevelsByTheme, KnownMediumThemedLevelsByTheme, KnownHardThemedLevelsByTheme;

    /// For each word of the clue database, one character that stands for the clue that this device has shown last.
    std::string LastClues;

    /// These functions return the paths of the two clue databases, which Init copies from the game package to the
    /// device. Each version of the game has its own copies.
    std::filesystem::path DatabaseFile() const;
    std::filesystem::path ThemedDatabaseFile() const;

    /// Returns the clues of a word. For an unknown word, logs an error and returns null.
    const QuibbletParsedClueset* FetchClueSetFromDatabase(int wordId, bool isThemed);

    // --- Boards. If a level or one of its words is unknown, these log an error and return none.

    /// Creates a match on a level. `theme` must be empty or the theme of the level.
    std::optional<game::QuibbletGameState>
    CreateGameWithLevel(const std::string& levelId, const game::BoardSetup& setup, std::string_view theme = {});
    /// Creates a match on a board for new players. On these boards, the clues, the first tray and the cells that are
    /// filled from the start are fixed.
    std::optional<game::QuibbletGameState> CreateGameFromBakedLevel(const std::string& levelId, game::BoardSetup setup);
    /// Creates a match on a level of this difficulty, if possible one that is not in `recentLevels`. With `day`, tries
    /// the levels of that day first. They are the same for all players, so the board is probably new to the opponent,
    /// too. Without `day`, begins at a random level.
    std::optional<game::QuibbletGameState> CreateGame(const game::BoardSetup& setup,
                                                      const std::vector<std::string>& recentLevels,
                                                      std::string_view theme = {}, std::optional<int> day = {});
    /// Creates a match for a new player, on a level with many picture clues. Returns none if all of these levels are in
    /// `recentLevels`.
    std::optional<game::QuibbletGameState> CreateTutorialGame(const game::BoardSetup& setup,
                                                              const std::vector<std::string>& recentLevels);
    /// Creates a match against the computer on the level `levelId` or, if that is empty, on any level of the
    /// difficulty.
    std::optional<game::QuibbletGameState> CreatePracticeGame(std::int64_t playerId, const std::string& difficulty,
                                                              const std::string& levelId = {},
                                                              std::string_view theme = {});

    /// Creates a solo crossword on a level of this difficulty, if possible one that is not in `recentLevels`. Among
    /// those, prefers the levels of the day `day`.
    std::optional<game::SoloQuibbletGameState> CreateSoloGameForDifficulty(const std::string& difficulty,
                                                                           const std::vector<std::string>& recentLevels,
                                                                           std::optional<int> day = {});
    std::optional<game::SoloQuibbletGameState> CreateSoloGameWithLevel(const std::string& levelId);

private:
    /// Creates the board of a level, with a clue for each word, but without players.
    std::optional<game::QuibbletGameState> CreateCrossword(const std::string& levelId, std::string_view theme);
    template <class Record> std::optional<Record> LoadResource(std::string_view path) const;
    std::optional<ClueDatabase> OpenDatabase(bool isThemed);
    /// Returns the indices of the levels in the order in which to try them. Levels that are not in `recentLevels` come
    /// first, beginning with those of the day `day`. The others follow, beginning with the one played longest ago.
    std::vector<int> OrderByFreshness(const LevelOffsets& levels, const std::vector<std::string>& recentLevels,
                                      std::optional<int> day);
    const LevelOffsets& FindLevels(std::string_view difficulty, std::string_view theme) const;
    const QuibbletLevelTemplate* GetTemplate(const std::string& levelId);
    std::optional<QuibbletLevelTemplate> LoadTemplate(const std::string& levelId);
    void ChooseClues(game::QuibbletGameState& state, const std::vector<QuibbletLevelTemplateWord>& words,
                     const std::vector<const QuibbletParsedClueset*>& clues);
    int AdvanceClue(const QuibbletLevelTemplateWord& word, const std::vector<int>& clueIndices);

    std::filesystem::path packed, persistent;
    std::ifstream levelFile; ///< stays open, since a new build may replace the file while the game runs
    ClueDatabase clues, themedClues;
    std::map<std::string, QuibbletLevelTemplate> loadedLevels;
    Random random;
};

} // namespace client
