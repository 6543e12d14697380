#pragma once

#include "ui/Features.h"

namespace client {

void RegisterStore(Features& features);
/// Simulates the store's payment dialog, for a game that runs in a desktop window.
void SimulateStoreSheets();

} // namespace client
