#include "platform/devices/Devices.h"

#include "platform/devices/DeviceHost.h"

namespace platform {

struct Devices::Facilities {
    explicit Facilities(DeviceFolders folders) : store(desk, std::move(folders)) {}

    DeviceDesk desk;
    DeviceStore store;
    DeviceHost host{desk, store};
};

Devices::Devices(DeviceFolders folders)
    : facilities(std::make_unique<Facilities>(std::move(folders))), desk(facilities->desk), store(facilities->store),
      host(facilities->host) {}
Devices::~Devices() = default;

namespace {
std::unique_ptr<Devices>& TheDevices() {
    static auto* devices = new std::unique_ptr(std::make_unique<Devices>()); // outlives every static object
    return *devices;
}
} // namespace

Devices& Devices::Get() { return *TheDevices(); }
Devices& Devices::Use(DeviceFolders folders) { return *(TheDevices() = std::make_unique<Devices>(std::move(folders))); }

} // namespace platform
