#pragma once

#include "app/util/CryptUtil.h"
#include "platform/core/Time.h"
#include "simulation/SaveStateManager.h"
#include "simulation/WhichGame.h"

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
    /// The player has gone on here and on another device: whether he stays with the game of this one. Where nobody can
    /// be asked, the newer of the two goes on.
    std::function<platform::Task<bool>(const game::Player& here, const game::Player& elsewhere)> choose = {};
    /// Whether the player has touched or typed something a moment ago: what runs then is his doing. Without it nothing
    /// is.
    std::function<bool()> isPlaying = {};
};

/// What start-up found on the device and in the cloud.
struct LoadedPlayer {
    std::optional<game::Player> player;
    bool upgradeRequired = false; // written by a newer application
    std::string error;            // with neither: why start-up cannot go on; empty: there is no save yet
};

/// Writes the player to the device and to the cloud, and finds the right one of the two again. Beside the save lies a
/// note of what the cloud holds as far as this device knows: it tells whether the player has gone on elsewhere, here,
/// or both, whatever the clocks say. A save that cannot be read never costs the one that can, and is put aside before
/// anything takes its place. What the last start left stays as well, to fall back on.
///
/// A player may have several games on a device: with one he goes on, and each of the others has a place of its own
/// beside it. None takes the place of another, except of one that it has come from.
class PlayerSaves : public platform::Object {
public:
    static constexpr const char* FetchFailed = "Failed to fetch remote player data";

    PlayerSaves(SaveSettings settings, std::int64_t playerId, std::string applicationVersion,
                std::shared_ptr<SaveStateManager> cloud);
    ~PlayerSaves() override { FinishWriting(); }

    platform::Task<LoadedPlayer> Load();

    /// Counts the save, dates it and writes it as a whole.
    std::expected<void, std::string> SaveLocally(game::Player& player);
    /// Saves on another thread, since it takes longer than a frame; once the one before it is written. How that ended
    /// is told on the main thread.
    void SaveLocallySoon(game::Player& player, std::function<void(std::expected<void, std::string>)> done);
    bool IsWriting() const;
    /// Ends when the save that was begun last is written, and says whether the disk has it.
    platform::Task<bool> Written() const { return told.Wait(); }
    /// Returns once nothing is being written any more. Whether the disk has the last save.
    bool FinishWriting() const { return !writing.valid() || writing.get(); }
    /// Gives a player of this device another id, with all that he has. The old save stays; without one nothing happens.
    static std::expected<void, std::string> PassOn(const SaveSettings& settings, std::int64_t from, std::int64_t to,
                                                   const std::string& applicationVersion);
    /// For a guest of this device who has turned out to be this player: his game goes on, or becomes one of the others.
    /// It notes that what he has bought is this player's. After Load.
    std::expected<void, std::string> TakeIn(game::Player& guest, const std::optional<game::Player>& own,
                                            bool goesOnWithGuest);
    /// Leaves a note of the player last created on this device.
    std::expected<void, std::string> SavePointer() const;
    /// Sends what was saved locally last. One save travels at a time, or an older one could arrive last.
    platform::Task<void> SaveRemotely();
    bool IsSavingRemotely() const { return isSavingRemotely; }
    /// Whether the cloud is known to hold the save that was written last. After FinishWriting.
    bool IsSent() const { return lastMark.save.empty() || lastMark.save == marks.known.save; }
    /// Whether the service still takes saves from here: it tells when another device has begun.
    platform::Task<void> AskForOthers();
    /// The games that he does not go on with; which he played last comes first.
    std::vector<game::Player> FindOthers() const;
    bool HasOthers() const { return !PlacesOfOthers().empty(); }
    /// Goes on with this one from the next start, and keeps the one before it. Nothing may be saved after it.
    std::expected<void, std::string> GoOnWith(game::Player chosen);
    /// What cannot be earned again of a game that is left: it waits until the one that goes on has it.
    std::expected<void, std::string> KeepGains(const game::Player& left);
    std::optional<game::Player> FindLeft() const;
    void ForgetLeft();
    /// The number of the latest save that the cloud is known to have.
    int SentVersion() const { return marks.known.version; }
    /// Real time at which what the cloud has was taken.
    std::optional<platform::Seconds> LastRemoteSave() const { return lastRemoteSave; }
    /// Who plays on another device soon wants to find there what he has just done; who has played for years sends
    /// megabytes each time.
    platform::Seconds PauseAfterSending() const {
        return platform::Seconds(std::clamp(double(sentBytes) / 6'000, 60., 300.));
    }

private:
    struct LocalSave {
        game::Player player;
        game::Time modified;
        bool isLast; // not the one before it
    };
    /// A save in the cloud by its checksum, how far the player was in it, and its number: a game that goes on counts
    /// its saves on, on whichever device, so what has a lower number does not follow.
    struct Mark {
        std::string save, progress;
        int version = 0; // 0: noted by an older program
    };
    /// What was there when this device last heard of it, and what else it may hold that this device has already: saves
    /// that were sent without an answer, and those before, to which it may be set back.
    struct CloudMarks {
        Mark known;
        std::vector<Mark> others;
    };
    std::optional<CloudMarks> ReadMarks() const;
    void WriteMarks();
    /// The cloud holds this one now.
    void Note(Mark held);
    /// The player of the cloud's save, or that of this device where he has chosen so.
    platform::Task<std::optional<game::Player>> Choose(game::SaveState remote, const LocalSave* local);
    GoesOn Compare(const LocalSave& local, const game::Player& elsewhere, const Mark& there) const;
    platform::Task<bool> Ask(game::Player elsewhere, LocalSave local, game::Time modifiedElsewhere) const;
    std::vector<std::filesystem::path> PlacesOfOthers() const;
    std::optional<game::Player> ReadOther(const std::filesystem::path& place) const;
    /// A game that does not go on gets a place of its own.
    std::expected<void, std::string> Keep(const game::Player& left);
    static Mark MarkOf(const game::Player& player, std::string_view binary);
    /// The last one, or the one before it where that is damaged.
    std::optional<LocalSave> ReadLocal();
    std::optional<game::Player> Parse(const game::SaveState& state) const;
    /// Makes room for the first save of this start.
    void PutAside();
    std::filesystem::path Beside(std::string_view ending) const { return fmt::format("{}{}", file.string(), ending); }
    void Stamp(game::Player& player);
    platform::Task<void> SendLastSave();
    std::expected<void, std::string> Write(const game::Player& player, const std::filesystem::path& to);

    SaveSettings settings;
    std::int64_t playerId;
    std::string applicationVersion;
    std::shared_ptr<SaveStateManager> cloud;
    CryptUtil cipher;
    std::filesystem::path file;
    bool isDamaged = false; // what the file held when it was read

    // The last local save in its two forms, and what would be noted of it; the other thread's while it is writing.
    std::string lastJson, lastBinary;
    Mark lastMark;
    std::shared_future<bool> writing; // whether the last save is on the disk; ended before anything else is written
    platform::Promise<bool> told;     // the same, for who waits in a task
    CloudMarks marks;
    std::string sentProgress; // how far he was in the latest save that another device may know
    bool isSavingRemotely = false, isRemoteSaveDue = false, hasArchived = false;
    std::optional<platform::Seconds> lastRemoteSave;
    std::size_t sentBytes = 0; // with the last of them
};

} // namespace client
