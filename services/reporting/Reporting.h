#pragma once

#include "ui/Features.h"

namespace client {

/// Registers analytics, install attribution, and the request for the player's consent to them.
void RegisterReporting(Features& features);
/// Registers the game's own consent forms, for devices that have none.
void SimulateConsentForms();

} // namespace client
