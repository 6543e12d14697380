#pragma once

#include "app/util/Json.h"
#include "state/Requirements.h"

#include <random>

namespace client {

/// One way to treat those who take part in an experiment: the values that it changes for them.
struct ExperimentTreatment {
    int TreatmentNumber = 0; // counted from 1
    int Weight = 0;          // its share of the players
    TextMap RemoteConfigurationOverrides;

    /// A treatment that cannot be read is logged and gives none.
    static std::optional<ExperimentTreatment> Parse(const json::object& raw, int treatmentNumber);
};

/// What an experiment's texts say. Any fault in them drops the whole experiment.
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
