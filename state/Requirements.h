#pragma once

#include "state/GrantContext.h"
#include "state/LivePlayer.h"

namespace game {

using RequirementList = google::protobuf::RepeatedPtrField<Requirement>;

/// Says how much there is now of what a requirement asks about. The player is the usual one to ask.
class IGetRequirementsValue {
public:
    virtual ~IGetRequirementsValue() = default;
    virtual int GetCurrentRequirementsValue(const Requirement& requirement, Time now) const = 0;
    /// Whether requirements that join others, or ask for the version of the game, may stand among those it answers.
    virtual bool KnowsGeneralTypes() const { return true; }
};

struct RequirementResult {
    bool Successful = true;
    const Requirement* FirstFailedRequirement = nullptr;

    explicit operator bool() const { return Successful; }
};

// --- The game's one condition language: is the value now equal to, above or below the amount?

/// Whether a value stands in that relation to the amount.
bool CheckValue(int value, RequirementCheckType check, int amount);
bool CheckRequirement(const Requirement& requirement, const IGetRequirementsValue& values, Time now);
/// In order; the first that fails ends the check.
RequirementResult CheckRequirements(const RequirementList& requirements, const IGetRequirementsValue& values, Time now);
RequirementResult CheckRequirements(const RequirementList& requirements, const LivePlayer& player, Time now);

/// The requirements of a content record; null when it has none.
template <class Record> const RequirementSet* RequirementsOf(const Record& record) {
    return record.has_requirements() ? &record.requirements() : nullptr;
}

// Without requirements everything may be seen, used and paid for, and nothing is skipped.
RequirementResult CheckVisibility(const RequirementSet* set, const IGetRequirementsValue& values, Time now);
RequirementResult CheckUnlock(const RequirementSet* set, const IGetRequirementsValue& values, Time now);
RequirementResult CheckCost(const RequirementSet* set, const IGetRequirementsValue& values, Time now);
/// A set that names no reason to skip says: skip.
RequirementResult CheckSkip(const RequirementSet* set, const IGetRequirementsValue& values, Time now);
RequirementResult CheckVisibleAndUnlocked(const RequirementSet* set, const IGetRequirementsValue& values, Time now);

RequirementResult CheckVisibility(const RequirementSet* set, const LivePlayer& player, Time now);
RequirementResult CheckUnlock(const RequirementSet* set, const LivePlayer& player, Time now);
RequirementResult CheckCost(const RequirementSet* set, const LivePlayer& player, Time now);
RequirementResult CheckSkip(const RequirementSet* set, const LivePlayer& player, Time now);
RequirementResult CheckVisibleAndUnlocked(const RequirementSet* set, const LivePlayer& player, Time now);

/// A feature that the content does not know is locked.
RequirementResult CheckFeature(const LivePlayer& player, int featureEtid, Time now);
RequirementResult CheckFeatureVisibility(const LivePlayer& player, int featureEtid, Time now);

/// Whether the player can pay all of these together: costs in one resource add up.
RequirementResult CheckCosts(const LivePlayer& player, const RequirementList& costs, Time now);
/// Takes all resources that the list asks for, or none when the player lacks one.
bool AssessCosts(LivePlayer& player, const RequirementList& costs, Time now, client::StatsProps properties = {});

/// Answers from a list of numbers, such as the properties of something the player did.
class DictionaryRequirementsValueProvider final : public IGetRequirementsValue {
public:
    explicit DictionaryRequirementsValueProvider(const std::map<std::string, int>& values) : values(values) {}
    int GetCurrentRequirementsValue(const Requirement& requirement, Time now) const override;

private:
    const std::map<std::string, int>& values;
};

} // namespace game
