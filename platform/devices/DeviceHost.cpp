#include "platform/devices/DeviceHost.h"

#include "platform/core/Files.h"
#include "platform/core/Log.h"

#include <openssl/rand.h>
#include <unicode/locid.h>
#include <unicode/ucurr.h>
#include <unicode/unistr.h>

namespace platform {

namespace {

std::string RandomId() {
    std::array<unsigned char, 16> bytes;
    if (RAND_bytes(bytes.data(), bytes.size()) != 1) throw std::runtime_error("cannot generate random numbers");
    return fmt::format("{:02x}", fmt::join(bytes, ""));
}

std::u16string Currency(const std::string& locale) {
    UErrorCode error = U_ZERO_ERROR;
    char16_t code[4] = {};
    ucurr_forLocale(locale.c_str(), code, std::size(code), &error);
    return U_SUCCESS(error) ? code : u"";
}

std::string ToUtf8(const icu::UnicodeString& text) {
    std::string result;
    return text.toUTF8String(result);
}

} // namespace

std::optional<DeviceFacts> DeviceFacts::ForPreset(std::string_view preset) {
    if (preset == "phone") return DeviceFacts();
    if (preset == "short") return DeviceFacts{.model = "Fern Mini", .screenHeight = 2208};
    if (preset == "tablet")
        return DeviceFacts{
            .model = "Fern Pad", .dpi = 264, .isTablet = true, .screenWidth = 2048, .screenHeight = 2732};
    return {};
}

std::string DeviceFacts::Language() const { return icu::Locale(locale.c_str()).getLanguage(); }
std::string DeviceFacts::Region() const { return icu::Locale(locale.c_str()).getCountry(); }
std::string DeviceFacts::CurrencyCode() const { return ToUtf8(Currency(locale).c_str()); }
std::string DeviceFacts::CurrencySymbol() const {
    UErrorCode error = U_ZERO_ERROR;
    int32_t length = 0;
    const auto* name =
        ucurr_getName(Currency(locale).c_str(), locale.c_str(), UCURR_SYMBOL_NAME, nullptr, &length, &error);
    return U_SUCCESS(error) ? ToUtf8({name, length}) : std::string();
}

DeviceFacts DeviceHost::Facts() const {
    const auto preset = DeviceFacts::ForPreset(bridge.Read<std::string>("DeviceHost.Preset", "phone"));
    return bridge.Read("DeviceHost.Facts", preset.value_or(DeviceFacts()));
}

bool DeviceHost::IsOnline() const { return bridge.Read("DeviceHost.IsOnline", true); }

std::string DeviceHost::DeviceId() {
    if (!deviceId.empty()) return deviceId;
    if (!store.HasFolder()) return deviceId = RandomId();
    const auto path = store.Folder() / "DeviceId";
    if (std::ifstream file(path); file >> deviceId) return deviceId;
    deviceId = RandomId();
    if (const int error = ReplaceFile(path, deviceId))
        logger.Error("Cannot store the device ID: {}", std::strerror(error));
    return deviceId;
}

Task<DeviceResult<std::string>> DeviceHost::AdvertisingId() {
    return bridge.Ask<std::string>("DeviceHost.AdvertisingId", {}, {});
}
Task<DeviceResult<std::string>> DeviceHost::AppSetId() {
    return bridge.Ask<std::string>("DeviceHost.AppSetId", {}, {});
}

void DeviceHost::SetTargetFrameRate(int framesPerSecond) {
    targetFrameRate = framesPerSecond;
    bridge.Send("DeviceHost.SetTargetFrameRate", {{"framesPerSecond", framesPerSecond}});
}

void DeviceHost::KeepScreenOn() { bridge.Send("DeviceHost.KeepScreenOn"); }

} // namespace platform
