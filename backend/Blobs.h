#pragma once

#include "backend/Api.h"

namespace backend {

/// Bytes that players keep at the service: saves, pictures, boards.
struct Blob {
    Id owner = 0;
    std::string name, id;
};

/// Whoever has the address may read ("GET") or write ("PUT") that one blob until it expires.
struct SignedAddress {
    std::string url;
    Id expires = 0;
};
std::optional<SignedAddress> SignBlob(World& world, std::string_view method, const Blob& blob);

/// Of which an address speaks, whoever has made it.
std::optional<Blob> NamedBlob(std::string_view path);
/// The blob that a signed address names, if it was signed for this method and has not ended.
std::optional<Blob> OpenBlob(World& world, std::string_view method, std::string_view path, std::string_view expires,
                             std::string_view signature);
/// Only one device plays for a player: the one that has begun last.
bool IsCurrentSession(World& world, Id player, std::string_view session);
std::optional<std::string> ReadBlob(World& world, const Blob& blob);
void WriteBlob(World& world, const Blob& blob, std::string_view bytes);
/// So that nothing of somebody who has gone for good waits there for the next save, or comes into a backup. One after
/// the other, as the disk has to write each; says whether there are more.
bool EmptyFreePiece(World& world);
/// How many bytes more than now it takes of the disk when it has that size.
Id GrowthBy(World& world, const Blob& blob, std::size_t size);

/// The same in steps, for saves that have grown over the years: others are answered after each.
class BlobReading {
public:
    BlobReading(World& world, Blob blob);
    /// Whether there is more to do.
    bool GoOn();
    std::optional<std::string> bytes; ///< in the end

private:
    void Begin();

    World& world;
    Blob blob;
    std::vector<Id> pieces; ///< that are still to be read, the next one last
    std::string list, digest, digests;
};

class BlobWriting {
public:
    /// The bytes have to stay until all is written.
    BlobWriting(World& world, Blob blob, std::string_view bytes);
    ~BlobWriting();
    /// Whether there is more to do. Until it is kept, there is what was there before.
    bool GoOn();
    void Keep();

private:
    World& world;
    Blob blob;
    std::string_view rest;
    json::array pieces;
    std::string digests;
};

} // namespace backend
