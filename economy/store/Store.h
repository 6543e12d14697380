#pragma once

#include "ui/Features.h"

namespace client {

void RegisterStore(Features& features);
/// Shows the store's purchase sheet as a dialog, in a desktop window.
void SimulateStoreSheets();

} // namespace client
