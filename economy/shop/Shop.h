#pragma once

#include "ui/Features.h"

namespace client {

void RegisterShop(Features& features);

} // namespace client
