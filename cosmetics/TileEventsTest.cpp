#include "cosmetics/TileEvents.h"

#include "content/TestTemplates.h"
#include "state/Resources.h"

#include <gtest/gtest.h>

namespace game {

namespace {

constexpr int spring = 1, summer = 2, petal = 900;

/// Returns the content of an event that starts in `year`. If `year` is 0, the event starts in every year.
std::string EventContent(int year, int month, std::string_view rewards, std::string_view tiles) {
    return fmt::format(R"({{"collectionEvent": {{
        "startDate": {{"year": {}, "month": {}, "day": 1}}, "durationSeconds": 86400, "currencyEtid": {},
        "cosmeticCosts": [5, 10, 20], "completionCosmeticRewardEtid": [{}], "cosmeticEtids": [{}]}}}})",
                       year, month, petal, rewards, tiles);
}

Time StartOfDay(int year, unsigned month, unsigned day = 1) {
    return platform::StartOf(std::chrono::sys_days(std::chrono::year(year) / int(month) / int(day)));
}

} // namespace

class TileEventsTest : public testing::Test {
protected:
    TileEventsTest() {
        templates->Add(spring, "e_spring", EventContent(0, 3, "21, 22", "11, 12, 13, 14, 15, 16, 17, 18"),
                       {CollectionEvent});
        templates->Add(summer, "e_summer", EventContent(2026, 6, "31", "41, 42, 43, 44"), {CollectionEvent});
        templates->Add(petal, "e_petal", R"({"resource": {"storage": 1, "maxValue": 1000}})");
        for (int tile = 11; tile < 50; ++tile)
            templates->Add(tile, fmt::format("e_tile_{}", tile),
                           R"({"cosmetic": {"type": "CosmeticType_Tile", "cosmeticCurrencyCost": 77}})");
    }
    void GiveTiles(std::initializer_list<int> tiles) {
        for (const int tile : tiles)
            (*player.record.mutable_cosmetic_state()->mutable_owned_tile_styles())[tile] = true;
    }
    CollectionEventState StateOf(int index, int year = 2026) const {
        const auto events = LoadTileEvents(player, StartOfDay(year, 3));
        return GetEventState(player, events, events[index]);
    }

    const std::shared_ptr<client::TestTemplates> templates = std::make_shared<client::TestTemplates>();
    LivePlayer player{templates};
};

TEST_F(TileEventsTest, SetContainsOnlyTilesThatThePlayerLacks) {
    GiveTiles({12, 21});
    const auto state = StateOf(0);
    EXPECT_EQ(state.reward_tile_etid(), 22);
    EXPECT_EQ(std::vector<int>(state.tile_etids().begin(), state.tile_etids().end()),
              (std::vector{11, 13, 14, 15, 16, 17}));
    EXPECT_NE(StateOf(0, 2027).id(), state.id()) << "each year's run has its own id";
}

TEST_F(TileEventsTest, ShortSetIsFilledFromOtherEvents) {
    GiveTiles({31});
    const auto state = StateOf(1);
    EXPECT_EQ(state.tile_etids_size(), 6);
    EXPECT_TRUE(state.reward_tile_etid() == 21 || state.reward_tile_etid() == 22)
        << "the reward comes from another event";
    EXPECT_EQ(StateOf(1).SerializeAsString(), state.SerializeAsString());
    const std::set<int> different(state.tile_etids().begin(), state.tile_etids().end());
    EXPECT_EQ(different.size(), 6);
}

TEST_F(TileEventsTest, EventsNeedEnoughUnownedTiles) {
    const auto events = LoadTileEvents(player, StartOfDay(2026, 3));
    EXPECT_TRUE(CanRunTileCollectionEvent(player, events));
    GiveTiles({11, 12, 13, 14, 15, 16, 17, 18});
    EXPECT_TRUE(CanRunTileCollectionEvent(player, events)) << "seven tiles of other sets are left";
    GiveTiles({41});
    EXPECT_FALSE(CanRunTileCollectionEvent(player, events));

    EXPECT_EQ(FindActiveEvent(events, StartOfDay(2026, 3))->Etid, spring);
    EXPECT_EQ(FindActiveEvent(events, StartOfDay(2026, 3, 2))->Etid, spring)
        << "the event is still active in its last second";
    EXPECT_FALSE(FindActiveEvent(events, StartOfDay(2026, 3, 3)));
    templates->Add(3, "e_winter",
                   R"({"collectionEvent": {"startDate": {"month": 12, "day": 10}, "durationSeconds": 2419200}})",
                   {CollectionEvent});
    for (const auto& [year, month, day] : {std::tuple(2026, 12, 11), {2027, 1, 6}})
        EXPECT_TRUE(FindActiveEvent(LoadTileEvents(player, StartOfDay(year, month, day)), StartOfDay(year, month, day)))
            << "the event continues after New Year";
}

TEST_F(TileEventsTest, BadgeAppearsWhenATileBecomesAffordable) {
    const Time now = StartOfDay(2026, 3);
    const auto events = LoadTileEvents(player, now);
    EXPECT_EQ(GetTileCost(player, events, &events[0], 12, now), 10)
        << "the price depends on the tile's position in the set";
    EXPECT_EQ(GetTileCost(player, events, &events[0], 14, now), 77) << "tiles after the third have their default price";
    EXPECT_EQ(GetTileCost(player, events, nullptr, 12, now), 77);

    CommandTable commands;
    AddTileEventCommands(commands);
    const PlayerCommand markSeen = CreateSetCollectionEventFlagCommand(spring, "collection_event_purchased", 12);
    CommandScope scope{player, markSeen, now};
    ASSERT_TRUE(commands.Execute(markSeen, scope).successful());
    for (const auto& [amount, isShown] : {std::pair(11, false), {19, false}, {20, true}}) {
        SCOPED_TRACE(amount);
        GrantResource(player, petal, amount - GetResourceValue(player, petal, now), now, GrantContextType::Admin);
        EXPECT_EQ(ShouldBadgeEventPurchase(player, events, events[0], now), isShown);
    }
    EXPECT_EQ(GetTilesOfEvents(player, events).size(), 7u) << "all tiles of the event runs";
    EXPECT_TRUE(GetTilesOfEvents(player, events, events[0].StateId()).empty())
        << "the tiles of the given run are left out";
}

} // namespace game
