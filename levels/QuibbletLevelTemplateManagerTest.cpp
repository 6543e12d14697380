#include "levels/QuibbletLevelTemplateManager.h"

#include "app/util/GameFile.h"
#include "app/util/TempFolder.h"
#include "content/PackedContent.h"
#include "levels/LetterBag.h"
#include "levels/LevelService.h"
#include "levels/Prefill.h"
#include "platform/core/Files.h"

#include <gtest/gtest.h>

namespace client {

TEST(ClueSetTest, ParsesOnlyValidRecords) {
    const auto set = ParseClueSet("tea[A drink[___ cup[icon:old]icon_cup]\n");
    ASSERT_TRUE(set);
    EXPECT_EQ(set->Word, "tea");
    EXPECT_EQ(set->WordClues, (std::vector<std::string>{"A drink", "___ cup"}));
    EXPECT_EQ(set->IconClues, (std::vector<std::string>{"icon:old", "icon_cup"}));
    EXPECT_EQ(*set->ShortestWordClue(), "A drink");
    EXPECT_TRUE(IsMissingPieceHint(set->WordClues[1]));
    for (const auto* record : {"", "tea", "tea]", "[A drink]", "tea[icon:cup]"})
        EXPECT_FALSE(ParseClueSet(record)) << record;
    EXPECT_EQ(WithoutSecondGap({"___ cup", "___ pot"}, {0, 1}, true).size(), 2u)
        << "the word has no clue without a gap";

    const TempFolder folder;
    ASSERT_TRUE(WriteAllText(folder / "clues.txt", "tea[A drink]\ndog[A pet]\n"));
    EXPECT_TRUE(ClueDatabase(folder / "clues.txt", {0, 13}).Fetch(1)) << "the last record of the file";
}

/// Loads the boards that are packed with the game.
class LevelTemplatesTest : public testing::Test {
protected:
    bool Init() {
        const auto ready = levels.Init();
        return ready.IsReady() && ready.Result();
    }

    TempFolder persistent;
    std::shared_ptr<QuibbletLevelTemplateManager> manager =
        std::make_shared<QuibbletLevelTemplateManager>(PackedContentFolder(), persistent.Path());
    QuibbletLevelTemplateManager& levels = *manager;
};

TEST_F(LevelTemplatesTest, EveryLevelMakesAMatch) {
    ASSERT_TRUE(Init());
    int count = 0;
    for (const auto& [difficulty, ids] : levels.KnownLevelsByDifficulty)
        for (const auto& [id, place] : ids) {
            SCOPED_TRACE(id);
            // Boards of the tutorial are used for easy matches.
            const bool isEasy = difficulty == "Easy" || difficulty == "Tutorial";
            const auto state = levels.CreatePracticeGame(7, isEasy ? "Easy" : difficulty, id);
            ASSERT_TRUE(state);
            const game::BoardGrid grid(*state);
            EXPECT_EQ(state->remaining_letters_size(), grid.CountOpen());
            EXPECT_TRUE(game::CheckLetters(*state));
            EXPECT_EQ(state->multipliers_size(), isEasy ? 2 : 3);
            EXPECT_EQ(state->bonuses_size(), isEasy ? 1 : 2);
            EXPECT_GE(state->seasonal_tiles_size(), 4);
            for (const auto& hint : state->hints()) EXPECT_FALSE(hint.hint().empty()) << hint.answer();
            ++count;
        }
    EXPECT_GE(count, 60);
}

TEST_F(LevelTemplatesTest, RecentBoardsAreUsedOnlyIfNoOthersAreLeft) {
    ASSERT_TRUE(Init());
    std::vector<std::string> recent;
    for (const auto& [id, place] : levels.KnownLevelsByDifficulty["Hard"]) recent.push_back(id);
    const auto lastLevel = recent.back();
    recent.pop_back();
    EXPECT_EQ(levels.CreateGame({.player = 7, .difficulty = "Hard"}, recent)->level_id(), lastLevel);
    EXPECT_EQ(levels.CreateSoloGameForDifficulty("Hard", recent, {})->level_template_id(), lastLevel);
    recent.push_back(lastLevel);
    EXPECT_EQ(levels.CreateGame({.player = 7, .difficulty = "Hard"}, recent)->level_id(), lastLevel)
        << "the level that was played longest ago";
    for (auto& [id, place] : levels.KnownLevelsByDifficulty["Medium"])
        // Simulates damaged levels, whose offsets are beyond the end of the file. Only the last level stays intact.
        if (id != levels.KnownLevelsByDifficulty["Medium"].back().first) place = 1 << 30;
    EXPECT_TRUE(levels.CreateGame({.player = 7, .difficulty = "Medium"}, {})) << "damaged levels are skipped";
}

TEST_F(LevelTemplatesTest, EachDayHasItsOwnBoardsForAllPlayers) {
    ASSERT_TRUE(Init());
    const auto& ids = levels.KnownLevelsByDifficulty["Medium"];
    std::set<std::string> boardsOfDay[2];
    std::vector<std::string> recent;
    for (const int day : {0, 1})
        for (int i = 0; i < 5; ++i) {
            recent.push_back(
                levels.CreateGame({.player = 7, .difficulty = "Medium"}, recent, {}, 20'000 + day)->level_id());
            boardsOfDay[day].insert(recent.back());
        }
    const auto next = levels.CreateGame({.player = 7, .difficulty = "Medium"}, recent, {}, 20'000)->level_id();
    EXPECT_FALSE(Contains(recent, next)) << "after the levels of one day come those of the next";
    for (int i = 0; i < 20; ++i)
        EXPECT_TRUE(boardsOfDay[1].contains(
            levels.CreateGame({.player = 8, .difficulty = "Medium"}, {}, {}, 20'001)->level_id()));
    EXPECT_EQ(boardsOfDay[0].size() + boardsOfDay[1].size(), 10);
    EXPECT_GT(ids.size(), 10);
}

TEST_F(LevelTemplatesTest, AWordGetsAnotherClueEachTime) {
    ASSERT_TRUE(Init());
    const auto& id = levels.KnownLevelsByDifficulty["Easy"].front().first;
    std::map<std::string, std::vector<std::string>> clues;
    for (int i = 0; i < 3; ++i)
        for (const auto& hint : levels.CreatePracticeGame(7, "Easy", id)->hints())
            clues[hint.answer()].push_back(hint.hint());
    int changedWords = 0;
    for (const auto& [answer, shown] : clues) changedWords += shown[0] != shown[1] && shown[1] != shown[2];
    EXPECT_GT(changedWords, int(clues.size()) / 2)
        << "only words whose cell has room for just one of their clues may repeat it";
}

TEST_F(LevelTemplatesTest, TheFirstBoardsRepeatNoWord) {
    ASSERT_TRUE(Init());
    std::set<std::string> words;
    const auto addWords = [&](const auto& board) {
        for (const auto& hint : board->hints())
            EXPECT_TRUE(words.insert(hint.answer()).second) << board->level_id() << ": " << hint.answer();
    };
    for (const char* id : {"1663084827914161000", "1663084893340193000", "1663084910150750000"})
        addWords(levels.CreateGameFromBakedLevel(id, {.player = 7, .difficulty = "Easy"}));
    EXPECT_FALSE(levels.LastClues.empty()) << "larger boards continue with other clues";
    for (const auto& [id, place] : levels.KnownLevelsByDifficulty["Tutorial"])
        addWords(levels.CreatePracticeGame(7, "Easy", id));
}

TEST_F(LevelTemplatesTest, PictureBoardsHaveAPictureForEachLetter) {
    ASSERT_TRUE(Init());
    for (const char* id : {"pictures_2", "pictures_3"}) {
        const auto state = levels.CreateGameFromBakedLevel(id, {.player = 7, .difficulty = "Easy"});
        ASSERT_TRUE(state);
        EXPECT_TRUE(game::CheckLetters(*state)) << id;
        EXPECT_EQ(game::CountHeldLetters(state->players(0)), 5) << "letters that the player can place at once";
        const game::BoardGrid grid(*state);
        for (const auto cell : grid.OpenCells())
            EXPECT_TRUE(std::ranges::any_of(grid.Find(cell)->words,
                                            [&](int word) { return !state->hints(word).icon().empty(); }))
                << id << " " << cell.row << " " << cell.col;
    }
}

TEST_F(LevelTemplatesTest, ABeginnersBoardHasPictures) {
    ASSERT_TRUE(Init());
    for (int i = 0; i < 20; ++i) {
        const auto state = levels.CreateTutorialGame({.player = 7, .difficulty = "Easy"}, {});
        ASSERT_TRUE(state);
        EXPECT_GE(std::ranges::count_if(state->hints(), [](const auto& hint) { return !hint.icon().empty(); }), 3);
    }
}

TEST_F(LevelTemplatesTest, PrefilledLettersCompleteNoWord) {
    ASSERT_TRUE(Init());
    Random random(3);
    for (const auto& [difficulty, ids] : levels.KnownLevelsByDifficulty)
        for (const auto& [id, place] : ids | std::views::take(20)) {
            auto state = *levels.CreatePracticeGame(7, difficulty, id);
            game::PrefillBoard(state, state.rows() * state.cols() / 3, random);
            const game::BoardGrid grid(state);
            EXPECT_GT(state.placed_letters_size(), 4) << id;
            EXPECT_TRUE(game::CheckLetters(state)) << id;
            for (int word = 0; word < state.hints_size(); ++word) EXPECT_FALSE(grid.IsFilled(word)) << id;
            for (const auto& placed : state.placed_letters()) {
                const auto* cell = grid.Find({placed.tile_row(), placed.tile_col()});
                EXPECT_EQ(cell->multiplier + cell->bonus, 0) << id;
            }
        }
}

TEST(ServiceLevelTest, IsRejectedIfItCannotBePlayed) {
    const std::string validLevel = R"({"LevelId":"a","Rows":1,"Cols":4,"Hints":[
        {"Answer":"cat","Hint":"Pet","IsVertical":false,"Row":0,"Col":0,"HintId":1}]})";
    const auto readResult = [](std::string text, std::string_view from = "", std::string_view to = "") {
        if (!from.empty()) text.replace(text.find(from), from.size(), to);
        const auto level = ReadServiceLevel(json::parse(text).as_object());
        return level ? "played" : level.error();
    };
    EXPECT_EQ(readResult(validLevel), "played");
    const struct {
        std::string_view from, to, error;
    } cases[] = {{R"("a")", R"("")", "LevelId null"},
                 {R"("Rows":1)", R"("Rows":1.0)", "Rows error"},
                 {R"("Cols":4)", R"("Cols":-4)", "Cols error"},
                 {R"("Pet")", R"("")", "Hint & Icon error"},
                 {R"("Row":0)", R"("Row":-1)", "Row error"},
                 {R"("Col":0)", R"("Col":3)", "cat leaves the board"},
                 {R"("Hints")", R"("hints")", "Hints null"},
                 {R"(1}])", R"(1},{"Answer":"dog","Hint":"Pet","Row":0,"Col":0,"HintId":2}])",
                  "dog disagrees with another word"}};
    for (const auto& c : cases) EXPECT_EQ(readResult(validLevel, c.from, c.to), c.error);
}

TEST_F(LevelTemplatesTest, UnknownLevelsCreateNoMatch) {
    ASSERT_TRUE(Init());
    EXPECT_FALSE(levels.CreatePracticeGame(7, "Easy", "no_such_level"));
    EXPECT_FALSE(levels.CreatePracticeGame(7, "Easy", "../../AllLevels"));
    EXPECT_FALSE(levels.CreatePracticeGame(7, "Impossible"));
    EXPECT_FALSE(levels.FetchClueSetFromDatabase(-1, false));
    EXPECT_FALSE(levels.FetchClueSetFromDatabase(1 << 30, false));

    const auto managerWithoutContent =
        std::make_shared<QuibbletLevelTemplateManager>(persistent.Path() / "nothing", persistent.Path());
    EXPECT_FALSE(managerWithoutContent->Init().Result());
}

TEST_F(LevelTemplatesTest, ARunningGameKeepsItsLevelsDuringARebuild) {
    const TempFolder packed;
    std::filesystem::copy(PackedContentFolder(), packed.Path(), std::filesystem::copy_options::recursive);
    manager = std::make_shared<QuibbletLevelTemplateManager>(packed.Path(), persistent.Path());
    ASSERT_TRUE(manager->Init().Result());
    platform::ReplaceFile(packed / "Quibblets/Levels.txt", "others");
    EXPECT_TRUE(manager->CreatePracticeGame(7, "Easy"));
}

TEST_F(LevelTemplatesTest, ADamagedClueDatabaseIsReplacedOrRefused) {
    ASSERT_TRUE(Init());
    const auto file = levels.DatabaseFile();
    const auto original = ReadAllText(file).value();
    const auto word = levels.FetchClueSetFromDatabase(100, false)->Word;
    const auto initManager = [&](const std::filesystem::path& packed) {
        manager = std::make_shared<QuibbletLevelTemplateManager>(packed, persistent.Path());
        return manager->Init().Result();
    };
    for (const auto& copy : {std::string(original.size(), 'x'), original.substr(0, 50), std::string()}) {
        ASSERT_TRUE(WriteAllText(file, copy));
        ASSERT_TRUE(initManager(PackedContentFolder()));
        const auto* found = manager->FetchClueSetFromDatabase(100, false);
        ASSERT_TRUE(found) << copy.size();
        EXPECT_EQ(found->Word, word);
    }

    const TempFolder damagedContent;
    std::filesystem::copy(PackedContentFolder(), damagedContent.Path(), std::filesystem::copy_options::recursive);
    ASSERT_TRUE(WriteAllText(damagedContent / "HintDatabase.txt", original.substr(0, original.size() / 2)));
    EXPECT_TRUE(initManager(damagedContent.Path())) << "the copy on the device is intact";
    std::filesystem::remove(file);
    EXPECT_FALSE(initManager(damagedContent.Path()));
}

TEST_F(LevelTemplatesTest, ADeveloperMatchIsAlmostComplete) {
    ASSERT_TRUE(Init());
    const auto& id = levels.KnownLevelsByDifficulty["Easy"].front().first;
    const auto state = levels.CreateGameWithLevel(id, {.player = 7, .difficulty = "Easy", .winningDevGame = true});
    ASSERT_TRUE(state);
    EXPECT_EQ(game::BoardGrid(*state).CountOpen(), 7);
    EXPECT_EQ(state->players(0).score(), 600);
    EXPECT_EQ(game::CountHeldLetters(state->players(1)), 4);
    EXPECT_TRUE(game::CheckLetters(*state));
}

} // namespace client
