#pragma once

#include "app/util/Json.h"
#include "state/Requirements.h"

#include <random>

namespace client {

/// One variant ("treatment") of an experiment: the configuration values that it overrides.
struct ExperimentTreatment {
    int TreatmentNumber = 0; // counted from 1
    int Weight = 0;          // relative share of the players who get this variant
    TextMap RemoteConfigurationOverrides;

    /// Parses a variant. Logs an error and returns none if it is invalid.
    static std::optional<ExperimentTreatment> Parse(const json::object& raw, int treatmentNumber);
};

/// The parsed rules of an experiment. Any error in them disables the whole experiment.
struct ExperimentRules {
    std::vector<ExperimentTreatment> treatments;
    game::RequirementList requirements;

    /// Parses the rules; returns none if they are invalid. `name` is used only in log messages.
    static std::optional<ExperimentRules>
    Parse(const std::string& name, const game::ExperimentConfiguration& configuration, const game::LivePlayer& player);
    /// Returns the number of a random variant, chosen by weight. Returns 0 if all weights are 0.
    int AssignTreatment(std::mt19937& random) const;
};

} // namespace client
