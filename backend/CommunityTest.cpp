#include "backend/Community.h"
#include "backend/Bots.h"
#include "backend/BotScores.h"
#include "backend/ChatHub.h"
#include "backend/ServiceClient.h"
#include "backend/ServiceHost.h"
#include "platform/core/TestFolders.h"

namespace backend {

class CommunityServiceTest : public testing::Test {
protected:
    static Settings CommunitySettings() {
        Settings settings;
        settings.community = ReadCommunity(platform::SourceFolder() / "data/community");
        const json::object prize{
            {"ThresholdType", 0}, {"StartThreshold", 0}, {"EndThreshold", 9}, {"Rewards", {{"Grants", json::array()}}}};
        settings.community["Events"] =
            json::array{json::object{{"Number", 3},
                                     {"FirstStart", 1'704'096'000},
                                     {"RepeatSeconds", 604'800},
                                     {"LengthSeconds", 604'800},
                                     {"TemplateName", "stakes_week"},
                                     {"TypicalScore", 60},
                                     {"Configuration",
                                      {{"Scoring", {{"PrimaryScoreName", "stars"}}},
                                       {"TeamConfig", {{"HasInterTeamLeaderboard", true}}},
                                       {"RewardStructure", {{"Tiers", json::array{prize}}}}}}}};
        settings.helpSalt = "salt";
        return settings;
    }
    CommunityServiceTest() {
        for (ServiceClient* player : {&anna, &boris, &clara}) player->SignIn();
    }
    static Int ErrorCodeOf(const json::object& answer) { return NumberOf(answer, "ErrorCode"); }
    void AdvanceOneWeek() { host.SetClockOffset(604'800); }

    ServiceHost host{CommunitySettings()};
    ServiceClient anna{host.Address()}, boris{host.Address()}, clara{host.Address()};
};

TEST_F(CommunityServiceTest, TopPlayersArePromotedAfterAWeek) {
    const json::object points{{"Amount", 1000}, {"AdToken", "one"}};
    for (int attempt = 0; attempt < 3; ++attempt)
        anna.Ask("Social/League/IncrementScore", points); // resends, as if the answers were lost
    EXPECT_EQ(clara.Ask("Social/League/IncrementScore", points).at("Player").at("LeaguePoints"), 1000);
    EXPECT_NE(ErrorCodeOf(anna.Ask("Social/League/IncrementScore", {{"Amount", 1001}})), 0)
        << "the service rejects more points than a turn can score";
    const auto before = anna.Ask("Social/League/Refresh");
    EXPECT_EQ(before.at("Player").at("LeaguePoints"), 1000);
    EXPECT_EQ(before.at("Leaderboard").at("Scores").as_array().size(), 30u) << "bots fill the group";

    AdvanceOneWeek();
    const auto player = anna.Ask("Social/League/Refresh").at("Player").as_object();
    EXPECT_EQ(player.at("CurrentLeague"), "Beginner2");
    EXPECT_EQ(player.at("LeaguePoints"), 0);
    const json::value& reward = player.at("LeagueRewards").at(0);
    EXPECT_EQ(reward.at("DidPromote"), true);
    EXPECT_EQ(reward.at("Position"), 1);
    EXPECT_EQ(reward.at("RewardTier").at("Presentation"), "Gold");
    boris.Ask("Social/League/Refresh"); // must not affect anna's reward
    EXPECT_EQ(anna.Ask("Social/League/Refresh").at("Player").at("LeagueRewards").as_array().size(), 1u);
}

TEST_F(CommunityServiceTest, TopTenArePromotedAndLastFiveRelegated) {
    Int weeks = 0;
    for (const auto& [league, higherScoringPlayers] : {std::pair("Beginner1", 9), {"Beginner2", 24}}) {
        SCOPED_TRACE(league);
        host.Do([&](Service& service) { service.GetContext().data.Run("UPDATE player SET league = ?", league); });
        anna.Ask("Social/League/IncrementScore", {{"Amount", 1000}});
        boris.Ask("Social/League/IncrementScore", {{"Amount", 999}});
        const std::string board = fmt::format("league {}", ++weeks);
        host.Do([&](Service& service) {
            for (Id player = 1; player <= higherScoringPlayers; ++player)
                Standings(service.GetContext().data, board).Add(player, 2000, service.GetContext().Now());
        });
        host.SetClockOffset(weeks * week);
        EXPECT_EQ(anna.Ask("Social/League/Refresh").at("Player").at("CurrentLeague"), "Beginner2");
        EXPECT_EQ(boris.Ask("Social/League/Refresh").at("Player").at("CurrentLeague"), "Beginner1");
    }
}

TEST_F(CommunityServiceTest, PlayersBeyondThirtyGetANewLeagueGroup) {
    anna.Ask("Social/League/IncrementScore", {{"Amount", 5}});
    host.Do([](Service& service) {
        service.GetContext().data.Run("INSERT INTO league_seat (player, league_group) SELECT id, 1 FROM player "
                                      "WHERE country = 'BOT' LIMIT 29");
    });
    host.Do([&](Service& service) {
        service.GetContext().data.Run("UPDATE player SET league = 'Beginner2' WHERE id = ?", clara.id);
    });
    for (auto [player, other] : {std::pair(&boris, &anna), {&clara, &boris}}) { // anna's group is full; clara moved up
        player->Ask("Social/League/IncrementScore", {{"Amount", 4}});
        const json::value board = player->Ask("Social/League/Refresh").at("Leaderboard").at("Scores");
        EXPECT_EQ(
            std::ranges::count(board.as_array(), other->id, [](const json::value& one) { return one.at("PlayerId"); }),
            0);
    }
    host.Do(
        [](Service& service) { service.GetContext().data.Run("UPDATE league_group SET founded = founded - ?", day); });
    ServiceClient newPlayer(host.Address());
    newPlayer.SignIn();
    newPlayer.Ask("Social/League/IncrementScore", {{"Amount", 4}});
    host.Do([](Service& service) {
        EXPECT_EQ(service.GetContext().data.Find<Int>("SELECT COUNT(*) FROM league_group"), 4)
            << "late players do not join a group of the previous day";
    });
    host.SetClockOffset(12 * week); // no player has refreshed the league in the meantime
    for (ServiceClient* player : {&anna, &boris, &clara})
        EXPECT_EQ(player->Ask("Social/League/Refresh").at("Player").at("LeagueRewards").as_array().size(), 1u);
}

TEST_F(CommunityServiceTest, WrongClockDoesNotEndTheSeason) {
    const json::object points{{"Amount", 400}};
    for (ServiceClient* player : {&anna, &boris}) player->Ask("Social/League/IncrementScore", points);
    AdvanceOneWeek();
    const auto prizeOf = [](ServiceClient& player) {
        return player.Ask("Social/League/Refresh").at("Player").at("LeagueRewards").at(0);
    };
    boris.Ask("Social/League/ClaimRewards", {{"Season", prizeOf(boris).at("Season")}});
    EXPECT_EQ(anna.Ask("Social/League/Refresh").at("Player").at("CurrentLeague"), "Beginner2");
    host.SetClockOffset(0);
    anna.Ask("Social/League/IncrementScore", points);
    const auto playerAfterReset = anna.Ask("Social/League/Refresh").at("Player").as_object();
    EXPECT_EQ(playerAfterReset.at("CurrentLeague"), "Beginner1");
    EXPECT_EQ(playerAfterReset.at("LeaguePoints"), 800);
    EXPECT_TRUE(playerAfterReset.at("LeagueRewards").as_array().empty());
    AdvanceOneWeek();
    const auto after = anna.Ask("Social/League/Refresh").at("Player").as_object();
    EXPECT_EQ(after.at("CurrentLeague"), "Beginner2");
    const json::value& board = after.at("LeagueRewards").at(0).at("FinalLeaderboard");
    EXPECT_EQ(board.at("Scores").at(0).at("Score"), 800);
    EXPECT_EQ(prizeOf(boris).at("Claimed"), true) << "the reward is already claimed";

    anna.Ask("Social/Team/Create", {{"TeamName", "Wordsmiths"}, {"Emblem", "Emblem_01"}});
    for (const auto& [days, refusal] : {std::pair(20, Refusal()), {-20, Refusal::NotAllowed}, {2, Refusal()}}) {
        host.Do([&](Service&) { ServiceContext::SetTestDate(ServiceContext::DeviceNow() + days * day); });
        const auto requestAnswer = anna.Ask("Social/Team/CreateRequest", {{"RequestType", "CoinRequest"}});
        EXPECT_EQ(ErrorCodeOf(requestAnswer), Int(refusal)) << "one request per day, even after the clock was wrong";
    }
}

TEST_F(CommunityServiceTest, OldLeagueAndEventDataAreDeleted) {
    constexpr int weeks = 40;
    for (int number = 0; number < weeks; ++number) {
        host.SetClockOffset(number * week);
        for (const json::value& event :
             anna.Ask("Social/Init").at("EventInit").at("Catalog").at("ActiveEvents").as_array()) {
            const json::object eventRequest{{"EventId", event.at("UniqueId")}, {"ScoreName", "stars"}, {"Amount", 5}};
            if (event.at("StartsOn").as_int64() > ServiceContext::DeviceNow() + number * week) continue;
            if (event.at("EndsOn").as_int64() > ServiceContext::DeviceNow() + number * week) {
                anna.Ask("Social/Event/EventRegister", eventRequest);
                anna.Ask("Social/Event/IncrementScore", eventRequest);
                if (number == 0) boris.Ask("Social/Event/EventRegister", eventRequest);
            } else {
                anna.Ask("Social/Event/ClaimThresholdRewards",
                         {{"EventId", eventRequest.at("EventId")}, {"ThresholdClaimed", 1}});
            }
        }
        anna.Ask("Social/League/IncrementScore", {{"Amount", 5}});
        anna.Ask("Social/Team/Create", {{"TeamName", "Wordsmiths"}, {"Emblem", "Emblem_01"}});
        anna.Ask("Social/Team/CreateRequest", {{"RequestType", "CoinRequest"}});
    }
    const auto player = anna.Ask("Social/League/Refresh").at("Player");
    EXPECT_EQ(player.at("LeagueRewards").as_array().size(), 10u);
    EXPECT_EQ(player.at("LeagueRewards").at(0).at("Season").as_int64() + 1, player.at("LeagueSeason").as_int64());
    const auto claimed =
        anna.Ask("Social/League/ClaimRewards", {{"Season", player.at("LeagueRewards").at(0).at("Season")}});
    EXPECT_EQ(std::ranges::count(claimed.at("Player").at("LeagueRewards").as_array(), true,
                                 [](const json::value& prize) { return prize.at("Claimed"); }),
              1)
        << "the other rewards can still be claimed";
    host.Do([&](Service& service) {
        EXPECT_TRUE(service.GetContext().data.Find<Int>(
            "SELECT 1 FROM event_entry JOIN score USING (player) WHERE player = ?", boris.id))
            << "unclaimed rewards are kept";
        for (const char* table :
             {"event_entry", "score", "league_reward", "league_seat", "league_group", "help_request"}) {
            const Int rows = service.GetContext().data.Find<Int>(fmt::format("SELECT COUNT(*) FROM {}", table)).value();
            EXPECT_GE(rows, 9) << table;
            EXPECT_LE(rows, 24) << table;
        }
    });
}

TEST_F(CommunityServiceTest, CampaignEffectsChangeEachWeek) {
    std::set<std::string> effects;
    for (int week = 0; week < 8; ++week) {
        host.SetClockOffset(week * 604'800);
        for (const json::value& campaign :
             anna.Ask("Social/Init").at("LiveOpsInit").at("Catalog").at("LiveOpsEvents").as_array())
            if (campaign.at("TemplateName") == "week_ahead")
                effects.insert(json::serialize(campaign.at("Configuration").at("Effects")));
    }
    EXPECT_EQ(effects.size(), 8u);
}

TEST_F(CommunityServiceTest, AdminActionsEndTheSeasonAndChangeTheLeague) {
    anna.Ask("Social/League/IncrementScore", {{"Amount", 1000}});
    const auto ended = anna.Ask("Social/League/AdminAction", {{"AdminActionType", "SimulateEnd"}});
    EXPECT_EQ(ended.at("Player").at("CurrentLeague"), "Beginner2");
    EXPECT_EQ(ended.at("Player").at("LeagueRewards").as_array().size(), 1u);
    const auto down = anna.Ask("Social/League/AdminAction", {{"AdminActionType", "SubLeagueTier"}});
    EXPECT_EQ(down.at("Player").at("CurrentLeague"), "Beginner1");
}

/// Only a trial service allows these actions. With them, players could give themselves points, read others' spending or
/// sign in as another player.
TEST_F(CommunityServiceTest, DeveloperActionsRequireATrial) {
    const json::object spent{{"q", {{"LeaderboardName", "ltv"}, {"QueryType", "QueryTop"}}}};
    const std::pair<const char*, json::object> cases[] = {
        {"Identity/AppleConnect", {{"AuthToken", "test:anna"}}},
        {"Social/SocialNetwork", {{"Facebook", {{"AuthToken", "test:anna"}, {"FacebookUserId", 5}}}}},
        {"Social/Match/AdminSetELO", {{"NewELOAmount", 3000}}},
        {"Social/Match/SimulateInvitation", {}},
        {"Social/Match/SetMatchLimit", {{"NewMatchLimit", 50}}},
        {"Social/League/AdminAction", {{"AdminActionType", "AddLeagueTier"}}},
        {"Social/Event/AdminPopulateBoard", {{"EventId", 300'000}}},
        {"Social/Query", {{"Queries", spent}}}};
    for (const bool isTrial : {true, false}) {
        host.Do([&](Service& service) { service.GetContext().settings.isTrial = isTrial; });
        for (const auto& [action, body] : cases) EXPECT_EQ(ErrorCodeOf(anna.Ask(action, body)) == 0, isTrial) << action;
        EXPECT_EQ(anna.Send("POST", "/Script", "{}").body.empty(), isTrial)
            << "the script action that changes the clock";
    }
}

TEST_F(CommunityServiceTest, EventRanksAreFixedAfterTheEnd) {
    const json::array events = anna.Ask("Social/Init").at("EventInit").at("Catalog").at("ActiveEvents").as_array();
    const auto running = std::ranges::find_if(events, [](const json::value& event) {
        const Int now = ServiceContext::DeviceNow();
        return event.at("StartsOn").as_int64() <= now && now < event.at("EndsOn").as_int64();
    });
    ASSERT_NE(running, events.end());
    json::object event{
        {"EventId", running->at("UniqueId")}, {"ScoreName", "as before"}, {"Amount", 5000}, {"AdToken", "one"}};
    EXPECT_NE(ErrorCodeOf(anna.Ask("Social/Event/IncrementScore", event)), 0) << "the player is not registered";
    for (ServiceClient* player : {&anna, &boris, &clara})
        EXPECT_EQ(ErrorCodeOf(player->Ask("Social/Event/EventRegister", event)), 0);
    for (const auto& [name, value] : {std::pair("Amount", Int(100'001)), {"EventId", NumberOf(event, "EventId") + 1}}) {
        // The first case has more points than a turn can earn. In the second case, the event has not begun yet.
        json::object refused = event;
        refused[name] = value;
        anna.Ask("Social/Event/EventRegister", refused);
        EXPECT_NE(ErrorCodeOf(anna.Ask("Social/Event/IncrementScore", refused)), 0) << name;
    }
    for (int attempt = 0; attempt < 2; ++attempt) // resends, as if the answer were lost
        EXPECT_EQ(ErrorCodeOf(anna.Ask("Social/Event/IncrementScore", event)), 0);
    anna.Ask("Social/Team/Create", {{"TeamName", "Wordsmiths"}, {"Emblem", "Emblem_01"}});
    const auto teams = anna.Ask("Social/Event/RefreshEventLeaderboard", event).at("UpdatedTeamLeaderboard");
    EXPECT_EQ(teams.at("Scores").at(0).at("Score"), 5000);
    EXPECT_NE(ErrorCodeOf(anna.Ask("Social/Event/ClaimRewards", event)), 0) << "the event is still running";
    const Int previousRun = NumberOf(event, "EventId") - 1; // the previous run, which anna joined too
    host.Do([&](Service& service) {
        service.GetContext().data.Run("INSERT INTO event_entry (player, event, registered) VALUES (?, ?, 0)", anna.id,
                                      previousRun);
    });
    const auto addPoints = [&](Id player, Int points) {
        host.Do([&](Service& service) {
            Standings(service.GetContext().data, fmt::format("event {} stars", running->at("UniqueId").as_int64()))
                .Add(player, points, service.GetContext().Now());
        });
    };
    for (Id other = 1; other < 9; ++other) addPoints(other, 4000);
    addPoints(boris.id, 3000);
    addPoints(clara.id, 2000);
    AdvanceOneWeek();
    for (auto [player, isAmongTen] : {std::pair(&boris, true), {&clara, false}})
        EXPECT_EQ(player->Ask("Social/Event/ClaimRewards", event).contains("PrizeTier"), isAmongTen);
    for (int attempt = 0; attempt < 2; ++attempt) {
        const auto claim = anna.Ask("Social/Event/ClaimRewards", event);
        EXPECT_EQ(claim.at("Rank"), 0);
        EXPECT_TRUE(claim.contains("PrizeTier"));
        addPoints(boris.id, 9000); // these points arrive after the final ranking
    }
    EXPECT_NE(ErrorCodeOf(anna.Ask("Social/Event/IncrementScore", event)), 0) << "the final rank does not change";
    host.SetClockOffset(0);
    EXPECT_EQ(ErrorCodeOf(anna.Ask("Social/Event/IncrementScore", event)), 0)
        << "after the clock is corrected, the event continues";

    const auto goalOf = [&](ServiceClient& player) {
        for (const json::value& state :
             player.Ask("Social/Init").at("EventInit").at("MyEventState").at("ActiveEventState").as_array())
            if (state.at("EventId") == event.at("EventId")) return state.at("HighestThresholdClaimed").as_int64();
        return std::int64_t(-1);
    };
    host.SetClockOffset(100 * day);
    EXPECT_EQ(goalOf(anna), 0) << "unclaimed rewards do not expire";
    for (const int goal : {1, 0}) // the claim of goal 0 arrives late
        anna.Ask("Social/Event/ClaimThresholdRewards", {{"EventId", event.at("EventId")}, {"ThresholdClaimed", goal}});
    host.SetClockOffset(10 * day);
    EXPECT_EQ(goalOf(anna), 1);
    EXPECT_EQ(goalOf(boris), 0) << "the player has not claimed this reward";
    host.Do([&](Service& service) {
        EXPECT_TRUE(service.GetContext().data.Find<Int>(
            "SELECT 1 FROM event_entry WHERE event = ? AND threshold = 0 AND final_rank = -1", previousRun))
            << "each event has separate rewards";
    });
    ServiceClient newPlayer(host.Address());
    newPlayer.SignIn();
    EXPECT_NE(ErrorCodeOf(newPlayer.Ask("Social/Event/EventRegister", event)), 0) << "the ranking is final";
    host.SetClockOffset(0);
    anna.Ask("Social/Event/EventRegister", event);
    EXPECT_EQ(goalOf(anna), 1) << "joining again does not repeat the reward";
}

/// People can win up to 125 points in each of ten tournaments, so no computer player may reach 1250 points.
TEST(BotScoresTest, BotScoresRiseUntilTheEndAndStayReachable) {
    const auto rules = ReadCommunity(platform::SourceFolder() / "data/community");
    const auto& eventRules = rules.at("Events").as_array();
    const auto event = std::ranges::find_if(eventRules, [](const json::value& rule) {
        return TextOf(rule.as_object(), "TemplateName") == "survivor_week";
    });
    ASSERT_NE(event, eventRules.end());
    const json::object& week = event->as_object();
    for (Id runNumber = 50; runNumber < 60; ++runNumber) {
        SCOPED_TRACE(runNumber);
        const Int starts = NumberOf(week, "FirstStart") + runNumber * NumberOf(week, "RepeatSeconds");
        const Int ends = starts + NumberOf(week, "LengthSeconds");
        const Contest contest{fmt::format("event {}", runNumber), starts, ends, NumberOf(week, "TypicalScore"),
                              NumberOf(week, "PointsOfGame")};
        const auto best = [&](Int now) { return RankWithBots(contest, {}, 30, now).at(0).score; };
        EXPECT_GT(best(starts + 12 * 60 * 60), 125) << "one win is not enough for the first place";
        Int previousScore = 0;
        for (Int now = starts; now <= ends; now += 60 * 60) {
            const Int first = CompetingBots().front(), score = BotScore(contest, first, now);
            EXPECT_GE(score, previousScore);
            previousScore = score;
        }
        EXPECT_GT(best(ends), 600);
        EXPECT_LT(best(ends), 10 * 125) << "the bots' scores are within reach";
    }
}

TEST(BotScoresTest, PlayersRankBeforeBotsWithEqualScores) {
    const Contest contest{"league", 0, week, 80};
    const auto bots = RankWithBots(contest, {}, 30, week);
    EXPECT_EQ(RankWithBots(contest, {{5000, bots[9].score}}, 31, week)[9].player, 5000);
}

TEST(BotScoresTest, FewBotScoresChangeInTheLastMinute) {
    constexpr Int week = 7 * 24 * 60 * 60;
    const Contest contest{"league", 0, week, 80};
    const auto changedScores = std::ranges::count_if(
        CompetingBots(), [&](Id bot) { return BotScore(contest, bot, week - 60) != BotScore(contest, bot, week); });
    EXPECT_LE(changedScores, 2);
}

TEST_F(CommunityServiceTest, EqualScoresRankByTime) {
    const auto record = [](ServiceClient& player, const char* board, int score) {
        player.Ask("Social/RecordLeaderboard",
                   {{"Scores", {{{"LeaderboardName", board}, {"LeaderboardScore", score}}}}});
    };
    record(anna, "words", 5);
    record(boris, "words", 9);
    record(clara, "words", 5);
    const json::object query{
        {"Queries", {{"q", {{"LeaderboardName", "words"}, {"QueryType", "QueryTop"}, {"QueryRangeSize", 10}}}}}};
    EXPECT_EQ(anna.Ask("Social/Query", query).at("Queries").at("q").at("PlayerIds"),
              json::array({boris.id, anna.id, clara.id}));
    boris.Ask("Identity/DeleteAccount");
    EXPECT_EQ(anna.Ask("Social/Query", query).at("Queries").at("q").at("PlayerIds"), json::array({anna.id, clara.id}))
        << "deleted accounts leave the leaderboard";
}

TEST_F(CommunityServiceTest, LinkingAGuestTransfersFollowersAndTeam) {
    for (ServiceClient* player : {&boris, &clara})
        player->Ask("Social/UpdateFollowing", {{"FollowingPid", anna.id}, {"IsFollowing", true}});
    anna.Ask("Social/Match/UpdateBlockList", {{"TargetPlayer", CompetingBots().front()}, {"IsAdd", true}});
    const auto team = anna.Ask("Social/Team/Create", {{"TeamName", "Wordsmiths"}, {"Emblem", "Emblem_01"}});
    EXPECT_EQ(ErrorCodeOf(clara.Ask("Social/Team/Join", {{"TeamId", team.at("NewTeam").at("TeamId")}})), 0);
    anna.Ask("Social/Team/CreateRequest", {{"RequestType", "CoinRequest"}});
    ChatSocket chat(host.Address(), anna.playerToken);
    anna.Ask("Links/Link/Give", {{"Receiver", anna.playerToken}}); // to her own account, which changes nothing
    for (int attempt = 0; attempt < 2; ++attempt)
        EXPECT_EQ(ErrorCodeOf(anna.Ask("Links/Link/Give", {{"Receiver", boris.playerToken}})), 0);
    EXPECT_THROW((chat.Send("Ping", {}), chat.Await("Pong")), std::exception)
        << "the guest's chat connection is closed";

    const auto borisState = boris.Ask("Social/Init");
    EXPECT_EQ(borisState.at("CurrentPlayer").at("FollowerPlayerIds"), json::array{clara.id})
        << "the account does not follow itself";
    EXPECT_EQ(borisState.at("MatchState").at("MatchParticipant").at("BlockList").as_object().size(), 1u);
    EXPECT_EQ(clara.Ask("Social/Init").at("CurrentPlayer").at("FollowingPlayerIds"), json::array{boris.id});
    const auto roster = clara.Ask("Social/Team/Refresh").at("NewTeam").at("Roster");
    ASSERT_EQ(roster.as_array().size(), 2u);
    EXPECT_EQ(roster.at(0).at("PlayerId"), boris.id);
    EXPECT_EQ(roster.at(0).at("Role"), 2) << "the account takes over the guest's role as leader";
    EXPECT_EQ(roster.at(0).at("OutstandingRequests").as_array().size(), 1u)
        << "the account takes over the guest's open help request";
    clara.Ask("Links/Link/Give", {{"Receiver", boris.playerToken}});
    EXPECT_EQ(boris.Ask("Social/Team/Refresh").at("NewTeam").at("Roster").as_array().size(), 1u)
        << "the player appears only once in the team";
}

TEST_F(CommunityServiceTest, TeamsEnforceJoinPolicyAndRoles) {
    // A player can be made leader only once in each period of two minutes. Starts at the beginning of a period, so that
    // all requests before the next clock change fall into the same one.
    const Int start = 2 * minute - ServiceContext::DeviceNow() % (2 * minute);
    host.SetClockOffset(start);
    const auto create =
        anna.Ask("Social/Team/Create",
                 {{"TeamName", "Wordsmiths"}, {"Emblem", "Emblem_01"}, {"JoinPolicy", 1}, {"MinLevel", 3}});
    ASSERT_EQ(ErrorCodeOf(create), 0);
    const json::value team = create.at("NewTeam").at("TeamId");
    const auto join = [&](ServiceClient& player, int level) {
        return player.Ask("Social/Team/Join", {{"TeamId", team}, {"Level", level}});
    };
    EXPECT_EQ(ErrorCodeOf(join(boris, 2)), Int(Refusal::LevelTooLow));
    EXPECT_FALSE(join(boris, 3).contains("NewTeam")) << "the request waits for approval";
    EXPECT_EQ(ErrorCodeOf(clara.Ask("Social/Team/ApproveInvite", {{"PlayerId", boris.id}})), Int(Refusal::NotAllowed));
    EXPECT_EQ(ErrorCodeOf(anna.Ask("Social/Team/ApproveInvite", {{"PlayerId", boris.id}})), 0);
    for (const Refusal refusal : {Refusal(), Refusal::NotAllowed}) // the second fails: boris is the leader by then
        EXPECT_EQ(ErrorCodeOf(anna.Ask("Social/Team/Abdicate", {{"PlayerId", boris.id}})), Int(refusal));
    EXPECT_EQ(ErrorCodeOf(boris.Ask("Social/Team/Abdicate", {{"PlayerId", anna.id}})), 0);
    EXPECT_EQ(ErrorCodeOf(boris.Ask("Social/Team/KickPlayer", {{"PlayerId", anna.id}})), Int(Refusal::NotAllowed));
    EXPECT_EQ(ErrorCodeOf(anna.Ask("Social/Team/Leave")), Int(Refusal::LeaderCannotLeave));
    EXPECT_EQ(ErrorCodeOf(anna.Ask("Social/Team/Abdicate", {{"PlayerId", boris.id}})), Int(Refusal::NotAllowed))
        << "the former leader cannot get the leadership back at once";
    host.SetClockOffset(start + 2 * minute);
    EXPECT_EQ(ErrorCodeOf(anna.Ask("Social/Team/Abdicate", {{"PlayerId", boris.id}})), 0)
        << "after a while, the leadership can be handed over again";
    EXPECT_EQ(ErrorCodeOf(boris.Ask("Social/Team/Abdicate", {{"PlayerId", anna.id}})), 0);
    host.Do([&](Service& service) { // adds a bot that is next in line to lead
        service.GetContext().data.Run("INSERT INTO team_member (player, team, role, joined) VALUES (?, ?, 1, 0)",
                                      CompetingBots().front(), team.to_number<Id>());
    });
    EXPECT_EQ(ErrorCodeOf(anna.Ask("Social/Team/Abdicate", {{"PlayerId", CompetingBots().front()}})),
              Int(Refusal::NotAllowed));
    anna.Ask("Identity/DeleteAccount");
    const auto roster = boris.Ask("Social/Team/Refresh").at("NewTeam").at("Roster").as_array();
    const auto leader = std::ranges::find(roster, 2, [](const json::value& member) { return member.at("Role"); });
    ASSERT_NE(leader, roster.end());
    EXPECT_EQ(leader->at("PlayerId"), boris.id) << "the next human member becomes the leader";
}

TEST_F(CommunityServiceTest, FullTeamsRefuseNewMembers) {
    const auto team =
        anna.Ask("Social/Team/Create", {{"TeamName", "Wordsmiths"}, {"Emblem", "Emblem_01"}}).at("NewTeam");
    host.Do([&](Service& service) {
        service.GetContext().data.Run(
            "INSERT INTO team_member (player, team, role, joined) SELECT id, ?, 0, 0 FROM player "
            "WHERE country = 'BOT' AND id NOT IN (SELECT player FROM team_member) LIMIT ?",
            team.at("TeamId").as_int64(), team.at("MaxCapacity").as_int64() - 2);
    });
    const json::object joinRequest{{"TeamId", team.at("TeamId")}};
    const auto isRecommended = [&] {
        const auto teams = clara.Ask("Social/Team/Recommend").at("Results").as_array();
        return std::ranges::count(teams, joinRequest.at("TeamId"),
                                  [](const json::value& result) { return result.at("TeamId"); });
    };
    EXPECT_TRUE(isRecommended());
    EXPECT_EQ(ErrorCodeOf(boris.Ask("Social/Team/Join", joinRequest)), 0) << "one place is left";
    EXPECT_FALSE(isRecommended());
    EXPECT_EQ(ErrorCodeOf(clara.Ask("Social/Team/Join", joinRequest)), Int(Refusal::TeamIsFull));
}

TEST_F(CommunityServiceTest, OnlyLeadersManageTheirTeam) {
    const auto createTeam = [](ServiceClient& leader, const char* name, int policy) {
        const json::object form{{"TeamName", name}, {"Emblem", "Emblem_01"}, {"JoinPolicy", policy}};
        return leader.Ask("Social/Team/Create", form).at("NewTeam").at("TeamId");
    };
    const json::value team = createTeam(anna, "Wordsmiths", 1);
    const json::value closedTeam = createTeam(clara, "Poets", 2);
    ServiceClient david(host.Address());
    david.SignIn();
    for (ServiceClient* player : {&boris, &david}) player->Ask("Social/Team/Join", {{"TeamId", team}});
    EXPECT_EQ(ErrorCodeOf(david.Ask("Social/Team/Join", {{"TeamId", closedTeam}})), Int(Refusal::NotAllowed));
    EXPECT_EQ(ErrorCodeOf(anna.Ask("Social/Team/ApproveInvite", {{"PlayerId", boris.id}})), 0);
    const struct {
        const char* action;
        ServiceClient& player;
        Id target;
        Refusal refusal;
    } cases[] = {{"Edit", boris, 0, Refusal::NotAllowed},
                 {"Abdicate", boris, anna.id, Refusal::NotAllowed},
                 {"IgnoreInvites", boris, david.id, Refusal::NotAllowed},
                 {"KickPlayer", anna, anna.id, Refusal::NotAllowed},
                 {"KickPlayer", clara, boris.id, Refusal::NotInTeam},
                 {"ApproveInvite", clara, david.id, Refusal::NotInTeam},
                 {"IgnoreInvites", clara, david.id, Refusal()},
                 {"Leave", clara, 0, Refusal()},
                 {"ApproveInvite", anna, david.id, Refusal()}}; // david is still waiting
    for (const auto& c : cases) {
        const json::object body{
            {"PlayerId", c.target}, {"PlayerIds", {c.target}}, {"TeamName", "Mine"}, {"Emblem", "Emblem_01"}};
        EXPECT_EQ(ErrorCodeOf(c.player.Ask(fmt::format("Social/Team/{}", c.action), body)), Int(c.refusal)) << c.action;
    }
}

TEST_F(CommunityServiceTest, KickedMembersLoseAccessToTheChatRoom) {
    const auto team = anna.Ask("Social/Team/Create", {{"TeamName", "Wordsmiths"}, {"Emblem", "Emblem_01"}})
                          .at("NewTeam")
                          .at("TeamId");
    const auto room = boris.Ask("Social/Team/Join", {{"TeamId", team}}).at("ChatRoom").as_object();
    for (const bool isMember : {true, false}) {
        ChatSocket chat(host.Address(), boris.playerToken);
        chat.Send("JoinRoom", room);
        EXPECT_EQ(FlagOf(chat.Await("RoomJoinResult"), "Successful"), isMember);
        anna.Ask("Social/Team/KickPlayer", {{"PlayerId", boris.id}});
        chat.Send("PostUserMessage",
                  {{"Room", room.at("RoomId")}, {"UniqueId", "1"}, {"Text", "Hello"}, {"Persist", true}});
        chat.Send("Ping", {});
        chat.Await("Pong");
        host.Do([](Service& service) {
            EXPECT_FALSE(service.GetContext().data.Find<Id>("SELECT id FROM room_message"))
                << "a removed member cannot write to the chat";
        });
    }
}

TEST_F(CommunityServiceTest, EachHelpIsRewardedOnce) {
    const auto team = anna.Ask("Social/Team/Create", {{"TeamName", "Wordsmiths"}, {"Emblem", "Emblem_01"}})
                          .at("NewTeam")
                          .at("TeamId");
    ServiceClient david(host.Address()), emma(host.Address());
    for (ServiceClient* other : {&david, &emma}) other->SignIn();
    for (ServiceClient* other : {&boris, &david, &emma}) {
        const auto joined = other->Ask("Social/Team/Join", {{"TeamId", team}}).at("NewTeam").at("Roster").as_array();
        EXPECT_EQ(joined.back().at("Role"), 0) << "new members have no special role";
    }
    const auto requestAnswer = anna.Ask("Social/Team/CreateRequest", {{"RequestType", "CoinRequest"}});
    const std::string request(requestAnswer.at("NewRequest").at("UniqueId").as_string());
    EXPECT_EQ(ErrorCodeOf(anna.Ask("Social/Team/CreateRequest", {{"RequestType", "CoinRequest"}})),
              Int(Refusal::NotAllowed))
        << "one request per day";
    EXPECT_EQ(ErrorCodeOf(anna.Ask("Social/Team/ClickRequest", {{"RequestId", request}})), Int(Refusal::NotAllowed))
        << "players cannot help themselves";
    EXPECT_EQ(ErrorCodeOf(clara.Ask("Social/Team/ClickRequest", {{"RequestId", request}})), Int(Refusal::NotAllowed))
        << "not a member of the team";
    for (int attempt = 0; attempt < 2; ++attempt) {
        const auto helped = boris.Ask("Social/Team/ClickRequest", {{"RequestId", request}});
        const std::string payload = TextOf(helped, "ClickPayload");
        EXPECT_EQ(TextOf(helped, "Signature"),
                  Md5(fmt::format("{}-salt-{}-{}-{}", payload, request, anna.id, boris.id)));
        EXPECT_EQ(helped.at("NewRequest").at("Clickers").as_array().size(), 1u);
    }
    EXPECT_EQ(ErrorCodeOf(anna.Ask("Social/Team/ClaimRequest", {{"RequestId", request}, {"ClickingPlayer", clara.id}})),
              Int(Refusal::NotAllowed));
    const auto claim = [&](const ServiceClient& helper) {
        return ErrorCodeOf(
            anna.Ask("Social/Team/ClaimRequest", {{"RequestId", request}, {"ClickingPlayer", helper.id}}));
    };
    for (ServiceClient* helper : {&david, &emma}) {
        EXPECT_EQ(claim(boris), Int(Refusal::NotAllowed)) << "the request is not complete yet";
        helper->Ask("Social/Team/ClickRequest", {{"RequestId", request}});
    }
    EXPECT_EQ(
        ErrorCodeOf(boris.Ask("Social/Team/ClaimRequest", {{"RequestId", request}, {"ClickingPlayer", boris.id}})),
        Int(Refusal::NotAllowed))
        << "only the player who made the request can claim it";
    for (int attempt = 0; attempt < 2; ++attempt) EXPECT_EQ(claim(boris), 0);
    EXPECT_EQ(claim(david), Int(Refusal::NotAllowed)) << "a claim pays for the whole request";

    const auto ask = [&](ServiceClient& player) {
        return player.Ask("Social/Team/CreateRequest", {{"RequestType", "CoinRequest"}});
    };
    const json::value borisRequest = ask(boris).at("NewRequest").at("UniqueId");
    const auto help = [&](ServiceClient& helper) {
        return helper.Ask("Social/Team/ClickRequest", {{"RequestId", borisRequest}});
    };
    EXPECT_EQ(ErrorCodeOf(help(anna)), 0);
    boris.Ask("Social/Team/Leave");
    EXPECT_EQ(ErrorCodeOf(help(david)), Int(Refusal::NotAllowed))
        << "the player who made the request has left the team";
    EXPECT_EQ(ErrorCodeOf(help(clara)), Int(Refusal::NotAllowed)) << "players without a team do not count as one team";
    boris.Ask("Social/Team/Join", {{"TeamId", team}});
    EXPECT_EQ(ErrorCodeOf(ask(boris)), Int(Refusal::NotAllowed))
        << "joining again does not allow another request on the same day";
    EXPECT_EQ(help(david).at("NewRequest").at("Clickers").as_array().size(), 2u)
        << "the request continues after the player has rejoined";
    const json::object third{{"RequestId", ask(emma).at("NewRequest").at("UniqueId")}};
    EXPECT_EQ(ErrorCodeOf(david.Ask("Social/Team/ClickRequest", third)), Int(Refusal::NotAllowed))
        << "two rewarded helps per day";
    host.SetClockOffset(day + minute);
    const json::object tomorrow{{"RequestId", ask(emma).at("NewRequest").at("UniqueId")}};
    EXPECT_EQ(ErrorCodeOf(david.Ask("Social/Team/ClickRequest", tomorrow)), 0) << "the limit resets the next day";
    EXPECT_EQ(ErrorCodeOf(ask(boris)), 0) << "an unclaimed request does not block a new one";
    host.SetClockOffset(0);
    david.Ask("Identity/DeleteAccount");
    EXPECT_EQ(help(emma).at("NewRequest").at("Clickers").as_array().size(), 3u)
        << "the help of a deleted account still counts";
    EXPECT_EQ(
        ErrorCodeOf(boris.Ask("Social/Team/ClaimRequest", {{"RequestId", borisRequest}, {"ClickingPlayer", anna.id}})),
        0);
}

TEST_F(CommunityServiceTest, SmallTeamsNeedFewerHelpers) {
    const auto team = anna.Ask("Social/Team/Create", {{"TeamName", "Wordsmiths"}, {"Emblem", "Emblem_01"}})
                          .at("NewTeam")
                          .at("TeamId");
    boris.Ask("Social/Team/Join", {{"TeamId", team}});
    const auto newRequest = anna.Ask("Social/Team/CreateRequest", {{"RequestType", "CoinRequest"}}).at("NewRequest");
    EXPECT_EQ(newRequest.at("ClickerMax"), 1);
    for (const char* action : {"Social/Team/Create", "Social/Team/Leave", "Social/Team/Create"}) // clara's own team
        EXPECT_EQ(ErrorCodeOf(clara.Ask(action, {{"TeamName", "Poets"}, {"Emblem", "Emblem_01"}})), 0);
    const json::object request{{"RequestId", newRequest.at("UniqueId")}, {"ClickingPlayer", boris.id}};
    EXPECT_EQ(ErrorCodeOf(boris.Ask("Social/Team/ClickRequest", request)), 0);
    clara.Ask("Social/Team/Leave");
    clara.Ask("Social/Team/Join", {{"TeamId", team}});
    EXPECT_NE(ErrorCodeOf(clara.Ask("Social/Team/ClickRequest", request)), 0)
        << "the request is complete, although the team has grown";
    EXPECT_EQ(ErrorCodeOf(anna.Ask("Social/Team/ClaimRequest", request)), 0);
}

TEST_F(CommunityServiceTest, BotsJoinNewTeamsAndHelp) {
    const auto runBotsAfter = [&](Int seconds) {
        host.SetClockOffset(seconds);
        host.Do([](Service& service) { service.RunBots(); });
    };
    const auto teamOf = [](ServiceClient& player) {
        return player.Ask("Social/Team/Refresh").at("NewTeam").as_object();
    };
    const json::value teams = clara.Ask("Social/Team/Recommend", {{"Level", 50}}).at("Results");
    EXPECT_EQ(teams.as_array().size(), 12u);
    const json::value& chosen = teams.as_array().back(); // its leader has to approve new members
    clara.Ask("Social/Team/Join", {{"TeamId", chosen.at("TeamId")}, {"Level", 50}});

    anna.Ask("Social/Team/Create", {{"TeamName", "Wordsmiths"}, {"Emblem", "Emblem_01"}});
    runBotsAfter(30 * 60);
    EXPECT_EQ(teamOf(anna).at("Roster").as_array().size(), 3u);
    EXPECT_EQ(teamOf(clara).at("TeamId"), chosen.at("TeamId"));
    const auto requestAnswer = anna.Ask("Social/Team/CreateRequest", {{"RequestType", "CoinRequest"}});
    EXPECT_EQ(requestAnswer.at("NewRequest").at("ClickerMax"), 2)
        << "the number of helpers is limited by the team size";
    runBotsAfter(20 * 60 * 60);
    const json::object team = teamOf(anna);
    EXPECT_EQ(team.at("Roster").as_array().size(), 10u);
    EXPECT_EQ(team.at("Roster").at(0).at("OutstandingRequests").at(0).at("Clickers").as_array().size(), 2u);
}

/// Sets the tick to 1 ms, so that the service does its periodic work at once. The normal tick is one second.
TEST(ServerTest, PeriodicTasksRunBotsAndDeleteOldRequests) {
    Settings settings;
    settings.community = ReadCommunity(platform::SourceFolder() / "data/community");
    ServiceHost host(settings, {.tick = std::chrono::milliseconds(1)});
    ServiceClient anna(host.Address());
    anna.SignIn();
    anna.Ask("Social/Team/Create", {{"TeamName", "Wordsmiths"}, {"Emblem", "Emblem_01"}});
    host.Do([](Service& service) { service.GetContext().data.Run("UPDATE done SET at = 0"); });
    host.SetClockOffset(30 * 60);
    const auto isDone = [&] {
        bool isForgotten = false;
        host.Do([&](Service& service) {
            isForgotten = !service.GetContext().data.Find<Id>("SELECT made FROM done WHERE at = 0");
        });
        return isForgotten && anna.Ask("Social/Team/Refresh").at("NewTeam").at("Roster").as_array().size() == 3;
    };
    int attempts = 0;
    while (!isDone() && attempts < 2000) ++attempts;
    EXPECT_LT(attempts, 2000);
}

TEST_F(CommunityServiceTest, InvalidBotSettingDoesNotStopTheService) {
    host.Do([](Service& service) {
        service.RunBots();
        service.GetContext().data.Run("UPDATE setting SET value = 'scribbles' WHERE name = 'last help in teams'");
    });
    host.Restart();
    ServiceClient(host.Address()).SignIn();
}

/// A local service only runs while the game is open. After a longer break, bots must still answer the requests that
/// were posted before it.
TEST_F(CommunityServiceTest, BotsHelpAfterDownTime) {
    const auto ask = [&] { return anna.Ask("Social/Team/CreateRequest", {{"RequestType", "CoinRequest"}}); };
    const auto clickers = [&] {
        const auto team = anna.Ask("Social/Team/Refresh").at("NewTeam");
        const json::array& requests = team.at("Roster").at(0).at("OutstandingRequests").as_array();
        return requests.empty() ? std::size_t(0) : requests.front().at("Clickers").as_array().size();
    };
    const auto runBotsAfter = [&](Int hours) {
        host.SetClockOffset(hours * 60 * 60);
        host.Do([](Service& service) { service.RunBots(); });
    };
    const auto shiftClock = [&](Int days) {
        host.Do([&](Service& service) {
            ServiceContext::SetTestDate(ServiceContext::DeviceNow() + days * day);
            service.HandleDownTime();
        });
    };
    shiftClock(20); // the clock is wrong while bots join the team
    anna.Ask("Social/Team/Create", {{"TeamName", "Wordsmiths"}, {"Emblem", "Emblem_01"}});
    runBotsAfter(5);
    shiftClock(-20);
    runBotsAfter(5);
    ask();
    runBotsAfter(5 + 3 * 24);
    EXPECT_EQ(clickers(), 3u);
}

TEST_F(CommunityServiceTest, BotsLeaveDesertedTeams) {
    const auto createTeam = [](ServiceClient& player, const char* name) {
        return player.Ask("Social/Team/Create", {{"TeamName", name}, {"Emblem", "Emblem_01"}});
    };
    const Id desertedTeam = createTeam(boris, "Poets").at("NewTeam").at("TeamId").to_number<Id>();
    createTeam(anna, "Wordsmiths");
    host.Do([&](Service& service) {
        Database& data = service.GetContext().data;
        data.Run("INSERT INTO team_member (player, team, role, joined) SELECT id, ?, 0, 0 FROM player "
                 "WHERE country = 'BOT' AND id NOT IN (SELECT player FROM team_member)",
                 desertedTeam);
        data.Run("UPDATE player SET seen = seen - ? WHERE id = ?", 8 * day, boris.id);
    });
    host.SetClockOffset(5 * hour);
    host.Do([](Service& service) { service.RunBots(); });
    EXPECT_GT(anna.Ask("Social/Team/Refresh").at("NewTeam").at("Roster").as_array().size(), 3u);
}

TEST_F(CommunityServiceTest, BotsPostEachMessageOnce) {
    anna.Ask("Social/Team/Create", {{"TeamName", "Wordsmiths"}, {"Emblem", "Emblem_01"}});
    const json::object room = anna.Ask("Social/Team/Refresh").at("ChatRoom").as_object();
    const auto history = [&] {
        ChatSocket chat(host.Address(), anna.playerToken);
        chat.Send("JoinRoom", room);
        return chat.Await("RoomJoinResult").at("History").as_array();
    };
    const auto runBotsAfter = [&](Int hours) {
        host.SetClockOffset(hours * 60 * 60);
        host.Do([](Service& service) { service.RunBots(); });
    };
    for (Int hour = 0; hour <= 24; ++hour) runBotsAfter(hour);
    const json::array greetings = history();
    ASSERT_FALSE(greetings.empty());
    EXPECT_EQ(greetings.at(0).at("MessageType"), "UserMessage");
    for (Int hour = 24; hour <= 6 * 24; hour += 8) runBotsAfter(hour);
    const json::array talk = history();
    EXPECT_GT(talk.size(), greetings.size());
    EXPECT_LT(talk.size(), 40u);
    host.Restart();
    runBotsAfter(6 * 24);
    EXPECT_EQ(history(), talk);
}

/// A modified client may send anything; the other players must be able to play on.
TEST_F(CommunityServiceTest, MaliciousRequestsDoNotAffectOtherPlayers) {
    const auto team = boris.Ask("Social/Team/Create", {{"TeamName", "Wordsmiths"}, {"Emblem", "Emblem_01"}})
                          .at("NewTeam")
                          .at("TeamId");
    const json::value event = boris.Ask("Social/Init").at("EventInit").at("Catalog").at("ActiveEvents").at(1);
    const json::object eventOfBoth{{"EventId", event.at("UniqueId")}, {"ScoreName", "stars"}, {"Amount", 5}};
    for (ServiceClient* player : {&boris, &clara}) {
        player->Ask("Social/Event/EventRegister", eventOfBoth);
        player->Ask("Social/League/IncrementScore", {{"Amount", 5}});
    }
    std::vector<std::string> actions;
    host.Do([&](Service& service) { actions = service.ActionNames(); });
    const json::value extremeValues[] = {std::numeric_limits<Int>::max(), std::numeric_limits<Int>::min(), 1e300,
                                         json::value(std::string(18'000, '"'))};
    for (const json::value& value : extremeValues)
        for (const std::string& action : actions) {
            if (action == "Identity/DeleteAccount" || action.ends_with("/Leave")) continue;
            json::object body{{"TeamId", team},
                              {"EventId", event.at("UniqueId")},
                              {"OpponentPlayerId", boris.id},
                              {"FollowingPid", boris.id},
                              {"IsFollowing", true},
                              {"RequestType", "CoinRequest"},
                              {"Register", {{"Token", value}}},
                              {"Scores", {{{"LeaderboardName", "turns"}, {"LeaderboardScore", value}}}}};
            for (const char* name : {"Level",
                                     "ProgressionScore",
                                     "ClientMeta",
                                     "AppVersion",
                                     "Platform",
                                     "Language",
                                     "PrivateName",
                                     "AvatarUrl",
                                     "ProfilePictureTimestamp",
                                     "Amount",
                                     "MinLevel",
                                     "Stakes",
                                     "GameMeta",
                                     "Difficulty",
                                     "Locale",
                                     "QueueName",
                                     "GameSpecificData",
                                     "PushNotifText",
                                     "ScoreName",
                                     "URL",
                                     "NewELOAmount"})
                body[name] = value;
            const std::string description = action + " with " + json::serialize(value).substr(0, 30);
            EXPECT_NO_THROW(clara.Ask(action, body)) << description;
        }
    const json::object board{{"LeaderboardName", "turns"}, {"QueryType", "QueryTop"}};
    const std::pair<const char*, json::object> readingRequests[] = {
        {"Social/Init", {}},
        {"Social/ResolveProfiles", {{"PlayerIds", {clara.id}}}},
        {"Social/Match/RefreshMatches", {}},
        {"Social/Team/Recommend", {{"Level", 50}}},
        {"Social/Team/Search", {{"SearchTerm", "Wordsmiths"}}},
        {"Social/Team/Refresh", {}},
        {"Social/League/Refresh", {}},
        {"Social/Event/RefreshEventLeaderboard", eventOfBoth},
        {"Social/Query", {{"Queries", {{"q", board}}}}}};
    for (const auto& [action, body] : readingRequests) {
        SCOPED_TRACE(action);
        json::object answer;
        ASSERT_NO_THROW(answer = boris.Ask(action, body));
        EXPECT_EQ(ErrorCodeOf(answer), 0);
        EXPECT_LT(json::serialize(answer).size(), 1u << 20);
        if (const json::value* results = answer.if_contains("Results"); results && results->is_array())
            for (const json::value& found : results->as_array()) {
                const Int score = found.at("TotalProgressionScore").as_int64();
                EXPECT_EQ(score, std::clamp(score, Int(0), Int(std::numeric_limits<int>::max())))
                    << "the score fits into the game's 32-bit integer";
            }
    }
}

/// Clients reject messages above 1 MB, so a long chat history must be shortened for them.
TEST_F(CommunityServiceTest, LongHistoryIsTruncatedForJoiningClients) {
    const auto room = anna.Ask("Social/Team/Create", {{"TeamName", "Wordsmiths"}, {"Emblem", "Emblem_01"}})
                          .at("ChatRoom")
                          .as_object();
    ChatSocket chat(host.Address(), anna.playerToken);
    chat.Send("JoinRoom", room);
    chat.Await("RoomJoinResult");
    const std::string quotes(4 << 10, '"'), controlCharacters(4 << 10, '\x01');
    for (const std::string& text : {quotes, controlCharacters})
        chat.Send("PostUserMessage", {{"Room", room.at("RoomId")},
                                      {"UniqueId", text.substr(0, 100)},
                                      {"Text", text},
                                      {"LocBlob", text.substr(1)},
                                      {"Persist", true}});
    chat.Send("PostUserMessage", {{"Room", room.at("RoomId")},
                                  {"UniqueId", "1"},
                                  {"Text", "Hello, bitch"},
                                  {"ShouldCensor", true},
                                  {"Persist", true}});
    while (chat.Await("NewMessage").at("UniqueId") != "1") {
    }
    host.Do([&](Service& service) {
        ServiceContext& context = service.GetContext();
        const auto storedMessages =
            context.data.All<std::string>("SELECT message FROM room_message ORDER BY LENGTH(message) DESC");
        for (int line = 0; line < 60; ++line)
            StoreMessage(context.data, json::parse(storedMessages.front()).as_object());
        StoreMessage(context.data, json::parse(storedMessages.back()).as_object());
    });
    chat.Send("JoinRoom", room);
    const auto history = chat.Await("RoomJoinResult").at("History").as_array();
    EXPECT_EQ(history.back().at("Text"), "Hello, *****");
    EXPECT_LT(json::serialize(json::serialize(history)).size(), 1u << 20);
}

TEST_F(CommunityServiceTest, RudeWordsInMatchMessagesAreCensored) {
    const auto match = anna.Ask("Social/Match/CreateCustomMatch", {{"OpponentPlayerId", boris.id}}).at("NewMatch");
    const auto answer =
        anna.Ask("Social/Match/PostMessage", {{"MatchId", match.at("UniqueId")}, {"MessageContents", "Hello, bitch"}});
    EXPECT_EQ(answer.at("NewMatch").at("ChatMessages").at(0).at("Body"), "Hello, *****");
}

/// Each time a client joins or leaves, the whole room is notified. So a client that does this too often must be
/// disconnected.
TEST_F(CommunityServiceTest, FloodingClientsAreDisconnected) {
    const auto room = anna.Ask("Social/Team/Create", {{"TeamName", "Wordsmiths"}, {"Emblem", "Emblem_01"}})
                          .at("ChatRoom")
                          .as_object();
    ChatSocket chat(host.Address(), anna.playerToken);
    chat.Send("JoinRoom", room);
    for (int i = 0; i < 20; ++i)
        chat.Send("PostUserMessage",
                  {{"Room", room.at("RoomId")}, {"UniqueId", fmt::to_string(i)}, {"Text", "Buy!"}, {"Persist", true}});
    chat.Send("Ping", {});
    chat.Await("Pong");
    host.Do([](Service&) { ServiceContext::SetTestDate(ServiceContext::DeviceNow() + 11); });
    for (int attempt = 0; attempt < 2; ++attempt) { // resends, as if the acknowledgement were lost
        chat.Send("PostUserMessage",
                  {{"Room", room.at("RoomId")}, {"UniqueId", "hello"}, {"Text", "Hello"}, {"Persist", true}});
        while (chat.Await("NewMessage").at("UniqueId") != "hello") {
        }
    }
    const auto floodRoom = [&] {
        for (int i = 0; i < 2000; ++i) {
            chat.Send("JoinRoom", room);
            chat.Send("LeaveRoom", room);
        }
        while (true) chat.Await("RoomJoinResult");
    };
    EXPECT_THROW(floodRoom(), std::exception);
    host.Do([](Service& service) {
        EXPECT_EQ(service.GetContext().data.Find<Int>("SELECT COUNT(*) FROM room_message"), 5 + 1)
            << "the number of chat messages per player is limited";
    });
    EXPECT_EQ(ErrorCodeOf(anna.Ask("Social/Team/Refresh")), 0) << "the player can continue to play";
}

TEST_F(CommunityServiceTest, ChallengesAreLimited) {
    int acceptedChallenges = 0;
    for (int i = 0; i < 40; ++i)
        acceptedChallenges +=
            ErrorCodeOf(clara.Ask("Social/Match/CreateCustomMatch", {{"OpponentPlayerId", boris.id}})) == 0;
    EXPECT_LE(acceptedChallenges, 10);
    EXPECT_EQ(ErrorCodeOf(clara.Ask("Social/Match/CreateCustomMatch", {{"OpponentPlayerId", anna.id}})), 0);

    boris.Ask("Social/Match/SetMatchLimit", {{"NewMatchLimit", 1}});
    const auto play = [&] { return boris.Ask("Social/Match/FindMatch", {{"IsBotMatch", true}}); };
    const auto begun = play();
    ASSERT_EQ(ErrorCodeOf(begun), 0) << "challenges from others do not count towards the limit";
    EXPECT_EQ(ErrorCodeOf(play()), Int(Refusal::TooManyMatches));
    boris.Ask("Social/Match/ConcedeMatch", {{"MatchId", begun.at("NewMatch").at("UniqueId")}});
    EXPECT_EQ(ErrorCodeOf(play()), 0) << "an ended match frees a place";
    host.SetClockOffset(day + minute);
    EXPECT_EQ(ErrorCodeOf(clara.Ask("Social/Match/CreateCustomMatch", {{"OpponentPlayerId", boris.id}})), 0)
        << "the limit resets the next day";
}

TEST_F(CommunityServiceTest, TeamSearchIgnoresCaseInAnyAlphabet) {
    anna.Ask("Social/Team/Create", {{"TeamName", "Лисы и Лягушки"}, {"Emblem", "Emblem_01"}});
    for (const char* term : {"лисы", "ЛЯГУШКИ", "Лисы и Лягушки"})
        EXPECT_EQ(boris.Ask("Social/Team/Search", {{"SearchTerm", term}}).at("Results").as_array().size(), 1u) << term;
}

TEST_F(CommunityServiceTest, NamesAreCheckedForLengthAndProfanity) {
    const auto create = [&](const char* name) {
        return ErrorCodeOf(anna.Ask("Social/Team/Create", {{"TeamName", name}, {"Emblem", "Emblem_01"}}));
    };
    const std::pair<std::size_t, Refusal> lengths[] = {
        {3, Refusal::TeamNameTooShort}, {4, Refusal()}, {36, Refusal()}, {37, Refusal::TeamNameTooLong}};
    for (const auto& [length, refusal] : lengths) {
        EXPECT_EQ(create(std::string(length, 'n').c_str()), Int(refusal)) << length;
        anna.Ask("Social/Team/Leave");
    }
    const auto remainingTeams = anna.Ask("Social/Team/Search", {{"SearchTerm", "nnnn"}}).at("Results");
    EXPECT_EQ(remainingTeams, json::array()) << "empty teams are not listed";
    EXPECT_EQ(create("What a Bitch"), 15010);
    EXPECT_EQ(ErrorCodeOf(anna.Ask("Social/UpdateScreenName", {{"NewScreenName", "A Bitch"}})),
              Int(Refusal::NameIsRude));
    host.Do([&](Service& service) {
        service.GetContext().data.Run("UPDATE player SET name = 'A Bitch' WHERE id = ?", anna.id);
    });
    EXPECT_EQ(
        ErrorCodeOf(anna.Ask("Social/UpdateScreenName", {{"NewScreenName", "A Bitch"}, {"AvatarUrl", "Avatar:Owl"}})),
        0)
        << "an existing name can be kept when the picture changes";
    EXPECT_EQ(create("Scunthorpe Bitchumen"), 0) << "the filter checks only whole words";
    const std::pair<const char*, Refusal> edits[] = {{"Scunthorpe Bitchumen", Refusal()},
                                                     {"Wordsmiths", Refusal()},
                                                     {"Wordsmiths", Refusal()}, // the emblem may change at any time
                                                     {"Poets", Refusal::TeamRenamedTooOften}};
    for (const auto& [name, refusal] : edits)
        EXPECT_EQ(ErrorCodeOf(anna.Ask("Social/Team/Edit", {{"TeamName", name}, {"Emblem", "Emblem_02"}})),
                  Int(refusal))
            << name;
    host.SetClockOffset(day);
    EXPECT_EQ(ErrorCodeOf(anna.Ask("Social/Team/Edit", {{"TeamName", "Poets"}, {"Emblem", "Emblem_02"}})), 0);
    const auto others = anna.Ask("Social/Team/Search", {{"SearchTerm", "Word Weavers"}}).at("Results");
    EXPECT_EQ(others.as_array().size(), 1u) << "renaming a team does not affect others";
}

} // namespace backend
