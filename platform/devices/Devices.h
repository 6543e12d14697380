#pragma once

#include "platform/devices/DeviceStore.h"

namespace platform {

class AdNetwork;
class ConsentGate;
class DeviceHost;
class MessageHub;
class ProductStore;
class SignInProviders;
class SystemServices;
class Telemetry;

/// Everything outside the game that the device offers: `Devices::Get().host.IsOnline()`.
class Devices {
public:
    explicit Devices(DeviceFolders folders = {});
    ~Devices();

    /// Returns the current device. Before the first call of Use, that is a device without folders.
    static Devices& Get();
    /// Replaces the device: at the program's start, and in tests that need a fresh one.
    static Devices& Use(DeviceFolders folders);

private:
    struct Facilities;
    std::unique_ptr<Facilities> facilities;

public:
    DeviceBridge& bridge;
    DeviceStore& store;
    DeviceHost& host;
    SystemServices& systemServices;
    SignInProviders& signIn;
    MessageHub& messages;
    Telemetry& telemetry;
    ConsentGate& consent;
    AdNetwork& ads;
    ProductStore& products;
};

} // namespace platform
