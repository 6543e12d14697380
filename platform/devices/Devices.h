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

/// The facilities of the device, such as ads, sign-in and the store. Example: `Devices::Get().host.IsOnline()`.
class Devices {
public:
    explicit Devices(DeviceFolders folders = {});
    ~Devices();

    /// Returns the current device. Before the first call of Use, this is a device that stores no files.
    static Devices& Get();
    /// Replaces the current device with a new one, and returns it. Called at the program's start and by tests.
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
