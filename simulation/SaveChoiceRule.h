#pragma once

namespace client {

/// Compares the save on this device with the one in the cloud.
struct SaveComparison {
    bool cloudContainsLocal = false; ///< the save in the cloud contains all actions of the local one
    bool localContainsCloud = false; ///< the local save contains all actions of the one in the cloud
    /// The local save has new actions since this device last knew which save the cloud had.
    bool hasNewLocalActions = false;
    bool isCloudRolledBack =
        false; ///< the save in the cloud is older than one that was there before, or continues such an older save
    /// The local save has actions that the other one lacks, and the player has not abandoned it for the other one.
    bool hasUniqueLocalActions = false;
};

enum class SaveChoice { Here, There, AskPlayer };

struct SaveChoiceRule {
    const char* description;
    bool SaveComparison::* condition; ///< if null, the rule always applies
    SaveChoice choice;
};

/// The first rule whose condition is true decides which save is continued.
constexpr SaveChoiceRule saveChoiceRules[] = {
    {"he has gone on elsewhere from here", &SaveComparison::cloudContainsLocal, SaveChoice::There},
    {"he has gone on here from there", &SaveComparison::localContainsCloud, SaveChoice::Here},
    {"he has gone on in both", &SaveComparison::hasNewLocalActions, SaveChoice::AskPlayer},
    {"the service has lost some of it", &SaveComparison::isCloudRolledBack, SaveChoice::AskPlayer},
    {"they have grown apart, though each was sent", &SaveComparison::hasUniqueLocalActions, SaveChoice::AskPlayer},
    {"only the other one has changed", nullptr, SaveChoice::There},
};

constexpr SaveChoice ChooseSave(const SaveComparison& games) {
    const SaveChoiceRule* row = saveChoiceRules;
    while (row->condition && !(games.*row->condition)) ++row;
    return row->choice;
}

} // namespace client
