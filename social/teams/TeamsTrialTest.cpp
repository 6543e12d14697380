// Simulates many players who create, join, leave and lead teams and help each other. The network loses and repeats
// requests at random.
#include "app/Environment.h"
#include "app/util/Trial.h"
#include "backend/ServiceClient.h"
#include "content/TestTemplates.h"
#include "match/lifecycle/OnlinePlayers.h"
#include "services/TestService.h"
#include "simulation/CommandRunner.h"
#include "social/teams/HelpRewards.h"
#include "state/Resources.h"
#include "ui/Features.h"

#include <gtest/gtest.h>

namespace client {
namespace {

using backend::NumberOf;
using backend::ServiceClient;
using backend::TextOf;

constexpr int places = 6;

backend::Settings Rules() {
    backend::Settings settings = SettingsWithCommunity(TestServiceSettings());
    json::object& rules = settings.community["TeamConfiguration"].as_object();
    rules["MaxGuildSizeDefault"] = places; // a low limit, so that teams are often full
    json::object& limits = rules["TeamRequestConfiguration"].at("CoinRequest").as_object();
    limits["ReceiverLimitCount"] = limits["ClickerLimitCount"] = 1000;
    return settings;
}

/// A request to help a member, or to claim the coins for a member's help. It is repeated until the service answers.
struct DetachedTask {
    std::string action, request;
    backend::Id other = 0;
};

struct Member {
    explicit Member(const std::string& address) : client(address) {
        client.SignIn();
        player.record.set_id(client.id);
    }
    ServiceClient client;
    game::LivePlayer player{PackedTemplates()};
    std::vector<DetachedTask> unanswered;
    std::set<std::string> paid; // the requests whose reward the service has confirmed
    int owed = 0;

    int Coins() const { return game::GetCoins(player, platform::Time{}); }
};

class Village {
public:
    Village(int seed, int people) : random(seed), host(Rules()) {
        EXPECT_TRUE(Environment::Load()); // loads the key with which the service signs rewards
        Features features;
        RegisterHelpRewards(features);
        commands = std::move(*features.commands);
        for (int i = 0; i < people; ++i) members.push_back(std::make_unique<Member>(host.Address()));
        start = members.front()->Coins();
        host.InjectFaults(seed, 20);
    }

    void Act() {
        Member& one = *members[size_t(random.Next(int(members.size())))];
        Member& other = *members[size_t(random.Next(int(members.size())))];
        const json::object team = Ask(one, "Refresh");
        const json::value* mine = team.if_contains("NewTeam");
        switch (random.Next(12)) {
        case 0:
        case 1:
            return Send(one, "Create",
                        {{"TeamName", fmt::format("Team {}", random.Next(1000))},
                         {"Emblem", "Emblem_01"},
                         {"JoinPolicy", random.Next(2)}});
        case 2:
        case 3:
        case 4: {
            const json::object theirs = Ask(other, "Refresh");
            if (const json::value* found = theirs.if_contains("NewTeam"))
                Send(one, "Join", {{"TeamId", found->at("TeamId")}, {"Level", 5}});
            return;
        }
        case 5: return Send(one, "Leave", {});
        case 6: return Send(one, "KickPlayer", {{"PlayerId", other.client.id}});
        case 7: return Send(one, "Abdicate", {{"PlayerId", other.client.id}});
        case 8:
            for (const json::value& waiting : mine ? mine->at("PendingRequests").as_array() : json::array())
                Send(one, random.Next(4) ? "ApproveInvite" : "IgnoreInvites",
                     {{"PlayerId", waiting.at("PlayerId")}, {"PlayerIds", {waiting.at("PlayerId")}}});
            return;
        case 9: return Send(one, "CreateRequest", {{"RequestType", "CoinRequest"}});
        default: return HelpAndCollect(one, mine);
        }
    }

    /// Ends the network faults and sends all waiting requests.
    void Settle() {
        host.InjectFaults(0, 0);
        for (const auto& member : members)
            for (const DetachedTask& errand : std::exchange(member->unanswered, {})) Do(*member, errand);
    }

    std::string Check() {
        int coins = 0, teams = 0;
        host.Do([&](backend::Service& service) {
            auto& data = service.GetContext().data;
            EXPECT_EQ(data.Find<backend::Id>("SELECT COUNT(*) FROM (SELECT team FROM team_member GROUP BY team HAVING "
                                             "COUNT(*) > ?)",
                                             places),
                      0);
            EXPECT_EQ(
                data.Find<backend::Id>("SELECT COUNT(*) FROM team t WHERE (SELECT COUNT(*) FROM team_member WHERE "
                                       "team = t.id AND role = 2) <> 1"),
                0)
                << "each team has exactly one leader";
            EXPECT_EQ(
                data.Find<backend::Id>("SELECT COUNT(*) FROM (SELECT request FROM help_click GROUP BY request HAVING "
                                       "COUNT(*) > 3 OR SUM(is_claimed) > 1)"),
                0);
            teams = int(*data.Find<backend::Id>("SELECT COUNT(*) FROM team"));
            for (const auto& member : members) {
                for (const std::string& key : data.All<std::string>(
                         "SELECT r.key FROM help_click c JOIN help_request r ON r.id = c.request WHERE c.player = ?",
                         member->client.id))
                    EXPECT_TRUE(member->paid.contains(key)) << "a reward for help was never paid";
            }
        });
        for (const auto& member : members) {
            EXPECT_EQ(member->Coins() - start, member->owed);
            coins += member->owed;
        }
        return fmt::format("{} teams, {} coins for help, verified", teams, coins);
    }

private:
    /// Sends a request, up to three times. Returns an empty object if the service does not answer.
    json::object Ask(Member& member, std::string_view action, json::object body = {}) {
        for (int tries = 0, number = ++requests; tries < 3; ++tries) try {
                return member.client.Repeat("Social/Team/" + std::string(action), body, number);
            } catch (const std::exception&) {
            }
        return {};
    }
    void Send(Member& member, std::string_view action, json::object body) { Ask(member, action, std::move(body)); }

    void HelpAndCollect(Member& member, const json::value* team) {
        if (!team) return;
        for (const json::value& other : team->at("Roster").as_array())
            for (const json::value& request : other.at("OutstandingRequests").as_array()) {
                const std::string key(request.at("UniqueId").as_string());
                const json::array& clickers = request.at("Clickers").as_array();
                const backend::Id owner = request.at("PlayerId").as_int64();
                if (owner != member.client.id) {
                    Do(member, {"ClickRequest", key, owner});
                } else if (clickers.size() == 3) {
                    const auto paid =
                        std::ranges::find_if(clickers, [](const auto& one) { return one.at("Claimed").as_bool(); });
                    const json::value& helper = paid == clickers.end() ? clickers[size_t(random.Next(3))] : *paid;
                    Do(member, {"ClaimRequest", key, helper.at("PlayerId").as_int64()});
                }
            }
    }
    void Do(Member& member, const DetachedTask& errand) {
        const auto answer =
            Ask(member, errand.action, {{"RequestId", errand.request}, {"ClickingPlayer", errand.other}});
        if (answer.empty()) return member.unanswered.push_back(errand);
        if (!backend::FlagOf(answer, "Successful")) return;
        const bool isHelp = errand.action == "ClickRequest";
        if (member.paid.insert(errand.request).second) member.owed += isHelp ? 1 : 3;
        const std::string reward = TextOf(answer, isHelp ? "ClickPayload" : "Payload"),
                          proof = TextOf(answer, "Signature");
        const auto command = isHelp
                                 ? game::CreateRecordRequestClickedCommand(errand.request, reward, errand.other, proof)
                                 : game::CreateRecordRequestClaimedCommand(errand.request, reward, errand.other, proof);
        for (int times = random.Next(2); times >= 0; --times) game::RunCommand(commands, member.player, command);
    }

    Random random;
    backend::ServiceHost host;
    game::CommandTable commands;
    std::vector<std::unique_ptr<Member>> members;
    int start = 0, requests = 1'000'000;
};

const Trial teams("teams", 300, 10'000, [](int seed, int rounds) {
    Village village(seed, 20);
    for (int i = 0; i < rounds; ++i) village.Act();
    village.Settle();
    return village.Check();
});

} // namespace
} // namespace client
