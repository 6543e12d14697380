#include "economy/due_rewards/DueRewards.h"

#include "economy/chest_opened/ChestOpenedDialog.h"
#include "economy/due_rewards/DueRewardsDialog.h"
#include "platform/core/Log.h"
#include "platform/core/ReentrancyGuard.h"

namespace client {

using platform::Errand, platform::Task;

namespace {

struct Sources : platform::Object {
    explicit Sources(platform::Engine&) {}
    std::map<HomePrompt, std::function<std::vector<DueReward>()>> all;
    bool isOpening = false;
    std::map<HomePrompt, std::ptrdiff_t> known; // number of ended events at the last FindNewEnding
};

struct Claimed {
    std::vector<GivenReward> given;
    std::vector<DueReward> withoutReward; // ended events that brought no reward
};

Errand<Claimed> ClaimAll(std::vector<DueReward> due, Claimed claimed = {}) {
    for (DueReward& reward : due) {
        try {
            auto grants = co_await reward.claim();
            std::string outcome = reward.outcome ? reward.outcome() : "";
            if (!grants.empty())
                claimed.given.push_back(
                    {std::move(reward.icon), outcome.empty() ? reward.title : outcome, std::move(grants)});
            else if (!outcome.empty() && reward.openAlone)
                claimed.withoutReward.push_back(std::move(reward));
        } catch (const std::exception& error) { // continues with the other rewards
            logger.Error("{} could not be claimed: {}", reward.title, error.what());
        }
    }
    co_return claimed;
}

Task<bool> ShowAlone(GivenReward given) {
    const auto booster = std::ranges::find(given.grants, game::LeagueBoosterGrant, &game::Grant::grant_type);
    const auto apart = booster == given.grants.end() ? std::nullopt : std::optional(*booster);
    if (apart) given.grants.erase(booster);
    return ChestOpenedDialog::DisplayAsOverlay(std::move(given.grants), false, std::move(given.title), apart);
}

/// Shows the results of events that brought no reward. A single event opens its own dialog, which shows more.
Errand<bool> ShowEndings(std::vector<DueReward> ended) {
    if (ended.size() == 1) co_return co_await ended[0].openAlone();
    if (ended.empty()) co_return false;
    std::vector<GivenReward> lines;
    for (DueReward& one : ended) lines.push_back({std::move(one.icon), one.outcome(), {}});
    co_return co_await DueRewardsDialog::Display(std::move(lines));
}

Errand<bool> OpenAll(HomePrompt place) {
    auto& sources = platform::Engine::Get().Part<Sources>();
    const ReentrancyGuard guard(sources.isOpening);
    if (!guard || sources.all.at(place)().empty()) co_return false;
    std::vector<DueReward> due;
    for (const auto& [other, find] : sources.all)
        for (DueReward& reward : find()) due.push_back(std::move(reward));
    // Claims the first reward with its own dialog last: if the others fail, that dialog opens instead of the list.
    std::vector<DueReward> first;
    const auto own = std::ranges::find_if(due, [](const DueReward& reward) { return bool(reward.openAlone); });
    if (own != due.end()) {
        first.push_back(std::move(*own));
        due.erase(own);
    }
    Claimed claimed = co_await ClaimAll(std::move(due));
    bool isShown = false;
    const bool isOneOfSeveralEndings = !claimed.withoutReward.empty() && !first.empty() && first[0].outcome;
    if (claimed.given.empty() && !first.empty() && !isOneOfSeveralEndings) {
        isShown = co_await first[0].openAlone();
    } else {
        claimed = co_await ClaimAll(std::move(first), std::move(claimed));
        isShown = !claimed.given.empty();
        if (claimed.given.size() == 1)
            co_await ShowAlone(std::move(claimed.given[0]));
        else if (isShown)
            co_await DueRewardsDialog::Display(std::move(claimed.given));
    }
    co_return co_await ShowEndings(std::move(claimed.withoutReward)) || isShown;
}

Task<bool> OpenAllOr(HomePrompt place, HomePrompter otherwise, HomeArrival arrival) {
    co_return co_await OpenAll(place) || co_await otherwise(arrival);
}

} // namespace

void AddDueRewards(HomePrompt place, std::function<std::vector<DueReward>()> find, HomePrompter otherwise) {
    auto& sources = platform::Engine::Get().Part<Sources>().all;
    if (const auto known = sources.find(place); known != sources.end() && !otherwise) {
        known->second = [before = std::move(known->second), find = std::move(find)] {
            auto due = before();
            std::ranges::move(find(), std::back_inserter(due));
            return due;
        };
        return;
    }
    sources[place] = std::move(find);
    HomeEntries::Get().Prompt(place, [place, otherwise = std::move(otherwise)](HomeArrival arrival) -> Task<bool> {
        return otherwise ? OpenAllOr(place, otherwise, arrival) : OpenAll(place);
    });
}

bool AreRewardsDue() {
    const auto& sources = platform::Engine::Get().Part<Sources>().all;
    return std::ranges::any_of(sources, [](const auto& source) { return !source.second().empty(); });
}

std::optional<HomePrompt> FindNewEnding() {
    auto& sources = platform::Engine::Get().Part<Sources>();
    std::optional<HomePrompt> found;
    for (const auto& [place, find] : sources.all) {
        const auto due = find();
        const auto ended = std::ranges::count_if(due, [](const DueReward& reward) { return bool(reward.outcome); });
        if (ended > std::exchange(sources.known[place], ended) && !found) found = place;
    }
    return found;
}

void RegisterDueRewards(Features& features) {
    features.Layout<DueRewardsDialog>(DueRewardsDialog::Layout);
    features.Widget<DueRewardLine>();
}

} // namespace client
