#pragma once

#include "ui/Features.h"

namespace client {

void RegisterEconomy(Features& features);

} // namespace client
