#pragma once

#include "platform/core/Task.h"

#include <string>

namespace client {

/// Sends a name and a picture ("Avatar:Fox", "profile_picture" or a URL) to the service. Returns 0 or an error code.
/// Offline, a valid name is used at once and sent later.
platform::Task<int> SendScreenName(std::string name, std::string avatarUrl);
/// Sends a picture and keeps the name.
platform::Task<int> ChangePicture(std::string avatarUrl);
/// Sends both behind a loading screen, and shows an error if that fails. An empty name keeps the current one.
platform::Task<bool> ChangeScreenName(std::string name, std::string avatarUrl);
/// Returns the current picture, to be sent along with a new name.
std::string MyAvatarUrl();
/// Checks a name on this device. Returns an error code of the service, 0 for none.
int ValidateScreenName(const std::string& name);
/// Returns the text key, in the sheet General, for such an error code.
const char* NameRefusalKey(int errorCode);

} // namespace client
