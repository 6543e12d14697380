#pragma once

#include "state/experiments/ExperimentManager.h"

/// Settings that experiments change for new players ("FTUE" is the first-time user experience).
namespace game::FTUEExperiments {

inline bool PrefillMoreBoards() { return GetExperimentVariant(ExperimentNames::PartialFillBoards) > 0; }
inline bool BotsInTutorialMatch() { return GetExperimentVariant(ExperimentNames::BotsInTutorialMatch) > 0; }
inline bool SkipLobbyTutorial() { return GetExperimentVariant(ExperimentNames::SkipLobbyTutorial) > 0; }
inline bool EasyBotMatchInvite() { return GetExperimentVariant(ExperimentNames::EasyBotMatchInvite) > 0; }
inline bool VeryEasyEarlyBots() { return GetExperimentVariant(ExperimentNames::VeryEasyEarlyBots) > 0; }
inline bool EarlyTileStyleUnlock() { return GetExperimentVariant(ExperimentNames::EarlyTileStileUnlock) > 0; }
inline bool DeferAccountSetup() { return GetExperimentVariant(ExperimentNames::DeferAccountSetup) > 0; }
inline int DirectRevealPowerup() {
    return GetExperimentVariant(ExperimentNames::DirectRevealPowerup02) >= 1
               ? 2
               : GetExperimentVariant(ExperimentNames::DirectRevealPowerup);
}

} // namespace game::FTUEExperiments

namespace client {
namespace FTUEExperiments = game::FTUEExperiments;
}
