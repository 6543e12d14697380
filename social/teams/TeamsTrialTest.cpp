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

constexpr int maxMembers = 6;

backend::Settings CreateServiceSettings() {
    backend::Settings settings = SettingsWithCommunity(TestServiceSettings());
    json::object& rules = settings.community["TeamConfiguration"].as_object();
    rules["MaxGuildSizeDefault"] = maxMembers; // a low limit, so that teams are often full
    json::object& limits = rules["TeamRequestConfiguration"].at("CoinRequest").as_object();
    limits["ReceiverLimitCount"] = limits["ClickerLimitCount"] = 1000;
    return settings;
}

/// A request to help a member, or to claim the coins for a member's help. It is repeated until the service answers.
struct PendingHelpRequest {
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
    std::vector<PendingHelpRequest> pendingRequests;
    std::set<std::string> paid; // the requests whose reward the service has confirmed
    int expectedCoins = 0;

    int Coins() const { return game::GetCoins(player, platform::Time{}); }
};

class TeamsSimulation {
public:
    TeamsSimulation(int seed, int playerCount) : random(seed), host(CreateServiceSettings()) {
        EXPECT_TRUE(Environment::Load()); // loads the key with which the service signs rewards
        Features features;
        RegisterHelpRewards(features);
        commands = std::move(*features.commands);
        for (int i = 0; i < playerCount; ++i) members.push_back(std::make_unique<Member>(host.Address()));
        initialCoins = members.front()->Coins();
        host.InjectFaults(seed, 20);
    }

    void DoRandomAction() {
        Member& actor = *members[size_t(random.Next(int(members.size())))];
        Member& other = *members[size_t(random.Next(int(members.size())))];
        const json::object team = SendWithRetries(actor, "Refresh");
        const json::value* mine = team.if_contains("NewTeam");
        switch (random.Next(12)) {
        case 0:
        case 1:
            return Send(actor, "Create",
                        {{"TeamName", fmt::format("Team {}", random.Next(1000))},
                         {"Emblem", "Emblem_01"},
                         {"JoinPolicy", random.Next(2)}});
        case 2:
        case 3:
        case 4: {
            const json::object theirs = SendWithRetries(other, "Refresh");
            if (const json::value* found = theirs.if_contains("NewTeam"))
                Send(actor, "Join", {{"TeamId", found->at("TeamId")}, {"Level", 5}});
            return;
        }
        case 5: return Send(actor, "Leave", {});
        case 6: return Send(actor, "KickPlayer", {{"PlayerId", other.client.id}});
        case 7: return Send(actor, "Abdicate", {{"PlayerId", other.client.id}});
        case 8:
            for (const json::value& waiting : mine ? mine->at("PendingRequests").as_array() : json::array())
                Send(actor, random.Next(4) ? "ApproveInvite" : "IgnoreInvites",
                     {{"PlayerId", waiting.at("PlayerId")}, {"PlayerIds", {waiting.at("PlayerId")}}});
            return;
        case 9: return Send(actor, "CreateRequest", {{"RequestType", "CoinRequest"}});
        default: return HelpAndCollect(actor, mine);
        }
    }

    /// Ends the network faults and sends all waiting requests.
    void SendPendingRequests() {
        host.InjectFaults(0, 0);
        for (const auto& member : members)
            for (const PendingHelpRequest& helpRequest : std::exchange(member->pendingRequests, {}))
                SendHelpRequest(*member, helpRequest);
    }

    std::string CheckResults() {
        int coins = 0, teams = 0;
        host.Do([&](backend::Service& service) {
            auto& data = service.GetContext().data;
            EXPECT_EQ(data.Find<backend::Id>("SELECT COUNT(*) FROM (SELECT team FROM team_member GROUP BY team HAVING "
                                             "COUNT(*) > ?)",
                                             maxMembers),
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
            EXPECT_EQ(member->Coins() - initialCoins, member->expectedCoins);
            coins += member->expectedCoins;
        }
        return fmt::format("{} teams, {} coins for help, verified", teams, coins);
    }

private:
    /// Sends a request, up to three times. Returns an empty object if the service does not answer.
    json::object SendWithRetries(Member& member, std::string_view action, json::object body = {}) {
        for (int tries = 0, number = ++requestCount; tries < 3; ++tries) try {
                return member.client.Repeat("Social/Team/" + std::string(action), body, number);
            } catch (const std::exception&) {
            }
        return {};
    }
    void Send(Member& member, std::string_view action, json::object body) {
        SendWithRetries(member, action, std::move(body));
    }

    void HelpAndCollect(Member& member, const json::value* team) {
        if (!team) return;
        for (const json::value& other : team->at("Roster").as_array())
            for (const json::value& request : other.at("OutstandingRequests").as_array()) {
                const std::string key(request.at("UniqueId").as_string());
                const json::array& clickers = request.at("Clickers").as_array();
                const backend::Id owner = request.at("PlayerId").as_int64();
                if (owner != member.client.id) {
                    SendHelpRequest(member, {"ClickRequest", key, owner});
                } else if (clickers.size() == 3) {
                    const auto claimedClicker =
                        std::ranges::find_if(clickers, [](const auto& one) { return one.at("Claimed").as_bool(); });
                    const json::value& helper =
                        claimedClicker == clickers.end() ? clickers[size_t(random.Next(3))] : *claimedClicker;
                    SendHelpRequest(member, {"ClaimRequest", key, helper.at("PlayerId").as_int64()});
                }
            }
    }
    void SendHelpRequest(Member& member, const PendingHelpRequest& helpRequest) {
        const auto response = SendWithRetries(
            member, helpRequest.action, {{"RequestId", helpRequest.request}, {"ClickingPlayer", helpRequest.other}});
        if (response.empty()) return member.pendingRequests.push_back(helpRequest);
        if (!backend::FlagOf(response, "Successful")) return;
        const bool isHelp = helpRequest.action == "ClickRequest";
        if (member.paid.insert(helpRequest.request).second) member.expectedCoins += isHelp ? 1 : 3;
        const std::string reward = TextOf(response, isHelp ? "ClickPayload" : "Payload"),
                          proof = TextOf(response, "Signature");
        const auto command =
            isHelp ? game::CreateRecordRequestClickedCommand(helpRequest.request, reward, helpRequest.other, proof)
                   : game::CreateRecordRequestClaimedCommand(helpRequest.request, reward, helpRequest.other, proof);
        for (int times = random.Next(2); times >= 0; --times) game::RunCommand(commands, member.player, command);
    }

    Random random;
    backend::ServiceHost host;
    game::CommandTable commands;
    std::vector<std::unique_ptr<Member>> members;
    int initialCoins = 0, requestCount = 1'000'000;
};

const Trial teams("teams", 300, 10'000, [](int seed, int rounds) {
    TeamsSimulation simulation(seed, 20);
    for (int i = 0; i < rounds; ++i) simulation.DoRandomAction();
    simulation.SendPendingRequests();
    return simulation.CheckResults();
});

} // namespace
} // namespace client
