#pragma once

#include "ui/Features.h"

namespace client {

void RegisterStore(Features& features);
/// Simulates the store's payment dialog when the game runs in a desktop window.
void SimulateStoreSheets();

} // namespace client
