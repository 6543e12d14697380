#include "state/Requirements.h"

#include "app/Environment.h"
#include "app/util/ApplicationVersion.h"
#include "platform/core/Log.h"
#include "state/RequirementValues.h"
#include "state/Resources.h"

namespace game {

namespace {

struct PlayerValues final : IGetRequirementsValue {
    explicit PlayerValues(const LivePlayer& player) : player(player) {}
    int GetCurrentRequirementsValue(const Requirement& requirement, Time now) const override {
        return game::GetCurrentRequirementsValue(player, requirement, now);
    }
    const LivePlayer& player;
};

template <class T> bool Compare(const T& value, RequirementCheckType check, const T& amount) {
    switch (check) {
    case EqualTo: return value == amount;
    case LessThan: return value < amount;
    case LessThanOrEqualTo: return value <= amount;
    case GreaterThan: return value > amount;
    case GreaterThanOrEqualTo: return value >= amount;
    case NotEqualTo: return value != amount;
    default: logger.Error("Unknown requirement type {}", RequirementCheckType_Name(check)); return false;
    }
}

std::array<int, 3> VersionNumbers(const ApplicationVersion& version) {
    return {version.major_version(), version.minor_version(), version.build_version()};
}

bool CheckVersionRequirement(const Requirement& requirement) {
    const auto required = ParseApplicationVersion(requirement.check_subject());
    const auto& environment = client::Environment::Current;
    if (!required || !environment || !environment->AppVersion) return false;
    return Compare(VersionNumbers(*environment->AppVersion), requirement.check_type(), VersionNumbers(*required));
}

/// Evaluates the requirement types And, Or and Not. Returns 1 if the requirement is met, otherwise 0. Stops at the
/// first operand that decides the result. Returns none for other types.
std::optional<int> CombinedValue(const Requirement& requirement, const IGetRequirementsValue& values, Time now) {
    const auto& operands = requirement.sub_requirements();
    const auto passes = [&](const Requirement& operand) { return CheckRequirement(operand, values, now); };
    switch (requirement.requirement_type()) {
    case AndRequirement: return std::ranges::all_of(operands, passes);
    case OrRequirement: return operands.empty() || std::ranges::any_of(operands, passes);
    case NotRequirement: return !operands.empty() && std::ranges::none_of(operands, passes);
    default: return {};
    }
}

RequirementResult Check(const RequirementSet* set, const RequirementList& (RequirementSet::*list)() const,
                        const IGetRequirementsValue& values, Time now) {
    return set ? CheckRequirements((set->*list)(), values, now) : RequirementResult();
}

const RequirementSet* FeatureRequirements(const FeatureComponent& feature) { return RequirementsOf(feature); }

} // namespace

bool CheckValue(int value, RequirementCheckType check, int amount) { return Compare(value, check, amount); }

bool CheckRequirement(const Requirement& requirement, const IGetRequirementsValue& values, Time now) {
    switch (requirement.requirement_type()) {
    case Unachieveable: return false;
    case TrueRequirement: return true;
    case ApplicationVersionRequirement:
        if (values.KnowsGeneralTypes()) return CheckVersionRequirement(requirement);
        break;
    default: break;
    }
    const auto combined = values.KnowsGeneralTypes() ? CombinedValue(requirement, values, now) : std::nullopt;
    const int value = combined ? *combined : values.GetCurrentRequirementsValue(requirement, now);
    return Compare(value, requirement.check_type(), requirement.check_amount());
}

RequirementResult CheckRequirements(const RequirementList& requirements, const IGetRequirementsValue& values,
                                    Time now) {
    for (const Requirement& requirement : requirements)
        if (!CheckRequirement(requirement, values, now)) return {false, &requirement};
    return {};
}
RequirementResult CheckRequirements(const RequirementList& requirements, const LivePlayer& player, Time now) {
    return CheckRequirements(requirements, PlayerValues(player), now);
}

RequirementResult CheckVisibility(const RequirementSet* set, const IGetRequirementsValue& values, Time now) {
    return Check(set, &RequirementSet::visible, values, now);
}
RequirementResult CheckUnlock(const RequirementSet* set, const IGetRequirementsValue& values, Time now) {
    return Check(set, &RequirementSet::unlock, values, now);
}
RequirementResult CheckCost(const RequirementSet* set, const IGetRequirementsValue& values, Time now) {
    return Check(set, &RequirementSet::cost, values, now);
}
RequirementResult CheckSkip(const RequirementSet* set, const IGetRequirementsValue& values, Time now) {
    return set ? CheckRequirements(set->skip(), values, now) : RequirementResult{false};
}
RequirementResult CheckVisibleAndUnlocked(const RequirementSet* set, const IGetRequirementsValue& values, Time now) {
    const auto visible = CheckVisibility(set, values, now);
    return visible ? CheckUnlock(set, values, now) : visible;
}

RequirementResult CheckVisibility(const RequirementSet* set, const LivePlayer& player, Time now) {
    return CheckVisibility(set, PlayerValues(player), now);
}
RequirementResult CheckUnlock(const RequirementSet* set, const LivePlayer& player, Time now) {
    return CheckUnlock(set, PlayerValues(player), now);
}
RequirementResult CheckCost(const RequirementSet* set, const LivePlayer& player, Time now) {
    return set ? CheckCosts(player, set->cost(), now) : RequirementResult();
}
RequirementResult CheckSkip(const RequirementSet* set, const LivePlayer& player, Time now) {
    return CheckSkip(set, PlayerValues(player), now);
}
RequirementResult CheckVisibleAndUnlocked(const RequirementSet* set, const LivePlayer& player, Time now) {
    return CheckVisibleAndUnlocked(set, PlayerValues(player), now);
}

RequirementResult CheckFeature(const LivePlayer& player, int featureEtid, Time now) {
    const auto* feature = FindComponent<FeatureComponent>(player, featureEtid);
    return feature ? CheckVisibleAndUnlocked(FeatureRequirements(*feature), player, now) : RequirementResult{false};
}
RequirementResult CheckFeatureVisibility(const LivePlayer& player, int featureEtid, Time now) {
    const auto* feature = FindComponent<FeatureComponent>(player, featureEtid);
    return feature ? CheckVisibility(FeatureRequirements(*feature), player, now) : RequirementResult{false};
}

namespace {

bool IsResource(const Requirement& cost) { return cost.requirement_type() == ResourceRequirement; }

/// Returns the first cost that the player cannot pay after paying the costs before it. Returns null if the player can
/// pay all.
const Requirement* FindUnaffordable(const LivePlayer& player, const RequirementList& costs, Time now) {
    std::map<int, std::int64_t> totals;
    for (const Requirement& cost : costs)
        if (IsResource(cost) && (totals[cost.check_subject_id()] += cost.check_amount()) >
                                    GetResourceValue(player, cost.check_subject_id(), now))
            return &cost;
    return nullptr;
}

} // namespace

RequirementResult CheckCosts(const LivePlayer& player, const RequirementList& costs, Time now) {
    if (const auto result = CheckRequirements(costs, player, now); !result) return result;
    const Requirement* unaffordable = FindUnaffordable(player, costs, now);
    return {!unaffordable, unaffordable};
}

bool AssessCosts(LivePlayer& player, const RequirementList& costs, Time now, client::StatsProps properties) {
    if (const Requirement* cost = FindUnaffordable(player, costs, now)) {
        logger.Error("Failed to assess costs for {} wanted {} but only have {}", cost->check_subject_id(),
                     cost->check_amount(), GetResourceValue(player, cost->check_subject_id(), now));
        return false;
    }
    for (const Requirement& cost : costs)
        if (IsResource(cost))
            GrantResource(player, cost.check_subject_id(), -cost.check_amount(), now,
                          GrantContext(GrantContextType::ResourceRequirement, properties));
    return true;
}

int DictionaryRequirementsValueProvider::GetCurrentRequirementsValue(const Requirement& requirement, Time) const {
    if (requirement.requirement_type() != DictionaryCheckRequirement) {
        logger.Error("Unknown requirement type {}", RequirementType_Name(requirement.requirement_type()));
        return 0;
    }
    const auto entry = values.find(requirement.check_subject());
    if (entry != values.end()) return entry->second;
    logger.Error("Dictionary missing requirement check subject {}", requirement.check_subject());
    return 0;
}

} // namespace game
