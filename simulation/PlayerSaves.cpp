#include "simulation/PlayerSaves.h"

#include "app/util/ApplicationVersion.h"
#include "app/util/GameFile.h"
#include "app/util/HashUtils.h"
#include "app/util/Lists.h"
#include "app/util/StringUtils.h"
#include "platform/core/Log.h"
#include "simulation/LastDeed.h"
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

/// Moves a save to another account. Takes data that belongs to the account from its previous save, `previousSave`.
void GiveTo(std::int64_t account, Player& game, const Player* previousSave) {
    game::ReplacePlayerId(game, game.id(), account);
    game.set_invite_link(previousSave ? previousSave->invite_link()
                                      : ""); // the link leads to the account that created it
    *game.mutable_invite_link_expires() =
        previousSave ? previousSave->invite_link_expires() : google::protobuf::Timestamp();
    if (previousSave) game::TakeOverFromAccount(game, *previousSave);
    game::ForgetOpponent(game, account); // the guest may have played against this account
}

/// Whether the other save contains all actions of this one.
bool IsPartOf(const Player& other, const Player& game) {
    return game::ProgressOf(game) == game::ProgressOf(other) || game::ContainsActionsOf(other, game);
}

} // namespace

PlayerSaves::PlayerSaves(SaveSettings given, std::int64_t playerId, std::string applicationVersion,
                         std::shared_ptr<SaveStateManager> cloud)
    : settings(std::move(given)), playerId(playerId), applicationVersion(std::move(applicationVersion)),
      cloud(std::move(cloud)), cipher(settings.passPhrase, settings.salt),
      file(SaveFiles::GameOf(settings.folder, playerId)) {
    writeResult.Resolve(true); // nothing to wait for
}

std::optional<PlayerSaves::LocalSave> PlayerSaves::ReadLocal() {
    std::error_code error;
    std::filesystem::create_directories(settings.folder, error);
    for (const auto& path : {file, Beside(SaveFiles::previous)}) {
        if (!ExistsWithLength(path)) continue;
        const auto bytes = ReadAllText(path);
        SaveState state;
        const bool isWhole = bytes && state.ParseFromString(*bytes);
        if (!isWhole) {
            logger.Error("Caught exception parsing local data {}", bytes ? "not a whole save" : bytes.error());
            logger.Error("Failed to parse local player data");
        }
        // A file that was cut short may still hold a whole player.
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
        // Without a checksum, damaged data may look like another player's save.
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

void PlayerSaves::PutAside() {
    if (ExistsWithLength(file)) (void)MoveFile(file, Beside(isDamaged ? SaveFiles::damaged : SaveFiles::previous));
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

    // If the cloud's save is known here, the one on this device contains it. Between saves of older versions, the newer
    // one wins. The local save is also used if the cloud's cannot be read.
    std::optional<Player> player;
    if (remote && !remote->has_last_modified()) logger.Warn("Remote save state had empty last modified version");
    const auto savedMarks = local && local->isLast ? ReadMarks() : std::nullopt;
    marks = savedMarks.value_or(CloudMarks());
    const std::string found = remote ? CreateMD5OfBytes(remote->pay_load_binary()) : "";
    if (const auto other = std::ranges::find(marks.others, found, &Mark::save); remote && other != marks.others.end())
        RecordMark(*other);
    const bool isKnown = savedMarks && found == marks.known.save;
    const bool isOfOldProgram = local && !savedMarks && game::IsLegacyProgress(game::ProgressOf(local->player));
    if (remote && local && (isKnown || (isOfOldProgram && local->modified > ToTime(remote->last_modified()))))
        logger.Info("Using local state since we have a newer version {} vs {}", platform::ToIsoText(local->modified),
                    platform::ToIsoText(ToTime(remote->last_modified())));
    else if (remote) {
        logger.Info("Using remote state since it is up to date");
        logger.Info("Remote version is {}", remote->application_version());
        const auto running = game::ParseApplicationVersion(applicationVersion).value_or(game::ApplicationVersion());
        if (!game::IsAtleast(running, remote->application_version())) co_return LoadedPlayer{.upgradeRequired = true};
        player = co_await Choose(*remote, local ? &*local : nullptr);
    }
    if (!player && local) player = std::move(local->player);
    if (player) // continue the version numbers of all saves that the cloud has held
        player->set_save_version(
            std::max({player->save_version(), marks.known.version, savedMarks ? savedMarks->known.version : 0}));

    if (player && player->id() != playerId) {
        logger.Error("Id mismatch on disk");
        co_return LoadedPlayer{.error = "Id Mismatch"};
    }
    if (player) sentProgress = game::ProgressOf(*player);
    PutAside();
    co_return LoadedPlayer{.player = std::move(player)};
}

void PlayerSaves::Stamp(Player& player) {
    game::RecordSharedProgress(player, sentProgress);
    player.set_save_version(player.save_version() + 1);
    *player.mutable_last_save_date() = game::ToTimestamp(settings.gameTime());
}

std::expected<void, std::string> PlayerSaves::Write(const Player& player, const std::filesystem::path& to) try {
    std::string json; // a fallback; some values, such as the year 10000, have no JSON form, and must not stop the save
    if (const auto status = google::protobuf::util::MessageToJsonString(player, &json); !status.ok()) {
        logger.Error("The player is saved without his text: {}", status.ToString());
        json.clear();
    }
    lastJson = cipher.Encrypt(json);
    lastBinary = player.SerializeAsString();
    lastMark = MarkOf(player, lastBinary);

    SaveState state;
    state.set_application_version(applicationVersion);
    *state.mutable_last_modified() = player.last_save_date();
    state.set_pay_load(lastJson);
    state.set_meta_data(lastMark.save);
    state.set_pay_load_binary(lastBinary);
    return WriteAllText(to, state.SerializeAsString());
} catch (const std::exception& error) { // the other thread would lose the exception
    return std::unexpected(error.what());
}

std::expected<void, std::string> PlayerSaves::SaveLocally(Player& player) {
    FinishWriting();
    Stamp(player);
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
    Stamp(player);
    struct Result {
        std::expected<void, std::string> written;
        std::promise<bool> isOnDisk;
    };
    const auto result = std::make_shared<Result>();
    writing = result->isOnDisk.get_future();
    writeResult = {};
    platform::MainLoop::Get().InBackground(
        [this, result, binary = player.SerializeAsString()] { // takes a tenth of the time of a copy
            Player copy;
            result->written = copy.ParseFromString(binary)
                                  ? Write(copy, file)
                                  : std::unexpected("only a part of the player can be read again");
            result->isOnDisk.set_value(result->written.has_value()); // this object may be destroyed from here on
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
    auto passed = std::make_shared<PlayerSaves>(settings, from, applicationVersion, nullptr)->ReadLocal();
    if (!passed) return {};
    Player& player = passed->player;
    const auto saves = std::make_shared<PlayerSaves>(settings, to, applicationVersion, nullptr);
    // The save may have been moved before, if the record of that was lost.
    const auto there = saves->ReadLocal();
    const bool hasIt = there && ToTime(there->player.install_date()) == ToTime(player.install_date());
    GiveTo(to, player, hasIt ? &there->player : nullptr);
    if (!hasIt || there->player.save_version() <= player.save_version()) return saves->SwitchTo(std::move(player));
    if (auto kept = saves->KeepGains(player); !kept) return kept;
    return IsPartOf(there->player, player) ? std::expected<void, std::string>() : saves->StoreUnused(player);
}

std::expected<void, std::string> PlayerSaves::AdoptGuestSave(Player& guest, const std::optional<Player>& own,
                                                             bool goesOnWithGuest) {
    Player taken = guest;
    if (auto kept = KeepGains(game::HandOverGains(guest, playerId)); !kept) return kept;
    GiveTo(playerId, taken, own ? &*own : nullptr);
    if (own)
        if (auto written = Write(*own, file); !written) return written;
    if (goesOnWithGuest) return SwitchTo(std::move(taken));
    return own && IsPartOf(*own, taken) ? std::expected<void, std::string>() : StoreUnused(taken);
}

std::expected<void, std::string> PlayerSaves::SavePointer() const {
    auto written = WriteAllText(settings.folder / SaveFiles::lastCreated, std::to_string(playerId));
    if (!written) logger.Error("Caught error saving active player point to disk {}", written.error());
    return written;
}

Task<void> PlayerSaves::SaveRemotely() {
    if (!cloud) co_return;
    isRemoteSaveDue = true;
    if (isSavingRemotely) co_return; // the loop that is running uploads it
    isSavingRemotely = true;
    while (std::exchange(isRemoteSaveDue, false)) {
        try {
            co_await SendLastSave();
        } catch (const std::exception& error) {
            logger.Error("Caught exception during remote save back {}", error.what());
        }
    }
    isSavingRemotely = false;
}

Task<void> PlayerSaves::SendLastSave() {
    if (!co_await cloud->ValidateSession()) {
        // Another device has taken over, or the service is unavailable. The next save tries again.
        logger.Warn("Session became invalid. Preventing save back");
        co_return;
    }
    while (IsWriting()) co_await Written();
    // Copies, since the next save may be written during the upload.
    const std::string json = lastJson, binary = lastBinary;
    const Mark sent = lastMark;
    sentBytes = json.size() + binary.size();
    const platform::Seconds taken = platform::MainLoop::Get().RealTime();
    marks.others.push_back(sent); // it may arrive even if the response is lost
    sentProgress = sent.progress;
    WriteMarks();
    if (co_await cloud->Save(settings.blobName, json, binary)) {
        RecordMark(sent);
        lastRemoteSave = taken;
    }
    if (!std::exchange(hasArchived, true)) co_await cloud->Archive(settings.blobName, json, binary);
}

Task<void> PlayerSaves::CheckSession() {
    if (cloud) co_await cloud->ValidateSession();
}

// --- The player on several devices

PlayerSaves::Mark PlayerSaves::MarkOf(const Player& player, std::string_view binary) {
    return {CreateMD5OfBytes(binary), game::ProgressOf(player), player.save_version()};
}

std::optional<PlayerSaves::CloudMarks> PlayerSaves::ReadMarks() const {
    const auto text = ReadAllText(Beside(SaveFiles::cloud));
    if (!text) return {};
    std::istringstream lines(*text);
    std::vector<Mark> all;
    for (std::string save, progress; std::getline(lines, save) && std::getline(lines, progress);) {
        const std::size_t end = std::min(save.find(' '), save.size()); // older versions wrote no number
        const int version = ParseNumber<int>(std::string_view(save).substr(std::min(end + 1, save.size()))).value_or(0);
        all.push_back({save.substr(0, end), progress, version});
    }
    if (all.empty()) return {};
    return CloudMarks{all.front(), {all.begin() + 1, all.end()}};
}

void PlayerSaves::WriteMarks() {
    constexpr std::size_t maxMarks = 100;
    if (marks.others.size() > maxMarks) marks.others.erase(marks.others.begin(), marks.others.end() - maxMarks);
    std::string text;
    const auto add = [&](const Mark& mark) {
        text += fmt::format("{} {}\n{}\n", mark.save, mark.version, mark.progress);
    };
    add(marks.known);
    std::ranges::for_each(marks.others, add);
    // Does not wait for the disk. If a power cut loses this file, Load compares the saves themselves.
    if (const int error = platform::ReplaceFileQuickly(Beside(SaveFiles::cloud), text))
        logger.Error("Failed to note what the cloud holds: {}", std::strerror(error));
}

void PlayerSaves::RecordMark(Mark held) {
    std::erase_if(marks.others, [&](const Mark& other) { return other.save == held.save; });
    if (!marks.known.save.empty()) marks.others.push_back(marks.known);
    marks.known = std::move(held);
    WriteMarks();
}

Task<std::optional<Player>> PlayerSaves::Choose(SaveState remote, const LocalSave* local) {
    std::optional<Player> elsewhere = Parse(remote);
    if (elsewhere && elsewhere->id() != playerId) {
        logger.Error("The cloud holds somebody else's game");
        elsewhere.reset();
    }
    if (!elsewhere) co_return std::nullopt;
    const Mark there = MarkOf(*elsewhere, remote.pay_load_binary());
    if (!local) {
        RecordMark(there);
        co_return elsewhere;
    }
    const SaveChoice choice = Compare(*local, *elsewhere, there);
    const bool isAsked = choice == SaveChoice::AskPlayer;
    const bool staysHere =
        isAsked ? co_await Ask(*elsewhere, *local, ToTime(remote.last_modified())) : choice == SaveChoice::Here;
    Player chosen = local->player, left = std::move(*elsewhere);
    if (!staysHere) std::swap(chosen, left);
    // Keeps the other save, even if the choice was made on another device, perhaps by another person. The player can
    // find it here.
    if (isAsked || game::LacksActionsOf(chosen, left))
        if (const auto kept = StoreUnused(left); !kept) throw std::runtime_error(kept.error());
    if (const auto kept = KeepGains(left); !kept) throw std::runtime_error(kept.error());
    RecordMark(there);
    if (isAsked) game::RecordChoice(chosen, left);
    co_return chosen;
}

SaveChoice PlayerSaves::Compare(const LocalSave& local, const Player& elsewhere, const Mark& there) const {
    const Player& here = local.player;
    const Mark& known = marks.known;
    const std::string progress = game::ProgressOf(here);
    const bool hasGoneOn = known.save.empty() ? !game::IsLegacyProgress(progress) : progress != known.progress;
    return Decide({.isAllThere = IsPartOf(elsewhere, here),
                   .isAllHere = game::ContainsActionsOf(here, elsewhere),
                   .hasGoneOnHere = hasGoneOn && local.isLast,
                   .isRolledBack = there.version < known.version,
                   .isSomeOnlyHere = game::LacksActionsOf(elsewhere, here) && !game::WasChosenOver(elsewhere, here)});
}

Task<bool> PlayerSaves::Ask(Player elsewhere, LocalSave local, game::Time modifiedElsewhere) const {
    logger.Info("The player has gone on here and elsewhere");
    co_return settings.choose ? co_await settings.choose(local.player, elsewhere) : local.modified > modifiedElsewhere;
}

std::expected<void, std::string> PlayerSaves::KeepGains(const Player& left) {
    Player waiting = LoadPendingGains().value_or(Player());
    game::KeepGains(waiting, left);
    if (waiting.trusted_gains().empty() && waiting.counters().empty()) return {};
    return WriteAllText(Beside(SaveFiles::left), waiting.SerializeAsString());
}

std::optional<Player> PlayerSaves::LoadPendingGains() const {
    if (!ExistsWithLength(Beside(SaveFiles::left))) return {};
    const auto bytes = ReadAllText(Beside(SaveFiles::left));
    Player left;
    return bytes && left.ParseFromString(*bytes) ? std::optional(std::move(left)) : std::nullopt;
}

void PlayerSaves::DeletePendingGains() {
    std::error_code error;
    std::filesystem::remove(Beside(SaveFiles::left), error);
}

// --- The player's other saves on this device

std::vector<std::filesystem::path> PlayerSaves::PlacesOfOthers() const {
    std::vector<std::filesystem::path> places;
    std::error_code error;
    for (const auto& entry : std::filesystem::directory_iterator(settings.folder, error)) {
        const std::filesystem::path& path = entry.path();
        const std::string ending = path.extension().string();
        const bool isOther = ending.starts_with(SaveFiles::other) || ending == SaveFiles::otherOfOldPrograms;
        if (isOther && path.stem() == file.filename() && ExistsWithLength(path)) places.push_back(path);
    }
    return places;
}

std::optional<Player> PlayerSaves::ReadOther(const std::filesystem::path& place) const {
    SaveState state;
    const auto bytes = ReadAllText(place);
    return bytes && state.ParseFromString(*bytes) ? Parse(state) : std::nullopt;
}

std::vector<Player> PlayerSaves::FindOthers() const {
    std::vector<Player> others;
    for (const auto& place : PlacesOfOthers())
        if (auto other = ReadOther(place)) others.push_back(std::move(*other));
    std::ranges::sort(others, std::greater(), &game::LastPlayedOn);
    return others;
}

std::expected<void, std::string> PlayerSaves::StoreUnused(const Player& left) {
    const auto places = PlacesOfOthers();
    std::filesystem::path free = Beside(SaveFiles::other);
    for (int i = 2; Contains(places, free); ++i) free = Beside(fmt::format("{}{}", SaveFiles::other, i));
    for (const auto& place : places) {
        const auto other = ReadOther(place);
        if (other && IsPartOf(*other, left)) return {};
        if (other && IsPartOf(left, *other)) free = place;
    }
    return Write(left, free);
}

std::expected<void, std::string> PlayerSaves::SwitchTo(Player chosen) {
    FinishWriting();
    if (const auto now = ReadLocal()) {
        if (auto kept = KeepGains(now->player); !kept) return kept;
        game::RecordChoice(chosen, now->player);
        if (!IsPartOf(chosen, now->player))
            if (auto kept = StoreUnused(now->player); !kept) return kept;
    }
    PutAside();
    if (auto saved = SaveLocally(chosen); !saved) return saved;
    std::error_code error;
    for (const auto& place : PlacesOfOthers())
        if (const auto other = ReadOther(place); other && IsPartOf(chosen, *other))
            std::filesystem::remove(place, error);
    return {};
}

} // namespace client
