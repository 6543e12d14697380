#pragma once

#include "ui/Features.h"

namespace client {

void RegisterLeagues(Features& features);

} // namespace client
