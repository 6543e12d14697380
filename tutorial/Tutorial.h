#pragma once

#include "ui/Features.h"

namespace client {

void RegisterTutorial(Features& features);

} // namespace client
