#pragma once

namespace game {

// A player's id changes when a guest signs in to an account, or when the service has lost the account.

/// Whether the protobuf field contains the id of a player.
bool HoldsPlayerId(const google::protobuf::FieldDescriptor& field);
void ReplacePlayerId(google::protobuf::Message& message, std::int64_t from, std::int64_t to);

} // namespace game
