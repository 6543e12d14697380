// Tests invalid data from a modified client. The sender is a friend and a member of the player's team. The player opens
// every page that shows other players.
#include "app/util/Guid.h"
#include "app/util/Trial.h"
#include "match/lifecycle/MatchTimes.h"
#include "match/lifecycle/OnlineTest.h"
#include "platform/core/Log.h"
#include "services/social/LeaderboardManager.h"
#include "social/chat/ChatListView.h"
#include "social/friends/Friends.h"
#include "social/friends/PeopleList.h"
#include "social/profile/PlayerCard.h"
#include "social/ranking/Leaderboards.h"
#include "social/teams/GameTeamManager.h"
#include "social/teams/TeamDialog.h"
#include "social/teams/TeamInfoDialog.h"
#include "state/ProfileMetadata.h"

namespace client {
namespace {

std::string OneOf(Random& random, const std::vector<std::string>& texts) {
    return texts[std::size_t(random.Next(int(texts.size())))];
}

std::string StrangeWords(Random& random) {
    static const std::string tower = [] {
        std::string text = "x";
        for (int i = 0; i < 200; ++i) text += "\u0301";
        return text;
    }();
    std::string text;
    for (int parts = 1 + random.Next(4); parts > 0; --parts)
        text += OneOf(random, {"Hello",
                               "Привет, как дела?",
                               "你好世界",
                               "שלום עולם 12",
                               "مرحبا",
                               "👨‍👩‍👧‍👦🏴‍☠️",
                               tower,
                               "\u202e\u2067",
                               "<size=900><color=#000>",
                               "</size>",
                               "<link=x>",
                               "<br><br>",
                               "<strong>",
                               "%APP_NAME%",
                               "{name}{player}",
                               "\n\r\t\x01\x02\x7f",
                               std::string(900, 'W'),
                               std::string(300, ' '),
                               "#",
                               "##12"});
    return text;
}

json::value StrangeValue(Random& random, int depth = 0) {
    constexpr std::array numbers{std::numeric_limits<std::int64_t>::min(),
                                 std::int64_t(std::numeric_limits<int>::min()),
                                 std::int64_t(-1),
                                 std::int64_t(0),
                                 std::int64_t(1),
                                 std::int64_t(std::numeric_limits<int>::max()),
                                 std::int64_t(1) << 32,
                                 std::numeric_limits<std::int64_t>::max()};
    switch (random.Next(depth < 3 ? 8 : 5)) {
    case 0: return nullptr;
    case 1: return random.Next(2) == 1;
    case 2: return json::value_from(StrangeWords(random).substr(0, 500));
    case 3: return 1e300;
    case 5: return json::array(std::size_t(random.Next(300)), StrangeValue(random, depth + 1));
    case 6: return json::object{{OneOf(random, {"", "Easy", "5", "x"}), StrangeValue(random, depth + 1)}};
    default: return numbers[std::size_t(random.Next(int(numbers.size())))];
    }
}

void ChangeMembers(json::object& members, Random& random, const std::vector<int>& contentIds) {
    for (auto& [name, value] : members) {
        if (value.is_object() && random.Next(3) > 0) ChangeMembers(value.get_object(), random, contentIds);
        if (random.Next(5) > 0) continue;
        const bool isWorn = name.starts_with("Cosmetic") && random.Next(4) > 0;
        value =
            isWorn ? json::value(contentIds[std::size_t(random.Next(int(contentIds.size())))]) : StrangeValue(random);
    }
}

json::object StrangeBlob(Random& random, int depth = 0) {
    json::object words;
    for (int count = random.Next(depth ? 3 : 60); count > 0; --count) {
        const std::string name =
            OneOf(random, {"levelNum", "wins", "difficulty", "bossName", "player", "website", ""}) +
            (random.Next(2) ? std::to_string(count) : "");
        words[name] = depth < 8 && random.Next(3) == 0 ? json::object{{"blob", StrangeBlob(random, depth + 1)}}
                                                       : json::object{{"literal", StrangeWords(random).substr(0, 40)}};
    }
    return {{"key",
             {{"sheet", OneOf(random, {"General", "Shop", "Embedded", "Nowhere"})},
              {"key", OneOf(random, {"guild_message_level_up", "subscribe_accept", "casual", "no such text", ""})}}},
            {"substitutions", std::move(words)}};
}

/// Returns an invalid chat message. Only the sender and the time are valid, because the service sets them.
json::object StrangeLine(Random& random, std::int64_t sender, const std::string& room) {
    json::object line{{"MessageType", OneOf(random, {"UserMessage", "UserMessage", "UserLocalizedTypedMessage"})},
                      {"SentBy", sender},
                      {"SentOn", UnixNow()},
                      {"RoomId", room},
                      {"UniqueId", random.Next(5) ? NewGuid() : OneOf(random, {"x", "match 1", "1 0"})},
                      {"Language", "en-US"},
                      {"Text", random.Next(8) ? StrangeWords(random) : "e_cosmetic_tile"},
                      {"Format", OneOf(random, {"", "", "", "GameplayUpdate", "other"})},
                      {"MessageSubType", OneOf(random, {"", "", "Emoji", "TeamsAchievementsLevelUp", "TeamsWinStreak",
                                                        "TeamsBeatDuelsJourneyBoss"})}};
    if (random.Next(2))
        line["LocBlob"] = random.Next(8) ? json::serialize(StrangeBlob(random)) : StrangeWords(random).substr(0, 400);
    for (const char* name : {"Text", "LocBlob"})
        // The service refuses longer texts.
        if (line.contains(name) && line[name].as_string().size() > 4096) line[name] = "";
    return line;
}

class Neighbourhood : public VisitedGame {
public:
    explicit Neighbourhood(int seed) : VisitedGame(SettingsWithCommunity(TestServiceSettings())), random(seed) {
        UnlockByTurns(200);
        GameState::Player->record.mutable_flags()->insert({"has_seen_teams_tutorial", 1});
        hostile = &SignIn();
        honest = &SignIn();
        EXPECT_EQ(Await(Teams().CreateTeam({.Name = "Wordsmiths", .Emblem = "Emblem_01"})), 0);
        for (const auto* one : {hostile, honest}) {
            EXPECT_EQ(Await(one->social->Teams->JoinTeam(Teams().MyTeam()->TeamId, 0, 0)), 0);
            EXPECT_EQ(Await(ServiceLocator::Social->UpdateFollowingStatus(true, one->id, false)), 0);
        }
        for (const auto* record : GameState::Player->Templates().GetEntityTemplatesByTag(game::Cosmetic))
            contentIds.push_back(record->entity_template_id());
        contentIds.insert(contentIds.end(), {game::KnownETs::Coins, game::KnownETs::FeatureTeams, 1, 7, -3});
        look = game::GenerateMetadata(*GameState::Player, GameTime::Now());
        EXPECT_TRUE(Until([&] { return bool(Teams().Service().TeamChat()); }));
    }

    void Visit() {
        longestFrame = 0;
        Talk();
        if (random.Next(2)) ChangeLook();
        if (random.Next(4) == 0) ChangeScores();
        OpenPage();
        TryRunUntilIdle();
        for (int i = 0; i < 10 && ServiceLocator::UI->IsDialogOpen(); ++i) {
            GoBack(driver);
            TryRunUntilIdle();
        }
        EXPECT_FALSE(ServiceLocator::UI->IsDialogOpen()) << "the dialog can be closed";
        EXPECT_LT(longestFrame, .5);
    }
    void BeginAnew() {
        Start();
        GameState::Player->record.mutable_flags()->insert({"has_seen_teams_tutorial", 1});
        EXPECT_TRUE(Until([&] { return bool(Teams().Service().TeamChat()); }, 20'000));
    }
    using GameTest::driver;
    std::string what;

private:
    static GameTeamManager& Teams() { return *ServiceLocator::Teams; }
    void Receive(const json::object& line) {
        Measure([&] {
            const ChatSocketMessage received = ServerChatEnvelope{"", "NewMessage", json::serialize(line)}.Open();
            if (const auto* message = std::get_if<ChatMessage>(&received))
                Teams().Service().TeamChat()->ReceiveMessage(*message);
        });
    }
    void Talk() {
        const std::string room = Teams().Service().TeamChat()->RoomId;
        for (int lines = random.Next(6); lines > 0; --lines) {
            const json::object line = StrangeLine(random, hostile->id, room);
            what = json::serialize(line);
            Receive(line);
        }
    }
    void ChangeLook() {
        json::object meta = look;
        ChangeMembers(meta, random, contentIds);
        const std::string text = json::serialize(meta);
        what += text;
        Await(hostile->social->PostCommand(
            "UpdateMeta",
            {{"ClientMeta", text}, {"Level", StrangeValue(random, 3)}, {"ProgressionScore", StrangeValue(random, 3)}}));
        const std::string picture = OneOf(random, {"Avatar:Fox", "Avatar:../../../x", "Avatar:", "profile_picture", "x",
                                                   "http://" + host.Address() + "/nothing.png",
                                                   "https://example.org/x.png", "file:///etc/passwd", "::"});
        const std::string name = StrangeWords(random);
        Await(hostile->social->PostCommand("UpdateScreenName",
                                           {{"NewScreenName", name.substr(0, 60)}, {"AvatarUrl", picture}}));
        Await(hostile->social->PostCommand("UpdateProfilePicture",
                                           {{"ProfilePictureTimestamp", StrangeValue(random, 3)}}));
        what += name + picture;
    }
    void ChangeScores() {
        Await(hostile->social->PostCommand(
            "RecordLeaderboard",
            {{"Scores", json::array{{{"LeaderboardName", OneOf(random, {"elo", "gems_earned", "turns"})},
                                     {"LeaderboardScore", StrangeValue(random, 3)},
                                     {"LeaderboardParams", nullptr}}}}}));
    }
    void OpenPage() {
        const auto profiles = Await(ServiceLocator::Social->RefreshPlayerProfiles({hostile->id}));
        if (profiles.empty()) return ADD_FAILURE() << "the player has no profile any more";
        const PlayerProfile& profile = profiles.begin()->second;
        switch (random.Next(7)) {
        case 0: return WrapErrors(PlayerCard::Display(profile));
        case 1: return WrapErrors(FriendsListDialog::Display("test"));
        case 2: return WrapErrors(LeaderboardDialog::Display("elo"));
        case 3: return WrapErrors(TeamInfoDialog::Display(Teams().MyTeam()->TeamId));
        case 4: return PlayerCard::ShowTrophies(profile);
        default: break;
        }
        const std::string id = NewGuid();
        Receive({{"MessageType", "UserMessage"},
                 {"SentBy", honest->id},
                 {"SentOn", UnixNow()},
                 {"RoomId", Teams().Service().TeamChat()->RoomId},
                 {"UniqueId", id},
                 {"Language", "ru"},
                 {"Text", "Доброе утро!"}});
        WrapErrors(TeamDialog::Display());
        TryRunUntilIdle();
        const auto* dialog = ServiceLocator::UI->FindDialog<TeamDialog>();
        const auto* list = dialog ? dialog->node->GetBelow<ChatListView>() : nullptr;
        const auto line = list ? list->Find<ChatLine>(id) : nullptr;
        EXPECT_TRUE(line && line->Text == "Доброе утро!") << "valid messages from others are still shown";
    }

    Random random;
    const OnlinePlayer *hostile, *honest;
    std::vector<int> contentIds;
    json::object look;
};

const Trial hostileMembers("hostile_members", 15, 3000, [](int seed, int rounds) {
    Neighbourhood game(seed);
    for (int round = 0; round < rounds && !testing::Test::HasFailure(); ++round) {
        const platform::LogRecorder log;
        game.Visit();
        SCOPED_TRACE(fmt::format("round {}: {:.9000}", round, game.what));
        for (const std::string& line : log.Lines())
            if (line.contains("Uncaught error")) ADD_FAILURE() << line;
        EXPECT_FALSE(game.driver.IsShown("PanicPopup"));
        if (round % 30 == 29) game.BeginAnew();
    }
    return fmt::format("{} visits to a team with a hostile member", rounds);
});

} // namespace
} // namespace client
