#include "services/social/events/EventManager.h"

#include <gtest/gtest.h>

namespace client {

TEST(EventManagerTest, EventPropertiesContainPositionAndPoints) {
    EventManager events;
    events.Init(json::parse(R"({"EventInit": {
        "Catalog": {"ActiveEvents": [{"UniqueId": 6},
         {"UniqueId": 7, "StartsOn": 1, "EndsOn": 2, "TemplateName": "e_tea", "Configuration": {
            "Registration": {"Ruleset": "{}"}, "Scope": {"Global": {}}, "Scoring": {"PrimaryScoreName": "cups"},
            "Presentation": {}, "RewardStructure": {}}}]},
        "Leaderboards": [{"EventId": 7, "Scores": [{"PlayerId": 5, "Score": 9}, {"PlayerId": 0, "Score": 4}]}],
        "MyEventState": {"PlayerId": 0}}})")
                    .as_object());
    const StatsProps expected{{StatsProp::id, std::int64_t(7)},
                              {StatsProp::event_template, std::string("e_tea")},
                              {StatsProp::event_type, std::string("cups")},
                              {StatsProp::position, 1},
                              {StatsProp::points, 4}};
    EXPECT_EQ(events.GetEventProperties(events.Catalog().at(0)), expected);
}

} // namespace client
