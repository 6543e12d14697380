#pragma once

#include "app/util/Json.h"
#include "state/Requirements.h"

#include <random>

namespace client {

/// One treatment of an experiment: the configuration values that it overrides.
struct ExperimentTreatment {
    int TreatmentNumber = 0; // counted from 1
    int Weight = 0;          // its share of the players
    TextMap RemoteConfigurationOverrides;

    /// Logs an error and returns none if the treatment is invalid.
    static std::optional<ExperimentTreatment> Parse(const json::object& raw, int treatmentNumber);
};

/// The parsed rules of an experiment. Any error in them disables the whole experiment.
struct ExperimentRules {
    std::vector<ExperimentTreatment> treatments;
    game::RequirementList requirements;

    /// The name is for the log.
    static std::optional<ExperimentRules>
    Parse(const std::string& name, const game::ExperimentConfiguration& configuration, const game::LivePlayer& player);
    /// Draws a treatment by weight; 0 when no treatment has any.
    int AssignTreatment(std::mt19937& random) const;
};

} // namespace client
