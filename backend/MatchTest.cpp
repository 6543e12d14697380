#include "app/util/Trial.h"
#include "backend/Bots.h"
#include "backend/Matches.h"
#include "backend/MatchRecord.h"
#include "backend/ServiceClient.h"
#include "backend/ServiceHost.h"
#include "platform/core/Files.h"

namespace backend {

class MatchServiceTest : public testing::Test {
protected:
    MatchServiceTest() {
        anna.SignIn();
        boris.SignIn();
    }

    /// Returns a serialized board with this number of turns in its history.
    static std::string SerializedBoard(int turns, const char* player = "1") {
        json::array history(std::size_t(turns), json::object{{"playerId", player}});
        return json::serialize(json::value(json::serialize(json::object{{"history", std::move(history)}})));
    }
    static json::object MatchRequest(bool isBotMatch = false) {
        return {{"QueueName", "Default"},
                {"Locale", "en-US"},
                {"Difficulty", "Easy"},
                {"Format", "Default"},
                {"IsBotMatch", isBotMatch}};
    }
    static json::object MatchOf(const json::object& answer) { return answer.at("NewMatch").as_object(); }
    static std::string MatchIdOf(const json::object& answer) { return TextOf(MatchOf(answer), "UniqueId"); }

    json::object StartMatch(ServiceClient& player, json::object request) {
        const Int stakes = NumberOf(request, "Stakes");
        const std::string key = MatchIdOf(player.Ask("Social/Match/FindMatch", std::move(request)));
        player.Ask("Social/Match/DepositStakes", {{"MatchId", key}, {"StakeDepositAmount", stakes}});
        return player.Ask("Social/Match/StartMatch", {{"MatchId", key},
                                                      {"LevelId", "level"},
                                                      {"StoreGameStateOnMatch", true},
                                                      {"SerializedGameState", SerializedBoard(0)}});
    }
    static json::object Turn(const std::string& match, int turns) {
        return {{"MatchId", match}, {"SerializedGameState", SerializedBoard(turns)}, {"NotYourTurnIsSuccess", true}};
    }
    Int RatingOf(ServiceClient& player) {
        const auto answer = player.Ask("Social/Match/RefreshMatches");
        return answer.at("MatchState").at("MatchParticipant").at("Scores").at("DefaultMatchmaking").to_number<Int>();
    }

    ServiceHost host;
    ServiceClient anna{host.Address()}, boris{host.Address()};
};

TEST_F(MatchServiceTest, TwoPlayersMeetAndPlayToTheEnd) {
    const auto borisProfile =
        boris.Ask("Social/Init", {{"Country", "BOT"}, {"Language", "en-bot"}}).at("CurrentPlayer");
    EXPECT_NE(borisProfile.at("Country"), "BOT") << "players cannot pretend to be bots";
    const std::string match = MatchIdOf(StartMatch(anna, MatchRequest()));
    auto state = MatchOf(anna.Ask("Social/Match/PassTurn", Turn(match, 1)));
    EXPECT_EQ(NumberOf(state, "ActivePlayer"), -1) << "no opponent has joined yet";

    EXPECT_NE(MatchIdOf(anna.Ask("Social/Match/FindMatch", MatchRequest())), match)
        << "players are not matched with themselves";
    const std::pair<const char*, json::value> otherOptions[] = {
        {"Stakes", 50}, {"Locale", "ru"}, {"Difficulty", "Hard"}, {"QueueName", "Tourney"}, {"Format", "Fast"}};
    for (const auto& [name, value] : otherOptions) {
        json::object request = MatchRequest();
        request[name] = value;
        EXPECT_NE(MatchIdOf(boris.Ask("Social/Match/FindMatch", request)), match) << name;
    }
    json::object longDifficulty = MatchRequest();
    longDifficulty["Difficulty"] = std::string(1000, 'x');
    EXPECT_LT(TextOf(MatchOf(boris.Ask("Social/Match/FindMatch", longDifficulty)), "Difficulty").size(), 100u);
    state = MatchOf(boris.Ask("Social/Match/FindMatch", MatchRequest()));
    ASSERT_EQ(TextOf(state, "UniqueId"), match);
    EXPECT_EQ(NumberOf(state, "ActivePlayer"), boris.id);
    const Int before = NumberOf(state, "LastMoveOn");
    state = MatchOf(boris.Ask("Social/Match/PassTurn", Turn(match, 2)));
    EXPECT_EQ(NumberOf(state, "ActivePlayer"), anna.id);
    EXPECT_GT(NumberOf(state, "LastMoveOn"), before) << "the times of two turns within a second differ";
    const auto borisParticipant = boris.Ask("Social/Match/RefreshMatches").at("MatchState").at("MatchParticipant");
    EXPECT_EQ(borisParticipant.at("RecentLevels"), json::array{"level"}) << "the opponent's board counts as seen";

    json::object lastTurn = Turn(match, 3);
    lastTurn["WinningPlayer"] = anna.id;
    state = MatchOf(anna.Ask("Social/Match/CompleteMatch", lastTurn));
    EXPECT_EQ(TextOf(state, "Status"), "Complete");
    json::object afterTheEnd = Turn(match, 4);
    afterTheEnd["WinningPlayer"] = anna.id;
    for (const char* action : {"Social/Match/CompleteMatch", "Social/Match/ConcedeMatch"})
        anna.Ask(action, afterTheEnd);
    EXPECT_EQ(RatingOf(anna), 1216);
    EXPECT_EQ(RatingOf(boris), 1184);
    const auto seen = boris.Ask("Social/Match/RefreshMatches").at("MatchState").at("MatchData").at(match);
    EXPECT_EQ(seen.at("WinningPlayers").at(0), anna.id);
    EXPECT_EQ(seen.at("SerializedGameState"), json::value(SerializedBoard(3)));
}

TEST_F(MatchServiceTest, InvalidTurnsChangeNothing) {
    const std::string match = MatchIdOf(StartMatch(anna, MatchRequest()));
    anna.Repeat("Social/Match/PassTurn", Turn(match, 1), 700);
    boris.Ask("Social/Match/FindMatch", MatchRequest());
    boris.Ask("Social/Match/PassTurn", Turn(match, 2));
    const auto current = [&] {
        return anna.Ask("Social/Match/RefreshMatches").at("MatchState").at("MatchData").at(match);
    };

    ServiceClient stranger(host.Address());
    stranger.SignIn();
    const auto turnOf = [&](std::string_view board) {
        return json::object{{"MatchId", match}, {"SerializedGameState", json::serialize(json::value(board))}};
    };
    json::object asBot = Turn(match, 3), lastTurn = Turn(match, 3);
    asBot["IsBotTurn"] = true;
    lastTurn["WinningPlayer"] = boris.id;
    const struct {
        const char* name;
        ServiceClient& player;
        json::object turn;
        int request;
        Refusal refusal;
    } cases[] = {{"repeated request", anna, Turn(match, 1), 700, {}},
                 {"old board in a new request", anna, Turn(match, 1), 701, {}},
                 {"turn number too high", anna, Turn(match, 5), 702, {}},
                 {"no board", anna, {{"MatchId", match}}, 703, {}},
                 {"invalid board", anna, {{"MatchId", match}, {"SerializedGameState", "\"{\""}}, 704, {}},
                 {"null in the history", anna, turnOf(R"({"history":[{},{},null]})"), 708, {}},
                 {"second history hidden behind a string",
                  anna,
                  turnOf(R"({"history":[{}],"level":":[\"","history":[{},{},{}]})"),
                  709,
                  {}},
                 {"not the player's turn", boris, Turn(match, 3), 705, {}},
                 {"turn for a bot in a match without bots", boris, asBot, 707, {}},
                 {"not the player's match", stranger, Turn(match, 3), 706, Refusal::UnknownMatch}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        const auto answer = c.player.Repeat("Social/Match/PassTurn", c.turn, c.request);
        EXPECT_EQ(NumberOf(answer, "ErrorCode"), Int(c.refusal));
        EXPECT_EQ(current().at("TurnCount"), 2);
        EXPECT_EQ(current().at("SerializedGameState"), json::value(SerializedBoard(2)));
    }
    anna.Ask("Social/Match/StartMatch",
             {{"MatchId", match}, {"StoreGameStateOnMatch", true}, {"SerializedGameState", SerializedBoard(0)}});
    EXPECT_EQ(current().at("SerializedGameState"), json::value(SerializedBoard(2))) << "a match starts only once";
    boris.Ask("Social/Match/CompleteMatch", lastTurn);
    EXPECT_EQ(current().at("Status"), "InProgress") << "players cannot win during the opponent's turn";
    lastTurn["WinningPlayer"] = stranger.id;
    anna.Ask("Social/Match/CompleteMatch", lastTurn);
    EXPECT_EQ(current().at("Status"), "InProgress") << "only participants can win";
    boris.Ask("Social/Match/UpdateMatchState", {{"MatchId", match}, {"SerializedGameState", SerializedBoard(2, "2")}});
    EXPECT_EQ(current().at("SerializedGameState"), json::value(SerializedBoard(2)))
        << "players cannot change the board during the opponent's turn";
}

TEST_F(MatchServiceTest, WaitingMatchesGetABot) {
    json::object request = MatchRequest();
    request["Stakes"] = 50;
    const std::string match = MatchIdOf(StartMatch(anna, std::move(request)));
    anna.Ask("Social/Match/PassTurn", Turn(match, 1));
    const auto countOpponentsAndDeposits = [&](Int secondsLater) {
        host.SetClockOffset(secondsLater);
        const auto currentMatch = anna.Ask("Social/Match/RefreshMatches").at("MatchState").at("MatchData").at(match);
        return std::pair(currentMatch.at("Players").as_array().size() - 1,
                         currentMatch.at("DepositedStakes").as_object().size());
    };
    EXPECT_EQ(countOpponentsAndDeposits(300), std::pair(0uz, 1uz)) << "the opponent was active recently";
    EXPECT_EQ(countOpponentsAndDeposits(700), std::pair(1uz, 2uz));
    json::object answer = Turn(match, 2);
    answer["IsBotTurn"] = true;
    EXPECT_EQ(NumberOf(MatchOf(anna.Ask("Social/Match/PassTurn", answer)), "ActivePlayer"), anna.id);
}

TEST_F(MatchServiceTest, BotsHaveOtherPicturesThanThePlayer) {
    const auto pictureOf = [&](Id player) {
        const auto found = anna.Ask("Social/ResolveProfiles", {{"PlayerIds", {player}}});
        return found.at("Results").at(std::to_string(player)).at("AvatarUrl");
    };
    for (int match = 0; match < 12; ++match) { // more matches than there are bot avatars
        const auto found = anna.Ask("Social/Match/FindMatch", MatchRequest(true));
        EXPECT_NE(pictureOf(NumberOf(found.at("Opponent").as_object(), "PlayerId")), pictureOf(anna.id));
    }
}

TEST_F(MatchServiceTest, AllBotsAreMetDespiteDeletedMatches) {
    std::set<Id> met;
    for (int match = 0; match < 60; ++match) {
        const auto found = anna.Ask("Social/Match/FindMatch", MatchRequest(true));
        if (match >= 30) met.insert(NumberOf(found.at("Opponent").as_object(), "PlayerId"));
        host.Do([](Service& service) {
            service.GetContext().data.Run("DELETE FROM seat WHERE match <= (SELECT MAX(match) - 30 FROM seat)");
        });
    }
    EXPECT_GT(met.size(), 20u);
}

TEST_F(MatchServiceTest, NewBotMatchesAvoidBotsWithOpenMatches) {
    std::optional<Id> openOpponent;
    for (std::size_t match = 0; match <= CompetingBots().size(); ++match) {
        const auto found = anna.Ask("Social/Match/FindMatch", MatchRequest(true));
        const Id other = NumberOf(found.at("Opponent").as_object(), "PlayerId");
        ASSERT_NE(other, openOpponent) << match;
        if (!openOpponent) openOpponent = other;
        host.Do([](Service& service) {
            service.GetContext().data.Run(
                "UPDATE match SET status = 'Complete' WHERE id > (SELECT MIN(id) FROM match)");
        });
    }
}

TEST_F(MatchServiceTest, BotsMoveAndChatAtThePlannedTime) {
    const auto found = anna.Ask("Social/Match/FindMatch", MatchRequest(true));
    const Id bot = NumberOf(found.at("Opponent").as_object(), "PlayerId");
    EXPECT_EQ(
        anna.Ask("Social/ResolveProfiles", {{"PlayerIds", {bot}}}).at("Results").at(std::to_string(bot)).at("Country"),
        "BOT");
    const std::string match = MatchIdOf(found);
    anna.Ask("Social/Match/StartMatch",
             {{"MatchId", match}, {"StoreGameStateOnMatch", true}, {"SerializedGameState", SerializedBoard(0)}});

    json::object turn = Turn(match, 1);
    turn.insert({{"BotTurnData", "{\"moved\":1}"},
                 {"BotTurnDelay", 60},
                 {"BotChatMessagePendingText", "Well played"},
                 {"BotChatMessageSendDelay", std::numeric_limits<Int>::max()}});
    json::object state = MatchOf(anna.Ask("Social/Match/PassTurn", turn));
    EXPECT_GT(NumberOf(state, "BotMatchChatSendTime"), ServiceContext::DeviceNow())
        << "an invalid delay from the client is limited";
    EXPECT_EQ(NumberOf(state, "ActivePlayer"), bot);
    EXPECT_EQ(TextOf(state, "BotNextMoveRaw"), "{\"moved\":1}");
    EXPECT_NEAR(double(NumberOf(state, "BotActsOn")), double(ServiceContext::DeviceNow() + 60), 5);

    state = MatchOf(anna.Ask("Social/Match/PostMessage",
                             {{"MatchId", match}, {"MessageContents", "Well played"}, {"PostASBot", true}}));
    EXPECT_EQ(TextOf(state, "BotMatchChatText"), "") << "the sent bot message is cleared, so that it is not repeated";
    EXPECT_EQ(state.at("ChatMessages").at(0).at("SentBy"), bot);

    json::object answer = Turn(match, 2);
    answer["IsBotTurn"] = true;
    state = MatchOf(anna.Ask("Social/Match/PassTurn", answer));
    EXPECT_EQ(NumberOf(state, "ActivePlayer"), anna.id);
    EXPECT_EQ(TextOf(state, "BotNextMoveRaw"), "");

    const auto countPlans = [&] {
        const auto participant = anna.Ask("Social/Match/ScheduleBotMatch", {{"SecondDelay", 60}}).at("MyState");
        return std::ranges::count_if(participant.at("ScheduledBotMatches").as_array(),
                                     [&](const json::value& plan) { return plan.at("Opponent") == bot; });
    };
    EXPECT_EQ(countPlans(), 0) << "no second match is planned with the same bot";
    json::object lastTurn = Turn(match, 3);
    lastTurn["WinningPlayer"] = -1; // saved boards use -1 as the bot's id
    EXPECT_EQ(MatchOf(anna.Ask("Social/Match/CompleteMatch", lastTurn)).at("WinningPlayers"), json::array{bot});
    EXPECT_EQ(countPlans(), 1) << "a rematch with the bot is planned";
    EXPECT_EQ(countPlans(), 1) << "only one rematch is planned";
    const auto participant = anna.Ask("Social/Match/RefreshMatches").at("MatchState").at("MatchParticipant");
    const json::object plan{{"PendingBotMatchId", participant.at("ScheduledBotMatches").at(0).at("UniqueId")}};
    for (const Refusal refusal : {Refusal(), Refusal::UnknownMatch}) // a scheduled match starts only once
        EXPECT_EQ(NumberOf(anna.Ask("Social/Match/ActivateBotMatch", plan), "ErrorCode"), Int(refusal));
}

TEST_F(MatchServiceTest, BotsJoinAfterDaysAndSetNoDeadline) {
    boris.Ask("Social/Match/RefreshMatches"); // makes boris available as an opponent
    const std::string match = MatchIdOf(StartMatch(anna, MatchRequest()));
    json::object turn = Turn(match, 1);
    turn["ExpiryMessages"] = {{{"Delay", 43'200}, {"Copy", "Your turn"}, {"Title", "Quibblets"}, {"Final", false}}};
    EXPECT_EQ(NumberOf(MatchOf(anna.Ask("Social/Match/PassTurn", turn)), "ActivePlayer"), -1);
    host.SetClockOffset(4 * day);
    const auto fetchMatch = [&] {
        return anna.Ask("Social/Init").at("MatchState").at("MatchData").at(match).as_object();
    };
    EXPECT_TRUE(FlagOf(fetchMatch(), "IsBotMatch"));
    EXPECT_GT(NumberOf(fetchMatch(), "BotActsOn"), 0) << "the bot has a time for its move";
    turn = Turn(match, 2);
    turn.insert({{"IsBotTurn", true}, {"ExpiryMessages", {{{"Delay", 60}, {"Copy", "Time is up"}, {"Final", true}}}}});
    EXPECT_EQ(NumberOf(MatchOf(anna.Ask("Social/Match/PassTurn", turn)), "ActivePlayer"), anna.id);
    host.SetClockOffset(9 * day);
    host.Do([](Service& service) { service.RunMaintenance(); });
    EXPECT_FALSE(std::filesystem::exists(host.Outbox())) << "no notifications about an expiring match";
    EXPECT_EQ(TextOf(fetchMatch(), "Status"), "InProgress");
}

TEST_F(MatchServiceTest, OnlyMatchesThatExpireAnnounceTheirEnd) {
    const json::array reminders{{{"Delay", 60}, {"Copy", "Your turn"}, {"Final", false}},
                                {{"Delay", threeDays}, {"Copy", "Time is up"}, {"Final", true}}};
    const std::string match = MatchIdOf(
        anna.Ask("Social/Match/CreateCustomMatch", {{"OpponentPlayerId", boris.id}, {"ExpiryMessages", reminders}}));
    const auto wasAnnounced = [&](Int time) {
        host.SetClockOffset(time);
        host.Do([](Service& service) { service.RunMaintenance(); });
        const std::string sent = platform::ReadFile(host.Outbox()).value_or("");
        EXPECT_TRUE(sent.contains("Your turn"));
        return sent.contains("Time is up");
    };
    EXPECT_FALSE(wasAnnounced(threeDays + 1)) << "a match without a turn does not expire";
    anna.Ask("Social/Match/StartMatch",
             {{"MatchId", match}, {"StoreGameStateOnMatch", true}, {"SerializedGameState", SerializedBoard(0)}});
    json::object turn = Turn(match, 1);
    turn["ExpiryMessages"] = reminders;
    anna.Ask("Social/Match/PassTurn", turn);
    EXPECT_TRUE(wasAnnounced(2 * threeDays + 2));
}

TEST_F(MatchServiceTest, ExpiredMatchesAreLost) {
    for (ServiceClient* lateConceder : std::initializer_list<ServiceClient*>{nullptr, &boris, &anna}) {
        SCOPED_TRACE(lateConceder ? lateConceder->id : 0);
        const std::string match = MatchIdOf(StartMatch(anna, MatchRequest()));
        json::object turn = Turn(match, 1);
        turn["ExpiryMessages"] = {{{"Delay", 43'200}, {"Copy", "Your turn"}, {"Title", "Quibblets"}, {"Final", false}}};
        anna.Ask("Social/Match/PassTurn", turn);
        boris.Ask("Social/Match/FindMatch", MatchRequest());
        host.SetClockOffset(4 * day);
        if (lateConceder) lateConceder->Ask("Social/Match/ConcedeMatch", {{"MatchId", match}});
        const auto ended =
            anna.Ask("Social/Match/RefreshMatches").at("MatchState").at("MatchData").at(match).as_object();
        host.SetClockOffset(0);
        EXPECT_EQ(FlagOf(ended, "TimedOut"), lateConceder != &boris);
        EXPECT_EQ(NumberOf(ended, "ConcededBy"), boris.id);
    }
}

TEST_F(MatchServiceTest, DuelsDoNotExpireDuringDownTime) {
    const std::string match =
        MatchIdOf(anna.Ask("Social/Match/CreateCustomMatch", {{"OpponentPlayerId", boris.id}, {"Format", "Duel"}}));
    {
        ChatSocket chat(host.Address(), boris.playerToken);
        chat.Send("JoinRoom", {});
        chat.Await("RoomJoinResult");
        anna.Ask("Social/Match/StartMatch",
                 {{"MatchId", match}, {"StoreGameStateOnMatch", true}, {"SerializedGameState", SerializedBoard(0)}});
        EXPECT_EQ(TextOf(chat.Await("NewMessage"), "GameMetaData"), match) << "the opponent is notified at once";
    }
    anna.Ask("Social/Match/PassTurn", Turn(match, 1));
    boris.Ask("Social/Match/PassTurn", Turn(match, 2));
    for (int attempt = 0; attempt < 3; ++attempt) {
        host.SetClockOffset(attempt * 100);
        const auto extended = MatchOf(anna.Ask("Social/Match/ExtendMatch", {{"MatchId", match}, {"ExtendBy", 500}}));
        EXPECT_LE(NumberOf(extended, "ExpiresOn") - NumberOf(extended, "LastMoveOn"), 150 + 600)
            << "the extension is limited";
    }
    host.Do([](Service& service) { service.GetContext().data.Run("UPDATE match SET expires = expires - 1000"); });
    host.Restart();
    ServiceClient newConnection(host.Address());
    newConnection.SignIn("Identity/Login", anna.deviceKey);
    newConnection.Ask("Social/Match/RefreshMatches"); // ends expired matches
    EXPECT_EQ(NumberOf(MatchOf(newConnection.Ask("Social/Match/PassTurn", Turn(match, 3))), "TurnCount"), 3);
    host.SetClockOffset(200);
    const auto ended = newConnection.Ask("Social/Match/RefreshMatches").at("MatchState").at("MatchData").at(match);
    EXPECT_EQ(ended.at("ConcededBy"), boris.id) << "the player's time has expired";
}

TEST_F(MatchServiceTest, DeadlinesIgnoreDownTimeAndWrongClocks) {
    const std::string match = MatchIdOf(StartMatch(anna, MatchRequest()));
    anna.Ask("Social/Match/PassTurn", Turn(match, 1));
    boris.Ask("Social/Match/FindMatch", MatchRequest());
    const auto ask = [&](std::string_view action, json::object body) { // the cases below may break older connections
        ServiceClient newConnection(host.Address());
        newConnection.SignIn("Identity/Login", boris.deviceKey);
        return newConnection.Ask(action, std::move(body));
    };
    const auto state = [&] {
        return ask("Social/Match/RefreshMatches", {}).at("MatchState").at("MatchData").at(match).as_object();
    };
    const auto shiftClock = [&](Int seconds) {
        host.Do([&](Service&) { ServiceContext::SetTestDate(ServiceContext::DeviceNow() + seconds); });
    };
    const struct {
        const char* name;
        std::function<void()> interrupt;
    } cases[] = {{"service stopped",
                  [&] {
                      host.Stop();
                      ServiceContext::SetTestDate(ServiceContext::DeviceNow() + 5 * day);
                      host.Restart();
                  }},
                 {"computer asleep", [&] { shiftClock(5 * day); }},
                 {"a move while the clock is a year ahead", [&] {
                      shiftClock(365 * day);
                      EXPECT_EQ(NumberOf(MatchOf(ask("Social/Match/PassTurn", Turn(match, 2))), "TurnCount"), 2);
                      shiftClock(-365 * day);
                  }}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        c.interrupt();
        const auto currentMatch = state();
        EXPECT_EQ(TextOf(currentMatch, "Status"), "InProgress");
        EXPECT_NEAR(double(NumberOf(currentMatch, "ExpiresOn") - ServiceContext::DeviceNow()), double(3 * day), 150);
        EXPECT_LE(NumberOf(currentMatch, "LastMoveOn"), ServiceContext::DeviceNow() + 60);
    }
    host.SetClockOffset(4 * day);
    shiftClock(-30 * day);
    EXPECT_EQ(NumberOf(state(), "ConcededBy"), anna.id) << "the player's time expires regardless of the clock";
}

TEST_F(MatchServiceTest, DeadlinesPassWhileAnOnDemandServiceIsStopped) {
    const std::string match = MatchIdOf(StartMatch(anna, MatchRequest()));
    anna.Ask("Social/Match/PassTurn", Turn(match, 1));
    boris.Ask("Social/Match/FindMatch", MatchRequest());
    const json::object other{{"OpponentPlayerId", boris.id}, {"Format", "Default"}};
    const std::string createdMatch = MatchIdOf(anna.Repeat("Social/Match/CreateCustomMatch", other, 500));
    for (int evening = 0; evening < 2; ++evening)
        host.Restart([](Settings& settings) {
            settings.isOnDemand = true;
            ServiceContext::SetTestDate(ServiceContext::DeviceNow() + 2 * day);
        });
    host.Do([](Service& service) { service.RunMaintenance(); });
    ServiceClient newConnection(host.Address());
    newConnection.accountToken = anna.accountToken;
    newConnection.playerToken = anna.playerToken;
    newConnection.deviceId = anna.deviceId;
    EXPECT_EQ(MatchIdOf(newConnection.Repeat("Social/Match/CreateCustomMatch", other, 500)), createdMatch)
        << "a repeated request returns the same match";
    const auto ended = newConnection.Ask("Social/Match/RefreshMatches").at("MatchState").at("MatchData").at(match);
    EXPECT_EQ(ended.at("ConcededBy"), boris.id);
}

TEST_F(MatchServiceTest, CancelledMatchesDoNotCount) {
    const auto playTwoTurns = [&](const char* format, Id event) {
        const std::string match =
            MatchIdOf(anna.Ask("Social/Match/CreateCustomMatch", {{"OpponentPlayerId", boris.id}, {"Format", format}}));
        anna.Ask("Social/Match/StartMatch", {{"MatchId", match},
                                             {"GameMeta", fmt::format(R"({{"eventId":{}}})", event)},
                                             {"StoreGameStateOnMatch", true},
                                             {"SerializedGameState", SerializedBoard(0)}});
        anna.Ask("Social/Match/PassTurn", Turn(match, 1));
        boris.Ask("Social/Match/PassTurn", Turn(match, 2));
        return match;
    };
    host.ChangeSettings([](Settings& settings) { // events 7 and 9 are running; the first run of event 8 is over
        const auto event = [](Int number, Int seconds, const char* type) {
            return json::object{{"Number", number},
                                {"FirstStart", 0},
                                {"RepeatSeconds", 1000},
                                {"LengthSeconds", seconds},
                                {"Configuration", {{"Scope", {{"Global", {{"Type", type}}}}}}}};
        };
        settings.community["Events"] = json::array{event(7, 3'200'000'000, "WackyMode"), event(8, 500, "WackyMode"),
                                                   event(9, 3'200'000'000, "WordlyGlobalDaily")};
    });
    const struct {
        const char *name, *format;
        Id event;
        bool isOver;
    } cases[] = {{"both players have moved", "Default", 0, false},
                 {"the event is still running", "WackyWords", 700'000, false},
                 {"the event is over", "WackyWords", 800'000, true},
                 {"the event has no matches any more", "WackyWords", 900'000, true},
                 {"unknown event", "WackyWords", 0, true}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        const json::object concession{{"MatchId", playTwoTurns(c.format, c.event)}, {"IsEarlyConcede", true}};
        const auto match = MatchOf(anna.Ask("Social/Match/ConcedeMatch", concession));
        EXPECT_EQ(TextOf(match, "Status"), c.isOver ? "Complete" : "InProgress");
        EXPECT_EQ(FlagOf(match, "CalledOff"), c.isOver);
        if (c.isOver) EXPECT_EQ(match.at("WinningPlayers"), json::array());
        EXPECT_EQ(RatingOf(anna), 1200);
        EXPECT_EQ(RatingOf(boris), 1200);
    }
}

TEST_F(MatchServiceTest, ResultsStayListedUntilSeen) {
    boris.Ask("Social/Match/AdminSetELO", {{"NewELOAmount", 1600}});
    const std::string match = MatchIdOf(StartMatch(anna, MatchRequest()));
    anna.Ask("Social/Match/PassTurn", Turn(match, 1));
    boris.Ask("Social/Match/FindMatch", MatchRequest());
    boris.Ask("Social/Match/PassTurn", Turn(match, 2));
    EXPECT_EQ(MatchOf(anna.Ask("Social/Match/CompleteMatch", Turn(match, 3))).at("WinningPlayers"), json::array{0})
        << "draw";
    EXPECT_EQ(RatingOf(anna), 1213) << "rating after a draw with a stronger player";
    const auto isListed = [&](int day) {
        host.SetClockOffset(day * 24 * 60 * 60);
        return boris.Ask("Social/Match/RefreshMatches").at("MatchState").at("MatchData").as_object().contains(match);
    };
    for (const int day : {1, 9, 16, 40})
        EXPECT_TRUE(isListed(day)) << "ended matches are kept until the player has seen them, day " << day;
    boris.Ask("Social/Match/NoteSeenEnds", {{"SeenEnds", json::array{json::value(match)}}});
    EXPECT_FALSE(isListed(41));
    host.SetClockOffset(0);
}

TEST_F(MatchServiceTest, ResultsContainTheRatingsAfterOtherMatches) {
    boris.Ask("Social/Match/AdminSetELO", {{"NewELOAmount", 1600}});
    std::vector<std::string> matches;
    for (int i = 0; i < 2; ++i) {
        matches.push_back(MatchIdOf(StartMatch(anna, MatchRequest())));
        anna.Ask("Social/Match/PassTurn", Turn(matches.back(), 1));
        boris.Ask("Social/Match/FindMatch", MatchRequest());
        boris.Ask("Social/Match/PassTurn", Turn(matches.back(), 2));
    }
    for (const std::string& match : matches) {
        const json::object ended = MatchOf(anna.Ask("Social/Match/CompleteMatch", Turn(match, 3)));
        const json::value& result = ended.at("MatchStakes").at("0").at("Results").at(std::to_string(anna.id));
        EXPECT_EQ(result.at("BaseScore").to_number<Int>() + result.at("Delta").to_number<Int>(), RatingOf(anna));
    }
    EXPECT_EQ(RatingOf(anna), 1226);
}

TEST_F(MatchServiceTest, OldWaitingMatchesAreNotJoined) {
    constexpr Int day = 24 * 60 * 60;
    const std::string concededMatch = MatchIdOf(StartMatch(anna, MatchRequest()));
    anna.Ask("Social/Match/PassTurn", Turn(concededMatch, 1));
    anna.Ask("Social/Match/ConcedeMatch", {{"MatchId", concededMatch}});
    EXPECT_NE(MatchIdOf(boris.Ask("Social/Match/FindMatch", MatchRequest())), concededMatch)
        << "conceded matches are not offered to others";
    const std::string match = MatchIdOf(StartMatch(anna, MatchRequest()));
    anna.Ask("Social/Match/PassTurn", Turn(match, 1));
    host.SetClockOffset(4 * day);
    EXPECT_NE(MatchIdOf(boris.Ask("Social/Match/FindMatch", MatchRequest())), match);
    host.SetClockOffset(2 * day);
    const auto joined = MatchOf(boris.Ask("Social/Match/FindMatch", MatchRequest()));
    EXPECT_EQ(TextOf(joined, "UniqueId"), match);
    EXPECT_GT(NumberOf(joined, "ExpiresOn"), ServiceContext::DeviceNow() + 4 * day)
        << "the second player gets three full days";
}

TEST_F(MatchServiceTest, GuestMatchesMoveToTheLinkedAccount) {
    ServiceClient clara(host.Address());
    clara.SignIn();
    const auto play = [&](ServiceClient& other) {
        const std::string match =
            MatchIdOf(other.Ask("Social/Match/CreateCustomMatch", {{"OpponentPlayerId", anna.id}}));
        other.Ask("Social/Match/StartMatch",
                  {{"MatchId", match}, {"StoreGameStateOnMatch", true}, {"SerializedGameState", SerializedBoard(0)}});
        json::object turn = Turn(match, 1);
        turn["SerializedGameState"] = SerializedBoard(1, std::to_string(anna.id).c_str()); // contains a turn by anna
        other.Ask("Social/Match/PassTurn", std::move(turn));
        for (ServiceClient* player : {&anna, &other})
            player->Ask("Social/Match/PostMessage", {{"MatchId", match}, {"MessageContents", "Hello"}});
        return match;
    };
    const std::string withClara = play(clara), withBoris = play(boris), drawn = play(boris);
    anna.Ask("Social/Match/CompleteMatch", Turn(drawn, 2));
    const std::string botMatchOfClara = MatchIdOf(clara.Ask("Social/Match/FindMatch", MatchRequest(true)));
    const std::string won = MatchIdOf(StartMatch(anna, MatchRequest(true))),
                      running = MatchIdOf(StartMatch(anna, MatchRequest(true)));
    json::object lastTurn = Turn(won, 1), turn = Turn(running, 1);
    lastTurn["WinningPlayer"] = anna.id;
    anna.Ask("Social/Match/CompleteMatch", lastTurn);
    turn["BotTurnData"] = fmt::format(R"({{"before":"{}"}})", anna.id);
    anna.Ask("Social/Match/PassTurn", turn);
    const Int rating = RatingOf(anna);
    anna.Ask("Links/Link/Give", {{"Receiver", boris.playerToken}});
    const auto matches = boris.Ask("Social/Match/RefreshMatches").at("MatchState").at("MatchData");
    EXPECT_TRUE(FlagOf(matches.at(withBoris).as_object(), "CalledOff"));
    EXPECT_FALSE(FlagOf(matches.at(drawn).as_object(), "CalledOff")) << "ended matches keep their result";
    EXPECT_EQ(matches.at(won).at("WinningPlayers"), json::array{boris.id})
        << "the account gets the reward of the guest's win";
    EXPECT_EQ(matches.at(running).at("BotNextMoveRaw"), json::value(fmt::format(R"({{"before":"{}"}})", boris.id)));
    EXPECT_EQ(matches.at(withClara).at("Players"), json::array({clara.id, boris.id}));
    EXPECT_EQ(matches.at(withClara).at("ChatMessages").at(0).at("SentBy"), boris.id);
    EXPECT_EQ(matches.at(withClara).at("ChatMessages").at(1).at("SentBy"), clara.id)
        << "messages of the opponent keep their sender";
    EXPECT_EQ(matches.at(withClara).at("SerializedGameState"),
              json::value(SerializedBoard(1, std::to_string(boris.id).c_str())));
    const auto matchOfClara =
        clara.Ask("Social/Match/RefreshMatches").at("MatchState").at("MatchData").at(botMatchOfClara);
    EXPECT_EQ(std::ranges::count(matchOfClara.at("Players").as_array(), json::value(boris.id)), 0)
        << "the account does not join matches of others";
    json::object winningTurn = Turn(withClara, 2);
    winningTurn["WinningPlayer"] = boris.id;
    EXPECT_EQ(TextOf(MatchOf(boris.Ask("Social/Match/CompleteMatch", winningTurn)), "Status"), "Complete");
    EXPECT_GT(RatingOf(boris), 1200);
    EXPECT_EQ(RatingOf(anna), rating);
}

TEST_F(MatchServiceTest, RetryForADeletedMatchIsRefused) {
    const std::string match = MatchIdOf(anna.Repeat("Social/Match/FindMatch", MatchRequest(true), 900));
    host.Do([&](Service& service) { service.GetContext().data.Run("DELETE FROM match WHERE key = ?", match); });
    EXPECT_EQ(NumberOf(anna.Repeat("Social/Match/FindMatch", MatchRequest(true), 900), "ErrorCode"),
              Int(Refusal::UnknownMatch));
}

TEST_F(MatchServiceTest, OldMatchesAreDeletedOnceSeenByAll) {
    constexpr Int day = 24 * 60 * 60;
    const std::string match = MatchIdOf(StartMatch(anna, MatchRequest()));
    anna.Ask("Social/Match/PassTurn", Turn(match, 1));
    boris.Ask("Social/Match/FindMatch", MatchRequest());
    boris.Ask("Social/Match/PassTurn", Turn(match, 2));
    anna.Ask("Social/Match/ConcedeMatch", {{"MatchId", match}});
    const json::object hasSeen{{"SeenEnds", json::array{json::value(match)}}};
    anna.Ask("Social/Match/NoteSeenEnds", hasSeen);
    const auto clearOldMatchesAfter = [&](Int days) {
        host.SetClockOffset(days * day);
        host.Do([](Service& service) {
            for (Int last = 0; (last = ClearOldMatches(service.GetContext(), last));) {
            }
        });
    };
    const auto isSeenBy = [&](ServiceClient& player) {
        return player.Ask("Social/Match/RefreshMatches").at("MatchState").at("MatchData").as_object().contains(match);
    };
    const auto isKept = [&] {
        bool isKept = false;
        host.Do([&](Service& service) {
            for (const char* row : {"seat WHERE match = 1", "match WHERE id = 1"})
                isKept |= service.GetContext().data.Find<Int>(fmt::format("SELECT 1 FROM {}", row)).has_value();
        });
        return isKept;
    };
    clearOldMatchesAfter(5);
    EXPECT_TRUE(isSeenBy(anna));
    clearOldMatchesAfter(100);
    EXPECT_FALSE(isSeenBy(anna));
    EXPECT_TRUE(isSeenBy(boris)) << "ended matches are kept until the player has seen the result";
    boris.Ask("Social/Match/NoteSeenEnds", hasSeen);
    const std::string running = MatchIdOf(StartMatch(boris, MatchRequest(true)));
    clearOldMatchesAfter(103);
    EXPECT_FALSE(isSeenBy(boris));
    EXPECT_FALSE(isKept());
    const auto answer = boris.Ask("Social/Match/RefreshMatches");
    EXPECT_TRUE(answer.at("MatchState").at("MatchData").as_object().contains(running));
    EXPECT_EQ(answer.at("MatchState").at("MatchParticipant").at("RecentPlayerActivity"), json::array{anna.id})
        << "recent opponents are kept for rematches";
}

TEST_F(MatchServiceTest, HiddenMatchesKeepTheirResult) {
    json::object request = MatchRequest();
    request["Stakes"] = 50;
    const std::string match = MatchIdOf(StartMatch(anna, request));
    anna.Ask("Social/Match/PassTurn", Turn(match, 1));
    boris.Ask("Social/Match/FindMatch", request);
    const json::object deposit{{"MatchId", match}, {"StakeDepositAmount", 50}};
    for (ServiceClient* player : {&anna, &boris}) player->Ask("Social/Match/DepositStakes", deposit);
    boris.Ask("Social/Match/PassTurn", Turn(match, 2));
    boris.Ask("Social/Match/ConcedeMatch", {{"MatchId", match}});
    const std::string other = MatchIdOf(StartMatch(boris, MatchRequest(true)));
    host.SetClockOffset(2 * day);
    const auto isBoardKept = [&] {
        bool isKept = false;
        host.Do([&](Service& service) {
            ClearOldMatches(service.GetContext(), 0);
            isKept = service.GetContext()
                         .data.Find<Int>("SELECT 1 FROM board b JOIN match m ON m.id = b.match WHERE m.key = ?", match)
                         .has_value();
        });
        return isKept;
    };
    const auto clearRecentMatches = [&](const json::object& kept) {
        const json::object body{{"Keep", kept}};
        boris.Ask("Social/Match/ClearRecentMatches", body);
        return !boris.Ask("Social/Match/RefreshMatches").at("MatchState").at("MatchData").as_object().contains(match);
    };
    EXPECT_FALSE(clearRecentMatches({{match, true}})) << "the match is kept until the stakes are paid out";
    EXPECT_TRUE(clearRecentMatches({}));
    EXPECT_TRUE(isBoardKept());
    EXPECT_EQ(
        anna.Ask("Social/Match/RefreshMatches").at("MatchState").at("MatchData").at(match).at("SerializedGameState"),
        json::value(SerializedBoard(2)));
    anna.Ask("Social/Match/ClearRecentMatches");
    EXPECT_FALSE(isBoardKept());
    EXPECT_EQ(MatchOf(anna.Ask("Social/Match/DepositStakes", deposit)).at("WinningPlayers"), json::array{anna.id})
        << "a late deposit returns the result of the match";
    const auto matches = boris.Ask("Social/Match/RefreshMatches").at("MatchState").at("MatchData");
    EXPECT_EQ(matches.at(other).at("SerializedGameState"), json::value(SerializedBoard(0))) << "other matches continue";
}

TEST_F(MatchServiceTest, RetriedFindMatchReturnsTheSameMatch) {
    json::object request = MatchRequest(true);
    request["TryId"] = "one";
    const std::string match = MatchIdOf(anna.Ask("Social/Match/FindMatch", request));
    request["Stakes"] = 50; // the request is sent again with a different stake
    EXPECT_EQ(MatchIdOf(anna.Ask("Social/Match/FindMatch", request)), match);
}

/// Some clients upload the board to a URL, instead of sending it with the turn.
TEST_F(MatchServiceTest, OnlyTheActivePlayerWritesTheBoard) {
    const std::string match = MatchIdOf(anna.Ask("Social/Match/CreateCustomMatch", {{"OpponentPlayerId", boris.id}}));
    const auto write = [&](ServiceClient& player) {
        const auto matches = player.Ask("Social/Match/RefreshMatches").at("MatchState").at("MatchData");
        const std::string url(matches.at(match).at("WriteStorageURL").at("FullUrl").as_string());
        return player.Send("PUT", url.substr(url.find("/Blob")), "board").status;
    };
    EXPECT_EQ(write(boris), 403);
    EXPECT_EQ(write(anna), 200);
    anna.Ask("Social/Match/ConcedeMatch", {{"MatchId", match}});
    EXPECT_EQ(write(anna), 403) << "the match is over";
}

TEST_F(MatchServiceTest, StakesAreDepositedOnce) {
    const auto created = anna.Ask("Social/Match/CreateCustomMatch",
                                  {{"OpponentPlayerId", boris.id}, {"Format", "Challenges"}, {"Stakes", 50}});
    EXPECT_GT(NumberOf(MatchOf(created), "ExpiresOn"), ServiceContext::DeviceNow())
        << "a match with stakes has an expiry date";
    const json::object deposit{{"MatchId", MatchIdOf(created)}, {"StakeDepositAmount", 50}};
    anna.Ask("Social/Match/DepositStakes",
             {{"MatchId", MatchIdOf(created)}, {"StakeDepositAmount", 49}}); // less than the stake of the match
    for (int attempt = 0; attempt < 2; ++attempt) {
        const auto match = MatchOf(anna.Ask("Social/Match/DepositStakes", deposit));
        EXPECT_EQ(match.at("DepositedStakes"), json::object({{std::to_string(anna.id), 50}}));
    }
    anna.Ask("Social/Match/ConcedeMatch", deposit);
    EXPECT_EQ(MatchOf(boris.Ask("Social/Match/DepositStakes", deposit)).at("DepositedStakes").as_object().size(), 1u)
        << "deposits after the end are not accepted";
}

TEST_F(MatchServiceTest, BotsHavePaidTheirStakes) {
    const json::object staked{{"Stakes", 12}, {"Format", "Challenges"}, {"IsBotMatch", true}};
    const auto found = anna.Ask("Social/Match/FindMatch", staked);
    const Id bot = NumberOf(found.at("Opponent").as_object(), "PlayerId");
    json::object chosen = staked;
    chosen["OpponentPlayerId"] = bot;
    const json::object paid{{std::to_string(bot), 12}};
    EXPECT_EQ(MatchOf(found).at("DepositedStakes"), paid);
    EXPECT_EQ(MatchOf(anna.Ask("Social/Match/CreateCustomMatch", chosen)).at("DepositedStakes"), paid);
}

TEST_F(MatchServiceTest, ChallengesRespectBlocksLimitsAndRematches) {
    const auto challenge = [&](ServiceClient& player, Id opponent, std::string played = "") {
        return player.Ask("Social/Match/CreateCustomMatch", {{"OpponentPlayerId", opponent}, {"RematchId", played}});
    };
    const Id bot =
        NumberOf(anna.Ask("Social/Match/FindMatch", MatchRequest(true)).at("Opponent").as_object(), "PlayerId");
    boris.Ask("Social/Match/UpdateBlockList", {{"TargetPlayer", bot}, {"IsAdd", true}});
    const auto challenged = challenge(anna, boris.id);
    EXPECT_FALSE(FlagOf(MatchOf(challenged), "IsActiveMatch")) << "a challenge needs the opponent's consent";
    EXPECT_EQ(challenged.at("Opponent").at("BlockList"), json::object()) << "the opponent's block list is private";
    EXPECT_NE(NumberOf(challenge(anna, anna.id), "ErrorCode"), 0) << "players cannot challenge themselves";
    EXPECT_TRUE(FlagOf(MatchOf(challenge(anna, bot)), "IsActiveMatch"));
    EXPECT_TRUE(FlagOf(MatchOf(anna.Ask("Social/Match/FindMatch", {{"IsActiveMatch", true}})), "IsActiveMatch"));
    const auto again = challenge(anna, boris.id, "the last one");
    EXPECT_FALSE(FlagOf(MatchOf(again), "IsActiveMatch"));
    anna.Ask("Social/Match/StartMatch", {{"MatchId", MatchIdOf(again)}});
    EXPECT_TRUE(FlagOf(MatchOf(challenge(boris, anna.id, "the last one")), "IsActiveMatch"))
        << "if both players ask for a rematch, it starts at once";
    const json::object stakedRematch{{"OpponentPlayerId", boris.id}, {"RematchId", "that one"}, {"Stakes", 12}};
    const json::object depositRequest{{"MatchId", MatchIdOf(anna.Ask("Social/Match/CreateCustomMatch", stakedRematch))},
                                      {"StakeDepositAmount", 12}};
    EXPECT_EQ(MatchOf(anna.Ask("Social/Match/StartMatch", depositRequest)).at("Status"), "Init")
        << "the stakes are not paid yet";
    anna.Ask("Social/Match/DepositStakes", depositRequest);
    EXPECT_EQ(MatchOf(anna.Ask("Social/Match/StartMatch", depositRequest)).at("Status"), "InProgress");
    EXPECT_EQ(MatchOf(challenge(boris, anna.id, "that one")).at("Stakes"), 0)
        << "a rematch without stakes does not join one with stakes";

    anna.Ask("Social/Match/SetMatchLimit", {{"NewMatchLimit", 4}});
    EXPECT_EQ(NumberOf(challenge(anna, boris.id), "ErrorCode"), Int(Refusal::TooManyMatches));
    EXPECT_EQ(NumberOf(anna.Ask("Social/Match/FindMatch", MatchRequest()), "ErrorCode"), Int(Refusal::TooManyMatches));
    boris.Ask("Social/Match/UpdateBlockList", {{"TargetPlayer", anna.id}, {"IsAdd", true}});
    for (auto [player, other] : {std::pair(&anna, &boris), {&boris, &anna}})
        EXPECT_EQ(NumberOf(challenge(*player, other->id), "ErrorCode"), Int(Refusal::CannotBeChallenged));
    const auto unblocked = boris.Ask("Social/Match/UpdateBlockList", {{"TargetPlayer", anna.id}, {"IsAdd", false}});
    EXPECT_EQ(unblocked.at("MyState").at("BlockList"), json::object({{std::to_string(bot), true}}));
}

TEST_F(MatchServiceTest, ChallengesDoNotCrowdOutOwnMatches) {
    const std::string ownMatch = MatchIdOf(StartMatch(anna, MatchRequest()));
    host.Do([&](Service& service) {
        for (Id stranger = 1; stranger <= 200; ++stranger) {
            MatchRecord match{
                .creator = -stranger, .lastMove = ServiceContext::DeviceNow() + 1, .status = "InProgress"};
            match.board.assign(100 << 10, 'x');
            match.seats = {{-stranger}, {anna.id}};
            MatchRecord playedMatch = match;
            // Gives half of the challenges a board of normal size. All other boards are larger than any real one.
            if (stranger % 2) match.board.resize(20 << 10);
            SaveMatch(service.GetContext().data, match);
            playedMatch.creator = anna.id;
            playedMatch.finished = playedMatch.lastMove;
            playedMatch.status = "Complete";
            SaveMatch(service.GetContext().data, playedMatch);
        }
    });
    const auto seen = anna.Ask("Social/Match/RefreshMatches").at("MatchState").at("MatchData").as_object();
    EXPECT_TRUE(seen.contains(ownMatch));
    EXPECT_LT(seen.size(), 200u) << "the number of challenges in a response is limited";
    const auto isChallenge = [](const auto& match) { return match.value().at("CreatedBy").as_int64() < 0; };
    EXPECT_GT(std::ranges::count_if(seen, isChallenge), 10) << "own matches do not reduce the number of challenges";
    const json::object challenge{{"OpponentPlayerId", anna.id}};
    EXPECT_EQ(NumberOf(boris.Ask("Social/Match/CreateCustomMatch", challenge), "ErrorCode"),
              Int(Refusal::CannotBeChallenged));
    anna.Ask("Social/UpdateFollowing", {{"FollowingPid", boris.id}, {"IsFollowing", true}});
    const std::string ofFriend = MatchIdOf(boris.Ask("Social/Match/CreateCustomMatch", challenge));
    EXPECT_TRUE(anna.Ask("Social/Match/RefreshMatches").at("MatchState").at("MatchData").as_object().contains(ofFriend))
        << "challenges from friends are always included";
    host.SetClockOffset(4 * 24 * 60 * 60);
    for (const auto& [key, match] : anna.Ask("Social/Init").at("MatchState").at("MatchData").as_object())
        EXPECT_EQ(match.at("Status"), key == ownMatch ? "InProgress" : "Complete")
            << "expired challenges are marked as complete";
}

TEST_F(MatchServiceTest, OnlyPlayersOfTheSameEventArePaired) {
    const auto requestForEvent = [](int event) {
        json::object request = MatchRequest();
        request["Format"] = "WackyWords";
        request["GameMeta"] = fmt::format(R"({{"eventId":{}}})", event);
        return request;
    };
    const std::string match = MatchIdOf(StartMatch(anna, requestForEvent(1)));
    anna.Ask("Social/Match/PassTurn", Turn(match, 1));
    EXPECT_NE(MatchIdOf(boris.Ask("Social/Match/FindMatch", requestForEvent(2))), match)
        << "matches of another event are not offered";
    EXPECT_EQ(MatchIdOf(boris.Ask("Social/Match/FindMatch", requestForEvent(1))), match);
}

TEST_F(MatchServiceTest, UnansweredMatchesCannotBeWon) {
    const std::string match = MatchIdOf(anna.Ask("Social/Match/CreateCustomMatch", {{"OpponentPlayerId", boris.id}}));
    anna.Ask("Social/Match/StartMatch",
             {{"MatchId", match}, {"StoreGameStateOnMatch", true}, {"SerializedGameState", SerializedBoard(0)}});
    json::object lastTurn = Turn(match, 1);
    lastTurn["WinningPlayer"] = anna.id;
    EXPECT_EQ(MatchOf(anna.Ask("Social/Match/CompleteMatch", lastTurn)).at("Status"), "InProgress");
    EXPECT_EQ(RatingOf(boris), 1200);
}

TEST_F(MatchServiceTest, BlockingDeclinesOpenChallenges) {
    for (const bool hasMoved : {true, false}) {
        SCOPED_TRACE(hasMoved);
        const std::string match =
            MatchIdOf(anna.Ask("Social/Match/CreateCustomMatch", {{"OpponentPlayerId", boris.id}}));
        anna.Ask("Social/Match/StartMatch",
                 {{"MatchId", match}, {"StoreGameStateOnMatch", true}, {"SerializedGameState", SerializedBoard(0)}});
        if (hasMoved) anna.Ask("Social/Match/PassTurn", Turn(match, 1));
        boris.Ask("Social/Match/UpdateBlockList", {{"TargetPlayer", anna.id}, {"IsAdd", true}});
        const auto ended =
            boris.Ask("Social/Match/RefreshMatches").at("MatchState").at("MatchData").at(match).as_object();
        EXPECT_EQ(NumberOf(ended, "ConcededBy"), boris.id);
        EXPECT_EQ(ended.at("WinningPlayers"), json::array()) << "declining a challenge is not a defeat";
        boris.Ask("Social/Match/UpdateBlockList", {{"TargetPlayer", anna.id}, {"IsAdd", false}});
    }
}

TEST_F(MatchServiceTest, MatchmakingAndInvitationsRespectBlocks) {
    const std::string match = MatchIdOf(StartMatch(anna, MatchRequest()));
    anna.Ask("Social/Match/PassTurn", Turn(match, 1));
    boris.Ask("Social/Match/RegisterForInvitations");
    for (auto [player, other] : {std::pair(&anna, &boris), {&boris, &anna}}) {
        player->Ask("Social/Match/UpdateBlockList", {{"TargetPlayer", other->id}, {"IsAdd", true}});
        EXPECT_NE(MatchIdOf(boris.Ask("Social/Match/FindMatch", MatchRequest())), match);
        EXPECT_EQ(anna.Ask("Social/Match/SendInvitations", {{"BatchSize", 9}}).at("SentInvitations"), json::array());
        player->Ask("Social/Match/UpdateBlockList", {{"TargetPlayer", other->id}, {"IsAdd", false}});
    }
    // Boris has registered for a single invitation, so the second request sends none.
    for (const std::size_t sent : {1u, 0u}) {
        EXPECT_EQ(anna.Ask("Social/Match/SendInvitations", {{"BatchSize", 9}}).at("SentInvitations").as_array().size(),
                  sent);
        host.SetClockOffset(5);
    }
    boris.Ask("Social/Match/RegisterForInvitations");
    host.Do([&](Service& service) {
        for (int i = 0; i < 100; ++i)
            service.GetContext().data.Run("INSERT INTO invitation (id, sender, receiver, sent) VALUES (?, ?, 1, ?)", i,
                                          anna.id, ServiceContext::DeviceNow());
    });
    EXPECT_EQ(anna.Ask("Social/Match/SendInvitations", {{"BatchSize", 9}}).at("SentInvitations"), json::array())
        << "the number of invitations per sender is limited";
    const auto participant = boris.Ask("Social/Match/RefreshMatches").at("MatchState").at("MatchParticipant");
    const json::object accepted{{"OpponentPlayerId", anna.id},
                                {"InvitationId", participant.at("PendingInvitations").at(0).at("UniqueId")}};
    for (const Refusal refusal : {Refusal(), Refusal::UnknownMatch}) // an invitation starts only one match
        EXPECT_EQ(NumberOf(boris.Ask("Social/Match/CreateCustomMatch", accepted), "ErrorCode"), Int(refusal));
    EXPECT_EQ(MatchIdOf(boris.Ask("Social/Match/FindMatch", MatchRequest())), match);
}

TEST_F(MatchServiceTest, BlockedPlayersCauseNoPushNotifications) {
    const std::string match = MatchIdOf(StartMatch(anna, MatchRequest()));
    anna.Ask("Social/Match/PassTurn", Turn(match, 1));
    boris.Ask("Social/Match/FindMatch", MatchRequest());
    boris.Ask("Social/Match/PassTurn", Turn(match, 2));
    const auto countNotices = [&](Int secondsLater) {
        host.SetClockOffset(secondsLater);
        host.Do([](Service& service) { service.RunMaintenance(); });
        std::ifstream file(host.Outbox());
        int count = 0;
        for (std::string line; std::getline(file, line);) count += json::parse(line).at("To") == boris.id;
        return count;
    };
    const auto actAndCountNotices = [&](const char* action, json::object body) {
        body["PushNotifText"] = "Hello";
        body["ExpiryMessages"] = {{{"Delay", 60}, {"Copy", "Hello"}}};
        anna.Ask(action, body);
        return countNotices(100);
    };
    boris.Ask("Social/Match/UpdateBlockList", {{"TargetPlayer", anna.id}, {"IsAdd", true}});
    anna.Ask("Social/UpdateFollowing", {{"FollowingPid", boris.id}, {"IsFollowing", true}, {"SendPushNotif", true}});
    EXPECT_EQ(actAndCountNotices("Social/Match/PassTurn", Turn(match, 3)), 0);
    boris.Ask("Social/Match/UpdateBlockList", {{"TargetPlayer", anna.id}, {"IsAdd", false}});
    EXPECT_EQ(actAndCountNotices("Social/Match/PostMessage", {{"MatchId", match}, {"MessageContents", "Hello"}}), 1);
    boris.Ask("Social/Match/PassTurn", Turn(match, 4));
    EXPECT_EQ(actAndCountNotices("Social/Match/PassTurn", Turn(match, 5)), 2);
    boris.Ask("Social/Match/UpdateBlockList", {{"TargetPlayer", anna.id}, {"IsAdd", true}});
    EXPECT_EQ(countNotices(200), 2) << "scheduled notifications from a blocked player are cancelled";
    boris.Ask("Social/Match/UpdateBlockList", {{"TargetPlayer", anna.id}, {"IsAdd", false}});
    boris.Ask("Social/Match/PassTurn", Turn(match, 6));
    EXPECT_EQ(actAndCountNotices("Social/Match/PassTurn", Turn(match, 7)), 3);
    EXPECT_EQ(countNotices(300), 4) << "exactly one reminder after unblocking";
}

TEST_F(MatchServiceTest, NumbersTooLargeForJsonAreNotStored) {
    std::string text = json::serialize(json::object{{"UserSessionToken", anna.accountToken},
                                                    {"GameSessionToken", anna.playerToken},
                                                    {"OpponentPlayerId", boris.id},
                                                    {"ExpiryMessages", {{{"Delay", 1}, {"Final", "?"}}}}});
    text.replace(text.find("\"?\""), 3, "1e999");
    EXPECT_EQ(anna.Send("POST", "/Social?Action=Match&MatchAction=CreateCustomMatch", text).status, 200);
    host.SetClockOffset(10);
    host.Do([](Service& service) {
        service.RunMaintenance();
        EXPECT_FALSE(service.GetContext().data.HasFoundDamage())
            << "an invalid number does not count as damage of the database";
    });
}

TEST_F(MatchServiceTest, LongMessagesAreCutAtCharacterBoundaries) {
    const std::string match = MatchIdOf(anna.Ask("Social/Match/CreateCustomMatch", {{"OpponentPlayerId", boris.id}}));
    std::string text;
    for (int i = 0; i < 750; ++i) text += "字"; // the maximum length of a message in the game
    json::object said = MatchOf(anna.Ask("Social/Match/PostMessage", {{"MatchId", match}, {"MessageContents", text}}));
    EXPECT_EQ(TextOf(said.at("ChatMessages").at(0).as_object(), "Body"), text);
    text = "!!" + text + text;
    anna.Ask("Social/Match/PostMessage", {{"MatchId", match}, {"MessageContents", text}});
    const auto matches = boris.Ask("Social/Match/RefreshMatches").at("MatchState").at("MatchData");
    EXPECT_EQ(TextOf(matches.at(match).at("ChatMessages").at(1).as_object(), "Body"), text.substr(0, 4094));
    for (int i = 1; i <= 40; ++i) {
        host.SetClockOffset(2 * i);
        said = MatchOf(anna.Ask("Social/Match/PostMessage", {{"MatchId", match}, {"MessageContents", text}}));
    }
    EXPECT_EQ(NumberOf(said, "MessageCount"), 42);
    EXPECT_LT(json::serialize(said).size(), 100'000u) << "the size of stored messages is limited";
}

TEST_F(MatchServiceTest, DeletedPlayersAreNotMatched) {
    const std::string match = MatchIdOf(StartMatch(anna, MatchRequest()));
    anna.Ask("Social/Match/PassTurn", Turn(match, 1));
    anna.Ask("Identity/DeleteAccount");
    EXPECT_NE(MatchIdOf(boris.Ask("Social/Match/FindMatch", MatchRequest())), match);
    EXPECT_EQ(NumberOf(boris.Ask("Social/Match/CreateCustomMatch", {{"OpponentPlayerId", anna.id}}), "ErrorCode"),
              Int(Refusal::CannotBeChallenged));
}

TEST_F(MatchServiceTest, DeletingAnAccountConcedesItsMatches) {
    boris.Ask("Social/Match/AdminSetELO", {{"NewELOAmount", 1600}});
    const std::string match = MatchIdOf(StartMatch(anna, MatchRequest()));
    anna.Ask("Social/Match/PassTurn", Turn(match, 1));
    boris.Ask("Social/Match/FindMatch", MatchRequest());
    boris.Ask("Social/Match/PassTurn", Turn(match, 2));
    anna.Ask("Identity/DeleteAccount");
    const auto matches = boris.Ask("Social/Match/RefreshMatches").at("MatchState").at("MatchData");
    EXPECT_EQ(matches.at(match).at("WinningPlayers"), json::array{boris.id});
    EXPECT_EQ(RatingOf(boris), 1603) << "rating after a win against a weaker player";
}

TEST_F(MatchServiceTest, PlayersGetChatMessagesAndTurnNotifications) {
    const json::object createdMatch =
        MatchOf(anna.Ask("Social/Match/CreateCustomMatch", {{"OpponentPlayerId", boris.id}, {"Format", "Default"}}));
    const std::string match = TextOf(createdMatch, "UniqueId");
    const auto roomFor = [&](ServiceClient& player) {
        return player.Ask("Social/Match/RefreshMatches")
            .at("MatchState")
            .at("MatchData")
            .at(match)
            .at("ChatRoomConfiguration")
            .as_object();
    };
    ChatSocket annaChat(host.Address(), anna.playerToken), borisChat(host.Address(), boris.playerToken);
    ChatSocket(host.Address(), boris.playerToken); // opens and closes another connection; `borisChat` must stay open
    EXPECT_THROW(ChatSocket(host.Address(), anna.playerToken + "0"), std::exception);

    annaChat.Send("JoinRoom", roomFor(boris));
    EXPECT_FALSE(FlagOf(annaChat.Await("RoomJoinResult"), "Successful")) << "the signature belongs to another player";
    const json::object annaRoom = roomFor(anna);
    annaChat.Send("JoinRoom", annaRoom);
    EXPECT_TRUE(FlagOf(annaChat.Await("RoomJoinResult"), "Successful"));
    const std::string room = TextOf(annaRoom, "RoomId");
    annaChat.Send("PostUserMessage",
                  {{"UniqueId", "one"}, {"Text", "Hello"}, {"Room", room}, {"Persist", true}, {"SentBy", boris.id}});
    EXPECT_EQ(NumberOf(annaChat.Await("NewMessage"), "SentBy"), anna.id);
    borisChat.Send("JoinRoom", roomFor(boris));
    const json::value said = borisChat.Await("RoomJoinResult").at("History").at(0);
    EXPECT_EQ(said.at("Text"), "Hello");
    host.SetClockOffset(3);
    const json::object posted =
        anna.Ask("Social/Match/PostMessage", {{"MatchId", match}, {"MessageContents", "Hello"}, {"PostASBot", true}});
    EXPECT_EQ(MatchOf(posted).at("ChatMessages").at(0).at("SentBy"), anna.id)
        << "players cannot post as their opponent";
    EXPECT_EQ(MatchOf(posted).at("ChatMessages").at(0).at("SentOn"), said.at("SentOn"))
        << "a message has the same time in the chat and in the match";
    EXPECT_EQ(NumberOf(annaChat.Await("PresenceUpdate"), "PlayerId"), boris.id);

    EXPECT_EQ(TextOf(MatchOf(boris.Ask("Social/Match/StartMatch", {{"MatchId", match}})), "Status"), "Init")
        << "only the match's creator can start it";
    anna.Ask("Social/Match/StartMatch",
             {{"MatchId", match}, {"StoreGameStateOnMatch", true}, {"SerializedGameState", SerializedBoard(0)}});
    anna.Ask("Social/Match/PassTurn", Turn(match, 1));
    const json::object turnNotification = borisChat.Await("NewMessage");
    EXPECT_EQ(TextOf(turnNotification, "Subject"), "Match");
    EXPECT_EQ(TextOf(turnNotification, "GameMetaData"), match);

    host.Do([&](Service& service) { // deletes the match, as the service does long after its end
        service.GetContext().data.Run("DELETE FROM match WHERE key = ?", match);
    });
    const json::object deletedRoom{{"RoomId", room}, {"Signature", TextOf(annaRoom, "Signature")}};
    annaChat.Send("JoinRoom", deletedRoom);
    EXPECT_FALSE(FlagOf(annaChat.Await("RoomJoinResult"), "Successful"))
        << "the chat room of a deleted match cannot be joined";
}

class UnreliableNetwork : public MatchServiceTest {
public:
    std::string Play(int seed, int rounds) {
        std::mt19937 random(static_cast<unsigned>(seed));
        for (int round = 0; round < rounds && !HasFailure(); ++round) PlayMatch(round, random);
        return fmt::format("{} matches, {} turns, {} requests and {} answers lost, {} late", rounds, turns,
                           lostRequests, lostAnswers, lateRequests);
    }

private:
    void PlayMatch(int round, std::mt19937& random) {
        const std::string match =
            MatchIdOf(anna.Ask("Social/Match/CreateCustomMatch", {{"OpponentPlayerId", boris.id}}));
        anna.Ask("Social/Match/StartMatch",
                 {{"MatchId", match}, {"StoreGameStateOnMatch", true}, {"SerializedGameState", SerializedBoard(0)}});
        const Int ratingBefore = RatingOf(anna), ratingSum = ratingBefore + RatingOf(boris);
        const int length = 4 + int(random() % 7);
        const bool doesAnnaWin = random() % 2 == 0;
        for (int turn = 1; turn <= length; ++turn, ++turns) {
            const bool isLast = turn == length;
            const std::string action = isLast ? "Social/Match/CompleteMatch" : "Social/Match/PassTurn";
            json::object sent = Turn(match, turn);
            if (isLast) sent["WinningPlayer"] = doesAnnaWin ? anna.id : boris.id;
            ServiceClient& player = turn % 2 ? anna : boris;
            const int request = 10'000 + round * 100 + turn;
            for (; random() % 4 == 0; ++lostRequests) {
                host.Fail(action, 1);
                EXPECT_THROW(player.Repeat(action, sent, request), std::exception);
            }
            for (; random() % 3 == 0; ++lostAnswers) player.Repeat(action, sent, request);
            player.Repeat(action, sent, request);
            if (turn > 2 && random() % 2) {
                player.Repeat("Social/Match/PassTurn", Turn(match, turn - 2),
                              random() % 2 ? request - 2 : 90'000 + request);
                ++lateRequests;
            }
        }
        const auto seen = boris.Ask("Social/Match/RefreshMatches").at("MatchState").at("MatchData").at(match);
        EXPECT_EQ(seen.at("Status"), "Complete");
        EXPECT_EQ(seen.at("TurnCount"), length);
        EXPECT_EQ(seen.at("SerializedGameState"), json::value(SerializedBoard(length)));
        EXPECT_EQ(RatingOf(anna) + RatingOf(boris), ratingSum) << "the sum of both ratings is constant";
        const Int change = RatingOf(anna) - ratingBefore;
        EXPECT_TRUE(doesAnnaWin ? change >= 0 && change <= 32 : change <= 0 && change >= -32)
            << change << ", counted once";
    }
    void TestBody() override {}

    int turns = 0, lostRequests = 0, lostAnswers = 0, lateRequests = 0;
};

const client::Trial unreliableNetworkTrial("matches_with_lost_requests", 20, 500,
                                           [](int seed, int rounds) { return UnreliableNetwork().Play(seed, rounds); });

} // namespace backend
