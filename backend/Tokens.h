#pragma once

#include "backend/Api.h"

namespace backend {

std::string AccountToken(const ServiceContext& context, Id account, Int generation);
std::string PlayerToken(const ServiceContext& context, Id player, Int generation);

/// Checks the tokens that the action needs, and returns their owner. A new password revokes all earlier tokens, as does
/// deleting the account.
std::expected<Caller, Refusal> IdentifyCaller(ServiceContext& context, Needs needs, std::string_view accountToken,
                                              std::string_view playerToken);
/// Identifies a player by the player token alone. Chat connections, for example, send no account token.
std::expected<Caller, Refusal> IdentifyPlayer(ServiceContext& context, std::string_view playerToken);

} // namespace backend
