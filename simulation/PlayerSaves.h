#pragma once

#include "app/util/CryptUtil.h"
#include "platform/core/Time.h"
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
};

/// What start-up found on the device and in the cloud.
struct LoadedPlayer {
    std::optional<game::Player> player;
    bool upgradeRequired = false; // written by a newer application
    std::string error;            // with neither: why start-up cannot go on; empty: there is no save yet
};

/// Writes the player to the device and to the cloud, and finds the newer of the two again.
/// A save that cannot be read never costs the one that can, and is put aside before anything takes its place. What the
/// last start left stays as well, to fall back on.
class PlayerSaves : public platform::Object {
public:
    PlayerSaves(SaveSettings settings, std::int64_t playerId, std::string applicationVersion,
                std::shared_ptr<SaveStateManager> cloud);

    platform::Task<LoadedPlayer> Load();

    /// Counts the save, dates it and writes it as a whole.
    std::expected<void, std::string> SaveLocally(game::Player& player);
    /// The same, but on another thread, since it can take longer than a frame. What goes wrong there is told on the
    /// main thread.
    void SaveLocallySoon(game::Player& player, std::function<void(std::string)> failed);
    /// Returns once nothing is being written any more. Whether the disk has the last save.
    bool FinishWriting() {
        if (writing.valid()) isOnDisk = writing.get();
        return isOnDisk;
    }
    /// Gives a player of this device another id, with all that he has. The old save stays; without one nothing happens.
    static std::expected<void, std::string> PassOn(const SaveSettings& settings, std::int64_t from, std::int64_t to,
                                                   const std::string& applicationVersion);
    /// Leaves a note of the player last created on this device.
    std::expected<void, std::string> SavePointer() const;
    /// Sends what was saved locally last. One save travels at a time, or an older one could arrive last.
    platform::Task<void> SaveRemotely();
    bool IsSavingRemotely() const { return isSavingRemotely; }
    /// Real time of the last save in the cloud that succeeded.
    std::optional<platform::Seconds> LastRemoteSave() const { return lastRemoteSave; }

    /// The player was away. Until it is known that he has not gone on elsewhere, what is saved here may have to step
    /// back behind what he played there.
    platform::Task<void> Return();
    void GiveWay();

private:
    struct LocalSave {
        game::Player player;
        game::Time modified;
    };
    /// The last one, or the one before it where that is damaged.
    std::optional<LocalSave> ReadLocal();
    std::optional<game::Player> Parse(const game::SaveState& state) const;
    /// Makes room for the first save of this start.
    void PutAside();
    std::filesystem::path Beside(std::string_view ending) const { return fmt::format("{}.{}", file.string(), ending); }
    void Stamp(game::Player& player);
    platform::Task<bool> SendLastSave();
    std::expected<void, std::string> Write(const game::Player& player);

    SaveSettings settings;
    std::int64_t playerId;
    std::string applicationVersion;
    std::shared_ptr<SaveStateManager> cloud;
    CryptUtil cipher;
    std::filesystem::path file;
    bool isDamaged = false; // what the file held when it was read

    std::string lastJson, lastBinary; // the two forms of the last local save; the other thread's while it is writing
    std::future<bool> writing;        // ended before anything else is written, and before this goes
    bool isOnDisk = true;
    game::Time lastSaved;
    std::optional<game::Time> savedBeforeReturn; // while it is not known whether he went on elsewhere
    game::Time returned;                         // only then
    bool isSavingRemotely = false, isRemoteSaveDue = false, hasArchived = false;
    std::optional<platform::Seconds> lastRemoteSave;
};

} // namespace client
