#pragma once

#include "ui/Features.h"

namespace client {

void RegisterLocalization(Features& features);

} // namespace client
