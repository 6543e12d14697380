#pragma once

#include "ui/Features.h"

namespace client {

void RegisterUI(Features& features);

} // namespace client
