#pragma once

#include "app/util/Lists.h"
#include "levels/BoardSetup.h"
#include "levels/ClueDatabase.h"
#include "levels/LevelTemplates.h"

#include "platform/core/Task.h"

namespace client {

// What boards are called by size and kind; compared as they stand.
constexpr std::string_view PuzzleDifficulty_Tutorial = "Tutorial", PuzzleDifficulty_Default = "Easy",
                           PuzzleDifficulty_Demo = "Demo", PuzzleDifficulty_Easy = "Easy",
                           PuzzleDifficulty_Medium = "Medium", PuzzleDifficulty_Hard = "Hard",
                           PuzzleDifficulty_Mini = "Mini", PuzzleDifficulty_EasyThemed = "EasyThemed",
                           PuzzleDifficulty_MediumThemed = "MediumThemed", PuzzleDifficulty_HardThemed = "HardThemed";

/// The crosswords that came with the game, and the matches made of them.
class QuibbletLevelTemplateManager : public platform::Object {
public:
    /// `packed`: what came with the program. `persistent`: where files of the game may be written.
    /// Whoever brings the dice gets the same boards again.
    QuibbletLevelTemplateManager(std::filesystem::path packed, std::filesystem::path persistent, Random random = {})
        : packed(std::move(packed)), persistent(std::move(persistent)), random(std::move(random)) {}

    /// Reads which levels and clues there are. False, and logged, when something of that is missing; throws when the
    /// disk has no room for the clues.
    platform::Task<bool> Init();

    using KnownLevels = std::map<std::string, LevelPlaces, std::less<>>;
    KnownLevels KnownLevelsByDifficulty;
    KnownLevels KnownEasyThemedLevelsByTheme, KnownMediumThemedLevelsByTheme, KnownHardThemedLevelsByTheme;

    /// Which of its clues each word had last on this device: a character for each word of the clue database.
    std::string LastClues;

    /// Copies of the clue databases outside the package, one for each version of the game.
    std::filesystem::path DatabaseFile() const;
    std::filesystem::path ThemedDatabaseFile() const;

    /// Null, and logged, for an unknown word.
    const QuibbletParsedClueset* FetchClueSetFromDatabase(int wordId, bool isThemed);

    // --- Boards. None, and logged, for a level that is not there or names unknown words.

    /// A match on a level. A `theme` that is not empty must be the level's own.
    std::optional<game::QuibbletGameState>
    CreateGameWithLevel(const std::string& levelId, const game::BoardSetup& setup, std::string_view theme = {});
    /// A newcomer's board, on which everything is settled.
    std::optional<game::QuibbletGameState> CreateGameFromBakedLevel(const std::string& levelId, game::BoardSetup setup);
    /// A match on a level of that difficulty that neither player has seen lately, if there is one; of these on one of
    /// that day, or of any. Every day has some of each size, the same for everybody: so what an opponent deals is as
    /// new as what comes from here, whichever device one plays on. Whoever plays more goes on with those of the next
    /// days.
    std::optional<game::QuibbletGameState> CreateGame(const game::BoardSetup& setup,
                                                      const std::vector<std::string>& recentLevels,
                                                      std::string_view theme = {}, std::optional<int> day = {});
    /// The same for somebody who has hardly begun: many clues are pictures, so that he needs fewer words.
    std::optional<game::QuibbletGameState> CreateTutorialGame(const game::BoardSetup& setup,
                                                              const std::vector<std::string>& recentLevels);
    /// A match against the computer on that level, or on any of the difficulty.
    std::optional<game::QuibbletGameState> CreatePracticeGame(std::int64_t playerId, const std::string& difficulty,
                                                              const std::string& levelId = {},
                                                              std::string_view theme = {});

    /// A crossword for one; the level is chosen as for a match.
    std::optional<game::SoloQuibbletGameState> CreateSoloGameForDifficulty(const std::string& difficulty,
                                                                           const std::vector<std::string>& recentLevels,
                                                                           std::optional<int> day = {});
    std::optional<game::SoloQuibbletGameState> CreateSoloGameWithLevel(const std::string& levelId);

private:
    /// The level's words with a clue each, before anybody plays on it.
    std::optional<game::QuibbletGameState> CreateCrossword(const std::string& levelId, std::string_view theme);
    template <class Record> std::optional<Record> LoadResource(std::string_view path) const;
    std::optional<ClueDatabase> OpenDatabase(bool isThemed);
    /// In which order the levels are to be tried.
    std::vector<int> OrderOf(const LevelPlaces& levels, const std::vector<std::string>& recentLevels,
                             std::optional<int> day);
    const LevelPlaces& Candidates(std::string_view difficulty, std::string_view theme) const;
    const QuibbletLevelTemplate* GetTemplate(const std::string& levelId);
    std::optional<QuibbletLevelTemplate> LoadTemplate(const std::string& levelId);
    void ChooseClues(game::QuibbletGameState& state, const std::vector<QuibbletLevelTemplateWord>& words,
                     const std::vector<const QuibbletParsedClueset*>& clues);
    int NextClue(const QuibbletLevelTemplateWord& word, const std::vector<int>& places);

    std::filesystem::path packed, persistent;
    std::ifstream levelFile; ///< stays open: the next build may put another one in its place
    ClueDatabase clues, themedClues;
    std::map<std::string, QuibbletLevelTemplate> loadedLevels;
    Random random;
};

} // namespace client
