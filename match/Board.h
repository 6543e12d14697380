#pragma once

#include "ui/Features.h"

namespace client {

/// The board's components and layouts.
void RegisterBoard(Features& features);

} // namespace client
