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

/// The levels of log messages. Messages below the chosen level are dropped: On keeps all messages, Off none. The
/// preferences store these values as numbers, so the order must not change.
enum class LogLevel : std::uint8_t { On, Trace, Debug, Info, Warn, Error, Fatal, Off };

/// Build and device information. Read from packed files when the game starts, completed by later start-up steps.
class Environment {
public:
    /// Empty until the bootstrap step has loaded it.
    static inline std::shared_ptr<Environment> Current;
    static std::expected<void, std::string> Load();
    static bool Local() { return Current && Current->Type == EnvironmentType::Local; }

    /// Parses the lines "version=", "built_on=" and "bl_version="; `envName` determines the type and the log level.
    static std::expected<Environment, std::string> Parse(std::string_view text, std::string_view envName);

    std::optional<game::ApplicationVersion> AppVersion;
    std::string BuiltOnString;
    std::string BirchloftVersion = "Unknown";
    std::string LevelDataSet = "RevisedSet";
    std::string Platform = "android";
    EnvironmentType Type = EnvironmentType::Unknown;
    LogLevel MinLogLevel = LogLevel::On;

    // --- Set by later start-up steps
    std::optional<game::GlobalConfiguration> Configuration;
    std::optional<game::ApplicationVersion> LatestVersion;
    bool NewVersionIsAvailable = false;
    std::string RawOverrides; // JSON text with settings that apply only to this player, as the service has sent it
    bool LogToTraceService = false;
    bool UnsampleLogs = false;

    bool IsProduction() const { return Type == EnvironmentType::Production; }
    bool IsDebugEnabled() const { return !IsProduction(); }
    /// Whether the build is newer than the latest published version. Returns true while the published version is
    /// unknown.
    bool IsReviewableBuild() const;

    // --- Constants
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
    /// Returns the root URL of all content. Throws until the configuration is known.
    std::string AssetBasePath() const;
    /// Returns the root URL of downloaded assets, with "/" at the end.
    std::string AssetPath() const;
    static std::string MainPlayerStateBlobName();
    static std::vector<std::string> SaveStateBlobNames() { return {MainPlayerStateBlobName()}; }
    static std::vector<std::string> FacebookTokenPermissions() { return {"public_profile", "user_friends", "email"}; }
    static std::string_view GetNonEditorPlatform() { return "android"; }

    // --- Settings: keys and URLs from Environment/settings.json. A "settings.json" in the game's data folder overrides
    // single values. Never log them.
    std::string Setting(std::string_view name) const;
    /// The pass phrase with which saves are encrypted. Also the salt for the signatures of requests.
    std::string DozoZaduSessionId() const { return Setting("DozoZaduSessionId"); }
    /// The salt with which the service signs rewards for helping a team member.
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
    /// Returns the device's locale, such as "pt-BR".
    static std::string SystemLocale();
    /// Returns the device's language as two capital letters; "EN" if the services do not support it.
    static std::string DeviceLanguageApproximate();
    /// Returns the advertising id. Returns the device id if there is no advertising id, or if it is not known yet.
    std::string AdvertisingId() const { return advertisingId.value_or(DeviceId()); }
    /// Asks the device for its advertising id. Throws if there is none.
    static platform::Task<std::string> GetAdvertisingIdentifierAsync();
    /// Requests the id that AdvertisingId() returns. Requires the player's consent.
    static platform::Task<void> FetchAdvertisingId();
    /// Requests the id that all apps of the publisher share on this device, and stores it in AndroidAppSetId.
    static platform::Task<void> GetAndroidAppSetId();
    std::string AndroidAppSetId;

    // --- Developer switches, not saved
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
