#pragma once

#include "ui/Features.h"

namespace client {

void RegisterBoot(Features& features);

} // namespace client
