#pragma once

#include "ui/Features.h"

namespace client {

void RegisterStore(Features& features);
/// Makes the game show its own dialog in place of the payment dialog of a phone's app store. For the desktop, which has
/// no such store.
void SimulateStoreSheets();

} // namespace client
