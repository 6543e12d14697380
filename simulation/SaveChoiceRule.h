#pragma once

namespace client {

/// Compares the save on this device with the one in the cloud.
struct SaveComparison {
    bool cloudContainsLocal = false; ///< the cloud's save contains all actions of the one here
    bool localContainsCloud = false; ///< the save here contains all actions of the cloud's
    bool hasNewLocalActions = false; ///< new actions here since this device last knew what the cloud holds
    bool isCloudRolledBack =
        false; ///< the cloud's save is older than one that it held before, perhaps continued from there
    bool hasUniqueLocalActions =
        false; ///< the save here has actions of its own, and was never abandoned for the other one
};

enum class SaveChoice { Here, There, AskPlayer };

struct SaveChoiceRule {
    const char* description;
    bool SaveComparison::* condition; ///< null: always
    SaveChoice choice;
};

/// The first row whose condition holds decides.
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
