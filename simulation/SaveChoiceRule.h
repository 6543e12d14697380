#pragma once

namespace client {

/// Compares the save on this device with the one in the cloud.
struct SaveComparison {
    bool cloudContainsLocal = false; ///< the save in the cloud contains all actions of the local one
    bool localContainsCloud = false; ///< the local save contains all actions of the one in the cloud
    /// The local save has actions that are newer than the last save that this device has seen in the cloud.
    bool hasNewLocalActions = false;
    /// The save in the cloud has a lower version than the last one that this device has seen there.
    bool isCloudRolledBack = false;
    /// The player has not abandoned the local save, and it has actions that the one in the cloud lacks.
    bool hasUniqueLocalActions = false;
};

enum class SaveChoice { Local, Cloud, AskPlayer };

struct SaveChoiceRule {
    const char* description;
    bool SaveComparison::* condition; ///< if null, the rule always applies
    SaveChoice choice;
};

/// The first rule whose condition is true decides which save is continued.
constexpr SaveChoiceRule saveChoiceRules[] = {
    {"the cloud save continues the local save", &SaveComparison::cloudContainsLocal, SaveChoice::Cloud},
    {"the local save continues the cloud save", &SaveComparison::localContainsCloud, SaveChoice::Local},
    {"the local save has new actions", &SaveComparison::hasNewLocalActions, SaveChoice::AskPlayer},
    {"the cloud save was rolled back", &SaveComparison::isCloudRolledBack, SaveChoice::AskPlayer},
    {"the saves have diverged, although both were uploaded", &SaveComparison::hasUniqueLocalActions,
     SaveChoice::AskPlayer},
    {"only the cloud save has changed", nullptr, SaveChoice::Cloud},
};

constexpr SaveChoice ChooseSave(const SaveComparison& comparison) {
    const SaveChoiceRule* rule = saveChoiceRules;
    while (rule->condition && !(comparison.*rule->condition)) ++rule;
    return rule->choice;
}

} // namespace client
