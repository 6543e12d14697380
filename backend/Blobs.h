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

} // namespace backend
