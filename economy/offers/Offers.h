#pragma once

#include "ui/Features.h"

namespace client {

void RegisterOffers(Features& features);

} // namespace client
