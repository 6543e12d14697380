#include "app/util/TempFolder.h"
#include "content/KnownETs.h"
#include "content/TestTemplates.h"
#include "economy/shop/ShopContents.h"
#include "economy/store/PurchaseCommand.h"
#include "simulation/LocalSimulationManager.h"

#include <benchmark/benchmark.h>

namespace client {

namespace {

/// Returns content with a shop of 100 items on five shelves. Each item has a requirement.
std::shared_ptr<TestTemplates> ContentWithHundredItems() {
    auto templates = std::make_shared<TestTemplates>();
    templates->Add(game::KnownETs::Coins, "e_resource_coin", R"({"resource": {"storage": 1, "maxValue": 100000}})");
    std::string shelves;
    for (int shelf = 0; shelf < 5; ++shelf) {
        std::string items;
        for (int i = 0; i < 20; ++i)
            items += fmt::format(R"({}{{"itemId": "item_{}_{}", "requirements": {{"visible": [{{"requirementType":
                "ResourceRequirement", "checkType": "GreaterThanOrEqualTo", "checkSubjectId": {}, "checkAmount": 0}}]}}}})",
                                 i ? "," : "", shelf, i, game::KnownETs::Coins);
        templates->Add(100 + shelf, fmt::format("e_catalog_{}", shelf),
                       fmt::format(R"({{"shopCatalog": {{"contents": [{}]}}}})", items));
        shelves += fmt::format(R"({}"s{}": {{"dataSources": [{{"static": {{"entityTemplateId": {}}}}}]}})",
                               shelf ? "," : "", shelf, 100 + shelf);
    }
    templates->Add(game::KnownETs::MainShopEtid, "e_shop",
                   fmt::format(R"({{"shop": {{"shelves": {{{}}}}}}})", shelves));
    return templates;
}

} // namespace

static void GetShopViewOfHundredItems(benchmark::State& state) {
    const game::LivePlayer player(ContentWithHundredItems());
    const auto now = platform::UtcClock::now();
    std::size_t items = 0;
    for (auto _ : state) {
        items = 0;
        for (const auto& shelf : game::GetShopView(player, game::KnownETs::MainShopEtid, now))
            items += shelf.Items.size();
    }
    if (items != 100) state.SkipWithError("some products are missing");
}
BENCHMARK(GetShopViewOfHundredItems)->Unit(benchmark::kMicrosecond);

/// Measures a purchase from the store's response until it is saved. The benchmark's argument is the size of the save in
/// kB.
static void Purchase(benchmark::State& state) {
    const TempFolder folder;
    const auto commands = std::make_shared<game::CommandTable>();
    game::AddPurchaseCommands(*commands);
    const auto templates = PackedTemplates();
    const auto simulation = std::make_shared<LocalSimulationManager>(
        commands, templates,
        SaveSettings{folder.Path(), "phrase", "salt", "blob", [] { return platform::UtcClock::now(); }});
    const auto started = simulation->Init(42, "1.2.003", nullptr);
    platform::MainLoop::Get().RunReady();
    auto& counters = *started.Result().PlayerState->record.mutable_counters();
    for (int i = 0; i < state.range(0) * 40; ++i) counters[fmt::format("something_counted_{}", i)] = i;
    const int product =
        templates->GetEntityTemplateByNameThisIsExpensive("e_iap_coin_bundle_01a")->entity_template_id();
    int number = 0;
    for (auto _ : state) {
        const auto answer =
            simulation->EnqueueCommand(game::CreateApplyTrustedPurchaseCommand(product, std::to_string(++number)));
        while (!answer.IsReady()) platform::MainLoop::Get().RunReady();
        if (!answer.Result().successful()) state.SkipWithError("not saved");
        started.Result().PlayerState->record.mutable_flags()->clear();
    }
}
BENCHMARK(Purchase)->Arg(20)->Arg(400)->Unit(benchmark::kMillisecond);

} // namespace client
