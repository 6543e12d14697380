#pragma once

namespace game {

// Finds and replaces player ids in stored messages. A player's id changes when a guest signs in to an account, or when
// the service has lost the account. Then the id has to be replaced not only in the player's record, but also in boards,
// turns and letters.

/// Whether the protobuf field contains the id of a player.
bool HoldsPlayerId(const google::protobuf::FieldDescriptor& field);
void ReplacePlayerId(google::protobuf::Message& message, std::int64_t from, std::int64_t to);

} // namespace game
