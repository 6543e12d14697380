#pragma once

#include "state/GrantContext.h"
#include "state/LivePlayer.h"

namespace game {

using RequirementList = google::protobuf::RepeatedPtrField<Requirement>;

/// Supplies the current values that requirements are compared with, usually those of the player.
class IGetRequirementsValue {
public:
    virtual ~IGetRequirementsValue() = default;
    virtual int GetCurrentRequirementsValue(const Requirement& requirement, Time now) const = 0;
    /// Whether CheckRequirement evaluates And, Or, Not and version requirements itself. If false, it asks for their
    /// value here.
    virtual bool KnowsGeneralTypes() const { return true; }
};

struct RequirementResult {
    bool Successful = true;
    const Requirement* FirstFailedRequirement = nullptr;

    explicit operator bool() const { return Successful; }
};

// --- Conditions compare a current value with an amount.

/// Compares a value with the amount.
bool CheckValue(int value, RequirementCheckType check, int amount);
bool CheckRequirement(const Requirement& requirement, const IGetRequirementsValue& values, Time now);
/// Checks the requirements in order, and stops at the first that fails.
RequirementResult CheckRequirements(const RequirementList& requirements, const IGetRequirementsValue& values, Time now);
RequirementResult CheckRequirements(const RequirementList& requirements, const LivePlayer& player, Time now);

/// The requirements of a content record; null when it has none.
template <class Record> const RequirementSet* RequirementsOf(const Record& record) {
    return record.has_requirements() ? &record.requirements() : nullptr;
}

// Without a set, everything is visible, unlocked and affordable, and nothing is skipped.
RequirementResult CheckVisibility(const RequirementSet* set, const IGetRequirementsValue& values, Time now);
RequirementResult CheckUnlock(const RequirementSet* set, const IGetRequirementsValue& values, Time now);
RequirementResult CheckCost(const RequirementSet* set, const IGetRequirementsValue& values, Time now);
/// A set without skip requirements means skip.
RequirementResult CheckSkip(const RequirementSet* set, const IGetRequirementsValue& values, Time now);
RequirementResult CheckVisibleAndUnlocked(const RequirementSet* set, const IGetRequirementsValue& values, Time now);

RequirementResult CheckVisibility(const RequirementSet* set, const LivePlayer& player, Time now);
RequirementResult CheckUnlock(const RequirementSet* set, const LivePlayer& player, Time now);
RequirementResult CheckCost(const RequirementSet* set, const LivePlayer& player, Time now);
RequirementResult CheckSkip(const RequirementSet* set, const LivePlayer& player, Time now);
RequirementResult CheckVisibleAndUnlocked(const RequirementSet* set, const LivePlayer& player, Time now);

/// Whether a feature is visible and unlocked. Fails if the content does not have it.
RequirementResult CheckFeature(const LivePlayer& player, int featureEtid, Time now);
RequirementResult CheckFeatureVisibility(const LivePlayer& player, int featureEtid, Time now);

/// Whether the player can pay all of these together: costs in one resource add up.
RequirementResult CheckCosts(const LivePlayer& player, const RequirementList& costs, Time now);
/// Deducts all resources that the list asks for, or none if the player lacks one.
bool AssessCosts(LivePlayer& player, const RequirementList& costs, Time now, client::StatsProps properties = {});

/// Takes the values from a map, such as the properties of a player's action.
class DictionaryRequirementsValueProvider final : public IGetRequirementsValue {
public:
    explicit DictionaryRequirementsValueProvider(const std::map<std::string, int>& values) : values(values) {}
    int GetCurrentRequirementsValue(const Requirement& requirement, Time now) const override;

private:
    const std::map<std::string, int>& values;
};

} // namespace game
