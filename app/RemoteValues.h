#pragma once

#include "app/ExperimentNames.h"

namespace client {

/// Gives access to remote settings and experiments without including their managers, which set these functions.
struct RemoteValues {
    using Getter = int (*)(std::string_view name, int defaultValue);
    static inline Getter Setting = [](std::string_view, int defaultValue) { return defaultValue; };
    /// Returns the current player's variant of an experiment.
    static inline int (*Variant)(ExperimentName, int) = [](ExperimentName, int defaultValue) { return defaultValue; };
};

} // namespace client
