#include "state/OldRecords.h"
#include "state/FormerOpponents.h"
#include "state/PlayerStats.h"

namespace game {
namespace {

/// Returns the statistics that player cards show about the matches between the player and this opponent.
std::vector<int> ShownStats(const Player& player, std::int64_t opponent) {
    std::vector<int> shownValues;
    const auto stats = GetVersusStats(player, opponent).value_or(VersusStats());
    for (const auto& playerStats : {stats.my_stats(), stats.their_stats()})
        shownValues.insert(shownValues.end(),
                           {playerStats.games_played(), playerStats.games_won(), playerStats.games_lost(),
                            playerStats.games_tied(), playerStats.total_points_won(), playerStats.best_game_to_date(),
                            playerStats.best_turn_to_date(), playerStats.perfect_turns_submitted()});
    return shownValues;
}

std::size_t SizeOfText(const Player& player) {
    std::string json;
    EXPECT_TRUE(google::protobuf::util::MessageToJsonString(player, &json).ok());
    return json.size();
}

TEST(OldRecordsTest, StatsOfRareOpponentsAreKeptInLessSpace) {
    constexpr int opponents = 4000;
    Player player;
    const auto recordMatch = [&](int opponent, int match) {
        MatchCompletionPerformance mine, theirs;
        mine.set_did_win(match % 3 == 0), theirs.set_did_win(match % 3 == 1);
        mine.set_did_draw(match % 3 == 2), theirs.set_did_draw(match % 3 == 2);
        mine.set_total_points_won(200 + match % 170), theirs.set_total_points_won(180 + match % 210);
        mine.set_best_turn(match % 90), theirs.set_best_turn(match % 70);
        mine.set_perfect_turns_submitted(match % 4);
        UpdateVersusStats(player, opponent, mine, theirs);
    };
    for (int match = 0; match < 3 * opponents; ++match) recordMatch(match * 7 % opponents * (match % 2), match);
    const Player before = player;
    TrimRecord(player);
    for (int opponent = 0; opponent < opponents; ++opponent)
        ASSERT_EQ(ShownStats(player, opponent), ShownStats(before, opponent)) << opponent;
    EXPECT_LT(SizeOfText(player), SizeOfText(before) / 3);

    int archivedOpponent = 0;
    while (player.versus_stats().contains(archivedOpponent) || !before.versus_stats().contains(archivedOpponent))
        ++archivedOpponent;
    recordMatch(archivedOpponent, 0);
    EXPECT_EQ(ShownStats(player, archivedOpponent)[1], ShownStats(before, archivedOpponent)[1] + 1)
        << "the new victory is added to the archived results";
    TrimRecord(player);
    EXPECT_EQ(ShownStats(player, archivedOpponent)[0], ShownStats(before, archivedOpponent)[0] + 1);
    for (int opponent = archivedOpponent + 1; opponent < opponents; opponent += 97)
        EXPECT_EQ(ShownStats(player, opponent), ShownStats(before, opponent))
            << "the results against other archived opponents do not change";
    DeleteOpponent(player, archivedOpponent);
    EXPECT_FALSE(GetVersusStats(player, archivedOpponent));
}

TEST(OldRecordsTest, LatestEntriesOfGrowingFieldsAreKept) {
    Player player;
    for (int day = 0; day < 2000; ++day) {
        const int date = day == 1000 ? 9999 : day;                      // on one day the clock was wrong
        const int event = day % 7 ? 100'000 + date : 700'000 + day / 7; // ids of a daily and of a weekly event
        player.add_claimed_event_rewards(event);
        (*player.mutable_claimed_event_reward_thresholds())[event] = 3;
        (*player.mutable_flags())[fmt::format("{}_OverSeen", event)] = 1;
        (*player.mutable_flags())[fmt::format("duel_journey_hard_mode_prompt_{}", event)] = 1;
        (*player.mutable_flags())[fmt::format("last_emoji_{}", day)] = 1;
        player.add_seen_motds(day);
        auto& practice = (*player.mutable_practice_matches())[std::to_string(day)];
        practice.set_last_move_on(day);
        if (day == 3) practice.set_local_match_type(LocalMatchType::ThemedDaily);
        (*player.mutable_league_rewards())[day];
        auto& word = (*(*player.mutable_wordly_board_states())[1].mutable_board_word_states())[day];
        word.mutable_start_time()->set_seconds((day < 1960 ? day : 9999 + day) * 86400);
        auto& match = (*player.mutable_high_stakes()->mutable_matches())[std::to_string(day)];
        match.mutable_created_date()->set_seconds(date * 86400);
        match.mutable_ended_date()->set_seconds(date * 86400);
        match.set_did_conclude(day != 5);
    }
    (*player.mutable_client_timers())["wordly_interact"] = 1959 * 86400;
    TrimRecord(player);
    const int last = 100'000 + 1999;
    for (const int event : {last, 700'000 + 285})
        EXPECT_TRUE(player.claimed_event_reward_thresholds().contains(event))
            << "the latest run of each event is kept, however often the event returns";
    EXPECT_FALSE(player.claimed_event_reward_thresholds().contains(700'000 + 6));
    EXPECT_EQ(*player.claimed_event_rewards().rbegin(), last);
    EXPECT_TRUE(player.flags().contains(fmt::format("{}_OverSeen", last)));
    EXPECT_TRUE(player.flags().contains(fmt::format("duel_journey_hard_mode_prompt_{}", last)));
    EXPECT_EQ(*player.seen_motds().rbegin(), 1999);
    EXPECT_TRUE(player.practice_matches().contains("1999"));
    EXPECT_TRUE(player.practice_matches().contains("3")) << "the only match of this mode is kept";
    EXPECT_TRUE(player.league_rewards().contains(1990));
    EXPECT_TRUE(player.wordly_board_states().at(1).board_word_states().contains(1959)) << "the word of today is kept";
    const auto& matches = player.high_stakes().matches();
    EXPECT_TRUE(matches.contains("1900")) << "the service still lists this match, and would charge its stakes again";
    EXPECT_TRUE(matches.contains("5")) << "the stakes of this match have not been paid out";
    EXPECT_LT(player.ByteSizeLong(), 30'000u);
}

TEST(OldRecordsTest, NumberOfDeclinedStakesMatchesIsLimited) {
    Player player;
    for (int i = 0; i < 3000; ++i) {
        auto& match = (*player.mutable_high_stakes()->mutable_matches())[std::to_string(i)];
        match.mutable_created_date()->set_seconds(100'000 + i);
        match.set_did_conclude(i != 1);
        match.set_has_deposited(i == 2);
    }
    TrimRecord(player);
    const auto& matches = player.high_stakes().matches();
    EXPECT_LT(matches.size(), 1000u);
    for (const char* kept : {"1", "2", "2999"}) EXPECT_TRUE(matches.contains(kept)) << kept;
}

using google::protobuf::Descriptor, google::protobuf::FieldDescriptor;

std::string NameOf(const FieldDescriptor& field) {
    return fmt::format("{}.{}", std::string(field.containing_type()->name()), std::string(field.name()));
}

void AddGrowing(const Descriptor& message, const std::set<std::string_view>& rows, std::set<const Descriptor*>& seen,
                std::set<std::string>& growing) {
    if (!seen.insert(&message).second) return;
    if (rows.contains(message.name())) {
        growing.insert(std::string(message.name()));
        return;
    }
    for (int i = 0; i < message.field_count(); ++i) {
        const FieldDescriptor& field = *message.field(i);
        if (field.is_repeated()) growing.insert(NameOf(field));
        const Descriptor* contained =
            field.is_map() ? field.message_type()->map_value()->message_type() : field.message_type();
        if (contained) AddGrowing(*contained, rows, seen, growing);
    }
}

TEST(OldRecordsTest, EachListAndMapOfTheRecordIsAGrowingField) {
    std::set<std::string_view> rows;
    for (const GrowingField& field : GrowingFields())
        EXPECT_TRUE(rows.insert(field.name).second) << field.name << " has two rows";
    std::set<const Descriptor*> seen;
    std::set<std::string> growing;
    AddGrowing(*Player::descriptor(), rows, seen, growing);
    for (const std::string& field : growing)
        EXPECT_TRUE(rows.contains(field))
            << field
            << " has no row in OldRecords.cpp, which says what limits its size and whether it belongs to the account";
    for (const std::string_view row : rows)
        EXPECT_TRUE(growing.contains(std::string(row))) << row << " is not a list or map of the player's record";
}

} // namespace
} // namespace game
