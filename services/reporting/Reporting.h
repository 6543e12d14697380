#pragma once

#include "ui/Features.h"

namespace client {

/// Registers analytics and attribution, and the player's consent to them.
void RegisterReporting(Features& features);
/// Shows the game's own forms for the player's consent, instead of a phone's.
void SimulateConsentForms();

} // namespace client
