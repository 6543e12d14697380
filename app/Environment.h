#pragma once

#include "platform/core/Task.h"
#include "protocol/discovery.pb.h"
#include "protocol/values.pb.h"

#include <boost/json.hpp>

#include <expected>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace client {

enum class EnvironmentType { Unknown = 0, Local = 1, Dev = 2, Staging = 3, Production = 4 };

/// As preferences store them. A message is kept when its level is at least the one set.
enum class LogLevel : std::uint8_t { On, Trace, Debug, Info, Warn, Error, Fatal, Off };

/// What this build and this device are: read from the files packed with the game when it starts, completed by later
/// steps of the start-up.
class Environment {
public:
    /// Empty until the bootstrap step has loaded it.
    static inline std::shared_ptr<Environment> Current;
    static std::expected<void, std::string> Load();
    static bool Local() { return Current && Current->Type == EnvironmentType::Local; }

    /// From the lines "version=", "built_on=" and "bl_version=" of a text, and from the name of the environment.
    static std::expected<Environment, std::string> Parse(std::string_view text, std::string_view envName);

    std::optional<game::ApplicationVersion> AppVersion;
    std::string BuiltOnString;
    std::string BirchloftVersion = "Unknown";
    std::string LevelDataSet = "RevisedSet";
    std::string Platform = "android";
    EnvironmentType Type = EnvironmentType::Unknown;
    LogLevel MinLogLevel = LogLevel::On;

    // --- Filled in by later steps.
    std::optional<game::GlobalConfiguration> Configuration;
    std::optional<game::ApplicationVersion> LatestVersion;
    bool NewVersionIsAvailable = false;
    std::string RawOverrides; // what is set for this player alone, as received
    bool LogToTraceService = false;
    bool UnsampleLogs = false;

    bool IsProduction() const { return Type == EnvironmentType::Production; }
    bool IsDebugEnabled() const { return !IsProduction(); }
    /// Newer than everything published, as far as we know.
    bool IsReviewableBuild() const;

    // --- Decided for good.
    static constexpr bool AutoConfirmSocialNetworkConflict = true;
    static constexpr bool SaveAsJSON = true;
    static constexpr bool DualSaveGameState = true;
    static constexpr bool ShowSplashPage = true;
    static constexpr bool DoAppReview = true;
    static constexpr bool DoSoftAppReview = false;
    static constexpr bool PromptAppReview = false;
    static constexpr bool Prompt = false;

    // --- Values that can be changed remotely.
    static int RateAppVersion();
    static int SuspendReloadSeconds();
    static bool DoLocalImageVerification();

    // --- Paths and names.
    /// Only once the configuration is known.
    std::string AssetBasePath() const;
    /// The root of what is loaded over the network, with "/" at the end.
    std::string AssetPath() const;
    static std::string MainPlayerStateBlobName();
    static std::vector<std::string> SaveStateBlobNames() { return {MainPlayerStateBlobName()}; }
    static std::vector<std::string> FacebookTokenPermissions() { return {"public_profile", "user_friends", "email"}; }
    static std::string_view GetNonEditorPlatform() { return "android"; }

    // --- Settings: keys and addresses, from Environment/settings.json. A file "settings.json" in the game's own folder
    // changes single ones. They never go into a log.
    std::string Setting(std::string_view name) const;
    /// The pass phrase of saves, and the salt that signs requests.
    std::string DozoZaduSessionId() const { return Setting("DozoZaduSessionId"); }
    /// The salt that signs requests of teams.
    std::string XCodeBuildVersion() const { return Setting("XCodeBuildVersion"); }
    std::string AdjustToken() const { return Setting("AdjustAndroidKey"); }
    static bool AdjustSandboxMode();
    static bool FTUEDebugEnabled();

    // --- The device.
    static int AndroidVersion();
    static bool IsAboveAndroidNougat() { return AndroidVersion() > AndroidVersionNougatMax; }
    static bool IsAndroidNougatOrBelow() { return AndroidVersion() <= AndroidVersionNougatMax; }
    static bool IsAndroidNougat() { return AndroidVersion() >= AndroidVersionNougatMin && IsAndroidNougatOrBelow(); }
    static std::string DeviceId();
    /// "pt-BR"
    static std::string SystemLocale();
    /// Two capital letters; "EN" for a language that the services don't know.
    static std::string DeviceLanguageApproximate();
    /// The device's id until the platform has told the advertising id, and when it cannot.
    std::string AdvertisingId() const { return advertisingId.value_or(DeviceId()); }
    /// Fails with the platform's reason.
    static platform::Task<std::string> GetAdvertisingIdentifierAsync();
    /// Only for players who have agreed to be known by it.
    static platform::Task<void> FetchAdvertisingId();
    /// Asks for the id that all games of one maker share; it arrives in AndroidAppSetId.
    static platform::Task<void> GetAndroidAppSetId();
    std::string AndroidAppSetId;

    // --- Switches for developers, forgotten when the game ends.
    bool AdTestMode() const;
    bool DoSimulatedAds() const { return adTestOverride.value_or(!IsProduction()); }
    void ToggleAdTestModeOverride() { adTestOverride = !AdTestMode(); }
    bool ComplianceDebugGeographyTestDevicesEnabled() const { return geographyOverride.value_or(!IsProduction()); }
    void ToggleComplianceDebugGeographyTestDevicesEnabledOverride() {
        geographyOverride = !ComplianceDebugGeographyTestDevicesEnabled();
    }

private:
    static constexpr int AndroidVersionNougatMin = 24;
    static constexpr int AndroidVersionNougatMax = 25;

    boost::json::object settings;
    std::optional<std::string> advertisingId;
    std::optional<bool> adTestOverride, geographyOverride;
};

} // namespace client
