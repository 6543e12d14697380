#include "economy/progressive/ProgressiveChain.h"

#include "content/KnownETs.h"
#include "platform/core/Dates.h"
#include "state/Flags.h"
#include "state/Grants.h"
#include "state/Requirements.h"

namespace game {

namespace {

const ProgressiveIapComponent* FindChain(const LivePlayer& player) {
    return FindComponent<ProgressiveIapComponent>(player, KnownETs::FeatureProgressiveIAP);
}

/// Returns `now` or, if the offers have closed during a purchase, the start of the purchase. This way, the purchase
/// still counts.
Time WindowTimeFor(const LivePlayer& player, const ProgressiveIapComponent& chain, Time now) {
    constexpr auto gracePeriod = std::chrono::hours(1);
    const auto purchaseStart = TryGetTimerDateTime(player, ProgressivePurchaseTimer);
    const auto window = GetProgressiveWindow(chain, now);
    const bool isInGracePeriod =
        window && !window->IsOpen && purchaseStart && *purchaseStart <= now && now - *purchaseStart < gracePeriod;
    return isInGracePeriod ? *purchaseStart : now;
}

int ChooseList(const LivePlayer& player, const ProgressiveIapComponent& chain, Time now) {
    for (int i = 0; i < chain.item_lists_size(); ++i)
        if (CheckRequirements(chain.item_lists(i).requirements(), player, now)) return i;
    return 0;
}

} // namespace

std::optional<ProgressiveWindow> GetProgressiveWindow(const ProgressiveIapComponent& chain, Time now) {
    const std::int64_t period = chain.duration() + chain.cooldown();
    if (chain.duration() < 1 || chain.cooldown() < 0) return {};
    const std::int64_t sinceFirstStart = std::int64_t(std::floor(platform::ToUnixTime(now))) - chain.start_timestamp();
    // Adding the period again keeps the result positive for times before the first window.
    const std::int64_t sincePeriodStart = (sinceFirstStart % period + period) % period;
    const bool isOpen = sincePeriodStart < chain.duration();
    return ProgressiveWindow{isOpen,
                             now + std::chrono::seconds((isOpen ? chain.duration() : period) - sincePeriodStart)};
}

std::optional<ProgressiveIapState> GetProgressiveState(const LivePlayer& player, Time now) {
    const auto* chain = FindChain(player);
    if (!chain || !CheckFeature(player, KnownETs::FeatureProgressiveIAP, now)) return {};
    now = WindowTimeFor(player, *chain, now);
    const auto window = GetProgressiveWindow(*chain, now);
    if (!window || !window->IsOpen) return {};
    const auto& savedState = player.record.progressive_iap_state();
    // Continues with the saved state if it belongs to the current window. A state that ends later was saved while the
    // clock was wrong, so it is replaced.
    if (savedState.has_ends_at() && now < ToTime(savedState.ends_at()) &&
        ToTime(savedState.ends_at()) <= window->Next + std::chrono::seconds(1))
        return savedState;
    ProgressiveIapState state;
    state.set_list_index(ChooseList(player, *chain, now));
    *state.mutable_ends_at() = ToTimestamp(window->Next);
    return state;
}

std::vector<const ProgressiveIapItem*> GetNextProgressiveItems(const LivePlayer& player, Time now) {
    std::vector<const ProgressiveIapItem*> next;
    const auto state = GetProgressiveState(player, now);
    const auto* chain = FindChain(player);
    if (!state || state->list_index() < 0 || state->list_index() >= chain->item_lists_size()) return next;
    const auto& items = chain->item_lists(state->list_index()).items();
    for (int i = std::max(state->index(), 0); i < items.size(); ++i) next.push_back(&items[i]);
    return next;
}

PlayerCommand CreateClaimNextProgressiveIapRewardsCommand() { return Command(ClaimNextProgressiveIapRewardsCommand()); }

PlayerCommandResult ExecuteCommand(const ClaimNextProgressiveIapRewardsCommand&, CommandScope& scope) {
    const auto next = GetNextProgressiveItems(scope.player, scope.now);
    if (next.empty()) return OkResult();
    ProgressiveIapState state = *GetProgressiveState(scope.player, scope.now);
    state.set_index(state.index() + 1);
    *scope.player.record.mutable_progressive_iap_state() = state;
    GrantResult grantResult;
    if (!next[0]->iap_etid())
        grantResult = ProcessGrants(scope.player, next[0]->rewards(), scope.now,
                                    scope.CreateContext(GrantContextType::ProgressiveIAP));
    scope.player.Raise(ClaimedNextProgressiveIapRewardsModelEvent());
    return OkResult(grantResult.ToCommandResult());
}

void AddProgressiveCommands(CommandTable& commands) { commands.Add<ClaimNextProgressiveIapRewardsCommand>(); }

} // namespace game
