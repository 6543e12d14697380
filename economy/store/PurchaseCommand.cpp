#include "economy/store/PurchaseCommand.h"

#include "content/KnownETs.h"
#include "state/AdRevenue.h"
#include "state/Grants.h"
#include "state/Purchases.h"
#include "state/Requirements.h"
#include "state/SubscriberRewards.h"
#include "state/TrustedGains.h"

namespace game {

PlayerCommand CreateApplyTrustedPurchaseCommand(int etid, std::string transactionId,
                                                const std::vector<Grant>& overrideGrants) {
    ApplyTrustedPurchaseCommand payload;
    payload.set_entity_template_id(etid);
    payload.set_transaction_id(std::move(transactionId));
    payload.mutable_override_grants()->Assign(overrideGrants.begin(), overrideGrants.end());
    return Command(std::move(payload));
}

namespace {

bool IsAmong(const GrantList& grants, const Grant& grant) {
    return std::ranges::any_of(
        grants, [sought = grant.SerializeAsString()](const Grant& one) { return one.SerializeAsString() == sought; });
}

/// What comes with a purchase only under a condition, such as the bonus of the first pack, was promised to him when he
/// paid. It stays his also in a game of his that has had one: among the chosen grants it has its condition still.
GrantList TakeWhatWasPromised(const ApplyTrustedPurchaseCommand& command, const IAPComponent& product,
                              CommandScope& scope) {
    GrantList grants = product.grants();
    PlayerCommand noted = scope.command;
    for (Grant& grant : grants) {
        if (grant.requirements().empty()) continue;
        if (IsAmong(command.override_grants(), grant))
            grant.clear_requirements();
        else if (CheckRequirements(grant.requirements(), scope.player, scope.now))
            *noted.mutable_apply_trusted_purchase_command()->add_override_grants() = grant;
    }
    NoteGain(scope.player.record, noted);
    return grants;
}

} // namespace

PlayerCommandResult ExecuteCommand(const ApplyTrustedPurchaseCommand& command, CommandScope& scope) {
    LivePlayer& player = scope.player;
    const int etid = command.entity_template_id();
    if (!player.Templates().GetEntityTemplateById(etid))
        return ErrorResult(fmt::format("Failed to find a purchase to apply {}", etid));
    const auto* product = FindComponent<IAPComponent>(player, etid);
    if (!product) return ErrorResult(fmt::format("Provided ET had no IAP {}", etid));
    if (!command.transaction_id().empty()) {
        auto& flags = *player.record.mutable_flags();
        for (auto flag = flags.begin(); flag != flags.end();)
            flag = flag->first.starts_with(PurchaseFlagPrefix) && !flag->second ? flags.erase(flag) : std::next(flag);
        if (std::exchange(flags[PurchaseFlagPrefix + command.transaction_id()], 1)) return OkResult();
    }

    const GrantContext why = scope.Because(GrantContextType::IAP);
    GrantResult given = ProcessGrants(player, TakeWhatWasPromised(command, *product, scope), scope.now, why);
    for (const Grant& grant : given.AllGrants)
        if (grant.grant_subject_id() == KnownETs::ResourceGems)
            player.record.set_gems_purchased(player.record.gems_purchased() + grant.grant_amount());
    for (const Grant& grant : command.override_grants())
        if (grant.requirements().empty()) ProcessGrant(player, grant, scope.now, why, given);
    if (product->subscription_duration_days() > 0) {
        TrackSubscriptionPurchase(player, etid);
        KeepAdFreeTime(player, scope.now);
        // Each sign-up starts the rewards; a renewal must not bring one before its time.
        const bool isSignUp = player.record.mutable_flags()->erase(SubscriptionBegins) > 0;
        if (isSignUp || !player.record.has_subscriber_rewards()) SetSubscriberRewardClaimableOnDate(player, scope.now);
    } else {
        TrackPurchase(player, etid, command.transaction_id());
    }
    ConsumablePurchasedModelEvent event;
    event.set_entity_template_id(etid);
    player.Raise(std::move(event));
    return OkResult(given.ToCommandResult());
}

void AddPurchaseCommands(CommandTable& commands) {
    commands.Add<ApplyTrustedPurchaseCommand>(CommandMark::UrgentAndServerOnly);
    NameGain<ApplyTrustedPurchaseCommand>([](const auto& bought) { return bought.transaction_id(); });
}

} // namespace game
