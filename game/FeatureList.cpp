#include "game/FeatureList.h"

#include "game/boot/Boot.h"
#include "progression/session/SessionCommands.h"
#include "state/Flags.h"
#include "state/Grants.h"
#include "state/Levels.h"
#include "state/Resources.h"
#include "ui/UI.h"

namespace client {

Features RegisterFeatures() {
    Features features;
    // Sorted, a line each.
    game::AddFlagCommands(*features.commands);
    game::AddGrantCommands(*features.commands);
    game::AddLevelCommands(*features.commands);
    game::AddResourceCommands(*features.commands);
    game::AddSessionCommands(*features.commands);
    RegisterBoot(features);
    RegisterUI(features);
    return features;
}

} // namespace client
