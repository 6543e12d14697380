#include "economy/due_rewards/DueRewards.h"

#include "economy/chest_opened/ChestOpenedDialog.h"
#include "economy/due_rewards/DueRewardsDialog.h"
#include "platform/core/Log.h"
#include "ui/Payment.h"

namespace client {

using platform::Errand, platform::Task;

namespace {

const platform::Log logger("client.DueRewards");

struct Sources : platform::Object {
    explicit Sources(platform::Engine&) {}
    std::map<HomePrompt, std::function<std::vector<DueReward>()>> all;
    bool isOpening = false;
};

Errand<std::vector<GivenReward>> ClaimAll(std::vector<DueReward> due) {
    std::vector<GivenReward> given;
    for (DueReward& reward : due) {
        try {
            if (auto grants = co_await reward.claim(); !grants.empty())
                given.push_back({std::move(reward.icon), std::move(reward.title), std::move(grants)});
        } catch (const std::exception& error) { // the others come all the same
            logger.Error("{} could not be claimed: {}", reward.title, error.what());
        }
    }
    co_return given;
}

Task<bool> ShowAlone(GivenReward given) {
    const auto booster = std::ranges::find(given.grants, game::LeagueBoosterGrant, &game::Grant::grant_type);
    const auto apart = booster == given.grants.end() ? std::nullopt : std::optional(*booster);
    if (apart) given.grants.erase(booster);
    return ChestOpenedDialog::DisplayAsOverlay(std::move(given.grants), false, std::move(given.title), apart);
}

Errand<bool> OpenAll(HomePrompt place) {
    auto& sources = platform::Engine::Get().Part<Sources>();
    const BusyScope busy(sources.isOpening);
    if (!busy || sources.all.at(place)().empty()) co_return false;
    std::vector<DueReward> due;
    for (const auto& [other, find] : sources.all)
        for (DueReward& reward : find()) due.push_back(std::move(reward));
    // The first with a dialog of its own is claimed last: it may be all there is, when the others cannot be had now.
    std::vector<DueReward> first;
    const auto own = std::ranges::find_if(due, [](const DueReward& reward) { return bool(reward.openAlone); });
    if (own != due.end()) {
        first.push_back(std::move(*own));
        due.erase(own);
    }
    std::vector<GivenReward> others = co_await ClaimAll(std::move(due));
    if (others.empty() && !first.empty()) co_return co_await first[0].openAlone();
    std::vector<GivenReward> given = co_await ClaimAll(std::move(first));
    std::ranges::move(others, std::back_inserter(given));
    if (given.empty()) co_return false;
    if (given.size() == 1)
        co_await ShowAlone(std::move(given[0]));
    else
        co_await DueRewardsDialog::Display(std::move(given));
    co_return true;
}

} // namespace

void AddDueRewards(HomePrompt place, std::function<std::vector<DueReward>()> find) {
    platform::Engine::Get().Part<Sources>().all[place] = std::move(find);
    HomeEntries::Get().Prompt(place, [place](HomeArrival) -> Task<bool> { return OpenAll(place); });
}

bool AreRewardsDue() {
    const auto& sources = platform::Engine::Get().Part<Sources>().all;
    return std::ranges::any_of(sources, [](const auto& source) { return !source.second().empty(); });
}

void RegisterDueRewards(Features& features) {
    features.Layout<DueRewardsDialog>(DueRewardsDialog::Layout);
    features.Widget<DueRewardLine>();
}

} // namespace client
