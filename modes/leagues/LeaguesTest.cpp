#include "app/util/Culture.h"
#include "game/GameTest.h"
#include "platform/scene/Assets.h"
#include "social/ranking/LeagueListView.h"
#include "social/ranking/LeagueRows.h"
#include "ui/localization/TestLanguage.h"

namespace client {

namespace {

/// Returns standings with the players 1, 2, 3 and so on, each 100 points behind the previous one. `me` is the number of
/// the test's player.
EventLeaderboard MakeStandings(int count, int me) {
    EventLeaderboard board;
    for (int i = 0; i < count; ++i) board.Members.push_back({i + 1, i, (count - i) * 100});
    board.Me = board.Members.at(size_t(me) - 1);
    return board;
}

const LeagueTier testTier{"pro1", 20, 5, 5};

} // namespace

class LeaguesTest : public RunningGameTest {
protected:
    LeaguesTest() { CreateList(); }
    void CreateList() {
        list = platform::Assets::Get()
                   .Create("UI/Leagues/LeagueListView", ServiceLocator::UI->Canvases().SceneCanvas.Get())
                   ->Get<LeagueListView>();
        list->Init();
    }
    /// Returns the vertical positions of the visible rows on the screen. This includes the player's own row if it
    /// floats above the list.
    std::vector<float> RowPositions() {
        std::vector<float> positions;
        const auto add = [&](const platform::Node& content) {
            positions.push_back(engine->WorldToScreen(content.WorldPosition()).y);
        };
        for (const auto* cell : list->node->GetAllBelow<LeagueLeaderboardCell>())
            if (cell->node->IsActiveInTree() && cell->Content->opacity > 0) add(*cell->Content->node);
        if (const auto* row = FloatingRow()) add(*row->Find("Content"));
        std::ranges::sort(positions);
        return positions;
    }
    /// Returns the player's own row while it floats above the list; null otherwise.
    const platform::Node* FloatingRow() {
        const auto* last = list->Scroller->node->Children().back();
        return last->Name() == "PlayerCell" ? last : nullptr;
    }
    std::string TextOf(const char* label) {
        return list->GetPlayerCell()->node->Find(label)->Get<platform::Text>()->GetText();
    }

    platform::Ref<LeagueListView> list;
};

TEST_F(LeaguesTest, TheRowOfThePlayerMovesToItsNewPlace) {
    const struct {
        int from, to;
    } cases[] = {{20, 9}, {12, 10}, {4, 1}, {30, 27}, {6, 13}, {7, 7}};
    for (const auto& c : cases) {
        SCOPED_TRACE(fmt::format("from {} to {}", c.from, c.to));
        list->RenderLiveLeaderboard(MakeStandings(30, c.from), testTier, 0, false);
        list->RenderLiveLeaderboard(MakeStandings(30, c.to), testTier, 500, true);
        engine->Step();
        EXPECT_EQ(TextOf("Ranklabels"), std::to_string(std::max(c.from, c.to))) << "a drop in rank is not animated";
        EXPECT_EQ(TextOf("ScoreLabel"), FormatNumber((31 - c.to) * 100 - 500));

        const auto climb = list->AnimatePlayerToSpot();
        EXPECT_EQ(FloatingRow() != nullptr, c.from > c.to);
        std::vector<float> previousPositions = RowPositions();
        while (FloatingRow()) {
            previousPositions = RowPositions();
            engine->Step();
        }
        for (const float position : RowPositions())
            EXPECT_TRUE(
                std::ranges::any_of(previousPositions, [&](float other) { return std::abs(other - position) < 1; }))
                << "the row at " << position << " jumps at the end of the animation";
        engine->RunUntilIdle();
        EXPECT_TRUE(climb.IsReady());
        EXPECT_EQ(TextOf("Ranklabels"), std::to_string(c.to));
        EXPECT_EQ(TextOf("ScoreLabel"), FormatNumber((31 - c.to) * 100));
    }
}

TEST_F(LeaguesTest, AReusedRowShowsNoTraceOfTheAnimation) {
    list->RenderLiveLeaderboard(MakeStandings(30, 20), testTier, 0, false);
    list->RenderLiveLeaderboard(MakeStandings(30, 4), testTier, 0, true);
    const auto climb = list->AnimatePlayerToSpot();
    const auto isRankLarge = [&] {
        const auto* cell = list->GetPlayerCell();
        return cell && cell->RankContainer->Scale().x > 1;
    };
    while (!isRankLarge() && !climb.IsReady()) engine->Step();
    EXPECT_TRUE(isRankLarge());
    list->Scroller->SetScrollPosition(list->Scroller->ScrollSize());
    for (const auto* cell : list->node->GetAllBelow<LeagueLeaderboardCell>())
        EXPECT_EQ(cell->RankContainer->Scale().x, 1);
    engine->RunUntilIdle();
    EXPECT_TRUE(climb.IsReady());
    driver.Tap("PlayerCell[1]"); // this player's profile is not loaded yet
    EXPECT_FALSE(ServiceLocator::UI->IsDialogOpen());
}

TEST_F(LeaguesTest, TheScreenMayCloseDuringTheAnimation) {
    for (const int frames : {10, 60, 110, 160}) {
        list->RenderLiveLeaderboard(MakeStandings(30, 20), testTier, 0, false);
        list->RenderLiveLeaderboard(MakeStandings(30, 5), testTier, 0, true);
        const auto climb = list->AnimatePlayerToSpot();
        for (int i = 0; i < frames; ++i) engine->Step();
        DestroyNow(list->node);
        engine->RunUntilIdle();
        EXPECT_TRUE(climb.IsReady());
        CreateList();
    }
}

TEST(LeagueRowsTest, MarkPromotionRelegationAndRewards) {
    const auto asText = [](const LeagueRows& rows) {
        std::string all;
        for (const auto& row : rows)
            all += row->Reward           ? "$"
                   : !row->Record        ? row->IsPromotionTier ? "/" : "\\"
                   : row->PromotionRange ? "+"
                   : row->DemotionRange  ? "-"
                                         : "=";
        return all;
    };
    EXPECT_EQ(asText(CreateLeagueRows(MakeStandings(30, 1), testTier)), "+++++/====================\\-----");
    EXPECT_EQ(asText(CreateLeagueRows(MakeStandings(30, 1), testTier, 4)), "+/====================\\-----");
    EXPECT_EQ(asText(CreateLeagueRows(MakeStandings(22, 1), testTier)), "+++++/=================");
    EXPECT_EQ(asText(CreateLeagueRows(MakeStandings(5, 1), testTier)), "+++++");
    EXPECT_EQ(asText(CreateLeagueRows({}, testTier)), "");
    LeagueTier tierWithPrize = testTier;
    tierWithPrize.Prizes = {{.StartThreshold = 1, .EndThreshold = 2, .Rewards = {game::Grant()}}};
    EXPECT_EQ(asText(CreateLeagueRows(MakeStandings(5, 1), tierWithPrize)), "+$$++");
}

TEST(LeagueRowsTest, TellThePlayerTheDistanceToTheNextGoal) {
    const TestLanguage language("en-US");
    const struct {
        int place;
        const char* message;
    } cases[] = {{1, "You're in first place!"},
                 {5, "400 points to first place"},
                 {6, "100 points behind those who move up"},
                 {25, "2,000 points behind those who move up"},
                 {26, "100 points behind those who stay in this league"}};
    for (const auto& c : cases) EXPECT_EQ(DescribeLeaguePosition(MakeStandings(30, c.place), testTier), c.message);
    const LeagueTier topTier{"champion", 25, 0, 5};
    EXPECT_EQ(DescribeLeaguePosition(MakeStandings(30, 1), topTier), "You're in first place!");
    EXPECT_EQ(DescribeLeaguePosition(MakeStandings(30, 10), topTier), "900 points to first place");
    EXPECT_EQ(DescribeLeaguePosition(MakeStandings(30, 26), topTier),
              "100 points behind those who stay in this league");
    EventLeaderboard equalScores = MakeStandings(30, 20);
    for (auto& member : equalScores.Members) member.Score = 7;
    EXPECT_EQ(DescribeLeaguePosition(equalScores, testTier), "Win matches to climb!");
    equalScores.Me.reset();
    EXPECT_EQ(DescribeLeaguePosition(equalScores, testTier), "");
    EXPECT_EQ(WithPlayerAtRank(MakeStandings(5, 5), 5, 0).Members.back().PlayerId, 5)
        << "a rank beyond the end becomes the last one";
}

} // namespace client
