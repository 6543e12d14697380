#pragma once

#include "platform/core/Task.h"

#include <string>

namespace client {

/// Asks the service for a name and a picture ("Avatar:Fox", "profile_picture" or an address). 0, or why he cannot have
/// them. Without a connection a good name is his at once, and is sent when there is one again.
platform::Task<int> SendScreenName(std::string name, std::string avatarUrl);
/// Asks for another picture alone.
platform::Task<int> ChangePicture(std::string avatarUrl);
/// Does so behind the loading screen, and tells the player why he cannot have them. An empty name keeps the present
/// one.
platform::Task<bool> ChangeScreenName(std::string name, std::string avatarUrl);
/// What the present picture is called, for who changes only his name.
std::string MyAvatarUrl();
/// What speaks against a name before anybody is asked: one of the service's reasons, 0 for none.
int FindFaultOfScreenName(const std::string& name);
/// The text of General for a name that the service has refused.
const char* NameRefusalKey(int errorCode);

} // namespace client
