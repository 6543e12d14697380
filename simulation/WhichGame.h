#pragma once

namespace client {

/// Compares the save on this device with the one in the cloud.
struct SaveComparison {
    bool isAllThere = false;    ///< the cloud's save contains all actions of the one here
    bool isAllHere = false;     ///< the save here contains all actions of the cloud's
    bool hasGoneOnHere = false; ///< new actions here since this device last knew what the cloud holds
    bool isRolledBack = false; ///< the cloud's save is older than one that it held before, perhaps continued from there
    bool isSomeOnlyHere = false; ///< the save here has actions of its own, and was never abandoned for the other one
};

enum class GoesOn { Here, There, AsHeSays };

struct WhichGame {
    const char* when;
    bool SaveComparison::* holds; ///< null: always
    GoesOn goesOn;
};

/// The first row whose condition holds decides.
constexpr WhichGame whichGame[] = {
    {"he has gone on elsewhere from here", &SaveComparison::isAllThere, GoesOn::There},
    {"he has gone on here from there", &SaveComparison::isAllHere, GoesOn::Here},
    {"he has gone on in both", &SaveComparison::hasGoneOnHere, GoesOn::AsHeSays},
    {"the service has lost some of it", &SaveComparison::isRolledBack, GoesOn::AsHeSays},
    {"they have grown apart, though each was sent", &SaveComparison::isSomeOnlyHere, GoesOn::AsHeSays},
    {"only the other one has changed", nullptr, GoesOn::There},
};

constexpr GoesOn Decide(const SaveComparison& games) {
    const WhichGame* row = whichGame;
    while (row->holds && !(games.*row->holds)) ++row;
    return row->goesOn;
}

} // namespace client
