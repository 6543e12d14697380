#include "content/ManifestManager.h"

#include "app/Environment.h"
#include "app/GameConstants.h"
#include "app/net/HttpRequestManager.h"
#include "app/ServiceLocator.h"
#include "app/util/GameFile.h"
#include "content/ContentFiles.h"
#include "content/PackedContent.h"
#include "content/SolidFile.h"
#include "platform/core/Log.h"
#include "platform/devices/Devices.h"

namespace client {

using game::ApplicationVersion;
using game::AssetManifest;
using namespace std::chrono_literals;
using platform::Task;

namespace {

ApplicationVersion ParseOrZero(std::string_view text) {
    if (text.empty()) return {}; // not an error: the service may publish no content
    return game::ParseApplicationVersion(text).value_or(ApplicationVersion());
}

/// Reads a file. Returns none if it is missing, empty or unreadable.
std::optional<std::string> ReadIfExists(const std::filesystem::path& path) {
    if (!ExistsWithLength(path)) return std::nullopt;
    auto text = ReadAllText(path);
    return text ? std::optional(std::move(*text)) : std::nullopt;
}

void Write(const std::filesystem::path& path, std::string_view contents) {
    if (const auto written = WriteAllText(path, contents); !written) throw std::runtime_error(written.error());
}

void Delete(const std::filesystem::path& path) {
    std::error_code error;
    std::filesystem::remove(path, error);
}

std::optional<AssetManifest> ReadManifest(const std::filesystem::path& path) {
    const auto bytes = ReadIfExists(path);
    if (!bytes) return std::nullopt;
    AssetManifest manifest;
    if (manifest.ParseFromString(*bytes)) return manifest;
    logger.Error("Caught parse error while reading cached manifest, will force reload not a manifest");
    return std::nullopt;
}

/// The paths of a download. Until the new file is complete and validated, it is stored next to the target file.
struct PendingDownload {
    std::filesystem::path targetFile, newFile, versionFile;
    explicit PendingDownload(const std::filesystem::path& targetFile)
        : targetFile(targetFile), newFile(targetFile), versionFile(targetFile) {
        newFile += ".new";
        versionFile += ".new.version";
    }
};

Task<void> Fetch(std::string url, std::string version, PendingDownload pending) {
    Delete(pending.versionFile);
    const HttpOptions options{.cacheBust = true, .retry = true, .isDownload = true};
    const auto response = co_await ServiceLocator::Requests->Get(std::move(url), options);
    if (!response.Success) co_return;
    Write(pending.newFile, response.Bytes);
    Write(pending.versionFile, version);
}

/// Downloads a file. Returns whether it has arrived before the timeout. After the timeout, the download continues, and
/// the next start uses the file.
Task<bool> DownloadWithTimeout(std::string url, std::string version, PendingDownload pending) {
    const auto isDownloaded = [&] { return ReadIfExists(pending.versionFile) == version; };
    if (isDownloaded()) co_return true;
    const auto& requests = ServiceLocator::Requests;
    const Holds::Hold requestHold = requests->Await();
    const auto download = Fetch(std::move(url), version, pending);
    const auto timeout = !ExistsWithLength(pending.targetFile) ? 12s : requests->AcceptsRequests() ? 1s : 0s;
    // If the download has failed, for example because the disk is full, `Result` throws the exception again.
    if (co_await EndsWithin(download, timeout)) (void)download.Result();
    co_return isDownloaded();
}

/// Returns the version of an asset in the manifest. Returns an empty string for an unknown asset.
std::string FindAssetVersion(const AssetManifest& manifest, std::string_view asset) {
    for (const auto& [name, details] : manifest.contents())
        if (std::string_view(name).substr(name.starts_with('/')) == asset) return details.version();
    return {};
}

/// Returns the time at which the records in the file were compiled; the earliest possible time if the file cannot be
/// read.
platform::Time ReadBuildTime(const std::filesystem::path& container) {
    const auto file = SolidFile::Open(container);
    game::EntityTemplateIndex index;
    return file && index.ParseFromString(file->GlobalMeta()) ? game::ToTime(index.built_on()) : platform::EarliestTime;
}

bool IsPackedContentNewer() {
    return ReadBuildTime(PackedContentFolder() / ContentFiles::GameDataZipName) >
           ReadBuildTime(ManifestManager::ManifestDataPath().parent_path() / ContentFiles::GameDataZipName);
}

/// Copies the records that are packed with the game, and their manifest, to the folder for downloads.
void InstallPackedRecords(const AssetManifest& packed) {
    const auto installed = InstallPackedContent(
        PackedContentFolder(), ManifestManager::ManifestDataPath().parent_path(), ParseOrZero(packed.version()));
    if (installed) return;
    // Throws if the disk is full, because a download would fail too.
    if (IsHDFull(installed.error())) throw std::runtime_error(installed.error());
    logger.Error("Failed to use the content that came with the game: {}", installed.error());
}

std::string ManifestUrl(const std::string& host, const ApplicationVersion& version) {
    return fmt::format("{}/Manifests/{}/manifest-{}-{}.bytes", AddressOfHost(host), GameConstants::EnvName,
                       Environment::Current->Platform, ToVersionString(version));
}

} // namespace

ApplicationVersion DeriveRequiredVersion(const game::ApplicationConfiguration& configuration,
                                         const ApplicationVersion& appVersion) {
    std::optional<ApplicationVersion> highest;
    const std::string* manifestVersion = &configuration.default_manifest_version();
    for (const auto& [key, mappedVersion] : configuration.manifest_version_map()) {
        const auto firstAppVersion = ParseOrZero(key);
        if (!IsAtleast(appVersion, firstAppVersion) || (highest && !IsAfter(firstAppVersion, *highest))) continue;
        highest = firstAppVersion;
        manifestVersion = &mappedVersion;
    }
    return ParseOrZero(*manifestVersion);
}

std::filesystem::path ManifestManager::ManifestDataPath() {
    return platform::Devices::Get().store.Folder() / ContentFiles::ManifestFileName;
}

Task<bool> ManifestManager::Init(game::GlobalConfiguration configuration, ApplicationVersion appVersion) {
    const auto packedManifest = ReadManifest(PackedContentFolder() / ContentFiles::ManifestFileName);
    auto requiredVersion = DeriveRequiredVersion(configuration.android(), appVersion);
    // If the service publishes no content, it does not name a version. Then the packed content is used.
    if (packedManifest && IsExactly(requiredVersion, ApplicationVersion()))
        requiredVersion = ParseOrZero(packedManifest->version());
    logger.Info("We require manifest version {}", ToVersionString(requiredVersion));
    const auto hasRequiredVersion = [&](const std::optional<AssetManifest>& manifest) {
        return manifest && IsExactly(ParseOrZero(manifest->version()), requiredVersion);
    };
    auto cachedManifest = ReadManifest(ManifestDataPath());
    if (cachedManifest) logger.Info("Loaded cached manifest {}", cachedManifest->version());
    if (!hasRequiredVersion(cachedManifest) && !hasRequiredVersion(packedManifest)) {
        if (cachedManifest) logger.Info("Manifest was not the right version, we'll download the latest");
        if (co_await Download(ManifestUrl(configuration.cdn_url(), requiredVersion), requiredVersion)) co_return true;
    }
    // Uses the content with the required version. If there is none, uses the newest.
    if (packedManifest && (hasRequiredVersion(packedManifest) ||
                           (!hasRequiredVersion(cachedManifest) && (!cachedManifest || IsPackedContentNewer())))) {
        InstallPackedRecords(*packedManifest);
        cachedManifest = packedManifest;
    }
    if (!cachedManifest) co_return false;
    loadedVersion = ParseOrZero(cachedManifest->version());
    PrepareManifest(*cachedManifest);
    co_return true;
}

Task<bool> ManifestManager::Download(std::string url, ApplicationVersion requiredVersion) {
    logger.Info("Beginning download of manifest from {}", url);
    const PendingDownload pending(ManifestDataPath());
    if (!co_await DownloadWithTimeout(url, ToVersionString(requiredVersion), pending)) {
        logger.Error("Failed to download manifest from url {}", url);
        co_return false;
    }
    Delete(pending.versionFile);
    const std::string bytes = ReadIfExists(pending.newFile).value_or("");
    Delete(pending.newFile);
    logger.Info("Successfully fetched manifest {}", bytes.size());
    // A truncated manifest can still be parsed, but lacks entries. So this also checks for the entry of the game data.
    AssetManifest manifest;
    if (!manifest.ParseFromString(bytes) || FindAssetVersion(manifest, ContentFiles::GameDataManifestPath).empty()) {
        logger.Error("Caught parse error while reading cached downloaded manifest, will force reload not a manifest");
        co_return false;
    }
    logger.Info("Successfully downloaded and decompressed manifest! {}", manifest.version());
    Write(ManifestDataPath(), bytes);
    loadedVersion = requiredVersion;
    PrepareManifest(manifest);
    co_return true;
}

void ManifestManager::PrepareManifest(const AssetManifest& manifest) {
    loadedDetails.clear();
    for (const auto& [name, details] : manifest.contents())
        loadedDetails[name.starts_with('/') ? name.substr(1) : name] = details;
    // Uses the records packed with the game if the manifest's records have another schema. Records with another schema
    // may need code that this version of the game lacks.
    const std::string schema = FindAssetVersion(manifest, ContentFiles::SchemaManifestPath);
    const auto packedManifest = ReadManifest(PackedContentFolder() / ContentFiles::ManifestFileName);
    if (schema.empty() || !packedManifest ||
        FindAssetVersion(*packedManifest, ContentFiles::SchemaManifestPath) == schema)
        return;
    InstallPackedRecords(*packedManifest);
    Write(ManifestDataPath(), manifest.SerializeAsString());
    loadedDetails[std::string(ContentFiles::GameDataManifestPath)].set_version(
        FindAssetVersion(*packedManifest, ContentFiles::GameDataManifestPath));
}

const game::AssetManifestDetails* ManifestManager::GetVersionDetails(std::string_view assetName) const {
    const auto details = loadedDetails.find(assetName);
    return details == loadedDetails.end() ? nullptr : &details->second;
}

std::string ManifestManager::GetRequiredVersion(std::string_view assetName) const {
    const auto* details = GetVersionDetails(assetName);
    return details ? details->version() : std::string();
}

std::string ManifestManager::LoadedVersionString() const {
    return loadedVersion ? ToVersionString(*loadedVersion) : "none";
}

Task<LoadManifestFileResult> ManifestManager::LoadFileDefinedInManifest(
    std::string assetName, std::filesystem::path versionFile, std::filesystem::path dataFile,
    std::function<std::string(const ApplicationVersion&)> urlFor, bool force, FindFault findFault) {
    LoadManifestFileResult result;
    if (!ServiceLocator::Manifest) {
        logger.Error("No service locator manifest, will not load requested file: {}", assetName);
        co_return result;
    }
    const std::string requiredVersionText = ServiceLocator::Manifest->GetRequiredVersion(assetName);
    if (requiredVersionText.empty()) {
        logger.Error("We couldn't figure out which version to download. Has the manifest been setup properly for the "
                     "assetName: {}",
                     assetName);
        co_return result;
    }
    result.RequiredVersion = ParseOrZero(requiredVersionText);
    if (const auto text = ReadIfExists(versionFile)) {
        result.LoadedVersion = ParseOrZero(*text);
        logger.Info("Found cached content at version {}", ToVersionString(*result.LoadedVersion));
    }

    const bool isCurrent = result.LoadedVersion && IsExactly(*result.LoadedVersion, result.RequiredVersion);
    if (force || !isCurrent || !ExistsWithLength(dataFile)) {
        const std::string version = ToVersionString(result.RequiredVersion), url = urlFor(result.RequiredVersion);
        logger.Info("Beginning fetch of new game file version {}", version);
        logger.Info("Fetching from url {}", url);
        const PendingDownload pending(dataFile);
        if (!co_await DownloadWithTimeout(url, version, pending)) {
            logger.Error("Failed to load game data zip from {}", url);
            co_return result;
        }
        Delete(pending.versionFile);
        if (const auto fault = findFault ? findFault(pending.newFile) : std::nullopt) {
            logger.Error("The download from {} is unusable: {}", url, *fault);
            Delete(pending.newFile);
            co_return result;
        }
        // Deletes the version file before the data is replaced, and writes it again afterwards. If the game is
        // interrupted in between, no version file names the wrong version.
        Delete(versionFile);
        result.LoadedVersion.reset();
        if (const auto moved = MoveFile(pending.newFile, dataFile); !moved) throw std::runtime_error(moved.error());
        logger.Info("Wrote {}", dataFile.string());
        Write(versionFile, version);
        logger.Info("Wrote version file to {}", versionFile.string());
        result.LoadedVersion = result.RequiredVersion;
    }
    result.succeeded = ExistsWithLength(dataFile);
    if (!result.succeeded) logger.Error("Failed to setup data file appropriately at: {}", dataFile.string());
    co_return result;
}

} // namespace client
