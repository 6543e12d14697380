#include "content/TestTemplates.h"
#include "rewarded/play/RewardedCatalog.h"
#include "rewarded/play/RewardedUser.h"
#include "state/LivePlayer.h"

#include <benchmark/benchmark.h>

namespace client {

/// Measures parsing a response with 50 games of partners and 500 offers.
static void ParseFiveHundredOffers(benchmark::State& state) {
    const std::string requirements =
        R"({"Visible":[{"requirementType":"TurnsCompletedRequirement","checkType":"GreaterThanOrEqualTo","checkAmount":3}]})";
    json::array apps;
    json::object progress;
    for (int app = 1; app <= 50; ++app) {
        json::array offers;
        json::object seenOffers;
        for (int i = 0; i < 10; ++i) {
            offers.push_back({{"OfferId", app * 100 + i},
                              {"Description", fmt::format("Reach level {}", 5 * (i + 1))},
                              {"GrantAmount", 500},
                              {"DurationSeconds", 86'400},
                              {"Requirements", requirements}});
            seenOffers[std::to_string(app * 100 + i)] = json::object{{"OfferedOn", 1'790'000'000}};
        }
        apps.push_back({{"AppId", app},
                        {"AppDisplayName", fmt::format("Game {}", app)},
                        {"IOSBundleName", "a"},
                        {"AndroidBundleName", "a"},
                        {"Offers", std::move(offers)}});
        progress[std::to_string(app)] = json::object{{"ExtendedOffers", std::move(seenOffers)}};
    }
    const std::string text = json::serialize(
        json::object{{"AllApps", std::move(apps)}, {"Me", json::object{{"ProgressionState", std::move(progress)}}}});
    const game::LivePlayer player(PackedTemplates());
    std::size_t read = 0;
    for (auto _ : state) {
        const auto answer = ParseJsonObject(text);
        const auto catalog = ParseRewardedCatalog(answer->at("AllApps").as_array(), &player);
        const auto user = RewardedUser::Parse(answer->at("Me").as_object());
        read = catalog.size() + user.ProgressionByApp.size();
    }
    if (read != 100) state.SkipWithError("some offers are missing");
}
BENCHMARK(ParseFiveHundredOffers)->Unit(benchmark::kMillisecond);

} // namespace client
