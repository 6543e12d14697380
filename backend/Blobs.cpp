#include "backend/Blobs.h"

namespace backend {

namespace {

/// In seconds. Clients request signed URLs only once per run.
constexpr Int urlLifetime = 8 * 24 * 60 * 60;
/// Maximum number of blobs kept per player: saves of different game versions, and dated backups of a save or log.
constexpr Int maxSaves = 2, maxBackups = 5;
/// Maximum bytes of a player's backups. The newest stays regardless, to replace a damaged save.
constexpr Int maxBackupBytes = 1 << 20;
/// Writing one piece takes the disk less than a millisecond. Smaller blobs are stored in their own row.
constexpr std::size_t pieceSize = 64 << 10;

constexpr const char* backupMark = "-Archive-";

/// Whether the name may stand in a URL without escaping.
bool IsPlain(std::string_view name) {
    return !name.empty() && name.size() <= 100 && std::ranges::all_of(name, [](unsigned char c) {
        return std::isalnum(c) || c == '-' || c == '_' || c == '.';
    });
}

std::string SignedText(std::string_view method, std::string_view path, Int expires) {
    return fmt::format("{} {} {}", method, path, expires);
}

/// Returns an addition to the signed text of private blobs and of uploads: the account's generation. It changes with
/// the password, so that leaked URLs become invalid too.
std::string GenerationOf(ServiceContext& context, std::string_view method, const Blob& blob) {
    const bool isPrivate = blob.name == "GameSave" || blob.name == "LogFile";
    if (!isPrivate && method != "PUT") return {};
    const Id writer = blob.name == "MatchState" ? std::atoll(blob.id.c_str()) : blob.owner;
    const auto generation = context.data.Find<Int>(
        "SELECT a.generation FROM player p JOIN account a ON a.id = p.account WHERE p.id = ?", writer);
    return fmt::format(" {}", generation.value_or(0));
}

/// Begins a session if the request asks for one. This ends the session of the player's previous device. The connection
/// of that device is closed, so that it notices at once.
ChangeResult StorageSession(const Call& call) {
    if (!call.Flag("ShouldCreate")) return 0;
    // A request that has timed out may arrive after a newer one from the same device. It must not begin another
    // session.
    auto& last = call.context.lastSessionStarts[call.caller.player];
    const std::pair start(call.Text("DeviceId", 100), call.Number("BeganOn"));
    const auto current =
        call.Data().Find<std::string>("SELECT session FROM player WHERE id = ?", call.caller.player).value_or("");
    if (start.first == last.first && start.second < last.second && !current.empty()) return std::atoll(current.c_str());
    last = start;
    std::random_device dice;
    const Id session = std::uniform_int_distribution(Id(1), std::numeric_limits<Id>::max())(dice);
    call.Data().Run("UPDATE player SET session = ? WHERE id = ?", std::to_string(session), call.caller.player);
    call.context.notifications.push_back({.to = call.caller.player, .endsSession = true});
    return session;
}

/// A repeated request returns the session that it created, even if another device has a newer one by now.
Answer AnswerSession(const Call& call, Id made) {
    if (call.Flag("ShouldCreate")) return json::object{{"SessionId", std::to_string(made)}};
    return json::object{{"SessionValid", IsCurrentSession(call.context, call.caller.player, call.Text("SessionId"))}};
}

std::optional<json::object> SignOne(const Call& call, const json::object& wanted) {
    const std::string action = TextOf(wanted, "Action"), name = TextOf(wanted, "BlobName"),
                      id = TextOf(wanted, "BlobId");
    const Id named = NumberOf(wanted, "PlayerId"), owner = named ? named : call.caller.player;
    const bool isReading = action == "Get", isPicture = name == "ProfilePicture";
    if (!isReading && action != "Post") return {};
    if (owner != call.caller.player && !(isReading && isPicture)) return {};
    if (!isPicture && name != "GameSave" && name != "LogFile") return {};
    const auto address = SignBlob(call.context, isReading ? "GET" : "PUT", {owner, name, id});
    if (!address) return {};
    return json::object{{"Action", action},
                        {"UrlRequestId", TextOf(wanted, "UrlRequestId")},
                        {"FullUrl", address->url},
                        {"BlobName", name},
                        {"BlobId", id},
                        {"SubjectId", TextOf(wanted, "SubjectId")},
                        {"ExpiresOn", address->expires}};
}

Answer GenerateSignedUrl(const Call& call, Id) {
    const json::value* wanted = call.body.if_contains("RequestedUrls");
    if (!wanted || !wanted->is_array() || wanted->get_array().size() > Limits::SignedUrlsAtOnce)
        return Refuse(Refusal::Unknown);
    json::object urls;
    for (const json::value& entry : wanted->get_array()) {
        auto url = entry.is_object() ? SignOne(call, entry.get_object()) : std::nullopt;
        if (!url) return Refuse(Refusal::Unknown);
        urls[std::to_string(urls.size())] = std::move(*url);
    }
    return json::object{{"Urls", std::move(urls)}};
}

} // namespace

std::optional<SignedUrl> SignBlob(ServiceContext& context, std::string_view method, const Blob& blob) {
    const std::string id = blob.id.empty() ? "-" : blob.id;
    if (!IsPlain(blob.name) || !IsPlain(id)) return {};
    const Int expires = ServiceContext::DeviceNow() + urlLifetime;
    const std::string path = fmt::format("/Blob/{}/{}/{}", blob.owner, blob.name, id);
    return SignedUrl{
        fmt::format("{}{}?expires={}&signature={}", context.ServiceUrl("http"), path, expires,
                    context.signer.Sign(SignedText(method, path, expires) + GenerationOf(context, method, blob))),
        expires};
}

std::optional<Blob> ParseBlobPath(std::string_view path) {
    std::vector<std::string> parts; // "", "Blob", owner, name, id
    for (const auto part : std::views::split(path, '/')) parts.emplace_back(part.begin(), part.end());
    if (parts.size() != 5) return {};
    return Blob{std::atoll(parts[2].c_str()), parts[3], parts[4]};
}

std::optional<Blob> OpenBlob(ServiceContext& context, std::string_view method, std::string_view path,
                             std::string_view expires, std::string_view signature) {
    Int end = 0;
    std::from_chars(expires.data(), expires.data() + expires.size(), end);
    auto blob = ParseBlobPath(path);
    if (end <= ServiceContext::DeviceNow() || !blob) return {};
    const std::string text = SignedText(method, path, end);
    // Older versions signed URLs without the generation. No new ones are issued.
    const bool isSigned = context.signer.IsSigned(text + GenerationOf(context, method, *blob), signature) ||
                          context.signer.IsSigned(text, signature);
    return isSigned ? blob : std::nullopt;
}

bool IsCurrentSession(ServiceContext& context, Id player, std::string_view session) {
    return !session.empty() &&
           context.data.Find<std::string>("SELECT session FROM player WHERE id = ?", player) == session;
}

std::optional<std::string> ReadBlob(ServiceContext& context, const Blob& blob) {
    BlobReading reading(context, blob);
    while (reading.ReadNext()) {
    }
    return std::move(reading.bytes);
}

BlobReading::BlobReading(ServiceContext& context, Blob blob) : context(context), blob(std::move(blob)) { Begin(); }

void BlobReading::Begin() {
    bytes.reset();
    digests.clear();
    auto found = context.data.Find<std::string, std::string, std::string>(
        "SELECT bytes, digest, pieces FROM blob WHERE owner = ? AND name = ? AND id = ?", blob.owner, blob.name,
        blob.id);
    if (!found) return;
    auto& [stored, sum, all] = *found;
    list = std::move(all);
    for (const json::value& piece : ParseStoredJson(context.data, list).as_array() | std::views::reverse)
        if (piece.is_int64()) pieces.push_back(piece.get_int64());
    bytes = std::move(stored);
    bytes->reserve(pieces.size() * pieceSize);
    digest = std::move(sum);
}

bool BlobReading::ReadNext() {
    if (!pieces.empty()) {
        const auto piece = context.data.Find<std::string>("SELECT bytes FROM piece WHERE id = ?", pieces.back());
        pieces.pop_back();
        digests += Sha256(piece.value_or(""));
        *bytes += piece.value_or("");
        return true;
    }
    // SQLite does not notice when the disk has corrupted the content.
    if (bytes && (digest.empty() || digest == Sha256(digests.empty() ? *bytes : digests))) return false;
    const auto now = context.data.Find<std::string, std::string>(
        "SELECT digest, pieces FROM blob WHERE owner = ? AND name = ? AND id = ?", blob.owner, blob.name, blob.id);
    if (bytes && now && now != std::tuple(digest, list)) { // overwritten meanwhile
        Begin();
        return true;
    }
    if (bytes) spdlog::error("{} of {} is damaged", blob.id, blob.owner);
    bytes.reset();
    if (blob.name != "GameSave" || blob.id.contains(backupMark)) return false;
    // Replaces a damaged save by its latest intact backup.
    for (std::string& copy : context.data.All<std::string>(
             "SELECT id FROM blob WHERE owner = ? AND name = ? AND instr(id, ?) = 1 ORDER BY changed DESC", blob.owner,
             blob.name, blob.id + backupMark))
        if ((bytes = ReadBlob(context, {blob.owner, blob.name, std::move(copy)}))) break;
    return false;
}

BlobWriting::BlobWriting(ServiceContext& context, Blob blob, std::string_view bytes)
    : context(context), blob(std::move(blob)), rest(bytes) {}

BlobWriting::~BlobWriting() {
    for (const json::value& piece : pieces) context.piecesInUse.erase(piece.as_int64());
}

/// Reuses a free piece if there is one, so that the file neither grows nor needs a VACUUM.
bool BlobWriting::WriteNext() {
    if (rest.empty() || (pieces.empty() && rest.size() <= pieceSize)) return false;
    const std::string_view bytes = rest.substr(0, pieceSize);
    Database::Transaction change(context.data);
    const auto free = context.data.All<Id>("SELECT id FROM free_piece LIMIT ?", Int(context.piecesInUse.size()) + 1);
    const auto found = std::ranges::find_if(free, [&](Id piece) { return !context.piecesInUse.contains(piece); });
    Id piece = 0;
    if (found != free.end()) {
        piece = *found;
        context.data.Run("UPDATE piece SET bytes = ? WHERE id = ?", bytes, piece);
    } else {
        context.data.Run("INSERT INTO piece (bytes) VALUES (?)", bytes);
        piece = context.data.LastId();
        context.data.Run("INSERT INTO free_piece (id) VALUES (?)", piece);
    }
    change.Commit();
    context.piecesInUse.insert(piece);
    pieces.push_back(piece);
    digests += Sha256(bytes);
    rest.remove_prefix(bytes.size());
    return true;
}

void BlobWriting::Commit() {
    const std::string list = json::serialize(pieces);
    Database::Transaction change(context.data);
    const int taken = context.data.Run("DELETE FROM free_piece WHERE id IN (SELECT value FROM json_each(?))", list);
    if (taken != int(pieces.size())) throw std::runtime_error("the database was repaired during the upload");
    context.data.Run("INSERT INTO blob (owner, name, id, bytes, changed, digest, pieces) VALUES (?, ?, ?, ?, ?, ?, ?) "
                     "ON CONFLICT DO UPDATE SET bytes = excluded.bytes, changed = excluded.changed, "
                     "digest = excluded.digest, pieces = excluded.pieces",
                     blob.owner, blob.name, blob.id, rest, ServiceContext::DeviceNow(),
                     Sha256(pieces.empty() ? rest : digests), list);
    if (blob.name == "GameSave" || blob.name == "LogFile")
        for (const auto& [isCopy, kept, size] : {std::tuple(false, maxSaves, std::numeric_limits<Int>::max()),
                                                 std::tuple(true, maxBackups, maxBackupBytes)})
            context.data.Run(
                "DELETE FROM blob WHERE owner = ?1 AND name = ?2 AND id <> ?3 AND id IN (SELECT id FROM (SELECT id, "
                "row_number() OVER latest AS place, SUM(?4 * json_array_length(CASE json_valid(pieces) WHEN 1 THEN "
                "pieces ELSE '[]' END)) OVER latest "
                "AS size FROM blob WHERE owner = ?1 AND name = ?2 AND (id NOT LIKE 'PlayerState-__') = ?5 "
                "WINDOW latest AS (ORDER BY changed DESC, id DESC)) WHERE place > ?6 OR (place > 1 AND size > ?7))",
                blob.owner, blob.name, blob.id, Int(pieceSize), isCopy, kept, size);
    if (blob.name == "ProfilePicture") // a player has only one picture, whatever its id
        context.data.Run("DELETE FROM blob WHERE owner = ? AND name = ? AND id <> ?", blob.owner, blob.name, blob.id);
    change.Commit();
}

void WriteBlob(ServiceContext& context, const Blob& blob, std::string_view bytes) {
    BlobWriting writing(context, blob, bytes);
    while (writing.WriteNext()) {
    }
    writing.Commit();
}

bool EmptyFreePiece(ServiceContext& context) {
    const auto next = context.data.Find<Id>("SELECT id FROM free_piece WHERE id > ? ORDER BY id", context.lastEmptied);
    const bool beginsAnew = !next && std::exchange(context.repeatsEmptying, false);
    context.lastEmptied = next.value_or(beginsAnew ? 0 : std::numeric_limits<Id>::max());
    if (next && !context.piecesInUse.contains(*next))
        context.data.Run("UPDATE piece SET bytes = '' WHERE id = ? AND length(bytes) > 0", *next);
    return next || beginsAnew;
}

Int GrowthBy(ServiceContext& context, const Blob& blob, std::size_t size) {
    const Int wanted = 1 + (size > pieceSize ? Int((size + pieceSize - 1) / pieceSize) : 0);
    const auto known = context.data.Find<std::string>("SELECT pieces FROM blob WHERE owner = ? AND name = ? AND id = ?",
                                                      blob.owner, blob.name, blob.id);
    return Int(pieceSize) * (wanted - (known ? 1 + Int(ParseStoredJson(context.data, *known).as_array().size()) : 0));
}

void AddStorageActions(Actions& actions) {
    actions["Storage/StorageSession"] = {Needs::Player, StorageSession, AnswerSession};
    actions["Storage/GenerateSignedUrl"] = {Needs::Player, {}, GenerateSignedUrl};
}

} // namespace backend
