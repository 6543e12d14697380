#include "modes/events/GameEventManager.h"

#include "content/KnownETs.h"
#include "match/rules/TurnProgress.h"
#include "match/turn/MatchModel.h"
#include "modes/events/EventHUDScore.h"
#include "modes/events/EventPrizes.h"
#include "modes/events/TurnEvents.h"
#include "platform/core/Dates.h"
#include "services/social/SocialManager.h"
#include "ui/widgets/GameWidgetTest.h"

namespace client {

/// Tests events while the service is unreachable.
class GameEventsTest : public GameWidgetTest {
protected:
    GameEventsTest() {
        for (const int feature :
             {game::KnownETs::FeatureEvents, game::KnownETs::FeatureEventsSolo,
              game::KnownETs::FeatureWeekendPointsTourney, game::KnownETs::FeatureSeasonalAchievements})
            templates->Add(feature, std::to_string(feature), R"({"feature": {}})");
        ServiceLocator::Social = std::make_shared<SocialManager>();
        ServiceLocator::Social->OpenOutbox({});
        ServiceLocator::Social->Events = std::make_shared<EventManager>();
        ServiceLocator::Events = std::make_shared<GameEventManager>();
        ListenToTurns();
    }
    ~GameEventsTest() override { ServiceLocator::Events = nullptr; }

    /// Starts an event that gives points for long words and for turns with a high score. If `other` is not empty, also
    /// starts a second event with these rules, which ends in `otherEnds` seconds.
    static void StartEvents(const char* scope, std::string_view other = {}, int otherEnds = 500) {
        const auto rules = [](const char* type, const char* subject, int above) {
            return fmt::format(R"({{"ActionType": "{}", "Requirements": [{{"requirementType":
                "DictionaryCheckRequirement", "checkSubject": "{}", "checkType": "GreaterThan", "checkAmount": {}}}]}})",
                               type, subject, above);
        };
        const std::string ruleset = fmt::format(R"({{"EventActions": [{}, {}]}})", rules("PlayWord", "length", 4),
                                                rules("BigScore", "turn_score", 19));
        // No player meets this requirement, so no player can join. Players who have already joined may continue.
        constexpr const char* unmetRequirement =
            R"(, "Requirements": [{"requirementType": "TurnsCompletedForFeaturesRequirement",
            "checkType": "GreaterThan", "checkAmount": 999}]})";
        const auto tier = [](int from, int to) {
            return json::object{{"ThresholdType", 0},
                                {"StartThreshold", from},
                                {"EndThreshold", to},
                                {"Rewards", {{"Grants", json::array()}}}};
        };
        const auto now = std::int64_t(platform::ToUnixTime(GameTime::Now()));
        json::array events;
        events.push_back(json::object{
            {"UniqueId", 7},
            {"StartsOn", now - 100},
            {"EndsOn", now + 1000},
            {"TemplateName", "e_words"},
            {"Configuration",
             {{"Scope", {{"Global", {{"Type", scope}}}}},
              {"Registration", {{"Ruleset", ruleset.substr(0, ruleset.size() - 1) + unmetRequirement}}},
              {"Scoring", {{"Ruleset", ruleset}, {"PrimaryScoreName", "words"}}},
              {"Presentation", {{"FullNameKey", "event_long_words"}, {"ShortNameKey", "event_long_words_short"}}},
              {"RewardStructure", {{"Tiers", {tier(1, 3), tier(4, 10)}}}}}}});
        if (!other.empty()) {
            json::value otherEvent = events[0];
            otherEvent.as_object()["UniqueId"] = 8;
            otherEvent.as_object()["EndsOn"] = now + otherEnds;
            for (const char* part : {"Registration", "Scoring"})
                otherEvent.at_pointer(fmt::format("/Configuration/{}/Ruleset", part)) = other;
            events.push_back(std::move(otherEvent));
        }
        const json::object state{{"EventId", 7}, {"HighestThresholdClaimed", 0}, {"Scores", {{"words", 1}}}};
        ServiceLocator::Social->Events->Init({{"EventInit",
                                               {{"Catalog", {{"ActiveEvents", std::move(events)}}},
                                                {"MyEventState", {{"ActiveEventState", json::array{state}}}}}}});
    }
    static std::optional<TurnProgress> PlayTurn(int points, std::initializer_list<const char*> words) {
        TurnSummary turn{.Points = points};
        for (const char* answer : words) turn.Words.emplace_back().set_answer(answer);
        MatchHooks::TurnTaken(turn);
        const auto moved = TurnProgressBars::Of(turn);
        return moved.empty() ? std::nullopt : std::optional(moved.front());
    }
};

TEST_F(GameEventsTest, ATurnAdvancesAnEventWithGoals) {
    StartEvents("Solo");
    EXPECT_FALSE(PlayTurn(12, {"cat", "ten", "мир"})) << "short words do not count";
    const auto first = PlayTurn(12, {"chair", "ten"});
    ASSERT_TRUE(first);
    EXPECT_EQ(std::tuple(first->Before, first->Now, first->Goal), std::tuple(1, 2, 3));
    EXPECT_EQ(first->WordLengths, std::set{5});
    const auto second = PlayTurn(25, {"kitchen", "garden"});
    ASSERT_TRUE(second);
    EXPECT_EQ(std::tuple(second->Before, second->Now, second->Goal), std::tuple(2, 3, 3))
        << "the progress bar ends at the next prize";
    EXPECT_EQ(PlayTurn(25, {})->Goal, 10);
}

TEST_F(GameEventsTest, TheBarShowsTheEventThatAdvanced) {
    StartEvents("Solo", R"({"Actions": ["PerfectTurn"]})");
    ASSERT_EQ(ServiceLocator::Events->FindEligibleEvents().front()->UniqueId, 8);
    const auto moved = PlayTurn(12, {"chair"});
    ASSERT_TRUE(moved);
    EXPECT_EQ(moved->Before, 1);
}

TEST_F(GameEventsTest, EventsWithUnmetRequirementsAreHidden) {
    StartEvents("Solo", R"({"Actions": ["PlayWord"], "Requirements": [{"requirementType":
        "TurnsCompletedForFeaturesRequirement", "checkType": "GreaterThan", "checkAmount": 999}]})");
    EXPECT_EQ(ServiceLocator::Events->FindEligibleEvents().size(), 1u);
}

TEST_F(GameEventsTest, EndedEventsCountNoPoints) {
    StartEvents("Solo", R"({"Actions": ["PlayWord"]})", -10);
    const EventInstance over = *ServiceLocator::Events->FindEligibleEvents().front();
    ASSERT_TRUE(over.HasEnded());
    PlayTurn(12, {"chair"});
    EXPECT_EQ(ServiceLocator::Social->Events->GetScore(over), 0);
}

TEST_F(GameEventsTest, AWackyTurnCountsOnlyInItsOwnEvent) {
    StartEvents("Solo");
    TurnSummary turn{.Points = 25, .IsCounted = false};
    turn.Words.emplace_back().set_answer("kitchen");
    MatchHooks::TurnTaken(turn);
    EXPECT_TRUE(TurnProgressBars::Of(turn).empty());
    EXPECT_EQ(PlayTurn(12, {"chair"})->Before, 1) << "the turn of a wacky match has added nothing";
}

TEST_F(GameEventsTest, EachKindOfTurnCountsInTheEventsForIt) {
    const struct {
        const char *scope, *action;
        TurnSummary turn;
        int points;
    } cases[] = {{"Solo", "PerfectTurn", {.IsPerfect = true}, 1},
                 {"Solo", "BonusTiles", {.BonusCells = 3}, 3},
                 {"Seasonal", "SeasonalPointsEarned", {.SeasonalTiles = 2}, 2},
                 {"Solo",
                  "WackyModePointsEarned",
                  {.Match = {.FormatName = "WackyBlocked"}, .Points = 14, .IsCounted = false},
                  14}};
    for (const auto& c : cases) {
        StartEvents(c.scope, fmt::format(R"({{"Actions": ["{}"]}})", c.action));
        const EventInstance event = *ServiceLocator::Events->FindEligibleEvents().front();
        const int before = ServiceLocator::Social->Events->GetScore(event);
        MatchHooks::TurnTaken(c.turn);
        EXPECT_EQ(ServiceLocator::Social->Events->GetScore(event), before + c.points) << c.action;
    }
}

TEST_F(GameEventsTest, NoProgressIsShownOnceAllGoalsAreReached) {
    StartEvents("Solo");
    ServiceLocator::Events->LogAction("BigScore", {{"turn_score", 25}}, 9);
    EXPECT_FALSE(PlayTurn(25, {"kitchen"}));
    EXPECT_EQ(GoalsOf(*ServiceLocator::Events->FindEligibleEvents().front()).NextPoints(), 10)
        << "the home screen shows the last goal";
}

TEST_F(GameEventsTest, TheBoardCountsUpPointsOfMatchesInAnEvent) {
    Features features;
    features.Widget<MatchModel>();
    features.Widget<EventHUDScore>();
    StartEvents("League");
    auto& model = Build<MatchModel>(R"(<MatchModel><EventHUDScore><Button name="DisplayContainer" tap="OnClicked">
        <Image name="ScoreIcon"/><Text name="AmountLabel"/></Button></EventHUDScore></MatchModel>)");
    const auto open = [&](bool isPractice) {
        Match match;
        match.IsPractice = isPractice;
        model.SetMatch(match, {});
        model.SetPhase(MatchPhase::Idle);
        AdvanceTime(platform::Seconds(.1));
        return model.node->Find("DisplayContainer")->IsActive();
    };
    EXPECT_FALSE(open(true));
    ASSERT_TRUE(open(false));
    EXPECT_EQ(TextOf(*model.node, "AmountLabel"), "1");
    ServiceLocator::Events->ForceRegisterAndScore(*ServiceLocator::Events->FindEligibleEvents().at(0), 14);
    AdvanceTime(platform::Seconds(.2));
    EXPECT_NE(TextOf(*model.node, "AmountLabel"), "15") << "the score counts up gradually";
    AdvanceTime(platform::Seconds(2));
    EXPECT_EQ(TextOf(*model.node, "AmountLabel"), "15");
}

} // namespace client
