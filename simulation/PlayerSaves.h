#pragma once

#include "app/util/CryptUtil.h"
#include "platform/core/Time.h"
#include "simulation/SaveChoiceRule.h"
#include "simulation/SaveStateManager.h"

#include <filesystem>
#include <functional>
#include <future>

namespace client {

/// Settings for saving the player.
struct SaveSettings {
    std::filesystem::path folder;
    std::string passPhrase, salt; // for encryption; must be the same in all builds that use the same saves
    std::string blobName;         // name of the save in the cloud
    std::function<game::Time()> gameTime;
    /// Called if the save on this device and the one in the cloud have diverged. Returns true to keep the one on this
    /// device. If the function is null, the newer save is kept.
    std::function<platform::Task<bool>(const game::Player& localPlayer, const game::Player& cloudPlayer)> chooseSave =
        {};
    /// Returns whether the player has recently touched the screen or typed.
    std::function<bool()> isPlaying = {};
};

/// The result of loading the player at start-up.
struct LoadedPlayer {
    std::optional<game::Player> player;
    bool upgradeRequired = false; // the save was written by a newer version of the game
    std::string error;            // the reason if loading failed; if no member is set, there is no readable save
};

/// Saves the player on the device and in the cloud, and decides at start-up which of the two saves to load. A device
/// may hold several saves of a player: the current one, and others in separate files. A save in a separate file is kept
/// until another save contains all of its actions.
class PlayerSaves : public platform::Object {
public:
    static constexpr const char* FetchFailed = "Failed to fetch remote player data";

    PlayerSaves(SaveSettings settings, std::int64_t playerId, std::string applicationVersion,
                std::shared_ptr<SaveStateManager> cloud);
    ~PlayerSaves() override { FinishWriting(); }

    platform::Task<LoadedPlayer> Load();

    /// Saves the player with the next version number and the current date. Blocks until the save is complete.
    std::expected<void, std::string> SaveLocally(game::Player& player);
    /// Saves on a background thread, then calls `done` on the main thread.
    void SaveLocallySoon(game::Player& player, std::function<void(std::expected<void, std::string>)> done);
    bool IsWriting() const;
    /// Waits until the latest save has been written. Returns whether it is on the disk.
    platform::Task<bool> WhenWritten() const { return writeResult.Wait(); }
    /// Blocks until the latest save has been written. Returns whether it is on the disk.
    bool FinishWriting() const { return !writing.valid() || writing.get(); }
    /// Copies the save of the player `from` on this device to the id `to`. Does nothing if there is no such save. If
    /// `to` already has a copy with a later version, keeps that copy.
    static std::expected<void, std::string> CopyToId(const SaveSettings& settings, std::int64_t from, std::int64_t to,
                                                     const std::string& applicationVersion);
    /// Takes over the save of a guest who has signed in to this player's account. If `continuesGuestSave` is true, the
    /// game continues with the guest's save. Otherwise it continues with the account's save, which receives the guest's
    /// purchases. The guest's save then stays on the device as a second save. Call this after Load.
    std::expected<void, std::string> AdoptGuestSave(game::Player& guest, const std::optional<game::Player>& accountSave,
                                                    bool continuesGuestSave);
    /// Writes this player's id to the file "active_player.txt", which names the player who was last created on this
    /// device.
    std::expected<void, std::string> SavePointer() const;
    /// Uploads the latest save. Only one upload runs at a time, since otherwise an older save could arrive last.
    platform::Task<void> SaveRemotely();
    bool IsSavingRemotely() const { return isSavingRemotely; }
    /// Whether the latest save is known to be in the cloud. Also true if nothing was saved since the start. Call
    /// FinishWriting first, because a background thread may still be changing the data that this function reads.
    bool IsUploaded() const {
        return lastFingerprint.checksum.empty() || lastFingerprint.checksum == fingerprints.confirmed.checksum;
    }
    /// Asks the service whether another device is using the account now. If so, the game tells the player.
    platform::Task<void> CheckSession();
    /// Returns the player's other saves on this device, beginning with the last one played.
    std::vector<game::Player> LoadOtherSaves() const;
    bool HasOtherSaves() const { return !PathsOfOtherSaves().empty(); }
    /// Makes `chosen` the current save from the next start on. Do not save anything after this call.
    std::expected<void, std::string> SwitchTo(game::Player chosen);
    /// Stores the gains of an abandoned save, such as purchases, until they have been added to the current save.
    std::expected<void, std::string> StorePendingGains(const game::Player& abandoned);
    std::optional<game::Player> LoadPendingGains() const;
    void DeletePendingGains();
    /// Returns the version number of the latest save that is known to be in the cloud.
    int UploadedVersion() const { return fingerprints.confirmed.version; }
    /// Returns the real time at which the latest successful upload began; none before the first one.
    std::optional<platform::Seconds> LastRemoteSave() const { return lastRemoteSave; }
    platform::Seconds UploadCooldown() const {
        return platform::Seconds(std::clamp(double(sentBytes) / 6'000, 60., 300.));
    }

private:
    struct LocalSave {
        game::Player player;
        game::Time modified;
        bool isCurrent; // true for the current save, false for the backup from the last start
    };
    /// Identifies a save in the cloud. `version` increases with each save. A lower version in the cloud than before
    /// shows that the cloud has gone back to an older save.
    struct Fingerprint {
        std::string checksum, progress;
        int version = 0; // 0 if an older version of the game wrote the save
    };
    /// The save that is known to be in the cloud, and others that may be there instead, such as uploads without a
    /// response.
    struct CloudFingerprints {
        Fingerprint confirmed;
        std::vector<Fingerprint> possible;
    };
    std::optional<CloudFingerprints> ReadFingerprints() const;
    void WriteFingerprints();
    /// Records that this save is in the cloud now.
    void RecordCloudSave(Fingerprint cloudSave);
    /// Returns the save to continue. Returns none if the save in the cloud cannot be read or belongs to another player.
    platform::Task<std::optional<game::Player>> Choose(game::SaveState remote, const LocalSave* local);
    SaveChoice Compare(const LocalSave& local, const game::Player& cloudPlayer,
                       const Fingerprint& remoteFingerprint) const;
    platform::Task<bool> AskWhichSaveToContinue(game::Player cloudPlayer, LocalSave local,
                                                game::Time cloudModified) const;
    std::vector<std::filesystem::path> PathsOfOtherSaves() const;
    std::optional<game::Player> ReadOtherSave(const std::filesystem::path& otherPath) const;
    /// Stores an abandoned save in a separate file, unless another stored save already contains all its actions.
    std::expected<void, std::string> StoreOtherSave(const game::Player& abandoned);
    static Fingerprint FingerprintOf(const game::Player& player, std::string_view binary);
    /// Returns the current save. If it is missing or damaged, returns its backup; none if that cannot be read either.
    std::optional<LocalSave> ReadLocal();
    std::optional<game::Player> Parse(const game::SaveState& state) const;
    /// Renames the current save before a new one is written, so that it is not lost.
    void BackUpCurrentSave();
    std::filesystem::path WithExtension(std::string_view extension) const {
        return fmt::format("{}{}", file.string(), extension);
    }
    void PrepareForSave(game::Player& player);
    platform::Task<void> UploadLastSave();
    std::expected<void, std::string> Write(const game::Player& player, const std::filesystem::path& to);

    SaveSettings settings;
    std::int64_t playerId;
    std::string applicationVersion;
    std::shared_ptr<SaveStateManager> cloud;
    CryptUtil cipher;
    std::filesystem::path file;
    bool isDamaged = false; // whether the current save could not be read

    // The data of the latest save. While a save is being written, only the background thread may use these three
    // fields.
    std::string lastJson, lastBinary;
    Fingerprint lastFingerprint;
    std::shared_future<bool> writing;    // result of writing the latest save to the disk; false if it failed
    platform::Promise<bool> writeResult; // the value of `writing`, for coroutines
    CloudFingerprints fingerprints;
    /// The player's progress in the save that this device has loaded or uploaded last. Another device may have
    /// continued from that save.
    std::string sharedProgress;
    bool isSavingRemotely = false, isRemoteSaveDue = false, hasArchived = false;
    std::optional<platform::Seconds> lastRemoteSave;
    std::size_t sentBytes = 0; // size of the latest upload in bytes
};

} // namespace client
