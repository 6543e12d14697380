#pragma once

#include "app/util/CryptUtil.h"
#include "platform/core/Time.h"
#include "simulation/SaveChoiceRule.h"
#include "simulation/SaveStateManager.h"

#include <filesystem>
#include <functional>
#include <future>

namespace client {

/// Where and how the player is saved.
struct SaveSettings {
    std::filesystem::path folder;
    std::string passPhrase, salt; // the same in every build that shares saves
    std::string blobName;         // in the cloud
    std::function<game::Time()> gameTime;
    /// Asks which save to continue if the player has progressed both here and on another device; true for the one here.
    /// If null, the newer one is continued.
    std::function<platform::Task<bool>(const game::Player& here, const game::Player& elsewhere)> chooseSave = {};
    /// Whether there was input a moment ago, so that commands count as the player's actions. If null, none do.
    std::function<bool()> isPlaying = {};
};

/// What was found on the device and in the cloud at start-up.
struct LoadedPlayer {
    std::optional<game::Player> player;
    bool upgradeRequired = false; // written by a newer application
    std::string error;            // why loading failed; if there is neither an error nor a player, no save exists yet
};

/// Saves the player on the device and in the cloud, and decides which of the two saves to load. A file beside the save
/// records what the cloud holds. It tells whether the player has progressed here, elsewhere or both, whatever the
/// clocks say. A damaged save never replaces a readable one, and is kept under another name. So is the save of the last
/// start, as a backup.
///
/// A player may have several saves on a device: the current one, and others in files beside it. A save replaces another
/// one only if it contains all of its actions.
class PlayerSaves : public platform::Object {
public:
    static constexpr const char* FetchFailed = "Failed to fetch remote player data";

    PlayerSaves(SaveSettings settings, std::int64_t playerId, std::string applicationVersion,
                std::shared_ptr<SaveStateManager> cloud);
    ~PlayerSaves() override { FinishWriting(); }

    platform::Task<LoadedPlayer> Load();

    /// Saves the player with a new version number and date.
    std::expected<void, std::string> SaveLocally(game::Player& player);
    /// Saves on another thread, since it takes longer than a frame, and after the previous save. Calls `done` on the
    /// main thread.
    void SaveLocallySoon(game::Player& player, std::function<void(std::expected<void, std::string>)> done);
    bool IsWriting() const;
    /// Waits for the latest save. Returns whether it is on the disk.
    platform::Task<bool> WhenWritten() const { return writeResult.Wait(); }
    /// Blocks until the latest save has ended. Returns whether it is on the disk.
    bool FinishWriting() const { return !writing.valid() || writing.get(); }
    /// Copies the save of a player of this device to another id. Does nothing if there is none.
    static std::expected<void, std::string> CopyToId(const SaveSettings& settings, std::int64_t from, std::int64_t to,
                                                     const std::string& applicationVersion);
    /// Called after Load, when a guest of this device has signed in as this player. The guest's save becomes the
    /// current one or one of the others. Marks the guest's purchases as transferred to this player.
    std::expected<void, std::string> AdoptGuestSave(game::Player& guest, const std::optional<game::Player>& accountSave,
                                                    bool continuesGuestSave);
    /// Stores which player was last created on this device.
    std::expected<void, std::string> SavePointer() const;
    /// Uploads the latest save. There is one upload at a time, since an older save could otherwise arrive last.
    platform::Task<void> SaveRemotely();
    bool IsSavingRemotely() const { return isSavingRemotely; }
    /// Whether the cloud is known to hold the latest save. Call this after FinishWriting.
    bool IsUploaded() const {
        return lastFingerprint.checksum.empty() || lastFingerprint.checksum == fingerprints.confirmed.checksum;
    }
    /// Asks the service whether another device has taken over.
    platform::Task<void> CheckSession();
    /// Returns the player's other saves on this device, the last played first.
    std::vector<game::Player> LoadOtherSaves() const;
    bool HasOtherSaves() const { return !PathsOfOtherSaves().empty(); }
    /// Makes this save the current one from the next start on, and keeps the one before it. Save nothing after this.
    std::expected<void, std::string> SwitchTo(game::Player chosen);
    /// Stores the gains of an abandoned save until the current one has them.
    std::expected<void, std::string> StorePendingGains(const game::Player& abandoned);
    std::optional<game::Player> LoadPendingGains() const;
    void DeletePendingGains();
    /// Returns the version number of the latest save that the cloud is known to have.
    int UploadedVersion() const { return fingerprints.confirmed.version; }
    /// Returns the real time at which the latest uploaded save was taken.
    std::optional<platform::Seconds> LastRemoteSave() const { return lastRemoteSave; }
    /// Returns the pause between uploads: one minute, since another device may soon need the save, and up to five for
    /// large saves.
    platform::Seconds UploadCooldown() const {
        return platform::Seconds(std::clamp(double(sentBytes) / 6'000, 60., 300.));
    }

private:
    struct LocalSave {
        game::Player player;
        game::Time modified;
        bool isLast; // false for the backup of the last start
    };
    /// A save in the cloud: its checksum, the player's progress, and its version number. Numbers go up on all devices,
    /// so a save with a lower one does not continue this one.
    struct Fingerprint {
        std::string checksum, progress;
        int version = 0; // 0: written by an older version
    };
    /// The save that the cloud is known to hold, and others that it may hold: uploads without an answer, and earlier
    /// saves to which it may be reset.
    struct CloudFingerprints {
        Fingerprint confirmed;
        std::vector<Fingerprint> possible;
    };
    std::optional<CloudFingerprints> ReadFingerprints() const;
    void WriteFingerprints();
    /// Records that the cloud now holds this save.
    void RecordCloudSave(Fingerprint cloudSave);
    /// Returns the player to continue, from the cloud or from this device. Asks if both have progressed.
    platform::Task<std::optional<game::Player>> Choose(game::SaveState remote, const LocalSave* local);
    SaveChoice Compare(const LocalSave& local, const game::Player& elsewhere,
                       const Fingerprint& remoteFingerprint) const;
    platform::Task<bool> Ask(game::Player elsewhere, LocalSave local, game::Time modifiedElsewhere) const;
    std::vector<std::filesystem::path> PathsOfOtherSaves() const;
    std::optional<game::Player> ReadOtherSave(const std::filesystem::path& otherPath) const;
    /// Stores a save that is not continued in a file of its own.
    std::expected<void, std::string> StoreOtherSave(const game::Player& abandoned);
    static Fingerprint FingerprintOf(const game::Player& player, std::string_view binary);
    /// Returns the current save, or its backup if it is damaged.
    std::optional<LocalSave> ReadLocal();
    std::optional<game::Player> Parse(const game::SaveState& state) const;
    /// Moves the current save to its backup, before this start writes the first one.
    void BackUpCurrentSave();
    std::filesystem::path WithExtension(std::string_view extension) const {
        return fmt::format("{}{}", file.string(), extension);
    }
    void Stamp(game::Player& player);
    platform::Task<void> UploadLastSave();
    std::expected<void, std::string> Write(const game::Player& player, const std::filesystem::path& to);

    SaveSettings settings;
    std::int64_t playerId;
    std::string applicationVersion;
    std::shared_ptr<SaveStateManager> cloud;
    CryptUtil cipher;
    std::filesystem::path file;
    bool isDamaged = false; // whether the current save could not be read

    // The latest save as JSON and in binary form, and its fingerprint. While a save is being written, only the
    // background thread may use them.
    std::string lastJson, lastBinary;
    Fingerprint lastFingerprint;
    std::shared_future<bool> writing;    // whether the latest save is on the disk; ends before another one begins
    platform::Promise<bool> writeResult; // the same, for coroutines
    CloudFingerprints fingerprints;
    std::string sentProgress; // the progress in the latest save that another device may have
    bool isSavingRemotely = false, isRemoteSaveDue = false, hasArchived = false;
    std::optional<platform::Seconds> lastRemoteSave;
    std::size_t sentBytes = 0; // size of the latest upload
};

} // namespace client
