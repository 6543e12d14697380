#pragma once

#include "ui/Features.h"

namespace client {

/// Registers analytics, install attribution, and the request for the player's consent to them.
void RegisterReporting(Features& features);
/// Makes the game show its own dialog in place of a phone's consent forms. For the desktop, which has no such forms.
void SimulateConsentForms();

} // namespace client
