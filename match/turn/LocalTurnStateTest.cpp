#include "match/turn/LocalTurnState.h"

#include "app/util/GameFile.h"
#include "app/util/TempFolder.h"
#include "platform/devices/Devices.h"

#include <boost/algorithm/string/replace.hpp>
#include <gtest/gtest.h>

namespace client {

class LocalTurnStateTest : public testing::Test {
protected:
    LocalTurnStateTest() { platform::Devices::Use({.profile = folder.Path()}); }
    ~LocalTurnStateTest() override { platform::Devices::Use({}); }

    TempFolder folder;
    Match match{.UniqueId = "abc", .Level = "easy_001", .TurnCount = 3};
};

TEST_F(LocalTurnStateTest, LoadsSavedStateUnchanged) {
    auto turn = LocalTurnState::Init(match);
    turn.TimeRemaining = 12.5f;
    turn.HasSeenTurnIntro = turn.HasUsedSwap = true;
    turn.AddLetter("é", 4);
    turn.LocalLetters.push_back({.Letter = "b", .Row = 2, .Col = 7});
    turn.AddIncorrectLetter("x", 1, 2);
    turn.Save(match);

    const auto loaded = LocalTurnState::Load(match);
    ASSERT_TRUE(loaded);
    EXPECT_EQ(loaded->ToJson(), turn.ToJson());
    EXPECT_EQ(loaded->LocalLetters, turn.LocalLetters);
    const std::string allFlagsSet = boost::replace_all_copy(turn.ToJson(), "false", "true");
    EXPECT_EQ(LocalTurnState::Parse(allFlagsSet)->ToJson(), allFlagsSet)
        << "completed offers and payments are restored";

    match.TurnCount = 4; // the saved state belongs to an earlier turn
    EXPECT_FALSE(LocalTurnState::Load(match));
}

TEST_F(LocalTurnStateTest, IgnoresInvalidFiles) {
    for (const auto* text : {"", "{", "[]", R"({"TurnNumber": 3})", R"({"TurnNumber": 3, "Letters": [7]})"}) {
        SCOPED_TRACE(text);
        ASSERT_TRUE(WriteAllText(*LocalTurnState::GetSavePath(match), text));
        EXPECT_FALSE(LocalTurnState::Load(match));
    }
    match.Level = "/../Preferences";
    EXPECT_FALSE(LocalTurnState::GetSavePath(match));
    match.UniqueId = "../elsewhere/";
    EXPECT_FALSE(LocalTurnState::GetSavePath(match));
}

} // namespace client
