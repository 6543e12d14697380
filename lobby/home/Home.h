#pragma once

#include "ui/Features.h"

namespace client {

void RegisterHome(Features& features);

} // namespace client
