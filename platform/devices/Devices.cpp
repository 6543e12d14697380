#include "platform/devices/Devices.h"

#include "platform/devices/AdNetwork.h"
#include "platform/devices/ConsentGate.h"
#include "platform/devices/DeviceHost.h"
#include "platform/devices/MessageHub.h"
#include "platform/devices/ProductStore.h"
#include "platform/devices/SignInProviders.h"
#include "platform/devices/SystemServices.h"
#include "platform/devices/Telemetry.h"

namespace platform {

struct Devices::Facilities {
    explicit Facilities(DeviceFolders folders) : store(bridge, std::move(folders)) {}

    DeviceBridge bridge;
    DeviceStore store;
    DeviceHost host{bridge, store};
    SystemServices systemServices{bridge, store};
    SignInProviders signIn{bridge};
    MessageHub messages{bridge, host};
    Telemetry telemetry{bridge, store};
    ConsentGate consent{bridge, store};
    std::shared_ptr<AdNetwork> ads = std::make_shared<AdNetwork>(bridge); // shared: its tasks may outlive this struct
    ProductStore products{bridge, store};
};

Devices::Devices(DeviceFolders folders)
    : facilities(std::make_unique<Facilities>(std::move(folders))), bridge(facilities->bridge),
      store(facilities->store), host(facilities->host), systemServices(facilities->systemServices),
      signIn(facilities->signIn), messages(facilities->messages), telemetry(facilities->telemetry),
      consent(facilities->consent), ads(*facilities->ads), products(facilities->products) {}
Devices::~Devices() = default;

namespace {
std::unique_ptr<Devices>& CurrentDevices() {
    // Never destroyed, because static objects may still use it at exit.
    static auto* devices = new std::unique_ptr(std::make_unique<Devices>());
    return *devices;
}
} // namespace

Devices& Devices::Get() { return *CurrentDevices(); }
Devices& Devices::Use(DeviceFolders folders) {
    return *(CurrentDevices() = std::make_unique<Devices>(std::move(folders)));
}

} // namespace platform
