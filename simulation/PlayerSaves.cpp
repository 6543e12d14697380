#include "simulation/PlayerSaves.h"

#include "app/util/ApplicationVersion.h"
#include "app/util/GameFile.h"
#include "app/util/HashUtils.h"
#include "platform/core/Log.h"

namespace client {

using game::Player;
using game::SaveState;
using game::ToTime;
using platform::Task;

namespace {
const platform::Log logger("client.PlayerSaves");

bool IsNewerThan(const SaveState& one, const SaveState& other) {
    return ToTime(one.last_modified()) > ToTime(other.last_modified());
}
} // namespace

PlayerSaves::PlayerSaves(SaveSettings given, std::int64_t playerId, std::string applicationVersion,
                         std::shared_ptr<SaveStateManager> cloud)
    : settings(std::move(given)), playerId(playerId), applicationVersion(std::move(applicationVersion)),
      cloud(std::move(cloud)), cipher(settings.passPhrase, settings.salt),
      file(settings.folder / (std::to_string(playerId) + ".bytes")) {}

std::optional<SaveState> PlayerSaves::ReadLocal() {
    std::error_code error;
    std::filesystem::create_directories(settings.folder, error);
    if (!ExistsWithLength(file)) return std::nullopt;
    const auto bytes = ReadAllText(file);
    SaveState state;
    isDamaged = !bytes || !state.ParseFromString(*bytes);
    if (isDamaged) logger.Error("Failed to parse local player data: {}", bytes ? "not a whole save" : bytes.error());
    // Of a file that was cut short, what stands before the end can still be whole.
    return state.pay_load().empty() && state.pay_load_binary().empty() ? std::nullopt : std::optional(state);
}

std::optional<Player> PlayerSaves::Parse(const SaveState& state) const {
    Player player;
    const std::string& binary = state.pay_load_binary();
    const bool isWhole = state.meta_data().empty() || state.meta_data() == CreateMD5OfBytes(binary);
    if (!binary.empty() && isWhole && player.ParseFromString(binary)) return player;
    logger.Warn("Failed to parse player from binary data, falling back to json representation");
    const auto json = cipher.Decrypt(state.pay_load());
    player.Clear();
    if (!json || json->empty() || !google::protobuf::util::JsonStringToMessage(*json, &player).ok()) return {};
    return player;
}

void PlayerSaves::PutAside() {
    if (ExistsWithLength(file)) (void)MoveFile(file, file.string() + ".damaged");
    isDamaged = false;
}

Task<LoadedPlayer> PlayerSaves::Load() {
    const std::optional<SaveState> local = ReadLocal();
    std::optional<SaveState> remote;
    if (cloud) {
        const SaveStateFetchResult fetched = co_await cloud->Fetch(settings.blobName);
        if (!fetched.Successful) {
            logger.Error("Failed to fetch remote data");
            co_return LoadedPlayer{.error = "Failed to fetch remote player data"};
        }
        remote = fetched.State;
    }

    // The newer save counts; the other one only where that cannot be read.
    const bool localFirst = local && (!remote || IsNewerThan(*local, *remote));
    if (localFirst)
        logger.Info("Using local state since we have a newer version");
    else if (remote)
        logger.Info("Using remote state since it is up to date, its version is {}", remote->application_version());
    const auto running = game::ParseApplicationVersion(applicationVersion).value_or(game::ApplicationVersion());
    std::optional<Player> player;
    for (const auto* state : {localFirst ? &local : &remote, localFirst ? &remote : &local}) {
        if (player || !*state) continue;
        if (state == &remote && !game::IsAtleast(running, remote->application_version()))
            co_return LoadedPlayer{.upgradeRequired = true};
        player = Parse(**state);
        if (!player && state == &local) isDamaged = true;
    }

    if (player && player->id() != playerId) {
        logger.Error("Id mismatch on disk");
        co_return LoadedPlayer{.error = "Id Mismatch"};
    }
    if (!player && remote) co_return LoadedPlayer{.error = "Failed to read the saved player"};
    if (isDamaged) PutAside();
    co_return LoadedPlayer{.player = std::move(player)};
}

void PlayerSaves::Stamp(Player& player) const {
    player.set_save_version(player.save_version() + 1);
    *player.mutable_last_save_date() = game::ToTimestamp(settings.gameTime());
}

std::expected<void, std::string> PlayerSaves::Write(const Player& player) {
    std::string json;
    if (const auto status = google::protobuf::util::MessageToJsonString(player, &json); !status.ok())
        return std::unexpected(status.ToString());
    lastJson = cipher.Encrypt(json);
    lastBinary = player.SerializeAsString();

    SaveState state;
    state.set_application_version(applicationVersion);
    *state.mutable_last_modified() = player.last_save_date();
    state.set_pay_load(lastJson);
    state.set_meta_data(CreateMD5OfBytes(lastBinary));
    state.set_pay_load_binary(lastBinary);
    return WriteAllText(file, state.SerializeAsString());
}

std::expected<void, std::string> PlayerSaves::SaveLocally(Player& player) {
    FinishWriting();
    Stamp(player);
    return Write(player);
}

void PlayerSaves::SaveLocallySoon(Player& player, std::function<void(std::string)> failed) {
    FinishWriting();
    Stamp(player);
    writing = std::async(std::launch::async, [this, copy = Player(player), failed = std::move(failed)] {
        if (const auto written = Write(copy); !written)
            platform::MainLoop::Get().PostFromThread([failed, error = written.error()] { failed(error); });
    });
}

std::expected<void, std::string> PlayerSaves::SavePointer() const {
    return WriteAllText(settings.folder / "active_player.txt", std::to_string(playerId));
}

Task<bool> PlayerSaves::SaveRemotely() {
    if (!cloud) co_return false;
    isSavingRemotely = true;
    bool saved = false;
    try {
        if (!co_await cloud->ValidateSession()) {
            // Another device has taken over: from now on only forced saves reach the cloud.
            logger.Warn("Session became invalid. Preventing save back");
            co_return false;
        }
        FinishWriting(); // long since, as a rule
        // The next save may be written while this one travels.
        const std::string json = lastJson, binary = lastBinary;
        saved = co_await cloud->Save(settings.blobName, json, binary);
        if (!std::exchange(hasArchived, true)) co_await cloud->Archive(settings.blobName, json, binary);
    } catch (const std::exception& error) {
        logger.Error("Caught exception during remote save back {}", error.what());
    }
    isSavingRemotely = false;
    if (saved) lastRemoteSave = platform::MainLoop::Get().RealTime();
    co_return saved;
}

} // namespace client
