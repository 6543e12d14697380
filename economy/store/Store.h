#pragma once

#include "ui/Features.h"

namespace client {

void RegisterStore(Features& features);
/// Has the player see and confirm what the device's store would ask him: where somebody plays, not a script.
void ShowStoreSheets();

} // namespace client
