#pragma once

#include "backend/Api.h"

namespace backend {

std::string AccountToken(const ServiceContext& context, Id account, Int generation);
std::string PlayerToken(const ServiceContext& context, Id player, Int generation);

/// Returns the owner of these tokens. A new password or a deletion revokes all earlier ones.
std::expected<Caller, Refusal> IdentifyCaller(ServiceContext& context, Needs needs, std::string_view accountToken,
                                              std::string_view playerToken);
/// Identifies a chat connection, which sends the player's token only.
std::expected<Caller, Refusal> IdentifyPlayer(ServiceContext& context, std::string_view playerToken);

} // namespace backend
