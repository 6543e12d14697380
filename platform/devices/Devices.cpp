#include "platform/devices/Devices.h"

#include "platform/devices/AdNetwork.h"
#include "platform/devices/ConsentGate.h"
#include "platform/devices/DeviceHost.h"
#include "platform/devices/MessageHub.h"
#include "platform/devices/ProductStore.h"
#include "platform/devices/SignInProviders.h"
#include "platform/devices/SystemSheets.h"
#include "platform/devices/Telemetry.h"

namespace platform {

struct Devices::Facilities {
    explicit Facilities(DeviceFolders folders) : store(desk, std::move(folders)) {}

    DeviceDesk desk;
    DeviceStore store;
    DeviceHost host{desk, store};
    SystemSheets sheets{desk, store};
    SignInProviders signIn{desk};
    MessageHub messages{desk, host};
    Telemetry telemetry{desk, store};
    ConsentGate consent{desk, store};
    std::shared_ptr<AdNetwork> ads = std::make_shared<AdNetwork>(desk); // shared: its tasks may outlive this struct
    ProductStore products{desk, store};
};

Devices::Devices(DeviceFolders folders)
    : facilities(std::make_unique<Facilities>(std::move(folders))), desk(facilities->desk), store(facilities->store),
      host(facilities->host), sheets(facilities->sheets), signIn(facilities->signIn), messages(facilities->messages),
      telemetry(facilities->telemetry), consent(facilities->consent), ads(*facilities->ads),
      products(facilities->products) {}
Devices::~Devices() = default;

namespace {
std::unique_ptr<Devices>& TheDevices() {
    static auto* devices = new std::unique_ptr(std::make_unique<Devices>()); // never destroyed
    return *devices;
}
} // namespace

Devices& Devices::Get() { return *TheDevices(); }
Devices& Devices::Use(DeviceFolders folders) { return *(TheDevices() = std::make_unique<Devices>(std::move(folders))); }

} // namespace platform
