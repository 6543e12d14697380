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

enum class SaveChoice { Here, There, AskPlayer };

struct WhichGame {
    const char* when;
    bool SaveComparison::* holds; ///< null: always
    SaveChoice choice;
};

/// The first row whose condition holds decides.
constexpr WhichGame whichGame[] = {
    {"he has gone on elsewhere from here", &SaveComparison::isAllThere, SaveChoice::There},
    {"he has gone on here from there", &SaveComparison::isAllHere, SaveChoice::Here},
    {"he has gone on in both", &SaveComparison::hasGoneOnHere, SaveChoice::AskPlayer},
    {"the service has lost some of it", &SaveComparison::isRolledBack, SaveChoice::AskPlayer},
    {"they have grown apart, though each was sent", &SaveComparison::isSomeOnlyHere, SaveChoice::AskPlayer},
    {"only the other one has changed", nullptr, SaveChoice::There},
};

constexpr SaveChoice Decide(const SaveComparison& games) {
    const WhichGame* row = whichGame;
    while (row->holds && !(games.*row->holds)) ++row;
    return row->choice;
}

} // namespace client
