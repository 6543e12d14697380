#include "economy/due_rewards/DueRewards.h"

#include "economy/chest_opened/ChestOpenedDialog.h"
#include "economy/due_rewards/DueRewardsDialog.h"
#include "platform/core/Log.h"
#include "platform/core/ReentrancyGuard.h"

namespace client {

using platform::DetachedTask, platform::Task;

namespace {

struct DueRewardRegistry : platform::Object {
    explicit DueRewardRegistry(platform::Engine&) {}
    std::map<HomePrompt, std::function<std::vector<DueReward>()>> finders;
    bool isOpening = false;
    // Number of ended events at the last call of TakeEndedEventPrompt, by prompt.
    std::map<HomePrompt, std::ptrdiff_t> endedEventCounts;
};

struct ClaimResults {
    std::vector<GrantedReward> rewards;
    std::vector<DueReward> withoutReward; // ended events in which the player won no reward
};

DetachedTask<ClaimResults> ClaimAll(std::vector<DueReward> due, ClaimResults claimed = {}) {
    for (DueReward& reward : due) {
        try {
            auto grants = co_await reward.claim();
            std::string outcome = reward.outcome ? reward.outcome() : "";
            if (!grants.empty())
                claimed.rewards.push_back(
                    {std::move(reward.icon), outcome.empty() ? reward.title : outcome, std::move(grants)});
            else if (!outcome.empty() && reward.openOwnDialog)
                claimed.withoutReward.push_back(std::move(reward));
        } catch (const std::exception& error) { // one failure must not stop the other claims
            logger.Error("{} could not be claimed: {}", reward.title, error.what());
        }
    }
    co_return claimed;
}

Task<bool> ShowSingleReward(GrantedReward reward) {
    const auto booster = std::ranges::find(reward.grants, game::LeagueBoosterGrant, &game::Grant::grant_type);
    const auto leagueBooster = booster == reward.grants.end() ? std::nullopt : std::optional(*booster);
    if (leagueBooster) reward.grants.erase(booster);
    return ChestOpenedDialog::DisplayAsOverlay(std::move(reward.grants), false, std::move(reward.title), leagueBooster);
}

DetachedTask<bool> ShowEndedEvents(std::vector<DueReward> ended) {
    if (ended.size() == 1) co_return co_await ended[0].openOwnDialog();
    if (ended.empty()) co_return false;
    std::vector<GrantedReward> lines;
    for (DueReward& event : ended) lines.push_back({std::move(event.icon), event.outcome(), {}});
    co_return co_await DueRewardsDialog::Display(std::move(lines));
}

DetachedTask<bool> OpenDueRewards(HomePrompt prompt) {
    auto& registry = platform::Engine::Get().Part<DueRewardRegistry>();
    const ReentrancyGuard guard(registry.isOpening);
    if (!guard || registry.finders.at(prompt)().empty()) co_return false;
    std::vector<DueReward> due;
    for (const auto& [other, find] : registry.finders)
        for (DueReward& reward : find()) due.push_back(std::move(reward));
    // Sets aside one reward that has its own dialog. If the claims of all other rewards grant nothing, this dialog can
    // open instead of the list.
    std::vector<DueReward> claimedLast;
    const auto withOwnDialog =
        std::ranges::find_if(due, [](const DueReward& reward) { return bool(reward.openOwnDialog); });
    if (withOwnDialog != due.end()) {
        claimedLast.push_back(std::move(*withOwnDialog));
        due.erase(withOwnDialog);
    }
    ClaimResults claimed = co_await ClaimAll(std::move(due));
    bool isShown = false;
    const bool haveSeveralEventsEnded =
        !claimed.withoutReward.empty() && !claimedLast.empty() && claimedLast[0].outcome;
    if (claimed.rewards.empty() && !claimedLast.empty() && !haveSeveralEventsEnded) {
        isShown = co_await claimedLast[0].openOwnDialog();
    } else {
        claimed = co_await ClaimAll(std::move(claimedLast), std::move(claimed));
        isShown = !claimed.rewards.empty();
        if (claimed.rewards.size() == 1)
            co_await ShowSingleReward(std::move(claimed.rewards[0]));
        else if (isShown)
            co_await DueRewardsDialog::Display(std::move(claimed.rewards));
    }
    co_return co_await ShowEndedEvents(std::move(claimed.withoutReward)) || isShown;
}

Task<bool> OpenDueRewardsOr(HomePrompt prompt, HomePrompter fallback, HomeArrival arrival) {
    co_return co_await OpenDueRewards(prompt) || co_await fallback(arrival);
}

} // namespace

void AddDueRewards(HomePrompt prompt, std::function<std::vector<DueReward>()> find, HomePrompter fallback) {
    auto& finders = platform::Engine::Get().Part<DueRewardRegistry>().finders;
    if (const auto existing = finders.find(prompt); existing != finders.end() && !fallback) {
        existing->second = [findPrevious = std::move(existing->second), find = std::move(find)] {
            auto due = findPrevious();
            std::ranges::move(find(), std::back_inserter(due));
            return due;
        };
        return;
    }
    finders[prompt] = std::move(find);
    HomeEntries::Get().AddPrompt(prompt, [prompt, fallback = std::move(fallback)](HomeArrival arrival) -> Task<bool> {
        return fallback ? OpenDueRewardsOr(prompt, fallback, arrival) : OpenDueRewards(prompt);
    });
}

bool AreRewardsDue() {
    const auto& finders = platform::Engine::Get().Part<DueRewardRegistry>().finders;
    return std::ranges::any_of(finders, [](const auto& finder) { return !finder.second().empty(); });
}

std::optional<HomePrompt> TakeEndedEventPrompt() {
    auto& registry = platform::Engine::Get().Part<DueRewardRegistry>();
    std::optional<HomePrompt> found;
    for (const auto& [prompt, find] : registry.finders) {
        const auto due = find();
        const auto endedCount =
            std::ranges::count_if(due, [](const DueReward& reward) { return bool(reward.outcome); });
        if (endedCount > std::exchange(registry.endedEventCounts[prompt], endedCount) && !found) found = prompt;
    }
    return found;
}

void RegisterDueRewards(Features& features) {
    features.Layout<DueRewardsDialog>(DueRewardsDialog::Layout);
    features.Widget<DueRewardLine>();
}

} // namespace client
