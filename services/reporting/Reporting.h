#pragma once

#include "ui/Features.h"

namespace client {

/// What the game tells about its players, and what they have allowed it to tell.
void RegisterReporting(Features& features);
/// Shows forms that ask for the player's consent, in place of a phone's.
void ShowConsentSheets();

} // namespace client
