#pragma once

#include "state/GrantContext.h"
#include "state/LivePlayer.h"

namespace game {

using RequirementList = google::protobuf::RepeatedPtrField<Requirement>;

/// Returns the current values that requirements are compared with. They usually come from the player's record.
class IGetRequirementsValue {
public:
    virtual ~IGetRequirementsValue() = default;
    virtual int GetCurrentRequirementsValue(const Requirement& requirement, Time now) const = 0;
    /// Whether CheckRequirement itself evaluates And, Or, Not and requirements on the game's version. If false,
    /// GetCurrentRequirementsValue has to return a value for them.
    virtual bool KnowsGeneralTypes() const { return true; }
};

struct RequirementResult {
    bool Successful = true;
    const Requirement* FirstFailedRequirement = nullptr;

    explicit operator bool() const { return Successful; }
};

// --- Requirements compare a current value with a required amount.

/// Compares the value with the amount. `check` is the comparison operator.
bool CheckValue(int value, RequirementCheckType check, int amount);
bool CheckRequirement(const Requirement& requirement, const IGetRequirementsValue& values, Time now);
/// Checks the requirements in order, and stops at the first that is not met.
RequirementResult CheckRequirements(const RequirementList& requirements, const IGetRequirementsValue& values, Time now);
RequirementResult CheckRequirements(const RequirementList& requirements, const LivePlayer& player, Time now);

/// Returns the requirements of a content record; null if it has none.
template <class Record> const RequirementSet* RequirementsOf(const Record& record) {
    return record.has_requirements() ? &record.requirements() : nullptr;
}

// These functions check the lists in a set of requirements. If `set` is null, CheckSkip fails, and all others succeed.
RequirementResult CheckVisibility(const RequirementSet* set, const IGetRequirementsValue& values, Time now);
RequirementResult CheckUnlock(const RequirementSet* set, const IGetRequirementsValue& values, Time now);
RequirementResult CheckCost(const RequirementSet* set, const IGetRequirementsValue& values, Time now);
/// Checks whether to skip something, such as a step of a lesson. Succeeds also if `set` contains no skip requirements.
RequirementResult CheckSkip(const RequirementSet* set, const IGetRequirementsValue& values, Time now);
RequirementResult CheckVisibleAndUnlocked(const RequirementSet* set, const IGetRequirementsValue& values, Time now);

RequirementResult CheckVisibility(const RequirementSet* set, const LivePlayer& player, Time now);
RequirementResult CheckUnlock(const RequirementSet* set, const LivePlayer& player, Time now);
RequirementResult CheckCost(const RequirementSet* set, const LivePlayer& player, Time now);
RequirementResult CheckSkip(const RequirementSet* set, const LivePlayer& player, Time now);
RequirementResult CheckVisibleAndUnlocked(const RequirementSet* set, const LivePlayer& player, Time now);

/// Checks whether a feature is visible and unlocked. The check fails if the content has no such feature.
RequirementResult CheckFeature(const LivePlayer& player, int featureEtid, Time now);
RequirementResult CheckFeatureVisibility(const LivePlayer& player, int featureEtid, Time now);

/// Whether the player can pay all these costs together. Several costs in the same resource are added up.
RequirementResult CheckCosts(const LivePlayer& player, const RequirementList& costs, Time now);
/// Deducts all costs in the list. Returns false and deducts nothing if the player cannot pay all of them.
bool AssessCosts(LivePlayer& player, const RequirementList& costs, Time now, client::StatsProps properties = {});

/// Takes the values for requirements from a map. The map contains, for example, the properties of a player's action.
class DictionaryRequirementsValueProvider final : public IGetRequirementsValue {
public:
    explicit DictionaryRequirementsValueProvider(const std::map<std::string, int>& values) : values(values) {}
    int GetCurrentRequirementsValue(const Requirement& requirement, Time now) const override;

private:
    const std::map<std::string, int>& values;
};

} // namespace game
