#include "simulation/PlayerSaves.h"

#include "app/util/ApplicationVersion.h"
#include "app/util/GameFile.h"
#include "app/util/HashUtils.h"
#include "app/util/Lists.h"
#include "app/util/StringUtils.h"
#include "platform/core/Log.h"
#include "simulation/LastAction.h"
#include "simulation/SaveFiles.h"
#include "state/FormerOpponents.h"
#include "state/OldRecords.h"
#include "state/PlayerId.h"
#include "state/TrustedGains.h"

namespace client {

using game::Player;
using game::SaveState;
using game::ToTime;
using platform::Task;

namespace {

/// Moves a save to another account. Data that belongs to the account is taken from the account's previous save,
/// `previousSave`, which may be null.
void MoveToAccount(std::int64_t account, Player& save, const Player* previousSave) {
    game::ReplacePlayerId(save, save.id(), account);
    // An invitation link belongs to the account that created it. So `save` gets the link of its new account; an empty
    // link if that account has none.
    save.set_invite_link(previousSave ? previousSave->invite_link() : "");
    *save.mutable_invite_link_expires() =
        previousSave ? previousSave->invite_link_expires() : google::protobuf::Timestamp();
    if (previousSave) game::AdoptAccountData(save, *previousSave);
    // Removes the statistics of matches between the guest and this account, since both are the same player now.
    game::DeleteOpponent(save, account);
}

/// Whether `other` contains all actions of `save`.
bool ContainsSave(const Player& other, const Player& save) {
    return game::ProgressOf(save) == game::ProgressOf(other) || game::ContainsActionsOf(other, save);
}

} // namespace

PlayerSaves::PlayerSaves(SaveSettings saveSettings, std::int64_t playerId, std::string applicationVersion,
                         std::shared_ptr<SaveStateManager> cloud)
    : settings(std::move(saveSettings)), playerId(playerId), applicationVersion(std::move(applicationVersion)),
      cloud(std::move(cloud)), cipher(settings.passPhrase, settings.salt),
      file(SaveFiles::SavePathOf(settings.folder, playerId)) {
    writeResult.Resolve(true); // no save is being written yet
}

std::optional<PlayerSaves::LocalSave> PlayerSaves::ReadLocal() {
    std::error_code error;
    std::filesystem::create_directories(settings.folder, error);
    for (const auto& path : {file, WithExtension(SaveFiles::previous)}) {
        if (!ExistsWithLength(path)) continue;
        const auto bytes = ReadAllText(path);
        SaveState state;
        const bool isWhole = bytes && state.ParseFromString(*bytes);
        if (!isWhole) {
            logger.Error("Caught exception parsing local data {}", bytes ? "not a whole save" : bytes.error());
            logger.Error("Failed to parse local player data");
        }
        // Even a truncated file may still contain the complete player.
        auto player = Parse(state);
        if (path == file) isDamaged = !isWhole || !player;
        if (!player) continue;
        if (!state.has_last_modified()) logger.Warn("Local save state had empty last modified version");
        return LocalSave{std::move(*player), ToTime(state.last_modified()), path == file};
    }
    return {};
}

std::optional<Player> PlayerSaves::Parse(const SaveState& state) const {
    Player player;
    const std::string& binary = state.pay_load_binary();
    if (!binary.empty()) {
        const bool isWhole = state.meta_data().empty() || state.meta_data() == CreateMD5OfBytes(binary);
        // Without a checksum, damaged data may go unnoticed. So such a save is accepted only if it contains the
        // expected player id.
        const auto belongsToPlayer = [&] { return !state.meta_data().empty() || player.id() == playerId; };
        if (isWhole && player.ParseFromString(binary) && belongsToPlayer()) return player;
        logger.Error("Failed to parse player from metadata {}", isWhole ? "not a player" : "its checksum differs");
    }
    logger.Warn("Failed to parse player from binary data, falling back to json representation");
    const auto json = cipher.Decrypt(state.pay_load());
    player.Clear();
    if (!json || json->empty() || !google::protobuf::util::JsonStringToMessage(*json, &player).ok()) return {};
    return player;
}

void PlayerSaves::BackUpCurrentSave() {
    if (ExistsWithLength(file))
        (void)MoveFile(file, WithExtension(isDamaged ? SaveFiles::damaged : SaveFiles::previous));
    isDamaged = false;
}

Task<LoadedPlayer> PlayerSaves::Load() {
    std::optional<LocalSave> local = ReadLocal();
    std::optional<SaveState> remote;
    if (cloud) {
        const SaveStateFetchResult fetched = co_await cloud->Fetch(settings.blobName);
        if (!fetched.Successful) {
            logger.Error("Failed to fetch remote data");
            co_return LoadedPlayer{.error = FetchFailed};
        }
        remote = fetched.State;
    }

    // If the cloud still has the save that this device last loaded or uploaded, the local save is the latest one.
    std::optional<Player> player;
    if (remote && !remote->has_last_modified()) logger.Warn("Remote save state had empty last modified version");
    const auto savedFingerprints = local && local->isCurrent ? ReadFingerprints() : std::nullopt;
    fingerprints = savedFingerprints.value_or(CloudFingerprints());
    const std::string remoteChecksum = remote ? CreateMD5OfBytes(remote->pay_load_binary()) : "";
    if (const auto matchingFingerprint =
            std::ranges::find(fingerprints.possible, remoteChecksum, &Fingerprint::checksum);
        remote && matchingFingerprint != fingerprints.possible.end())
        RecordCloudSave(*matchingFingerprint);
    const bool isCloudSaveKnown = savedFingerprints && remoteChecksum == fingerprints.confirmed.checksum;
    const bool isFromOldVersion =
        local && !savedFingerprints && game::IsLegacyProgress(game::ProgressOf(local->player));
    if (remote && local &&
        (isCloudSaveKnown || (isFromOldVersion && local->modified > ToTime(remote->last_modified()))))
        logger.Info("Using local state since we have a newer version {} vs {}", platform::ToIsoText(local->modified),
                    platform::ToIsoText(ToTime(remote->last_modified())));
    else if (remote) {
        logger.Info("Using remote state since it is up to date");
        logger.Info("Remote version is {}", remote->application_version());
        const auto runningVersion =
            game::ParseApplicationVersion(applicationVersion).value_or(game::ApplicationVersion());
        if (!game::IsAtleast(runningVersion, remote->application_version()))
            co_return LoadedPlayer{.upgradeRequired = true};
        player = co_await Choose(*remote, local ? &*local : nullptr);
    }
    if (!player && local) player = std::move(local->player);
    if (player) // continues from the highest known version, since a lower one would look like an old save
        player->set_save_version(std::max({player->save_version(), fingerprints.confirmed.version,
                                           savedFingerprints ? savedFingerprints->confirmed.version : 0}));

    if (player && player->id() != playerId) {
        logger.Error("Id mismatch on disk");
        co_return LoadedPlayer{.error = "Id Mismatch"};
    }
    if (player) sharedProgress = game::ProgressOf(*player);
    BackUpCurrentSave();
    co_return LoadedPlayer{.player = std::move(player)};
}

void PlayerSaves::PrepareForSave(Player& player) {
    game::RecordSharedProgress(player, sharedProgress);
    player.set_save_version(player.save_version() + 1);
    *player.mutable_last_save_date() = game::ToTimestamp(settings.gameTime());
}

std::expected<void, std::string> PlayerSaves::Write(const Player& player, const std::filesystem::path& to) try {
    // The JSON is only a fallback, so a value that cannot be converted must not prevent the save.
    std::string json;
    if (const auto status = google::protobuf::util::MessageToJsonString(player, &json); !status.ok()) {
        logger.Error("Saving the player without JSON: {}", status.ToString());
        json.clear();
    }
    lastJson = cipher.Encrypt(json);
    lastBinary = player.SerializeAsString();
    lastFingerprint = FingerprintOf(player, lastBinary);

    SaveState state;
    state.set_application_version(applicationVersion);
    *state.mutable_last_modified() = player.last_save_date();
    state.set_pay_load(lastJson);
    state.set_meta_data(lastFingerprint.checksum);
    state.set_pay_load_binary(lastBinary);
    return WriteAllText(to, state.SerializeAsString());
} catch (const std::exception& error) { // returns the error, since an exception on the background thread would be lost
    return std::unexpected(error.what());
}

std::expected<void, std::string> PlayerSaves::SaveLocally(Player& player) {
    FinishWriting();
    PrepareForSave(player);
    auto written = Write(player, file);
    std::promise<bool> result;
    result.set_value(written.has_value());
    writing = result.get_future();
    writeResult = {};
    writeResult.Resolve(written.has_value());
    return written;
}

void PlayerSaves::SaveLocallySoon(Player& player, std::function<void(std::expected<void, std::string>)> done) {
    FinishWriting();
    PrepareForSave(player);
    struct Result {
        std::expected<void, std::string> written;
        std::promise<bool> isOnDisk;
    };
    const auto result = std::make_shared<Result>();
    writing = result->isOnDisk.get_future();
    writeResult = {};
    platform::MainLoop::Get().InBackground(
        // Serializing the record blocks the main thread for only a tenth of the time that copying it would take.
        [this, result, binary = player.SerializeAsString()] {
            Player copy;
            result->written = copy.ParseFromString(binary) ? Write(copy, file)
                                                           : std::unexpected("the serialized player cannot be parsed");
            // The destructor of PlayerSaves waits for this value, so `this` may no longer exist after this line.
            result->isOnDisk.set_value(result->written.has_value());
        },
        [result, writeResult = writeResult, done = std::move(done)]() mutable {
            writeResult.Resolve(result->written.has_value());
            done(result->written);
        });
}

bool PlayerSaves::IsWriting() const {
    return writing.valid() && writing.wait_for(std::chrono::seconds(0)) != std::future_status::ready;
}

std::expected<void, std::string> PlayerSaves::CopyToId(const SaveSettings& settings, std::int64_t from, std::int64_t to,
                                                       const std::string& applicationVersion) {
    auto source = std::make_shared<PlayerSaves>(settings, from, applicationVersion, nullptr)->ReadLocal();
    if (!source) return {};
    Player& player = source->player;
    const auto saves = std::make_shared<PlayerSaves>(settings, to, applicationVersion, nullptr);
    // An earlier start of the game may already have copied the save, and may then have been interrupted.
    const auto existing = saves->ReadLocal();
    const bool hasCopy = existing && ToTime(existing->player.install_date()) == ToTime(player.install_date());
    MoveToAccount(to, player, hasCopy ? &existing->player : nullptr);
    if (!hasCopy || existing->player.save_version() <= player.save_version()) return saves->SwitchTo(std::move(player));
    if (auto stored = saves->StorePendingGains(player); !stored) return stored;
    return ContainsSave(existing->player, player) ? std::expected<void, std::string>() : saves->StoreOtherSave(player);
}

std::expected<void, std::string> PlayerSaves::AdoptGuestSave(Player& guest, const std::optional<Player>& accountSave,
                                                             bool continuesGuestSave) {
    Player adopted = guest;
    if (auto stored = StorePendingGains(game::TransferGains(guest, playerId)); !stored) return stored;
    MoveToAccount(playerId, adopted, accountSave ? &*accountSave : nullptr);
    if (accountSave)
        if (auto written = Write(*accountSave, file); !written) return written;
    if (continuesGuestSave) return SwitchTo(std::move(adopted));
    return accountSave && ContainsSave(*accountSave, adopted) ? std::expected<void, std::string>()
                                                              : StoreOtherSave(adopted);
}

std::expected<void, std::string> PlayerSaves::SavePointer() const {
    auto written = WriteAllText(settings.folder / SaveFiles::lastCreatedPlayer, std::to_string(playerId));
    if (!written) logger.Error("Caught error saving active player point to disk {}", written.error());
    return written;
}

Task<void> PlayerSaves::SaveRemotely() {
    if (!cloud) co_return;
    isRemoteSaveDue = true;
    if (isSavingRemotely) co_return; // the upload loop that is already running also uploads the latest save
    isSavingRemotely = true;
    while (std::exchange(isRemoteSaveDue, false)) {
        try {
            co_await UploadLastSave();
        } catch (const std::exception& error) {
            logger.Error("Caught exception during remote save back {}", error.what());
        }
    }
    isSavingRemotely = false;
}

Task<void> PlayerSaves::UploadLastSave() {
    if (!co_await cloud->ValidateSession()) {
        logger.Warn("Session became invalid. Preventing save back");
        co_return;
    }
    while (IsWriting()) co_await WhenWritten();
    // These are copied, since the next save may be written during the upload.
    const std::string json = lastJson, binary = lastBinary;
    const Fingerprint sentFingerprint = lastFingerprint;
    sentBytes = json.size() + binary.size();
    const platform::Seconds saveTime = platform::MainLoop::Get().RealTime();
    // Records that the cloud may contain this save, in case the save arrives but the response gets lost.
    fingerprints.possible.push_back(sentFingerprint);
    sharedProgress = sentFingerprint.progress;
    WriteFingerprints();
    if (co_await cloud->Save(settings.blobName, json, binary)) {
        RecordCloudSave(sentFingerprint);
        lastRemoteSave = saveTime;
    }
    if (!std::exchange(hasArchived, true)) co_await cloud->Archive(settings.blobName, json, binary);
}

Task<void> PlayerSaves::CheckSession() {
    if (cloud) co_await cloud->ValidateSession();
}

// --- Choosing between the saves of several devices

PlayerSaves::Fingerprint PlayerSaves::FingerprintOf(const Player& player, std::string_view binary) {
    return {CreateMD5OfBytes(binary), game::ProgressOf(player), player.save_version()};
}

std::optional<PlayerSaves::CloudFingerprints> PlayerSaves::ReadFingerprints() const {
    const auto text = ReadAllText(WithExtension(SaveFiles::cloud));
    if (!text) return {};
    std::istringstream lines(*text);
    std::vector<Fingerprint> loaded;
    for (std::string checksum, progress; std::getline(lines, checksum) && std::getline(lines, progress);) {
        // Older versions did not write a version number after the checksum.
        const std::size_t end = std::min(checksum.find(' '), checksum.size());
        const int version =
            ParseNumber<int>(std::string_view(checksum).substr(std::min(end + 1, checksum.size()))).value_or(0);
        loaded.push_back({checksum.substr(0, end), progress, version});
    }
    if (loaded.empty()) return {};
    return CloudFingerprints{loaded.front(), {loaded.begin() + 1, loaded.end()}};
}

void PlayerSaves::WriteFingerprints() {
    constexpr std::size_t maxFingerprints = 100;
    if (fingerprints.possible.size() > maxFingerprints)
        fingerprints.possible.erase(fingerprints.possible.begin(), fingerprints.possible.end() - maxFingerprints);
    std::string text;
    const auto add = [&](const Fingerprint& fingerprint) {
        text += fmt::format("{} {}\n{}\n", fingerprint.checksum, fingerprint.version, fingerprint.progress);
    };
    add(fingerprints.confirmed);
    std::ranges::for_each(fingerprints.possible, add);
    // Written without fsync, so a power failure can destroy the file. The next start then compares the local save with
    // the one in the cloud.
    if (const int error = platform::ReplaceFileQuickly(WithExtension(SaveFiles::cloud), text))
        logger.Error("Failed to write the fingerprints of the cloud saves: {}", std::strerror(error));
}

void PlayerSaves::RecordCloudSave(Fingerprint cloudSave) {
    std::erase_if(fingerprints.possible,
                  [&](const Fingerprint& other) { return other.checksum == cloudSave.checksum; });
    if (!fingerprints.confirmed.checksum.empty()) fingerprints.possible.push_back(fingerprints.confirmed);
    fingerprints.confirmed = std::move(cloudSave);
    WriteFingerprints();
}

Task<std::optional<Player>> PlayerSaves::Choose(SaveState remote, const LocalSave* local) {
    std::optional<Player> cloudPlayer = Parse(remote);
    if (cloudPlayer && cloudPlayer->id() != playerId) {
        logger.Error("The save in the cloud belongs to another player");
        cloudPlayer.reset();
    }
    if (!cloudPlayer) co_return std::nullopt;
    const Fingerprint remoteFingerprint = FingerprintOf(*cloudPlayer, remote.pay_load_binary());
    if (!local) {
        RecordCloudSave(remoteFingerprint);
        co_return cloudPlayer;
    }
    const SaveChoice choice = Compare(*local, *cloudPlayer, remoteFingerprint);
    const bool isAsked = choice == SaveChoice::AskPlayer;
    const bool continuesLocal =
        isAsked ? co_await AskWhichSaveToContinue(*cloudPlayer, *local, ToTime(remote.last_modified()))
                : choice == SaveChoice::Local;
    Player chosen = local->player, abandoned = std::move(*cloudPlayer);
    if (!continuesLocal) std::swap(chosen, abandoned);
    // Stores the abandoned save. The settings offer it to the player, who can still undo a wrong choice.
    if (isAsked || game::LacksActionsOf(chosen, abandoned))
        if (const auto stored = StoreOtherSave(abandoned); !stored) throw std::runtime_error(stored.error());
    if (const auto stored = StorePendingGains(abandoned); !stored) throw std::runtime_error(stored.error());
    RecordCloudSave(remoteFingerprint);
    if (isAsked) game::RecordChoice(chosen, abandoned);
    co_return chosen;
}

SaveChoice PlayerSaves::Compare(const LocalSave& local, const Player& cloudPlayer,
                                const Fingerprint& remoteFingerprint) const {
    const Player& localPlayer = local.player;
    const Fingerprint& confirmed = fingerprints.confirmed;
    const std::string progress = game::ProgressOf(localPlayer);
    const bool hasNewActions =
        confirmed.checksum.empty() ? !game::IsLegacyProgress(progress) : progress != confirmed.progress;
    return ChooseSave({.cloudContainsLocal = ContainsSave(cloudPlayer, localPlayer),
                       .localContainsCloud = game::ContainsActionsOf(localPlayer, cloudPlayer),
                       .hasNewLocalActions = hasNewActions && local.isCurrent,
                       .isCloudRolledBack = remoteFingerprint.version < confirmed.version,
                       .hasUniqueLocalActions = game::LacksActionsOf(cloudPlayer, localPlayer) &&
                                                !game::WasChosenOver(cloudPlayer, localPlayer)});
}

Task<bool> PlayerSaves::AskWhichSaveToContinue(Player cloudPlayer, LocalSave local, game::Time cloudModified) const {
    logger.Info("The local save and the cloud save have diverged");
    co_return settings.chooseSave ? co_await settings.chooseSave(local.player, cloudPlayer)
                                  : local.modified > cloudModified;
}

std::expected<void, std::string> PlayerSaves::StorePendingGains(const Player& abandoned) {
    Player pending = LoadPendingGains().value_or(Player());
    game::AddPendingGains(pending, abandoned);
    if (pending.trusted_gains().empty() && pending.counters().empty()) return {};
    return WriteAllText(WithExtension(SaveFiles::left), pending.SerializeAsString());
}

std::optional<Player> PlayerSaves::LoadPendingGains() const {
    if (!ExistsWithLength(WithExtension(SaveFiles::left))) return {};
    const auto bytes = ReadAllText(WithExtension(SaveFiles::left));
    Player gains;
    return bytes && gains.ParseFromString(*bytes) ? std::optional(std::move(gains)) : std::nullopt;
}

void PlayerSaves::DeletePendingGains() {
    std::error_code error;
    std::filesystem::remove(WithExtension(SaveFiles::left), error);
}

// --- The player's other saves on this device

std::vector<std::filesystem::path> PlayerSaves::PathsOfOtherSaves() const {
    std::vector<std::filesystem::path> paths;
    std::error_code error;
    for (const auto& entry : std::filesystem::directory_iterator(settings.folder, error)) {
        const std::filesystem::path& path = entry.path();
        const std::string extension = path.extension().string();
        const bool isOther = extension.starts_with(SaveFiles::other) || extension == SaveFiles::otherOfOldVersions;
        if (isOther && path.stem() == file.filename() && ExistsWithLength(path)) paths.push_back(path);
    }
    return paths;
}

std::optional<Player> PlayerSaves::ReadOtherSave(const std::filesystem::path& otherPath) const {
    SaveState state;
    const auto bytes = ReadAllText(otherPath);
    return bytes && state.ParseFromString(*bytes) ? Parse(state) : std::nullopt;
}

std::vector<Player> PlayerSaves::LoadOtherSaves() const {
    std::vector<Player> others;
    for (const auto& otherPath : PathsOfOtherSaves())
        if (auto other = ReadOtherSave(otherPath)) others.push_back(std::move(*other));
    std::ranges::sort(others, std::greater(), &game::LastActionTime);
    return others;
}

std::expected<void, std::string> PlayerSaves::StoreOtherSave(const Player& abandoned) {
    const auto paths = PathsOfOtherSaves();
    std::filesystem::path freePath = WithExtension(SaveFiles::other);
    for (int i = 2; Contains(paths, freePath); ++i) freePath = WithExtension(fmt::format("{}{}", SaveFiles::other, i));
    for (const auto& otherPath : paths) {
        const auto other = ReadOtherSave(otherPath);
        if (other && ContainsSave(*other, abandoned)) return {};
        if (other && ContainsSave(abandoned, *other)) freePath = otherPath;
    }
    return Write(abandoned, freePath);
}

std::expected<void, std::string> PlayerSaves::SwitchTo(Player chosen) {
    FinishWriting();
    if (const auto current = ReadLocal()) {
        if (auto stored = StorePendingGains(current->player); !stored) return stored;
        game::RecordChoice(chosen, current->player);
        if (!ContainsSave(chosen, current->player))
            if (auto stored = StoreOtherSave(current->player); !stored) return stored;
    }
    BackUpCurrentSave();
    if (auto saved = SaveLocally(chosen); !saved) return saved;
    std::error_code error;
    for (const auto& otherPath : PathsOfOtherSaves())
        if (const auto other = ReadOtherSave(otherPath); other && ContainsSave(chosen, *other))
            std::filesystem::remove(otherPath, error);
    return {};
}

} // namespace client
