#pragma once

#include "app/ExperimentNames.h"

namespace client {

/// What the makers have set from afar, for code that stands below those who know it. They hand their answers in as soon
/// as they exist; until then every value is its default.
struct RemoteValues {
    using Answer = int (*)(std::string_view name, int defaultValue);
    static inline Answer Setting = [](std::string_view, int defaultValue) { return defaultValue; };
    /// Of an experiment, for the current player.
    static inline int (*Variant)(ExperimentName, int) = [](ExperimentName, int defaultValue) { return defaultValue; };
};

} // namespace client
