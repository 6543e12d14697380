#include "state/Grants.h"

#include "platform/core/Log.h"
#include "state/AdRevenue.h"
#include "state/Commands.h"
#include "state/Flags.h"
#include "state/LootTables.h"
#include "state/PlayerNames.h"
#include "state/RandomManager.h"
#include "state/Requirements.h"
#include "state/Resources.h"

namespace game {

namespace {

void GiveResource(LivePlayer& player, const Grant& grant, Time now, const GrantContext& context, GrantResult& result) {
    GrantResource(player, grant.grant_subject_id(), grant.grant_amount(), now, context);
    result.Add(grant);
}

void GiveCounter(LivePlayer& player, const Grant& grant, Time, const GrantContext&, GrantResult& result) {
    IncrementCounter(player, grant.grant_subject(), grant.grant_amount());
    result.Add(grant);
}

void GiveRandomAmount(LivePlayer& player, const Grant& grant, Time now, const GrantContext& context,
                      GrantResult& result) {
    GiveResource(player, RollAmount(player, grant, RandomManager::DefaultStream), now, context, result);
}

void GiveLoot(LivePlayer& player, const LootTableResult& loot, Time now, const GrantContext& context,
              GrantResult& result) {
    for (Grant& grant : loot.Execute(player, now, context).AllGrants) result.Add(std::move(grant));
}

void GiveLootTable(LivePlayer& player, const Grant& grant, Time now, const GrantContext& context, GrantResult& result) {
    for (int i = 0; i < grant.grant_amount(); ++i)
        if (const auto loot = ProcessLootTable(player, grant.grant_subject_id(), now))
            GiveLoot(player, *loot, now, context, result);
}

void GiveInlineLoot(LivePlayer& player, const Grant& grant, Time now, const GrantContext& context,
                    GrantResult& result) {
    if (!grant.has_loot()) return;
    for (int i = 0; i < grant.grant_amount(); ++i)
        GiveLoot(player, ProcessLootTable(player, grant.loot(), now), now, context, result);
}

void GiveAdFreeTime(LivePlayer& player, const Grant& grant, Time now, const GrantContext&, GrantResult& result) {
    AddAdFreeTime(player, grant.grant_amount(), now);
    result.Add(grant);
}

/// Whether the grant has an expiry time. Logs an error if it has none.
bool HasExpiry(const Grant& grant, std::string_view kind) {
    if (grant.expiring_seconds() >= 1) return true;
    logger.Error("tried to grant {} resource with non-positive expiration timer", kind);
    return false;
}

void GiveExpiringResource(LivePlayer& player, const Grant& grant, Time now, const GrantContext& context,
                          GrantResult& result) {
    if (!HasExpiry(grant, "expiring")) return;
    GrantExpiringResource(player, grant.grant_subject_id(), grant.grant_amount(), now, grant.expiring_seconds(),
                          context);
    result.Add(grant);
}

void GiveDiscount(LivePlayer& player, const Grant& grant, Time now, const GrantContext& context, GrantResult& result) {
    if (!HasExpiry(grant, "discount")) return;
    GrantResourceDiscount(player, grant.grant_subject_id(), grant.grant_amount(), now, grant.expiring_seconds(),
                          context);
    result.Add(grant);
}

void UnlockProfilePicture(LivePlayer& player, const Grant& grant, Time, const GrantContext&, GrantResult& result) {
    (*player.record.mutable_flags())[game::Flag_CustomProfilePicUnlocked] = 1;
    result.Add(grant);
}

void GivePrizeWheelSpins(LivePlayer& player, const Grant& grant, Time, const GrantContext&, GrantResult& result) {
    (*player.record.mutable_prize_wheel_owned_spins_by_etid())[grant.grant_subject_id()] += grant.grant_amount();
    result.Add(grant);
}

std::map<GrantType, GrantRule>& Rules() {
    static std::map<GrantType, GrantRule> rules{
        {ResourceGrant, GiveResource},
        {CounterGrant, GiveCounter},
        {LootTableGrant, GiveLootTable},
        {RandomResourceGrant, GiveRandomAmount},
        {ExtendAdFreeGrant, GiveAdFreeTime},
        {ExpiringResourceGrant, GiveExpiringResource},
        {DiscountedResourceGrant, GiveDiscount},
        {LootGrant, GiveInlineLoot},
        {ProfilePictureUnlockGrant, UnlockProfilePicture},
        {PrizeWheelSpinGrant, GivePrizeWheelSpins},
    };
    return rules;
}

std::map<GrantType, GrantResolver>& Resolvers() {
    static std::map<GrantType, GrantResolver> resolvers;
    return resolvers;
}

std::vector<Grant> ResolveGrant(const LivePlayer& player, const Grant& grant, Time now) {
    const auto resolver = Resolvers().find(grant.grant_type());
    return resolver == Resolvers().end() ? std::vector{grant} : resolver->second(player, grant, now);
}

bool IsSummable(const Grant& grant) {
    const auto type = grant.grant_type();
    return type == ResourceGrant || type == ExpiringResourceGrant || type == CollectionCurrencyGrant;
}

auto SumKey(const Grant& grant) {
    return std::tuple(grant.grant_type(), grant.grant_subject_id(), std::string_view(grant.grant_subject()),
                      grant.expiring_seconds());
}

} // namespace

Grant MakeGrant(GrantType type, int subjectId, int amount, int expiringSeconds) {
    Grant grant;
    grant.set_grant_type(type);
    grant.set_grant_subject_id(subjectId);
    grant.set_grant_amount(amount);
    grant.set_expiring_seconds(expiringSeconds);
    return grant;
}

void RegisterGrant(GrantType type, GrantRule rule) { Rules()[type] = rule; }
void RegisterGrantResolver(GrantType type, GrantResolver resolver) { Resolvers()[type] = resolver; }

std::vector<GrantType> UnregisteredGrants() {
    std::vector<GrantType> unregistered;
    for (int type = GrantType_MIN + 1; type <= GrantType_MAX; ++type)
        if (GrantType_IsValid(type) && !Rules().contains(GrantType(type)) && !Resolvers().contains(GrantType(type)))
            unregistered.push_back(GrantType(type));
    return unregistered;
}

Grant RollAmount(LivePlayer& player, const Grant& grant, const std::string& stream) {
    const int low = grant.min_amount(), high = grant.max_amount();
    Grant rolled;
    rolled.set_grant_type(ResourceGrant);
    rolled.set_grant_subject_id(grant.grant_subject_id());
    rolled.set_grant_subject(grant.grant_subject());
    if (low < high) {
        rolled.set_grant_amount(player.Get<RandomManager>().RollInclusive(stream, low, high));
    } else {
        logger.Error("Grant had misconfigured min/max amounts - defaulting to grant amount - min={} max={}", low, high);
        rolled.set_grant_amount(grant.grant_amount());
    }
    return rolled;
}

void ProcessGrant(LivePlayer& player, const Grant& grant, Time now, const GrantContext& context, GrantResult& result) {
    if (!CheckRequirements(grant.requirements(), player, now)) return;
    for (const Grant& resolved : ResolveGrant(player, grant, now))
        if (const auto rule = Rules().find(resolved.grant_type()); rule != Rules().end())
            rule->second(player, resolved, now, context, result);
}

GrantResult ProcessGrants(LivePlayer& player, const GrantList& grants, Time now, const GrantContext& context) {
    GrantResult result;
    for (const Grant& grant : grants) ProcessGrant(player, grant, now, context, result);
    return result;
}

GrantResult ProcessGrantList(LivePlayer& player, int grantListEtid, Time now, const GrantContext& context) {
    const auto* list = FindComponent<GrantListComponent>(player, grantListEtid);
    if (list) return ProcessGrants(player, list->grants(), now, context);
    if (player.Templates().GetEntityTemplateById(grantListEtid))
        logger.Error("Entity template {} wasn't a grant list", grantListEtid);
    else
        logger.Error("Couldn't find a grant list by id {}", grantListEtid);
    return {};
}

std::vector<Grant> GrantResult::Flattened() const { return GetFlattenedAndOtherGrants(AllGrants); }

GenericGrantsCommandResult GrantResult::ToCommandResult() const {
    GenericGrantsCommandResult commandResult;
    commandResult.mutable_grants()->Assign(AllGrants.begin(), AllGrants.end());
    return commandResult;
}

std::vector<Grant> GetFlattenedAndOtherGrants(std::span<const Grant> grants) {
    std::vector<Grant> summed, others;
    for (const Grant& grant : grants) {
        if (!IsSummable(grant)) {
            others.push_back(grant);
            continue;
        }
        const auto same = std::ranges::find(summed, SumKey(grant), SumKey);
        if (same == summed.end())
            summed.push_back(grant);
        else
            same->set_grant_amount(same->grant_amount() + grant.grant_amount());
    }
    std::ranges::move(others, std::back_inserter(summed));
    return summed;
}

std::vector<Grant> GetRequirementPassingGrants(const LivePlayer& player, const GrantList& grants, Time now) {
    std::vector<Grant> passing;
    std::ranges::copy_if(grants, std::back_inserter(passing), [&](const Grant& grant) {
        return bool(CheckRequirements(grant.requirements(), player, now));
    });
    return passing;
}

std::vector<Grant> ResolveGrants(const LivePlayer& player, const GrantList& grants, Time now) {
    std::vector<Grant> resolvedGrants;
    for (const Grant& grant : GetRequirementPassingGrants(player, grants, now))
        for (Grant& resolved : ResolveGrant(player, grant, now)) {
            resolved.clear_requirements();
            resolvedGrants.push_back(std::move(resolved));
        }
    return resolvedGrants;
}

std::vector<Grant> FindGrants(const GrantList& grants, GrantType type, int subjectId, const std::string& subject) {
    std::vector<Grant> matching;
    std::ranges::copy_if(grants, std::back_inserter(matching), [&](const Grant& grant) {
        return grant.grant_type() == type && (subjectId == 0 || grant.grant_subject_id() == subjectId) &&
               (subject.empty() || grant.grant_subject() == subject);
    });
    return matching;
}

PlayerCommand CreateRewardGrantsCommand(const std::vector<Grant>& rewards, GrantContextType reason) {
    RewardGrantsCommand payload;
    payload.mutable_rewards()->Assign(rewards.begin(), rewards.end());
    payload.set_grant_context_type(int(reason));
    return Command(std::move(payload));
}

PlayerCommandResult ExecuteCommand(const RewardGrantsCommand& command, CommandScope& scope) {
    logger.Info("Executing RewardGrants command.");
    ProcessGrants(scope.player, command.rewards(), scope.now,
                  scope.CreateContext(GrantContextType(command.grant_context_type())));
    return OkResult();
}

void AddGrantCommands(CommandTable& commands) { commands.Add<RewardGrantsCommand>(); }

} // namespace game
