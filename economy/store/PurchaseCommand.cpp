#include "economy/store/PurchaseCommand.h"

#include "content/KnownETs.h"
#include "cosmetics/CosmeticUnlock.h"
#include "state/AdRevenue.h"
#include "state/Grants.h"
#include "state/Purchases.h"
#include "state/Requirements.h"
#include "state/SubscriberRewards.h"
#include "state/TrustedGains.h"

namespace game {

namespace {

SoldProduct DescribeProduct(const LivePlayer& player, int etid, Time now) {
    SoldProduct sold;
    sold.set_product_etid(etid);
    const auto* product = FindComponent<IAPComponent>(player, etid);
    if (!product) return sold;
    const auto resolvedGrants = ResolveGrants(player, product->grants(), now);
    sold.mutable_grants()->Assign(resolvedGrants.begin(), resolvedGrants.end());
    sold.set_begins_subscription(product->subscription_duration_days() > 0 && !IsSubscriptionActive());
    sold.set_subscriber_rewards_variant(OfferedSubscriberRewardsVariant(player));
    return sold;
}

} // namespace

SoldProduct DescribeSale(const LivePlayer& player, int productEtid, Time now) {
    SoldProduct sold = DescribeProduct(player, productEtid, now);
    *sold.mutable_game_begun_on() = player.record.install_date();
    if (const auto filled =
            FindPlayerFilledContents ? FindPlayerFilledContents(player, productEtid, now) : std::nullopt)
        *sold.add_grants() = *filled;
    return sold;
}

PlayerCommand CreateApplyTrustedPurchaseCommand(SoldProduct sold, std::string transactionId) {
    ApplyTrustedPurchaseCommand payload;
    payload.set_entity_template_id(sold.product_etid());
    payload.set_transaction_id(std::move(transactionId));
    *payload.mutable_sold() = std::move(sold);
    return Command(std::move(payload));
}

PlayerCommand CreateApplyTrustedPurchaseCommand(int etid, std::string transactionId) {
    ApplyTrustedPurchaseCommand payload;
    payload.set_entity_template_id(etid);
    payload.set_transaction_id(std::move(transactionId));
    return Command(std::move(payload));
}

namespace {

/// Adds the product's current contents to a purchase that an older version recorded without them. Removes recorded
/// bonuses that these contents already include.
ApplyTrustedPurchaseCommand WithCurrentContents(ApplyTrustedPurchaseCommand command, const CommandScope& scope) {
    *command.mutable_sold() = DescribeProduct(scope.player, command.entity_template_id(), scope.now);
    const GrantList recordedGrants = command.override_grants();
    command.clear_override_grants();
    for (const Grant& grant : recordedGrants) {
        if (!grant.requirements().empty() && CheckRequirements(grant.requirements(), scope.player, scope.now)) continue;
        *command.add_override_grants() = grant;
        command.mutable_override_grants()->rbegin()->clear_requirements();
    }
    return command;
}

/// If the player already owns the cosmetic, removes its id from the grant. The grant then gives another cosmetic.
Grant ReplaceIfOwned(const Player& player, Grant grant) {
    const auto kind = grant.grant_type() == CollectionTileGrant     ? CosmeticType_Tile
                      : grant.grant_type() == CollectionAvatarGrant ? CosmeticType_Avatar
                                                                    : CosmeticType_Unset;
    if (kind != CosmeticType_Unset && OwnsCosmetic(player, kind, grant.grant_subject_id()))
        grant.clear_grant_subject_id();
    return grant;
}

void BeginSubscription(LivePlayer& player, int etid, const SoldProduct& sold, Time now) {
    TrackSubscriptionPurchase(player, etid);
    StoreAdFreeTime(player, now);
    // A renewal must not restart the cycle of subscriber rewards, because the next reward would then come too early.
    if (sold.begins_subscription() || !player.record.has_subscriber_rewards())
        SetSubscriberRewardClaimableOnDate(player, now, sold.subscriber_rewards_variant());
}

} // namespace

PlayerCommandResult ExecuteCommand(const ApplyTrustedPurchaseCommand& command, CommandScope& scope) {
    LivePlayer& player = scope.player;
    const int etid = command.entity_template_id();
    const auto* product = FindComponent<IAPComponent>(player, etid);
    if (!product && !command.has_sold())
        return ErrorResult(player.Templates().GetEntityTemplateById(etid)
                               ? fmt::format("Provided ET had no IAP {}", etid)
                               : fmt::format("Failed to find a purchase to apply {}", etid));
    // Grants nothing if the purchase was granted before, since a store may send its receipt again.
    if (HasGained(player.record, scope.command)) return OkResult();

    const ApplyTrustedPurchaseCommand purchase = command.has_sold() ? command : WithCurrentContents(command, scope);
    const SoldProduct& sold = purchase.sold();
    PlayerCommand gainCommand = scope.command;
    *gainCommand.mutable_apply_trusted_purchase_command() = purchase;
    RecordGain(player.record, gainCommand);

    const GrantContext context = scope.CreateContext(GrantContextType::IAP);
    GrantResult grantResult;
    for (const Grant& grant : sold.grants())
        ProcessGrant(player, ReplaceIfOwned(player.record, grant), scope.now, context, grantResult);
    for (const Grant& grant : grantResult.AllGrants)
        if (grant.grant_subject_id() == KnownETs::ResourceGems)
            player.record.set_gems_purchased(player.record.gems_purchased() + grant.grant_amount());
    for (const Grant& grant : purchase.override_grants()) ProcessGrant(player, grant, scope.now, context, grantResult);
    if (!product) return OkResult(grantResult.ToCommandResult()); // the content no longer contains the product
    if (product->subscription_duration_days() > 0)
        BeginSubscription(player, etid, sold, scope.now);
    else
        TrackPurchase(player, etid, command.transaction_id());
    ConsumablePurchasedModelEvent event;
    event.set_entity_template_id(etid);
    *event.mutable_grants() = sold.grants();
    event.set_was_paid_in_this_game(ToTime(sold.game_begun_on()) == ToTime(player.record.install_date()));
    player.Raise(std::move(event));
    return OkResult(grantResult.ToCommandResult());
}

void AddPurchaseCommands(CommandTable& commands) {
    commands.Add<ApplyTrustedPurchaseCommand>(SavePolicy::UrgentAndServerOnly);
    RegisterGainName<ApplyTrustedPurchaseCommand>([](const auto& bought) { return bought.transaction_id(); });
}

} // namespace game
