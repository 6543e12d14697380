#pragma once

#include <string_view>

/// Build-time constants. Keys and other secrets are settings instead, see Environment.
namespace client::GameConstants {

/// Part of the names of the local save folder and of the cloud save.
constexpr int GameDataVersion = 11;
constexpr int AppId = 47;
constexpr int ProductId = 19;
constexpr int CompanyID = 1;
constexpr int ConfirmEmailTemplateId = 1;
constexpr int MaxChatMessageLen = 750;

// Defaults of values that can be changed remotely.
constexpr int DefaultAppReviewVersion = 3;
constexpr int DefaultSuspendReloadSeconds = 900;

/// "prod", "dev" or "local": decides the type of the environment and the paths of downloaded content.
constexpr std::string_view EnvName = "prod";
constexpr std::string_view AppName = "quibblets";
constexpr std::string_view AppDisplayName = "Quibblets";
constexpr std::string_view CompanyName = "Tarnwick";

constexpr std::string_view IOSBundleName = "com.tarnwick.quibblets";
constexpr std::string_view AndroidBundleName = "com.tarnwick.quibblets";
constexpr std::string_view CompanyWebsiteUrl = "https://tarnwick.example";
constexpr std::string_view IOSAppUrl = "https://tarnwick.example/quibblets/ios";
constexpr std::string_view AndroidAppUrl = "https://tarnwick.example/quibblets/android";
constexpr std::string_view SupportEmail = "support@tarnwick.example";

/// False in builds for developers. These have developer tools, test ads, complete logs and more.
inline bool IsReleaseBuild = true;
constexpr bool IsSimulatorBuild = false;
constexpr bool LoadETFromZipInEditor = false;

// Default values. The configuration that the service sends at start-up may change them. SocialOffline can only be
// changed here.
inline bool SocialOffline = false;
inline bool DoAutoLobbyReload = true;
inline bool CompressSocialCalls = true;
inline bool AreAdsEnabled = true;

} // namespace client::GameConstants
