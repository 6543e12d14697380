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
    if (text.empty()) return {}; // no version: the packed content is used
    return game::ParseApplicationVersion(text).value_or(ApplicationVersion());
}

/// Returns none if the file is missing or empty.
std::optional<std::string> ReadIfThere(const std::filesystem::path& path) {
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
    const auto bytes = ReadIfThere(path);
    if (!bytes) return std::nullopt;
    AssetManifest manifest;
    if (manifest.ParseFromString(*bytes)) return manifest;
    logger.Error("Caught parse error while reading cached manifest, will force reload not a manifest");
    return std::nullopt;
}

/// The paths of a download, which stays beside the target file until it is complete and checked.
struct PendingDownload {
    std::filesystem::path target, file, version;
    explicit PendingDownload(const std::filesystem::path& target) : target(target), file(target), version(target) {
        file += ".new";
        version += ".new.version";
    }
};

Task<void> Fetch(std::string url, std::string version, PendingDownload arrival) {
    Delete(arrival.version);
    const HttpOptions options{.cacheBust = true, .retry = true, .isDownload = true};
    const auto response = co_await ServiceLocator::Requests->Get(std::move(url), options);
    if (!response.Success) co_return;
    Write(arrival.file, response.Bytes);
    Write(arrival.version, version);
}

/// Downloads a file, with a timeout that is longer if the device has no older version. If the download ends after the
/// timeout, the next start uses it. Returns whether the file has been downloaded.
Task<bool> Bring(std::string url, std::string version, PendingDownload arrival) {
    const auto isHere = [&] { return ReadIfThere(arrival.version) == version; };
    if (isHere()) co_return true;
    const auto& requests = ServiceLocator::Requests;
    const Holds::Hold waits = requests->Await();
    const auto download = Fetch(std::move(url), version, arrival);
    const auto timeout = !ExistsWithLength(arrival.target) ? 12s : requests->AcceptsRequests() ? 1s : 0s;
    if (co_await EndsWithin(download, timeout)) (void)download.Result(); // throws if the disk is full
    co_return isHere();
}

/// Returns an empty string for an unknown asset.
std::string VersionIn(const AssetManifest& manifest, std::string_view asset) {
    for (const auto& [name, details] : manifest.contents())
        if (std::string_view(name).substr(name.starts_with('/')) == asset) return details.version();
    return {};
}

/// Returns when the records of a container were compiled.
platform::Time BuiltOn(const std::filesystem::path& container) {
    const auto file = SolidFile::Open(container);
    game::EntityTemplateIndex index;
    return file && index.ParseFromString(file->GlobalMeta()) ? game::ToTime(index.built_on()) : platform::EarliestTime;
}

bool IsPackedContentNewer() {
    return BuiltOn(PackedContentFolder() / ContentFiles::GameDataZipName) >
           BuiltOn(ManifestManager::ManifestDataPath().parent_path() / ContentFiles::GameDataZipName);
}

/// Installs the packed records and their manifest.
void InstallOwnContent(const AssetManifest& packed) {
    const auto installed = InstallPackedContent(
        PackedContentFolder(), ManifestManager::ManifestDataPath().parent_path(), ParseOrZero(packed.version()));
    if (installed) return;
    if (IsHDFull(installed.error())) throw std::runtime_error(installed.error()); // a download needs space as well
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
    const std::string* chosen = &configuration.default_manifest_version();
    for (const auto& [key, manifestVersion] : configuration.manifest_version_map()) {
        const auto since = ParseOrZero(key);
        if (!IsAtleast(appVersion, since) || (highest && !IsAfter(since, *highest))) continue;
        highest = since;
        chosen = &manifestVersion;
    }
    return ParseOrZero(*chosen);
}

std::filesystem::path ManifestManager::ManifestDataPath() {
    return platform::Devices::Get().store.Folder() / ContentFiles::ManifestFileName;
}

Task<bool> ManifestManager::Init(game::GlobalConfiguration configuration, ApplicationVersion appVersion) {
    const auto packed = ReadManifest(PackedContentFolder() / ContentFiles::ManifestFileName);
    auto requiredVersion = DeriveRequiredVersion(configuration.android(), appVersion);
    // A service that publishes no content names no version. The packed content is then the right one.
    if (packed && IsExactly(requiredVersion, ApplicationVersion())) requiredVersion = ParseOrZero(packed->version());
    logger.Info("We require manifest version {}", ToVersionString(requiredVersion));
    const auto isRequired = [&](const std::optional<AssetManifest>& manifest) {
        return manifest && IsExactly(ParseOrZero(manifest->version()), requiredVersion);
    };
    auto cached = ReadManifest(ManifestDataPath());
    if (cached) logger.Info("Loaded cached manifest {}", cached->version());
    if (!isRequired(cached) && !isRequired(packed)) {
        if (cached) logger.Info("Manifest was not the right version, we'll download the latest");
        if (co_await Download(ManifestUrl(configuration.cdn_url(), requiredVersion), requiredVersion)) co_return true;
    }
    // After an update of the game, the packed content may be newer than the one on the device.
    if (packed && (isRequired(packed) || (!isRequired(cached) && (!cached || IsPackedContentNewer())))) {
        InstallOwnContent(*packed);
        cached = packed;
    }
    if (!cached) co_return false;
    loadedVersion = ParseOrZero(cached->version());
    PrepareManifest(*cached);
    co_return true;
}

Task<bool> ManifestManager::Download(std::string url, ApplicationVersion requiredVersion) {
    logger.Info("Beginning download of manifest from {}", url);
    const PendingDownload arrival(ManifestDataPath());
    if (!co_await Bring(url, ToVersionString(requiredVersion), arrival)) {
        logger.Error("Failed to download manifest from url {}", url);
        co_return false;
    }
    Delete(arrival.version);
    const std::string bytes = ReadIfThere(arrival.file).value_or("");
    Delete(arrival.file);
    logger.Info("Successfully fetched manifest {}", bytes.size());
    AssetManifest manifest; // a truncated manifest may still parse, but lacks entries
    if (!manifest.ParseFromString(bytes) || VersionIn(manifest, ContentFiles::GameDataManifestPath).empty()) {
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
    // Records with another schema may need code that this version of the game lacks, so it keeps the packed records.
    const std::string schema = VersionIn(manifest, ContentFiles::SchemaManifestPath);
    const auto packed = ReadManifest(PackedContentFolder() / ContentFiles::ManifestFileName);
    if (schema.empty() || !packed || VersionIn(*packed, ContentFiles::SchemaManifestPath) == schema) return;
    InstallOwnContent(*packed);
    Write(ManifestDataPath(), manifest.SerializeAsString());
    loadedDetails[std::string(ContentFiles::GameDataManifestPath)].set_version(
        VersionIn(*packed, ContentFiles::GameDataManifestPath));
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
    const std::string required = ServiceLocator::Manifest->GetRequiredVersion(assetName);
    if (required.empty()) {
        logger.Error("We couldn't figure out which version to download. Has the manifest been setup properly for the "
                     "assetName: {}",
                     assetName);
        co_return result;
    }
    result.RequiredVersion = ParseOrZero(required);
    if (const auto text = ReadIfThere(versionFile)) {
        result.LoadedVersion = ParseOrZero(*text);
        logger.Info("Found cached content at version {}", ToVersionString(*result.LoadedVersion));
    }

    const bool isCurrent = result.LoadedVersion && IsExactly(*result.LoadedVersion, result.RequiredVersion);
    if (force || !isCurrent || !ExistsWithLength(dataFile)) {
        const std::string version = ToVersionString(result.RequiredVersion), url = urlFor(result.RequiredVersion);
        logger.Info("Beginning fetch of new game file version {}", version);
        logger.Info("Fetching from url {}", url);
        const PendingDownload arrival(dataFile);
        if (!co_await Bring(url, version, arrival)) {
            logger.Error("Failed to load game data zip from {}", url);
            co_return result;
        }
        Delete(arrival.version);
        if (const auto fault = findFault ? findFault(arrival.file) : std::nullopt) {
            logger.Error("What came from {} is of no use: {}", url, *fault);
            Delete(arrival.file);
            co_return result;
        }
        // Delete the version first and write it last, so that it never stands for other data, even if this is
        // interrupted.
        Delete(versionFile);
        result.LoadedVersion.reset();
        if (const auto moved = MoveFile(arrival.file, dataFile); !moved) throw std::runtime_error(moved.error());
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
