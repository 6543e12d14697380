#include "backend/Blobs.h"

namespace backend {

namespace {

/// How long signed URLs are valid, in seconds. The game requests them when it starts, and may then run for days.
constexpr Int urlLifetime = 8 * 24 * 60 * 60;
/// Maximum number of blobs that are kept per player. `maxSaves` applies to saves of different game versions,
/// `maxBackups` to dated backups.
constexpr Int maxSaves = 2, maxBackups = 5;
/// Maximum total size of a player's backups, in bytes. The newest backup is kept even if it is larger.
constexpr Int maxBackupBytes = 1 << 20;
/// Blobs larger than this are split into pieces of this size, in bytes. Writing one piece takes the disk less than a
/// millisecond.
constexpr std::size_t pieceSize = 64 << 10;

constexpr const char* backupInfix = "-Archive-";

/// Whether the name can be part of a URL without escaping. It must have 1 to 100 characters.
bool IsUrlSafe(std::string_view name) {
    return !name.empty() && name.size() <= 100 && std::ranges::all_of(name, [](unsigned char c) {
        return std::isalnum(c) || c == '-' || c == '_' || c == '.';
    });
}

std::string TextToSign(std::string_view method, std::string_view path, Int expires) {
    return fmt::format("{} {} {}", method, path, expires);
}

/// Returns a text that is signed together with the URL. It changes when the account gets a new password, so that leaked
/// URLs become invalid. Empty for URLs that only read public blobs.
std::string GenerationSuffix(ServiceContext& context, std::string_view method, const Blob& blob) {
    const bool isPrivate = blob.name == "GameSave" || blob.name == "LogFile";
    if (!isPrivate && method != "PUT") return {};
    const Id writer = blob.name == "MatchState" ? std::atoll(blob.id.c_str()) : blob.owner;
    const auto generation = context.data.Find<Int>(
        "SELECT a.generation FROM player p JOIN account a ON a.id = p.account WHERE p.id = ?", writer);
    return fmt::format(" {}", generation.value_or(0));
}

/// Begins a session if the request asks for one. This ends the session of the player's previous device.
ChangeResult CreateSessionIfRequested(const Call& call) {
    if (!call.Flag("ShouldCreate")) return 0;
    // If this request was delayed, and the same device has begun a newer session since, returns the current session.
    auto& lastStart = call.context.lastSessionStarts[call.caller.player];
    const std::pair start(call.Text("DeviceId", 100), call.Number("BeganOn"));
    const auto currentSession =
        call.Data().Find<std::string>("SELECT session FROM player WHERE id = ?", call.caller.player).value_or("");
    if (start.first == lastStart.first && start.second < lastStart.second && !currentSession.empty())
        return std::atoll(currentSession.c_str());
    lastStart = start;
    std::random_device random;
    const Id session = std::uniform_int_distribution(Id(1), std::numeric_limits<Id>::max())(random);
    call.Data().Run("UPDATE player SET session = ? WHERE id = ?", std::to_string(session), call.caller.player);
    call.context.notifications.push_back({.to = call.caller.player, .endsSession = true});
    return session;
}

/// If the request creates a session, returns its id. Otherwise returns whether the client's session is still current.
Answer AnswerSession(const Call& call, Id sessionId) {
    if (call.Flag("ShouldCreate")) return json::object{{"SessionId", std::to_string(sessionId)}};
    return json::object{{"SessionValid", IsCurrentSession(call.context, call.caller.player, call.Text("SessionId"))}};
}

std::optional<json::object> SignRequestedUrl(const Call& call, const json::object& request) {
    const std::string action = TextOf(request, "Action"), name = TextOf(request, "BlobName"),
                      id = TextOf(request, "BlobId");
    const Id requestedOwner = NumberOf(request, "PlayerId"),
             owner = requestedOwner ? requestedOwner : call.caller.player;
    const bool isReading = action == "Get", isPicture = name == "ProfilePicture";
    if (!isReading && action != "Post") return {};
    if (owner != call.caller.player && !(isReading && isPicture)) return {};
    if (!isPicture && name != "GameSave" && name != "LogFile") return {};
    const auto signedUrl = SignBlobUrl(call.context, isReading ? "GET" : "PUT", {owner, name, id});
    if (!signedUrl) return {};
    return json::object{{"Action", action},
                        {"UrlRequestId", TextOf(request, "UrlRequestId")},
                        {"FullUrl", signedUrl->url},
                        {"BlobName", name},
                        {"BlobId", id},
                        {"SubjectId", TextOf(request, "SubjectId")},
                        {"ExpiresOn", signedUrl->expires}};
}

Answer GenerateSignedUrl(const Call& call, Id) {
    const json::value* requests = call.body.if_contains("RequestedUrls");
    if (!requests || !requests->is_array() || requests->get_array().size() > Limits::MaxSignedUrlsPerRequest)
        return Refuse(Refusal::Unknown);
    json::object urls;
    for (const json::value& entry : requests->get_array()) {
        auto url = entry.is_object() ? SignRequestedUrl(call, entry.get_object()) : std::nullopt;
        if (!url) return Refuse(Refusal::Unknown);
        urls[std::to_string(urls.size())] = std::move(*url);
    }
    return json::object{{"Urls", std::move(urls)}};
}

} // namespace

std::optional<SignedUrl> SignBlobUrl(ServiceContext& context, std::string_view method, const Blob& blob) {
    const std::string id = blob.id.empty() ? "-" : blob.id;
    if (!IsUrlSafe(blob.name) || !IsUrlSafe(id)) return {};
    const Int expires = ServiceContext::DeviceNow() + urlLifetime;
    const std::string path = fmt::format("/Blob/{}/{}/{}", blob.owner, blob.name, id);
    return SignedUrl{
        fmt::format("{}{}?expires={}&signature={}", context.ServiceUrl("http"), path, expires,
                    context.signer.Sign(TextToSign(method, path, expires) + GenerationSuffix(context, method, blob))),
        expires};
}

std::optional<Blob> ParseBlobPath(std::string_view path) {
    std::vector<std::string> parts; // "", "Blob", owner, name, id
    for (const auto part : std::views::split(path, '/')) parts.emplace_back(part.begin(), part.end());
    if (parts.size() != 5) return {};
    return Blob{std::atoll(parts[2].c_str()), parts[3], parts[4]};
}

std::optional<Blob> VerifyBlobUrl(ServiceContext& context, std::string_view method, std::string_view path,
                                  std::string_view expires, std::string_view signature) {
    Int expiryTime = 0;
    std::from_chars(expires.data(), expires.data() + expires.size(), expiryTime);
    auto blob = ParseBlobPath(path);
    if (expiryTime <= ServiceContext::DeviceNow() || !blob) return {};
    const std::string text = TextToSign(method, path, expiryTime);
    // Older versions signed URLs without the account's generation number. Such URLs are still accepted until they
    // expire.
    const bool isSigned = context.signer.IsSigned(text + GenerationSuffix(context, method, *blob), signature) ||
                          context.signer.IsSigned(text, signature);
    return isSigned ? blob : std::nullopt;
}

bool IsCurrentSession(ServiceContext& context, Id player, std::string_view session) {
    return !session.empty() &&
           context.data.Find<std::string>("SELECT session FROM player WHERE id = ?", player) == session;
}

std::optional<std::string> ReadBlob(ServiceContext& context, const Blob& blob) {
    BlobReader reader(context, blob);
    while (reader.ReadNext()) {
    }
    return std::move(reader.bytes);
}

BlobReader::BlobReader(ServiceContext& context, Blob blob) : context(context), blob(std::move(blob)) { Begin(); }

void BlobReader::Begin() {
    bytes.reset();
    pieceDigests.clear();
    auto found = context.data.Find<std::string, std::string, std::string>(
        "SELECT bytes, digest, pieces FROM blob WHERE owner = ? AND name = ? AND id = ?", blob.owner, blob.name,
        blob.id);
    if (!found) return;
    auto& [storedBytes, storedDigest, storedPieces] = *found;
    storedPieceList = std::move(storedPieces);
    for (const json::value& piece : ParseStoredJson(context.data, storedPieceList).as_array() | std::views::reverse)
        if (piece.is_int64()) pieces.push_back(piece.get_int64());
    bytes = std::move(storedBytes);
    bytes->reserve(pieces.size() * pieceSize);
    digest = std::move(storedDigest);
}

bool BlobReader::ReadNext() {
    if (!pieces.empty()) {
        const auto piece = context.data.Find<std::string>("SELECT bytes FROM piece WHERE id = ?", pieces.back());
        pieces.pop_back();
        pieceDigests += Sha256(piece.value_or(""));
        *bytes += piece.value_or("");
        return true;
    }
    // Checks the digest, since SQLite does not notice when the disk has corrupted the content.
    if (bytes && (digest.empty() || digest == Sha256(pieceDigests.empty() ? *bytes : pieceDigests))) return false;
    const auto current = context.data.Find<std::string, std::string>(
        "SELECT digest, pieces FROM blob WHERE owner = ? AND name = ? AND id = ?", blob.owner, blob.name, blob.id);
    if (bytes && current && current != std::tuple(digest, storedPieceList)) { // the blob was overwritten meanwhile
        Begin();
        return true;
    }
    if (bytes) spdlog::error("{} of {} is damaged", blob.id, blob.owner);
    bytes.reset();
    if (blob.name != "GameSave" || blob.id.contains(backupInfix)) return false;
    // If a save is damaged, uses its latest intact backup instead.
    for (std::string& backupId : context.data.All<std::string>(
             "SELECT id FROM blob WHERE owner = ? AND name = ? AND instr(id, ?) = 1 ORDER BY changed DESC", blob.owner,
             blob.name, blob.id + backupInfix))
        if ((bytes = ReadBlob(context, {blob.owner, blob.name, std::move(backupId)}))) break;
    return false;
}

BlobWriter::BlobWriter(ServiceContext& context, Blob blob, std::string_view bytes)
    : context(context), blob(std::move(blob)), unwritten(bytes) {}

BlobWriter::~BlobWriter() {
    for (const json::value& piece : pieces) context.piecesInUse.erase(piece.as_int64());
}

/// Writes the next piece. Overwrites an unused piece if there is one, so that the database does not grow.
bool BlobWriter::WriteNext() {
    if (unwritten.empty() || (pieces.empty() && unwritten.size() <= pieceSize)) return false;
    const std::string_view bytes = unwritten.substr(0, pieceSize);
    Database::Transaction transaction(context.data);
    const auto freePieces =
        context.data.All<Id>("SELECT id FROM free_piece LIMIT ?", Int(context.piecesInUse.size()) + 1);
    const auto found = std::ranges::find_if(freePieces, [&](Id piece) { return !context.piecesInUse.contains(piece); });
    Id piece = 0;
    if (found != freePieces.end()) {
        piece = *found;
        context.data.Run("UPDATE piece SET bytes = ? WHERE id = ?", bytes, piece);
    } else {
        context.data.Run("INSERT INTO piece (bytes) VALUES (?)", bytes);
        piece = context.data.LastId();
        context.data.Run("INSERT INTO free_piece (id) VALUES (?)", piece);
    }
    transaction.Commit();
    context.piecesInUse.insert(piece);
    pieces.push_back(piece);
    pieceDigests += Sha256(bytes);
    unwritten.remove_prefix(bytes.size());
    return true;
}

void BlobWriter::Commit() {
    const std::string list = json::serialize(pieces);
    Database::Transaction transaction(context.data);
    const int claimedPieces =
        context.data.Run("DELETE FROM free_piece WHERE id IN (SELECT value FROM json_each(?))", list);
    if (claimedPieces != int(pieces.size())) throw std::runtime_error("the database was repaired during the upload");
    context.data.Run("INSERT INTO blob (owner, name, id, bytes, changed, digest, pieces) VALUES (?, ?, ?, ?, ?, ?, ?) "
                     "ON CONFLICT DO UPDATE SET bytes = excluded.bytes, changed = excluded.changed, "
                     "digest = excluded.digest, pieces = excluded.pieces",
                     blob.owner, blob.name, blob.id, unwritten, ServiceContext::DeviceNow(),
                     Sha256(pieces.empty() ? unwritten : pieceDigests), list);
    if (blob.name == "GameSave" || blob.name == "LogFile")
        for (const auto& [isBackup, maxKept, maxBytes] : {std::tuple(false, maxSaves, std::numeric_limits<Int>::max()),
                                                          std::tuple(true, maxBackups, maxBackupBytes)})
            context.data.Run(
                "DELETE FROM blob WHERE owner = ?1 AND name = ?2 AND id <> ?3 AND id IN (SELECT id FROM (SELECT id, "
                "row_number() OVER latest AS place, SUM(?4 * json_array_length(CASE json_valid(pieces) WHEN 1 THEN "
                "pieces ELSE '[]' END)) OVER latest "
                "AS size FROM blob WHERE owner = ?1 AND name = ?2 AND (id NOT LIKE 'PlayerState-__') = ?5 "
                "WINDOW latest AS (ORDER BY changed DESC, id DESC)) WHERE place > ?6 OR (place > 1 AND size > ?7))",
                blob.owner, blob.name, blob.id, Int(pieceSize), isBackup, maxKept, maxBytes);
    if (blob.name == "ProfilePicture") // a player has only one picture, whatever its id
        context.data.Run("DELETE FROM blob WHERE owner = ? AND name = ? AND id <> ?", blob.owner, blob.name, blob.id);
    transaction.Commit();
}

void WriteBlob(ServiceContext& context, const Blob& blob, std::string_view bytes) {
    BlobWriter writer(context, blob, bytes);
    while (writer.WriteNext()) {
    }
    writer.Commit();
}

bool WipeFreePiece(ServiceContext& context) {
    const auto nextPiece =
        context.data.Find<Id>("SELECT id FROM free_piece WHERE id > ? ORDER BY id", context.lastWipedPiece);
    const bool restarts = !nextPiece && std::exchange(context.restartsWiping, false);
    context.lastWipedPiece = nextPiece.value_or(restarts ? 0 : std::numeric_limits<Id>::max());
    if (nextPiece && !context.piecesInUse.contains(*nextPiece))
        context.data.Run("UPDATE piece SET bytes = '' WHERE id = ? AND length(bytes) > 0", *nextPiece);
    return nextPiece || restarts;
}

Int StorageGrowth(ServiceContext& context, const Blob& blob, std::size_t size) {
    const Int newPieceCount = 1 + (size > pieceSize ? Int((size + pieceSize - 1) / pieceSize) : 0);
    const auto storedPieces = context.data.Find<std::string>(
        "SELECT pieces FROM blob WHERE owner = ? AND name = ? AND id = ?", blob.owner, blob.name, blob.id);
    return Int(pieceSize) *
           (newPieceCount -
            (storedPieces ? 1 + Int(ParseStoredJson(context.data, *storedPieces).as_array().size()) : 0));
}

void AddStorageActions(Actions& actions) {
    actions["Storage/StorageSession"] = {Needs::Player, CreateSessionIfRequested, AnswerSession};
    actions["Storage/GenerateSignedUrl"] = {Needs::Player, {}, GenerateSignedUrl};
}

} // namespace backend
