// Measures by how much each table of the service's database grows for one player who plays every evening.
#include "bench/service/ServiceLoad.h"

#include "backend/Community.h"
#include "backend/ServiceHost.h"

namespace backend {

namespace {

/// The numbers of matches are per player and evening.
constexpr int playerCount = 12, eveningCount = 60, turnsPerMatch = 10, matchesAgainstBots = 4, matchesAgainstPeople = 9;

/// Returns a text that is as long as the stored board of a real match after this number of turns.
std::string BoardAfter(int turn) {
    json::array history(std::size_t(turn), json::object{{"playerId", "1"}, {"letters", std::string(900, 'x')}});
    return json::serialize(
        json::value(json::serialize(json::object{{"history", std::move(history)}, {"hints", std::string(4000, 'x')}})));
}

class Evenings {
public:
    Evenings() : host({.community = ReadCommunity(CommunityFolder())}) {
        for (int i = 0; i < playerCount; ++i) players.emplace_back(host.Address()).SignIn();
    }

    void Play() {
        ReadTableSizes(sizesBefore);
        for (int evening = 0; evening < eveningCount; ++evening) {
            host.Do([](Service& service) {
                ServiceContext::SetTestDate(ServiceContext::DeviceNow() + day);
                service.RunBots();
                // The service runs its maintenance once a second; 1000 calls stand for the 86,400 of a real day.
                for (int second = 0; second < 1000; ++second) service.RunMaintenance();
            });
            for (ServiceClient& player : players) player.SignIn("Identity/Login", player.deviceKey);
            PlayEvening();
            for (ServiceClient& player : players) Save(player, evening);
        }
        ReadTableSizes(sizesAfter);
    }

    void Print() const {
        double total = 0;
        std::vector<std::pair<double, std::string>> parts;
        for (const auto& [table, bytes] : sizesAfter) {
            const auto sizeBefore = sizesBefore.find(table);
            const double growth =
                double(bytes - (sizeBefore == sizesBefore.end() ? 0 : sizeBefore->second)) / playerCount / 1e6;
            total += growth;
            parts.emplace_back(growth, table);
        }
        std::ranges::sort(parts, std::greater());
        fmt::print("after {} evenings of {} matches, the data per player take {:.2f} MB:", eveningCount,
                   matchesAgainstBots + matchesAgainstPeople, total);
        for (const auto& [growth, table] : parts)
            if (growth >= .01) fmt::print(" {} {:.2f}", table, growth);
        fmt::print("\n");
    }

private:
    void PlayEvening() {
        for (ServiceClient& player : players)
            for (int i = 0; i < matchesAgainstBots; ++i) PlayMatch(player, nullptr);
        // In each round, every player has a new opponent.
        for (int round = 1; round <= matchesAgainstPeople; ++round)
            for (int i = 0; i < playerCount / 2; ++i) {
                const int firstIndex = i ? (round + i) % (playerCount - 1) : playerCount - 1;
                PlayMatch(players[std::size_t(firstIndex)],
                          &players[std::size_t((round - i + playerCount - 1) % (playerCount - 1))]);
            }
    }

    void PlayMatch(ServiceClient& player, ServiceClient* other) {
        json::object request{{"QueueName", "Default"}, {"Format", "Default"}, {"IsBotMatch", !other}};
        if (other) request["OpponentPlayerId"] = other->id;
        const json::object created =
            player.Ask(other ? "Social/Match/CreateCustomMatch" : "Social/Match/FindMatch", request);
        const std::string match = TextOf(created.at("NewMatch").as_object(), "UniqueId");
        player.Ask("Social/Match/StartMatch",
                   {{"MatchId", match}, {"StoreGameStateOnMatch", true}, {"SerializedGameState", BoardAfter(0)}});
        for (int turn = 1; turn <= turnsPerMatch; ++turn) {
            const bool isOpponentsTurn = turn % 2 == 0, isLast = turn == turnsPerMatch;
            json::object body{{"MatchId", match},
                              {"SerializedGameState", BoardAfter(turn)},
                              {"TurnDescription", "scored 28 points"},
                              {"IsBotTurn", isOpponentsTurn && !other},
                              {"BotTurnData", isOpponentsTurn || other ? "" : BoardAfter(turn + 1)},
                              {"ExpiryMessages", json::array(5, {{"Delay", 43'200},
                                                                 {"Copy", "It's your turn. Don't let it slip away!"},
                                                                 {"Title", "Your turn!"}})},
                              {"CompleteDescription", "Mystery player won, 203 to 75"},
                              {"WinningPlayer", player.id}};
            ServiceClient& activePlayer = isOpponentsTurn && other ? *other : player;
            const json::object answer =
                activePlayer.Ask(isLast ? "Social/Match/CompleteMatch" : "Social/Match/PassTurn", body);
            if (NumberOf(answer.at("NewMatch").as_object(), "TurnCount") != turn)
                throw std::runtime_error("a turn was not counted");
        }
        for (ServiceClient* participant : {&player, other}) {
            if (!participant) continue;
            participant->Ask("Social/Match/NoteSeenEnds", {{"SeenEnds", json::array{json::value(match)}}});
            for (int i = 0; i < 5; ++i)
                participant->Ask("Social/League/IncrementScore", {{"Amount", 5}, {"AdToken", NewKey()}});
        }
    }

    /// Uploads the save and its daily copy. Both get larger with each evening.
    void Save(ServiceClient& player, int evening) {
        json::array urlRequests;
        for (const std::string& name :
             {std::string("PlayerState-11"), fmt::format("PlayerState-11-Archive-{}", evening)})
            urlRequests.push_back(
                {{"BlobName", "GameSave"}, {"BlobId", name}, {"Action", "Post"}, {"UrlRequestId", name}});
        const json::object urls = player.Ask("Storage/GenerateSignedUrl", {{"RequestedUrls", std::move(urlRequests)}});
        const std::string save = RandomBytes(std::size_t(140'000 + 10'500 * evening));
        for (const auto& [key, url] : urls.at("Urls").as_object()) {
            const std::string address(url.at("FullUrl").as_string());
            if (player.Send("PUT", address.substr(address.find("/Blob/")), save).status != 200)
                throw std::runtime_error("a save was rejected");
        }
    }

    void ReadTableSizes(std::map<std::string, Int>& sizes) {
        host.Do([&](Service& service) {
            for (const auto& [table, bytes] : service.GetContext().data.All<std::string, Int>(
                     "SELECT m.tbl_name, SUM(s.pgsize) FROM dbstat s JOIN sqlite_schema m ON m.name = s.name "
                     "WHERE s.aggregate = 1 GROUP BY 1"))
                sizes[table] = bytes;
        });
    }

    ServiceHost host;
    std::deque<ServiceClient> players;
    std::map<std::string, Int> sizesBefore, sizesAfter;
};

} // namespace

void MeasureEvenings(Process&) {
    Evenings played;
    played.Play();
    played.Print();
}

} // namespace backend
