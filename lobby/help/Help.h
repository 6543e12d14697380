#pragma once

#include "ui/Features.h"

namespace client {

void RegisterHelp(Features& features);

} // namespace client
