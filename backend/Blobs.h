#pragma once

#include "backend/Api.h"

namespace backend {

/// Identifies bytes that a player stores at the service: a save, a picture or a board.
struct Blob {
    Id owner = 0;
    std::string name, id;
};

/// A URL that permits reading ("GET") or writing ("PUT") one blob until it expires.
struct SignedUrl {
    std::string url;
    Int expires = 0;
};
std::optional<SignedUrl> SignBlobUrl(ServiceContext& context, std::string_view method, const Blob& blob);

/// Parses the path of a blob's URL, without checking the signature.
std::optional<Blob> ParseBlobPath(std::string_view path);
/// Returns the blob of a signed URL, if it was signed for this method and has not expired.
std::optional<Blob> VerifyBlobUrl(ServiceContext& context, std::string_view method, std::string_view path,
                                  std::string_view expires, std::string_view signature);
/// Whether `session` is the player's latest session. The service rejects uploads from older sessions.
bool IsCurrentSession(ServiceContext& context, Id player, std::string_view session);
std::optional<std::string> ReadBlob(ServiceContext& context, const Blob& blob);
void WriteBlob(ServiceContext& context, const Blob& blob, std::string_view bytes);
/// Clears one unused piece of the storage, since it may still contain data of deleted players. Clears only one per
/// call, since each costs a disk write. Returns false once all are cleared.
bool WipeFreePiece(ServiceContext& context);
/// Returns by how many bytes the stored data grow if the blob gets this size; negative if they shrink.
Int StorageGrowth(ServiceContext& context, const Blob& blob, std::size_t size);

/// Reads a blob in steps. Large saves would otherwise delay other requests.
class BlobReader {
public:
    BlobReader(ServiceContext& context, Blob blob);
    /// Reads the next piece. Returns whether there is more to do.
    bool ReadNext();
    /// The content of the blob, which is complete once ReadNext() has returned false. None if the blob is missing, or
    /// if it is damaged and has no intact backup.
    std::optional<std::string> bytes;

private:
    void Begin();

    ServiceContext& context;
    Blob blob;
    std::vector<Id> pieces; ///< ids of the pieces still to be read, in reverse order
    std::string storedPieceList, digest, pieceDigests;
};

class BlobWriter {
public:
    /// `bytes` must stay valid until Commit has returned.
    BlobWriter(ServiceContext& context, Blob blob, std::string_view bytes);
    ~BlobWriter();
    /// Writes the next piece of the data. Returns false when no piece is left. Data that fit into one piece have none,
    /// since Commit writes them. After the last piece, call Commit, which replaces the old blob.
    bool WriteNext();
    void Commit();

private:
    ServiceContext& context;
    Blob blob;
    std::string_view unwritten;
    json::array pieces;
    std::string pieceDigests;
};

void AddStorageActions(Actions& actions);

} // namespace backend
