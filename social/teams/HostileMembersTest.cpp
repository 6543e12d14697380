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

std::string PickOne(Random& random, const std::vector<std::string>& texts) {
    return texts[std::size_t(random.Next(int(texts.size())))];
}

std::string CreateStrangeText(Random& random) {
    static const std::string stackedAccents = [] {
        std::string text = "x";
        for (int i = 0; i < 200; ++i) text += "\u0301";
        return text;
    }();
    std::string text;
    for (int parts = 1 + random.Next(4); parts > 0; --parts)
        text += PickOne(random, {"Hello",
                                 "Привет, как дела?",
                                 "你好世界",
                                 "שלום עולם 12",
                                 "مرحبا",
                                 "👨‍👩‍👧‍👦🏴‍☠️",
                                 stackedAccents,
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

json::value CreateStrangeValue(Random& random, int depth = 0) {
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
    case 2: return json::value_from(CreateStrangeText(random).substr(0, 500));
    case 3: return 1e300;
    case 5: return json::array(std::size_t(random.Next(300)), CreateStrangeValue(random, depth + 1));
    case 6: return json::object{{PickOne(random, {"", "Easy", "5", "x"}), CreateStrangeValue(random, depth + 1)}};
    default: return numbers[std::size_t(random.Next(int(numbers.size())))];
    }
}

void ReplaceRandomValues(json::object& members, Random& random, const std::vector<int>& contentIds) {
    for (auto& [name, value] : members) {
        if (value.is_object() && random.Next(3) > 0) ReplaceRandomValues(value.get_object(), random, contentIds);
        if (random.Next(5) > 0) continue;
        const bool isCosmeticId = name.starts_with("Cosmetic") && random.Next(4) > 0;
        value = isCosmeticId ? json::value(contentIds[std::size_t(random.Next(int(contentIds.size())))])
                             : CreateStrangeValue(random);
    }
}

json::object CreateStrangeLocalizationBlob(Random& random, int depth = 0) {
    json::object substitutions;
    for (int count = random.Next(depth ? 3 : 60); count > 0; --count) {
        const std::string name =
            PickOne(random, {"levelNum", "wins", "difficulty", "bossName", "player", "website", ""}) +
            (random.Next(2) ? std::to_string(count) : "");
        substitutions[name] = depth < 8 && random.Next(3) == 0
                                  ? json::object{{"blob", CreateStrangeLocalizationBlob(random, depth + 1)}}
                                  : json::object{{"literal", CreateStrangeText(random).substr(0, 40)}};
    }
    return {{"key",
             {{"sheet", PickOne(random, {"General", "Shop", "Embedded", "Nowhere"})},
              {"key", PickOne(random, {"guild_message_level_up", "subscribe_accept", "casual", "no such text", ""})}}},
            {"substitutions", std::move(substitutions)}};
}

/// Returns a chat message whose contents may be invalid. Its sender and its time are valid, because the service sets
/// them.
json::object CreateStrangeChatMessage(Random& random, std::int64_t sender, const std::string& room) {
    json::object message{{"MessageType", PickOne(random, {"UserMessage", "UserMessage", "UserLocalizedTypedMessage"})},
                         {"SentBy", sender},
                         {"SentOn", UnixNow()},
                         {"RoomId", room},
                         {"UniqueId", random.Next(5) ? NewGuid() : PickOne(random, {"x", "match 1", "1 0"})},
                         {"Language", "en-US"},
                         {"Text", random.Next(8) ? CreateStrangeText(random) : "e_cosmetic_tile"},
                         {"Format", PickOne(random, {"", "", "", "GameplayUpdate", "other"})},
                         {"MessageSubType", PickOne(random, {"", "", "Emoji", "TeamsAchievementsLevelUp",
                                                             "TeamsWinStreak", "TeamsBeatDuelsJourneyBoss"})}};
    if (random.Next(2))
        message["LocBlob"] = random.Next(8) ? json::serialize(CreateStrangeLocalizationBlob(random))
                                            : CreateStrangeText(random).substr(0, 400);
    for (const char* name : {"Text", "LocBlob"})
        // The service refuses longer texts.
        if (message.contains(name) && message[name].as_string().size() > 4096) message[name] = "";
    return message;
}

class HostileMemberTest : public FrameTimeTest {
public:
    explicit HostileMemberTest(int seed) : FrameTimeTest(SettingsWithCommunity(TestServiceSettings())), random(seed) {
        UnlockByTurns(200);
        GameState::Player->record.mutable_flags()->insert({"has_seen_teams_tutorial", 1});
        hostile = &SignIn();
        honest = &SignIn();
        EXPECT_EQ(Await(Teams().CreateTeam({.Name = "Wordsmiths", .Emblem = "Emblem_01"})), 0);
        for (const auto* member : {hostile, honest}) {
            EXPECT_EQ(Await(member->social->Teams->JoinTeam(Teams().MyTeam()->TeamId, 0, 0)), 0);
            EXPECT_EQ(Await(ServiceLocator::Social->UpdateFollowingStatus(true, member->id, false)), 0);
        }
        for (const auto* record : GameState::Player->Templates().GetEntityTemplatesByTag(game::Cosmetic))
            contentIds.push_back(record->entity_template_id());
        contentIds.insert(contentIds.end(), {game::KnownETs::Coins, game::KnownETs::FeatureTeams, 1, 7, -3});
        profileMetadata = game::GenerateMetadata(*GameState::Player, GameTime::Now());
        EXPECT_TRUE(Until([&] { return bool(Teams().Service().TeamChat()); }));
    }

    void OpenRandomPage() {
        longestFrame = 0;
        ReceiveStrangeMessages();
        if (random.Next(2)) SendStrangeProfile();
        if (random.Next(4) == 0) SendStrangeScores();
        OpenPageWithHostilePlayer();
        TryRunUntilIdle();
        for (int i = 0; i < 10 && ServiceLocator::UI->IsDialogOpen(); ++i) {
            GoBack(driver);
            TryRunUntilIdle();
        }
        EXPECT_FALSE(ServiceLocator::UI->IsDialogOpen()) << "the dialog can be closed";
        EXPECT_LT(longestFrame, .5);
    }
    void RestartGame() {
        Start();
        GameState::Player->record.mutable_flags()->insert({"has_seen_teams_tutorial", 1});
        EXPECT_TRUE(Until([&] { return bool(Teams().Service().TeamChat()); }, 20'000));
    }
    using GameTest::driver;
    std::string sentData;

private:
    static GameTeamManager& Teams() { return *ServiceLocator::Teams; }
    void Receive(const json::object& line) {
        Measure([&] {
            const ChatSocketMessage received = ServerChatEnvelope{"", "NewMessage", json::serialize(line)}.Open();
            if (const auto* message = std::get_if<ChatMessage>(&received))
                Teams().Service().TeamChat()->ReceiveMessage(*message);
        });
    }
    void ReceiveStrangeMessages() {
        const std::string room = Teams().Service().TeamChat()->RoomId;
        for (int lines = random.Next(6); lines > 0; --lines) {
            const json::object line = CreateStrangeChatMessage(random, hostile->id, room);
            sentData = json::serialize(line);
            Receive(line);
        }
    }
    void SendStrangeProfile() {
        json::object meta = profileMetadata;
        ReplaceRandomValues(meta, random, contentIds);
        const std::string text = json::serialize(meta);
        sentData += text;
        Await(hostile->social->PostCommand("UpdateMeta", {{"ClientMeta", text},
                                                          {"Level", CreateStrangeValue(random, 3)},
                                                          {"ProgressionScore", CreateStrangeValue(random, 3)}}));
        const std::string picture = PickOne(random, {"Avatar:Fox", "Avatar:../../../x", "Avatar:", "profile_picture",
                                                     "x", "http://" + host.Address() + "/nothing.png",
                                                     "https://example.org/x.png", "file:///etc/passwd", "::"});
        const std::string name = CreateStrangeText(random);
        Await(hostile->social->PostCommand("UpdateScreenName",
                                           {{"NewScreenName", name.substr(0, 60)}, {"AvatarUrl", picture}}));
        Await(hostile->social->PostCommand("UpdateProfilePicture",
                                           {{"ProfilePictureTimestamp", CreateStrangeValue(random, 3)}}));
        sentData += name + picture;
    }
    void SendStrangeScores() {
        Await(hostile->social->PostCommand(
            "RecordLeaderboard",
            {{"Scores", json::array{{{"LeaderboardName", PickOne(random, {"elo", "gems_earned", "turns"})},
                                     {"LeaderboardScore", CreateStrangeValue(random, 3)},
                                     {"LeaderboardParams", nullptr}}}}}));
    }
    void OpenPageWithHostilePlayer() {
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
    json::object profileMetadata;
};

const Trial hostileMembers("hostile_members", 15, 3000, [](int seed, int rounds) {
    HostileMemberTest game(seed);
    for (int round = 0; round < rounds && !testing::Test::HasFailure(); ++round) {
        const platform::LogRecorder log;
        game.OpenRandomPage();
        SCOPED_TRACE(fmt::format("round {}: {:.9000}", round, game.sentData));
        for (const std::string& line : log.Lines())
            if (line.contains("Uncaught error")) ADD_FAILURE() << line;
        EXPECT_FALSE(game.driver.IsShown("PanicPopup"));
        if (round % 30 == 29) game.RestartGame();
    }
    return fmt::format("{} visits to a team with a hostile member", rounds);
});

} // namespace
} // namespace client
