#include "app/Environment.h"

#include "app/GameConstants.h"
#include "app/net/HttpRequestManager.h"
#include "app/RemoteValues.h"
#include "app/ServiceLocator.h"
#include "app/util/ApplicationVersion.h"
#include "app/util/GameFile.h"
#include "app/util/Json.h"
#include "app/util/StringUtils.h"
#include "platform/core/Log.h"
#include "platform/devices/DeviceHost.h"
#include "platform/devices/Devices.h"

using platform::Devices;
using platform::Task;

namespace client {

namespace {

struct NamedType {
    std::string_view name;
    EnvironmentType type;
    LogLevel level;
};
constexpr NamedType namedTypes[] = {{"prod", EnvironmentType::Production, LogLevel::Error},
                                    {"dev", EnvironmentType::Dev, LogLevel::Info},
                                    {"local", EnvironmentType::Local, LogLevel::On}};

/// Languages that the services support. IW, IN and SH are outdated codes for Hebrew, Indonesian and Serbo-Croatian.
constexpr std::string_view supportedLanguages =
    "AF AR EU BE BG CA ZH CS DA NL EN ET FO FI FR DE EL IW HU IS IN IT JA KO LV "
    "LT NO PL PT RO RU SH SK SL ES SV TH TR UK VI";

std::expected<json::object, std::string> ReadSettings() {
    const auto& store = Devices::Get().store;
    const auto packed = store.ReadInstalledFile("Environment/settings.json");
    if (!packed) return std::unexpected("Environment/settings.json is missing");
    auto settings = ParseJsonObject(*packed);
    if (!settings || !store.HasFolder()) return settings;

    const auto path = store.Folder() / "settings.json";
    if (!ExistsWithLength(path)) return settings;
    const auto text = ReadAllText(path);
    if (!text) return std::unexpected(text.error());
    const auto overrides = ParseJsonObject(*text);
    if (!overrides) return std::unexpected(path.string() + ": " + overrides.error());
    for (const auto& [name, value] : *overrides) (*settings)[name] = value;
    return settings;
}

} // namespace

std::expected<Environment, std::string> Environment::Parse(std::string_view text, std::string_view envName) {
    Environment environment;
    for (const auto part : std::views::split(text, '\n')) {
        const std::string_view line = Trim(std::string_view(part));
        const size_t equals = line.find('=');
        const std::string_view key = line.substr(0, equals);
        if (key != "version" && key != "built_on" && key != "bl_version") continue;
        if (equals == std::string_view::npos)
            return std::unexpected(fmt::format("{} has no value in environment.txt", key));
        const std::string_view rest = line.substr(equals + 1), value = rest.substr(0, rest.find('='));
        if (key == "version")
            environment.AppVersion = game::ParseApplicationVersion(value).value_or(game::ApplicationVersion());
        else
            (key == "built_on" ? environment.BuiltOnString : environment.BirchloftVersion) = value;
    }
    if (const auto* named = std::ranges::find(namedTypes, envName, &NamedType::name); named != std::end(namedTypes)) {
        environment.Type = named->type;
        environment.MinLogLevel = named->level;
    }
    return environment;
}

std::expected<void, std::string> Environment::Load() {
    const auto text = Devices::Get().store.ReadInstalledFile("Environment/environment.txt");
    if (!text) return std::unexpected("Environment/environment.txt is missing");
    auto environment = Parse(*text, GameConstants::EnvName);
    if (!environment) return std::unexpected(environment.error());
    auto settings = ReadSettings();
    if (!settings) return std::unexpected(settings.error());
    environment->settings = std::move(*settings);
    Current = std::make_shared<Environment>(std::move(*environment));
    return {};
}

bool Environment::IsReviewableBuild() const {
    return !AppVersion || !LatestVersion || IsAfter(*AppVersion, *LatestVersion);
}

int Environment::RateAppVersion() {
    return RemoteValues::Setting("rate_app_version", GameConstants::DefaultAppReviewVersion);
}
int Environment::SuspendReloadSeconds() {
    return RemoteValues::Setting("suspend_reload_seconds", GameConstants::DefaultSuspendReloadSeconds);
}
bool Environment::DoLocalImageVerification() { return RemoteValues::Setting("do_local_image_verification", 0) > 0; }

std::string Environment::AssetBasePath() const {
    if (!Configuration) throw std::logic_error("the remote configuration with the content URL is not loaded yet");
    return AddressOfHost(Configuration->cdn_url()) + "/Assets";
}

std::string Environment::AssetPath() const {
    return fmt::format("{}/{}/{}/", AssetBasePath(), GameConstants::EnvName, Platform);
}

std::string Environment::MainPlayerStateBlobName() {
    return fmt::format("PlayerState-{}", GameConstants::GameDataVersion);
}

std::string Environment::Setting(std::string_view name) const { return SafeGetString(settings, name); }

bool Environment::AdjustSandboxMode() { return !GameConstants::IsReleaseBuild; }
bool Environment::FTUEDebugEnabled() { return !GameConstants::IsReleaseBuild; }
bool Environment::AdTestMode() const { return adTestOverride.value_or(!GameConstants::IsReleaseBuild); }

int Environment::AndroidVersion() { return Devices::Get().host.Facts().systemLevel; }
std::string Environment::DeviceId() { return Devices::Get().host.DeviceId(); }

std::string Environment::SystemLocale() {
    const std::string locale = ReplaceAll(Devices::Get().host.Facts().locale, "_", "-");
    return locale.empty() ? "en-US" : locale;
}

std::string Environment::DeviceLanguageApproximate() {
    const auto facts = Devices::Get().host.Facts();
    std::string code = facts.Language();
    for (char& letter : code) letter = char(std::toupper(letter));
    if (code == "HE") code = "IW";
    if (code == "ID") code = "IN";
    if (code == "NB" || code == "NN") code = "NO";
    if (code == "SR" || code == "HR" || code == "BS") code = "SH";
    if (code == "ZH" && !facts.Region().empty()) return "EN"; // the services support neither of the Chinese scripts
    return code.size() == 2 && supportedLanguages.contains(code) ? code : "EN";
}

Task<std::string> Environment::GetAdvertisingIdentifierAsync() {
    const auto answer = co_await Devices::Get().host.AdvertisingId();
    if (answer) co_return *answer;
    const auto& error = answer.error();
    throw std::runtime_error(error.code == platform::DeviceError::absent ? "Advertising is not supported"
                                                                         : error.message);
}

Task<void> Environment::FetchAdvertisingId() {
    try {
        const std::string id = co_await GetAdvertisingIdentifierAsync();
        if (Current) Current->advertisingId = id;
    } catch (const std::exception& error) {
        logger.Error("Caught an exception getting android advertising id {}", error.what());
    }
}

Task<void> Environment::GetAndroidAppSetId() {
    if (Current) Current->AndroidAppSetId.clear();
    const auto answer = co_await Devices::Get().host.AppSetId();
    if (!answer) throw std::runtime_error(answer.error().message);
    if (Current) Current->AndroidAppSetId = *answer;
}

} // namespace client
