#pragma once

#include "platform/devices/AdNetwork.h"
#include "platform/devices/Devices.h"

namespace client {

inline platform::AdNetwork& Network() { return platform::Devices::Get().ads; }

} // namespace client
