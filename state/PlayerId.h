#pragma once

namespace game {

// A player may go on under another id: a guest who signs in to an account, or whose account the service has lost.
// Boards, turns and letters say whose they are, as his record does.

/// Whether a field may hold his id.
bool NamesPlayer(const google::protobuf::FieldDescriptor& field);
void ReplacePlayerId(google::protobuf::Message& message, std::int64_t from, std::int64_t to);

} // namespace game
