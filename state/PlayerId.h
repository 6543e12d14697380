#pragma once

namespace game {

// A player's id changes when a guest signs in to an account, or when the service has lost the account.

/// Whether the protobuf field can contain the id of the local player. Recognises such fields by their names.
bool HoldsPlayerId(const google::protobuf::FieldDescriptor& field);
void ReplacePlayerId(google::protobuf::Message& message, std::int64_t from, std::int64_t to);

} // namespace game
